// A phone for tests: it answers the game's dialogs from a table and remembers what the game asked of it.
#pragma once

#include "engine/host/native.h"

#include <map>
#include <string>
#include <vector>

struct Phone {
    std::map<std::string, int> answers; // the button by message; dialogs without one stay open
    std::vector<native::Question> asked;
    std::vector<std::string> opened; // web addresses
    int quits = 0;

    Phone() {
        native::hooks().confirm = [this](const native::Question& question) {
            asked.push_back(question);
            if (const auto answer = answers.find(question.message); answer != answers.end())
                question.answered(answer->second);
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
