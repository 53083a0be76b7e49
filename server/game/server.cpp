#include "server/game/server.h"

#include "engine/core/app.h"

namespace {

// The client asks for something every 10 seconds.
constexpr double silence = 60;
// A player whose connection is back by then was never away.
constexpr double grace = 15;
// Who doesn't read what it is sent is let go of before it fills the memory.
constexpr size_t mostUnsent = 8 << 20;

} // namespace

Value copyOfTop(const Value& message) {
    const Value copy = Value::of();
    if (const Table* table = message.table()) {
        for (const Value& one : table->list()) copy.add(one);
        for (const Value::Field& one : table->fields()) copy.set(one.key, one.value);
    }
    return copy;
}

GameServer::GameServer(ServerSettings wanted)
    : agent(app().root()->createAgent()), settings(std::move(wanted)), players(settings.file) {
    for (const Feature& feature : allFeatures())
        for (const Command& one : feature.commands) commands_[one.name] = one;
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
        Client& client = *clients_.emplace_back(std::make_unique<Client>());
        Connection::Handler handler;
        handler.onRequest = [this, &client](Connection&, const std::string& cmd, const Value& message,
                                            const std::string&) { answer(client, cmd, message); };
        handler.onDisconnect = [this](Connection&) { agent->nextTick([this] { sweep(); }); };
        client.heardAt = app().time();
        client.connection =
            Connection::newWithAcceptor(jsondata::create(), std::move(handler), std::move(socket));
    }
}

// Closed connections go here, never inside their own callbacks.
void GameServer::sweep() {
    for (const auto& one : clients_) {
        if (app().time() - one->heardAt > silence || one->connection->unsent() > mostUnsent)
            one->connection->close();
        if (!one->connection->isOpen()) lose(*one);
    }
    std::erase_if(clients_, [](const auto& one) { return !one->connection->isOpen(); });
    for (auto& [uid, session] : sessions_) {
        if (!session.there || session.client || app().time() - session.lostAt < grace) continue;
        session.there = false;
        session.presence = {};
        session.evLeft();
        session.evLeft.clear();
    }
}

// Parts the player from a connection that has ended, or that another one follows.
void GameServer::lose(Client& client) {
    if (client.uid.empty()) return;
    Session& one = session(std::exchange(client.uid, ""));
    one.client = nullptr;
    one.lostAt = app().time();
    one.evLost();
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

bool GameServer::isOnline(const std::string& uid) const {
    const auto found = sessions_.find(uid);
    return found != sessions_.end() && found->second.client && found->second.client->connection->isOpen();
}

void GameServer::letIn(Client& client, const Player& player, bool sameDevice) {
    Session& one = session(player.uid);
    if (client.uid != player.uid) lose(client);
    if (Client* other = one.client; other && other != &client) {
        lose(*other);
        if (sameDevice) {
            other->connection->close();
        } else {
            other->connection->sendMessage("kick", {});
            agent->after(1, [old = other->connection] { old->close(); });
        }
    }
    client.uid = player.uid;
    const bool back = one.there && !one.client;
    one.there = true;
    one.client = &client;
    if (sameDevice)
        one.memory.resumed();
    else
        one.memory = {};
    if (back) one.evBack();
    for (const Feature& feature : allFeatures())
        if (feature.entered && !sameDevice) feature.entered(*this, player);
}

void GameServer::push(const std::string& uid, const std::string& cmd, const Value& message) {
    if (isOnline(uid)) session(uid).client->connection->sendMessage(cmd, copyOfTop(message));
}
