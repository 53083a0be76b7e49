/*
 * One record is changed at random over and over, written, and read back through a second Records
 * that shares only the database with the first. Both must agree after every write, whatever
 * mixture of sets, additions, removals and shared tables came before. somewhere() picks the table
 * to change and change() picks what is done to it. Now and then the record is forgotten and
 * loaded, so that later changes start from tables that were read.
 */
#include "engine/core/random.h"
#include "server/store/database.h"
#include "server/store/records.h"

#include <doctest/doctest.h>

namespace {

// Any table within the value, or the value itself.
Value somewhere(Random& random, const Value& value) {
    // For anything but a table this is a new one that belongs to no record, so callers can use the
    // result without a check.
    Value at = value.isTable() ? value : Value::of();
    // Two times out of three it goes one level deeper, as long as there is a table to go into.
    while (random.whole(0, 2) != 0) {
        std::vector<Value> inner;
        for (const Value& one : at.table()->list())
            if (one.isTable()) inner.push_back(one);
        for (const Value::Field& one : at.table()->fields())
            if (one.value.isTable()) inner.push_back(one.value);
        if (inner.empty()) break;
        at = inner[static_cast<size_t>(random.whole(0, static_cast<int64_t>(inner.size()) - 1))];
    }
    return at;
}

// What features do to a record, and what they had better not.
void change(Random& random, const Value& record) {
    const char* parts[] = {"info", "cues", "props"};
    const char* name = parts[random.whole(0, 2)];
    // Puts back a part that an earlier change took away.
    if (!record[name].isTable()) record.set(name, Value::of());
    // Both are the record's own tables, not copies, so what is set in them changes the record.
    const Value part = record[name], at = somewhere(random, part);
    const std::string key = "k" + std::to_string(random.whole(0, 5));
    const Value thing = Value::of({{"id", random.whole(0, 99)}, {"inner", Value::list({Value::of(), 3})}});
    switch (random.whole(0, 9)) {
    case 0:
        return at.set(key, random.whole(0, 1000));
    case 1:
        return at.set(key, thing);
    case 2:
        return at.add(thing);
    case 3:
        return at.add("text");
    case 4:
        return at.set(key, nullptr);
    case 5:
        // By index, so that entries inside a list disappear too.
        return at.set(random.whole(1, 6), nullptr);
    case 6:
        // Without the clone, a table could end up inside itself, as the one picked may contain the
        // place it is put.
        return at.set(key, somewhere(random, record[parts[random.whole(0, 2)]]).clone());
    case 7:
        return record.set(name, nullptr);
    case 8: { // a list without one of its entries, which begin at any place
        // Entries move up but stay the same tables: without the second of three, the third becomes
        // the second. Named fields of the part are dropped.
        const Value rest = Value::of();
        const int64_t without = random.whole(1, 4);
        for (int i = 1; i <= part.size(); ++i)
            if (i != without) rest.add(part[i]);
        return record.set(name, rest);
    }
    default: { // one table in two places
        const Value shared = part[1], info = record["info"];
        // If info is that very table already, setting it would put it inside itself.
        if (!shared.isTable() || info == shared) return;
        info.isTable() ? info.set(key, shared) : record.set("info", shared);
    }
    }
}

} // namespace

TEST_CASE("whatever was done to a record is there when it is loaded again") {
    for (int round = 0; round < 100; ++round) {
        // The round is the seed, so a round that fails can be repeated alone.
        Random random(static_cast<uint64_t>(round));
        Database db("");
        Records records(db);
        Value record = Value::of({{"info", Value::of()}});
        records.add(1, record);
        for (int i = 0; i < 60; ++i) {
            // One to four changes go into a single write, so later ones may undo or overlap
            // earlier ones.
            for (int n = random.whole(0, 3); n >= 0; --n) change(random, record);
            records.write();
            REQUIRE(db.error() == "");
            CHECK_FALSE(records.changed());
            Records fresh(db);
            const Value again = fresh.load(1);
            // A record that has lost all its parts leaves nothing to load, which is right only if
            // the one in memory is empty as well.
            if (!again.isTable()) {
                REQUIRE(record.table()->empty());
                continue;
            }

            REQUIRE(again.same(record));
            // Reading alone must not count as a change, or it would cause a write.
            CHECK_FALSE(fresh.changed());
            if (random.whole(0, 9) == 0) { // goes on with what was read
                // Forgotten first, so that load() goes to the database. The variable must follow,
                // as the next changes have to reach the tables that came from there.
                records.forget(1);
                record = records.load(1);
            }
        }
    }
}
