/*
 * Checks that Texts accepts a pair of texts with matching places and throws Fault for others.
 */
#include "tools/assets/fault.h"
#include "tools/assets/records.h"

#include <doctest/doctest.h>

TEST_CASE("a text takes the same values in both languages, for they are put in by their order") {
    Texts texts;
    // The %% is a plain percent sign and takes no value.
    texts.add("SAME", "%s has %d %% of 5", "%s 有 %d%%");
    CHECK_THROWS_AS(texts.add("LESS", "%d left", "没有了"), Fault);
    CHECK_THROWS_AS(texts.add("TURNED", "%s has %d", "%d 枚属于 %s"), Fault);
}
