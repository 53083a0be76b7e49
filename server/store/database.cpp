#include "server/store/database.h"

#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <sqlite3.h>
#include <sys/stat.h>
#include <unistd.h>

namespace {

// Files that it makes beside have the same rights.
int openOwn(const std::string& path, sqlite3** db) {
    constexpr int how = SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_NOMUTEX;
    if (path.empty()) return sqlite3_open_v2(":memory:", db, how, nullptr);
    const mode_t before = umask(077);
    const int result = sqlite3_open_v2(path.c_str(), db, how, nullptr);
    umask(before);
    std::error_code ignored;
    std::filesystem::permissions(path, std::filesystem::perms(0600), ignored);
    return result;
}

// A database that is in use says in its header that it has a journal of its own; a copy says that it has none. SQLite
// itself would play whatever journal lies there.
void asideOldJournal(const std::string& path) {
    constexpr int versionAt = 18, hasNone = 1;
    std::ifstream file(path, std::ios::binary);
    file.seekg(versionAt);
    const int version = file.get();
    std::error_code none;
    if (file && version == hasNone) std::filesystem::rename(path + "-wal", path + "-wal.old", none);
}

} // namespace

Database::Database(const std::string& path) {
    asideOldJournal(path);
    if (openOwn(path, &db_) != SQLITE_OK) {
        failed();
        return;
    }
    sqlite3_extended_result_codes(db_, 1);
    sqlite3_commit_hook(
        db_, [](void*) { return hasRoom && !hasRoom() ? 1 : 0; }, nullptr);
    // Exclusive from the first reading on, so that a second server finds the file locked. What is committed is
    // on the disk, whatever happens to the machine.
    for (const char* setting :
         {"PRAGMA locking_mode=EXCLUSIVE", "PRAGMA journal_mode=WAL", "PRAGMA synchronous=FULL",
          "PRAGMA journal_size_limit=16000000", "BEGIN EXCLUSIVE", "COMMIT"})
        if (!exec(setting).empty()) return;
}

Database::~Database() {
    for (const auto& [sql, statement] : statements_) sqlite3_finalize(statement);
    sqlite3_close(db_);
}

void Database::failed() {
    if (db_ && (sqlite3_errcode(db_) & 0xff) == SQLITE_BUSY) {
        isTaken_ = true;
        return fail("the file is locked: another server has it open");
    }
    fail(db_ ? sqlite3_errmsg(db_) : "no memory");
}

Database::Run Database::run(const char* sql) {
    sqlite3_stmt*& statement = statements_[sql];
    if (!statement &&
        sqlite3_prepare_v3(db_, sql, -1, SQLITE_PREPARE_PERSISTENT, &statement, nullptr) != SQLITE_OK)
        failed();
    return {*this, statement};
}

std::string Database::exec(const char* sql) {
    if (sqlite3_exec(db_, sql, nullptr, nullptr, nullptr) == SQLITE_OK) return "";
    failed();
    return sqlite3_errmsg(db_);
}

Database::Run::~Run() {
    if (!statement_) return;
    sqlite3_reset(statement_);
    sqlite3_clear_bindings(statement_);
}

Database::Run& Database::Run::put(int64_t number) {
    sqlite3_bind_int64(statement_, ++values_, number);
    return *this;
}

Database::Run& Database::Run::put(std::string_view bytes) {
    // A missing pointer would stand for NULL.
    sqlite3_bind_blob64(statement_, ++values_, bytes.data() ? bytes.data() : "", bytes.size(), SQLITE_STATIC);
    return *this;
}

bool Database::Run::step() {
    if (!statement_) return false;
    const int result = sqlite3_step(statement_);
    if (result != SQLITE_ROW && result != SQLITE_DONE) db_.failed();
    return result == SQLITE_ROW;
}

int64_t Database::Run::number(int column) const {
    return sqlite3_column_int64(statement_, column);
}

std::string_view Database::Run::bytes(int column) const {
    const void* bytes = sqlite3_column_blob(statement_, column);
    return {static_cast<const char*>(bytes), static_cast<size_t>(sqlite3_column_bytes(statement_, column))};
}

// The disk has it after `check`.
Database::Copy::Copy(Database& of, const std::string& path) {
    if (openOwn(path, &to_) != SQLITE_OK) return;
    sqlite3_exec(to_, "PRAGMA synchronous=OFF", nullptr, nullptr, nullptr);
    work_ = sqlite3_backup_init(to_, "main", of.db_, "main");
}

Database::Copy::~Copy() {
    sqlite3_backup_finish(work_);
    sqlite3_close(to_);
}

// While a change is being written there is nothing to copy: the next step will.
Database::Copy::State Database::Copy::step(int pages) {
    const int result = work_ ? sqlite3_backup_step(work_, pages) : SQLITE_ERROR;
    if (result == SQLITE_DONE) return seal() ? whole : broken;
    return result == SQLITE_OK || result == SQLITE_BUSY || result == SQLITE_LOCKED ? running : broken;
}

// Makes it a file that has no journal.
bool Database::Copy::seal() {
    return sqlite3_backup_finish(std::exchange(work_, nullptr)) == SQLITE_OK &&
           sqlite3_exec(to_, "PRAGMA journal_mode=DELETE", nullptr, nullptr, nullptr) == SQLITE_OK;
}

std::string Database::check(const std::string& path) {
    std::string verdict;
    sqlite3* db = nullptr;
    const auto note = [](void* to, int, char** columns, char**) {
        *static_cast<std::string*>(to) = columns[0] ? columns[0] : "";
        return 0;
    };
    if (sqlite3_open_v2(path.c_str(), &db, SQLITE_OPEN_READONLY | SQLITE_OPEN_NOMUTEX, nullptr) !=
            SQLITE_OK ||
        sqlite3_exec(db, "PRAGMA integrity_check(1)", note, &verdict, nullptr) != SQLITE_OK)
        verdict = db ? sqlite3_errmsg(db) : "no memory";
    sqlite3_close(db);
    if (verdict != "ok") return verdict;
    const int file = open(path.c_str(), O_RDONLY);
    const bool isKept = file >= 0 && fsync(file) == 0;
    if (file >= 0) close(file);
    return isKept ? "" : "the disk doesn't take it";
}
