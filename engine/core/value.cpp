/*
 * Keeps loose values and the tables behind them. A table holds its entries in two places, list_
 * for the keys 1, 2, 3 ... without a gap and fields_ for the rest, and writes move entries between
 * the two so that no key stands in both. Reads by number try the list first, then find(), which
 * scans a small table and hashes a large one through index_. That index holds positions in
 * fields_, so whatever shifts them clears it, and the next lookup that needs it builds it anew.
 * References from lookups point into this storage and may dangle after the next write.
 */
#include "engine/core/value.h"

#include "engine/core/table_watch.h"

#include <algorithm>
#include <cassert>
#include <cmath>
#include <cstring>
#include <limits>
#include <unordered_map>

namespace {
const Value nothing;

// The key as a place in a list, from 0; none when it can't be one.
size_t place(const Value& key) {
    const double n = key.number(0);
    return n >= 1 && n == std::floor(n) && n < 1e15 ? static_cast<size_t>(n) - 1
                                                    : std::numeric_limits<size_t>::max();
}
} // namespace

const std::string Value::noText;

Value Value::of(std::initializer_list<Field> fields) {
    auto made = std::make_shared<Table>();
    for (const Field& field : fields) made->set(field.key, field.value);
    return Value(std::move(made));
}

Value Value::list(std::initializer_list<Value> values) {
    Value made = of();
    // add() leaves out values that are nothing, so of 1, nothing and 3 the last ends up at the key
    // 2.
    for (const Value& value : values) made.add(value);
    return made;
}

bool Value::truth() const {
    const bool* b = std::get_if<bool>(&data_);
    return b ? *b : !isNothing();
}

int Value::whole(int otherwise) const {
    const double* n = std::get_if<double>(&data_);
    if (!n || std::isnan(*n)) return otherwise;
    // Held in range before the cast, since casting a double that int can't hold is undefined: 1e12
    // gives 2147483647, -2.9 gives -2.
    constexpr double least = std::numeric_limits<int>::min(), most = std::numeric_limits<int>::max();
    return static_cast<int>(std::fmin(std::fmax(*n, least), most));
}

std::string Value::text(std::string_view otherwise) const {
    return isText() ? text() : std::string(otherwise);
}

const std::shared_ptr<Table>& Value::shared() const {
    static const std::shared_ptr<Table> none;
    const auto* t = std::get_if<std::shared_ptr<Table>>(&data_);
    return t ? *t : none;
}

const Value& Value::operator[](std::string_view key) const {
    const Table* t = table();
    return t ? t->get(key) : nothing;
}

const Value& Value::operator[](int key) const {
    const Table* t = table();
    return t ? t->get(key) : nothing;
}

void Value::set(Value key, Value value) const {
    assert(isTable());
    table()->set(std::move(key), std::move(value));
}

void Value::add(Value value) const {
    assert(isTable());
    table()->add(std::move(value));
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
using Copies = std::unordered_map<const Table*, Value>;

Value cloned(const Value& value, Copies& copies) {
    const Table* table = value.table();
    if (!table) return value;
    if (const auto known = copies.find(table); known != copies.end()) return known->second;
    const Value made = Value::of();
    copies.emplace(table, made); // before its entries: they may lead back to it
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
    std::vector<const Table*> open;
    const auto meet = [&](const Value& value) {
        // Only a table new to the set is opened, which ends the walk on cycles.
        if (const Table* t = value.table(); t && tables.insert(t).second) open.push_back(t);
    };
    meet(*this);
    while (!open.empty()) {
        const Table* t = open.back();
        open.pop_back();
        for (const Value& entry : t->list()) meet(entry);
        for (const Field& field : t->fields()) meet(field.key), meet(field.value);
    }
}

void Value::dissolve() const {
    std::set<const Table*> tables;
    reach(tables);
    std::vector<std::shared_ptr<Table>> all;
    // Holds all tables first, since emptying one may drop the last other reference to the next.
    // They must belong to a shared_ptr already.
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
    const std::string& t = a.text();
    if (t.size() != text.size()) return false;
    // A key that is no text reads as empty too, so its kind decides.
    if (t.empty()) return a.isText();
    // Names of one length differ at their end, mostly.
    return t.back() == text.back() && std::memcmp(t.data(), text.data(), t.size()) == 0;
}

size_t hashOf(std::string_view text) {
    return std::hash<std::string_view>()(text);
}
size_t hashOf(const Value& key) {
    if (key.isText()) return hashOf(std::string_view(key.text()));
    if (key.isTable()) return std::hash<const void*>()(key.table());
    // Phones' library hands out a number's own bits, and the lowest of whole numbers are all zero.
    const uint64_t mixed = std::hash<double>()(key.number(key.truth() ? 1.5 : 0.5)) * 0x9E3779B97F4A7C15u;
    return static_cast<size_t>(mixed >> 32);
}
} // namespace

// Tables in tables are freed in calls within calls. Behind some levels they wait until the outermost is done,
// since a chain of them may be longer than the stack is deep.
Table::~Table() {
    TableWatch::tell(&TableWatch::onEnd, *this);
    constexpr int deepest = 200;
    thread_local int depth = 0;
    thread_local std::vector<std::shared_ptr<Table>>* waiting = nullptr;
    // A second reference in waiting keeps the children alive through clear() below: in a chain,
    // the table that sees a depth of 200 ends without a call into the next.
    if (depth >= deepest) {
        const auto keep = [](const Value& value) {
            if (value.isTable()) waiting->push_back(value.shared());
        };
        for (const Value& entry : list_) keep(entry);
        for (const Value::Field& field : fields_) keep(field.key), keep(field.value);
    }
    std::vector<std::shared_ptr<Table>> own;
    const bool outermost = depth++ == 0;
    if (outermost) waiting = &own;
    clear();
    // Each pass frees one table at the end of its block, with depth still above 0, so that tables
    // met on the way add to own instead of starting a loop themselves. It is taken out first
    // because own may grow meanwhile.
    while (outermost && !own.empty()) {
        const std::shared_ptr<Table> next = std::move(own.back());
        own.pop_back();
    }
    --depth;
}

template <class Key> size_t Table::find(const Key& key) const {
    if (fields_.size() <= smallTable) {
        const auto found = std::find_if(fields_.begin(), fields_.end(),
                                        [&](const Value::Field& field) { return isKey(field.key, key); });
        return found == fields_.end() ? none : static_cast<size_t>(found - fields_.begin());
    }
    if (index_.empty()) {
        // 25 fields get 128 cells, the first power of 2 from 64 up that is at least four times
        // their number.
        size_t size = 64;
        while (size < fields_.size() * 4) size *= 2;
        index_.resize(size);
        for (size_t i = 0; i < fields_.size(); ++i) index(i);
    }
    const size_t mask = index_.size() - 1;
    // A cell of 0 ends the search, and there is one: enter() keeps at least half of the cells
    // free.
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
    if (key.isText()) return get(std::string_view(key.text()));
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

void Table::set(Value key, Value value) {
    assert(!key.isNothing());
    TableWatch::tell(&TableWatch::onWrite, *this);
    const size_t at = place(key);
    if (at < list_.size()) {
        if (value.isNothing())
            cutList(at);
        else
            list_[at] = std::move(value);
        return;
    }
    // The key just behind the list appends, so 1, 2, 3 set in this order all land in list_.
    if (at == list_.size() && !value.isNothing()) return add(std::move(value));
    const size_t i = key.isText() ? find(std::string_view(key.text())) : find(key);
    if (replace(i, value)) return;
    Value::Field& made = append();
    made.key = std::move(key);
    made.value = std::move(value);
    // Only now, as this hashes the key of the last field.
    enter();
}

// Short texts are what a message is made of, and each move copies one: they are made where they stay.
void Table::put(std::string_view key, Value&& value) {
    TableWatch::tell(&TableWatch::onWrite, *this);
    if (replace(find(key), value)) return;
    Value::Field& made = append();
    made.key.data_.emplace<std::string>(key);
    made.value = std::move(value);
    enter();
}

void Table::add(Value value) {
    if (value.isNothing()) return;
    TableWatch::tell(&TableWatch::onWrite, *this);
    if (list_.capacity() == 0) list_.reserve(4);
    list_.push_back(std::move(value));
    if (!fields_.empty()) growList();
}

// Whether that was all there is to do: the key is there, or there is nothing to put.
bool Table::replace(size_t at, Value& value) {
    // The value is moved from only where this returns true; after false the caller still puts it
    // into a new field.
    if (at == none) return value.isNothing();
    if (value.isNothing())
        erase(at);
    else
        fields_[at].value = std::move(value);
    return true;
}

Value::Field& Table::append() {
    if (fields_.capacity() == 0) fields_.reserve(8);
    return fields_.emplace_back();
}

void Table::enter() {
    // An index that would be more than half full is dropped, and the next find() builds a larger
    // one: 128 cells serve up to 64 fields.
    if (fields_.size() * 2 > index_.size())
        index_.clear();
    else
        index(fields_.size() - 1);
}

// A gap ends the list: what stood behind it becomes plain entries.
void Table::cutList(size_t length) {
    index_.clear();
    // Of a, b, c, d with the second taken out, a stays in the list while c and d move to fields_
    // under their old keys 3 and 4. The entry at length itself isn't kept.
    for (size_t i = length + 1; i < list_.size(); ++i) fields_.push_back({i + 1, std::move(list_[i])});
    list_.resize(length);
}

// The new last place may have closed a gap before entries that then belong to the list.
void Table::growList() {
    const size_t length = list_.size();
    // With a in the list and c at the key 3, adding b makes the list two long, so 3 is found and
    // moved in, and the search for 4 ends the loop. The fields stay in place meanwhile, which
    // keeps index_ usable.
    for (size_t i; (i = find(Value(list_.size() + 1))) != none;) list_.push_back(std::move(fields_[i].value));
    if (list_.size() == length) return;
    index_.clear();
    // No field's key lay within the old list, so the keys within the new one are just those moved
    // over.
    std::erase_if(fields_, [&](const Value::Field& field) { return place(field.key) < list_.size(); });
}

void Table::clear() {
    TableWatch::tell(&TableWatch::onWrite, *this);
    // Moved out first: the entries may hold the last reference to this table.
    auto list = std::exchange(list_, {});
    // Both are freed on return, by when this table is empty and its index gone.
    auto fields = std::exchange(fields_, {});
    index_.clear();
}
