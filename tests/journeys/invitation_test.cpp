/*
 * Lets a scripted server send friends' calls to a player in the lobby, and checks by the box with
 * confirm and exit when the game shows a call, keeps it or takes it away. Each case starts from
 * the same lobby with two friends, 7 and 8, and sends events through push(), which gives the game
 * a second to react. Many cases end with a call from 8, which is heard only if the first one no
 * longer counts as open. Where the box can't show what was answered, the requests that go out are
 * counted.
 */
#include "game/base/net_manager.h"
#include "game/frame/by_key.h"
#include "game/session/reward_queue.h"
#include "game/session/user_info.h"
#include "tests/journeys/journey.h"

namespace {
Value failure(int code) {
    return Value::of({{"err", code}});
}

Value withUid(const char* uid) {
    return Value::of({{"data", Value::of({{"uid", uid}, {"number", 0}})}});
}

void push(Journey& player, const char* cmd, const char* uid) {
    player.server->push(userInfo().getUid(), cmd, withUid(uid));
    player.wait(1);
}
} // namespace

TEST_CASE("a friend's invitation is answered once, wherever the player is") {
    Journey player;
    // Both have names because some cases change ann's status later, and rely on friend.getList
    // answering with the change.
    const Value ann = Value::of({{"uid", "7"}, {"nickname", "Ann"}}), ben = Value::of({{"uid", "8"}});
    player.server->scripted["friend.getList"] = Value::of({{"data", Value::list({ann, ben})}});
    player.arrive();
    const char* const call = "friend.pushApplyFriendBattle";

    SUBCASE("taken back while it is read") {
        push(player, call, "7");
        CHECK(player.sees("btn_frameIcon_confirm"));
        push(player, "friend.pushCancelFriendBattle", "7");
        CHECK(!player.sees("btn_frameIcon_confirm"));
        push(player, call, "8"); // and another one is heard
        CHECK(player.sees("btn_frameIcon_confirm"));
    }
    SUBCASE("taken back while the line is gone") {
        ann.set("status", Value::of({{"type", "friendBattleMatch"}}));
        push(player, call, "7");
        // No push follows the cut, so the game has to learn from the friend list whether the call
        // still stands: it does with friendBattleMatch, and no longer with main.
        player.network->cut();
        player.wait(3);
        CHECK(player.sees("btn_frameIcon_confirm"));
        ann.set("status", Value::of({{"type", "main"}}));
        player.network->cut();
        player.wait(3);
        CHECK(!player.sees("btn_frameIcon_confirm"));
    }
    SUBCASE("the friend goes away") {
        push(player, call, "7");
        push(player, "friend.pushStatusFriend", "7");
        CHECK(!player.sees("btn_frameIcon_confirm"));
    }
    SUBCASE("another friend takes back another call, and then this one ends the friendship") {
        push(player, call, "7");
        // The uid decides: when 8 takes back a call, the box of 7 must stay.
        push(player, "friend.pushCancelFriendBattle", "8");
        CHECK(player.sees("btn_frameIcon_confirm"));
        push(player, "friend.pushDeleteFriend", "7");
        CHECK(!player.sees("btn_frameIcon_confirm"));
        push(player, call, "8");
        CHECK(player.sees("btn_frameIcon_confirm"));
    }
    SUBCASE("asked again on the screen that opens meanwhile") {
        push(player, call, "7");
        leaveThroughLoading("clubReady");
        REQUIRE(player.awaits("btn_titleGeneral_back"));
        player.wait(2);
        player.shoot("invitation_again");
        REQUIRE(player.sees("btn_frameIcon_exit"));
        player.tap("btn_frameIcon_exit");
        player.wait(1);
        push(player, call, "8");
        CHECK(player.sees("btn_frameIcon_confirm"));
    }
    SUBCASE("refused by the match that begins meanwhile") {
        push(player, call, "7");
        int refused = 0;
        const Handle heard =
            netManager().evOnRequest.add([&](const NetManager::Requests&, const std::string& cmd) {
                refused += cmd == "friend.refusalFriendBattle";
            });
        leaveThroughLoading("masterNormal", {"10801001", true});
        player.wait(8);
        // heard is const, so a copy of it cancels the listener. That has to happen before refused,
        // which the listener writes to by reference, goes out of scope.
        Handle(heard).cancel();
        CHECK(refused == 1);
        CHECK(!player.sees("btn_frameIcon_exit"));
    }
    SUBCASE("over a prize, which is seen afterwards") {
        showRewards(Value::of());
        REQUIRE(player.awaits("btn_frameTreasure"));
        push(player, call, "7");
        player.tap("btn_frameIcon_exit");
        player.wait(1);
        CHECK(player.sees("btn_frameTreasure"));
    }
    SUBCASE("refused") {
        push(player, call, "7");
        player.tap("btn_frameIcon_exit");
        player.wait(1);
        // A refusal has to leave the player free in the server's eyes too, not only on the screen.
        CHECK(player.server->session(userInfo().getUid()).presence["type"].text() == "main");
        push(player, call, "8");
        CHECK(player.sees("btn_frameIcon_confirm"));
    }
    SUBCASE("taken back while it is being accepted") {
        // doctest runs this case once for each inner one: with the usual delay of 0.01 seconds the
        // withdrawal arrives as the box closes, with 1 it comes later. Either way the failed
        // acceptance mustn't leave a box to try again.
        player.server->scripted["friend.agreeFriendBattle"] = failure(1007);
        SUBCASE("as the box closes") {}
        SUBCASE("a moment later") {
            player.network->weather.delay = 1;
        }
        push(player, call, "7");
        player.wait(2); // for the status to be told
        player.tap("btn_frameIcon_confirm");
        player.server->push(userInfo().getUid(), "friend.pushCancelFriendBattle", withUid("7"));
        player.wait(5);
        CHECK(!player.sees("btn_frameIcon_confirm"));
    }
    SUBCASE("a thousand calls at once are answered by a few") {
        int refused = 0;
        const Handle heard =
            netManager().evOnRequest.add([&](const NetManager::Requests&, const std::string& cmd) {
                refused += cmd == "friend.refusalFriendBattle";
            });
        push(player, call, "7");
        // Straight to the server, since push() would wait a second after each. The senders are 10
        // to 1009, so none is the 7 whose box is open, and that box must still be there at the
        // end.
        for (int i = 0; i < 1000; ++i)
            player.server->push(userInfo().getUid(), call, withUid(std::to_string(i + 10).c_str()));
        player.wait(2);
        Handle(heard).cancel();
        CHECK(refused > 0);
        CHECK(refused <= 10);
        CHECK(player.sees("btn_frameIcon_confirm"));
    }
    SUBCASE("accepted, but the friend had turned to something else when the line was back") {
        ann.set("status", Value::of({{"type", "friendBattleMatch"}}));
        player.server->scripted["friend.agreeFriendBattle"] = Value::of();
        player.server->scripted["play.friendApply"] = {}; // never answered
        push(player, call, "7");
        player.tap("btn_frameIcon_confirm");
        player.wait(1);
        ann.set("status", Value::of({{"type", "main"}}));
        // Changed before the cut, so that a request made on the new line meets this failure while
        // the list already shows the friend elsewhere.
        player.server->scripted["play.friendApply"] = failure(1007);
        player.network->cut();
        player.wait(5);
        CHECK(!player.sees("btn_frameIcon_confirm"));
        push(player, call, "8");
        CHECK(player.sees("btn_frameIcon_confirm"));
    }
    SUBCASE("accepted, at the second try") {
        player.server->scripted["friend.agreeFriendBattle"] = failure(1007);
        push(player, call, "7");
        player.tap("btn_frameIcon_confirm");
        player.wait(1);
        // A failure leaves the box open for another try; the script is changed between the two
        // taps, so the second one succeeds.
        REQUIRE(player.sees("btn_frameIcon_confirm"));
        player.shoot("invitation_failed");
        player.server->scripted["friend.agreeFriendBattle"] = Value::of();
        player.server->scripted["play.friendApply"] = Value::of({{"serverid", "m1"}});
        player.tap("btn_frameIcon_confirm");
        player.wait(2);
        CHECK(!player.sees("btn_frameIcon_confirm"));
        CHECK(player.awaits("btn_mainui_cue")); // that was no match
        push(player, call, "8");
        CHECK(player.sees("btn_frameIcon_confirm"));
    }
}
