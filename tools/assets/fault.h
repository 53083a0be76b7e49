// What is wrong with a source, and where.
#pragma once

#include <stdexcept>
#include <string>

// `culprit` is a word of the source, such as a name: the message names the line that it stands in.
struct Fault : std::runtime_error {
    explicit Fault(const std::string& what, std::string word = {})
        : std::runtime_error(what), culprit(std::move(word)) {}

    std::string culprit;
};
