// Folders for one test alone, which go with it: other runs of the tests may go on beside this one.
#pragma once

#include "engine/io/files.h"

#include <filesystem>
#include <string>
#include <unistd.h>

struct OwnFolder {
    OwnFolder() = default;
    ~OwnFolder() { std::filesystem::remove_all(path); }
    OwnFolder(const OwnFolder&) = delete;
    OwnFolder& operator=(const OwnFolder&) = delete;

    const std::string path = [] {
        std::string name = (std::filesystem::temp_directory_path() / "quorvel-XXXXXX").string();
        return std::string(mkdtemp(name.data()));
    }();
};

// The roots lead there.
class TestFolder : public OwnFolder {
  public:
    TestFolder() : old_(files::roots()) {
        std::filesystem::create_directories(path + "/res");
        std::filesystem::create_directories(path + "/data");
        files::setRoots({path + "/res", path + "/data"});
    }
    ~TestFolder() { files::setRoots(old_); }

  private:
    const files::Roots old_;
};
