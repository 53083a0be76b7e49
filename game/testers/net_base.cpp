/*
 * Opens connections to a chosen server apart from the game's own, either to watch one with a
 * heartbeat or to send a single request. Both ways go through asyncConnect, which asks the gate
 * for an address and then connects to it. testConnect keeps its connection and beats each second;
 * a disconnect reported by the pool ends that and tells evHeartBeat.
 */
#include "game/testers/net_base.h"

#include "engine/core/json.h"
#include "engine/core/number.h"
#include "framework/log/log_manager.h"
#include "framework/log/secrets.h"
#include "framework/net/connection.h"

#include <cstdlib>

namespace {
// As the panel words them: the network has gone, is slow, or leads to no server.
constexpr int lost = 1001, slow = 1002, unreached = 1003;
constexpr const char* byWifi = "wifi";
} // namespace

NetBase::NetBase() {
    std::vector<ServerEntry> servers;
    const BasePool& known = netManager().base_pool;
    for (int i = 1; i <= known.getServerCount(); ++i) servers.push_back(known.getServer(i));
    pool_.setServers(std::move(servers));
    pool_.selectServer(known.getCurServer().zone);
    on(pool_.evOnDisconnect, [this](Connection& connection) {
        // The pool also opens the connections of ask, and the end of one of those must not stop
        // the heartbeat.
        if (&connection != connection_.get()) return;
        // The timer goes first, since beat uses connection_ without a test for null.
        beat_.cancel();
        connection_ = nullptr;
        evHeartBeat(lost, byWifi);
    });
}

void NetBase::asyncConnect(BasePool::Opened callback) {
    opening_.cancel();
    opening_ = own(
        pool_.asyncGate(bound([this, callback = std::move(callback)](const Value& error, const Value& gate) {
            if (error.truth()) return callback(nullptr, error.text("gateDisconnect"));
            // The second step takes the place of the first in opening_, so one cancel stops
            // whichever is under way.
            opening_ = own(pool_.asyncConnector(gate["host"].text(), std::atoi(written(gate["port"]).c_str()),
                                                callback));
        })));
}

void NetBase::testConnect(BasePool::Opened callback) {
    closeConnection();
    asyncConnect(bound([this, callback = std::move(callback)](const std::shared_ptr<Connection>& connection,
                                                              const std::string& error) {
        connection_ = connection;
        sent_ = answered_ = 0;
        if (connection)
            beat_ = own(netManager().rtAgent->onTimer(1, [this] { beat(); }));
        else
            evHeartBeat(unreached, byWifi);
        callback(connection, error);
    }));
}

void NetBase::beat() {
    // Read before sending, because ++sent_ would make each beat look late. With 3 sent and 2
    // answered, the fourth goes out and slow is told.
    const bool isLate = answered_ < sent_;
    connection_->sendRequest(bound([this, number = ++sent_](const Value&) {
                                 answered_ = number;
                                 evHeartBeat({}, byWifi);
                             }),
                             "conn.getVersion", Value::of());
    if (isLate) evHeartBeat(slow, byWifi);
}

void NetBase::closeConnection() {
    opening_.cancel();
    if (connection_) connection_->close(); // evHeartBeat tells
}

void NetBase::ask(const std::string& cmd, const Value& args) {
    // It shares opening_ with testConnect: a request made while another connection is still being
    // opened drops that one.
    asyncConnect(bound([cmd, args](const std::shared_ptr<Connection>& connection, const std::string&) {
        if (!connection) return;
        connection->sendRequest(
            [cmd, connection](const Value& reply) {
                print(Category::CONNTEST, Level::DEBUG, cmd, " ", masked(writeJson(reply)));
                connection->close();
            },
            cmd, args);
    }));
}
