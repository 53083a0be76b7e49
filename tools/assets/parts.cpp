/*
 * Turns a node written with parts and styles into one made of plain kinds, for one shape of
 * screen. Parts::add must have gathered the tables first. Then expand looks up a node's kind, and
 * where it names a part, use collects defaults and given fields in one table, substitute writes
 * them into the part's node, and expand starts again on what comes out. As an outer part is filled
 * before its inner parts are looked at, these receive finished values and no words of the outer
 * one. Other nodes have their children filtered and expanded, and their style fills the gaps.
 */
#include "tools/assets/parts.h"

#include "engine/core/number.h"
#include "tools/assets/fault.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <sstream>
#include <string>

namespace {
// Nested children count as well as parts put in, so a deep layout uses up the same allowance.
constexpr int maxDepth = 40; // a part that uses itself ends here

bool isWord(char c) {
    return std::isalnum(static_cast<unsigned char>(c)) || c == '_';
}

// std::to_string writes six decimals, so 5 comes as "5.000000" and leaves as "5", and 0.5 stays
// "0.5". The point stops the stripping, which keeps the zeros of 100. False is spelled as empty,
// so that a switch that is off reads like an empty word.
std::string spelled(const Value& value) {
    if (value.isText()) return value.text();
    if (value.isBoolean()) return value.truth() ? "true" : "";
    if (!value.isNumber()) return {};
    std::string text = std::to_string(value.number());
    text.erase(text.find_last_not_of('0') + 1);
    if (text.ends_with('.')) text.pop_back();
    return text;
}

struct Word {
    std::string name;
    bool joined = false; // "$_word" puts a "_" before what isn't empty
    size_t end = 0;      // behind it; where it begins when there is none
};

// "$word", and "$(word)" where more letters follow.
Word wordAt(const std::string& text, size_t at) {
    if (at >= text.size() || text[at] != '$') return {{}, false, at};
    const bool closed = text.compare(at, 2, "$(") == 0;
    size_t begin = at + (closed ? 2 : 1), end = begin;
    while (end < text.size() && isWord(text[end])) ++end;
    // A lone "$" is no word: the end stays at `at`, by which filled knows to keep the character.
    if (end == begin) return {{}, false, at};
    // Underscores are word characters too, so the first one of "$_state" has been read along and
    // is taken off here. For the same reason "$kind_on" would look for "kind_on", and needs
    // brackets.
    const bool joined = text[begin] == '_';
    if (joined) ++begin;
    return {text.substr(begin, end - begin), joined, end + (closed ? 1 : 0)};
}

// "$w-5*$value", from left to right without precedence; nothing when it is no such thing.
Value computed(const std::string& text, const Value& given) {
    // With w = 100 and value = 2, "$w-5*$value" is (100 - 5) * 2 = 190. When nothing is returned,
    // filled spells the text out instead, so "$a-$b" is a difference if both are numbers and a
    // text otherwise.
    if (text[0] != '$') return {};
    double result = 0;
    // The first term has no sign before it and is added to zero.
    char way = '+';
    for (size_t at = 0;;) {
        double term = 0;
        if (const Word word = wordAt(text, at); word.end > at) {
            if (!given[word.name].isNumber()) return {};
            term = given[word.name].number();
            at = word.end;
        } else {
            const size_t length = readNumber(std::string_view(text).substr(at), term);
            if (length == 0) return {};
            at += length;
        }
        switch (way) {
        case '+':
            result += term;
            break;
        case '-':
            result -= term;
            break;
        case '*':
            result *= term;
            break;
        case '/':
            result /= term;
            break;
        default:
            return {};
        }
        if (at >= text.size()) return result;
        way = text[at++];
    }
}

// "$word" alone is the value itself, which may be a whole node; within a text it is spelled out.
Value filled(const Value& value, const Value& given) {
    const std::string& text = value.text();
    if (text.find('$') == text.npos) return value;
    // Returned unspelled, so a table stays a table and a number a number. A joined word isn't
    // taken here, since its underscore may have to be put before it.
    if (const Word word = wordAt(text, 0); word.end == text.size() && !word.joined) return given[word.name];
    if (const Value number = computed(text, given); number.isNumber()) return number;
    std::string result;
    for (size_t at = 0; at < text.size();) {
        const Word word = wordAt(text, at);
        if (word.end == at) {
            result += text[at++];
            continue;
        }
        const std::string spoken = spelled(given[word.name]);
        if (word.joined && !spoken.empty()) result += '_';
        result += spoken;
        at = word.end;
    }
    return result;
}

// "$word" holds unless it is empty, "$word=text" and "$word!=text" compare.
bool holds(const Value& condition, const Value& given) {
    // Both sides are spelled before they are compared, so the number 132 equals the text "132". In
    // "$size!=132" the "=" is at 6 and the "!" at 5, so the left side is cut at 6 - 1 = 5.
    const std::string& text = condition.text();
    const size_t equals = text.find('=');
    if (equals == text.npos) {
        const Value whole = filled(condition, given);
        return whole.isText() ? !whole.text().empty() : whole.truth();
    }
    const bool unlike = equals > 0 && text[equals - 1] == '!';
    const auto side = [&](const std::string& one) { return spelled(filled(one, given)); };
    return (side(text.substr(0, equals - unlike)) == side(text.substr(equals + 1))) != unlike;
}

bool isChildren(const Value& node) {
    return node.size() == 1 && node[1].text() == "children";
}

Value substitute(const Value& value, const Value& given);

void substituteList(const Value& from, const Value& given, const Value& into) {
    for (const Value& one : from.table()->list()) {
        // The user's children take this very spot among the others. They aren't filled with the
        // part's words, as they were written outside it.
        if (isChildren(one)) {
            for (const Value& child : given["children"].table()->list()) into.add(child);
        } else if (one.isTable()) {
            // Tested before the substitution, so nothing is filled in for a node that is left out.
            if (one["when"].isNothing() || holds(one["when"], given)) into.add(substitute(one, given));
        } else {
            // A list can't hold nothing: a text that was not given is an empty one.
            const Value content = filled(one, given);
            into.add(content.isNothing() ? Value("") : content);
        }
    }
}

Value substitute(const Value& value, const Value& given) {
    if (value.isText()) return filled(value, given);
    if (!value.isTable()) return value;
    // A new table, because the part's own must stay as it is for its next user.
    const Value result = Value::of();
    substituteList(value, given, result);
    for (const auto& [key, field] : value.table()->fields()) {
        // Conditions are read by substituteList alone; none goes on to the output.
        if (key.text() == "when") continue;
        const Value filledIn = substitute(field, given);
        // A field that comes to nothing stays absent, which lets a style fill it later.
        if (!filledIn.isNothing()) result.set(key, filledIn);
    }
    return result;
}

bool isSeen(const Value& node, std::string_view screen) {
    if (node["screen"].isNothing()) return true;
    // The loop runs on after a match, so that a misspelt word is found even behind a right one. A
    // field that holds no word shows the node nowhere.
    bool seen = false;
    std::istringstream words(node["screen"].text());
    for (std::string word; words >> word;) {
        if (std::find(screens.begin(), screens.end(), word) == screens.end())
            throw Fault("screens are narrow, middle and wide", word);
        seen = seen || word == screen;
    }
    return seen;
}

// Nothing is there to see, and no name by which code could change that.
bool isEmpty(const Value& node) {
    // By now expand has spelled numbers as texts, so a text that shows 0 isn't taken for empty.
    const std::string& kind = node[1].text();
    return (kind == "text" || kind == "picture") && node[2].text().empty() && node["name"].text().empty();
}

// What any part may be given besides its place and its own words.
bool isCommon(std::string_view field) {
    return field == "style" || field == "name" || field == "w" || field == "h" || field == "screen";
}
} // namespace

bool isPlace(std::string_view field) {
    constexpr auto fields = std::to_array<std::string_view>(
        {"at", "x", "y", "l", "t", "r", "b", "px", "py", "hidden", "alpha", "scale", "rotate", "move"});
    return std::find(fields.begin(), fields.end(), field) != fields.end();
}

void Parts::add(const Value& file) {
    for (const auto& [name, into] : {std::pair{"parts", &parts_}, std::pair{"styles", &styles_}}) {
        if (!file[name].isTable()) continue;
        for (const auto& [key, value] : file[name].table()->fields()) {
            // The tables gather from one call to the next, so a name repeated in another file is
            // found as well. A part and a style may share a name, as they are kept apart.
            if (!(*into)[key.text()].isNothing()) throw Fault(key.text() + " is there twice", key.text());
            into->set(key, value);
        }
    }
}

Value Parts::expand(const Value& node, std::string_view screen, int depth) const {
    const std::string& kind = node[1].text();
    if (kind.empty()) throw Fault("a node has no kind");
    if (depth > maxDepth) throw Fault("part " + kind + " uses itself without end", kind);

    // The children given to the part come along in its node and are expanded with it; their
    // screens are tested then.
    if (const Value& part = parts_[kind]; part.isTable()) return expand(use(part, node), screen, depth + 1);

    const Value result = Value::of();
    for (const Value& one : node.table()->list()) {
        // A child's screen is tested by its father before the child is expanded, so faults within
        // an unseen one don't show for this shape.
        if (one.isTable() && !isSeen(one, screen)) continue;
        const Value content = one.isTable() ? expand(one, screen, depth + 1) : Value(spelled(one));
        if (!isEmpty(content)) result.add(content);
    }
    // Copied as they stand: tables among the fields are not expanded.
    for (const auto& [key, value] : node.table()->fields()) result.set(key, value);
    if (const std::string& name = node["style"].text(); !name.empty()) {
        const Value& style = styles_[name];
        if (!style.isTable()) throw Fault("there is no style " + name, name);
        // What the node says itself wins over its style.
        for (const auto& [key, value] : style.table()->fields())
            if (result[key.text()].isNothing()) result.set(key, value);
    }
    return result;
}

// The order makes the rule: defaults first, the user's fields over them, then his content as
// "text" and his tables as "children". The result holds only those that the part's node mentions;
// place fields are the exception and are handed on at the end.
Value Parts::use(const Value& part, const Value& node) const {
    const std::string& name = node[1].text();
    const Value given = Value::of(), children = Value::list();
    for (const auto& [key, value] : part.table()->fields()) given.set(key, value);
    for (const auto& [key, value] : node.table()->fields()) {
        const std::string& field = key.text();
        // A part declares a field by giving it a default, so a misspelt field is a fault and
        // doesn't get lost silently.
        if (!isPlace(field) && !isCommon(field) && part[field].isNothing())
            throw Fault("part " + name + " takes no " + field, field);
        given.set(key, value);
    }
    for (int i = 2; i <= node.size(); ++i) {
        if (node[i].isTable())
            children.add(node[i]);
        else
            given.set("text", node[i]);
    }
    // Set even when there are none, because substituteList reads its table without asking.
    given.set("children", children);
    if (part.size() != 1) throw Fault("part " + name + " must hold one node", name);

    const Value result = substitute(part[1], given);
    // This comes after the substitution, so the user's place replaces one that the part's node
    // has. A part with a default for x keeps that field to itself and may use it as "$x".
    for (const auto& [key, value] : node.table()->fields())
        if (isPlace(key.text()) && part[key.text()].isNothing()) result.set(key, value);
    return result;
}
