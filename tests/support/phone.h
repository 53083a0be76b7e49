// A phone for tests: it answers the game's dialogs from a table and remembers what the game asked of it.
#pragma once

#include "engine/host/native.h"

#include <map>
#include <string>
#include <vector>

struct Phone {
    struct Question {
        std::string message, title;
        std::vector<std::string> buttons;
    };
    std::map<std::string, int> answers; // the button by message; dialogs without one stay open
    std::vector<Question> asked;
    std::vector<std::string> opened; // web addresses
    int quits = 0;

    Phone() {
        native::hooks().confirm = [this](const std::string& message, const std::string& title,
                                         const std::vector<std::string>& buttons) -> std::optional<int> {
            asked.push_back({message, title, buttons});
            const auto answer = answers.find(message);
            return answer == answers.end() ? std::nullopt : std::optional(answer->second);
        };
        native::hooks().openUrl = [this](const std::string& url) {
            opened.push_back(url);
            return true;
        };
        native::hooks().quit = [this] { ++quits; };
        native::hooks().osName = "win32";
        native::hooks().deviceModel = "test";
        native::hooks().locale = "en-US";
    }
    ~Phone() { native::hooks() = before_; }
    Phone(const Phone&) = delete;
    Phone& operator=(const Phone&) = delete;

  private:
    native::Hooks before_ = native::hooks();
};
