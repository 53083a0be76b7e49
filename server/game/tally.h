// What happens too often for a line of its own in the log.
#pragma once

#include "framework/log/log_manager.h"
#include "server/game/server.h"

#include <map>
#include <string>

// server.keep<Tally>().add("wrong logins"): a minute's are told in one line.
class Tally : public std::enable_shared_from_this<Tally> {
  public:
    explicit Tally(GameServer& server) {
        server.agent->onTimer(60, [this] { tell(); });
    }
    void add(const std::string& reason) { ++counts_[reason]; }

  private:
    void tell() {
        std::string line;
        for (const auto& [reason, count] : std::exchange(counts_, {}))
            line += (line.empty() ? "" : "; ") + std::to_string(count) + " " + reason;
        if (!line.empty()) print(Category::DEFAULT, Level::WARN, "Who didn't get in during the last minute: ", line);
    }

    std::map<std::string, int> counts_;
};
