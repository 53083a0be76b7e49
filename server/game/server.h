// The game server: gate, connections, sessions. What it answers stands in the commands_*.cpp files.
#pragma once

#include "engine/core/agent.h"
#include "framework/net/connection.h"
#include "server/game/command.h"
#include "server/game/players.h"
#include "server/game/request_memory.h"

#include <array>
#include <functional>
#include <string_view>
#include <unordered_map>

struct ServerSettings {
    std::string host = "127.0.0.1"; // listened on, and told to clients by the gate
    int port = 7710;                // of the gate; 0 takes any
    std::string file;               // URI of the players' file; none keeps them in memory
    bool grown = false;             // new accounts start as players of some months
    // Takes the word of a client that a store has let its player in. Only where everyone is trusted: there is
    // no store to ask.
    bool trustStores = false;
    // The newest client, as major, minor, patch, build, res.
    std::array<int, 5> version = {1, 0, 0, 0, 0};
    std::string downloadUrl; // where to get it
};

// One connection to the game server.
struct Client {
    std::shared_ptr<Connection> connection;
    std::string uid; // empty before the login
    double heardAt = 0;
};

// A player who has logged in, whatever becomes of the connection.
struct Session {
    RequestMemory memory;
    Value presence; // what the friends are told, as the client puts it; nothing when away
    Event<> evLeft; // gone, and not back soon. Its listeners go with it
    bool there = false;
    double lostAt = 0; // app time at which the connection was missed; 0 while there is one
};

// Lives on the app's frames, so a program and a test run it alike.
class GameServer {
  public:
    // Answers a request later, once.
    using Answer = std::function<void(Value reply)>;

    explicit GameServer(ServerSettings settings);
    ~GameServer();

    // Empty, or why it can't listen.
    std::string start();
    int port() const { return gate_ ? gate_->port() : 0; }

    // Lets the client in as this player and ends the player's other connections: with a "kick" when another
    // device has logged in, silently when it is the same one that comes back.
    void letIn(Client& client, const Player& player, bool sameDevice);
    // Sends the message, a table or nothing, when the player is there.
    void push(const std::string& uid, const std::string& cmd, const Value& message);
    bool isOnline(const std::string& uid) const { return clientOf(uid) != nullptr; }
    // Made when there is none, and kept: references hold.
    Session& session(const std::string& uid) { return sessions_[uid]; }
    // Holds the answer to the request that is being run, which then gives nothing. Of a command that books it
    // reaches the player also on a later connection.
    Answer later();

    // Timers and frames of whatever runs beside the requests. Ends with the server.
    const Agent agent;
    ServerSettings settings;
    Players players;
    std::string status = "online"; // told to every client; with any other none goes on to log in
    Value notices;                 // a list, shown at the login
    // Replies that a test has put in the place of what the command would give.
    std::map<std::string, Value, std::less<>> scripted;
    // A code on its way to a phone number. Without a listener there is no way to send one.
    Event<std::string, std::string> evSms;
    struct SmsCode {
        std::string code;
        double until; // app time
        int tries;    // left
    };
    std::map<std::string, SmsCode> smsCodes; // by phone number

  private:
    void accept();
    void sweep();
    void onRequest(Connection& connection, const std::string& cmd, const Value& message);
    void answer(Client& client, const std::string& cmd, const Value& message);
    void reply(RequestMemory::Entry& entry, const Value& reply);
    Client* clientOf(const std::string& uid) const;

    std::unordered_map<std::string_view, Command> commands_;
    std::unique_ptr<Listener> gate_, door_;
    std::vector<std::unique_ptr<Client>> clients_;
    std::map<std::string, Session> sessions_;       // by uid
    std::shared_ptr<RequestMemory::Entry> running_; // the request that is being run
};
