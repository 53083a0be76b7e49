// Rooms by number: a friend who types it finds their owner at the table.
#pragma once

#include "engine/core/app.h"
#include "server/game/server.h"

class FriendRooms {
  public:
    static constexpr size_t first = 1000, last = 9999; // numbers that there are
    // Seconds without its owner: whoever sends the number leaves the game for that, and may talk there for a while.
    static constexpr double patience = 600;

    explicit FriendRooms(GameServer& server) : server_(server) {
        server.agent->onTimer(look, [this] { lookAround(); });
    }

    // The player's room, or a new one; 0 when no number is free.
    int open(const std::string& uid) {
        if (const int own = numberOf(uid)) return own;
        if (rooms_.size() > last - first) return 0;
        int number = 0;
        while (number == 0 || rooms_.contains(number))
            number = static_cast<int>(app().random.whole(first, last));
        rooms_[number] = {uid, app().time()};
        return numbers_[uid] = number;
    }
    void close(const std::string& uid) {
        rooms_.erase(numberOf(uid));
        numbers_.erase(uid);
    }
    // 0 for who has none, or none any more.
    int numberOf(const std::string& uid) const {
        const auto own = numbers_.find(uid);
        return own == numbers_.end() ? 0 : own->second;
    }
    // Of the room with that number, as it was typed; empty when there is none, or none any more.
    std::string owner(const std::string& typed) const {
        const bool isNumber = typed.size() == 4 && typed.find_first_not_of("0123456789") == typed.npos;
        const auto found = isNumber ? rooms_.find(std::stoi(typed)) : rooms_.end();
        return found == rooms_.end() ? "" : found->second.uid;
    }
    // Whether the owner sits there, and would see who comes in.
    bool isWaiting(const std::string& uid) const {
        return server_.isOnline(uid) && server_.session(uid).presence["type"].text() == "wechatBattleMatch";
    }

  private:
    static constexpr double look = 5; // seconds

    struct Room {
        std::string uid;
        double seenAt; // the owner, by the app's time
    };

    // Whoever was away for too long has given the room up.
    void lookAround() {
        const double now = app().time();
        for (auto& [number, room] : rooms_)
            if (server_.isOnline(room.uid)) room.seenAt = now;
        std::erase_if(rooms_, [&](const auto& one) {
            const bool isForgotten = now - one.second.seenAt > patience;
            if (isForgotten) numbers_.erase(one.second.uid);
            return isForgotten;
        });
    }

    GameServer& server_;
    std::map<int, Room> rooms_;          // by their numbers
    std::map<std::string, int> numbers_; // by their owners
};
