/*
 * Checks how Value keeps a table in two parts, a list from 1 up to the first gap and fields for
 * the other keys, and how entries move between them. The rest is about numbers: their digits,
 * their text, and reading them back without loss. Random input is used where a few chosen cases
 * would not be enough.
 */
#include "engine/core/number.h"
#include "engine/core/random.h"
#include "engine/core/value.h"

#include <doctest/doctest.h>

#include <bit>
#include <cstdio>
#include <limits>

TEST_CASE("a table's list ends at its first gap and closes again") {
    const Value t = Value::list({"a", "b", "c", "d"});
    // Taking out the second entry leaves "a" as the list and moves "c" and "d" to the fields. Once
    // the gap is filled they move back, and the fields are empty again.
    t.set(2, nullptr);
    CHECK(t.size() == 1);
    CHECK(t[4].text() == "d");
    CHECK(t.table()->fields().size() == 2);
    t.set(2, "B");
    CHECK(t.size() == 4);
    CHECK(t.table()->fields().empty());
    // The text "2" and the number 2 are different keys.
    CHECK(t["2"].isNothing());
}

TEST_CASE("reading what isn't there gives nothing") {
    const Value v = Value::of({{"user", Value::of({{"name", "Ann"}, {"level", 3}})}});
    CHECK(v["user"]["name"].text() == "Ann");
    // Going into a text, or into something that isn't there, gives nothing again, so a path can be
    // followed without checking its steps.
    CHECK(v["user"]["name"]["first"].isNothing());
    CHECK(v["guest"]["name"].text("nobody") == "nobody");
    CHECK(v["user"]["level"].whole() == 3);
    // A number too large for an int is held at the largest int instead of overflowing.
    CHECK(Value(1e300).whole() == 2147483647);
    CHECK(written(9007199254740991.0) == "9007199254740991");
    CHECK(written("0071") == "0071");
    CHECK(written(2.5) == "2.5");
    CHECK(v.same(Value::of({{"user", Value::of({{"level", 3}, {"name", "Ann"}})}})));
}

TEST_CASE("a large table finds its keys through all changes") {
    const Value t = Value::of();
    for (int i = 0; i < 20000; ++i) t.set("k" + std::to_string(i), i);
    for (int i = 0; i < 20000; i += 1000) t.set("k" + std::to_string(i), nullptr);
    // The default of -1 tells a removed key from k0, whose value was 0 before it was removed too.
    // Twenty keys go, which leaves 19980.
    for (int i = 0; i < 20000; ++i) REQUIRE(t["k" + std::to_string(i)].whole(-1) == (i % 1000 == 0 ? -1 : i));
    CHECK(t.table()->fields().size() == 19980);
}

TEST_CASE("a list given from its end is whole at once") {
    const Value t = Value::of();
    // Until 1 is set, there is no list and the entries are fields. The last step then has to move
    // the other 49999 over at once.
    for (int i = 50000; i > 0; --i) t.set(i, i);
    CHECK(t.size() == 50000);
    CHECK(t[50000].whole() == 50000);
    CHECK(t.table()->fields().empty());
}

TEST_CASE("numbers are taken apart as the game counts") {
    CHECK(digit(1234, 0) == 4);
    CHECK(digit(1234, 1) == 3);
    // Places count from the right, starting at 0, and those beyond the number read as 0.
    CHECK(digit(1234, 4) == 0);
    Random random;
    std::vector<int> places(3);
    for (int i = 0; i < 3000; ++i) {
        std::vector<int> list = {0, 1, 2};
        random.shuffle(list);
        ++places[static_cast<size_t>(std::find(list.begin(), list.end(), 0) - list.begin())];
    }
    // The 0 should land about 1000 times in each place. The standard deviation is about 26, so a
    // fair shuffle practically never strays by 150.
    for (const int times : places) CHECK(std::abs(times - 1000) < 150);
}

TEST_CASE("a number is read from the text that it begins") {
    struct Case {
        std::string text;
        size_t length;
        double number;
    };
    // The number is set to this before reading, which shows that readNumber leaves it alone when
    // it returns 0.
    constexpr double none = 7, infinite = std::numeric_limits<double>::infinity();
    for (const Case& c :
         std::vector<Case>{{"0.85,", 4, 0.85},
                           {"-12.5e-1}", 8, -1.25},
                           {"5.", 2, 5},
                           {".5.5", 2, 0.5},
                           {"3em", 1, 3},
                           {"3e+", 1, 3},
                           {"007", 3, 7},
                           {"0.1000000000000000055511151231257827021181583404541015625", 57, 0.1},
                           {"1" + std::string(400, '0') + "e-400", 406, 1},
                           {"0." + std::string(400, '0') + "1e401", 407, 1},
                           {"0e999999999999", 14, 0},
                           {"-1e999999999999", 15, -infinite},
                           {"1e-400", 6, 0},
                           {"", 0, none},
                           {"-", 0, none},
                           {"-.", 0, none},
                           {"+1", 0, none},
                           {"e5", 0, none},
                           {"inf", 0, none},
                           {"nan", 0, none}}) {
        CAPTURE(c.text);
        double number = none;
        // The length covers just what belongs to the number: "3e+" gives 1, as no digits follow
        // the exponent. A 1 with 400 zeros and e-400 must give 1, although its digits alone are
        // too large for a double.
        CHECK(readNumber(c.text, number) == c.length);
        CHECK(number == c.number);
    }
    // Nothing is lost between a number and its text, from the smallest to the largest.
    Random random;
    for (int i = 0; i < 20000; ++i) {
        // The exponents reach down to the subnormal numbers, which have fewer bits and are easily
        // rounded wrongly.
        const double number = std::ldexp(random.unit() - 0.5, static_cast<int>(random.whole(-1070, 1024)));
        char text[40];
        // Seventeen significant digits are enough to tell any two doubles apart. Comparing the
        // bits afterwards also catches a lost sign of zero, which == would miss.
        const int length = std::snprintf(text, sizeof text, "%.17g", number);
        double read = 0;
        REQUIRE(readNumber(text, read) == static_cast<size_t>(length));
        REQUIRE(std::bit_cast<uint64_t>(read) == std::bit_cast<uint64_t>(number));
    }
}
