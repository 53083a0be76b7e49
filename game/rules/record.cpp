/*
 * Walks dotted paths through a record and copies single values into typed fields. Each fill tells
 * whether the value was of the right kind, and take in the header reports through wrong when it
 * was not.
 */
#include "game/rules/record.h"

const Value& Fields::at(std::string_view path) const {
    const Value* value = &record_;
    while (!path.empty()) {
        const size_t dot = path.find('.');
        const std::string_view key = path.substr(0, dot);
        path = dot == path.npos ? std::string_view() : path.substr(dot + 1);
        // Up to seven digits are a place in a list, as in "price.2", and fit an int; ids of eight
        // digits stay text keys.
        const bool isPlace =
            !key.empty() && key.size() < 8 && key.find_first_not_of("0123456789") == key.npos;
        value = isPlace ? &(*value)[std::stoi(std::string(key))] : &(*value)[key];
    }
    return *value;
}

void Fields::wrong(std::string_view path, const Value& value) const {
    records::complain(name_ + ": " + std::string(path) +
                      (value.isNothing() ? " is missing" : " is of another kind"));
}

bool Fields::fill(const Value& value, bool& field, std::string_view) {
    field = value.truth();
    return value.isBoolean();
}

bool Fields::fill(const Value& value, int& field, std::string_view) {
    field = value.whole(field);
    // A fraction such as 2.5 can't equal the whole number in the field, so it is reported.
    return value.isNumber() && field == value.number();
}

bool Fields::fill(const Value& value, double& field, std::string_view) {
    field = value.number(field);
    return value.isNumber();
}

bool Fields::fill(const Value& value, std::string& field, std::string_view) {
    field = value.text(field);
    return value.isText();
}

bool Fields::fill(const Value& value, Value& field, std::string_view) {
    field = value;
    return true;
}
