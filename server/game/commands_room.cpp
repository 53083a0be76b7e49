#include "server/game/battles.h"
#include "server/game/guesses.h"
#include "server/game/pace.h"
#include "server/game/rooms.h"

namespace {

constexpr int noSuchRoom = 210901, ownerAway = 210902;

// A phone that is back asks again: by another number it sees that its room has gone. What it was answered before isn't
// remembered: that room may be gone, too.
Value createRoom(Request& request) {
    const int number = request.server.keep<FriendRooms>().open(request.player->uid);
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
    const FriendRooms& rooms = request.server.keep<FriendRooms>();
    const std::string owner = rooms.owner(request.args["roomId"].text());
    if (owner.empty()) guesses.wasWrong(request, "room");
    if (owner.empty() || owner == request.player->uid) return failed(noSuchRoom);
    if (!rooms.isWaiting(owner)) return failed(ownerAway);
    if (!request.server.keep<Pace>().allows("room " + request.player->uid)) return failed(errors::tooMuch);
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
                {"room.createRoom", createRoom, Command::asks},
                {"room.deleteRoom", deleteRoom, Command::asks},
                {"room.friendEnterRoom", friendEnterRoom},
            },
    };
}
