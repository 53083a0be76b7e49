#include "engine/host/native.h"

#include "engine/core/app.h"
#include "engine/host/host.h"

#include <SDL2/SDL.h>
#include <sys/utsname.h>

#include <algorithm>
#include <memory>

namespace native {
namespace {
std::optional<bool> showDialog(const Confirm& confirm) {
    // Enter answers OK, Escape cancels.
    const SDL_MessageBoxButtonData buttons[] = {
        {SDL_MESSAGEBOX_BUTTON_RETURNKEY_DEFAULT, 1, confirm.ok.c_str()},
        {SDL_MESSAGEBOX_BUTTON_ESCAPEKEY_DEFAULT, 0, confirm.cancel.c_str()},
    };
    SDL_MessageBoxData data{};
    data.title = confirm.title.c_str();
    data.message = confirm.message.c_str();
    data.numbuttons = confirm.cancel.empty() ? 1 : 2;
    data.buttons = buttons;
    int button = -1;
    if (SDL_ShowMessageBox(&data, &button) != 0) {
        SDL_Log("%s: %s", confirm.title.c_str(), confirm.message.c_str());
        return std::nullopt;
    }
    // A dialog with one button can also be closed without it.
    return button == 1 || confirm.cancel.empty();
}

std::string systemName() {
    const std::string name = SDL_GetPlatform();
    return name == "Android" || name == "iOS" ? name : "win32";
}

std::string systemModel() {
    utsname names{};
    return uname(&names) == 0 ? names.machine : "";
}

std::string systemLocale() {
    const std::unique_ptr<SDL_Locale, decltype(&SDL_free)> locales(SDL_GetPreferredLocales(), SDL_free);
    if (!locales || !locales->language) return "en-US";
    return std::string(locales->language) + (locales->country ? std::string("-") + locales->country : "");
}

bool isWebAddress(const std::string& url) {
    const size_t colon = url.find("://");
    std::string scheme = url.substr(0, colon);
    std::transform(scheme.begin(), scheme.end(), scheme.begin(),
                   [](unsigned char c) { return std::tolower(c); });
    const auto isPlain = [](unsigned char c) { return c > ' ' && c != 127; };
    return colon != url.npos && (scheme == "http" || scheme == "https") && url.size() > colon + 3 &&
           std::all_of(url.begin(), url.end(), isPlain);
}
} // namespace

Hooks& hooks() {
    static Hooks all{showDialog,
                     [](const std::string& url) { return SDL_OpenURL(url.c_str()) == 0; },
                     [] { host().quit(); },
                     systemName(),
                     systemModel(),
                     systemLocale()};
    return all;
}

void confirm(Confirm confirm, std::function<void()> onOk, std::function<void()> onCancel) {
    // Not at once: whoever asks is in the middle of something that the dialog would hold up.
    app().root()->nextTick(
        [confirm = std::move(confirm), onOk = std::move(onOk), onCancel = std::move(onCancel)] {
            const std::optional<bool> answer = hooks().confirm(confirm);
            if (!answer) return;
            if (const auto& f = *answer ? onOk : onCancel) f();
        });
}

bool openUrl(const std::string& url) {
    return isWebAddress(url) && hooks().openUrl(url);
}
void quit() {
    hooks().quit();
}
const std::string& osName() {
    return hooks().osName;
}
const std::string& deviceModel() {
    return hooks().deviceModel;
}
const std::string& locale() {
    return hooks().locale;
}
} // namespace native
