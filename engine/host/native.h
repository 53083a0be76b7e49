// What the phone offers beside its screen: its name, its dialogs, its browser, and the end of the program.
#pragma once

#include <functional>
#include <string>
#include <vector>

namespace native {
// Shows a dialog above all else, and calls back once with the number of its button, from 0. The last button
// is the way back: the phone's back key answers it. One dialog waits for the other.
void confirm(std::string message, std::string title, std::vector<std::string> buttons,
             std::function<void(int button)> answered);

// Only web addresses; false for any other, and when there is no browser.
bool openUrl(const std::string& url);
void quit();

const std::string& osName();      // "Android", "iOS" or, on a desktop, "win32"
const std::string& deviceModel(); // as the system names it: "iPhone7,2"
const std::string& locale();      // language and country: "en-US"

struct Question {
    std::string message, title;
    std::vector<std::string> buttons;
    std::function<void(int button)> answered; // there always is one
};

// What the calls above reach. A test puts its own in place (tests/support/phone.h).
struct Hooks {
    std::function<void(Question question)> confirm;
    std::function<bool(const std::string& url)> openUrl;
    std::function<void()> quit;
    std::string osName, deviceModel, locale;
};
Hooks& hooks();
} // namespace native
