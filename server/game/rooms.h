// Rooms by number: a friend who types it finds their owner at the table.
#pragma once

#include "engine/core/app.h"
#include "server/game/server.h"

class FriendRooms {
  public:
    static constexpr size_t first = 1000, last = 9999; // numbers that there are

    explicit FriendRooms(GameServer& server) : server_(server) {}

    // 0 when no number is free.
    int create(const std::string& uid) {
        close(uid);
        if (owners_.size() > last - first) return 0;
        int number = 0;
        while (number == 0 || owners_.contains(number))
            number = static_cast<int>(app().random.whole(first, last));
        owners_[number] = {uid, server_.session(uid).evLeft.add([this, uid] { close(uid); })};
        return number;
    }
    void close(const std::string& uid) {
        for (auto one = owners_.begin(); one != owners_.end(); ++one) {
            if (one->second.uid != uid) continue;
            one->second.left.cancel();
            owners_.erase(one);
            return;
        }
    }
    // Of the room with that number, as it was typed; empty when there is none.
    std::string owner(const std::string& typed) const {
        const bool isNumber = typed.size() == 4 && typed.find_first_not_of("0123456789") == typed.npos;
        const auto found = isNumber ? owners_.find(std::stoi(typed)) : owners_.end();
        return found == owners_.end() ? "" : found->second.uid;
    }

  private:
    struct Owner {
        std::string uid;
        Handle left; // the room goes with its owner
    };

    GameServer& server_;
    std::map<int, Owner> owners_;
};
