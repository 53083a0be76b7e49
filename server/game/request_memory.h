// What a player has asked that the client may ask again, so that it is done once.
#pragma once

#include "engine/core/value.h"

#include <deque>
#include <memory>

class Connection;

// A client that loses its connection asks again for all that was not answered: the same requests, in their
// order, with new numbers. Those that had arrived all the same are answered from here.
class RequestMemory {
  public:
    struct Entry {
        Value request;
        int seqid = 0;                          // its number on the connection
        std::shared_ptr<Connection> connection; // by which it came last
        Value reply;                            // nothing while it is being worked on
        size_t end = 0;                         // where the reply ends in all that the connection has sent
    };

    // The player is back on a new connection.
    void resumed();
    // The entry of a request that has come before; none when it is new.
    std::shared_ptr<Entry> find(const Value& request, int seqid,
                                const std::shared_ptr<Connection>& connection);
    std::shared_ptr<Entry> add(const Value& request, int seqid,
                               const std::shared_ptr<Connection>& connection);

  private:
    std::deque<std::shared_ptr<Entry>> entries_; // of this connection
    std::deque<std::shared_ptr<Entry>> open_;    // of earlier ones, expected again
};
