// Two players who meet: one plays the game, the other is a phone without screens.
#include "../server/game/bare_phone.h"
#include "game/frame/by_key.h"
#include "game/session/badges.h"
#include "game/session/net_friend.h"
#include "game/session/user_info.h"
#include "journey.h"


namespace {
struct Evening : Journey {
    std::unique_ptr<BarePhone> other;
    std::map<std::string, Value> told; // the last push of each command to the other

    Evening() {
        server->settings.grown = true;
        enter();
        REQUIRE(awaits("btn_mainui_cue"));
        other = std::make_unique<BarePhone>();
        wait(2);
        REQUIRE(!other->uid.empty());
        other->ask("friend.statusFriend", Value::of({{"type", "main"}}));
        wait(1);
    }

    const Player& me() { return *server->players.find(userInfo().getUid()); }
    std::string nameOf(const std::string& uid) { return server->players.find(uid)->info()["nickname"].text(); }
    Value toMe() { return Value::of({{"uid", userInfo().getUid()}}); }

    void becomeFriends() {
        other->ask("friend.applyFriend", Value::of({{"nickname", userInfo().getNickname()}}));
        wait(1);
        tap("btn_mainui_friend");
        tap("btn_friendApply_ok");
        wait(1);
    }
};
} // namespace

TEST_CASE("two players become friends, talk, and meet at the table") {
    Evening player;
    CHECK(!badges().isLit("friend"));
    player.becomeFriends();
    player.shoot("friends");
    CHECK(!badges().isLit("friend"));
    CHECK(player.textOf("fnt_friend_num") == "1/1");
    CHECK(player.me().part("friends").size() == 1);

    // What is written is shown as it stands.
    const std::string strange = "${OK} %s |cffff0000 " + std::string(200, 'w') + " 你好";
    player.other->ask("friend.chatFriend",
                      Value::of({{"uid", userInfo().getUid()}, {"chat", strange}}));
    player.wait(1);
    CHECK(badges().isLit("friend.chat"));
    CHECK(player.textOf("fnt_friend_newMessage_num") == "1");
    player.shoot("friends_wrote");
    player.tap("btn_friend_talking");
    player.wait(1);
    CHECK(!badges().isLit("friend.chat"));
    player.type("cont_friendTalk_talking_input", "One more before midnight?");
    player.tap("btn_friendTalk_send");
    player.wait(1);
    player.shoot("friends_talk");
    const Value lines = net<Net_friend>().getFriend(player.other->uid)["chatInfo"]["list"];
    REQUIRE(lines.size() == 2);
    CHECK(lines[1]["text"].text() == strange);
    CHECK(lines[2]["text"].text() == "One more before midnight?");
    player.tap("btn_pop_friend_close");
    player.wait(1);
    CHECK(!player.sees("spi_friend_newMessage"));

    player.tap("btn_friend_invite");
    player.wait(1);
    player.shoot("friends_invited");
    player.other->ask("friend.agreeFriendBattle", player.toMe());
    player.other->play("play.friendApply", Value::of({{"level", 9}, {"uid", userInfo().getUid()}}));
    player.wait(3);
    CHECK(player.other->isPlaying());
}
