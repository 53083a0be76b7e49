// Rooms by number: a friend who types it finds their owner at the table.
#include "engine/core/app.h"
#include "server/game/battles.h"

namespace {

constexpr int noSuchRoom = 210901;

class FriendRooms {
  public:
    explicit FriendRooms(GameServer& server) : server_(server) {}

    // 0 when no number is free.
    int create(const std::string& uid) {
        close(uid);
        if (owners_.size() > last - first) return 0;
        int number = 0;
        while (number == 0 || owners_.contains(number))
            number = static_cast<int>(app().random.whole(first, last));
        owners_[number] = uid;
        server_.session(uid).evLeft.add([this, uid] { close(uid); });
        return number;
    }
    void close(const std::string& uid) {
        std::erase_if(owners_, [&](const auto& one) { return one.second == uid; });
    }
    // Of the room with that number, as it was typed; empty when there is none.
    std::string owner(const std::string& typed) const {
        const bool isNumber = typed.size() == 4 && typed.find_first_not_of("0123456789") == typed.npos;
        const auto found = isNumber ? owners_.find(std::stoi(typed)) : owners_.end();
        return found == owners_.end() ? "" : found->second;
    }

  private:
    static constexpr size_t first = 1000, last = 9999;

    GameServer& server_;
    std::map<int, std::string> owners_;
};

Value createRoom(Request& request) {
    const int number = request.server.keep<FriendRooms>().create(request.player->uid);
    return number ? Value::of({{"value", number}}) : failed(errors::tooMuch);
}

Value deleteRoom(Request& request) {
    request.server.keep<FriendRooms>().close(request.player->uid);
    request.server.keep<Battles>().standUp(request.player->uid); // who has just come in
    return done();
}

// It stays open until its owner plays or leaves: the guest may not make it to the table.
Value friendEnterRoom(Request& request) {
    const std::string owner = request.server.keep<FriendRooms>().owner(request.args["roomId"].text());
    if (owner.empty() || owner == request.player->uid || !request.server.isOnline(owner))
        return failed(noSuchRoom);
    const Value uid = Value::of({{"uid", request.player->uid}});
    request.server.push(owner, "room.pushfriendEnterRoom",
                        Value::of({{"uid", request.player->uid}, {"data", uid}}));
    return Value::of({{"uid", owner}});
}

} // namespace

Feature featureOf_room() {
    return {
        .commands =
            {
                {"room.createRoom", createRoom},
                {"room.deleteRoom", deleteRoom},
                {"room.friendEnterRoom", friendEnterRoom},
            },
    };
}
