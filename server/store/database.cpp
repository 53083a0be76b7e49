#include "server/store/database.h"

#include <sqlite3.h>

Database::Database(const std::string& path) {
    constexpr int how = SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_NOMUTEX;
    if (sqlite3_open_v2(path.empty() ? ":memory:" : path.c_str(), &db_, how, nullptr) != SQLITE_OK) {
        failed();
        return;
    }
    sqlite3_extended_result_codes(db_, 1);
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
    if (db_ && (sqlite3_errcode(db_) & 0xff) == SQLITE_BUSY)
        return fail("the file is locked: another server has it open");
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
