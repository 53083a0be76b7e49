// The connection manager's requests: sent, answered, sent again.
#include "engine/core/app.h"
#include "framework/log/log_manager.h"
#include "framework/net/connection.h"
#include "game/base/commands.h"
#include "game/base/net_manager.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr int mostRefusals = 3; // connections that one request may cost
// Seconds for one answer as long as more and more arrives: the largest ones take their time on a slow line.
constexpr double longestAnswer = 120;

// Error codes arrive as numbers with a fraction of nothing; callers look them up as whole ones.
Value errorOf(const Value& reply) {
    const Value& err = reply["err"];
    return err.isNumber() ? Value(std::floor(err.number())) : err;
}
} // namespace

void NetManager::sendRequest(Callback callback, const std::string& cmd, const Value& args, bool isQuiet) {
    auto request = std::make_shared<PendingRequest>();
    request->cmd = cmd;
    request->args = args.isTable() ? args.clone() : Value::of();
    request->isQuiet = isQuiet && !isMatchInput(cmd);
    request->number = ++lastNumber_;
    numbered_[request->number] = request;
    request->callback = callback ? std::move(callback) : [](const Value&, const Value&) {};
    sendInTurn(request);
}

void NetManager::send(const std::shared_ptr<PendingRequest>& request) {
    // Until the session is back the server would take the rest for a stranger's.
    if (!connection_ || (state_ != State::connected && !isOfConnection(request->cmd))) {
        print(Category::LAUNCHER, Level::INFO, "waits for the connection: ", request->cmd);
        reqMsgList_.push_back(request);
        return;
    }
    msgList_.push_back(request);
    request->sentAt = rtAgent->time();
    // What the server knows by its number it does only once, until it hears that the answer has arrived.
    while (numbered_.begin()->second.expired()) numbered_.erase(numbered_.begin());
    request->args.set("askId", request->number);
    request->args.set("answered", numbered_.begin()->first - 1);
    request->reply = connection_->sendRequest(
        [this, request](const Value& reply) { onReply(request, reply); }, request->cmd, request->args);
    evOnRequest(msgList_, request->cmd);
}

void NetManager::onReply(const std::shared_ptr<PendingRequest>& request, const Value& reply) {
    std::erase(msgList_, request);
    timeoutCheck();
    if (!isOfConnection(request->cmd)) refusals_ = 0;
    Requests open = msgList_;
    open.insert(open.end(), suspects_.begin(), suspects_.end());
    evOnRecv(open, request->cmd);
    if (request->refusals > 0) sendSuspects();
    const Value error = errorOf(reply);
    if (error.truth())
        request->callback(error, reply);
    else
        request->callback({}, reply);
}

void NetManager::rereqMsg() {
    for (const auto& request : std::exchange(reqMsgList_, {})) {
        if (isMatchInput(request->cmd)) {
            request->callback("disconnected", {});
        } else if (request->refusals >= mostRefusals) {
            print(Category::LAUNCHER, Level::ERROR, "the server won't hear of ", request->cmd);
            request->callback("timeout", {});
        } else {
            sendInTurn(request);
        }
    }
    sendSuspects();
}

// Suspects wait for one another, and whatever comes after them waits, too: it may call off what one of them asks for.
void NetManager::sendInTurn(const std::shared_ptr<PendingRequest>& request) {
    const bool isFree = isLockFree(request->cmd) || isOfConnection(request->cmd);
    if (isFree || (request->refusals == 0 && suspects_.empty())) return send(request);
    suspects_.push_back(request);
    evOnRequest(suspects_, request->cmd); // the player waits for it already
}

// One of them may be what the server ends the connection for: the others mustn't be on their way then.
void NetManager::sendSuspects() {
    nextSuspect_.cancel();
    for (bool isSuspect = false; !isSuspect && !suspects_.empty();) {
        const auto request = suspects_.front();
        suspects_.erase(suspects_.begin());
        isSuspect = request->refusals > 0;
        if (isSuspect) nextSuspect_ = rtAgent->after(1, [this] { sendSuspects(); });
        send(request);
    }
}

// The keep-alive and the resume belong to the connection that they went out on.
void NetManager::keepUnanswered() {
    Requests open = std::exchange(msgList_, {});
    std::erase_if(open, [](const auto& one) { return one->cmd == "conn.p" || one->cmd == "conn.resume"; });
    nextSuspect_.cancel();
    open.insert(open.end(), suspects_.begin(), suspects_.end());
    suspects_.clear();
    reqMsgList_.insert(reqMsgList_.begin(), open.begin(), open.end());
}

// The server has answered what it was asked at that time; what it was asked long before it will never answer.
void NetManager::dropSilent(double time) {
    for (const auto& request : Requests(msgList_)) {
        if (isMatchmaking(request->cmd) || time - request->sentAt < timeLimit_) continue;
        if (std::find(msgList_.begin(), msgList_.end(), request) == msgList_.end()) continue;
        print(Category::LAUNCHER, Level::ERROR, "never answered: ", request->cmd);
        request->reply.cancel();
        onReply(request, Value::of({{"err", "timeout"}}));
    }
}

void NetManager::pingStart(double seconds) {
    if (seconds > 0) timeLimit_ = seconds;
    pingStop();
    const auto ping = [this] {
        sendRequest(
            [this, sentAt = rtAgent->time()](const Value&, const Value&) {
                const double ms = std::floor((rtAgent->time() - sentAt) * 1000);
                evPing(ms > 1000 ? 999 : std::max(0, static_cast<int>(ms)));
                dropSilent(sentAt);
            },
            "conn.p", Value::of({{"t", timeLimit_ * 1000}}));
    };
    ping_ = rtAgent->onTimer(timeLimit_ / 3, ping);
    ping();
}

void NetManager::timeoutCheck() {
    awaitReply(timeLimit_, app().time() + longestAnswer);
}

void NetManager::awaitReply(double seconds, double end) {
    timeout_.cancel();
    timeout_ = rtAgent->after(seconds, [this, end] {
        if (!connection_) return;
        // A message that never ends takes in the answers to keep-alives, which come further apart.
        const double left = std::min(connection_->heardAt() + timeLimit_ / 4, end) - app().time();
        if (left > 0) return awaitReply(left, end);
        print(Category::LAUNCHER, Level::INFO, "no reply in time, ", msgList_.size(), " requests pending");
        // What no connection brings an answer to is given up some day.
        for (const auto& request : msgList_)
            if (!isMatchmaking(request->cmd)) ++request->refusals;
        connection_->close();
    });
}
