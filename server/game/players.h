// Accounts and players, kept in one file.
#pragma once

#include "engine/core/value.h"

#include <functional>
#include <map>
#include <string>

struct Player {
    std::string uid;
    // All that is saved of the player, a table for each feature. "info" is the record that the client reads
    // at its start, by the client's own names; "names" and "keys" say who may come in as this player.
    Value data;

    // The table under that name, made when there is none.
    Value part(const std::string& name) const;
    Value info() const { return part("info"); }
};

class Players {
  public:
    // The file's URI; without one they live as long as the program does. A file that can't be read is kept
    // aside.
    explicit Players(std::string file);

    // `grown` starts with what others have after some months.
    Player& create(bool grown);
    // None when there is no such player.
    Player* find(const std::string& uid);
    void each(const std::string& part, const std::function<void(const std::string&, const Value&)>& f) const {
        for (const auto& [uid, player] : players_) f(uid, player.data[part]);
    }
    // By a name of a kind: "account", "phone", "nickname" ...
    Player* named(const std::string& kind, const std::string& name);
    void setName(const Player& player, const std::string& kind, const std::string& name);

    // A secret of a kind ("sid", "token" ...) that lets its holder in. A new one ends the one before.
    std::string newKey(const Player& player, const std::string& kind);
    // Whom the key lets in; none when it is wrong or has ended.
    Player* opened(const std::string& kind, const std::string& key);
    void setPassword(const Player& player, const std::string& password);
    bool passwordOpens(const Player& player, const std::string& password) const;

    // Writes the file when anything in it has changed; a kill leaves the old one or the new one, whole. False
    // when it can't be written: then all players are again as the file has them, and references have ended.
    bool save();

  private:
    void take(const Value& all);

    std::string file_;
    std::string saved_; // the file's text
    std::map<std::string, Player> players_;
    int lastUid_ = 100000;
};
