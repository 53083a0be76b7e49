/*
 * A player database is filled, copied step by step and then lost, restarted or damaged, and the
 * tests count how many players each copy still holds. House ties a database, its records and its
 * copies together: settle() writes players and pass() moves the clock on so that copies get made.
 * Copies lie beside the database as .backup, .backup.2 and so on, with .backup.new for one that is
 * in the making. Leaving a House's scope closes its database, which is how a server's stop is
 * played.
 */
#include "server/store/copies.h"
#include "server/store/records.h"
#include "tests/support/folder.h"

#include <csignal>
#include <doctest/doctest.h>
#include <fstream>
#include <sys/resource.h>

namespace {

namespace fs = std::filesystem;

// A server's store, on a clock of its own.
struct House {
    explicit House(const std::string& path) : file(path), db(path), records(db) {}

    // Players get the ids from id to id + count - 1. Names of over 900 bytes make 300 players take
    // more than 270,000 bytes, which the tests of a full disk and of damage rely on.
    void settle(int64_t id, int count = 300) {
        for (int64_t last = id + count; id < last; ++id)
            records.add(
                id, Value::of({{"info", Value::of({{"name", std::string(900, 'a') + std::to_string(id)}})}}));
        // Whoever calls write() opens and commits the transaction around it.
        db.exec("BEGIN");
        records.write();
        REQUIRE(db.exec("COMMIT") == "");
    }
    // What was said of copies meanwhile.
    std::string pass(int seconds) {
        // Each step is one second later than the last, and what the steps report is joined, so an
        // empty text means that none complained.
        std::string said;
        for (; seconds > 0; --seconds) said += copies.step(db, ++now);
        return said;
    }

    // The order of these members counts: the records need the open database, and they are
    // destroyed before it.
    const std::string file;
    Database db;
    Records records;
    Copies copies{file, false};
    double now = 100;
};

size_t playersIn(const std::string& file) {
    Database db(file);
    Records records(db);
    size_t count = 0;
    records.each("info",
                 [&](int64_t, const std::string&, const Value& fields) { count += fields["name"].isText(); });
    // Without this, a file that can't be read to its end would merely look like one with fewer
    // players.
    CHECK(db.error() == "");
    return count;
}

// Moves the file's time back, so that a test needn't wait for days to go by.
void grow(const std::string& copy, std::chrono::hours age) {
    fs::last_write_time(copy, fs::last_write_time(copy) - age);
}

} // namespace

TEST_CASE(
    "a copy in the place of a lost database has all of its players, though the old journal lies there") {
    const TestFolder folder;
    const std::string file = folder.path + "/players.db", killed = folder.path + "/killed.db";
    {
        House house(file);
        CHECK(house.pass(60) == "");
        CHECK(Copies::newest(file) == ""); // of nobody
        house.settle(1);
        CHECK(house.pass(60) == "");
        // These players and the new name come after the copy, so they may be found in the journal
        // but not in the copy.
        house.settle(301);
        house.records.load(7)["info"].set("name", "other");
        house.settle(601, 100);
        // The journal is taken while the database is open, since closing it can fold the journal
        // in and remove it.
        fs::copy(file + "-wal", killed + "-wal"); // as a kill leaves it
    }
    REQUIRE(Copies::newest(file) == file + ".backup");
    fs::copy(file + ".backup", killed);
    // It would be more than 300 if the old journal had been applied to the copy. It is put aside
    // under another name instead.
    CHECK(playersIn(killed) == 300);
    CHECK(fs::exists(killed + "-wal.old"));
    // From now on its journal is its own: what a kill leaves there counts.
    const std::string again = folder.path + "/again.db";
    House house(killed);
    house.settle(1000, 5);
    fs::copy(killed, again), fs::copy(killed + "-wal", again + "-wal");
    CHECK(playersIn(again) == 305);
}

TEST_CASE("copies of other days stay, however often the server starts") {
    const TestFolder folder;
    const std::string file = folder.path + "/players.db";
    House(file).settle(1, 1);
    for (int day = 0; day < 7; ++day) {
        for (int start = 0; start < 3; ++start) {
            House house(file);
            // Each start adds one player with an id of its own: the last start of the last day
            // adds 2 + 18 + 2 = 22.
            house.settle(2 + day * 3 + start, 1);
            CHECK(house.pass(30) == "");
        }
        // On the first days there are fewer than five copies to make older.
        for (const char* copy : {"", ".2", ".3", ".4", ".5"})
            if (fs::exists(file + ".backup" + copy)) grow(file + ".backup" + copy, std::chrono::hours(24));
    }
    // The newest copy has everyone, 1 + 7 * 3 = 22. The second has the 20 of the last day's first
    // start, and the fifth the 11 of the first start three days earlier.
    CHECK(playersIn(file + ".backup") == 22);
    CHECK(playersIn(file + ".backup.2") == 20);
    CHECK(playersIn(file + ".backup.5") == 11);
    CHECK_FALSE(fs::exists(file + ".backup.6"));
}

TEST_CASE("a copy that isn't whole replaces none, and leaves its room to the players") {
    const TestFolder folder;
    const std::string file = folder.path + "/players.db";
    {
        House house(file);
        house.settle(1);
        CHECK(house.pass(30) == "");
    }
    SUBCASE("the disk is full") {
        House house(file);
        // A write beyond the limit raises this signal, which would end the process. Ignored, it
        // lets the write fail with an error.
        const auto old = signal(SIGXFSZ, SIG_IGN);
        rlimit limit{};
        getrlimit(RLIMIT_FSIZE, &limit);
        // 100,000 bytes are too few for a copy. Only the soft limit is lowered, so it can be
        // raised again below.
        const rlimit little{100000, limit.rlim_max};
        setrlimit(RLIMIT_FSIZE, &little);
        CHECK(house.pass(30) != "");
        setrlimit(RLIMIT_FSIZE, &limit);
        signal(SIGXFSZ, old);
    }
    SUBCASE("the database is damaged") {
        // Opened for reading and writing, the file keeps its length. Byte 163,848 lies well inside
        // it, and the stream is closed at the end of the statement, before the database is opened.
        std::fstream(file, std::ios::in | std::ios::out | std::ios::binary).seekp(40 * 4096 + 8)
            << std::string(2000, 'x');
        House house(file);
        CHECK(house.pass(30) != "");
    }
    CHECK_FALSE(fs::exists(file + ".backup.new"));
    CHECK(playersIn(file + ".backup") == 300);
}
