// Friends, whoever asks to become one, and rooms that are shared by their number.
#include "server/game/rooms.h"
#include "server/game/server.h"
#include "tests/server/game/phone.h"

#include <algorithm>
#include <doctest/doctest.h>

TEST_CASE("who asks for a friendship again isn't announced again") {
    World world;
    Phone ann(world.app), ben(world.app);
    ann.ask("user.guest");
    ben.ask("user.guest");
    ben.ask("userProfile.setNickname", Value::of({{"nickname", "Ben"}}));
    // The repeats are answered like the first request, without an error. Only the push to Ben is
    // left out.
    for (int i = 0; i < 5; ++i)
        CHECK(ann.ask("friend.applyFriend", Value::of({{"nickname", "Ben"}}))["err"].isNothing());
    CHECK(std::count_if(ben.pushes.begin(), ben.pushes.end(),
                        [](const auto& one) { return one.first == "friend.pushApplyFriend"; }) == 1);
}

TEST_CASE("of those who ask for a friendship the last hundred are kept") {
    World world;
    Phone ann(world.app), ben(world.app);
    const std::string a = ann.ask("user.guest")["uid"].text(), b = ben.ask("user.guest")["uid"].text();
    ben.ask("userProfile.setNickname", Value::of({{"nickname", "Ben"}}));
    // Put straight into the list, because so many requests from one home would be refused.
    for (int i = 0; i < 150; ++i)
        world.server.players.find(b)->part("applies").add(world.server.players.create(false).uid);
    CHECK(ben.ask("friend.getApplyList")["data"].size() == 100);
    ann.ask("friend.applyFriend", Value::of({{"nickname", "Ben"}}));
    const Value left = ben.ask("friend.getApplyList")["data"];
    REQUIRE(left.size() == 100);
    // The list was full, so Ann's request pushed out the oldest and stands last. The newest are
    // kept, not the first to come.
    CHECK(left[100]["uid"].text() == a);
}

TEST_CASE("of the many accounts of one home ten may ask somebody at once") {
    World world;
    Phone ben(world.app), crowd(world.app);
    ben.ask("user.guest");
    ben.ask("userProfile.setNickname", Value::of({{"nickname", "Ben"}}));
    // Logs in as a new guest each time, so one phone can stand for many accounts. True if the
    // request was accepted.
    const auto asks = [](Phone& phone) {
        phone.ask("user.guest");
        return phone.ask("friend.applyFriend", Value::of({{"nickname", "Ben"}}))["err"].isNothing();
    };
    int heard = 0;
    for (int i = 0; i < 30; ++i) heard += asks(crowd);
    CHECK(heard == 10);
    // Set before Ann's phone is made, so that her connection comes from another home. The ten used
    // up by the crowd don't count against her.
    world.net.home = "elsewhere";
    Phone ann(world.app);
    CHECK(asks(ann));
    // Ten from the crowd and one from Ann: the twenty that were refused never reached Ben.
    CHECK(ben.pushes.size() == 11);
}

TEST_CASE("friends hear of each other, strangers don't") {
    World world;
    Phone ann(world.app), ben(world.app), eve(world.app);
    const std::string a = ann.ask("user.guest")["uid"].text(), b = ben.ask("user.guest")["uid"].text();
    eve.ask("user.guest");
    // Written into both lists, as each side's list is its own.
    world.server.players.find(a)->part("friends").add(b);
    world.server.players.find(b)->part("friends").add(a);
    ann.ask("friend.statusFriend", Value::of({{"type", "main"}}));
    world.app.run(0.1);
    REQUIRE(ben.pushes.size() == 1);
    CHECK(ben.pushes[0].second["data"].same(Value::of({{"uid", a}, {"type", "main"}})));
    CHECK(ben.ask("friend.getList")["data"][1]["status"]["type"].text() == "main");
    // Ben has one friend, and with a count of 1 there is nothing left to send.
    CHECK(ben.ask("friend.getList", Value::of({{"count", 1}}))["data"].size() == 0);

    CHECK(eve.ask("friend.applyFriendBattle", Value::of({{"uid", a}}))["err"].truth());
    // Eve isn't a friend, so her deletion must not reach Ann, as the next line checks.
    eve.ask("friend.deleteFriend", Value::of({{"uid", a}}));
    CHECK(ann.pushes.empty());
    CHECK(ben.ask("friend.applyFriendBattle", Value::of({{"uid", a}}))["err"].isNothing());
    world.app.run(0.1);
    REQUIRE(ann.pushes.size() == 1);
    CHECK(ann.pushes[0].first == "friend.pushApplyFriendBattle");
    CHECK(ann.pushes[0].second["data"]["uid"].text() == b);

    // A break of some seconds is nobody's business.
    ann.connection->close();
    world.app.run(8);
    // Still only the first push after 8 seconds. After 20 Ann is reported as offline, so the
    // patience of the server ends somewhere between the two.
    CHECK(ben.pushes.size() == 1);
    world.app.run(12);
    REQUIRE(ben.pushes.size() == 2);
    CHECK(ben.pushes[1].second["data"]["type"].text() == "offline");
    CHECK(eve.pushes.empty());
}

TEST_CASE("a room is kept for an owner who is away, and whoever comes meanwhile is told") {
    World world;
    // Held by a pointer because each return is made with a new phone, which resumes the old
    // session by its sid.
    auto owner = std::make_unique<Phone>(world.app);
    Phone friendly(world.app);
    const Value in = owner->ask("user.guest");
    friendly.ask("user.guest");
    const Value waits = Value::of({{"type", "wechatBattleMatch"}});
    const int number = owner->ask("room.createRoom")["value"].whole();
    owner->ask("friend.statusFriend", waits);
    const auto enter = [&](int room) {
        return friendly.ask("room.friendEnterRoom", Value::of({{"roomId", std::to_string(room)}}));
    };
    // The first means that there is no such room any more, the second that the room is kept but
    // its owner isn't waiting in it.
    constexpr int gone = 210901, away = 210902;
    CHECK(enter(number)["uid"] == in["uid"]);
    // Cuts the owner off for that long and then brings it back. The answer is the one a friend
    // gets at the door just before the return. Time passes in steps of 20 seconds, 12 of them for
    // 240, so that the friend can be heard from in between.
    const auto comeBack = [&](double seconds) {
        owner->connection->close();
        for (double t = 0; t < seconds; t += 20) {
            world.app.run(20);
            friendly.ask("friend.getList"); // it would be taken for gone as well
        }
        const int answer = enter(number)["err"].whole();
        owner = std::make_unique<Phone>(world.app);
        owner->ask("conn.resume", Value::of({{"sid", in["sid"]}}));
        return answer;
    };
    CHECK(comeBack(240) == away);
    CHECK(enter(number)["err"].whole() == away); // in the lobby, as it seems
    // Creating again gives back the room that was kept, not a second one, and the status opens it
    // once more.
    CHECK(owner->ask("room.createRoom")["value"].whole() == number);
    owner->ask("friend.statusFriend", waits);
    CHECK(enter(number)["uid"] == in["uid"]);

    // After 900 seconds the room isn't kept any longer, and the next one has another number.
    CHECK(comeBack(900) == gone);
    const int next = owner->ask("room.createRoom")["value"].whole();
    CHECK(next != number);
    owner->ask("friend.statusFriend", waits);
    CHECK(enter(next)["uid"] == in["uid"]);
    owner->ask("room.deleteRoom", Value::of({{"roomId", std::to_string(next)}}));
    // A room that its owner deletes is gone at once, without the wait of an absent owner.
    CHECK(enter(next)["err"].whole() == gone);
}

TEST_CASE("who hears of a room long after it has gone gets one that is there") {
    World world;
    auto owner = std::make_unique<Phone>(world.app);
    const Value in = owner->ask("user.guest");
    const auto create = [&] { // the same request, as a phone repeats it
        const Value reply = owner->ask("room.createRoom", Value::of({{"askId", 1}, {"answered", 0}}));
        return std::to_string(reply["value"].whole());
    };
    const std::string first = create();
    const FriendRooms& rooms = world.server.keep<FriendRooms>();
    CHECK(rooms.owner(first) == in["uid"].text());
    owner->connection->close();
    world.app.run(900);
    // The room was given up while the owner was away, though the owner's session can still be
    // resumed.
    CHECK(rooms.owner(first) == "");
    owner = std::make_unique<Phone>(world.app);
    owner->ask("conn.resume", Value::of({{"sid", in["sid"]}}));
    // The request has the same askId as the first, so a reply that was merely remembered would
    // name the room that has gone. The number given now has to belong to a room with this owner.
    CHECK(rooms.owner(create()) == in["uid"].text());
}

TEST_CASE("of a flood of lines to a phone whose connection has gone only the last are kept") {
    World world;
    Phone ben(world.app);
    const Value login = ben.ask("user.guest");
    const std::string benUid = login["uid"].text();
    // The inner loop moves i on, so thirty phones write ten lines each, numbered 1 to 300. Each
    // sender has Ben in its own list, which is enough for writing to him.
    for (int i = 0; i < 300;) {
        Phone one(world.app);
        world.server.players.find(one.ask("user.guest")["uid"].text())->part("friends").add(benUid);
        for (const int last = i + 10; i < last;)
            one.ask("friend.chatFriend", Value::of({{"uid", benUid}, {"chat", std::to_string(++i)}}));
    }
    // Forgets what arrived earlier, so that only what the server sends after the session is
    // resumed is counted.
    ben.pushes.clear();
    ben.dial();
    ben.ask("conn.resume", Value::of({{"sid", login["sid"]}}));
    world.app.run(1);
    std::vector<std::string> lines;
    for (const auto& [cmd, message] : ben.pushes)
        if (cmd == "friend.pushChatFriend") lines.push_back(message["data"]["chat"].text());
    REQUIRE(lines.size() == 100);
    // Of 300 lines the last 100 are kept, so the first 200 are dropped and 201 leads, still in the
    // order of writing.
    CHECK((lines.front() == "201" && lines.back() == "300"));
}

TEST_CASE("a line to a phone that was just put away is read when it is taken up again") {
    World world;
    Phone ann(world.app), ben(world.app);
    const std::string annUid = ann.ask("user.guest")["uid"].text();
    const Value login = ben.ask("user.guest");
    const std::string benUid = login["uid"].text();
    world.server.players.find(annUid)->part("friends").add(benUid);
    const Value line = Value::of({{"uid", benUid}, {"chat", "Tonight?"}});
    ben.connection->cancel(); // nothing more is read, and nobody is told
    // Ann is told of no error, as the server can't know yet that nobody is reading.
    CHECK(ann.ask("friend.chatFriend", line)["err"].isNothing());
    // Ten minutes later the session can still be resumed, and the line has been kept for it.
    world.app.run(600);
    ben.dial();
    ben.ask("conn.resume", Value::of({{"sid", login["sid"]}}));
    world.app.run(1);
    const auto isLine = [](const auto& one) { return one.second["data"]["chat"].text() == "Tonight?"; };
    // Exactly once: a line that was sent but never read must be neither lost nor doubled.
    CHECK(std::count_if(ben.pushes.begin(), ben.pushes.end(), isLine) == 1);
}
