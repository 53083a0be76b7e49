// The program's one connection to the game server: found through the gate, checked, resumed, kept alive, and
// made anew whenever it drops.
#pragma once

#include "engine/core/agent.h"
#include "engine/core/event.h"
#include "engine/core/value.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

class Connection;

// One server that can be chosen.
struct ServerEntry {
    std::string gate; // "host:port" of its gate
    int zone = 0;     // its place in the list, from 1; channel SDKs get it as the server id
    std::string name;
    int busy = 0;
    bool isSecure = false; // speaks TLS, and proves the name of its gate

    // What whoever answers for it must prove; empty when nothing.
    std::string provenName() const { return isSecure ? gate.substr(0, gate.find(':')) : ""; }
};

// The servers and the two ways to connect to one.
class BasePool {
  public:
    using Callback = std::function<void(const Value& error, const Value& message)>;
    using Opened =
        std::function<void(const std::shared_ptr<Connection>& connection, const std::string& error)>;

    void setServers(std::vector<ServerEntry> servers) { servers_ = std::move(servers); }
    // Places count from 1. The first one takes the place of one that isn't there.
    void selectServer(int index);
    bool hasServer(int index) const { return index >= 1 && index <= getServerCount(); }
    int getServerCount() const { return static_cast<int>(servers_.size()); }
    const ServerEntry& getServer(int index) const;
    const ServerEntry& getCurServer() const { return getServer(selected_); }

    // Connects to the selected server's gate and gives its first message, or the error.
    Handle asyncGate(Callback callback);
    // Gives the connection, or none and the error.
    Handle asyncConnector(const std::string& host, int port, Opened callback);

    Event<Connection&> evOnDisconnect; // the game connection has ended
    Event<const Value&> evOnRequest;   // every push, "cmd" and the server's fields

  private:
    std::vector<ServerEntry> servers_;
    int selected_ = 0;
};

// A request that waits for its reply.
struct PendingRequest {
    std::string cmd;
    Value args;     // our own copy; the connection writes "cmd" and "seqid" into it
    int number = 0; // by which the server knows it when it comes again
    std::function<void(const Value& error, const Value& reply)> callback;
    double sentAt = 0; // the manager's time
    Handle reply;      // on the connection that carries it
    int refusals = 0;  // connections that the server has ended, or left silent, while it was on its way
    // The player hasn't asked for it, and needn't wait for it.
    bool isQuiet = false;
};

// Keeps itself alive, connects anew and sends again by itself; the screen's lock, the wait overlay and the
// launcher's checks hang on the events below. A request is answered once, however often the connection drops
// meanwhile; only match input is never sent again. One for which the server ends the connection again and again, or
// says nothing more on it, is given up.
class NetManager {
  public:
    using Callback = std::function<void(const Value& error, const Value& reply)>;
    using Continue = std::function<void()>;
    using Requests = std::vector<std::shared_ptr<PendingRequest>>;

    explicit NetManager(std::vector<ServerEntry> servers);
    ~NetManager();
    NetManager(const NetManager&) = delete;
    NetManager& operator=(const NetManager&) = delete;

    // Calls back once the server has been found good and the session is being resumed; a drop on the way only
    // delays that. It never comes when a check holds the player back or the program ends.
    void connectServer(int index, std::function<void()> callback);

    // The error is the server's (a whole number or a text), "disconnected" for match input that a drop has
    // cut off, or "timeout" when the server goes on answering but not this, or ends the connection instead.
    // Without a connection the request waits for the next one.
    void sendRequest(Callback callback, const std::string& cmd, const Value& args = {}, bool isQuiet = false);

    void getServerVersion(Callback callback);
    void getServerNotice(Callback callback);

    bool isConnected() const { return state_ == State::connected; }
    void remove();

    // The session that the last login has given; empty before it. A reconnect resumes it.
    std::string sid;

    BasePool base_pool;
    const Agent rtAgent; // other services borrow it for timers that outlive screens

    Event<> evOnDisconnect;   // before every connect and reconnect
    Event<> evOnReconnected;  // requests flow again
    Event<> evConnectTimeout; // the program gives up
    Event<> evHeld;           // a check lets nobody in; its listener says why
    // With all that are on their way by this connection, or will be in their turn, and the command that was sent or
    // answered. After evOnRecv comes the callback.
    Event<const Requests&, const std::string&> evOnRequest, evOnRecv;
    Event<const Value&, const Continue&> evServerStatus;  // the whole reply; go on by calling the second
    Event<const Value&, const Continue&> evClientVersion; // its "data"
    Event<int> evPing;                                    // milliseconds

  private:
    enum class State { idle, gate, server, checking, held, resuming, connected, closed };

    // One stage of connecting: it is tried again and again until its limit has passed.
    struct Stage {
        Handle attempt, limit;
        void cancel();
    };

    void reconnect();
    void comeBack();
    void gateStage();
    void serverStage(const std::string& host, int port);
    void armLimit(Stage& stage);
    void retryAfter(double seconds);
    void failed(const std::string& error);
    void onConnected(const std::shared_ptr<Connection>& connection);
    void check(const char* cmd, std::function<void(const Value& reply)> onReply);
    Continue continuation(void (NetManager::*next)());
    void askVersion();
    void passed();
    void resume();
    void onResumed();
    void onLost(Connection& connection);
    void onReply(const std::shared_ptr<PendingRequest>& request, const Value& reply);
    void sendInTurn(const std::shared_ptr<PendingRequest>& request);
    void send(const std::shared_ptr<PendingRequest>& request);
    void giveUp(const char* message);
    void keepUnanswered();
    void dropSilent(double time);
    // Keep-alives, three to each time limit; `seconds` replaces the limit.
    void pingStart(double seconds = 0);
    void pingStop() { ping_.cancel(); }
    // Closes the connection unless another reply comes within the time limit, or is on its way by then.
    void timeoutCheck();
    void awaitReply(double seconds, double end);
    void cancelTimeouCheck() { timeout_.cancel(); }
    // Sends what has waited for the connection, the unanswered requests of the one before first.
    void rereqMsg();
    void sendSuspects();
    void closeConnection();

    State state_ = State::idle;
    Stage gate_, server_;
    Handle retry_;
    std::shared_ptr<Connection> connection_;
    std::function<void()> onConnect_; // kept until it has been called
    Requests msgList_;                // on their way by the connection
    Requests reqMsgList_;             // wait for the next one
    Requests suspects_;               // may have ended the last one: one at a time, and what came after them
    const char* obstacle_;            // what the player is told when there is no way in
    int refusals_ = 0;                // connections that it has ended since it last answered something
    int lastNumber_ = 0;              // of a request
    std::map<int, std::weak_ptr<PendingRequest>> numbered_; // those that still wait, and some more
    double timeLimit_ = 30;
    Handle ping_, timeout_, resumed_, nextSuspect_;
};

// The one that the launcher has made.
NetManager& netManager();
