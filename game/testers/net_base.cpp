#include "game/testers/net_base.h"

#include "engine/core/json.h"
#include "engine/core/number.h"
#include "framework/log/log_manager.h"
#include "framework/log/secrets.h"
#include "framework/net/connection.h"

#include <cstdlib>

namespace {
constexpr int lost = 1001; // "the network has gone"
constexpr const char* byWifi = "wifi";
} // namespace

NetBase::NetBase() {
    std::vector<ServerEntry> servers;
    const BasePool& known = netManager().base_pool;
    for (int i = 1; i <= known.getServerCount(); ++i) servers.push_back(known.getServer(i));
    pool_.setServers(std::move(servers));
    pool_.selectServer(known.getCurServer().zone);
    on(pool_.evOnDisconnect, [this](Connection& connection) {
        if (&connection != connection_.get()) return;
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
            opening_ = own(pool_.asyncConnector(gate["host"].text(), std::atoi(written(gate["port"]).c_str()),
                                                callback));
        })));
}

void NetBase::testConnect(BasePool::Opened callback) {
    closeConnection();
    asyncConnect(bound([this, callback = std::move(callback)](const std::shared_ptr<Connection>& connection,
                                                              const std::string& error) {
        connection_ = connection;
        if (connection)
            beat_ = own(netManager().rtAgent->onTimer(1, [this] {
                connection_->sendRequest(bound([this](const Value&) { evHeartBeat({}, byWifi); }),
                                         "conn.getVersion", Value::of());
            }));
        callback(connection, error);
    }));
}

void NetBase::closeConnection() {
    opening_.cancel();
    if (connection_) connection_->close(); // evHeartBeat tells
}

void NetBase::ask(const std::string& cmd, const Value& args) {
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
