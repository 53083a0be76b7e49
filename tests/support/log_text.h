// All that is logged, for a test that looks for what mustn't be in it.
#pragma once

#include "framework/log/log_manager.h"

#include <string>

struct LogText : Appender {
    void append(const std::string& line) override { text += line + "\n"; }
    std::string text;
};
