// Records as plain structs, read once. A struct names its family and its fields:
//
//     struct Ring {
//         static constexpr const char* family = "ring";
//         std::string name;
//         int price = 0;
//
//         void read(const Fields& field) {
//             field("basicData.name", name);
//             field.maybe("basicData.price.2", price); // a list's places are numbers, from 1
//         }
//     };
//     const Ring& ring = record<Ring>("12501001");
//
// A field that a record lacks, or has as another kind, is reported. tests/game/rules/records_test.cpp reads
// every record of the structs that it lists: add yours.
#pragma once

#include "game/rules/records.h"

#include <array>
#include <map>
#include <unordered_map>
#include <utility>

class Fields {
  public:
    Fields(const Value& record, std::string name) : record_(record), name_(std::move(name)) {}

    // Every record has it. A struct with a `read` of its own, and lists, pairs and maps of all these, work
    // too.
    template <class T> void operator()(std::string_view path, T& field) const { take(path, field, true); }
    // It may be missing: then it keeps its value.
    template <class T> void maybe(std::string_view path, T& field) const { take(path, field, false); }

    const Value& at(std::string_view path) const;

  private:
    template <class T> void take(std::string_view path, T& field, bool isNeeded) const {
        const Value& value = at(path);
        if (value.isNothing() ? isNeeded : !fill(value, field, path)) wrong(path, value);
    }
    void wrong(std::string_view path, const Value& value) const;

    static bool fill(const Value& value, bool& field, std::string_view);
    static bool fill(const Value& value, int& field, std::string_view);
    static bool fill(const Value& value, double& field, std::string_view);
    static bool fill(const Value& value, std::string& field, std::string_view);
    static bool fill(const Value& value, Value& field, std::string_view);

    template <class T> bool fill(const Value& value, std::vector<T>& field, std::string_view path) const {
        if (!value.isTable()) return false;
        field.assign(static_cast<size_t>(value.size()), {});
        bool isRight = true;
        for (size_t i = 0; i < field.size(); ++i)
            isRight = fill(value[static_cast<int>(i) + 1], field[i], path) && isRight;
        return isRight;
    }
    template <class T, size_t count>
    bool fill(const Value& value, std::array<T, count>& field, std::string_view path) const {
        bool isRight = value.size() == static_cast<int>(count);
        for (size_t i = 0; i < count; ++i)
            isRight = fill(value[static_cast<int>(i) + 1], field[i], path) && isRight;
        return isRight;
    }
    template <class A, class B>
    bool fill(const Value& value, std::pair<A, B>& field, std::string_view path) const {
        return fill(value[1], field.first, path) && fill(value[2], field.second, path);
    }
    template <class T>
    bool fill(const Value& value, std::map<std::string, T>& field, std::string_view path) const {
        if (!value.isTable()) return false;
        bool isRight = true;
        for (const Value::Field& one : value.table()->fields())
            isRight = fill(one.value, field[one.key.text()], path) && isRight;
        return isRight;
    }
    template <class T>
    requires requires(T& t, const Fields& fields) { t.read(fields); }
    bool fill(const Value& value, T& field, std::string_view path) const {
        if (!value.isTable()) return false;
        field.read(Fields(value, name_ + ": " + std::string(path)));
        return true;
    }

    const Value& record_;
    std::string name_;
};

// What this build doesn't know has the struct's own defaults, and is reported once.
template <class T> const T& record(const std::string& id) {
    auto& known = records::made([] { return std::unordered_map<std::string, T>(); });
    static const T none;
    if (const auto found = known.find(id); found != known.end()) return found->second;
    if (records::familyOf(id).empty()) {
        records::unknown(id);
        return none;
    }
    const std::string name = std::string(T::family) + "_" + id;
    T& fresh = known[id];
    if (const Value& loose = records::table(T::family + ("." + name)); loose.isTable())
        fresh.read(Fields(loose, name));
    return fresh;
}
