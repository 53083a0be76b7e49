// What the phone offers beside its screen: its name, its dialogs, its browser, and the end of the program.
#pragma once

#include <functional>
#include <optional>
#include <string>

namespace native {
struct Confirm {
    std::string message, title, ok;
    std::string cancel = {}; // empty: the dialog has one button
};

// Shows the phone's own dialog after this frame, and calls back once with the button. The game stands still meanwhile.
void confirm(Confirm confirm, std::function<void()> onOk, std::function<void()> onCancel = {});

// Only web addresses; false for any other, and when there is no browser.
bool openUrl(const std::string& url);
void quit();

const std::string& osName();      // "Android", "iOS" or, on a desktop, "win32"
const std::string& deviceModel(); // as the system names it: "iPhone7,2"
const std::string& locale();      // language and country: "en-US"

// What the calls above reach. A test puts its own in place (tests/support/phone.h).
struct Hooks {
    // True for the OK button; nothing when the dialog stays open for ever.
    std::function<std::optional<bool>(const Confirm&)> confirm;
    std::function<bool(const std::string& url)> openUrl;
    std::function<void()> quit;
    std::string osName, deviceModel, locale;
};
Hooks& hooks();
} // namespace native
