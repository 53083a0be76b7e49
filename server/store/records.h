// Tables kept in a database in many small rows, so that saving costs what has changed and not what there is.
#pragma once

#include "engine/core/table_watch.h"
#include "engine/core/value.h"

#include <array>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <unordered_map>

class Database;

// Each record is a table of named parts, which are tables. A part's own row holds its plain fields; every table in
// it has a row of its own. Writing to any of them is noticed, whoever holds it, so nobody has to say what to save.
class Records : TableWatch {
  public:
    explicit Records(Database& db);
    ~Records();
    Records(const Records&) = delete;
    Records& operator=(const Records&) = delete;

    // The record as it is kept; nothing when there is none, or when it can't be read, which is an error of the
    // database. What is written to its tables is kept with the next `write`, until the record is forgotten.
    Value load(int64_t id);
    // This table becomes a new record.
    void add(int64_t id, const Value& data);
    void forget(int64_t id);

    bool changed() const;
    // Puts what has changed into the running transaction; the database knows whether that worked. A table that
    // stands in two rows has then become two.
    void write();
    // The ids of all that it has put there.
    const std::set<int64_t>& written() const { return written_; }
    // The plain fields of one part of every record that can be read, in no order: for lists over all of them.
    using Reader = std::function<void(int64_t id, const std::string& part, const Value& fields)>;
    void each(const std::string& part, const Reader& f);
    // Hears the same of every part that `write` puts into the transaction.
    Reader onPart;
    // The transaction has failed: forgets all records that have changed since the one before, and gives their ids.
    std::set<int64_t> revert();

  private:
    struct Mark;
    struct Record;
    struct Part;
    struct Item;

    void onWrite(const Table& table) override;
    void onEnd(const Table& table) override { marks_.erase(&table); }
    Mark* markOf(const Table& table) const;
    Table* claim(Table& father, const Value& key, const Mark* mark);
    void mark(Table& table, const std::shared_ptr<Mark>& mark);
    void change(Mark& mark);
    void drop(Part& part);
    void sync(Record& record);
    void sync(Part& part);
    void place(Part& part, const Value& key, bool listed, int64_t& last);
    void write(Item& item);
    void writeRow(const Part& part, int64_t place, const std::string& body);
    void eraseRow(const Part& part, int64_t place);

    Database& db_;
    std::map<int64_t, std::shared_ptr<Record>> records_;
    std::unordered_map<const Table*, std::shared_ptr<Mark>> marks_; // what each table is part of
    std::array<std::vector<std::shared_ptr<Mark>>, 3> changed_;     // records, parts, items
    std::set<int64_t> written_;                                     // ids, by the last `write`
    unsigned round_ = 0;
};
