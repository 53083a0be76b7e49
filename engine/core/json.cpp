/*
 * Turns values into the text of messages and back. Writing appends to one string while it recurses
 * through the tables and decides for each whether it becomes an array or an object. Reading moves
 * one pointer through the message, and the character found there chooses the function that goes
 * on. The first error sends that pointer to the end, so all that still runs stops, and the
 * unfinished result is dropped.
 */
#include "engine/core/json.h"

#include "engine/core/number.h"
#include "engine/core/utf8.h"

#include <charconv>
#include <cmath>

namespace {
// Holds both ways: a table at level 101 is written as null, while in a message it is an error.
constexpr int maxDepth = 100;
// 4 MiB, looked at only where a table begins. Texts and numbers of tables already open still go
// out behind it.
constexpr size_t maxSize = 4 << 20; // no message is as long

class Writer {
  public:
    std::string out;

    void value(const Value& v) {
        if (v.isText())
            text(v.text());
        else if (v.isNumber())
            out += numberText(v.number(), 14);
        else if (v.isBoolean())
            out += v.truth() ? "true" : "false";
        else if (v.isTable())
            table(*v.table());
        else
            out += "null";
    }

  private:
    void text(std::string_view t) {
        out += '"';
        size_t plain = 0; // the beginning of what needs no escape
        for (size_t i = 0; i < t.size(); ++i) {
            const char c = t[i], escape = c == '\n' ? 'n' : c == '\t' ? 't' : c;
            // Newline and tab change their letter; quotes and the backslash stand behind the
            // backslash as themselves. Reader::escape takes back each of these.
            if (escape == c && c != '"' && c != '\\' && c != '\'') continue;
            out.append(t, plain, i - plain);
            (out += '\\') += escape;
            plain = i + 1;
        }
        out.append(t, plain);
        out += '"';
    }

    void table(const Table& t) {
        // Tables that hold themselves, or each other many times over, have no end or hardly any.
        if (++depth_ > maxDepth || out.size() > maxSize)
            out += "null";
        else if (const size_t length = arrayLength(t); length > 0 || t.empty())
            array(t, length);
        else
            object(t);
        // Matches the increment in the first condition above, which runs whichever branch is
        // taken.
        --depth_;
    }

    // How long the array is that the table makes; none when it has other keys, or hardly anything but gaps.
    static size_t arrayLength(const Table& t) {
        double largest = static_cast<double>(t.list().size());
        for (const Value::Field& field : t.fields()) {
            const double key = field.key.number(0);
            if (key < 1 || key != std::floor(key)) return 0;
            largest = std::max(largest, key);
        }
        const size_t count = t.list().size() + t.fields().size();
        // Each gap costs a null, so a few entries may not stretch far: one entry at key 72 still
        // makes an array, as 1 * 8 + 64 is 72, but at key 73 an object.
        return largest <= static_cast<double>(count) * 8 + 64 ? static_cast<size_t>(largest) : 0;
    }

    void array(const Table& t, size_t length) {
        out += '[';
        for (size_t i = 1; i <= length; ++i) {
            if (i > 1) out += ',';
            value(t.get(Value(i)));
        }
        out += ']';
    }

    void object(const Table& t) {
        // Brace and comma in one: it stays the brace until a member is written. If it still is one
        // at the end, all entries were left out, and [] is written.
        char before = '{';
        const auto member = [&](const Value& key, const Value& v) {
            if (!key.isText() && (key.number(0) < 1 || key.number() != std::floor(key.number()))) return;
            out += before;
            before = ',';
            text(key.isText() ? key.text() : numberText(key.number(), 14));
            out += ':';
            value(v);
        };
        for (size_t i = 0; i < t.list().size(); ++i) member(i + 1, t.list()[i]);
        for (const Value::Field& field : t.fields()) member(field.key, field.value);
        out += before == '{' ? "[]" : "}";
    }

    int depth_ = 0;
};

class Reader {
  public:
    explicit Reader(std::string_view text) : begin_(text.data()), at_(begin_), end_(begin_ + text.size()) {}

    Value document() {
        Value v = value();
        space();
        if (error_.empty() && at_ != end_) fail("more behind the value");
        // After an error the inner functions still return what they had, such as a table with some
        // of its entries.
        return error_.empty() ? v : Value();
    }
    const std::string& error() const { return error_; }

  private:
    Value fail(const char* what) {
        // Later failures only follow from the first, so that one stays. The place is taken before
        // the pointer moves: for [1 2] it is byte 4, where the bracket is missed.
        if (error_.empty())
            error_ = "JSON: " + std::string(what) + " at byte " + std::to_string(at_ - begin_ + 1);
        // Here take() finds nothing and value() fails, which ends the loops of array() and
        // object().
        at_ = end_;
        return {};
    }

    bool take(char c) {
        if (at_ == end_ || *at_ != c) return false;
        ++at_;
        return true;
    }

    void space() {
        if (at_ != end_ && (*at_ <= ' ' || *at_ == '/')) skip();
    }

    void skip() {
        while (at_ != end_) {
            if (*at_ == ' ' || *at_ == '\n' || *at_ == '\r' || *at_ == '\t') {
                ++at_;
            } else if (*at_ == '/' && end_ - at_ > 1 && at_[1] == '*') {
                const std::string_view rest(at_, static_cast<size_t>(end_ - at_));
                const size_t close = rest.find("*/", 2);
                if (close == rest.npos) return void(fail("a comment without end"));
                at_ += close + 2;
            } else {
                return;
            }
        }
    }

    Value value() {
        space();
        if (at_ == end_) return fail("a value is missing");
        switch (*at_) {
        case '{':
            return nested(&Reader::object);
        case '[':
            return nested(&Reader::array);
        case '"':
        case '\'':
            return text();
        case 't':
            return word("true", true);
        case 'f':
            return word("false", false);
        case 'n':
            return word("null", nullptr);
        default:
            return number();
        }
    }

    // Steps over the bracket for both readers. Past the limit the depth stays raised, but no table
    // can begin after an error anyway.
    Value nested(Value (Reader::*read)()) {
        if (++depth_ > maxDepth) return fail("too deeply nested");
        ++at_;
        Value v = (this->*read)();
        --depth_;
        return v;
    }

    // What follows is left to the caller: truex gives true and then fails at the x.
    Value word(std::string_view w, Value v) {
        if (std::string_view(at_, static_cast<size_t>(end_ - at_)).substr(0, w.size()) != w)
            return fail("an unknown word");
        at_ += w.size();
        return v;
    }

    Value number() {
        const char* last = at_;
        // Most numbers are small and whole.
        int64_t whole = 0;
        const bool negative = *at_ == '-';
        if (negative) ++last;
        const char* first = last;
        // Up to 15 digits fit an int64_t and a double exactly. With a sixteenth the test below
        // fails, and readNumber starts again from the beginning.
        while (last != end_ && *last >= '0' && *last <= '9' && last - first < 15)
            whole = whole * 10 + (*last++ - '0');
        if (last != first && (last == end_ || *last == ',' || *last == '}' || *last == ']')) {
            at_ = last;
            return negative ? -whole : whole;
        }
        while (last != end_ && (*last == '+' || *last == '-' || *last == '.' || *last == 'e' ||
                                (*last >= '0' && *last <= '9')))
            ++last;
        double n = 0;
        const char* start = at_ + (at_ != last && *at_ == '+');
        const size_t length = readNumber({start, static_cast<size_t>(last - start)}, n);
        // All that looks like a number has to be one: of 1-2 only the 1 is read, so it fails. A
        // character that begins no value ends here with length 0.
        if (length == 0 || start + length != last) return fail("no value");
        at_ = last;
        // Too large a number, such as 1e999, becomes 0 without an error.
        return std::isfinite(n) ? n : 0;
    }

    Value text() {
        std::string held;
        const std::string_view t = text(held);
        return held.empty() ? Value(t) : Value(std::move(held));
    }

    // The text as it stands in the message; `held` has it when it had to be put together.
    std::string_view text(std::string& held) {
        const char quote = *at_++;
        for (;;) {
            const char* plain = at_;
            while (at_ != end_ && *at_ != quote && *at_ != '\\') ++at_;
            const std::string_view piece(plain, static_cast<size_t>(at_ - plain));
            if (at_ == end_) return fail("a text without end"), piece;
            const bool last = *at_++ == quote;
            // Without any escape the message's own bytes are the text, and `held` stays empty.
            if (last && held.empty()) return piece;
            held += piece;
            if (last) return held;
            escape(held);
        }
    }

    void escape(std::string& t) {
        static constexpr std::string_view marks = "\"'\\/bfnrt", bytes = "\"'\\/\b\f\n\r\t";
        const char c = at_ == end_ ? '\0' : *at_++;
        if (const size_t i = marks.find(c); i != marks.npos)
            t += bytes[i];
        else if (c == 'u')
            appendUtf8(t, codePoint());
        else
            fail("an unknown escape");
    }

    uint32_t hex4() {
        uint32_t code = 0;
        const char* last = end_ - at_ < 4 ? end_ : at_ + 4;
        if (last - at_ < 4 || std::from_chars(at_, last, code, 16).ptr != last)
            return fail("a bad \\u escape"), 0;
        at_ = last;
        return code;
    }

    uint32_t codePoint() {
        const uint32_t high = hex4();
        if (high < 0xD800 || high > 0xDFFF) return high;
        // Half a pair is no character; it shows as the mark for that.
        if (high > 0xDBFF || end_ - at_ < 2 || at_[0] != '\\' || at_[1] != 'u') return 0xFFFD;
        at_ += 2;
        const uint32_t low = hex4();
        // For D83D and DE00: 0x10000 + (0x3D << 10) + 0x200 is 0x1F600.
        return low >= 0xDC00 && low <= 0xDFFF ? 0x10000 + ((high - 0xD800) << 10) + (low - 0xDC00) : 0xFFFD;
    }

    Value array() {
        auto list = std::make_shared<Table>();
        space();
        if (take(']')) return Value(std::move(list));
        // Each comma calls for another value, so [1,] is an error.
        do {
            list->add(value());
            space();
        } while (take(','));
        return take(']') ? Value(std::move(list)) : fail("']' is missing");
    }

    Value object() {
        auto made = std::make_shared<Table>();
        std::string held;
        space();
        if (take('}')) return Value(std::move(made));
        do {
            space();
            if (at_ == end_ || (*at_ != '"' && *at_ != '\'')) return fail("a member's name is missing");
            // text() appends to `held` and takes an empty one as the sign that no escape came yet.
            // `key` may point into it until put().
            held.clear();
            const std::string_view key = text(held);
            space();
            if (!take(':')) return fail("':' is missing");
            if (Value v = value(); !v.isNothing()) made->put(key, std::move(v));
            space();
        } while (take(','));
        return take('}') ? Value(std::move(made)) : fail("'}' is missing");
    }

    const char *begin_, *at_, *end_;
    std::string error_;
    int depth_ = 0;
};
} // namespace

std::string writeJson(const Value& value) {
    Writer writer;
    writer.value(value);
    return std::move(writer.out);
}

Value readJson(std::string_view text, std::string& error) {
    Reader reader(text);
    Value value = reader.document();
    error = reader.error();
    return value;
}
