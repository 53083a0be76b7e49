/*
 * Runs masked over a table of raw texts and compares each result with the exact text wanted, so
 * spacing, key order and whatever isn't secret must come back byte for byte.
 */
#include "framework/log/secrets.h"

#include <doctest/doctest.h>

TEST_CASE("secrets don't reach the log, and all else does") {
    // A masked value becomes "***" in double quotes whatever it was: the number 1234, a whole
    // array with a brace inside a string, or a value cut off before its closing quote.
    struct {
        const char* text;
        const char* shown;
    } cases[] = {
        {R"({"cmd":"user.loginUserPass","userName":"ann","password":"a\"b","seqid":3})",
         R"({"cmd":"user.loginUserPass","userName":"ann","password":"***","seqid":3})"},
        {R"({"sid" : "1-2", "args":{"refreshToken":["a",{"b":"}"}],"uid":"7"}})",
         R"({"sid" : "***", "args":{"refreshToken":"***","uid":"7"}})"},
        {R"({"code":1234})", R"({"code":"***"})"},
        {R"({"phoneNumber":"13345678901","prepaiedcardId":7})", R"({"phoneNumber":"***","prepaiedcardId":"***"})"},
        {R"({"orderInfo":"{\"sign\":\"a\"}","cpOrderId":"7"})", R"({"orderInfo":"***","cpOrderId":"7"})"},
        {R"({"password":"cut off)", R"({"password":"***")"},
        {R"({"text":"password","inside":"sid"})", R"({"text":"password","inside":"sid"})"},
        {"{'token':'x','note':'it\\'s'}", "{'token':\"***\",'note':'it\\'s'}"},
        {R"(it can't read {"token":"it's"})", R"(it can't read {"token":"***"})"},
        {"\xff\xfe:no json \\", "\xff\xfe:no json \\"},
    };
    for (const auto& one : cases) CHECK(masked(one.text) == one.shown);
}
