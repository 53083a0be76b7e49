/*
 * Describes the system and reaches its dialogs, browser and exit through one replaceable set of
 * functions. hooks() builds that set at its first call, reading the three names then and not
 * again. Later calls go to whatever the set holds at that moment. confirm() waits for the root
 * node's next tick, while openUrl() and quit() act at once.
 */
#include "engine/host/native.h"

#include "engine/core/app.h"
#include "engine/host/host.h"

#include <SDL2/SDL.h>
#include <sys/utsname.h>

#include <algorithm>
#include <memory>

namespace native {
namespace {
std::string systemName() {
    const std::string name = SDL_GetPlatform();
    // Windows, Linux and macOS all go by this one name.
    return name == "Android" || name == "iOS" ? name : "win32";
}

std::string systemModel() {
    utsname names{};
    return uname(&names) == 0 ? names.machine : "";
}

std::string systemLocale() {
    // SDL leaves the list to its caller; the pointer frees it on every return.
    const std::unique_ptr<SDL_Locale, decltype(&SDL_free)> locales(SDL_GetPreferredLocales(), SDL_free);
    if (!locales || !locales->language) return "en-US";
    return std::string(locales->language) + (locales->country ? std::string("-") + locales->country : "");
}

bool isWebAddress(const std::string& url) {
    const size_t colon = url.find("://");
    // Without "://" this is the whole text, and the check of colon below refuses it.
    std::string scheme = url.substr(0, colon);
    std::transform(scheme.begin(), scheme.end(), scheme.begin(),
                   [](unsigned char c) { return std::tolower(c); });
    const auto isPlain = [](unsigned char c) { return c > ' ' && c != 127; };
    return colon != url.npos && (scheme == "http" || scheme == "https") && url.size() > colon + 3 &&
           std::all_of(url.begin(), url.end(), isPlain);
}
} // namespace

Hooks& hooks() {
    static Hooks all{[](Question question) { host().confirms.show(std::move(question)); },
                     [](const std::string& url) { return SDL_OpenURL(url.c_str()) == 0; },
                     [] { host().quit(); },
                     systemName(),
                     systemModel(),
                     systemLocale()};
    return all;
}

void confirm(std::string message, std::string title, std::vector<std::string> buttons,
             std::function<void(int button)> answered) {
    // Calling an empty function would throw, so the question gets one that does nothing.
    if (!answered) answered = [](int) {};
    // Not at once: whoever asks may still be in the middle of something.
    app().root()->nextTick([question = Question{std::move(message), std::move(title), std::move(buttons),
                                                std::move(answered)}] { hooks().confirm(question); });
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
