// What a player has asked, so that what is asked again is done once.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>

class Connection;

// A client numbers its requests, and after a lost connection it asks again, by the same numbers, for all that was not
// answered. It says how far it has all answers, so that no more than a few are remembered.
class RequestMemory {
  public:
    struct Entry {
        std::string uid;
        int64_t number = 0;                     // the client's; 0 when it won't ask again
        int64_t confirmed = 0;                  // of the numbers up to this one the client has the answers
        int seqid = 0;                          // on the connection
        std::shared_ptr<Connection> connection; // by which it came last; none once it is answered
        bool enters = false;                    // a login
        bool isLate = false;                    // it is answered through GameServer::later
        std::string reply;                      // as text; empty while it is being worked on
    };

    std::shared_ptr<Entry> find(int64_t number) const;
    void add(const std::shared_ptr<Entry>& entry);
    // Lets go of the oldest answers when there are too many.
    void answered(Entry& entry, std::string reply);
    // It was not done after all: asked again, it will be.
    void forget(int64_t number);
    // The client has begun anew, and counts from 1 again: nobody waits for what was asked before.
    void clear();
    size_t size() const { return entries_.size(); }
    const std::map<int64_t, std::shared_ptr<Entry>>& entries() const { return entries_; }

  private:
    std::map<int64_t, std::shared_ptr<Entry>> entries_;
    size_t bytes_ = 0; // of all replies
};
