// A phone for tests: it answers the game's dialogs from a table and remembers what the game asked of it.
#pragma once

#include "engine/host/native.h"

#include <map>
#include <string>
#include <vector>

struct Phone {
    std::map<std::string, bool> answers; // by message: true is the OK button; others stay open
    std::vector<native::Confirm> asked;
    std::vector<std::string> opened; // web addresses
    int quits = 0;

    Phone() {
        native::hooks().confirm = [this](const native::Confirm& confirm) -> std::optional<bool> {
            asked.push_back(confirm);
            const auto answer = answers.find(confirm.message);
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
