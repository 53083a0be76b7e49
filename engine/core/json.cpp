#include "engine/core/json.h"

#include "engine/core/number.h"
#include "engine/core/utf8.h"

#include <charconv>

namespace {
constexpr int maxDepth = 100;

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
        for (const char c : t) {
            if (c == '"' || c == '\\' || c == '\'')
                (out += '\\') += c;
            else if (c == '\n')
                out += "\\n";
            else if (c == '\t')
                out += "\\t";
            else
                out += c;
        }
        out += '"';
    }

    void table(const Table& t) {
        if (++depth_ > maxDepth)
            out += "null"; // a table that holds itself
        else if (const size_t length = arrayLength(t); length > 0 || t.empty())
            array(t, length);
        else
            object(t);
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
        return error_.empty() ? v : Value();
    }
    const std::string& error() const { return error_; }

  private:
    Value fail(const char* what) {
        if (error_.empty())
            error_ = "JSON: " + std::string(what) + " at byte " + std::to_string(at_ - begin_ + 1);
        at_ = end_;
        return {};
    }

    bool take(char c) {
        if (at_ == end_ || *at_ != c) return false;
        ++at_;
        return true;
    }

    void space() {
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

    Value nested(Value (Reader::*read)()) {
        if (++depth_ > maxDepth) return fail("too deeply nested");
        ++at_;
        Value v = (this->*read)();
        --depth_;
        return v;
    }

    Value word(std::string_view w, Value v) {
        if (std::string_view(at_, static_cast<size_t>(end_ - at_)).substr(0, w.size()) != w)
            return fail("an unknown word");
        at_ += w.size();
        return v;
    }

    Value number() {
        const char* last = at_;
        while (last != end_ && (*last == '+' || *last == '-' || *last == '.' || *last == 'e' ||
                                (*last >= '0' && *last <= '9')))
            ++last;
        double n = 0;
        const auto [stop, fault] = std::from_chars(at_ + (at_ != last && *at_ == '+'), last, n);
        if (at_ == last || stop != last || fault == std::errc::invalid_argument) return fail("no value");
        at_ = last;
        return n;
    }

    std::string text() {
        const char quote = *at_++;
        std::string t;
        for (;;) {
            const char* plain = at_;
            while (at_ != end_ && *at_ != quote && *at_ != '\\') ++at_;
            t.append(plain, at_);
            if (at_ == end_) return fail("a text without end"), t;
            if (*at_++ == quote) return t;
            escape(t);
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
        return low >= 0xDC00 && low <= 0xDFFF ? 0x10000 + ((high - 0xD800) << 10) + (low - 0xDC00) : 0xFFFD;
    }

    Value array() {
        Value list = Value::of();
        space();
        if (take(']')) return list;
        do {
            if (Value v = value(); !v.isNothing()) list.add(std::move(v));
            space();
        } while (take(','));
        return take(']') ? list : fail("']' is missing");
    }

    Value object() {
        Value made = Value::of();
        space();
        if (take('}')) return made;
        do {
            space();
            if (at_ == end_ || (*at_ != '"' && *at_ != '\'')) return fail("a member's name is missing");
            Value key = text();
            space();
            if (!take(':')) return fail("':' is missing");
            if (Value v = value(); !v.isNothing()) made.table()->set(std::move(key), std::move(v));
            space();
        } while (take(','));
        return take('}') ? made : fail("'}' is missing");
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
