/*
 * Keeps tables and their database rows in step by marks: through marks_, a table that belongs to a
 * record leads to the row it is saved in. A write to such a table reaches onWrite, which queues
 * the mark in changed_ by its level. write() saves the levels from 0 to 2, and the two sync
 * methods compare the tables with the rows known so far, drop what has left and queue what lies
 * deeper. Parts and items refer upwards by plain references, so their gone flag has to be set
 * before their owner ends.
 */
#include "server/store/records.h"

#include "engine/core/tabletext.h"
#include "server/store/database.h"

#include <algorithm>

// What is saved as one: a row, or what rows are made from.
struct Records::Mark : std::enable_shared_from_this<Mark> {
    explicit Mark(size_t depth) : level(depth) {}
    virtual ~Mark() = default;
    virtual int64_t id() const = 0; // of its record
    virtual void save(Records& records) = 0;

    const size_t level;
    bool changed = false;
    bool gone = false; // kept no longer, though its tables may live on
};

struct Records::Record final : Mark {
    Record(int64_t one, Value parted) : Mark(0), number(one), data(std::move(parted)) {}
    int64_t id() const override { return number; }
    void save(Records& records) override { records.sync(*this); }

    const int64_t number;
    const Value data;
    std::map<std::string, std::shared_ptr<Part>> parts;
};

struct Records::Part final : Mark {
    Part(Record& of, std::string called) : Mark(1), record(of), name(std::move(called)) {}
    int64_t id() const override { return record.number; }
    void save(Records& records) override { records.sync(*this); }

    Record& record;
    const std::string name;
    Table* table = nullptr;
    std::vector<std::shared_ptr<Item>> items;
    int64_t last = 0; // place that was given out; 0 is the part's own
};

struct Records::Item final : Mark {
    Item(Part& of, Value name, Table* what, int64_t where)
        : Mark(2), part(of), key(std::move(name)), table(what), place(where) {}
    int64_t id() const override { return part.record.number; }
    void save(Records& records) override { records.write(*this); }

    Part& part;
    Value key; // in the part; nothing in its list, where places rise
    Table* const table;
    int64_t place;
    unsigned round = 0; // of `sync` that has seen it last
};

Records::Records(Database& db) : db_(db) {
    db_.exec("CREATE TABLE IF NOT EXISTS rows(record INTEGER, part BLOB, place INTEGER, body BLOB, "
             "PRIMARY KEY(record, part, place)) WITHOUT ROWID");
}

// Ending tables still ask for their marks.
Records::~Records() {
    while (!records_.empty()) forget(records_.begin()->first);
    const auto marks = std::exchange(marks_, {});
}

Records::Mark* Records::markOf(const Table& table) const {
    const auto found = marks_.find(&table);
    return found == marks_.end() || found->second->gone ? nullptr : found->second.get();
}

void Records::onWrite(const Table& table) {
    if (Mark* one = markOf(table)) change(*one);
}

void Records::change(Mark& one) {
    // The flag stays up until write() has saved all levels. Until then the copies that claim()
    // puts into a table being saved don't queue the same row again.
    if (std::exchange(one.changed, true)) return;
    changed_[one.level].push_back(one.shared_from_this());
}

Value Records::load(int64_t id) {
    const Value data = Value::of();
    const auto record = std::make_shared<Record>(id, data);
    // The order matters twice: place 0 brings the part's table before the items that go into it,
    // and rising places give the list its order back. Places 1, 2 and 5 become list entries 1, 2
    // and 3.
    auto rows = db_.run("SELECT part, place, body FROM rows WHERE record = ? ORDER BY part, place");
    for (rows.put(id); rows.step();) {
        const std::string name(rows.bytes(0));
        const int64_t place = rows.number(1);
        std::string error;
        const std::vector<Value> body = eval(rows.bytes(2), error);
        std::shared_ptr<Part>& part = record->parts[name];
        // A part must be new exactly when the place is 0. A row at place 3 whose part has no row 0
        // is therefore refused, like a body that doesn't end in a table.
        if (body.empty() || !body.back().isTable() || !part != (place == 0)) {
            db_.fail("Record " + std::to_string(id) + " can't be read: " + name + " " + error);
            return {};
        }
        if (place == 0) {
            part = std::make_shared<Part>(*record, name);
            // Otherwise filling the table would queue the part, and the next write() would save
            // what was just read.
            part->changed = true; // until all of it is here
            part->table = body[0].table();
            mark(*part->table, part);
            data.set(name, body[0]);
            continue;
        }
        if (body.size() == 1)
            part->table->add(body[0]);
        else
            part->table->set(body[0], body[1]);
        part->items.push_back(std::make_shared<Item>(*part, body.size() == 1 ? Value() : body[0],
                                                     body.back().table(), part->last = place));
        mark(*body.back().table(), part->items.back());
    }
    if (record->parts.empty()) return {};
    for (const auto& [name, part] : record->parts) part->changed = false;
    marks_[data.table()] = record;
    records_[id] = record;
    return data;
}

// No part is known yet: the queued record makes the next write() go through its fields, which
// queues the parts, and those queue their items.
void Records::add(int64_t id, const Value& data) {
    const auto record = records_[id] = std::make_shared<Record>(id, data);
    marks_[data.table()] = record;
    change(*record);
}

void Records::forget(int64_t id) {
    const auto found = records_.find(id);
    if (found == records_.end()) return;
    // Marks of inner tables may stay in marks_ until those tables end, so the flags are what
    // switches them off.
    found->second->gone = true;
    for (const auto& [name, part] : found->second->parts) drop(*part);
    for (auto& marks : changed_) std::erase_if(marks, [](const auto& one) { return one->gone; });
    // records_ still owns the record here, so its table can't end in the middle of erasing from
    // the map that onEnd erases from.
    marks_.erase(found->second->data.table());
    records_.erase(found);
}

void Records::drop(Part& part) {
    part.gone = true;
    for (const auto& item : part.items) item->gone = true;
}

bool Records::changed() const {
    return std::any_of(changed_.begin(), changed_.end(), [](const auto& one) { return !one.empty(); });
}

// From the outside in: a changed record may have new parts, and a changed part new items.
void Records::write() {
    written_.clear();
    for (auto& marks : changed_)
        for (size_t i = 0; i < marks.size(); ++i) {
            const std::shared_ptr<Mark> one = marks[i];
            if (one->gone) continue;
            written_.insert(one->id());
            one->save(*this);
        }
    for (auto& marks : changed_) {
        for (const auto& one : marks) one->changed = false;
        marks.clear();
    }
}

void Records::each(const std::string& part, const Reader& f) {
    // f is called while this statement is running, so it mustn't call each() itself: one text has
    // one run at a time. Changes that aren't written yet aren't seen.
    auto rows = db_.run("SELECT record, body FROM rows WHERE part = ? AND place = 0");
    std::string error;
    for (rows.put(part); rows.step();)
        if (const Value fields = evalTable(rows.bytes(1), error); fields.isTable())
            f(rows.number(0), part, fields);
}

std::set<int64_t> Records::revert() {
    // After write() the flags are cleared and the queue is empty, so those ids are found in
    // written_; what changed later is in changed_. All ids are collected first, because forget()
    // takes marks out of changed_.
    std::set<int64_t> all = std::exchange(written_, {});
    for (const auto& marks : changed_)
        for (const auto& one : marks) all.insert(one->id());
    for (const int64_t id : all) forget(id);
    return all;
}

// The table at that key for the row of the mark: a copy when it belongs to another one.
Table* Records::claim(Table& father, const Value& key, const Mark* mark) {
    const Value value = father.get(key);
    if (!value.isTable()) return nullptr;
    const Mark* other = markOf(*value.table());
    if (other && other != mark) father.set(key, value.clone());
    return father.get(key).table();
}

void Records::mark(Table& table, const std::shared_ptr<Mark>& one) {
    marks_[&table] = one;
    // By index, with the size asked anew, because claim() may set a copy into the table being
    // walked. List keys start at 1.
    for (size_t i = 0; i < table.list().size(); ++i)
        if (Table* inner = claim(table, i + 1, one.get())) mark(*inner, one);
    for (size_t i = 0; i < table.fields().size(); ++i)
        if (Table* inner = claim(table, Value(table.fields()[i].key), one.get())) mark(*inner, one);
}

void Records::sync(Record& record) {
    Table& data = *record.data.table();
    for (size_t i = 0; i < data.fields().size(); ++i) {
        const Value key = data.fields()[i].key;
        std::shared_ptr<Part>& part = record.parts[key.text()];
        if (!part) part = std::make_shared<Part>(record, key.text());
        Table* table = claim(data, key, part.get());
        // The address alone isn't enough: a new table may lie where an ended one lay, but onEnd
        // has erased the mark of that one.
        if (part->table == table && markOf(*table) == part.get()) continue; // not another one in its place
        part->table = table;
        marks_[table] = part;
        change(*part);
    }
    std::erase_if(record.parts, [&](const auto& one) {
        if (record.data[one.first].isTable()) return false;
        drop(*one.second);
        db_.run("DELETE FROM rows WHERE record = ? AND part = ?").put(record.number).put(one.first).step();
        return true;
    });
}

// Finds out which tables in the part have come, gone or moved. A list that holds other things than tables stays in
// the part's own row.
void Records::sync(Part& part) {
    Table& table = *part.table;
    const Value own = Value::of();
    ++round_;
    // True for an empty list as well. For {5, {a = 1}} it is false, and both entries go into row
    // 0.
    const bool listed =
        std::all_of(table.list().begin(), table.list().end(), [](const Value& one) { return one.isTable(); });
    int64_t last = 0;
    for (size_t i = 0; i < table.list().size(); ++i) {
        if (listed) {
            place(part, i + 1, true, last);
            continue;
        }
        if (Table* inner = claim(table, i + 1, &part)) mark(*inner, part.shared_from_this());
        own.add(table.list()[i]);
    }
    for (size_t i = 0; i < table.fields().size(); ++i) {
        const Value::Field one = table.fields()[i];
        if (one.value.isTable())
            place(part, one.key, false, last);
        else
            own.set(one.key, one.value);
    }
    std::erase_if(part.items, [&](const auto& item) {
        if (item->round == round_) return false;
        item->gone = true;
        eraseRow(part, item->place);
        return true;
    });
    // Written even when there are no plain fields, since load() needs row 0 before the items.
    writeRow(part, 0, stringize(own));
    if (onPart) onPart(part.record.number, part.name, own);
}

void Records::place(Part& part, const Value& key, bool listed, int64_t& last) {
    const Table* found = part.table->get(key).table();
    auto* item = dynamic_cast<Item*>(markOf(*found));
    // A table met for the second time in this round, or one that was nested deeper in an item
    // until now, gets a copy and a row of its own below.
    if (item && &item->part == &part && item->round != round_ && item->table == found) {
        // A list item keeps its row as long as the places rise. With A at 1 and B at 2, a new
        // table in front gets 3, so A moves to 4 and B to 5. Taking A out instead erases its row
        // and leaves B at 2.
        const bool stays = listed ? item->key.isNothing() && item->place > last : item->key == key;
        if (!stays) {
            eraseRow(part, item->place);
            item->place = ++part.last;
            item->key = listed ? Value() : key;
            change(*item);
        }
    } else {
        Table* table = claim(*part.table, key, nullptr);
        part.items.push_back(std::make_shared<Item>(part, listed ? Value() : key, table, ++part.last));
        item = part.items.back().get();
        marks_[table] = part.items.back();
        change(*item);
    }
    item->round = round_;
    if (listed) last = item->place;
}

void Records::write(Item& item) {
    // Tables nested in the item may have come since the last time; once marked, later writes to
    // them save this row again.
    mark(*item.table, item.shared_from_this());
    const Value value = item.table->shared_from_this();
    writeRow(item.part, item.place,
             item.key.isNothing() ? stringize(value) : stringize(std::vector<Value>{item.key, value}));
}

void Records::writeRow(const Part& part, int64_t place, const std::string& body) {
    db_.run("INSERT OR REPLACE INTO rows VALUES(?, ?, ?, ?)")
        .put(part.record.number)
        .put(part.name)
        .put(place)
        .put(body)
        .step();
}

void Records::eraseRow(const Part& part, int64_t place) {
    db_.run("DELETE FROM rows WHERE record = ? AND part = ? AND place = ?")
        .put(part.record.number)
        .put(part.name)
        .put(place)
        .step();
}
