/*
 * Holds the older model of famous boxes and cities to tables of expected answers. The first test
 * takes its thresholds from a box's record, so its rows follow the data; the second builds a city
 * from a list of passed levels and a table of opened boxes. Both set the file roots before they
 * ask for a record.
 */
#include "game/older/famous_model.h"

#include "engine/io/files.h"
#include "game/rules/stages.h"

#include <doctest/doctest.h>

using namespace older;

TEST_CASE("a box rises with the points of its levels, as either model counts") {
    files::setRoots({"build/package", files::roots().data});
    const std::string id = "11001001";
    const auto [first, second, third, special] = record<FamousBox>(id).goals;
    REQUIRE(first < second);
    REQUIRE(second < third);
    struct Row {
        double exp, score;
        int lv;
        double maxExp, curLvExp;
        int olderLevel;
    };
    // Up to the third goal the level is the number of goals reached, and the last two amounts are
    // the gap to the next goal and the points gained in it: second + 5 gives level 2 with 5 of
    // third - second. Level 4 comes from the score, not from more points. The older count never
    // falls below 1 and does reach 4 by points.
    const Row rows[] = {
        {0, 0, 0, first, 0, 1},
        {first - 1, 0, 0, first, first - 1, 1},
        {first, 0, 1, second - first, 0, 1},
        {second + 5, 0, 2, third - second, 5, 2},
        {third, 0, 3, special, 0, 3},
        {0, special, 4, special, 0, 1},
        {third + special, 0, 3, special, special, 4},
    };
    for (const Row& row : rows) {
        CAPTURE(row.exp);
        const Config_box box{id, row.exp, row.score};
        CHECK(box.lv() == row.lv);
        CHECK(box.maxExp() == row.maxExp);
        CHECK(box.curLvExp() == row.curLvExp);
        CHECK(Net_famous::boxLevel(record<FamousBox>(id), row.exp) == row.olderLevel);
    }
}

TEST_CASE("the next level waits for the box before it, and every level has a table of its kind") {
    files::setRoots({"build/package", files::roots().data});
    struct Row {
        int passed, open, level, box;
        BoxState state;
    };
    // Four levels belong to a box. With 4 passed and no box opened the city stays at level 4 with
    // box 1 done; opening it leads to level 5 and box 2. After the last box the level runs on to
    // 17, while the box stays at 4.
    const Row rows[] = {
        {0, 0, 1, 1, BoxState::undone}, {3, 0, 4, 1, BoxState::undone}, {4, 0, 4, 1, BoxState::done},
        {4, 1, 5, 2, BoxState::undone}, {16, 3, 16, 4, BoxState::done}, {16, 4, 17, 4, BoxState::received},
    };
    for (const Row& row : rows) {
        CAPTURE(row.passed);
        CAPTURE(row.open);
        const Value levels = Value::list(), boxes = Value::of();
        for (int i = 0; i < row.passed; ++i) levels.add(Value::of({{"score", 1}}));
        // An entry under the box's id is what marks it as opened.
        for (int box = 1; box <= row.open; ++box) boxes.set(FamousBox::idOf(2, box), 7);
        const Value cities = Value::of({{"10902017", Value::of({{"levelProgress", levels}})}});
        const Config_famousTest city{boxes, cities, "10902017", 2};
        CHECK(city.curLevel() == row.level);
        CHECK(city.curBox() == row.box);
        CHECK(city.boxState() == row.state);
        CHECK(city.getBoxScore() == (row.passed == 16 ? 21 : 0));
    }
    for (int level = 1; level <= FamousBox::levels; ++level)
        CHECK(stageKind(FamousBox::stageOf(records::idOf(109, 3, level))) ==
              (level % 4 == 0 ? StageKind::puzzle : StageKind::score));
}
