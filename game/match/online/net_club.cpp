/*
 * Wraps the commands of a match before they go out and their replies before the caller sees them.
 * withID puts the shared serverID into the arguments, or leaves it out while it is empty, so it
 * has to be set before the first command of a match.
 */
#include "game/match/online/net_club.h"

#include "game/session/user_info.h"

GameNet::Callback Net_club::withTotals(Callback callback) {
    return [callback = std::move(callback)](const Value& error, const Value& reply) {
        // Booked before the callback runs, so that it already finds the new totals in userInfo().
        // This happens on an error too, and without a callback.
        userInfo().updateUserInfo(reply);
        if (callback) callback(error, reply);
    };
}

Value Net_club::withID(Fields fields) const {
    const Value args = Value::of(fields);
    if (!serverID.empty()) args.set("serverid", serverID);
    return args;
}

void Net_club::sendForData(Callback callback, const char* cmd, Fields fields) {
    // The caller gets only the "data" part of the reply. The callback is called without a test, so
    // it must not be null.
    sendRequest([callback = std::move(callback)](const Value& error,
                                                 const Value& reply) { callback(error, reply["data"]); },
                cmd, withID(fields));
}

void Net_club::getClubCountOL(const std::string& gameState, std::function<void(int)> tell) {
    sendQuietly(
        [tell = std::move(tell)](const Value& error, const Value& reply) {
            if (!error.truth()) tell(reply["data"]["count"].whole());
        },
        "play.getGamePvpCount", Value::of({{"gameState", gameState}}));
}

// What is late is worth nothing: nobody hears whether it came.
void Net_club::sendStream(const char* cmd, int x, int y) {
    sendQuietly(nullptr, cmd, withID({{"x", x}, {"y", y}}));
}

void Net_club::hit(const pool::Hit& hit, pool::Spot from, double time, Callback callback) {
    sendQuietly(std::move(callback), "play.hit",
                withID({{"vigor", hit.force},
                        {"rx", hit.ax},
                        {"ry", hit.ay},
                        {"tx", hit.sx},
                        {"ty", hit.sy},
                        {"px", from.x},
                        {"py", from.y},
                        {"time", time}}));
}
