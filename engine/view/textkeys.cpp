/*
 * Turns a text with keys and per cent directives into the finished text. Keys go through replace,
 * which looks them up in one table shared by the whole program; directives go through fill, which
 * reads each with readDirective and writes the next value with apply. format does both, keys
 * first, and has plain escape the words it puts in; string_format only fills. The table has to be
 * set before the texts that need it are formatted, and no lock guards it.
 */
#include "engine/view/textkeys.h"

#include "engine/core/number.h"
#include "engine/core/value.h"
#include "engine/view/hooks.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

namespace {
textkeys::Table& table() {
    static textkeys::Table one;
    return one;
}

bool isWord(char c) {
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_';
}

bool isDigit(char c) {
    return c >= '0' && c <= '9';
}

struct Directive {
    std::string flags;
    bool grouped = false; // 1,284,500
    int width = 0, precision = -1;
    char kind = 0;
    size_t length = 0; // of its text, the per cent sign included; 0: there is none
};

// The text starts at the per cent sign, so reading begins at 1. "%-8.2f" gives the flag '-', width
// 8, precision 2, kind 'f' and length 6. Without a known kind the length stays 0.
Directive readDirective(std::string_view text) {
    Directive d;
    size_t i = 1;
    const auto at = [&](size_t k) { return k < text.size() ? text[k] : '\0'; };
    const auto number = [&] {
        int n = 0;
        // Takes in all the digits but holds the value at 99, so "%1000d" has width 99: n can't
        // overflow, and the result fits the buffer in apply.
        for (; isDigit(at(i)); ++i) n = std::min(n * 10 + (at(i) - '0'), 99);
        return n;
    };
    for (; at(i) != '\0' && std::string_view("-+ 0#'").find(at(i)) != std::string_view::npos; ++i)
        if (at(i) == '\'')
            d.grouped = true;
        else
            d.flags += at(i);
    d.width = number();
    if (at(i) == '.') {
        ++i;
        d.precision = number();
    }
    if (at(i) != '\0' && std::string_view("sdiufgxXc").find(at(i)) != std::string_view::npos) {
        d.kind = at(i);
        d.length = i + 1;
    }
    return d;
}

std::string pad(std::string text, const Directive& d) {
    const auto width = static_cast<size_t>(d.width);
    if (text.size() >= width) return text;
    const bool left = d.flags.find('-') != std::string::npos;
    return left ? text + std::string(width - text.size(), ' ') : std::string(width - text.size(), ' ') + text;
}

std::string group(std::string digits) {
    const size_t first = digits.find_first_of("0123456789");
    // From the right, so that the places still to come don't shift: "-1284500" gets a comma at 5,
    // then at 2, and becomes "-1,284,500". Counting from the first digit keeps a comma from
    // following the minus sign.
    for (size_t end = digits.size(); end > first + 3;) digits.insert(end -= 3, ",");
    return digits;
}

std::string apply(const Directive& d, const FormatArg& arg, bool shown) {
    if (d.kind == 's') {
        std::string text = arg.text();
        if (d.precision >= 0 && static_cast<size_t>(d.precision) < text.size()) {
            // Precision counts bytes. The cut comes before plain, or it could split a doubled '|'.
            size_t end = static_cast<size_t>(d.precision);
            while (end > 0 && (text[end] & 0xC0) == 0x80) --end; // not within a character
            text.resize(end);
        }
        text = pad(std::move(text), d);
        return shown && !arg.isOwn() ? textkeys::plain(text) : text;
    }
    // NaN has no defined conversion to an integer, so it counts as 0, and infinity with it.
    const double number = std::isfinite(arg.number()) ? arg.number() : 0;
    if (d.kind == 'c') return std::string(1, static_cast<char>(std::clamp(number, 32.0, 126.0)));
    // Put together from what was read above: no part of the data's own text reaches the C library.
    const auto whole = static_cast<long long>(std::clamp(number, -9e18, 9e18));
    if (d.grouped && d.kind == 'd') return pad(group(std::to_string(whole)), d);
    // The longest result, a negative number of 309 digits with 99 decimals, takes 411 bytes with
    // its closing zero.
    char text[512];
    // Width and precision go in through the stars; C takes a precision of -1 as none.
    const std::string head = "%" + d.flags + "*.*";
    if (d.kind == 'f' || d.kind == 'g')
        std::snprintf(text, sizeof text, (head + d.kind).c_str(), d.width, d.precision, number);
    else
        std::snprintf(text, sizeof text,
                      (head + "ll" + (d.kind == 'x' || d.kind == 'X' ? d.kind : 'd')).c_str(), d.width,
                      d.precision, whole);
    return text;
}

std::string fill(std::string_view format, const std::vector<FormatArg>& args, bool shown) {
    std::string out;
    size_t next = 0;
    for (size_t i = 0; i < format.size(); ++i) {
        if (format[i] != '%') {
            out += format[i];
            continue;
        }
        if (format.substr(i, 2) == "%%") {
            out += '%';
            ++i;
            continue;
        }
        // The ending belongs to the value put in last: "%d day%(s)" gives "3 days" for 3 and "1
        // day" for 1. Before the first value, or without a ")", it stays as written.
        if (const size_t end = format.find(')', i);
            format.substr(i, 2) == "%(" && next > 0 && end != format.npos) {
            if (args[next - 1].number() != 1) out += format.substr(i + 2, end - i - 2);
            i = end;
            continue;
        }
        const Directive directive = readDirective(format.substr(i));
        // Only the sign is written here; the next turns copy the rest of the directive as ordinary
        // characters.
        if (directive.length == 0 || next >= args.size()) {
            out += '%';
            continue;
        }
        out += apply(directive, args[next++], shown);
        i += directive.length - 1;
    }
    return out;
}
} // namespace

namespace textkeys {
void setAutoVariantReplace(Table t) {
    table() = std::move(t);
}

std::string replace(std::string_view text) {
    if (!table()) return std::string(text);
    std::string out;
    for (size_t i = 0; i < text.size(); ++i) {
        size_t end = i + 2;
        if (text.substr(i, 2) == "${")
            while (end < text.size() && isWord(text[end])) ++end;
        // Not a whole key, as in "${}" or "${A-B}". Only this character is copied, so a key that
        // begins further on, as in "${A${B}", is still found.
        if (end <= i + 2 || end >= text.size() || text[end] != '}') {
            out += text[i];
            continue;
        }
        const std::string_view key = text.substr(i + 2, end - i - 2);
        if (const std::string* found = table()(key)) {
            out += *found;
        } else {
            viewHooks().warn("no text for the key " + std::string(key));
            out += "nil";
        }
        i = end;
    }
    return out;
}

std::string plain(std::string_view text) {
    std::string out;
    for (size_t i = 0; i < text.size(); ++i) {
        out += text[i];
        if (text[i] == '|') out += '|';
        // A control character has no picture, and with it between them the two are no key.
        if (text.substr(i, 2) == "${") out += '\x01';
    }
    return out;
}
} // namespace textkeys

FormatArg::FormatArg(const Value& value) {
    if (value.isNumber()) {
        number_ = value.number();
        isNumber_ = true;
    } else if (value.isText()) {
        text_ = value.text();
    } else {
        text_ = value.isBoolean() ? (value.truth() ? "true" : "false") : "nil";
    }
}

std::string FormatArg::text() const {
    return isNumber_ ? numberText(number_, 14) : text_;
}

// Words that readNumber makes nothing of leave the 0 from the start.
double FormatArg::number() const {
    if (isNumber_) return number_;
    double number = 0;
    readNumber(text_, number);
    return number;
}

std::string string_format(std::string_view text, const std::vector<FormatArg>& args) {
    return fill(text, args, false);
}

// With the keys replaced first, directives within the table's texts are filled too, while a key
// within a value is not looked up.
std::string format(std::string_view text, const std::vector<FormatArg>& args) {
    return fill(textkeys::replace(text), args, true);
}
