/*
 * Asks for a match with a friend and, when it is granted, enters the game with the score at 0 to
 * 0.
 */
#include "game/friend/friend_battle.h"

#include "game/frame/by_key.h"
#include "game/rules/clubs.h"
#include "game/session/net_friend.h"

void startFriendBattle(const std::string& uid, std::function<void()> failed) {
    net<Net_friend>().applyStartBattle(Value::of({{"uid", uid}}),
                                       [failed = std::move(failed)](const Value& error, const Value& match) {
                                           // The callback isn't bound to a screen, so it also runs
                                           // after the asking one has closed.
                                           if (error.truth()) return failed ? failed() : void();
                                           match.set("score", Value::list({0, 0}));
                                           leaveThroughLoading("friendGame", {friendRoom, match});
                                       });
}
