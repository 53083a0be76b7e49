#include "server/game/server.h"

#include "engine/core/app.h"

namespace {

// The client asks for something every 10 seconds.
constexpr double silence = 60;
// A player whose connection is back by then was never away.
constexpr double grace = 15;
// Who doesn't read what it is sent is let go of before it fills the memory.
constexpr size_t mostUnsent = 8 << 20;

// A reply is the server's own table at its top: sending writes into it.
Value copyOfTop(const Value& message) {
    const Value copy = Value::of();
    if (const Table* table = message.table()) {
        for (const Value& one : table->list()) copy.add(one);
        for (const Value::Field& one : table->fields()) copy.set(one.key, one.value);
    }
    return copy;
}

} // namespace

GameServer::GameServer(ServerSettings wanted)
    : agent(app().root()->createAgent()), settings(std::move(wanted)), players(settings.file) {
    for (const Command& one : allCommands()) commands_[one.name] = one;
}

GameServer::~GameServer() {
    agent->remove();
    players.save();
}

std::string GameServer::start() {
    std::string error;
    gate_ = network().listen(settings.host, settings.port, error);
    if (gate_) door_ = network().listen(settings.host, 0, error);
    if (!door_) return error;
    agent->onFrame([this](double, double) { accept(); });
    agent->onTimer(1, [this] { sweep(); });
    return "";
}

void GameServer::accept() {
    while (auto socket = gate_->accept()) {
        const auto guest = Connection::newWithAcceptor(jsondata::create(), {}, std::move(socket));
        guest->sendMessage("gate", Value::of({{"host", settings.host}, {"port", door_->port()}}));
        // The guest hangs up on hearing it; who doesn't is shown out.
        agent->after(10, [guest] { guest->close(); });
    }
    while (auto socket = door_->accept()) {
        Connection::Handler handler;
        handler.onRequest = [this](Connection& from, const std::string& cmd, const Value& message,
                                   const std::string&) { onRequest(from, cmd, message); };
        clients_.push_back(std::make_unique<Client>());
        clients_.back()->heardAt = app().time();
        clients_.back()->connection =
            Connection::newWithAcceptor(jsondata::create(), std::move(handler), std::move(socket));
    }
}

// Closed connections go here, a second late at most, never inside their own callbacks.
void GameServer::sweep() {
    for (const auto& one : clients_)
        if (app().time() - one->heardAt > silence || one->connection->unsent() > mostUnsent)
            one->connection->close();
    std::erase_if(clients_, [](const auto& one) { return !one->connection->isOpen(); });
    for (auto& [uid, session] : sessions_) {
        if (!session.there || isOnline(uid)) continue;
        if (session.lostAt == 0) session.lostAt = app().time();
        if (app().time() - session.lostAt < grace) continue;
        session.there = false;
        session.presence = {};
        session.evLeft();
        session.evLeft.clear();
    }
}

void GameServer::onRequest(Connection& connection, const std::string& cmd, const Value& message) {
    for (size_t i = 0; i < clients_.size(); ++i)
        if (clients_[i]->connection.get() == &connection) return answer(*clients_[i], cmd, message);
}

void GameServer::answer(Client& client, const std::string& cmd, const Value& message) {
    const int seqid = message["seqid"].whole();
    if (seqid <= 0) return;
    client.heardAt = app().time();
    const auto found = commands_.find(cmd);
    Player* player = players.find(client.uid);
    const auto refuse = [&](int code) { client.connection->sendResponse(seqid, failed(code)); };
    if (const auto script = scripted.find(cmd); script != scripted.end())
        return client.connection->sendResponse(seqid, copyOfTop(script->second));
    if (found == commands_.end()) return refuse(errors::unknownCommand);
    const Command& command = found->second;
    const bool forAll = command.kind == Command::open || command.kind == Command::enters;
    if (!player && !forAll) return refuse(errors::notLoggedIn);

    if (command.kind != Command::books) {
        running_ = std::make_shared<RequestMemory::Entry>(
            RequestMemory::Entry{message, seqid, client.connection, {}, 0});
    } else {
        RequestMemory& memory = session(client.uid).memory;
        if (const auto known = memory.find(message, seqid, client.connection)) {
            if (!known->reply.isNothing()) reply(*known, known->reply);
            return;
        }
        running_ = memory.add(message, seqid, client.connection);
    }
    const auto entry = running_;
    Request request{*this, client, player, message};
    Value answered = command.run(request);
    if ((command.kind == Command::books || command.kind == Command::enters) && !players.save()) {
        if (command.kind == Command::enters) client.uid.clear();
        answered = failed(errors::notSaved);
    }
    if (!answered.isNothing()) reply(*entry, answered);
}

void GameServer::reply(RequestMemory::Entry& entry, const Value& reply) {
    entry.reply = reply;
    entry.connection->sendResponse(entry.seqid, copyOfTop(reply));
    entry.end = entry.connection->sent();
}

GameServer::Answer GameServer::later() {
    return [this, entry = running_](const Value& answered) {
        if (entry->reply.isNothing()) reply(*entry, answered);
    };
}

Client* GameServer::clientOf(const std::string& uid) const {
    for (const auto& one : clients_)
        if (one->uid == uid && !uid.empty() && one->connection->isOpen()) return one.get();
    return nullptr;
}

void GameServer::letIn(Client& client, const Player& player, bool sameDevice) {
    while (Client* other = clientOf(player.uid)) {
        other->uid.clear();
        if (other == &client) continue;
        if (sameDevice) {
            other->connection->close();
            continue;
        }
        other->connection->sendMessage("kick", {});
        agent->after(1, [old = other->connection] { old->close(); });
    }
    client.uid = player.uid;
    Session& one = session(player.uid);
    one.there = true;
    one.lostAt = 0;
    if (sameDevice)
        one.memory.resumed();
    else
        one.memory = {};
}

void GameServer::push(const std::string& uid, const std::string& cmd, const Value& message) {
    if (Client* client = clientOf(uid)) client->connection->sendMessage(cmd, copyOfTop(message));
}
