/*
 * Names go into BossWords through setType() as things happen, and due() gives back what the boss
 * should say at that moment. Each row plays a series of such moments and compares every answer, so
 * it also shows what is kept for later, what is dropped and what stays silent once it has been
 * said.
 */
#include "game/famous/boss_guide.h"

#include <doctest/doctest.h>

using Names = std::vector<std::string>;

// "a" stands first, "b" second, "c" third in their groups.
TEST_CASE("The boss says what stands first, each thing once, and drops what stands second meanwhile") {
    struct Row {
        const char* what;
        std::vector<Names> moments; // what has happened before each one
        std::vector<Names> said;
    };
    const Row rows[] = {
        {"nothing has happened", {{}}, {{}}},
        {"twice the same", {{"a1", "a1"}, {"a1"}}, {{"a1"}, {}}},
        {"the first one, and the third later", {{"a1", "c1"}, {}}, {{"a1"}, {"c1"}}},
        {"the second one is dropped", {{"a1", "b1"}, {}, {"b1"}, {"b1"}}, {{"a1"}, {}, {"b1"}, {}}},
        {"one of each group", {{"c1", "a2"}}, {{"c1", "a2"}}},
        {"a second one in a later group is dropped, too", {{"a1", "b2"}, {"b2"}}, {{"a1"}, {"b2"}}},
        {"nobody knows it", {{"x", ""}}, {{}}},
    };
    for (const Row& row : rows) {
        CAPTURE(row.what);
        // A new object for each row, as words already said would stay silent in the next one.
        BossWords words({{"a1", "b1", "c1"}, {"a2", "b2", "c2"}});
        // said needs an entry for every moment, as both are read with the same index.
        for (size_t i = 0; i < row.moments.size(); ++i) {
            for (const std::string& name : row.moments[i]) words.setType(name);
            CHECK(words.due() == row.said[i]);
        }
    }
}
