// Two players who meet: one plays the game, the other is a phone without screens.
#include "engine/core/number.h"
#include "engine/io/files.h"
#include "engine/view/textkeys.h"
#include "framework/gameui/switch.h"
#include "game/base/config.h"
#include "game/frame/by_key.h"
#include "game/frame/dialog.h"
#include "game/friend/dialog_wechatpk.h"
#include "game/session/badges.h"
#include "game/session/friend_status.h"
#include "game/session/net_friend.h"
#include "game/session/reward_queue.h"
#include "game/session/user_info.h"
#include "server/game/rooms.h"
#include "tests/journeys/journey.h"
#include "tests/server/game/bare_phone.h"

namespace {
// A journey that starts with the player on the main screen and a second player known to the same
// server. The player is driven through screens and taps; the other sends its requests directly
// with ask and play. A test therefore has to make each step that a real phone's screens would make
// for the other, such as coming to the table once an invitation was accepted.
struct Evening : Journey {
    std::unique_ptr<BarePhone> other;
    std::map<std::string, Value> told; // the last push of each command to the other

    Evening() {
        // Set before enter(), so that the player already comes in under this setting.
        server->settings.grown = true;
        enter();
        REQUIRE(awaits("btn_mainui_cue"));
        // The other comes in once the main screen stands. Its uid arrives during the wait, and the
        // tests address it by that uid, so an empty one ends the test here.
        other = std::make_unique<BarePhone>();
        wait(2);
        REQUIRE(!other->uid.empty());
        // This phone has no screens that would report where it is, so its status is sent by hand.
        other->ask("friend.statusFriend", Value::of({{"type", "main"}}));
        wait(1);
    }

    // Reads the name from the server's own records, so that a text on a screen is compared with
    // something that never passed through the screen. The uid has to be known to the server, as
    // the result of find is used at once.
    std::string nameOf(const std::string& uid) {
        return server->players.find(uid)->info()["nickname"].text();
    }
    Value toMe() { return Value::of({{"uid", userInfo().getUid()}}); }

    // The other applies by nickname and the player accepts through the friends dialog. That dialog
    // is still open afterwards: a test can go on tapping in it, and one that needs what lies under
    // it closes it first with btn_pop_friend_close.
    void becomeFriends() {
        other->ask("friend.applyFriend", Value::of({{"nickname", userInfo().getNickname()}}));
        wait(1);
        tap("btn_mainui_friend");
        tap("btn_friendApply_ok");
        wait(1);
    }

    // Both at a table of their own.
    void sitDown() {
        // The other's application goes out first and names the player; the player's own then names
        // the other. Its answer carries the match, which the callback hands to the friendGame
        // scene. Calling the net directly leaves out the invitation and its question.
        other->play("play.friendApply", Value::of({{"level", 9}, {"uid", userInfo().getUid()}}));
        net<Net_friend>().applyStartBattle(Value::of({{"uid", other->uid}}),
                                           [](const Value&, const Value& match) {
                                               leaveThroughLoading("friendGame", {"10709001", match});
                                           });
        REQUIRE(awaits("txt_titleEnemy_name"));
        wait(8);
    }
};
} // namespace

TEST_CASE("two players become friends, talk, and meet at the table") {
    Evening player;
    CHECK(!badges().isLit("friend"));
    player.becomeFriends();
    player.shoot("friends");
    // Dark again, because the one application has been answered and nothing waits for the player
    // any more.
    CHECK(!badges().isLit("friend"));
    CHECK(player.textOf("fnt_friend_num") == "1/1");
    CHECK(player.kept().part("friends").size() == 1);

    // What is written is shown as it stands.
    const std::string strange = "${OK} %s |cffff0000 " + std::string(200, 'w') + " 你好";
    // The text holds what other steps would change or trip over: ${OK} has the form of a text key,
    // %s that of a slot for format, and the 200 letters in a row offer no blank at which a line
    // could break. It has to arrive without any of them being replaced.
    player.other->ask("friend.chatFriend", Value::of({{"uid", userInfo().getUid()}, {"chat", strange}}));
    player.wait(1);
    CHECK(badges().isLit("friend.chat"));
    CHECK(player.textOf("fnt_friend_newMessage_num") == "1");
    player.shoot("friends_wrote");
    player.tap("btn_friend_talking");
    player.wait(1);
    // Opening the talk counts as reading it, so the badge goes out without a further tap.
    CHECK(!badges().isLit("friend.chat"));
    player.type("cont_friendTalk_talking_input", "One more before midnight?");
    player.tap("btn_friendTalk_send");
    player.wait(1);
    // Characters outside the basic plane, and a heart followed by its variation selector. How they
    // look is left to the picture below; the checks merely count these two lines.
    for (const char* words :
         {"\U0001F602\U0001F44D good one \u2764\uFE0F", "\U0001F3B1\U0001F3C6\U0001F525 \u4F60\u597D"})
        player.other->ask("friend.chatFriend", Value::of({{"uid", userInfo().getUid()}, {"chat", words}}));
    player.wait(1);
    player.shoot("friends_talk");
    const Value lines = net<Net_friend>().getFriend(player.other->uid)["chatInfo"]["list"];
    REQUIRE(lines.size() == 4);
    CHECK(lines[1]["text"].text() == strange);
    CHECK(lines[2]["text"].text() == "One more before midnight?");
    player.tap("btn_pop_friend_close");
    player.wait(1);
    // Closing the talk leads back to the list of friends. Its mark for new lines stays away
    // although two more came in, as they arrived while the talk was open.
    CHECK(!player.sees("spi_friend_newMessage"));

    player.tap("btn_friend_invite");
    player.wait(1);
    player.shoot("friends_invited");
    // Agreeing is one request and coming to the table another; the other has to send both before a
    // match can run.
    player.other->ask("friend.agreeFriendBattle", player.toMe());
    player.other->play("play.friendApply", Value::of({{"level", 9}, {"uid", userInfo().getUid()}}));
    player.wait(3);
    CHECK(player.other->isPlaying());
}

TEST_CASE("recent chats are those of this evening, with what is unread, and lead to the talk") {
    Evening player;
    player.becomeFriends();
    player.tap("btn_pop_friend_close");
    player.wait(1);
    openDialog("Dialog_recentChats");
    player.wait(1);
    player.shoot("recent_none");
    CHECK(player.sees("txt_recentChats_null"));
    // Sends the same words each time, so two calls also show that equal lines are counted
    // separately: the unread number becomes 2.
    const auto write = [&] {
        player.other->ask("friend.chatFriend",
                          Value::of({{"uid", userInfo().getUid()}, {"chat", "One more?"}}));
        player.wait(1);
    };
    write();
    write();
    CHECK(!player.sees("txt_recentChats_null"));
    CHECK(player.textOf("fnt_friendList_talk") == "2");
    CHECK(player.textOf("txt_friendList_name") == player.nameOf(player.other->uid));
    player.shoot("recent");
    // The cast is to a reference, so a widget of another kind ends the test with bad_cast instead
    // of passing for a switch that isn't lit.
    const auto isLit = [&] {
        return dynamic_cast<gameui::Switch&>(*player.find("ckb_friendList")).isChecked();
    };
    CHECK(!isLit());
    player.tap("ckb_friendList");
    // Short on purpose: the row is lit from the tap on, while the talk is still on its way. The
    // talk is looked for a second later, and once it is closed the row has to be dark again.
    player.wait(0.1);
    CHECK(isLit());
    player.shoot("recent_opening");
    player.wait(1);
    CHECK(player.sees("btn_friendTalk_send"));
    player.tap("btn_pop_friend_close");
    player.wait(1);
    CHECK(!isLit());
    CHECK(!player.sees("spi_friendList_talk"));
    player.tap("btn_recentChats_close");
    player.wait(1);
    CHECK(!dialogManager().isAnyOpen());
}

TEST_CASE("two who ask each other at the same moment are friends, and meet at the table") {
    Evening player;
    const Value me = player.toMe();
    player.other->ask("friend.applyFriend", Value::of({{"nickname", userInfo().getNickname()}}));
    player.wait(1);
    // The other's application is still unanswered when the player applies in turn. After the other
    // agrees there must be one entry in the list, not one for each application, and the player's
    // pending application has to be gone from the badge too.
    net<Net_friend>().applyFriend(player.nameOf(player.other->uid));
    player.wait(1);
    player.other->ask("friend.agreeFriend", me);
    player.wait(1);
    CHECK(net<Net_friend>().getList().size() == 1);
    CHECK(!badges().isLit("friend.apply"));

    player.tap("btn_mainui_friend");
    player.tap("btn_friend_invite");
    // The two invitations cross, and neither side sends an agreement after that. Having asked each
    // other is enough for both to reach the table.
    player.other->ask("friend.applyFriendBattle", me);
    player.other->play("play.friendApply", Value::of({{"level", 9}, {"uid", me["uid"]}}));
    player.wait(3);
    CHECK(player.other->isPlaying());
    CHECK(player.awaits("txt_titleEnemy_name"));
}

TEST_CASE("a prize that an accepted invitation cuts short doesn't lie over the table") {
    Evening player;
    player.becomeFriends();
    player.loadAhead();
    showRewards(Value::of());
    // The prize has to be up before the invitation comes, or there would be nothing to cut short.
    // It is left open while the question is confirmed.
    REQUIRE(player.awaits("btn_frameTreasure"));
    const Value me = player.toMe();
    player.other->ask("friend.applyFriendBattle", me);
    player.tap("btn_frameIcon_confirm");
    player.other->play("play.friendApply", Value::of({{"level", 9}, {"uid", me["uid"]}}));
    REQUIRE(player.awaits("cut_powerBar_cue"));
    // A prize that came back late would show within this second, after the table is ready.
    player.wait(1);
    CHECK_FALSE(player.sees("btn_frameTreasure"));
}

TEST_CASE("a player is found by name, also with the blank that a keyboard adds behind it") {
    Evening player;
    player.tap("btn_mainui_friend");
    player.wait(1);
    player.shoot("friends_nobody");
    CHECK(!player.sees("ckb_friend_deletePlayer"));
    player.tap("btn_friend_addPlayer");
    player.wait(1);
    // The blank is added to the exact name from the server. Nothing reports the search itself: the
    // agreement further down makes a friend only if the application reached this player, so the
    // count of 1/1 proves that the blank did no harm.
    player.type("nod_friendAdd_name", (player.nameOf(player.other->uid) + " ").c_str());
    player.shoot("friends_add");
    player.tap("btn_friendAdd_confirm");
    player.wait(1);
    player.shoot("friends_asked");
    player.other->ask("friend.agreeFriend", player.toMe());
    player.wait(1);
    CHECK(player.textOf("fnt_friend_num") == "1/1");
    CHECK(player.sees("ckb_friend_deletePlayer"));
}

TEST_CASE("who starts the game again during a match among friends is back at the table") {
    Evening player;
    player.becomeFriends();
    player.sitDown();
    // Friends read where the player is in their own language.
    const Value place = player.server->session(userInfo().getUid()).presence["args"][1];
    // The server holds a text key and not finished words. The status built from it below is what a
    // friend's phone would read, and its name has to end with the key's text in the language of
    // the reader.
    CHECK(place.text().starts_with("${"));
    const Value there = Value::of({{"type", "clubGame"}, {"args", Value::list({place})}});
    CHECK(friendStatus(there)["name"].text().ends_with(textkeys::replace(place.text())));

    // The game starts anew while the match still runs on the server. No button is tapped after
    // enter(), so it is the way in itself that leads back to the table.
    player.start();
    player.enter();
    REQUIRE(player.awaits("txt_titleEnemy_name"));
    player.wait(3);
    CHECK(player.textOf("txt_titleEnemy_name") == player.nameOf(player.other->uid));
    CHECK(player.other->isPlaying());
}

TEST_CASE("a friend whose phone doesn't say where it plays is said to play all the same") {
    // A plain Journey will do, as friendStatus is called directly and no second player is needed.
    Journey player;
    for (const char* type : {"famousGame", "masterGame", "clubGame", "grandGame", "phonefeeGame"}) {
        CAPTURE(type);
        const auto read = [&](const Value& args) {
            return friendStatus(Value::of({{"type", type}, {"args", args}}))["name"].text();
        };
        // The name without any place is the measure for the rest. It may not be empty, and no %
        // may be left of a slot that nothing filled.
        const std::string alone = read({});
        CHECK(!alone.empty());
        CHECK(alone.find('%') == alone.npos);
        // An empty value and a list with one blank text both mean that no place is known, so they
        // have to read exactly like missing args.
        for (const Value& none : {Value::of(), Value::list({""})}) CHECK(read(none) == alone);
        const std::string there = read(Value::list({"Riga"}));
        CHECK(there.starts_with(alone));
        CHECK(there.ends_with("Riga"));
        // A name that comes with the status goes before the one that belongs to the type, and its
        // slot is filled in the same way: "At %s" with "Riga" becomes "At Riga".
        const Value named = Value::of({{"type", type}, {"name", "At %s"}, {"args", Value::list({"Riga"})}});
        CHECK(friendStatus(named)["name"].text() == "At Riga");
    }
}

TEST_CASE("an invitation that nobody answers ends after a minute, and another can be sent") {
    Evening player;
    player.becomeFriends();
    player.tap("btn_friend_invite");
    // Five seconds short of the minute the invitation can still be taken back. The ten after it
    // make 65, by which time its button has gone and a notice with one button to confirm has taken
    // its place.
    player.wait(55);
    CHECK(player.sees("btn_singleFrame_exit"));
    player.wait(10);
    player.shoot("friends_unanswered");
    CHECK(!player.sees("btn_singleFrame_exit"));
    player.tap("btn_singleFrame_confirm");
    player.wait(1);
    player.tap("btn_friend_invite");
    player.wait(1);
    // The button is back, so the invitation that ran out doesn't stand in the way of the next one.
    CHECK(player.sees("btn_singleFrame_exit"));
}

TEST_CASE("friends who move while one is being removed change nothing in that") {
    Evening player;
    player.becomeFriends();
    player.tap("ckb_friend_deletePlayer");
    player.tap("btn_friend_delete");
    REQUIRE(player.awaits("btn_frameIcon_confirm"));
    // Both changes of status arrive while the question is open, after the friend was chosen.
    // Confirming must still remove that friend, and the news must not bring the entry back.
    for (const char* where : {"clubReady", "main"}) {
        player.other->ask("friend.statusFriend", Value::of({{"type", where}}));
        player.wait(0.5);
    }
    player.tap("btn_frameIcon_confirm");
    player.wait(1);
    CHECK(net<Net_friend>().getList().empty());
    CHECK(player.textOf("fnt_friend_num") == "0/0");
    player.shoot("friends_none");
}

TEST_CASE(
    "a call in the middle of a line leaves the line, and the chat can send again after a lost connection") {
    Evening player;
    player.becomeFriends();
    // Asks the net anew at each call, so that it sees lines which came since the last one.
    const auto said = [&] { return net<Net_friend>().getFriend(player.other->uid)["chatInfo"]["list"]; };
    player.tap("btn_friend_talking");
    player.wait(1);
    player.type("cont_friendTalk_talking_input", "Shall we");
    // The call comes while the line is typed but not sent. Turning it down doesn't bring the talk
    // back, so the player opens it again by hand and must find the draft there.
    player.other->ask("friend.applyFriendBattle", player.toMe());
    player.tap("btn_frameIcon_exit");
    player.wait(1);
    CHECK(!player.sees("btn_friendTalk_send"));
    player.tap("btn_mainui_friend");
    player.tap("btn_friend_talking");
    player.wait(1);
    player.shoot("friends_draft");

    player.network->weather.silent = true;
    player.wait(80); // each takes the other for gone
    player.network->weather.silent = false;
    player.wait(20);
    player.other->ask("friend.statusFriend", Value::of({{"type", "main"}}));
    player.wait(2);
    // Nothing is typed again before this tap. The line that arrives is the draft, which thus
    // outlived the closed talk as well as the lost connection.
    player.tap("btn_friendTalk_send");
    player.wait(1);
    REQUIRE(said().size() == 1);
    CHECK(said()[1]["text"].text() == "Shall we");
    player.tap("btn_pop_friend_close");
    player.wait(1);
    player.tap("btn_friend_talking");
    player.wait(1);
    player.tap("btn_friendTalk_send"); // it was sent: nothing is left of it
    player.wait(1);
    CHECK(said().size() == 1);
}

TEST_CASE("after a lost line friends see the player again, and nothing that they did is missed") {
    Evening player;
    player.becomeFriends();
    const std::string mine = userInfo().getUid();
    // Asks the server as the friend would, so it tells what others see and not what the player's
    // own phone believes. A missing type reads as a blank text.
    const auto seen = [&] {
        return player.other->replyTo("friend.getList")["data"][1]["status"]["type"].text("");
    };
    const std::string before = seen();
    BarePhone stranger;
    player.wait(1);
    player.network->weather.silent = true;
    player.wait(80); // the server gives the player up
    player.network->weather.silent = false;
    CHECK_FALSE(player.server->session(mine).presence.isTable());
    player.wait(5);
    // Written straight into the server's records, so no message tells the player of it. The badge
    // can light up only if the phone asks again after the cut.
    player.server->players.find(mine)->part("applies").add(stranger.uid);
    player.network->cut();
    player.wait(10);
    CHECK(player.server->session(mine).presence.isTable());
    CHECK(seen() == before);
    CHECK(badges().isLit("friend.apply"));

    player.other->ask("friend.chatFriend", Value::of({{"uid", mine}, {"chat", "Good night"}}));
    player.wait(1);
    CHECK(badges().isLit("friend.chat"));
    player.server->players.find(mine)->setPart("friends", Value::of()); // the news of it is lost
    player.network->cut();
    player.wait(10);
    // With the friend gone from the records, nobody is left whose line could be unread. The badge
    // has to be worked out from the fresh list and not kept from before the cut.
    CHECK(!badges().isLit("friend.chat"));
}

TEST_CASE("a room by its number: who waits can leave, and who comes in finds the owner") {
    Evening player;
    const auto openRoom = [&] {
        player.tap("btn_mainui_friend");
        player.tap("btn_friend_wechat");
        player.wait(1);
        player.shoot("rooms");
        player.tap("btn_wechatPK_crate");
        player.wait(2);
        return player.textOf("txt_wechat_invent");
    };
    CHECK(openRoom().find(userInfo().getNickname()) != std::string::npos);
    player.shoot("room_waiting");
    player.tap("btn_wechat_invent_ok");
    player.wait(0.5);
    player.shoot("room_shared");
    CHECK(files::exists("data://screenshot.jpeg"));
    player.wait(4);
    config().platform = "iOS";
    std::string sent;
    // Stands in for the host's side of sharing. The two questions are answered with yes, and
    // sendImage notes its two values with a blank between them, which makes "<path> timeline" in
    // the check below.
    auto& wechat = player.program->bridge.answers["wxsdk"];
    for (const char* question : {"isInstall", "isSupport"})
        wechat[question] = [](const HostValues&) { return HostValue(true); };
    wechat["sendImage"] = [&](const HostValues& values) {
        sent = values[0].value().text() + " " + values[1].value().text();
        return HostValue();
    };
    player.tap("btn_wechat_invent_ok_1");
    player.wait(0.5);
    CHECK(sent == files::path("data://screenshot.jpeg") + " timeline");
    CHECK(!player.sees("txt_pushTips_content"));
    config().platform = "win32";
    player.complaints->announced = {"screenshot.jpeg"};
    // No space is left, so the picture can't be written, and the player reads that instead of a
    // missing picture being shared. The limit would go on for whatever is written later, so it is
    // lifted right after the check.
    files::setSpace(0);
    player.tap("btn_wechat_invent_ok");
    CHECK(player.textOf("txt_pushTips_content") == format("${WECHAT_UNSHARED}", {}));
    player.shoot("room_unshared");
    files::setSpace(-1);
    player.tap("btn_wechat_invent_exit");
    REQUIRE(player.awaits("btn_mainui_friend"));

    // The other one's room, first by a wrong number.
    std::string number;
    // The number is filled in when the reply comes, during the wait below. Before that it is empty
    // and can't be typed.
    player.other->ask("room.createRoom", {}, [&](const Value& reply) { number = written(reply["value"]); });
    player.other->ask("friend.statusFriend", Value::of({{"type", "wechatBattleMatch"}}));
    player.wait(1);
    player.tap("btn_mainui_friend");
    player.tap("btn_friend_wechat");
    player.tap("btn_wechatPK_join");
    player.wait(1);
    // A lenient reader of numbers would take this for 1000. The dialog has to refuse it and stay
    // open, as the right number is typed into the same one.
    player.write("1e3");
    player.tap("btn_frameInput_yes");
    player.wait(0.5);
    player.shoot("room_wrong");
    CHECK(player.sees("txt_frameInput_3"));
    player.type("cont_frameInput_enter", number.c_str());
    player.tap("btn_frameInput_yes");
    player.wait(0.5);
    // The owner has to come to the table too, and without screens the phone does so only by this
    // request.
    player.other->play("play.friendApply", Value::of({{"level", 9}, {"uid", userInfo().getUid()}}));
    player.wait(4);
    REQUIRE(player.other->isPlaying());
    CHECK(!player.sees("btn_frameInput_yes"));
    player.wait(10);
    player.network->cut();
    REQUIRE(player.playToTheEnd(0.03)); // reaches nothing
    CHECK(player.other->result.text() == "win");
    CHECK(player.textOf("fnt_resultBg_num") == "0 : 1");
    player.tap("btn_resultBg_left");
    CHECK(player.awaits("btn_mainui_friend"));
}

TEST_CASE("the owner of a room waits on when a guest doesn't make it to the table") {
    Evening player;
    std::string number;
    net<Net_wechatBattle>().createRoom([&](const Value&, const std::string& given) {
        number = given;
        leaveFor("wechatBattleReady", {given});
    });
    player.wait(2);
    // Enters as a guest and returns the owner's uid, or a blank text if the reply names none. The
    // callback writes to a local value, so the reply has to come within the wait.
    const auto enterRoom = [&] {
        Value owner;
        player.other->ask("room.friendEnterRoom", Value::of({{"roomId", number}}),
                          [&](const Value& reply) { owner = reply["uid"]; });
        player.wait(1);
        return owner.text();
    };
    CHECK(enterRoom() == userInfo().getUid());
    // The guest has entered the room but never applies for the match. After 25 seconds the owner
    // still waits, and the same number lets the guest in a second time.
    player.wait(25); // and nobody comes
    REQUIRE(player.sees("btn_wechat_invent_exit"));
    CHECK(enterRoom() == userInfo().getUid());
    player.other->play("play.friendApply", Value::of({{"level", 9}, {"uid", userInfo().getUid()}}));
    player.wait(4);
    CHECK(player.other->isPlaying());
    // Once the match runs, the number no longer leads to an owner.
    CHECK(enterRoom().empty());
}

TEST_CASE("the owner of a room waits at the empty table, and reads when the room has gone meanwhile") {
    Evening player;
    player.tap("btn_mainui_friend");
    player.tap("btn_friend_wechat");
    player.tap("btn_wechatPK_crate");
    REQUIRE(player.awaits("btn_wechat_invent_exit"));
    player.wait(2);
    player.shoot("room_table");
    CHECK(player.textOf("txt_titleEnemy_name") == textkeys::replace("${ROOM_AWAITED}"));
    FriendRooms& rooms = player.server->keep<FriendRooms>();
    const std::string mine = userInfo().getUid();
    // For a player who already has a room, open gives the number of that room, so it also serves
    // to read the number. A cut line alone must leave it as it is, without a message.
    const int number = rooms.open(mine);
    player.network->cut();
    player.wait(5);
    CHECK(!player.sees("txt_pushTips_content"));
    CHECK(rooms.open(mine) == number);

    // The room is closed behind the player's back, so the phone learns of it only when it connects
    // again. It then shows a message, and the player owns a room again.
    rooms.close(mine);
    player.network->cut();
    REQUIRE(player.awaits("txt_pushTips_content"));
    player.shoot("room_new_number");
    player.wait(2);
    const int next = rooms.open(mine);
    CHECK(rooms.owner(std::to_string(next)) == mine);

    player.wait(1000); // nobody comes, and then the game is closed to look for somebody
    // From here on no phone is connected for the owner. The room has to keep its number for these
    // 300 seconds, so that whoever was told it can still come.
    player.game = nullptr;
    player.wait(300);
    CHECK(rooms.numberOf(mine) == next);
    player.start();
    player.enter();
    REQUIRE(player.awaits("btn_wechat_invent_exit"));
    player.wait(1);
    CHECK(rooms.isWaiting(mine));
    player.tap("btn_wechat_invent_exit");
    REQUIRE(player.awaits("btn_mainui_friend"));
    // Leaving by the button gives the room up, unlike closing the game; 0 stands for no room.
    CHECK(rooms.numberOf(mine) == 0);
}

TEST_CASE("a friend writes during a match, and the line leads to the talk") {
    Evening player;
    player.becomeFriends();
    player.tap("btn_pop_friend_close");
    player.wait(1);
    player.sitDown();
    const auto write = [&](const char* words) {
        player.other->ask("friend.chatFriend", Value::of({{"uid", userInfo().getUid()}, {"chat", words}}));
    };
    // Three lines in quick succession: the last one is what shows at the table.
    for (const char* words : {"one", "two", "Well played!"}) write(words);
    player.wait(1.5);
    player.shoot("match_talk");
    CHECK(player.textOf("txt_friendTalk_game_playerTalk") == "Well played!");
    player.tap("btn_friendTalk_game");
    player.wait(1);
    CHECK(player.sees("btn_friendTalk_send"));
    player.tap("btn_pop_friend_close");
    player.wait(6);
    CHECK(!player.sees("btn_friendTalk_game"));
}

TEST_CASE("a phrase is heard on the other side, and no second one for a while") {
    Evening player;
    player.becomeFriends();
    player.sitDown();
    // Gives the place of an edge across the screen: a share of 0 is the left end of the widget and
    // 1 the right one. World coordinates make widgets with different parents comparable.
    const auto edge = [&](const char* name, double share) {
        gameui::UIBase* const box = player.find(name);
        REQUIRE(box);
        return box->getNode()->localToWorld({box->getSize().width * share, 0}).x;
    };
    // Returns how many phrases the other has heard since the start, not just the new one. A
    // refused phrase therefore leaves the number as it was, which gives 1, 1 and 2.
    const auto heardAfterTalk = [&](bool isSaid) {
        player.tap("btn_menuGame_l");
        player.wait(1);
        player.shoot("match_phrases");
        player.tapIn("ver_menuTalk_slt_talkBtn", {100, 30});
        player.wait(1);
        player.shoot("match_phrase");
        if (isSaid) { // beside what the referee says
            CHECK(edge("s9_talkPlayer_bg", 0) >= 0);
            CHECK(edge("s9_talkPlayer_bg", 1) <= edge("cont_menuGame_msg_r", 0));
        }
        // The menu may have closed by itself after the phrase, so it is put away only if it still
        // shows.
        if (player.sees("btn_menuGame")) player.tap("btn_menuGame");
        player.wait(1);
        return std::count(player.other->heard.begin(), player.other->heard.end(), "play.talk");
    };
    CHECK(heardAfterTalk(true) == 1);
    CHECK(heardAfterTalk(false) == 1);
    // By the waits alone the second phrase comes three seconds after the first and is refused.
    // With these five the third comes eleven seconds after the first and is heard.
    player.wait(5);
    CHECK(heardAfterTalk(true) == 2);
}
