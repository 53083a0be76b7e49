#include "game/rules/rewards.h"

#include "game/rules/levels.h"

#include "packaged.h"

#include <doctest/doctest.h>

TEST_CASE_FIXTURE(Packaged, "every drop gives something that exists, in a number that its record allows") {
    Random random;
    for (const std::string& id : records::idsOf("dropTable"))
        for (int i = 0; i < 20; ++i) {
            CAPTURE(id);
            const Given given = drawDrop(id, 2, random);
            const Drop& drop = record<Drop>(id);
            CHECK(rewardKind(given.type) != RewardKind::unknown);
            CHECK(given.num >= 2 * drop.least);
            CHECK(given.num <= 2 * drop.most);
            if (given.type == "equip")
                CHECK(equipKind(given.itemID));
            else
                CHECK(!records::familyOf(given.itemID).empty());
        }
    for (const std::string& id : records::idsOf("reward")) {
        CAPTURE(id);
        CHECK(drawReward(id, random).size() == record<RewardRecord>(id).drops.size());
    }
    for (const std::string& problem : problems) FAIL_CHECK(problem);
}

TEST_CASE_FIXTURE(Packaged, "a drawn piece has the stars of its kind") {
    Random random;
    for (int i = 0; i < 100; ++i) {
        const Value piece = drawEquip("30501009", random); // quality 3, position 1, 3 to 5 stars
        CHECK(piece["id"].text() == "32101000");
        CHECK(piece["star"].whole() >= 3);
        CHECK(piece["star"].whole() <= 5);
        CHECK(piece["propertys"].size() == 2);
    }
    CHECK(drawEquip("15801001", random).isNothing());
}

TEST_CASE_FIXTURE(Packaged, "experience fills level after level, and none is left at the last one") {
    PlayerLevel level{1, 5};
    const int first = level.needExp(), second = PlayerLevel{2}.needExp();
    CHECK(level.add(first + second) == 2);
    CHECK(level.lv == 3);
    CHECK(level.exp == 5);
    CHECK(level.add(100000000) > 0);
    CHECK(level.needExp() <= 0);
    CHECK(level.exp == 0);
    CHECK(level.add(7) == 0);
    CHECK(level.exp == 0);

    CHECK(matchExp(MatchSystem::club, 8, true) == 20);
    CHECK(matchExp(MatchSystem::master, 1, false) == 2);
    CHECK(matchExp(MatchSystem::club, 99, true) == 0);
}
