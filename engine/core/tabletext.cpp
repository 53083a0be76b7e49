/*
 * Writes values as Lua source and reads that subset of Lua back without running anything. Writing
 * takes two passes: the first finds the tables that are reached more than once, the second writes
 * them as numbered entries of a local table and refers to them by number, so that shared tables
 * and cycles survive. Reading goes through the text once, with one position that all functions
 * share. An error moves it to the end and empties the result, and defined tables that the result
 * does not reach are cleared.
 */
#include "engine/core/tabletext.h"

#include "engine/core/number.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <set>

namespace {
// The first limits nesting in the text, and with it the recursion of reading; the second how deep
// tables may lie once references have linked them.
constexpr int maxDepth = 200, maxChain = 2000;

constexpr std::string_view reserved[] = {
    "and", "break", "do",  "else", "elseif", "end",    "false",  "for",  "function", "goto",  "if",
    "in",  "local", "nil", "not",  "or",     "repeat", "return", "then", "true",     "until", "while"};

bool isDigit(char c) {
    return c >= '0' && c <= '9';
}
bool isLetter(char c) {
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_';
}

// Whether a key can stand without brackets: hp2=1, but ["2hp"]=1, ["end"]=1 and [""]=1.
bool isName(std::string_view text) {
    return !text.empty() && isLetter(text[0]) &&
           std::all_of(text.begin(), text.end(), [](char c) { return isLetter(c) || isDigit(c); }) &&
           std::find(std::begin(reserved), std::end(reserved), text) == std::end(reserved);
}

void writeText(std::string& out, std::string_view text) {
    out += '"';
    for (size_t i = 0; i < text.size(); ++i) {
        // Unsigned, so that bytes from 128 up are not negative and do not count as control
        // characters below.
        const auto c = static_cast<unsigned char>(text[i]);
        // A newline stays a real one behind its backslash; Reader::escape takes a character there
        // that is neither digit nor letter as itself.
        if (c == '"' || c == '\\' || c == '\n') {
            (out += '\\') += text[i];
        } else if (c < 32 || c == 127) {
            // Byte 1 before an x is written \1x, before a 5 it is \0015: reading takes at most
            // three digits, so the 5 stays a character.
            std::string code = std::to_string(c);
            // A digit behind it would be read as part of the code.
            if (i + 1 < text.size() && isDigit(text[i + 1])) code.insert(0, 3 - code.size(), '0');
            (out += '\\') += code;
        } else {
            out += text[i];
        }
    }
    out += '"';
}

// Tables that are reached more than once are written first and numbered; whatever leads to one of them stands
// behind, as an assignment, when all of them are there.
class Writer {
  public:
    // All values are walked before anything is written, since each table's number has to be known
    // by then. One empty table given twice becomes: do local _={[1]={};} return _[1],_[1] end
    std::string write(const std::vector<Value>& values) {
        for (const Value& value : values) walk(value);
        std::string out;
        if (!shared_.empty()) {
            out = "do local _={";
            for (size_t i = 0; i < shared_.size(); ++i) {
                if (i > 0) out += ' ';
                out += '[' + std::to_string(i + 1) + "]=";
                constructor(out, *shared_[i], true);
                out += ';';
            }
            out += '}';
            for (size_t i = 0; i < shared_.size(); ++i) assignments(out, i);
            out += ' ';
        }
        out += "return ";
        for (size_t i = 0; i < values.size(); ++i) {
            if (i > 0) out += ',';
            value(out, values[i]);
        }
        return shared_.empty() ? out : out + " end";
    }

  private:
    // The list comes first and in order. constructor() relies on that when it leaves out the keys.
    template <class F> static void entries(const Table& t, F f) {
        for (size_t i = 0; i < t.list().size(); ++i) f(Value(i + 1), t.list()[i]);
        for (const Value::Field& field : t.fields()) f(field.key, field.value);
    }

    void walk(const Value& v) {
        const Table* t = v.table();
        if (!t) return;
        // A new table starts at 0, which means met once. The second meeting gives it its number,
        // the size of shared_ after the push, and later ones change nothing. As no table is
        // entered twice, cycles end here.
        const auto [seen, fresh] = seen_.try_emplace(t);
        if (!fresh) {
            if (seen->second > 0) return;
            shared_.push_back(t);
            seen->second = shared_.size();
            return;
        }
        entries(*t, [&](const Value& key, const Value& entry) {
            walk(key);
            walk(entry);
        });
    }

    // Whether an entry has to wait for assignments(): `_` cannot be used inside its own
    // constructor, so nothing there may be a shared table or lead to one. The recursion ends
    // because walk() has numbered at least one table of every cycle, and it stops at those.
    bool deferred(const Value& v) {
        const Table* t = v.table();
        if (!t) return false;
        if (seen_[t] > 0) return true;
        bool leads = false;
        entries(*t, [&](const Value& key, const Value& entry) {
            leads = leads || deferred(key) || deferred(entry);
        });
        return leads;
    }

    // 55 digits are more than the 17 that tell any two doubles apart; 0.1 needs all of them for
    // its exact value. A table with a number is written as a reference, any other in place.
    void value(std::string& out, const Value& v) {
        if (v.isText())
            writeText(out, v.text());
        else if (v.isNumber())
            out += numberText(v.number(), 55);
        else if (v.isBoolean())
            out += v.truth() ? "true" : "false";
        else if (!v.isTable())
            out += "nil";
        else if (const size_t number = seen_[v.table()])
            out += reference(number);
        else
            constructor(out, *v.table(), false);
    }

    static std::string reference(size_t number) { return "_[" + std::to_string(number) + "]"; }

    void key(std::string& out, const Value& k) {
        if (k.isText() && isName(k.text())) {
            out += k.text() + '=';
            return;
        }
        out += '[';
        value(out, k);
        out += "]=";
    }

    void constructor(std::string& out, const Table& t, bool defers) {
        const size_t start = out.size();
        out += '{';
        bool inList = true;
        entries(t, [&](const Value& k, const Value& entry) {
            // Where the first of two list entries waits, the second has to name its place, as in
            // {[2]=5}; written bare it would move up to 1.
            if (defers && (deferred(k) || deferred(entry))) {
                inList = false; // the list has a gap here until the assignment
                return;
            }
            if (out.size() > start + 1) out += ',';
            if (!inList || !isPlace(t, k)) key(out, k);
            value(out, entry);
        });
        out += '}';
    }

    static bool isPlace(const Table& t, const Value& k) {
        return k.isNumber() && k.number() >= 1 && k.number() <= static_cast<double>(t.list().size()) &&
               k.number() == std::floor(k.number());
    }

    void assignments(std::string& out, size_t i) {
        entries(*shared_[i], [&](const Value& k, const Value& entry) {
            // The opposite of the test in constructor(), so each entry is written in exactly one
            // of the two. A table that holds itself gives _[1]["next"]=_[1] here.
            if (!deferred(k) && !deferred(entry)) return;
            out += ' ' + reference(i + 1) + '[';
            value(out, k);
            out += "]=";
            value(out, entry);
            out += ' ';
        });
    }

    std::map<const Table*, size_t> seen_; // with its number, from 1, once it is known to be shared
    std::vector<const Table*> shared_;
};

class Reader {
  public:
    explicit Reader(std::string_view text) : text_(text) {}

    // Takes plain values, values behind `return`, and the block that Writer makes. Text without
    // any value gives an empty list and no error.
    std::vector<Value> read() {
        const bool block = word("do");
        if (block && !(word("local") && word("_") && take('='))) fail("'local _=' is missing");
        if (block) definitions_ = value();
        while (block && ok() && next() == '_') assignment();
        word("return");
        std::vector<Value> values;
        if (next() != '\0' && !(block && peek("end"))) values.push_back(value());
        while (ok() && !values.empty() && take(',')) values.push_back(value());
        take(';');
        if (block && !word("end")) fail("'end' is missing");
        if (next() != '\0') fail("more behind the values");
        // Shared by all the values, so each table is checked once. Without a block there are no
        // references, and maxDepth has already limited the nesting.
        std::set<const Table*> seen;
        if (block &&
            !std::all_of(values.begin(), values.end(), [&](const Value& v) { return fits(v, seen, 0); }))
            fail("tables nested too deeply");
        if (!ok()) values.clear();
        // Has to come after the clearing above: with an error nothing counts as used, and all
        // defined tables are emptied.
        dropUnused(values);
        return values;
    }
    const std::string& error() const { return error_; }

  private:
    // References can make a chain of any length, which whoever walks it later may not survive.
    static bool fits(const Value& v, std::set<const Table*>& seen, int depth) {
        const Table* t = v.table();
        // A table met before is not entered again, which also ends cycles.
        if (!t || !seen.insert(t).second) return true;
        if (depth > maxChain) return false;
        const auto good = [&](const Value& entry) { return fits(entry, seen, depth + 1); };
        return std::all_of(t->list().begin(), t->list().end(), good) &&
               std::all_of(t->fields().begin(), t->fields().end(),
                           [&](const Value::Field& field) { return good(field.key) && good(field.value); });
    }

    // A defined table that nothing returned leads to may lead to itself, and would never be freed.
    void dropUnused(const std::vector<Value>& values) {
        if (!definitions_.isTable()) return;
        std::set<const Table*> used;
        for (const Value& v : values) v.reach(used);
        std::set<const Table*> defined;
        definitions_.reach(defined);
        // All of them are held before the first is cleared. Clearing one can drop the last other
        // owner of the next, and its bare pointer in the set would then lead nowhere.
        for (const Table* t : defined)
            if (!used.count(t)) unused_.push_back(const_cast<Table*>(t)->shared_from_this());
        for (const auto& t : unused_) t->clear();
    }

    bool ok() const { return error_.empty(); }

    Value fail(const std::string& what) {
        // Taken before the position moves, as the line number comes from the newlines up to here.
        const std::string_view read = text_.substr(0, at_);
        if (ok())
            error_ = what + " in line " + std::to_string(1 + std::count(read.begin(), read.end(), '\n'));
        at_ = text_.size();
        return {};
    }

    char here(size_t ahead = 0) const { return at_ + ahead < text_.size() ? text_[at_ + ahead] : '\0'; }

    // The next character behind white space and comments; none at the end.
    char next() {
        // Skips blanks and -- comments but not the character it returns. A zero byte in the text
        // is returned as '?', so '\0' means only the end.
        while (at_ < text_.size()) {
            const char c = here();
            if (c == '-' && here(1) == '-')
                at_ = std::min(text_.find('\n', at_), text_.size());
            else if (c == ' ' || c == '\t' || c == '\r' || c == '\n')
                ++at_;
            else
                return c == '\0' ? '?' : c;
        }
        return '\0';
    }

    bool take(char c) {
        if (next() != c) return false;
        ++at_;
        return true;
    }

    bool peek(std::string_view w) {
        next();
        // Read behind next(), which may have moved the position. It keeps "do" from matching the
        // start of "done".
        const char behind = here(w.size());
        return text_.substr(std::min(at_, text_.size()), w.size()) == w && !isLetter(behind) &&
               !isDigit(behind);
    }

    bool word(std::string_view w) {
        if (!peek(w)) return false;
        at_ += w.size();
        return true;
    }

    std::string_view name() {
        const size_t start = at_;
        while (isLetter(here()) || isDigit(here())) ++at_;
        return text_.substr(start, at_ - start);
    }

    Value value() {
        const char c = next();
        if (c == '{') return table();
        if (c == '"' || c == '\'') return text();
        if (isDigit(c) || c == '-' || c == '.') return number();
        if (c == '_' && here(1) == '[') return shared();
        const size_t start = at_;
        const std::string_view w = name();
        if (w == "nil") return {};
        if (w == "true") return true;
        if (w == "false") return false;
        at_ = start;
        return fail(w.empty()
                        ? c == '\0' ? "a value is missing" : std::string("no value begins with '") + c + "'"
                        : "'" + std::string(w.substr(0, 40)) + "' is no value");
    }

    Value number() {
        double n = 0;
        const size_t length = readNumber(text_.substr(at_), n);
        // Unlike in JSON, an infinite number is an error. So is a letter right behind: of 0x10
        // only the 0 would be read.
        if (length == 0 || !std::isfinite(n) || isLetter(here(length))) return fail("a bad number");
        at_ += length;
        return n;
    }

    std::string text() {
        const char quote = text_[at_++];
        std::string made;
        while (at_ < text_.size() && here() != quote) {
            if (here() == '\\')
                escape(made);
            else
                made += text_[at_++];
        }
        if (at_ >= text_.size())
            fail("a text without end");
        else
            ++at_;
        return made;
    }

    void escape(std::string& made) {
        static constexpr std::string_view marks = "abfnrtv", bytes = "\a\b\f\n\r\t\v";
        const char c = here(1);
        at_ += 2;
        // Only a backslash as the last byte gets the position beyond the end; fail() brings it
        // back.
        if (at_ > text_.size()) return void(fail("a text without end"));
        if (isDigit(c)) {
            int code = c - '0';
            // Two more digits at most: \0015 is byte 1 and then a 5, while \256 is refused below.
            for (int i = 0; i < 2 && isDigit(here()); ++i) code = code * 10 + (text_[at_++] - '0');
            if (code > 255) return void(fail("a bad escape"));
            made += static_cast<char>(code);
        } else if (const size_t i = marks.find(c); i != marks.npos) {
            made += bytes[i];
        } else if (isLetter(c)) {
            fail("an unknown escape");
        } else {
            made += c;
        }
    }

    Value table() {
        if (++depth_ > maxDepth) return fail("tables nested too deeply");
        ++at_;
        const Value made = Value::of();
        double place = 0;
        // Without ok() this would never end after an error, since next() then keeps returning '\0'
        // and not the brace.
        while (ok() && next() != '}') {
            entry(made, place);
            // The loop looks for the brace again, so a separator may also stand behind the last
            // entry.
            if (!take(',') && !take(';') && next() != '}') fail("',' or '}' is missing");
        }
        take('}');
        --depth_;
        return made;
    }

    void entry(const Value& made, double& place) {
        Value key;
        const size_t start = at_;
        if (take('[')) {
            key = value();
            if (!take(']') || !take('=')) return void(fail("']=' is missing"));
            if (key.isNothing()) return void(fail("nil is no key"));
        } else if (const std::string_view w = name(); !w.empty() && take('=')) {
            key = w;
        } else {
            // Words such as true are first read as a name; without a '=' behind them they are read
            // again as a value.
            at_ = start;
            // Counts for nil too, which is not stored: {nil,5} has its 5 at place 2.
            key = ++place;
        }
        Value v = value();
        if (ok() && !v.isNothing()) made.set(key, std::move(v));
    }

    // _[1]
    Value shared() {
        if (!take('_') || !take('[')) return fail("'_[' is missing");
        const Value& found = definitions_[value().whole()];
        if (!take(']')) return fail("']' is missing");
        return found.isTable() ? found : fail("a reference to no table");
    }

    // _[1]["key"]=value
    void assignment() {
        const Value target = shared();
        if (!take('[')) return void(fail("'[' is missing"));
        const Value key = value();
        if (!take(']') || !take('=')) return void(fail("']=' is missing"));
        Value v = value();
        if (key.isNothing()) return void(fail("nil is no key"));
        // Assigning nil is skipped, so it does not remove an entry that the constructor made.
        if (ok() && !v.isNothing()) target.set(key, std::move(v));
    }

    std::string_view text_;
    size_t at_ = 0;
    int depth_ = 0;
    Value definitions_;
    std::vector<std::shared_ptr<Table>> unused_;
    std::string error_;
};
} // namespace

std::string stringize(const std::vector<Value>& values) {
    return Writer().write(values);
}

std::vector<Value> eval(std::string_view text, std::string& error) {
    Reader reader(text);
    std::vector<Value> values = reader.read();
    error = reader.error();
    return values;
}

Value evalTable(std::string_view text, std::string& error) {
    const std::vector<Value> values = eval(text, error);
    if (values.size() == 1 && values[0].isTable()) return values[0];
    // An error from reading stays; this one is for text that was read well but gave something
    // else, such as two tables.
    if (error.empty()) error = "one table is expected";
    return {};
}
