// Rooms by number: a friend who types it finds their owner at the table.
#pragma once

#include "engine/core/app.h"
#include "server/game/server.h"

class FriendRooms {
  public:
    static constexpr size_t first = 1000, last = 9999; // numbers that there are
    // Seconds without its owner: whoever sends the number leaves the game for that, and may talk there for a while.
    static constexpr double patience = 600;

    explicit FriendRooms(GameServer& server) : server_(server) {}

    // The player's room, or a new one; 0 when no number is free.
    int open(const std::string& uid) {
        if (const auto own = numbers_.find(uid); own != numbers_.end()) {
            if (!isForgotten(rooms_[own->second])) return own->second;
            close(uid);
        }
        if (rooms_.size() > last - first) sweep();
        if (rooms_.size() > last - first) return 0;
        int number = 0;
        while (number == 0 || rooms_.contains(number))
            number = static_cast<int>(app().random.whole(first, last));
        rooms_[number] = {uid, app().time()};
        return numbers_[uid] = number;
    }
    void close(const std::string& uid) {
        const auto own = numbers_.find(uid);
        if (own == numbers_.end()) return;
        rooms_.erase(own->second);
        numbers_.erase(own);
    }
    // Of the room with that number, as it was typed; empty when there is none, or none any more.
    std::string owner(const std::string& typed) {
        const bool isNumber = typed.size() == 4 && typed.find_first_not_of("0123456789") == typed.npos;
        const auto found = isNumber ? rooms_.find(std::stoi(typed)) : rooms_.end();
        if (found == rooms_.end()) return "";
        const std::string uid = found->second.uid;
        if (!isForgotten(found->second)) return uid;
        close(uid);
        return "";
    }
    // Whether the owner sits there, and would see who comes in.
    bool isWaiting(const std::string& uid) const {
        return server_.isOnline(uid) && server_.session(uid).presence["type"].text() == "wechatBattleMatch";
    }

  private:
    struct Room {
        std::string uid;
        double since; // app time
    };

    void sweep() {
        for (const auto& [number, room] : std::map(rooms_))
            if (isForgotten(room)) close(room.uid);
    }
    bool isForgotten(const Room& room) const {
        const double seen = std::max(room.since, server_.session(room.uid).lostAt);
        return !server_.isOnline(room.uid) && app().time() - seen > patience;
    }

    GameServer& server_;
    std::map<int, Room> rooms_;          // by their numbers
    std::map<std::string, int> numbers_; // by their owners
};
