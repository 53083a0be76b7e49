#include "game/base/net_manager.h"

#include "engine/core/app.h"
#include "engine/host/native.h"
#include "engine/net/tls.h"
#include "engine/view/textkeys.h"
#include "framework/log/log_manager.h"
#include "framework/net/connection.h"
#include "game/rules/errors.h"

#include <algorithm>
#include <cassert>
#include <cmath>

namespace {
constexpr double retryDelay = 3, stageLimit = 120; // seconds
// Between connections that the server ends as soon as they are there: a second, then twice as long each time.
constexpr double longestPause = 30;
// What was lost on the way to a gate or a server never comes: after that long the attempt is made anew.
constexpr double attemptLimit = 15;
constexpr const char* unreachable = "${NETWORK_FAILED}";
constexpr const char* somebodyElse = "${SERVER_UNPROVEN}";
constexpr const char* notToday = "${SERVER_OUTDATED}";
constexpr const char* kicked = "${LOGGED_IN_ELSEWHERE}";

NetManager* current = nullptr;
} // namespace

NetManager& netManager() {
    assert(current && "the launcher makes the connection manager");
    return *current;
}

void NetManager::Stage::cancel() {
    attempt.cancel();
    limit.cancel();
}

NetManager::NetManager(std::vector<ServerEntry> servers)
    : rtAgent(app().root()->createAgent()), obstacle_(unreachable) {
    current = this;
    base_pool.setServers(std::move(servers));
    base_pool.evOnDisconnect.add([this](Connection& connection) { onLost(connection); });
    base_pool.evOnRequest.add([this](const Value& message) {
        if (message["cmd"].text() == "kick") giveUp(kicked);
    });
    resumed_ = app().evResume.add([this] { comeBack(); });
}

NetManager::~NetManager() {
    remove();
    if (current == this) current = nullptr;
}

void NetManager::remove() {
    state_ = State::closed;
    base_pool.evOnDisconnect.clear();
    base_pool.evOnRequest.clear();
    resumed_.cancel();
    closeConnection();
    rtAgent->remove();
}

void NetManager::connectServer(int index, std::function<void()> callback) {
    base_pool.selectServer(index);
    onConnect_ = std::move(callback);
    closeConnection();
    reconnect();
}

void NetManager::reconnect() {
    pingStop();
    cancelTimeouCheck();
    evOnDisconnect();
    gateStage();
}

// The limit runs from a stage's first attempt; retries don't lengthen it.
void NetManager::armLimit(Stage& stage) {
    if (!stage.limit.isOver()) return;
    stage.limit = rtAgent->after(stageLimit, [this] {
        evConnectTimeout();
        giveUp(obstacle_);
    });
}

void NetManager::retryAfter(double seconds) {
    retry_.cancel();
    retry_ = rtAgent->after(seconds, [this] { gateStage(); });
}

// Between phone and server somebody may pose as the second. Who isn't in yet is told at once; who plays may come to
// another network in time.
void NetManager::failed(const std::string& error) {
    const bool isUnproven = error.starts_with(unproven);
    obstacle_ = error.starts_with(outdated) ? notToday : isUnproven ? somebodyElse : unreachable;
    if (isUnproven) print(Category::LAUNCHER, Level::ERROR, base_pool.getCurServer().gate, " ", error);
    if (isUnproven && sid.empty()) return giveUp(obstacle_);
    retryAfter(retryDelay);
}

// Whoever has put the game away to look after the network finds it trying anew, with all its time before it.
void NetManager::comeBack() {
    constexpr State connecting[] = {State::gate, State::server, State::checking, State::resuming};
    if (std::find(std::begin(connecting), std::end(connecting), state_) == std::end(connecting)) return;
    closeConnection();
    state_ = State::gate;
    retryAfter(0); // with the frame that makes up for the time away
}

void NetManager::gateStage() {
    state_ = State::gate;
    armLimit(gate_);
    server_.attempt.cancel();
    gate_.attempt.cancel();
    retryAfter(attemptLimit);
    gate_.attempt = base_pool.asyncGate([this](const Value& error, const Value& message) {
        const std::string host = message["host"].text();
        const int port =
            message["port"].isText() ? std::atoi(message["port"].text().c_str()) : message["port"].whole();
        if (error.truth() || host.empty() || port <= 0) return failed(error.text());
        gate_.cancel();
        serverStage(host, port);
    });
}

void NetManager::serverStage(const std::string& host, int port) {
    state_ = State::server;
    armLimit(server_);
    retryAfter(attemptLimit);
    server_.attempt = base_pool.asyncConnector(
        host, port, [this](const std::shared_ptr<Connection>& connection, const std::string& error) {
            if (connection)
                onConnected(connection);
            else
                failed(error);
        });
}

void NetManager::onConnected(const std::shared_ptr<Connection>& connection) {
    retry_.cancel();
    connection_ = connection;
    // A server that accepts and then says nothing must not hold the player for ever.
    timeoutCheck();
    check("conn.getServiceStatus",
          [this](const Value& reply) { evServerStatus(reply, continuation(&NetManager::askVersion)); });
}

void NetManager::askVersion() {
    check("conn.getClientVersion",
          [this](const Value& reply) { evClientVersion(reply["data"], continuation(&NetManager::passed)); });
}

// Checks go past the pending list: they are this connection's own. One whose listener does not go on shows
// the player why, and the time limit of connecting ends with it.
void NetManager::check(const char* cmd, std::function<void(const Value& reply)> onReply) {
    state_ = State::checking;
    connection_->sendRequest(
        [this, onReply = std::move(onReply)](const Value& reply) {
            timeoutCheck();
            state_ = State::held;
            onReply(reply);
            if (state_ != State::held) return;
            server_.cancel();
            pingStart();
            evHeld();
        },
        cmd, Value::of());
}

// Counts once, and only for the connection that was checked.
NetManager::Continue NetManager::continuation(void (NetManager::*next)()) {
    return [this, next, checked = std::weak_ptr(connection_)] {
        if (state_ == State::held && checked.lock() == connection_) (this->*next)();
    };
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
            // The day may have turned while the server's disk is full. The player is in all the same.
            if (error == errors::notSaved || (!error.truth() && !reply["uid"].isNothing()))
                onResumed();
            else
                giveUp(error == errors::notLoggedIn ? kicked : unreachable); // only a newer login ends it
        },
        "conn.resume", Value::of({{"sid", sid}}));
}

void NetManager::onResumed() {
    state_ = State::connected;
    server_.cancel();
    evOnReconnected();
    pingStart();
    timeoutCheck();
    rereqMsg();
}

void NetManager::onLost(Connection& connection) {
    if (&connection != connection_.get()) return;
    print(Category::LAUNCHER, Level::INFO, "=======网络断开，触发断线重连=======");
    if (connection.wasEndedByPeer()) {
        ++refusals_;
        for (const auto& request : msgList_) ++request->refusals;
    }
    connection_ = nullptr;
    keepUnanswered();
    evPing(static_cast<int>(app().random.whole(200, 500)));
    // A server that drops everybody before they are in would be asked without end: its limit goes on.
    const bool early = state_ == State::checking || state_ == State::resuming;
    if (!early && refusals_ < 2) return reconnect();
    state_ = State::gate;
    pingStop();
    cancelTimeouCheck();
    evOnDisconnect();
    retryAfter(early ? retryDelay : std::min(longestPause, std::exp2(refusals_ - 2)));
}

void NetManager::closeConnection() {
    for (Stage* stage : {&gate_, &server_}) stage->cancel();
    for (Handle* handle : {&retry_, &ping_, &timeout_}) handle->cancel();
    keepUnanswered();
    if (const auto gone = std::exchange(connection_, nullptr)) gone->close();
}

void NetManager::giveUp(const char* message) {
    if (state_ == State::closed) return;
    state_ = State::closed;
    closeConnection();
    native::confirm(textkeys::replace(message), textkeys::replace("${NATIVE_WARNING}"),
                    {textkeys::replace("${NATIVE_CONFIRM}")}, [](int) { native::quit(); });
}

void NetManager::getServerVersion(Callback callback) {
    sendRequest([callback](const Value& error, const Value& reply) { callback(error, reply["data"]); },
                "conn.getVersion");
}

void NetManager::getServerNotice(Callback callback) {
    sendRequest(std::move(callback), "conn.getLoginNotice");
}
