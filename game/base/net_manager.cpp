#include "game/base/net_manager.h"

#include "engine/core/app.h"
#include "engine/host/native.h"
#include "framework/log/log_manager.h"
#include "framework/net/connection.h"

#include <cassert>
#include <cmath>

namespace {
constexpr double retryDelay = 3, stageLimit = 120;
constexpr const char* unreachable = "Network connection failed, please check the network and relogin!";
constexpr const char* kicked = "Your account has been logged in elsewhere, Click 'confirm' to quit the game.";

NetManager* current = nullptr;

// The keep-alive and the resume belong to the connection that they went out on.
bool isOfConnection(const std::string& cmd) {
    return cmd == "conn.p" || cmd == "conn.resume";
}

// What the player did at the table counts for the moment in which it was done: after a drop the match starts
// again from the server's state.
bool isMatchInput(const std::string& cmd) {
    return cmd == "play.hit" || cmd == "play.tech_ball" || cmd == "play.move_subline" ||
           cmd == "play.free_ball";
}

// Error codes arrive as numbers with a fraction of nothing; callers look them up as whole ones.
Value errorOf(const Value& reply) {
    const Value& err = reply["err"];
    return err.isNumber() ? Value(std::floor(err.number())) : err;
}
} // namespace

NetManager& netManager() {
    assert(current && "the launcher makes the connection manager");
    return *current;
}

void NetManager::Stage::cancel() {
    for (Handle* handle : {&attempt, &retry, &limit}) handle->cancel();
    limited = false;
}

NetManager::NetManager(std::vector<ServerEntry> servers) : rtAgent(app().root()->createAgent()) {
    current = this;
    base_pool.setServers(std::move(servers));
    base_pool.evOnDisconnect.add([this](Connection& connection) { onLost(connection); });
    base_pool.evOnRequest.add([this](const Value& message) {
        if (message["cmd"].text() == "kick") giveUp(kicked);
    });
}

NetManager::~NetManager() {
    remove();
    if (current == this) current = nullptr;
}

void NetManager::remove() {
    state_ = State::closed;
    base_pool.evOnDisconnect.clear();
    base_pool.evOnRequest.clear();
    gate_.cancel();
    server_.cancel();
    closeConnection();
    rtAgent->remove();
}

void NetManager::connectServer(int index, std::function<void()> callback) {
    base_pool.selectServer(index);
    onConnect_ = std::move(callback);
    gate_.cancel();
    server_.cancel();
    closeConnection();
    reconnect();
}

void NetManager::reconnect() {
    evOnDisconnect();
    gateStage();
}

// The limit runs from a stage's first attempt; retries don't lengthen it.
void NetManager::armLimit(Stage& stage) {
    if (std::exchange(stage.limited, true)) return;
    stage.limit = rtAgent->after(stageLimit, [this] {
        evConnectTimeout();
        giveUp(unreachable);
    });
}

void NetManager::retryLater(Stage& stage) {
    stage.retry = rtAgent->after(retryDelay, [this] { gateStage(); });
}

void NetManager::gateStage() {
    state_ = State::gate;
    armLimit(gate_);
    gate_.attempt = base_pool.asyncGate([this](const Value& error, const Value& message) {
        const std::string host = message["host"].text();
        const int port =
            message["port"].isText() ? std::atoi(message["port"].text().c_str()) : message["port"].whole();
        if (error.truth() || host.empty() || port <= 0) return retryLater(gate_);
        gate_.cancel();
        serverStage(host, port);
    });
}

void NetManager::serverStage(const std::string& host, int port) {
    state_ = State::server;
    armLimit(server_);
    server_.attempt = base_pool.asyncConnector(
        host, port, [this](const std::shared_ptr<Connection>& connection, const std::string&) {
            if (connection)
                onConnected(connection);
            else
                retryLater(server_);
        });
}

void NetManager::onConnected(const std::shared_ptr<Connection>& connection) {
    state_ = State::checking;
    connection_ = connection;
    ++connectionNumber_;
    // A server that accepts and then says nothing must not hold the player for ever.
    timeoutCheck();
    check("conn.getServiceStatus", [this](const Value& reply) {
        evServerStatus(reply, [this, number = connectionNumber_] {
            if (number == connectionNumber_ && connection_) askVersion();
        });
    });
}

void NetManager::askVersion() {
    state_ = State::checking;
    check("conn.getClientVersion", [this](const Value& reply) {
        evClientVersion(reply["data"], [this, number = connectionNumber_] {
            if (number == connectionNumber_ && connection_) passed();
        });
    });
}

// Checks go past the pending list: they are this connection's own. One whose listener does not go on shows
// the player why, and the time limit of connecting ends with it.
void NetManager::check(const char* cmd, std::function<void(const Value& reply)> onReply) {
    connection_->sendRequest(
        [this, onReply = std::move(onReply)](const Value& reply) {
            timeoutCheck();
            state_ = State::held;
            onReply(reply);
            if (state_ == State::held) server_.cancel();
        },
        cmd, Value::of());
}

void NetManager::passed() {
    state_ = State::resuming;
    resume();
    if (state_ == State::closed) return;
    if (const auto tell = std::exchange(onConnect_, nullptr)) tell();
}

void NetManager::resume() {
    if (sid.empty()) return onResumed();
    sendRequest(
        [this](const Value& error, const Value& reply) {
            if (error.truth() || reply["uid"].isNothing())
                giveUp(unreachable);
            else
                onResumed();
        },
        "conn.resume", Value::of({{"sid", sid}}));
}

void NetManager::onResumed() {
    state_ = State::connected;
    server_.cancel();
    // What this connection already carries will be answered on it.
    Requests here;
    for (auto& request : std::exchange(msgList_, {}))
        (request->connection == connectionNumber_ ? here : reqMsgList_).push_back(std::move(request));
    msgList_ = std::move(here);
    evOnReconnected();
}

void NetManager::rereqMsg() {
    for (const auto& request : std::exchange(reqMsgList_, {})) {
        if (isMatchInput(request->cmd))
            request->callback("disconnected", {});
        else if (!isOfConnection(request->cmd))
            send(request);
    }
}

void NetManager::sendRequest(Reply callback, const std::string& cmd, const Value& args) {
    auto request = std::make_shared<PendingRequest>();
    request->cmd = cmd;
    request->args = args.isTable() ? args.clone() : Value::of();
    request->callback = callback ? std::move(callback) : [](const Value&, const Value&) {};
    send(request);
}

void NetManager::send(const std::shared_ptr<PendingRequest>& request) {
    msgList_.push_back(request);
    // Until the session is back the server would take the rest for a stranger's.
    const bool flows = connection_ && (state_ == State::connected || request->cmd.rfind("conn.", 0) == 0);
    request->connection = flows ? connectionNumber_ : 0;
    if (!flows) {
        print(Category::LAUNCHER, Level::INFO, "waits for the connection: ", request->cmd);
        return;
    }
    connection_->sendRequest([this, request](const Value& reply) { onReply(request, reply); }, request->cmd,
                             request->args);
    evOnRequest(msgList_, request->cmd);
}

void NetManager::onReply(const std::shared_ptr<PendingRequest>& request, const Value& reply) {
    std::erase(msgList_, request);
    evOnRecv(msgList_, request->cmd);
    const Value error = errorOf(reply);
    if (error.truth())
        request->callback(error, {});
    else
        request->callback({}, reply);
}

void NetManager::onLost(Connection& connection) {
    if (&connection != connection_.get()) return;
    print(Category::LAUNCHER, Level::INFO, "=======网络断开，触发断线重连=======");
    connection_ = nullptr;
    timeout_.cancel();
    evPing(static_cast<int>(app().random.whole(200, 500)));
    // A server that drops everybody before they are in would be asked without end: its limit goes on.
    const bool early = state_ == State::checking || state_ == State::resuming;
    if (!early) return reconnect();
    evOnDisconnect();
    state_ = State::gate;
    retryLater(server_);
}

void NetManager::closeConnection() {
    pingStop();
    timeout_.cancel();
    if (const auto gone = std::exchange(connection_, nullptr)) gone->close();
}

void NetManager::giveUp(const char* message) {
    if (state_ == State::closed) return;
    state_ = State::closed;
    gate_.cancel();
    server_.cancel();
    closeConnection();
    native::confirm(message, "warning", {"confirm"}, [](int) { native::quit(); });
}

void NetManager::pingStart(double seconds) {
    if (seconds > 0) timeLimit_ = seconds;
    pingStop();
    const auto ping = [this] {
        pingSent_ = rtAgent->time();
        sendRequest(
            [this](const Value&, const Value&) {
                const double ms = std::floor((rtAgent->time() - pingSent_) * 1000);
                evPing(ms > 1000 ? 999 : std::max(0, static_cast<int>(ms)));
            },
            "conn.p", Value::of({{"t", timeLimit_ * 1000}}));
    };
    ping_ = rtAgent->onTimer(timeLimit_ / 3, ping);
    ping();
}

void NetManager::timeoutCheck() {
    timeout_.cancel();
    timeout_ = rtAgent->after(timeLimit_, [this] {
        print(Category::LAUNCHER, Level::INFO, "no reply for ", timeLimit_, " s, ", msgList_.size(),
              " requests pending");
        if (connection_) connection_->close();
    });
}

void NetManager::getServerVersion(Reply callback) {
    sendRequest([callback](const Value& error, const Value& reply) { callback(error, reply["data"]); },
                "conn.getVersion");
}

void NetManager::getServerNotice(Reply callback) {
    sendRequest(std::move(callback), "conn.getLoginNotice");
}
