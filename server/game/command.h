// What the server answers. A feature's commands are one file, commands_NAME.cpp, that defines
//
//     std::vector<Command> commandsOf_NAME();
//
// one row a command, one function each. The build finds the file; nothing else is to be edited.
#pragma once

#include "engine/core/value.h"

#include <vector>

struct Client;
class GameServer;
struct Player;

struct Request {
    GameServer& server;
    Client& client;
    Player* player;    // who asks; none only in commands that are open to everyone
    const Value& args; // the whole message
};

struct Command {
    enum Kind {
        books, // may change something: saved before it is answered, and never done twice
        asks,  // changes nothing that is kept
        open,  // the same, for everyone, logged in or not
        enters // a way in: for everyone, and saved
    };

    const char* name;
    // Gives the reply. Nothing means that it comes later, through the answer that GameServer::later has given
    // out.
    Value (*run)(Request& request);
    Kind kind = books;
};

// All rows of all files.
std::vector<Command> allCommands();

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

// Codes that no single feature owns.
namespace errors {
constexpr int unknownCommand = 1001;
constexpr int badArguments = 1002;
constexpr int notLoggedIn = 1003; // or no longer: the session has ended, or another device has taken it
constexpr int wrongLogin = 1004;  // name, password, token or code
constexpr int notHere = 1006;     // needs a service that this server lacks
constexpr int notSaved = 1008;    // no room for it: nothing has changed
} // namespace errors
