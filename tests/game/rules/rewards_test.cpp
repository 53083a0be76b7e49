/*
 * Draws rewards, slot spins and pieces of equipment and holds them to their records, then checks
 * how a player's experience climbs. Kinds and bounds are checked on single draws; odds are checked
 * by counting many draws and comparing the counts with the expected ones, with some room for
 * chance. A reward names its drops and either gives weights for each draw or a count for each
 * drop.
 */
#include "game/rules/rewards.h"

#include "game/rules/levels.h"
#include "game/rules/slot.h"

#include "tests/game/rules/packaged.h"

#include <doctest/doctest.h>

#include <cmath>
#include <map>
#include <numeric>

TEST_CASE_FIXTURE(Packaged, "every drop gives something that exists, in a number that its record allows") {
    Random random;
    for (const std::string& id : records::idsOf("dropTable"))
        for (int i = 0; i < 20; ++i) {
            CAPTURE(id);
            // The 2 multiplies the number given, so the record's bounds are doubled below.
            const Given given = drawDrop(id, 2, random);
            const Drop& drop = record<Drop>(id);
            CHECK(rewardKind(given.type) != RewardKind::unknown);
            CHECK(given.num >= 2 * drop.least);
            CHECK(given.num <= 2 * drop.most);
            // Equipment is looked up by its kind, while other items must belong to a family of
            // records.
            if (given.type == "equip")
                CHECK(equipKind(given.itemID));
            else
                CHECK(!records::familyOf(given.itemID).empty());
        }
    for (const std::string& id : records::idsOf("reward")) {
        CAPTURE(id);
        const RewardRecord& reward = record<RewardRecord>(id);
        // With weights, each list of them yields one thing. Without, a drop with several items is
        // drawn count times, while a drop with a single item comes as one thing: a count of 5
        // gives five things or one.
        size_t things = reward.draws.size();
        if (reward.draws.empty())
            for (const auto& [drop, count] : reward.drops)
                things += record<Drop>(drop).items.size() > 1 ? static_cast<size_t>(count) : 1;
        CHECK(drawReward(id, random).size() == things);
    }
    for (const std::string& problem : problems) FAIL_CHECK(problem);
}

TEST_CASE_FIXTURE(Packaged, "what chance decides comes as often as its record says") {
    constexpr int openings = 100000;
    Random random;
    using Counts = std::map<std::string, double>;
    // The room is five times the root of the expected count, about five standard deviations for a
    // rare event. For a chance of 0.1668 in 100000 openings, 16680 are expected and about 646 more
    // or fewer pass. A key that never came is read as 0, which is why the second map isn't const.
    const auto compare = [](const Counts& expected, Counts& came) {
        for (const auto& one : expected) {
            const double chance = one.second, off = came[one.first] - chance * openings;
            CHECK_MESSAGE(std::abs(off) <= 5 * std::sqrt(chance * openings), one.first);
        }
    };
    for (const std::string& id : records::idsOf("reward")) {
        const RewardRecord& reward = record<RewardRecord>(id);
        if (reward.draws.empty()) continue;
        CAPTURE(id);
        Counts expected, came; // by drop
        for (const std::vector<double>& weights : reward.draws) {
            CHECK(weights.size() == reward.drops.size());
            CHECK(std::accumulate(weights.begin(), weights.end(), 0.0) == doctest::Approx(1));
            // A drop can have a weight in several draws of one reward. The sum is then the number
            // expected per opening, which may exceed 1.
            for (size_t i = 0; i < weights.size(); ++i) expected[reward.drops[i].first] += weights[i];
        }
        for (int i = 0; i < openings; ++i)
            for (const Given& one : drawReward(id, random)) ++came[one.dropID];
        compare(expected, came);
    }
    for (const std::string& id : records::idsOf("dropTable")) {
        const Drop& drop = record<Drop>(id);
        // A drop with a single item leaves nothing to chance.
        if (drop.items.size() < 2) continue;
        CAPTURE(id);
        Counts expected, came; // by item
        for (const auto& [item, chance] : drop.items) expected[item] = chance;
        for (int i = 0; i < openings; ++i) ++came[drawDrop(id, 1, random).itemID];
        compare(expected, came);
    }
    Counts alike; // of four parts, the first two
    for (int i = 0; i < openings; ++i) {
        const std::vector<Given> parts = drawReward("16058006", random);
        ++alike[parts[0].itemID == parts[1].itemID ? "alike" : "not"];
    }
    compare({{"alike", 0.1668}}, alike);
}

TEST_CASE_FIXTURE(Packaged, "the slot machine gives back 97 of 100 chips, and shows what it pays for") {
    constexpr int spins = 4000000;
    const SlotRecord& machine = record<SlotRecord>(slotMachine);
    Random random;
    double back = 0;
    for (int i = 0; i < spins; ++i) back += machine.draw(random)[2].number();
    // Approx multiplies its epsilon by 1 plus the larger value, so the mean may stray from 0.97 by
    // about 0.02.
    CHECK(back / spins == doctest::Approx(0.97).epsilon(0.01));
    for (const Value& win : machine.wins) CHECK(win[3].size() == 3);
    CHECK(machine.price.size() == 6);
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
    // The level starts with 5 points and gets exactly what two levels need, so the same 5 must
    // remain at level 3.
    CHECK(level.add(first + second) == 2);
    CHECK(level.lv == 3);
    CHECK(level.exp == 5);
    // Far more than all levels can hold: what is left over is discarded at the last level, whose
    // need is 0 or less, and from then on nothing is added.
    CHECK(level.add(100000000) > 0);
    CHECK(level.needExp() <= 0);
    CHECK(level.exp == 0);
    CHECK(level.add(7) == 0);
    CHECK(level.exp == 0);

    CHECK(matchExp(MatchSystem::club, 8, true) == 20);
    CHECK(matchExp(MatchSystem::master, 1, false) == 2);
    // A 99 beyond the table's range brings no experience.
    CHECK(matchExp(MatchSystem::club, 99, true) == 0);
}
