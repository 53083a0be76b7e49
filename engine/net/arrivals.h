// Who of many has written: the system is asked once a frame for all of them, not by each for itself.
#pragma once

#include "engine/core/handle.h"

#include <cstddef>

// For a listener's connections, which hang on the frames as it does.
class Arrivals {
  public:
    Arrivals();
    ~Arrivals();
    Arrivals(const Arrivals&) = delete;
    Arrivals& operator=(const Arrivals&) = delete;

    // From now on each frame sets `news` when there is something to read, or the end. False where the system has
    // no such question: each must be asked by itself then.
    bool watch(int socket, bool& news);
    void forget(int socket);

  private:
    void follow();

    const int queue_; // of the system; none below 0
    size_t watched_ = 0;
    Handle frames_;
};
