#include "tools/assets/parts.h"

#include "tools/assets/fault.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <string>

namespace {
constexpr int maxDepth = 40; // a part that uses itself ends here

bool isWord(char c) {
    return std::isalnum(static_cast<unsigned char>(c)) || c == '_';
}

std::string spelled(const Value& value) {
    if (value.isText()) return value.text();
    if (value.isBoolean()) return value.truth() ? "true" : "";
    if (!value.isNumber()) return {};
    std::string text = std::to_string(value.number());
    text.erase(text.find_last_not_of('0') + 1);
    if (text.ends_with('.')) text.pop_back();
    return text;
}

// "$word" alone is the value itself; within a text it is spelled out, and "$(word)" tells where the word
// ends.
Value filled(const Value& value, const Value& given) {
    const std::string& text = value.text();
    if (text.size() > 1 && text[0] == '$' && std::all_of(text.begin() + 1, text.end(), isWord))
        return given[text.substr(1)];
    std::string result;
    for (size_t i = 0; i < text.size(); ++i) {
        const bool closed = text.compare(i, 2, "$(") == 0;
        const size_t begin = i + (closed ? 2 : 1);
        size_t end = begin;
        while (text[i] == '$' && end < text.size() && isWord(text[end])) ++end;
        if (end == begin) {
            result += text[i];
            continue;
        }
        result += spelled(given[text.substr(begin, end - begin)]);
        i = closed ? end : end - 1;
    }
    return result;
}

// "", "word" and "word=word" after filling; a missing condition holds.
bool holds(const Value& condition) {
    if (!condition.isText()) return condition.isNothing() || condition.truth();
    const std::string& text = condition.text();
    const size_t equals = text.find('=');
    return equals == text.npos ? !text.empty() : text.substr(0, equals) == text.substr(equals + 1);
}

bool isChildren(const Value& node) {
    return node.size() == 1 && node[1].text() == "children";
}

Value substitute(const Value& value, const Value& given);

void substituteList(const Value& from, const Value& given, const Value& into) {
    for (const Value& one : from.table()->list()) {
        if (isChildren(one)) {
            for (const Value& child : given["children"].table()->list()) into.add(child);
        } else if (one.isTable()) {
            const Value& condition = one["when"];
            if (condition.isNothing() ||
                holds(condition.isText() ? Value(spelled(filled(condition, given))) : condition))
                into.add(substitute(one, given));
        } else {
            // A list can't hold nothing: a text that was not given is an empty one.
            const Value text = one.isText() ? filled(one, given) : one;
            into.add(text.isNothing() ? Value("") : text);
        }
    }
}

Value substitute(const Value& value, const Value& given) {
    if (value.isText()) return filled(value, given);
    if (!value.isTable()) return value;
    const Value result = Value::of();
    substituteList(value, given, result);
    for (const auto& [key, field] : value.table()->fields()) {
        if (key.text() == "when") continue;
        const Value filledIn = substitute(field, given);
        if (!filledIn.isNothing()) result.set(key, filledIn);
    }
    return result;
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
            if (!(*into)[key.text()].isNothing()) throw Fault(key.text() + " is there twice", key.text());
            into->set(key, value);
        }
    }
}

Value Parts::expand(const Value& node) const {
    return expand(node, 0);
}

Value Parts::expand(const Value& node, int depth) const {
    const std::string& kind = node[1].text();
    if (kind.empty()) throw Fault("a node has no kind");
    if (depth > maxDepth) throw Fault("part " + kind + " uses itself without end", kind);

    if (const Value& part = parts_[kind]; part.isTable()) return expand(use(part, node), depth + 1);

    const Value result = Value::of();
    for (const Value& one : node.table()->list()) result.add(one.isTable() ? expand(one, depth + 1) : one);
    for (const auto& [key, value] : node.table()->fields()) result.set(key, value);
    if (const std::string& name = node["style"].text(); !name.empty()) {
        const Value& style = styles_[name];
        if (!style.isTable()) throw Fault("there is no style " + name, name);
        for (const auto& [key, value] : style.table()->fields())
            if (result[key.text()].isNothing()) result.set(key, value);
    }
    return result;
}

Value Parts::use(const Value& part, const Value& node) const {
    const std::string& name = node[1].text();
    const Value given = Value::of(), children = Value::list();
    for (const auto& [key, value] : part.table()->fields()) given.set(key, value);
    for (const auto& [key, value] : node.table()->fields()) {
        const std::string& field = key.text();
        if (!isPlace(field) && field != "style" && field != "name" && part[field].isNothing() &&
            field != "w" && field != "h")
            throw Fault("part " + name + " takes no " + field, field);
        given.set(key, value);
    }
    for (int i = 2; i <= node.size(); ++i) {
        if (node[i].isTable())
            children.add(node[i]);
        else
            given.set("text", node[i]);
    }
    given.set("children", children);
    if (part.size() != 1) throw Fault("part " + name + " must hold one node", name);

    const Value result = substitute(part[1], given);
    for (const auto& [key, value] : node.table()->fields())
        if (isPlace(key.text())) result.set(key, value);
    return result;
}
