// The daily practice: one game a day by the server's clock, whatever the phone says of it.
#include "engine/io/files.h"
#include "engine/net/memory_network.h"
#include "server/game/rewards.h"
#include "tests/server/game/bare_phone.h"

#include <doctest/doctest.h>

TEST_CASE("practice pays once a day for one to three stars, round after round") {
    App life;
    life.setWallTime(life.wallTime()); // from now on it goes with the test
    MemoryNetwork net;
    files::setRoots({"build/package", files::roots().data});
    GameServer server({});
    REQUIRE(server.start() == "");
    BarePhone phone;
    life.run(1);
    const auto info = [&] { return phone.replyTo("userProfile.getCheckinInfo"); };
    const auto play = [&](const Value& stars) {
        return phone.replyTo("userProfile.getCheckinResult", Value::of({{"stars", stars}}));
    };
    for (int day = 1; day <= 9; ++day) {
        CAPTURE(day);
        for (const Value& stars :
             {Value(0), Value(4), Value(2.5), Value("3"), Value(), Value(3)}) // not begun
            CHECK(play(stars)["err"].whole() == errors::badArguments);
        const Value state = info()["data"], &slots = state["rewardInfo"];
        CHECK(state["times"].whole() == day - 1);
        const int today = (day - 1) % 7 + 1, stars = day % 3 + 1;
        for (int one = 1; one <= 7; ++one) { // its second star, if it was this round
            const bool isWon = one < today && (day - today + one) % 3 > 0;
            CHECK(slots[one][2]["isReward"].truth() == isWon);
        }
        CHECK(play(3)["err"].whole() == errors::badArguments); // at once
        life.run(4);
        const double chips = server.players.find(phone.uid)->info()["chip"].number();
        const Value won = play(stars);
        CHECK(won["data"].size() == stars);
        CHECK(won["chip"].number() == chips + won["data"][1]["num"].number());
        CHECK(play(3)["err"].whole() == errors::takenAlready);
        CHECK(info()["err"].whole() == errors::takenAlready);
        life.setWallTime(life.wallTime() + 86400);
    }
}
