// What the server answers and keeps. A feature is one file, commands_NAME.cpp, that defines
//
//     Feature featureOf_NAME();
//
// one row a command and one row for each part of the player's data. The build finds the file; nothing else is to
// be edited.
#pragma once

#include "engine/core/value.h"
#include "game/rules/errors.h"

#include <vector>

struct BattleMode;
struct Client;
class GameServer;
struct Player;
struct Settlement;

struct Request {
    GameServer& server;
    Client& client;
    Player* player;    // who asks; none only in commands that are open to everyone
    const Value& args; // the whole message
};

struct Command {
    static constexpr int usualRequest = 64 << 10; // receipts of stores are the longest

    enum Kind {
        books, // done once: a phone that asks again after a lost connection gets the first answer
        asks,  // may be done again; what it changes is saved before it is answered, too
        open,  // the same, for everyone, logged in or not
        enters // a way in, for everyone: who couldn't be saved is out again
    };

    const char* name;
    // Gives the reply. Nothing means that it comes later, through the answer that GameServer::later has given
    // out.
    Value (*run)(Request& request);
    Kind kind = books;
    int most = usualRequest; // bytes of memory that a request may hold, roughly
};

// A table of the player's data that the feature keeps, or its own fields of a table that features share ("info").
struct Part {
    const char* name;
    // As a new player has it. Players who were there before the feature get it too: the whole table, or the
    // fields that theirs lacks.
    Value (*fresh)();
    // What some months have made of it, for looking at screens that a new player doesn't reach.
    void (*grow)(const Player& player) = nullptr;
};

struct Feature {
    std::vector<Command> commands;
    std::vector<Part> parts = {};
    // The player's day has turned. Called by whoever looks at the player first, so that nobody sees yesterday's: what
    // holds for a day needs no date of its own.
    void (*newDay)(const Player& player) = nullptr;
    // Tells all that a phone shows of the feature unasked, from what is saved. Called whenever the player's line is there
    // again; the feature itself calls it when something changes.
    void (*tell)(GameServer& server, const Player& player) = nullptr;
    // A player has come in, before the reply goes out: by a login, or back after everybody had given up waiting or
    // the server itself had ended. Not after a mere loss of the connection.
    void (*entered)(GameServer& server, const Player& player) = nullptr;
    // An online match of any mode is over: what the feature takes from it, once for each of its players. See
    // battles.h.
    void (*settled)(const Settlement& match) = nullptr;
    // Those that cost more than chips which the winner takes: see BattleMode::entry.
    std::vector<const BattleMode*> modes = {};
};

// Those of all files.
const std::vector<Feature>& allFeatures();

// The forms of a reply.
inline Value done() {
    return Value::of();
}
inline Value withData(Value data) {
    return Value::of({{"data", std::move(data)}});
}
inline Value failed(int code) {
    return Value::of({{"err", code}});
}
