// Copies of a database beside it, for the day on which it is lost.
#pragma once

#include "server/store/database.h"

#include <future>
#include <memory>
#include <string>

// "players.db.backup" is the newest, an hour old at most; the others, "players.db.backup.2" and so on, are a day older
// each. A new one takes its place among them when it has been read to its end and found whole. Whoever has lost the
// database puts one of them in its place: see Database.
class Copies {
  public:
    // With `threads` a copy is checked beside the calling thread.
    Copies(std::string file, bool threads);

    // Goes on with the work: to be called each second, with a clock that only runs. Empty, or why there is no new copy.
    std::string step(Database& db, double now);

    // The newest one of that file; empty when there is none.
    static std::string newest(const std::string& file);

  private:
    std::string begin(Database& db);
    std::string finish(const std::string& fault);

    const std::string file_, half_;
    const bool threads_;
    std::unique_ptr<Database::Copy> copy_;
    std::future<std::string> check_;
    double next_ = 0;
};
