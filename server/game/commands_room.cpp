#include "server/game/battles.h"
#include "server/game/guesses.h"
#include "server/game/rooms.h"

namespace {

constexpr int noSuchRoom = 210901;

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
    Guesses& guesses = request.server.keep<Guesses>();
    if (!guesses.mayTry(request, "room")) return failed(errors::tooMuch);
    const std::string owner = request.server.keep<FriendRooms>().owner(request.args["roomId"].text());
    if (owner.empty()) guesses.wasWrong(request, "room");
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
