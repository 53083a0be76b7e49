#include "engine/core/value.h"

#include <cassert>
#include <cmath>
#include <limits>

namespace {
const Value nothing;

// The key as a place in a list, from 0; none when it can't be one.
size_t place(const Value& key) {
    const double n = key.number(0);
    return n >= 1 && n == std::floor(n) && n < 1e15 ? static_cast<size_t>(n) - 1
                                                    : std::numeric_limits<size_t>::max();
}
} // namespace

Value Value::of(std::initializer_list<Field> fields) {
    auto made = std::make_shared<Table>();
    for (const Field& field : fields) made->set(field.key, field.value);
    return Value(std::move(made));
}

Value Value::list(std::initializer_list<Value> values) {
    Value made = of();
    for (const Value& value : values) made.add(value);
    return made;
}

bool Value::truth() const {
    const bool* b = std::get_if<bool>(&data_);
    return b ? *b : !isNothing();
}

double Value::number(double otherwise) const {
    const double* n = std::get_if<double>(&data_);
    return n ? *n : otherwise;
}

int Value::whole(int otherwise) const {
    const double* n = std::get_if<double>(&data_);
    if (!n || std::isnan(*n)) return otherwise;
    constexpr double least = std::numeric_limits<int>::min(), most = std::numeric_limits<int>::max();
    return static_cast<int>(std::fmin(std::fmax(*n, least), most));
}

const std::string& Value::text() const {
    static const std::string none;
    const std::string* t = std::get_if<std::string>(&data_);
    return t ? *t : none;
}

std::string Value::text(std::string_view otherwise) const {
    return isText() ? text() : std::string(otherwise);
}

const std::shared_ptr<Table>& Value::shared() const {
    static const std::shared_ptr<Table> none;
    const auto* t = std::get_if<std::shared_ptr<Table>>(&data_);
    return t ? *t : none;
}

Table* Value::table() const {
    return shared().get();
}

const Value& Value::operator[](std::string_view key) const {
    const Table* t = table();
    return t ? t->get(key) : nothing;
}

const Value& Value::operator[](int key) const {
    const Table* t = table();
    return t ? t->get(key) : nothing;
}

void Value::set(const Value& key, Value value) const {
    assert(isTable());
    table()->set(key, std::move(value));
}

void Value::add(Value value) const {
    assert(isTable());
    table()->set(size() + 1, std::move(value));
}

int Value::size() const {
    const Table* t = table();
    return t ? static_cast<int>(t->list().size()) : 0;
}

bool Value::same(const Value& other) const {
    const Table *a = table(), *b = other.table();
    if (!a || !b || a == b) return *this == other;
    if (a->list().size() != b->list().size() || a->fields().size() != b->fields().size()) return false;
    for (size_t i = 0; i < a->list().size(); ++i)
        if (!a->list()[i].same(b->list()[i])) return false;
    for (const Field& field : a->fields())
        if (!field.value.same(b->get(field.key))) return false;
    return true;
}

namespace {
using Copies = std::vector<std::pair<const Table*, Value>>;

Value cloned(const Value& value, Copies& copies) {
    const Table* table = value.table();
    if (!table) return value;
    for (const auto& [original, copy] : copies)
        if (original == table) return copy;
    const Value made = Value::of();
    copies.emplace_back(table, made); // before its entries: they may lead back to it
    for (const Value& entry : table->list()) made.add(cloned(entry, copies));
    for (const Value::Field& field : table->fields())
        made.set(cloned(field.key, copies), cloned(field.value, copies));
    return made;
}
} // namespace

Value Value::clone() const {
    Copies copies;
    return cloned(*this, copies);
}

const Value& Table::get(const Value& key) const {
    const size_t at = place(key);
    if (at < list_.size()) return list_[at];
    for (const Value::Field& field : fields_)
        if (field.key == key) return field.value;
    return nothing;
}

const Value& Table::get(std::string_view key) const {
    for (const Value::Field& field : fields_)
        if (field.key.isText() && field.key.text() == key) return field.value;
    return nothing;
}

const Value& Table::get(int key) const {
    if (key >= 1 && static_cast<size_t>(key) <= list_.size()) return list_[static_cast<size_t>(key) - 1];
    return fields_.empty() ? nothing : get(Value(key));
}

std::vector<Value::Field>::iterator Table::find(const Value& key) {
    return std::find_if(fields_.begin(), fields_.end(),
                        [&](const Value::Field& field) { return field.key == key; });
}

void Table::set(const Value& key, Value value) {
    assert(!key.isNothing());
    const size_t at = place(key);
    if (at < list_.size()) {
        if (value.isNothing())
            cutList(at);
        else
            list_[at] = std::move(value);
    } else if (at == list_.size() && !value.isNothing()) {
        list_.push_back(std::move(value));
        if (!fields_.empty()) growList();
    } else if (const auto it = find(key); it != fields_.end()) {
        if (value.isNothing())
            fields_.erase(it);
        else
            it->value = std::move(value);
    } else if (!value.isNothing()) {
        fields_.push_back({key, std::move(value)});
    }
}

// A gap ends the list: what stood behind it becomes plain entries.
void Table::cutList(size_t length) {
    for (size_t i = length + 1; i < list_.size(); ++i) fields_.push_back({i + 1, std::move(list_[i])});
    list_.resize(length);
}

// The new last place may have closed a gap before entries that then belong to the list.
void Table::growList() {
    auto it = find(list_.size());
    if (it != fields_.end()) fields_.erase(it);
    while ((it = find(list_.size() + 1)) != fields_.end()) {
        list_.push_back(std::move(it->value));
        fields_.erase(it);
    }
}

void Table::clear() {
    // Moved out first: the entries may hold the last reference to this table.
    auto list = std::exchange(list_, {});
    auto fields = std::exchange(fields_, {});
}
