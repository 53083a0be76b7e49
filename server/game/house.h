// What whoever runs the server says to it, in files of its data folder that are read again when they change.
#pragma once

#include "server/game/server.h"

#include <filesystem>
#include <map>

// codes.table has the gift codes, server.table all else: README.md shows both. Either may be missing.
class House {
  public:
    explicit House(GameServer& server) : server_(server) {}
    House(const House&) = delete;
    House& operator=(const House&) = delete;
    ~House() { looks_.cancel(), clock_.cancel(); }

    // Days and seasons go on from where this server has been, whatever the machine's clock shows at its start; `today`
    // is a date on which that is right. Keeps how far they have come.
    void keepClock(const std::string& today);
    // Empty, or what is wrong with the files. From then on a change that is wrong is logged, and what held before holds.
    std::string begin();

  private:
    using Reader = std::string (House::*)(const Value& table);

    std::string read(const char* name, Reader reader);
    std::string readCodes(const Value& codes);
    std::string readServer(const Value& words);

    GameServer& server_;
    Handle looks_, clock_;
    std::map<std::string, std::filesystem::file_time_type> times_; // of the files, as they were read
};
