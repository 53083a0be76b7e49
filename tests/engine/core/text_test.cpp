/*
 * Takes values to text and back, in the table format by stringize and eval, and in JSON by
 * writeJson and readJson, and trims typed text at the end. Faulty input has to come back as
 * nothing with a message in error, which is empty after a good reading. Long or deep input is
 * tried as well, since it must end in a message and not in a crash.
 */
#include "engine/core/json.h"
#include "engine/core/tabletext.h"
#include "engine/core/utf8.h"

#include <doctest/doctest.h>

TEST_CASE("tables come back from their text") {
    const Value values[] = {
        Value::of(),
        Value::list({1, -2.5, 1e300,
                     "a\n\r\x7f"
                     "1\"\\\xE4\xB8\xAD",
                     true, false}),
        Value::of(
            {{"end", 1}, {"with space", 2}, {"_ok9", 3}, {"9", 4}, {0, 5}, {-1, 6}, {2.5, 7}, {true, 8}}),
        Value::of({{1, "a"},
                   {2, "b"},
                   {4, "d"},
                   {1.5, "half way"},
                   {"nested", Value::list({Value::of({{"x", Value::list({3})}})})}}),
    };
    for (const Value& value : values) {
        std::string error;
        const std::string text = stringize(value);
        CAPTURE(text);
        CHECK(evalTable(text, error).same(value));
        CHECK(error == "");
    }
    // No values at all still make a text that can be read, which differs from a single empty
    // table.
    CHECK(stringize(std::vector<Value>{}) == "return ");
    CHECK(stringize(Value::of({{1, 0.5}, {"a", "b"}})) == "return {0.5,a=\"b\"}");
}

TEST_CASE("shared tables and cycles come back as such") {
    const Value shared = Value::list({"gem"}), loop = Value::of({{"name", "loop"}});
    loop.set("self", loop);
    std::string error;
    const auto values =
        eval(stringize({Value::of({{"a", shared}, {"b", Value::of({{"c", shared}})}}), shared, loop}), error);
    CHECK(error == "");
    REQUIRE(values.size() == 3);
    // Comparing with == asks whether one table has come back in these places, where same would be
    // content with equal copies.
    CHECK(values[0]["a"] == values[1]);
    CHECK(values[0]["b"]["c"] == values[1]);
    CHECK(values[2]["self"]["self"] == values[2]);
    // A table that holds itself is taken apart by hand once it is no longer needed.
    values[2].dissolve();

    const std::string text = stringize({loop, shared, Value::list({shared})});
    // A text cut short at whatever byte must be refused whole, with no values from its good
    // beginning. The shared tables matter here: a plain "return {}" could be cut to "return ",
    // which is valid.
    for (size_t size = 1; size < text.size(); ++size) {
        CAPTURE(text.substr(0, size));
        CHECK(eval(text.substr(0, size), error).empty());
        CHECK(error != "");
    }
    loop.dissolve();
}

TEST_CASE("what people write is read, and what they got wrong is named") {
    std::string error;
    const Value read =
        evalTable("-- a record\nreturn {\n  name = 'Ann', -- her name\n  [3] = { 1, 2, },\n}\n", error);
    CHECK(error == "");
    CHECK(read["name"].text() == "Ann");
    CHECK(read[3].size() == 2);
    const std::pair<const char*, const char*> faults[] = {
        {"return {\na = os.exit()}", "'os' is no value in line 2"},
        {"return {1, 2", "',' or '}' is missing in line 1"},
        {"return \"abc", "a text without end in line 1"},
        {"return {[-nan]=1}", "a bad number in line 1"},
        {"return _[1]", "a reference to no table in line 1"},
        {"return {} print()", "more behind the values in line 1"},
        {"", "one table is expected"},
    };
    for (const auto& [text, fault] : faults) {
        CHECK(evalTable(text, error).isNothing());
        CHECK(error == fault);
    }
    evalTable("return " + std::string(100000, '{'), error);
    CHECK(error == "tables nested too deeply in line 1");
}

TEST_CASE("a chain of tables may be longer than the stack is deep") {
    const int length = 100000;
    std::string error;
    std::string text = "do local _={";
    // The text itself is nested just two deep. The depth comes from the assignments that follow,
    // such as _[1][1]=_[2], so counting open braces would not notice it.
    for (int i = 1; i <= length; ++i) text += "[" + std::to_string(i) + "]={};";
    text += "}";
    for (int i = 1; i < length; ++i)
        text += " _[" + std::to_string(i) + "][1]=_[" + std::to_string(i + 1) + "]";
    CHECK(evalTable(text + " return _[1] end", error).isNothing());
    CHECK(error == "tables nested too deeply in line 1");

    Value chain = Value::of();
    // Built without any text, the chain meets no limit on nesting. It is freed at the end of the
    // test, which must not take a level of the stack for each of its tables.
    for (int i = 0; i < length; ++i) chain = Value::list({chain});
}

TEST_CASE("messages are written as the server reads them") {
    // A small gap in a list is filled with null, but a lone key 1000000 makes an object rather
    // than a million nulls. With a text among the keys the table becomes an object too, number
    // keys turn into texts, and the key 0.5 is dropped. Numbers keep 14 significant digits, and
    // minus zero loses its sign.
    const std::pair<Value, const char*> cases[] = {
        {Value::of(), "[]"},
        {Value::of({{1, 1}, {3, 3}}), "[1,null,3]"},
        {Value::of({{"it's", "a\tb\\\"\n\r"}}), "{\"it\\'s\":\"a\\tb\\\\\\\"\\n\r\"}"},
        {Value::of({{1, true}, {"n", 1e14}, {0.5, 1}}), "{\"1\":true,\"n\":1e+14}"},
        {Value::list({0.1, 12345678901234.0, -0.0, 1.0 / 3}), "[0.1,12345678901234,0,0.33333333333333]"},
        {Value::of({{1000000, 1}}), "{\"1000000\":1}"},
    };
    for (const auto& [value, text] : cases) CHECK(writeJson(value) == text);
}

TEST_CASE("messages are read as the server writes them") {
    std::string error;
    const Value v = readJson(
        "/* hi */ {'a': [1, null, 3], \"b\": null, \"c\":\"\\u4e2d\\ud83c\\udfb1\\/\", \"d\":{}}", error);
    CHECK(error == "");
    // The null leaves no gap behind: 3 moves up to the second place. So a list with nulls that
    // writeJson has made does not come back the same.
    CHECK(v["a"].same(Value::list({1, 3})));
    CHECK(v["b"].isNothing());
    CHECK(v["c"].text() == "中🎱/");
    for (const char* bad :
         {"", "{", "[1,]", "{\"a\" 1}", "nul", "\"\\x\"", "1 2", "[1E5]", "/*", "{\"a\":\"\\u12\"}"}) {
        CAPTURE(bad);
        CHECK(readJson(bad, error).isNothing());
        // Searching backwards from position 0 can find the prefix at the very start and nowhere
        // else.
        CHECK(error.rfind("JSON: ", 0) == 0);
    }
    readJson(std::string(1000000, '['), error);
    // The reader gives up near the start of the million brackets, so its depth does not grow with
    // the input.
    CHECK(error == "JSON: too deeply nested at byte 101");
}

TEST_CASE("a table that holds itself, and twice at that, is written in the end") {
    std::string error;
    const Value loop = evalTable("do local _={[1]={};} _[1][1]=_[1] _[1][2]=_[1] return _[1] end", error);
    CHECK(error == "");
    // Each level holds the table twice, so the output doubles with the depth: 20 levels would
    // already make about a million copies. A limit on depth alone is therefore not enough, and the
    // text must stay below 10 << 20 = 10485760 bytes.
    CHECK(writeJson(loop).size() < 10 << 20);
    loop.dissolve();
}

TEST_CASE("blanks around a text go, whatever keyboard has made them; those within it stay") {
    // The blanks include the no-break space and the wide U+3000. The last case ends in the first
    // two of the three bytes of U+3000, which are not a blank yet and have to stay.
    const struct {
        const char *typed, *meant;
    } cases[] = {
        {"otto ", "otto"},
        {"\t a b\u00A0", "a b"},
        {"\u3000\u2006\u738B \u4E94\u3000", "\u738B \u4E94"},
        {" \u3000", ""},
        {"", ""},
        {" \xE3\x80", "\xE3\x80"},
    };
    for (const auto& one : cases) {
        CAPTURE(one.typed);
        CHECK(withoutBlanksAround(one.typed) == one.meant);
    }
}
