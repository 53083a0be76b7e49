// The relief fund: a present in the lobby's title bar for whoever is broke.
#include "server/game/rewards.h"
#include "tests/journeys/journey.h"

namespace {
// A player who can be made poor at will, on a clock that starts at noon so that the short waits of
// a case stay within one day.
struct Broke : Journey {
    Broke() {
        program->app.setWallTime(1798027200); // noon
        come();
    }
    void lose() {
        // change takes a difference, not a new amount: with 570 chips in the record it is given
        // -540. The client's own number is set as well, so that both sides agree on 30.
        change(kept(), "chip", 30 - kept().info()["chip"].number());
        userInfo().set("chip", 30);
        wait(1);
    }
    void claim() {
        tap("btn_brokeBox");
        tap("btn_singleFrame_confirm");
    }
    void takeAll() {
        while (sees("btn_frameTreasure")) tap("btn_frameTreasure"), wait(1);
    }
    // Both the client's number and the kept record must fit, so a present that only one side knows
    // of fails the check.
    bool has(double chips) {
        return userInfo().getCurNumByType("chip") == chips && kept().info()["chip"].number() == chips;
    }
};
constexpr const char* claiming = "grand.getBankruptGiftReward";
} // namespace

TEST_CASE("a present that is refused, unanswered or cut off is given once") {
    Broke player;
    player.lose();
    player.server->scripted = {{claiming, failed(errors::notSaved)}};
    player.claim();
    player.wait(1);
    CHECK(player.has(30));
    // An empty value stands for no answer at all, unlike the refusal before it.
    player.server->scripted = {{claiming, Value()}};
    player.claim();
    player.wait(2);
    CHECK(player.has(30));
    // The script is taken away before the cut, so that the repeated request reaches the real
    // handler. One present brings 30 chips to 570; two would show as more.
    player.server->scripted = {};
    player.network->cut(); // it is asked again
    player.wait(6);
    player.takeAll();
    CHECK(player.has(570));

    player.lose();
    // The waits between presents grow: a little over a minute before the second, over five before
    // the third.
    player.wait(61);
    player.claim();
    player.wait(0.015);
    player.network->cut(); // with the answer on its way
    player.wait(6);
    player.takeAll();
    CHECK(player.has(570));

    player.lose();
    player.wait(301);
    player.claim();
    player.wait(0.015);
    player.start(); // killed
    player.come();
    // The kill may come before or after the request was handled, so both ends are allowed. Three
    // presents counted means 570 chips and no box, and fewer means 30 chips and the box still
    // there.
    const int times = player.kept().part("relief")["times"].whole();
    CHECK(player.has(times == 3 ? 570 : 30));
    CHECK(player.sees("btn_brokeBox") == (times < 3));
}

TEST_CASE("who is broke is helped a few times a day, and nobody else") {
    Broke player;
    CHECK(!player.sees("btn_brokeBox"));
    const auto claim = [&] {
        player.tap("btn_brokeBox");
        player.wait(1);
        player.shoot("relief_open");
        player.tap("btn_singleFrame_confirm");
        REQUIRE(player.awaits("btn_frameTreasure"));
        player.takeAll();
        CHECK(userInfo().getCurNumByType("chip") == 570);
        CHECK(player.kept().info()["chip"].number() == 570);
        CHECK(!player.sees("btn_brokeBox"));
    };
    player.lose();
    player.shoot("relief");
    claim();

    player.lose(); // the next one wants a minute
    player.tap("btn_brokeBox");
    player.wait(1);
    player.shoot("relief_waits");
    CHECK(!player.sees("btn_singleFrame_confirm"));
    player.wait(60);
    player.tap("btn_singleFrame_confirm");
    REQUIRE(player.awaits("btn_frameTreasure"));
    player.takeAll();

    player.kept().part("relief").set("times", 5); // all of the day's
    player.lose();
    CHECK(!player.sees("btn_brokeBox"));
    // Twelve hours from a little after noon lead into the next day, where the count of 5 no longer
    // holds.
    player.sleep(43200); // over midnight
    player.wait(3);
    CHECK(player.sees("btn_brokeBox"));

    // Numbers that were used, and a claim of who has chips.
    for (const int chips : {30, 5000}) {
        userInfo().set("chip", chips);
        change(player.kept(), "chip", chips - player.kept().info()["chip"].number());
        // Starts at 0 in each round, so a request that gets no answer fails the check instead of
        // passing on the last round's error.
        int told = 0;
        userInfo().sendQuietly([&](const Value& error, const Value&) { told = error.whole(); },
                               "grand.getBankruptGiftReward", Value::of({{"times", chips == 30 ? 2 : 1}}));
        player.wait(0.2);
        CHECK(told == errors::takenAlready);
    }
    CHECK(!player.sees("btn_brokeBox"));
}
