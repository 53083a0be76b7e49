// An SQLite database: one file, one owner, and prepared statements only.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <utility>

struct sqlite3;
struct sqlite3_backup;
struct sqlite3_stmt;

class Database {
  public:
    // One run of a statement: put the values in order, then step through the rows.
    //
    //     auto names = db.run("SELECT name FROM names WHERE uid = ?");
    //     for (names.put(uid); names.step();) use(names.bytes(0));
    //
    // What fails is kept as the database's error. One text has one run at a time.
    class Run {
      public:
        Run(Database& db, sqlite3_stmt* statement) : db_(db), statement_(statement) {}
        Run(const Run&) = delete;
        Run& operator=(const Run&) = delete;
        ~Run();

        Run& put(int64_t number);
        Run& put(std::string_view bytes); // must live until the last step
        // False behind the last row, or when it has failed.
        bool step();
        int64_t number(int column) const;
        std::string_view bytes(int column) const; // until the next step

      private:
        Database& db_;
        sqlite3_stmt* statement_;
        int values_ = 0;
    };

    // In memory when there is no path. Whoever has it open keeps all others out, and only the file's owner may read
    // it. When the file is a copy that was put in its place, the journal of the one before stays beside it, as
    // "-wal.old": played into another file it would destroy it.
    explicit Database(const std::string& path);
    ~Database();

    Run run(const char* sql);
    // For a statement without values or rows. Empty, or what went wrong.
    std::string exec(const char* sql);

    // Whether somebody else has the file open.
    bool isTaken() const { return isTaken_; }
    // Empty, or the first thing that has gone wrong since it was last taken.
    const std::string& error() const { return error_; }
    void fail(const std::string& why) {
        if (error_.empty()) error_ = why;
    }
    std::string takeError() { return std::exchange(error_, ""); }

    // A copy in another file, made in steps while the database is in use. What changes meanwhile is in it.
    class Copy {
      public:
        Copy(Database& of, const std::string& path);
        Copy(const Copy&) = delete;
        Copy& operator=(const Copy&) = delete;
        ~Copy();
        enum State { running, whole, broken };
        State step(int pages);

      private:
        bool seal();

        sqlite3* to_ = nullptr;
        sqlite3_backup* work_ = nullptr;
    };

    // Reads a whole copy, which nobody has open, and sees to it that the disk has it. Empty, or what is wrong with it.
    static std::string check(const std::string& path);

    // For tests: asked before a transaction that has written something is kept. False refuses it, as a full disk does.
    static inline std::function<bool()> hasRoom;

  private:
    void failed();

    sqlite3* db_ = nullptr;
    std::map<std::string, sqlite3_stmt*, std::less<>> statements_;
    std::string error_;
    bool isTaken_ = false;
};
