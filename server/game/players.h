// Accounts and players, and where they are kept.
#pragma once

#include "engine/core/event.h"
#include "engine/core/value.h"
#include "server/store/copies.h"
#include "server/store/database.h"
#include "server/store/records.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <tuple>
#include <vector>

// Not to be held beyond the request or timer that has asked for it, and neither are its tables.
struct Player {
    std::string uid;
    // All that is kept of the player, a table for each part. "info" is the record that the client reads at its start,
    // by the client's own names; "keys" says who may come in as this player.
    Value data;
    bool asked = true; // for, since the last tidying

    // The table under that name, made when there is none.
    Value part(const std::string& name) const;
    Value info() const { return part("info"); }
    // Puts another table in its place: a list without what has been used up.
    void setPart(const std::string& name, const Value& table) const { data.set(name, table); }
};

class Players {
  public:
    // The URI of their database; without one they live as long as the program does. Players of the text file that
    // came before the database, of the same name but for its ".txt", are taken over.
    explicit Players(const std::string& file);

    // Empty, or why they can't be read: then none can be found, and the server had better end.
    const std::string& error() const { return error_; }

    // `grown` starts with what others have after some months.
    Player& create(bool grown);
    // None when there is no such player, or when the record can't be read.
    Player* find(const std::string& uid);
    // Whether it was the latter, for whoever was looked for last: somebody else must not take the name.
    bool isUnreadable() const { return isUnreadable_; }
    // By a name of a kind: "account", "phone", "nickname" ... A name is one player's.
    Player* named(const std::string& kind, const std::string& name);
    void setName(const Player& player, const std::string& kind, const std::string& name);
    // The plain fields of that part of every player as they were saved last, in no order. Slow with many: for what a
    // feature then keeps.
    void each(const std::string& part,
              const std::function<void(const std::string& uid, const Value& fields)>& f);
    // The same of each part that has changed, once it is on the disk: what was read by `each` can be kept true.
    Event<const std::string&, const std::string&, const Value&> evSaved; // uid, part, fields
    // Something of that player has changed, and is on the disk.
    Event<const std::string&> evChanged;
    // A table of the server's own, kept like the players' and not to be held any longer than theirs.
    Value own(const std::string& name);

    // Goes on with a copy of everybody beside the database: to be called each second. See Copies.
    void backUp(bool threads);

    size_t kept() const { return players_.size(); } // in memory
    // Finds out whom nobody has asked for since the time before.
    void tidy();
    // Lets go of some of them: to be called each frame, since thousands at once would hold everybody up.
    void letGo();

    // A secret of a kind ("sid", "token" ...) that lets its holder in. A new one ends the one before.
    std::string newKey(const Player& player, const std::string& kind);
    // Whom the key lets in; none when it is wrong or has ended.
    Player* opened(const std::string& kind, const std::string& key);

    // What a request was answered with, kept with what it has changed.
    struct KeptReply {
        std::string uid;
        int64_t number = 0;    // the client's own for the request
        int64_t confirmed = 0; // it has the answers up to this one
        std::string reply;     // as text
    };
    // Goes to the disk with the next `save`, if that has anything else to write: what has changed nothing may be done
    // again.
    void keepReply(KeptReply reply) { replies_.push_back(std::move(reply)); }
    // The next `save` has something to write, and be it replies alone.
    void begin();
    // All that has changed since the last time, in one transaction: when it returns, it is on the disk. False when it
    // can't be written: then nothing has changed, and references have ended. The server calls it once a frame, before
    // anybody hears of what has changed. What must know at once whether it was kept is done by GameServer::apart.
    bool save();
    // Whether a `save` has failed since this was last asked.
    bool hasFailed() { return std::exchange(failed_, false); }
    // The reply to the request of that number; empty when there is none.
    std::string keptReply(const std::string& uid, int64_t number);
    void forgetReplies(const std::string& uid);
    // For measuring: whether `save` waits until the disk has it.
    void setFlushing(bool on) { db_.exec(on ? "PRAGMA synchronous=FULL" : "PRAGMA synchronous=OFF"); }

  private:
    void takeOver(const std::string& file);
    bool isFull();
    Value load(int64_t id);

    const std::string file_;
    std::string error_;
    Database db_;
    Records records_;
    std::map<std::string, Player> players_;                        // those that were asked for
    std::vector<std::string> leaving_;                             // of them, by their uids
    size_t come_ = 0;                                              // since the last `letGo`
    Value own_;                                                    // the server's record
    std::vector<std::tuple<int64_t, std::string, Value>> written_; // parts, not on the disk yet
    std::vector<KeptReply> replies_;                               // the same
    bool failed_ = false;
    bool isFull_ = false;    // the disk, when it was last written to
    double looksAt_ = 0;     // app time: whether it still is
    int failures_ = 0;       // that nobody was told of
    double complainsAt_ = 0; // app time
    bool isUnreadable_ = false;
    std::set<int64_t> unreadable_; // of whom it was said
    std::unique_ptr<Copies> copies_;
    int64_t lastUid_ = 100000;
    bool begun_ = false; // a transaction
};
