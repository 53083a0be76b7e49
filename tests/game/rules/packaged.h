// The packaged records, and what the rules complain of.
#pragma once

#include "engine/io/files.h"
#include "game/rules/records.h"

#include <string>
#include <vector>

struct Packaged {
    static inline std::vector<std::string> problems;

    Packaged() {
        files::setRoots({"build/package", ""});
        problems.clear();
        records::report = [](const std::string& problem) { problems.push_back(problem); };
    }
    ~Packaged() { records::report = nullptr; }
};
