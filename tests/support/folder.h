// A folder of its own for one test: the roots lead there, and it goes with the test.
#pragma once

#include "engine/io/files.h"

#include <filesystem>
#include <string>
#include <unistd.h>

class TestFolder {
  public:
    TestFolder() : old_(files::roots()) {
        std::filesystem::create_directories(path + "/res");
        std::filesystem::create_directories(path + "/data");
        files::setRoots({path + "/res", path + "/data"});
    }
    ~TestFolder() {
        files::setRoots(old_);
        std::filesystem::remove_all(path);
    }

    const std::string path = [] {
        std::string name = (std::filesystem::temp_directory_path() / "quorvel-XXXXXX").string();
        return std::string(mkdtemp(name.data()));
    }();

  private:
    const files::Roots old_;
};
