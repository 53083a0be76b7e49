/*
 * Chooses a server and opens two kinds of connection to it. asyncGate waits for a single message
 * from the server's gate and then closes, while asyncConnector leaves its connection open and
 * passes requests and disconnects on as the pool's events. Both take the name to be proven from
 * the server selected at the time of the call.
 */
#include "framework/log/log_manager.h"
#include "framework/net/connection.h"
#include "game/base/net_manager.h"

// Who owns thousands of things hears of them all at once.
static constexpr size_t largestAnswer = 4 << 20;

void BasePool::selectServer(int index) {
    // Servers count from 1. An index that doesn't exist selects the first server, and the
    // difference between the two is what brings on the log line.
    selected_ = hasServer(index) ? index : 1;
    if (selected_ != index) print(Category::LAUNCHER, Level::ERROR, "服务器不存在！！！ ", index);
}

const ServerEntry& BasePool::getServer(int index) const {
    // Static because a reference to it is returned for an unknown index.
    static const ServerEntry nowhere;
    return hasServer(index) ? servers_[static_cast<size_t>(index) - 1] : nowhere;
}

Handle BasePool::asyncGate(Callback callback) {
    // The gate says one thing and is done: whatever comes first ends the attempt, and only once.
    struct Attempt final : Cancellable {
        void cancel() override {
            // The callback goes first, so nothing that the closing sets off can reach the caller.
            // The exchange empties connection before close(), so a nested call finds null and
            // doesn't close it again.
            callback = nullptr;
            connect.cancel();
            if (auto gone = std::exchange(connection, nullptr)) gone->close();
        }
        void end(const Value& error, const Value& message) {
            // Taken out before cancel() would drop it, and called last, when the connection is
            // already closed. A later end(), as from the disconnect after an answer, finds it
            // empty and tells nobody.
            const Callback tell = std::exchange(callback, nullptr);
            cancel();
            if (tell) tell(error, message);
        }
        Callback callback;
        Handle connect;
        std::shared_ptr<Connection> connection;
    };
    auto attempt = std::make_shared<Attempt>();
    attempt->callback = std::move(callback);

    Connection::Args args;
    args.address = getCurServer().gate;
    args.name = getCurServer().provenName();
    args.protocol = jsondata::create();
    // The handlers share ownership of the attempt, which therefore outlives this function.
    args.handler.onRequest = [attempt](Connection&, const std::string&, const Value& message,
                                       const std::string&) { attempt->end(message["err"], message); };
    args.handler.onDisconnect = [attempt](Connection&) { attempt->end("get is disconnect!!!", {}); };
    attempt->connect = Connection::asyncConnect(
        std::move(args), [attempt](const std::string& error, const std::shared_ptr<Connection>& connection) {
            attempt->connection = connection;
            if (!error.empty()) attempt->end(error, {});
        });
    return Handle(attempt);
}

Handle BasePool::asyncConnector(const std::string& host, int port, Opened callback) {
    Connection::Args args;
    args.host = host;
    args.port = port;
    args.name = getCurServer().provenName();
    args.protocol = jsondata::create(largestAnswer);
    // These handlers hold a bare this, so the pool has to outlive the connection.
    args.handler.onDisconnect = [this](Connection& connection) { evOnDisconnect(connection); };
    args.handler.onRequest = [this](Connection&, const std::string&, const Value& message,
                                    const std::string&) { evOnRequest(message); };
    return Connection::asyncConnect(
        std::move(args), [callback = std::move(callback)](const std::string& error,
                                                          const std::shared_ptr<Connection>& connection) {
            // The order of the arguments is turned round here, and an error always comes with a
            // null connection.
            callback(error.empty() ? connection : nullptr, error);
        });
}
