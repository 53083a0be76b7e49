// Whoever comes back finds everything as it is.
#include "tests/server/game/bare_phone.h"
#include "tests/server/game/phone.h"

#include "server/game/battles.h"
#include "server/game/boards.h"
#include "server/game/mails.h"
#include "server/game/orders.h"
#include "server/game/tasks.h"
#include "server/game/vip.h"
#include "tests/support/folder.h"

namespace {

// Runs a server and its phones together in a simulated World and checks what players find after a
// lost line, a new day, a full disk or a restart. Guest logs in and asks single requests, while
// BarePhone is used where matches are played. Requests go in through a phone, and the results are
// read from its answers and counts or straight from the server's players. Disk supplies settings
// with a player file in a test folder, so a second World built from the same settings continues
// from what the first one saved. A Guest refers to its World and has to be gone before it.
int counted(const Phone& phone, const char* what) {
    return phone.counts[what].whole();
}

struct Guest {
    explicit Guest(World& w) : world(w), phone(w.app) {
        const Value in = phone.ask("user.guest");
        uid = in["uid"].text();
        sid = in["sid"].text();
        phone.ask("user.getInfo");
        world.app.run(0.1);
    }
    // Looks the player up at each call instead of keeping a pointer, so it also shows what a look
    // from outside finds while the line is closed. The uid must belong to a known player, as the
    // result is dereferenced at once.
    const Player& player() const { return *world.server.players.find(uid); }
    // Opens a new line and resumes with the sid from the first login, which must lead to the same
    // uid. The short run afterwards lets what the server sends unasked arrive, such as the counts
    // that the tests read next.
    void comeBack() {
        phone.dial();
        REQUIRE(phone.ask("conn.resume", Value::of({{"sid", sid}}))["uid"].text() == uid);
        world.app.run(0.1);
    }
    World& world;
    Phone phone;
    std::string uid, sid;
};

// Where a server keeps its players, beside the package.
struct Disk : TestFolder {
    Disk() {
        files::setRoots({"build/package", path + "/data"});
        settings.file = "data://players.db";
    }
    ServerSettings settings;
};

} // namespace

TEST_CASE("red points follow what has changed, there and away") {
    World world;
    Guest ann(world);
    REQUIRE(counted(ann.phone, "finishMainTaskNum") == 0);
    // Nobody counts friends: the career's task looks at the list.
    ann.player().part("friends").add("1");
    // The friend was written straight into the player without a request, so the new count has to
    // reach the phone without being asked for.
    world.app.run(0.1);
    CHECK(counted(ann.phone, "finishMainTaskNum") == 1);

    for (const double away : {5.0, 90.0, 3600.0}) {
        CAPTURE(away);
        ann.phone.connection->close();
        // Forgets the counts, so that those from before the absence can't satisfy the checks
        // below.
        ann.phone.counts = {};
        world.app.run(away);
        // Taken after the absence and before the letter is sent, hence the 1. Letters stay unread
        // from round to round: if there were none at first, the rounds expect 1, 2 and 3.
        const int letters = ann.player().part("mails").size() + 1;
        sendMail(world.server, ann.player(), {.title = "x", .text = "x", .rewards = {}});
        ann.comeBack();
        CHECK(counted(ann.phone, "isReadMailNum") == letters);
        CHECK(counted(ann.phone, "finishMainTaskNum") == 1);
    }
}

TEST_CASE("the day turns for who stays, who is away and who is only looked at") {
    World world;
    Guest ann(world), ben(world);
    for (const Guest* one : {&ann, &ben}) {
        countPaid(one->player(), 1000);
        one->player().info().set("todayBuyChipTimes", 3);
        countTasks(one->player(), {{"clubGame", 30}});
        // Uses up the free videos, so that masterTimes is 0 below and a later value above 0 can
        // only come from the new day.
        while (takeFreeVideo(one->player())) {
        }
    }
    world.app.run(0.1);
    CHECK(counted(ann.phone, "finishDailyTaskNum") > 0);
    CHECK(ann.phone.ask("userProfile.dailyRewards")["err"].isNothing());
    CHECK(ann.phone.ask("user.getInfo")["isDailyRewards"].truth());
    CHECK(ann.phone.ask("user.getInfo")["vipInfo"]["masterTimes"].whole() == 0);
    ben.phone.connection->close();

    const int before = ann.phone.ask("user.getInfo")["day"].whole();
    // Exactly one day further, so the day number must grow by one at whatever hour the test
    // starts.
    world.app.setWallTime(world.app.wallTime() + 86400);
    // The first answer after the jump must already belong to the new day. The run comes after it
    // and serves the count, which is sent separately.
    const Value info = ann.phone.ask("user.getInfo");
    world.app.run(0.1);
    CHECK(info["day"].whole() == before + 1);
    CHECK_FALSE(info["isDailyRewards"].truth());
    CHECK(info["todayBuyChipTimes"].whole() == 0);
    CHECK(info["vipInfo"]["masterTimes"].whole() > 0);
    CHECK(counted(ann.phone, "finishDailyTaskNum") == 0);
    // Ben's line is closed and he has asked for nothing since the jump, so reading his player must
    // be enough to show the new day's value.
    CHECK(ben.player().info()["todayBuyChipTimes"].whole() == 0);
}

TEST_CASE("a game that begins anew gets no answer to what the one before had asked") {
    World world;
    Guest ann(world);
    // A request with number n also tells that the answers up to n - 1 have arrived: number 2 is
    // sent with answered 1. A game that begins anew counts from 1 again, so the same numbers come
    // up for different requests.
    const auto numbered = [](const char* field, const Value& value, int number = 1) {
        return Value::of({{"askId", number}, {"answered", number - 1}, {field, value}});
    };
    // It looks for an opponent when it is closed.
    ann.phone.connection->sendRequest([](const Value&) {}, "play.apply", numbered("id", 1));
    world.app.run(0.2);
    ann.phone.dial();
    const Player& player = ann.player();
    const std::string key = world.server.players.newKey(player, "token");
    REQUIRE(ann.phone.ask("user.relogin", Value::of({{"token", key}}))["uid"].text() == ann.uid);
    // Long enough for the search of the old game to come to its end, so an answer to its number 1
    // could be at hand when the new game uses number 1.
    world.app.run(12);
    CHECK(ann.phone.ask("userProfile.setLocation", numbered("location", "here"))["err"].isNothing());
    CHECK(ann.player().info()["location"].text() == "here");

    // What the old one asks as the new one comes in is answered in the same frame.
    const std::string next = world.server.players.newKey(player, "token");
    Phone other(world.app);
    world.app.run(0.1);
    ann.phone.connection->sendRequest([](const Value&) {}, "userProfile.setLocation",
                                      numbered("location", "there", 2));
    REQUIRE(other.ask("user.relogin", Value::of({{"token", next}}))["uid"].text() == ann.uid);
    CHECK(ann.player().info()["location"].text() == "there");
    // Number 2 was just used by the old game for another place. Taken for a repeat, this request
    // would leave "there" standing, which the next check would show.
    CHECK(other.ask("userProfile.setLocation", numbered("location", "home", 2))["err"].isNothing());
    CHECK(ann.player().info()["location"].text() == "home");
}

TEST_CASE("what a match has cost comes back with that match alone") {
    Disk disk;
    disk.settings.grown = true;
    const auto lives = [](World& world, const std::string& uid) {
        return world.server.players.find(uid)->part("famous")["life"].whole();
    };
    // Both outlive the first World, because the second has to find the same player and compare
    // with the lives she had before paying.
    std::string uid;
    int before = 0;
    {
        World world(disk.settings);
        BarePhone ann;
        world.app.run(1);
        uid = ann.uid;
        ann.plays = false;
        before = lives(world, uid);
        ann.play("famous.applyFamous", Value::of({{"levelID", "11001001"}}));
        world.app.run(3);
        REQUIRE(ann.isPlaying());
        const int paid = lives(world, uid);
        // Makes sure that something was paid at all; otherwise the comparisons further down would
        // hold without proving anything.
        CHECK(paid < before);
        // Another match, and a new start: the first one is still played, and keeps what it costs.
        ann.play("play.apply", Value::of({{"id", 1}}));
        world.app.run(12);
        REQUIRE(ann.isPlaying());
        ann.replyTo("play.give_up");
        ann.restart(1);
        world.app.run(3);
        // The famous match must still be on record here, or unchanged lives would say nothing
        // about a match that is being played.
        REQUIRE(world.server.keep<Battles>().count("famous") > 0);
        CHECK(lives(world, uid) == paid);
    }
    // A server that has ended during the match returns it.
    World world(disk.settings);
    // The first World ended with its block while the match was unfinished. This one reads the same
    // file and knows the match only from there.
    const Player& player = *world.server.players.find(uid);
    world.server.keep<Battles>().giveBack(player);
    CHECK(lives(world, uid) == before);
}

TEST_CASE("a disk that is full takes nothing and pays later, once") {
    // Something in the frame may have been saved before there was no more room.
    for (const bool isSavedBefore : {false, true}) {
        CAPTURE(isSavedBefore);
        const Disk disk;
        World world(disk.settings);
        BarePhone ann;
        world.app.run(1);
        ann.plays = false;
        ann.play("play.apply", Value::of({{"id", 1}}));
        world.app.run(12);
        REQUIRE(ann.isPlaying());
        Battles& battles = world.server.keep<Battles>();
        const auto player = [&] { return world.server.players.find(ann.uid); };
        const int paid = player()->info()["chip"].whole();
        Room& room = *battles.last(ann.uid)->room;
        {
            // The two seats are 0 and 1, so 1 - seat is the opponent: seat 0 gives 1, and seat 1
            // gives 0. Ann therefore wins and is due the chips.
            room.giveUp(1 - room.seatOf(ann.uid));
            if (isSavedBefore) REQUIRE(world.server.players.save());
            // One more change after the possible save, so there is something left to write in this
            // frame when the disk is full.
            player()->info().set("location", "here");
            const FullDisk full;
            world.app.run(2);
            // If the win was saved before the room ran out, the chips stay. If not, they must not
            // show until they can be written, so the player still has what was left after paying.
            CHECK((player()->info()["chip"].whole() > paid) == isSavedBefore);
        }
        world.app.run(30);
        CHECK(player()->info()["chip"].whole() > paid);
        // The end of the match may be tried more than once; a second match in the form would mean
        // that it had been counted twice.
        CHECK(player()->part("form")["matches"].whole() == 1);
        CHECK(player()->part("lastMatch")["result"].text() == "win");
    }
}

TEST_CASE("a day that begins on a full disk waits for room, and so does a code") {
    Disk disk;
    disk.settings.codes = Value::of({{"SUMMER26", Value::of()}});
    World world(disk.settings);
    Guest ann(world);
    // Gives the error as a number, where 0 stands for an answer without one.
    const auto redeem = [&] {
        return ann.phone.ask("cdk.exchangeCDK", Value::of({{"giftCode", "SUMMER26"}}))["err"].whole();
    };
    {
        const FullDisk full;
        redeem(); // closes the line; from now on each request is saved by itself
        ann.comeBack();
        CHECK(redeem() == errors::notSaved);
        world.app.setWallTime(world.app.wallTime() + 86400);
        // The day has turned, so even a plain look at the player has something to save and is
        // refused while that can't be done.
        CHECK(ann.phone.ask("user.getInfo")["err"].whole() == errors::notSaved);
    }
    ann.comeBack();
    CHECK(redeem() == 0);
    // The code was sent three times, twice in vain and once with room, and must have brought a
    // single letter.
    CHECK(ann.player().part("mails").size() == 1);
}

TEST_CASE(
    "a match goes on over midnight on a full disk, and nobody's line is closed for what others can't save") {
    const Disk disk;
    World world(disk.settings);
    BarePhone ann, ben, eve;
    world.app.run(1);
    for (BarePhone* one : {&ann, &ben}) one->play("play.apply", Value::of({{"id", 1}}));
    world.app.run(12);
    REQUIRE(ann.isPlaying());
    const FullDisk full;
    world.app.setWallTime(world.app.wallTime() + 86400);
    // A request that has to be saved makes the full disk known before the counters below are read.
    eve.ask("userProfile.setLocation", Value::of({{"location", "x"}}));
    world.app.run(1);
    // Read after midnight and after the first failed save, so the checks compare only what the
    // match does from then on.
    const int strokes = ann.strokes + ben.strokes, returns = ann.returns + ben.returns;
    eve.play("play.apply", Value::of({{"id", 1}})); // in vain
    // Waits at most 60 seconds and stops early at three more strokes from both together: from 4 it
    // goes on until 7.
    for (int second = 0; second < 60 && ann.strokes + ben.strokes < strokes + 3; ++second) world.app.run(1);
    CHECK(eve.refusal == errors::notSaved);
    CHECK(ann.strokes + ben.strokes > strokes + 2);
    CHECK(ann.refused + ben.refused == 0);
    CHECK(ann.returns + ben.returns == returns);
}

TEST_CASE("prizes that are due on a full disk wait, and close nobody's line") {
    const Disk disk;
    World world(disk.settings);
    Guest ann(world), eve(world);
    Boards::add(ann.player(), Boards::grandPoints, 100);
    // With these nine the board has ten players, and Ann leads with 100 points against 1 each.
    for (int i = 0; i < 9; ++i) Boards::add(world.server.players.create(false), Boards::grandPoints, 1);
    world.app.run(1);
    {
        const FullDisk full;
        eve.phone.ask("userProfile.setLocation", Value::of({{"location", "x"}})); // from now on it is known
        world.app.setWallTime(world.app.wallTime() + 86400);
        // Ten rounds of 15 seconds make 150, more than the 130 that are enough for the prize once
        // there is room. So the missing letter is due to the disk and not to a short wait. Ann's
        // line must answer in each round.
        for (int i = 0; i < 10; ++i) {
            world.app.run(15);
            CHECK_FALSE(ann.phone.ask("friend.getList").isNothing());
        }
        CHECK(ann.player().part("mails").size() == 0);
    }
    world.app.run(130);
    CHECK(ann.player().part("mails").size() > 0);
}

TEST_CASE("chips for gems come once, as many as the server has drawn, whatever is lost on the way") {
    Disk disk;
    disk.settings.playMoney = true;
    auto world = std::make_unique<World>(disk.settings);
    auto ann = std::make_unique<Guest>(*world);
    const std::string uid = ann->uid, sid = ann->sid;
    // Captures the pointer by reference, so after the restart it reads from the new World.
    const auto has = [&](const char* field) {
        return world->server.players.find(uid)->info()[field].whole();
    };
    world->server.players.find(uid)->info().set("gem", 1005);
    // A changed phone says how many it would like.
    const auto buy = [&](int number) {
        // The number decides what a call means: the same number again is a repeat of one purchase,
        // and the next number is a new one.
        return ann->phone.ask("recharge.exchange", Value::of({{"rechargeID", "16304002"},
                                                              {"index", 0},
                                                              {"criMultiRateValue", 16},
                                                              {"num", 16},
                                                              {"askId", number},
                                                              {"answered", number - 1}}));
    };
    Value last;
    int chips = has("chip");
    for (int number = 1; number <= 90; ++number) {
        last = buy(number)["data"];
        const int times = last["criMultiRateValue"].whole();
        CHECK((times == 1 || times == 2 || times == 4 || times == 8 || times == 16));
        CHECK(last["chip"].whole() == 2000 * times);
        // Adds up what the answers promised, to be compared with what the player really has. A
        // factor of 4, for example, brings 8000 chips.
        chips += 2000 * times;
    }
    // Each purchase costs 10 gems: after 90 there must be 1005 - 900 = 105 left. Chips, gems and
    // the day's counter are checked together, so a purchase done by halves shows up.
    const auto isAsBefore = [&](int purchases) {
        return has("chip") == chips && has("gem") == 1005 - 10 * purchases &&
               has("todayBuyChipTimes") == purchases;
    };
    CHECK(isAsBefore(90));
    ann->comeBack(); // the answer was lost
    // The factor is drawn by the server, so a repeat has to bring the kept answer; a new draw
    // could differ and would also be paid for again.
    CHECK(buy(90)["data"].same(last));
    // The guest goes first because it holds a reference to the World and a phone that belongs to
    // its app.
    ann = nullptr;
    world = nullptr; // killed
    world = std::make_unique<World>(disk.settings);
    ann = std::make_unique<Guest>(*world);
    // The constructor has just logged in a new guest. Putting the old uid and sid in its place
    // makes comeBack resume the first player.
    ann->uid = uid, ann->sid = sid;
    ann->comeBack();
    // The answer has to outlast the server as well, so it must be on disk along with the purchase
    // it belongs to.
    CHECK(buy(90)["data"].same(last));
    CHECK(isAsBefore(90));
    {
        const FullDisk full;
        buy(91); // closes the line
        ann->comeBack();
        CHECK(buy(91)["err"].whole() == errors::notSaved);
    }
    CHECK(isAsBefore(90));
    // The refused attempts have not used up number 91: now it is carried out, once, and its chips
    // are added to the sum.
    chips += buy(91)["data"]["chip"].whole();
    CHECK(isAsBefore(91));

    // The purchases above use index 0; the places on either side of it must be refused.
    for (const int place : {-1, 1})
        CHECK(ann->phone
                  .ask("recharge.exchange", Value::of({{"rechargeID", "16304002"}, {"index", place}}))["err"]
                  .whole() == errors::badArguments);
    for (const char* goods : {"16304001", "16304002"})
        CHECK(ann->phone.ask("recharge.recharge", Value::of({{"rechargeID", goods}}))["err"].whole() ==
              errors::badArguments);
    // One gem less than the price of 10, so the purchase must fail and leave both gems and chips
    // as they were.
    world->server.players.find(uid)->info().set("gem", 9);
    CHECK(buy(92)["err"].whole() != 0);
    CHECK(has("gem") == 9);
    CHECK(has("chip") == chips);
    ann = nullptr;
}

TEST_CASE("a store that tells of money on a full disk has to come again, and closes nobody's line") {
    Disk disk;
    disk.settings.playMoney = true;
    World world(disk.settings);
    Guest ann(world), eve(world);
    // Ordered while there is still room, so that the full disk meets only the payment and not the
    // order.
    const Value order = ann.phone.ask("testpayment.requestRecharge", Value::of({{"rechargeID", "16302013"}}));
    const std::string id = order["data"]["requestId"].text();
    {
        const FullDisk full;
        world.server.push(eve.uid, "play.totals", Value::of()); // in the same frame
        // False tells the store that the payment was not taken, so it has to report the same order
        // again, as the last line does.
        CHECK_FALSE(orderPaid(world.server, ann.uid, id));
        world.app.run(1);
        // Eve's message went out in the frame whose save failed, yet her line must not pay for
        // Ann's order.
        CHECK(eve.phone.connection->isOpen());
    }
    CHECK(orderPaid(world.server, ann.uid, id));
}

TEST_CASE("who looks for a match on a full disk is told that there is no room, and pays nothing") {
    const Disk disk;
    World world(disk.settings);
    BarePhone ann, ben;
    world.app.run(1);
    const auto chips = [&] { return world.server.players.find(ann.uid)->info()["chip"].whole(); };
    const int before = chips();
    {
        const FullDisk full;
        for (BarePhone* one : {&ann, &ben}) one->play("play.apply", Value::of({{"id", 1}}));
        world.app.run(10);
        for (const BarePhone* one : {&ann, &ben}) CHECK(one->refusal == errors::notSaved);
        CHECK(chips() == before);
    }
    // Ann applies alone this time and must still be playing within 12 seconds, so the refusal has
    // left nothing behind that keeps her out.
    ann.play("play.apply", Value::of({{"id", 1}}));
    world.app.run(12);
    CHECK(ann.isPlaying());
}

TEST_CASE("who comes on a full disk and asks for a match or a cup with the same breath brings nobody down") {
    const Disk disk;
    for (const char* cmd : {"play.apply", "play.applyLeague"}) {
        World world(disk.settings);
        // Takes off the part of the day that has passed and adds half a day, which gives noon:
        // 100000 becomes 86400 + 43200 = 129600.
        world.app.setWallTime(world.app.wallTime() - std::fmod(world.app.wallTime(), 86400) +
                              43200); // cups are open
        Phone phone(world.app);
        const FullDisk full;
        // Neither request waits for an answer, so the second can arrive while the new player is
        // still not saved.
        phone.connection->sendRequest([](const Value&) {}, "user.guest", {});
        phone.connection->sendRequest([](const Value&) {}, cmd, Value::of({{"id", 1}, {"room", 8}}));
        world.app.run(40);
        // The line is closed because the login couldn't be kept. Getting as far as this check also
        // shows that the server survived the second request.
        CHECK_FALSE(phone.connection->isOpen());
    }
}

TEST_CASE("a heap of requests on one line holds up nobody") {
    World world;
    Guest ann(world), ben(world);
    int answered = 0;
    for (int i = 1; i <= 1000; ++i)
        ann.phone.connection->sendRequest([&](const Value&) { ++answered; }, "userProfile.setLocation",
                                          Value::of({{"location", "x"}, {"askId", i}, {"answered", i - 1}}));
    CHECK(ben.phone.ask("user.getInfo")["uid"].text() == ben.uid);
    // Ben has his answer while less than half of Ann's 1000 requests are done, so the server
    // doesn't work through one line's heap before it turns to others.
    CHECK(answered < 500);
    world.app.run(1);
    CHECK(answered == 1000);
}

TEST_CASE("a calendar that was asked for in the evening, and is told the next morning, is the new day's") {
    World world;
    // Day 20000 less 900 seconds is a quarter of an hour before midnight. The 700 seconds that
    // follow leave about 200, and the 600 of the absence then reach well into the next day.
    world.app.setWallTime(20000 * 86400.0 - 900);
    world.app.run(700); // until the clock is believed
    Guest ann(world);
    // Number 1 is used both times, so an answer kept from the evening would fit the repeat and
    // still say that the day is claimed. The last check demands one for the new day.
    const auto isClaimed = [&] { // the same request, as a phone repeats it
        const Value args = Value::of({{"askId", 1}, {"answered", 0}});
        return ann.phone.ask("userProfile.getMonthCheckInInfo", args)["data"]["isCheckIn"].truth();
    };
    ann.phone.ask("userProfile.monthCheckInConfirm");
    CHECK(isClaimed());
    ann.phone.connection->close();
    world.app.run(600);
    ann.comeBack();
    CHECK_FALSE(isClaimed());
}
