// Loads ahead what a module will show: pictures, sounds, layouts and short animations.
#pragma once

#include "engine/core/removable.h"

#include <functional>
#include <string>
#include <vector>

class Preload : public Removable {
  public:
    // From now on what that module needs is held, and what only the one before needed is let go.
    explicit Preload(const std::string& moduleKey);

    // How many there are to load; 0 when all is there already.
    int total() const { return total_; }

    // Spread over frames. `progress` is told how many are done after each one, `done` when all are there.
    void start(std::function<void(int count)> progress, std::function<void()> done);

  private:
    void loaded();
    void end();

    int total_, count_ = 0, branches_ = 2;
    std::vector<std::function<void()>> steps_; // layouts and sheets that are read, one a frame
    size_t next_ = 0;
    std::function<void(int)> progress_;
    std::function<void()> done_;
    Handle frames_;
};
