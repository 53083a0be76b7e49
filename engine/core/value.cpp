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

void Value::reach(std::set<const Table*>& tables) const {
    const Table* t = table();
    if (!t || !tables.insert(t).second) return;
    for (const Value& entry : t->list()) entry.reach(tables);
    for (const Field& field : t->fields()) field.key.reach(tables), field.value.reach(tables);
}

void Value::dissolve() const {
    std::set<const Table*> tables;
    reach(tables);
    std::vector<std::shared_ptr<Table>> all;
    for (const Table* t : tables) all.push_back(const_cast<Table*>(t)->shared_from_this());
    for (const auto& t : all) t->clear();
}

namespace {
constexpr size_t none = std::numeric_limits<size_t>::max();
constexpr size_t smallTable = 24; // up to here a look at every key is quicker than a hash

bool isKey(const Value& a, const Value& b) {
    return a == b;
}
bool isKey(const Value& a, std::string_view text) {
    return a.isText() && a.text() == text;
}

size_t hashOf(std::string_view text) {
    return std::hash<std::string_view>()(text);
}
size_t hashOf(const Value& key) {
    if (key.isText()) return hashOf(std::string_view(key.text()));
    if (key.isTable()) return std::hash<const void*>()(key.table());
    return std::hash<double>()(key.number(key.truth() ? 1.5 : 0.5));
}
} // namespace

template <class Key> size_t Table::find(const Key& key) const {
    if (fields_.size() <= smallTable) {
        for (size_t i = 0; i < fields_.size(); ++i)
            if (isKey(fields_[i].key, key)) return i;
        return none;
    }
    if (index_.empty()) {
        size_t size = 64;
        while (size < fields_.size() * 4) size *= 2;
        index_.resize(size);
        for (size_t i = 0; i < fields_.size(); ++i) index(i);
    }
    const size_t mask = index_.size() - 1;
    for (size_t i = hashOf(key) & mask; index_[i] != 0; i = (i + 1) & mask)
        if (isKey(fields_[index_[i] - 1].key, key)) return index_[i] - 1;
    return none;
}

void Table::index(size_t at) const {
    const size_t mask = index_.size() - 1;
    size_t i = hashOf(fields_[at].key) & mask;
    while (index_[i] != 0) i = (i + 1) & mask;
    index_[i] = static_cast<uint32_t>(at + 1);
}

void Table::erase(size_t at) {
    index_.clear();
    fields_.erase(fields_.begin() + static_cast<std::ptrdiff_t>(at));
}

const Value& Table::get(const Value& key) const {
    const size_t at = place(key);
    if (at < list_.size()) return list_[at];
    const size_t i = find(key);
    return i == none ? nothing : fields_[i].value;
}

const Value& Table::get(std::string_view key) const {
    const size_t i = find(key);
    return i == none ? nothing : fields_[i].value;
}

const Value& Table::get(int key) const {
    if (key >= 1 && static_cast<size_t>(key) <= list_.size()) return list_[static_cast<size_t>(key) - 1];
    return fields_.empty() ? nothing : get(Value(key));
}

void Table::set(const Value& key, Value value) {
    assert(!key.isNothing());
    const size_t at = place(key);
    if (at < list_.size()) {
        if (value.isNothing())
            cutList(at);
        else
            list_[at] = std::move(value);
        return;
    }
    if (at == list_.size() && !value.isNothing()) {
        list_.push_back(std::move(value));
        if (!fields_.empty()) growList();
        return;
    }
    const size_t i = find(key);
    if (i != none) {
        if (value.isNothing())
            erase(i);
        else
            fields_[i].value = std::move(value);
    } else if (!value.isNothing()) {
        fields_.push_back({key, std::move(value)});
        if (fields_.size() * 2 > index_.size())
            index_.clear();
        else
            index(fields_.size() - 1);
    }
}

// A gap ends the list: what stood behind it becomes plain entries.
void Table::cutList(size_t length) {
    index_.clear();
    for (size_t i = length + 1; i < list_.size(); ++i) fields_.push_back({i + 1, std::move(list_[i])});
    list_.resize(length);
}

// The new last place may have closed a gap before entries that then belong to the list.
void Table::growList() {
    if (const size_t i = find(Value(list_.size())); i != none) erase(i);
    for (size_t i; (i = find(Value(list_.size() + 1))) != none;) {
        list_.push_back(std::move(fields_[i].value));
        erase(i);
    }
}

void Table::clear() {
    // Moved out first: the entries may hold the last reference to this table.
    auto list = std::exchange(list_, {});
    auto fields = std::exchange(fields_, {});
    index_.clear();
}
