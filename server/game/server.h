// The game server: gate, connections, sessions. What it answers stands in the commands_*.cpp files.
#pragma once

#include "engine/core/agent.h"
#include "engine/net/tls.h"
#include "framework/net/connection.h"
#include "server/game/command.h"
#include "server/game/players.h"
#include "server/game/request_memory.h"
#include "server/game/worker.h"

#include <array>
#include <functional>
#include <set>
#include <string_view>
#include <typeindex>
#include <unordered_map>

struct ServerSettings {
    std::string host = "127.0.0.1"; // listened on
    std::string address;            // by which clients find this machine, when it isn't the host
    int port = 7710;                // of the gate; 0 takes any
    int playPort = 0;               // to which the gate sends them; the same
    size_t places = 2000;           // connections at once, half of them from one address; others wait
    std::string file;               // URI of the players' database; none keeps them in memory
    bool grown = false;             // new accounts start as players of some months
    // Takes the word of a client that a store has let its player in. Only where everyone is trusted: there is
    // no store to ask.
    bool trustStores = false;
    // Orders goods that no store takes money for, and gives them away for the asking. Only for tests.
    bool playMoney = false;
    // Sells the shop's offers of the day, too, whose pages no tab opens yet. Only for tests.
    bool offers = false;
    // Accounts by their uids that may ask for money, progress and letters to others, to try things out.
    std::set<std::string> testers = {};
    // Checks passwords beside the main thread. Tests let their own time pass, which no thread waits for.
    bool threads = false;
    // Speaks TLS with it; without, in the clear.
    std::shared_ptr<const Identity> identity = nullptr;
    // The newest client, as major, minor, patch, build, res.
    std::array<int, 5> version = {1, 0, 0, 0, 0};
    std::string downloadUrl; // where to get it
    // Gift codes, in capitals: {SUMMER26 = {uses=100, until="2026-08-31", reward="16017105"}}. `uses` is for how many
    // players, 1 when it isn't said; without a date it never ends.
    Value codes;
};

// One connection to the game server.
struct Client {
    std::shared_ptr<Connection> connection;
    std::string uid;  // empty before the login
    std::string peer; // the household that it calls from
    double heardAt = 0;
    int lastSeqid = 0;          // what comes after it is new, what doesn't has come twice
    bool busy = false;          // with something slow
    std::function<void()> slow; // begins it, once it is its turn
    int64_t turn = 0;           // the lowest is next
    bool waits = false;         // for a place, or for the end of maintenance
};

// A player who has logged in, whatever becomes of the connection.
struct Session {
    RequestMemory memory;
    Value presence;           // what the friends are told, as the client puts it; nothing when away
    Event<> evLost;           // the connection has gone: nothing reaches the player
    Event<> evLeft;           // gone, and not back soon. Its listeners go with it
    bool there = false;       // from the login until evLeft
    int logins = 0;           // another number with each: whoever starts the game anew logs in again
    Client* client = nullptr; // by which the player is reached
    double lostAt = 0;        // app time of evLost
};

// The message with a top of its own, for a reply that says more than what is kept: setting its fields changes no
// one else's. The tables in it are shared.
Value copyOfTop(const Value& message);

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
    int playPort() const { return door_ ? door_->port() : 0; }

    // More commands than those of the files: a test's own.
    void add(const Feature& feature);

    // Lets the client in as this player and ends the player's other connections: with a "kick" when another
    // device has logged in, silently when it is the same one that comes back.
    void letIn(Client& client, const Player& player, bool sameDevice);
    // Sends the message, a table or nothing, when the player is there.
    void push(const std::string& uid, const std::string& cmd, const Value& message);
    bool isOnline(const std::string& uid) const;
    // Tells everyone in the lobby what this player has achieved; the id's record has the words.
    void announce(const Player& player, const std::string& broadcastId);
    // Made when there is none. It goes when nobody has needed it for a while, so hold no reference for later.
    Session& session(const std::string& uid) { return sessions_[uid]; }
    // Tells the player all that the phone shows unasked: see Feature::tell.
    void tellAll(const std::string& uid);
    // What was changed since the last time is on the disk (true), or was taken back, for lack of room.
    Event<bool> evCommit;
    // For timers: makes the change and saves it by itself. False where there was no room: then nothing of it has
    // happened, and nobody else's line is closed for it. References to players have ended, before the change and after
    // it. A request that does so, and answers at once, is never done again: it might cost twice, or undo what has
    // followed.
    bool apart(const std::function<void()>& change);
    // Holds the answer to the request that is being run, which then gives nothing. Of a command that books it
    // reaches the player also on a later connection, and what has changed until then is saved with it: whoever
    // answers later changes nothing before.
    Answer later();
    // What the player was answered through it, and perhaps never heard, is saved with what this frame changes.
    void keepAnswers(const std::string& uid);
    // Answers after work that takes long, such as a password's digest, with what the second function makes of the
    // result. That one isn't called when the client has gone meanwhile. The work runs beside everything else, so it
    // may touch only what it has brought.
    using Result = std::function<Value(Request& request, const std::string& result)>;
    Value slowly(Request& request, std::function<std::string()> work, Result then);
    // What a feature keeps beside the players: queues, running matches. Made with this server at the first call,
    // ends with it.
    template <class T> T& keep() {
        std::shared_ptr<void>& one = kept_[typeid(T)];
        if (!one) one = std::make_shared<T>(*this);
        return *static_cast<T*>(one.get());
    }

    // Timers and frames of whatever runs beside the requests. Ends with the server.
    const Agent agent;
    ServerSettings settings;
    Players players;
    std::string status = "online"; // told to every client; with any other none goes on to log in
    Value notices;                 // a list, shown at the login
    Value news;                    // the same for the board in the lobby; see commands_notice.cpp
    // Replies that a test has put in the place of what the command would give. Nothing: it is never answered.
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
    // Somebody at the gate, who asks for the way.
    struct Guest {
        std::shared_ptr<Connection> connection;
        std::string peer;
    };

    // An answer that nobody has heard yet.
    struct Reply {
        std::weak_ptr<Connection> connection;
        int seqid = 0;
        std::string uid;
        int64_t number = 0;
        bool enters = false;
        bool isRefusal = false; // says itself that nothing was saved
    };

    std::unique_ptr<Socket> greet(std::unique_ptr<Socket> socket);
    void accept();
    const char* obstacleFor(const std::string& peer, size_t coming = 0) const;
    void callNext();
    void sweep();
    void dropClosed();
    void tidy();
    bool commit(bool isOneRequest = false);
    void takeBack(bool isOneRequest);
    void lose(Client& client);
    Client* clientOf(const Connection& connection) const;
    void answer(Client& client, const std::string& cmd, const Value& message);
    void run(const Command& command, Request& request, const std::shared_ptr<RequestMemory::Entry>& entry);
    void reply(RequestMemory::Entry& entry, const Value& reply);
    void nextSlow();

    std::unordered_map<std::string_view, Command> commands_;
    std::unique_ptr<Listener> gate_, door_;
    std::vector<Guest> guests_;
    std::vector<std::unique_ptr<Client>> clients_;
    std::map<std::string, Session> sessions_; // by uid; stays whole when one joins meanwhile
    std::set<std::string> away_;              // players whose line has gone, and who may be back soon
    int logins_ = 0;                          // of all players
    std::vector<Reply> replies_;              // since the last commit
    std::vector<Value> announcements_;        // the same
    double singlyUntil_ = 0; // app time: each request is saved by itself, since there was no room
    std::map<std::type_index, std::shared_ptr<void>> kept_;
    std::shared_ptr<RequestMemory::Entry> running_; // the request that is being run
    std::unique_ptr<Worker> worker_;
    int64_t turn_ = 0; // of what it was given last
};
