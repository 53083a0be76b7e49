// One player can't drown another's line, whatever the phone sends.
#include "engine/core/tabletext.h"
#include "tests/server/game/phone.h"

#include <functional>

namespace {

constexpr double slow = 10000; // bytes a second, of a phone far from everything

// Two guests who are friends, each in the other's list, written straight into the server's data.
// The uids are kept in the order of the phones: 0 is Ann, 1 is Ben. Both are needed before the
// lists can be filled, hence two loops.
struct Pair : World {
    Pair() : ann(app), ben(app) {
        for (Phone* one : {&ann, &ben}) uids.push_back(one->ask("user.guest")["uid"].text());
        for (const int one : {0, 1}) server.players.find(uids[one])->part("friends").add(uids[1 - one]);
    }
    // What reaches Ben while Ann sends that for ten seconds, as often as her line takes it; in bytes a second.
    double flood(const std::vector<std::pair<std::string, Value>>& messages) {
        // Only what is pushed from here on is counted, so several floods can follow one another in
        // a test.
        const size_t before = ben.pushes.size();
        // 600 frames of a sixtieth are ten seconds, with 50 requests each, so 30000 in all, taking
        // the messages in turn. No reply is waited for, and each request gets a table of its own.
        for (int frame = 0; frame < 600; ++frame) {
            for (int i = 0; i < 50; ++i) {
                const auto& [cmd, args] = messages[static_cast<size_t>(i) % messages.size()];
                ann.connection->sendRequest([](const Value&) {}, cmd, args.clone());
            }
            app.frame(1.0 / 60);
        }
        // Measured as the command's name and the message written out as text, which is near enough
        // for a limit like this.
        size_t bytes = 0;
        for (size_t i = before; i < ben.pushes.size(); ++i)
            bytes += ben.pushes[i].first.size() + stringize(ben.pushes[i].second).size();
        return static_cast<double>(bytes) / 10;
    }
    Value toBen(const char* key = "x", const Value& value = {}) const {
        Value args = Value::of({{"uid", uids[1]}});
        args.set(key, value);
        return args;
    }

    Phone ann, ben;
    std::vector<std::string> uids;
};

} // namespace

TEST_CASE_FIXTURE(Pair, "a friend who floods somebody is heard now and then") {
    // Passed on without a limit, 30000 lines of 4000 letters would be 12 million bytes a second.
    // Below the limit fewer than 25 of them fit into the ten seconds.
    const std::string longest(4000, 'x');
    CHECK(flood({{"friend.chatFriend", toBen("chat", longest)}}) < slow);
    CHECK(flood({{"friend.statusFriend", Value::of({{"type", "main"}})}}) < slow);
    CHECK(ann.ask("friend.statusFriend", Value::of({{"type", longest}}))["err"].truth());
    // Four kinds in turn, so their sum has to stay below the limit, not just each by itself.
    CHECK(flood({{"friend.applyFriendBattle", toBen()},
                 {"friend.agreeFriendBattle", toBen()},
                 {"friend.refusalFriendBattle", toBen()},
                 {"friend.cancelFriendBattle", toBen()}}) < slow);
    // What is new at last is heard all the same.
    ann.ask("friend.statusFriend", Value::of({{"type", "cueBox"}}));
    app.run(2);
    CHECK(ben.pushes.back().second["data"]["type"].text() == "cueBox");
    app.run(10);
    // The flood must not silence Ann for good: after a pause her line is accepted again.
    CHECK(ann.ask("friend.chatFriend", toBen("chat", "Sorry!"))["err"].isNothing());
}

TEST_CASE_FIXTURE(Pair, "whoever knows a friend's room doesn't flood who waits there") {
    const Value number = ben.ask("room.createRoom")["value"];
    // Without this status the owner counts as away and nobody can enter.
    ben.ask("friend.statusFriend", Value::of({{"type", "wechatBattleMatch"}}));
    const Value room = Value::of({{"roomId", std::to_string(number.whole())}});
    // Has to succeed once, or the flood would consist of refusals, which never concern Ben.
    CHECK(ann.ask("room.friendEnterRoom", room)["err"].isNothing());
    CHECK(flood({{"room.friendEnterRoom", room}}) < slow);
}

TEST_CASE_FIXTURE(Pair, "who joins a cup and leaves it without end doesn't flood the others") {
    app.setWallTime(1800100800); // a Saturday at noon: all cups are open
    // Keeps the joining from ending early for want of chips.
    for (const std::string& uid : uids) server.players.find(uid)->info().set("chip", 1e6);
    const Value cup = Value::of({{"room", 8}, {"id", 1}});
    // Ben has to be in the cup himself, for only then does Ann's coming and going matter to him.
    REQUIRE(ben.ask("play.applyLeague", cup)["err"].isNothing());
    CHECK(flood({{"play.applyLeague", cup}, {"play.cancelLeague", cup}}) < slow);
}

TEST_CASE_FIXTURE(Pair, "an opponent's flood of aims leaves the line free for one's own turn") {
    const Value club = Value::of({{"id", 1}});
    // Sent without waiting for the reply, so that Ben's request can meet it. The enemy in his
    // reply shows that the two are paired.
    ann.connection->sendRequest([](const Value&) {}, "play.apply", club);
    REQUIRE(ben.ask("play.apply", club)["enemy"]["uid"].text() == uids[0]);
    for (Phone* one : {&ann, &ben}) one->ask("play.ready");
    app.run(4);
    // Ann's turn, if need be after a foul.
    ben.ask("play.hit", Value::of({{"vigor", 3000}, {"rx", 0}, {"ry", 65536}, {"tx", 0}, {"ty", 0}}));
    // Leaves time for Ben's stroke to end, if it was his turn, before Ann's flood begins.
    app.run(8);
    const Value to = Value::of({{"x", -40000}, {"y", 50000}});
    CHECK(flood({{"play.move_subline", to}, {"play.tech_ball", {}}, {"play.free_ball", to}}) < slow);
    CHECK(flood({{"play.cancel", {}}, {"play.reline", {}}, {"play.move_subline", to}}) < slow);
}
