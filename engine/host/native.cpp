#include "engine/host/native.h"

#include "engine/core/app.h"
#include "engine/host/host.h"

#include <SDL2/SDL.h>
#include <sys/utsname.h>

#include <algorithm>
#include <cstdio>
#include <memory>

namespace native {
namespace {
std::optional<int> showDialog(const std::string& message, const std::string& title,
                              const std::vector<std::string>& texts) {
    const int count = static_cast<int>(texts.size());
    std::vector<SDL_MessageBoxButtonData> buttons;
    for (int i = 0; i < count; ++i) {
        const Uint32 keys = (i == 0 ? SDL_MESSAGEBOX_BUTTON_RETURNKEY_DEFAULT : 0) |
                            (i == count - 1 ? SDL_MESSAGEBOX_BUTTON_ESCAPEKEY_DEFAULT : 0);
        buttons.push_back({keys, i, texts[static_cast<size_t>(i)].c_str()});
    }
    SDL_MessageBoxData data{};
    data.title = title.c_str();
    data.message = message.c_str();
    data.numbuttons = count;
    data.buttons = buttons.data();
    int button = -1;
    if (SDL_ShowMessageBox(&data, &button) != 0) {
        std::fprintf(stderr, "%s: %s\n", title.c_str(), message.c_str());
        return std::nullopt;
    }
    // Some systems let a dialog be closed without any of its buttons.
    return button < 0 ? count - 1 : button;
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

void confirm(std::string message, std::string title, std::vector<std::string> buttons,
             std::function<void(int button)> answered) {
    // Not at once: whoever asks is in the middle of something that the dialog would hold up.
    app().root()->nextTick([message = std::move(message), title = std::move(title),
                            buttons = std::move(buttons), answered = std::move(answered)] {
        const std::optional<int> button = hooks().confirm(message, title, buttons);
        if (button && answered) answered(*button);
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
