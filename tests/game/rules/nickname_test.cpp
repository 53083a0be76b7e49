/*
 * Holds the nickname check to its verdicts, with length counted in characters: twelve Chinese ones
 * pass, though they take 36 bytes in UTF-8.
 */
#include "game/rules/nickname.h"

#include <doctest/doctest.h>

#include <string>

TEST_CASE("nicknames have up to 12 letters, digits and Chinese characters") {
    // Length is judged before content, so the long name with spaces and a comma is tooLong.
    const struct {
        const char* name;
        nickname::Verdict verdict;
    } cases[] = {
        {"", nickname::empty},
        {"Zoé9", nickname::good},
        {"一二三四五六七八九十一二", nickname::good},
        {"一二三四五六七八九十一二三", nickname::tooLong},
        {"two words, and long", nickname::tooLong},
        {"a b", nickname::badCharacter},
        {"🎱", nickname::badCharacter},
        {"a\xE4", nickname::badCharacter},
    };
    for (const auto& one : cases) {
        CAPTURE(one.name);
        CHECK(nickname::check(one.name) == one.verdict);
    }
}
