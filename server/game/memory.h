// What a player has asked lately, so that what comes twice is done once.
#pragma once

#include "engine/core/value.h"

#include <deque>
#include <memory>

class Connection;

// A client that loses its connection asks again for what was not answered: the same requests, in their order,
// right after it has resumed, with new numbers. Those that had arrived before are answered from here.
class Memory {
  public:
    struct Entry {
        Value request;
        int seqid = 0;                        // its number on the connection it came by last
        std::weak_ptr<Connection> connection; // which that was
        Value reply;                          // nothing while it is being worked on
        double at = 0;                        // app time of its coming, then of its answer
    };

    // The player is back on a new connection.
    void resumed();
    // Any message has come, also one that isn't remembered.
    void heard();
    // The entry of a request that has come before; none when it is new.
    std::shared_ptr<Entry> find(const Value& request, int seqid,
                                const std::shared_ptr<Connection>& connection);
    std::shared_ptr<Entry> add(const Value& request, int seqid,
                               const std::shared_ptr<Connection>& connection);

  private:
    std::deque<std::shared_ptr<Entry>> entries_; // of this connection
    std::deque<std::shared_ptr<Entry>>
        before_;        // of earlier ones, as far as they may still be asked for again
    double until_ = -1; // app time up to which they may; 0: counted from the next message on
};
