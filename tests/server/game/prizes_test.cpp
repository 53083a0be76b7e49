// Prizes that somebody must send, and codes that only some know.
#include "engine/io/files.h"
#include "engine/net/memory_network.h"
#include "server/game/house.h"
#include "server/game/prizes.h"
#include "tests/server/game/bare_phone.h"
#include "tests/server/game/phone.h"
#include "tests/support/folder.h"
#include "tests/support/full_disk.h"

#include <doctest/doctest.h>

namespace {

// Players kept in the data folder, so that a second server started on the same folder takes up
// what the first one left.
ServerSettings keeping() {
    ServerSettings settings;
    settings.file = "data://players.db";
    return settings;
}

} // namespace

TEST_CASE("a phone card that is sent lies in the data folder until somebody has seen to it") {
    const TestFolder folder;
    files::setRoots({"build/package", folder.path + "/data"});
    App life;
    MemoryNetwork net;
    const auto orders = [] { return files::list("data://prizes"); };
    {
        GameServer server(keeping());
        REQUIRE(server.start() == "");
        BarePhone phone;
        life.run(1);
        const auto cards = [&] { return server.players.find(phone.uid)->part("props").size(); };
        // The card is put straight into the backpack under index 7, the number by which the phone
        // then uses it.
        server.players.find(phone.uid)->part("props").add(
            Value::of({{"index", 7}, {"itemID", "15901001"}, {"indexType", "item"}, {"num", 1}}));
        const auto send = [&](const char* number) {
            return phone
                .replyTo("props.usePropsPrepaiedCard",
                         Value::of({{"index", 7}, {"phoneNumber", number}}))["err"]
                .whole();
        };
        // A number that can't be a phone's is refused before the card is taken.
        CHECK(send("nobody") != 0);
        CHECK(cards() == 1);
        CHECK(send("13345678901") == 0);
        CHECK(cards() == 0);
        // Without space the order can't be written out as a file, though the card is already gone.
        // The server is then ended, so what the next one writes must come from the saved order.
        files::setSpace(0); // the order is saved, and waits
        life.run(3);
        files::setSpace(-1);
        CHECK(orders().empty());
    }
    GameServer server(keeping());
    REQUIRE(House(server).begin() == "");
    REQUIRE(server.start() == "");
    life.run(3);
    REQUIRE(orders().size() == 1);
    std::string order;
    files::read("data://prizes/" + orders().front(), order);
    // A find that gives 0 means that the text begins with these words; more may follow.
    CHECK(order.find("¥5 phone card (15901001)\nto 13345678901") == 0);
    // Removing the file is how somebody tells the server that the order was seen to. It must not
    // be written again in the seconds after.
    files::remove("data://prizes/" + orders().front());
    life.run(5);
    CHECK(orders().empty());
}

TEST_CASE("an order that was seen to doesn't come again while the database has no room to forget it") {
    const TestFolder folder;
    files::setRoots({"build/package", folder.path + "/data"});
    World world(keeping());
    BarePhone phone;
    world.app.run(1);
    int orders = 0;
    // Plays the person who sees to orders: takes away each file and counts it, so an order that
    // came twice would be counted twice.
    const auto seeTo = [&] {
        for (const std::string& one : files::list("data://prizes")) {
            files::remove("data://prizes/" + one);
            ++orders;
        }
    };
    world.server.keep<PrizeOrders>().add(*world.server.players.find(phone.uid), "15901001", "13345678901");
    // Saved while there is still room; from here on only the forgetting can fail.
    REQUIRE(world.server.players.save());
    {
        const FullDisk full;
        const rlimit little{4000, full.limit.rlim_max}; // for a small file, not for the journal
        // Raises the limit that FullDisk has set to 4000 bytes: the order's file fits and can be
        // written and seen to, but the database can't record that it is done. The hard limit stays
        // as it was.
        setrlimit(RLIMIT_FSIZE, &little);
        for (int second = 0; second < 10; ++second) world.app.run(1), seeTo();
    }
    // The disk has room again. An order that had only been held back would come out in these ten
    // seconds.
    for (int second = 0; second < 10; ++second) world.app.run(1), seeTo();
    CHECK(orders == 1);
}

TEST_CASE("an order says how its player has played, and asks for a look at who may be made up") {
    const TestFolder folder;
    files::setRoots({"build/package", folder.path + "/data"});
    World world(keeping());
    BarePhone ann(0.9), ben(0.3);
    world.app.run(1);
    // Adds an order, gives the server two seconds to write it, then reads and removes the file, so
    // that the next call finds its own order alone.
    const auto order = [&](const BarePhone& phone, const char* number) {
        world.server.keep<PrizeOrders>().add(*world.server.players.find(phone.uid), "15901001", number);
        world.app.run(2);
        std::string text;
        for (const std::string& file : files::list("data://prizes")) {
            files::read("data://prizes/" + file, text);
            files::remove("data://prizes/" + file);
        }
        return text;
    };
    const auto holds = [](const std::string& text, const char* words) {
        return text.find(words) != text.npos;
    };
    for (BarePhone* one : {&ann, &ben}) one->play("play.apply", Value::of({{"id", 1}}));
    // For the first nine seconds the match may not have begun, and isPlaying would end the loop at
    // once; after that it runs until ann has finished.
    for (int second = 0; second < 3000 && (second < 9 || ann.isPlaying()); ++second) world.app.run(1);
    world.app.run(1);
    const std::string first = order(ann, "13345678901");
    CHECK(holds(first, "Look before you send it.\nDays played: 1\nMatches: 1\n"));
    CHECK(holds(first, "People met: 1\nOther addresses that they came from: 0\n"));

    // Somebody who has been here for a while, and met people from all over.
    const auto settle = [&](const BarePhone& phone) {
        // Changes the player's own record: nine days, and five people from 100001 to 100005 with a
        // different number for each. That is enough for the order to come without a call for a
        // look.
        const Value played = world.server.players.find(phone.uid)->part("played");
        played.set("days", 9);
        for (int i = 1; i <= 5; ++i) played["met"].set("10000" + std::to_string(i), i);
    };
    settle(ann), settle(ben);
    CHECK_FALSE(holds(order(ann, "13345678901"), "Look"));
    CHECK_FALSE(holds(order(ben, "13345678902"), "Look"));
    // With the country's prefix in front it is still the number to which ann's cards went, and two
    // players with one number are worth a look.
    CHECK(holds(order(ben, "+8613345678901"), "Look")); // hers
}

TEST_CASE("whoever guesses at codes and rooms soon waits, and who knows them is let in") {
    files::setRoots({"build/package", files::roots().data});
    App life;
    MemoryNetwork net;
    ServerSettings settings;
    settings.codes = Value::of({{"SUMMER26", Value::of()}});
    GameServer server(settings);
    REQUIRE(server.start() == "");
    BarePhone owner, thief, friendly;
    life.run(1);
    const std::string room = std::to_string(owner.replyTo("room.createRoom")["value"].whole());
    owner.replyTo("friend.statusFriend", Value::of({{"type", "wechatBattleMatch"}}));
    const auto enter = [](BarePhone& phone, const std::string& number) {
        return phone.replyTo("room.friendEnterRoom", Value::of({{"roomId", number}}))["err"].whole();
    };
    const auto redeem = [](BarePhone& phone, const char* code) {
        return phone.replyTo("cdk.exchangeCDK", Value::of({{"giftCode", code}}))["err"].whole();
    };
    // Counts the tries that were really looked at, that is, answered with anything but tooMuch. It
    // runs on through the guesses at codes below, so the 20 there include these.
    int looked = 0;
    for (int i = 0; i < 100; ++i) looked += enter(thief, "0000") != errors::tooMuch;
    CHECK(looked < 10);
    // Even the right number is refused while the thief has to wait, so the answer gives nothing
    // away.
    CHECK(enter(thief, room) == errors::tooMuch);
    CHECK(enter(friendly, "0001") != errors::tooMuch); // mistyped
    CHECK(enter(friendly, room) == 0);
    // Guesses at codes are counted apart from guesses at rooms: the thief is held up at rooms but
    // can still redeem a code.
    CHECK(redeem(thief, "SUMMER26") == 0); // another secret
    for (int i = 0; i < 100; ++i) looked += redeem(thief, "WINTER") != errors::tooMuch;
    CHECK(looked < 20);
    // Half a minute without guessing is enough to be heard again.
    life.run(30);
    CHECK(enter(thief, room) == 0);
}
