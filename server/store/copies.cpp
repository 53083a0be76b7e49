#include "server/store/copies.h"

#include <chrono>
#include <filesystem>

namespace {

namespace fs = std::filesystem;

constexpr double soon = 10, hour = 3600; // seconds
constexpr auto day = std::chrono::hours(24);
constexpr int kept = 5;
constexpr int pagesAtOnce = 500;     // of 4 kB
constexpr uint64_t spare = 32 << 20; // bytes that stay free for those who play

std::string nameOf(const std::string& file, int number) {
    return file + ".backup" + (number > 1 ? "." + std::to_string(number) : "");
}

// Whether the newest moves on, or is replaced: however often the server starts, the others are days old. A clock that was
// put back makes them no younger.
bool movesOn(const std::string& file) {
    std::error_code none;
    const auto newest = fs::last_write_time(nameOf(file, 1), none);
    if (none) return false;
    const auto next = fs::last_write_time(nameOf(file, 2), none);
    return none || newest - next >= day || newest < next;
}

} // namespace

std::string Copies::newest(const std::string& file) {
    std::error_code none;
    for (int number = 1; number <= kept; ++number)
        if (fs::exists(nameOf(file, number), none)) return nameOf(file, number);
    return "";
}

Copies::Copies(std::string file, bool threads)
    : file_(std::move(file)), half_(file_ + ".backup.new"), threads_(threads) {
    std::error_code none;
    fs::remove(half_, none); // of a server that was killed meanwhile
}

std::string Copies::step(Database& db, double now) {
    if (check_.valid()) {
        if (threads_ && check_.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return "";
        return finish(check_.get());
    }
    if (!copy_) {
        if (next_ == 0) next_ = now + soon;
        if (now < next_) return "";
        // A new house has its first copy soon after its first player.
        const bool isEmpty = !db.run("SELECT 1 FROM rows WHERE record > 0 LIMIT 1").step();
        next_ = now + (isEmpty ? soon : hour);
        return isEmpty ? "" : begin(db);
    }
    const Database::Copy::State state = copy_->step(pagesAtOnce);
    if (state == Database::Copy::running) return "";
    copy_ = nullptr;
    if (state == Database::Copy::broken) return finish("it can't be written, or the players can't be read");
    check_ = std::async(threads_ ? std::launch::async : std::launch::deferred, &Database::check, half_);
    return "";
}

// The copy leaves as much room as it takes: players go on meanwhile.
std::string Copies::begin(Database& db) {
    std::error_code none;
    const auto size = fs::file_size(file_, none);
    const fs::space_info disk = fs::space(fs::path(file_).parent_path(), none);
    if (!none && disk.available < 2 * size + spare)
        return "it needs " + std::to_string((2 * size + spare) >> 20) + " MB of free room";
    copy_ = std::make_unique<Database::Copy>(db, half_);
    return "";
}

// Whatever is half done goes at once: on a full disk it would leave no room for the players.
std::string Copies::finish(const std::string& fault) {
    std::error_code error;
    if (fault.empty()) {
        if (movesOn(file_))
            for (int number = kept; number > 1; --number)
                fs::rename(nameOf(file_, number - 1), nameOf(file_, number), error); // there may be fewer
        error.clear();
        fs::rename(half_, nameOf(file_, 1), error);
        if (!error) return "";
    }
    std::error_code none;
    fs::remove(half_, none);
    return fault.empty() ? error.message() : fault;
}
