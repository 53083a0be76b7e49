#include "server/game/server.h"

#include "engine/core/app.h"
#include "engine/core/tabletext.h"
#include "server/game/handshake.h"
#include "server/game/keys.h"
#include "server/game/rewards.h"
#include "server/game/tally.h"

#include <algorithm>

namespace {

// The client asks for something every 10 seconds.
constexpr double silence = 60;
// The game asks as soon as it is connected: who says nothing at all for so long only takes a place.
constexpr double firstWord = 10;
// A player whose connection is back by then was never away.
constexpr double grace = 15;
// Who doesn't read what it is sent is let go of before it fills the memory.
constexpr size_t mostUnsent = 8 << 20;
// So many of them from one household may be on their way to log in.
constexpr size_t mostStrangers = 200;
constexpr const char *crowded = "were too many at once from one address",
                     *full = "found no place (--players says how many there are)";
// Who waits and is called, in a second: each comes back on another line.
constexpr size_t mostCalled = 50;
// What they may ask until then.
constexpr std::string_view outside[] = {"conn.getServiceStatus", "conn.getLoginNotice", "conn.p"};
// Requests of one connection that are looked at in a frame: whoever sends a heap of them holds up nobody else.
constexpr int mostAtOnce = 50;
// After a change that the disk had no room for.
constexpr double singly = 60;
// Requests of one player that are not answered yet.
constexpr size_t mostOpen = 100;

// Takes what the value holds from what it may hold, and gives up below 0.
void weigh(const Value& value, int& left) {
    left -= 64 + static_cast<int>(std::min<size_t>(value.text().size(), 1 << 20));
    const Table* table = value.table();
    if (!table) return;
    for (size_t i = 0; i < table->list().size() && left >= 0; ++i) weigh(table->list()[i], left);
    for (size_t i = 0; i < table->fields().size() && left >= 0; ++i) {
        weigh(table->fields()[i].key, left);
        weigh(table->fields()[i].value, left);
    }
}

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
    for (const Feature& feature : allFeatures()) add(feature);
}

GameServer::~GameServer() {
    agent->remove();
    worker_ = nullptr;
    players.save();
}

void GameServer::add(const Feature& feature) {
    for (const Command& one : feature.commands) commands_[one.name] = one;
}

std::string GameServer::start() {
    std::string error = players.error();
    if (!error.empty()) return error;
    if (settings.threads) worker_ = std::make_unique<Worker>();
    gate_ = network().listen(settings.host, settings.port, error);
    if (gate_) door_ = network().listen(settings.host, settings.playPort, error);
    if (!door_)
        return settings.host + ":" + std::to_string(gate_ ? settings.playPort : settings.port) + ": " + error;
    agent->onFrame([this](double, double) {
        accept();
        if (worker_) worker_->collect();
        nextSlow();
        commit();
        players.letGo();
    });
    agent->onTimer(1, [this] { sweep(); });
    agent->onTimer(60, [this] { tidy(); });
    return "";
}

std::unique_ptr<Socket> GameServer::greet(std::unique_ptr<Socket> socket) {
    if (!settings.identity) return socket;
    return watchHandshake(std::move(socket), settings.identity,
                          [tally = keep<Tally>().weak_from_this()](const std::string& reason) {
                              if (const auto kept = tally.lock()) kept->add(reason);
                          });
}

void GameServer::accept() {
    while (auto socket = gate_->accept()) {
        const std::string peer = socket->peer();
        std::erase_if(guests_, [](const Guest& one) { return !one.connection->isOpen(); });
        const auto others = static_cast<size_t>(std::count_if(
            guests_.begin(), guests_.end(), [&](const Guest& one) { return one.peer == peer; }));
        if (!peer.empty() && others >= mostStrangers) {
            keep<Tally>().add(crowded);
            continue;
        }
        const auto guest = Connection::newWithAcceptor(jsondata::create(), {}, greet(std::move(socket)));
        guest->sendMessage("gate",
                           Value::of({{"host", settings.address.empty() ? settings.host : settings.address},
                                      {"port", door_->port()}}));
        // The guest hangs up on hearing it; who doesn't is shown out.
        agent->after(firstWord, [guest] { guest->close(); });
        guests_.push_back({guest, peer});
    }
    while (auto socket = door_->accept()) {
        const std::string peer = socket->peer();
        const auto strangers =
            static_cast<size_t>(std::count_if(clients_.begin(), clients_.end(), [&](const auto& one) {
                return !peer.empty() && one->peer == peer && one->uid.empty() && one->connection->isOpen();
            }));
        const char* const obstacle = strangers >= mostStrangers ? crowded : obstacleFor(peer);
        if (obstacle) keep<Tally>().add(obstacle);
        if (strangers >= mostStrangers || clients_.size() >= 2 * settings.places) continue;
        Client& client = *clients_.emplace_back(std::make_unique<Client>());
        client.waits = obstacle != nullptr;
        Connection::Handler handler;
        handler.onRequest = [this, &client](Connection&, const std::string& cmd, const Value& message,
                                            const std::string&) { answer(client, cmd, message); };
        handler.onDisconnect = [this](Connection&) { agent->nextTick([this] { dropClosed(); }); };
        client.heardAt = app().time();
        client.peer = peer;
        client.connection =
            Connection::newWithAcceptor(jsondata::create(), std::move(handler), greet(std::move(socket)));
        client.connection->buffed = true;
        client.connection->mostMessages = mostAtOnce;
    }
}

// Why there is no place for one more from there. A school or a whole town may share an address, and still leaves half
// of the places to the others.
const char* GameServer::obstacleFor(const std::string& peer, size_t coming) const {
    size_t all = coming, neighbours = coming; // at worst
    for (const auto& one : clients_) {
        if (one->waits || !one->connection->isOpen()) continue;
        ++all;
        neighbours += !peer.empty() && one->peer == peer;
    }
    if (all >= settings.places) return full;
    return neighbours >= (settings.places + 1) / 2 ? crowded : nullptr;
}

// Who has waited longest comes again when the line is closed, and is let in. The places of players whose line has just
// broken are kept for them.
void GameServer::callNext() {
    if (status != "online") return;
    std::set<std::string> crowds;
    size_t called = 0;
    for (const auto& one : clients_) {
        if (!one->waits || !one->connection->isOpen() || crowds.count(one->peer)) continue;
        const char* const obstacle = obstacleFor(one->peer, away_.size() + called);
        if (obstacle == full || called == mostCalled) return;
        if (obstacle) {
            crowds.insert(one->peer);
            continue;
        }
        one->connection->close();
        ++called;
    }
}

// What a frame has changed, by requests and by timers, is on the disk before a word of it leaves.
bool GameServer::commit(bool isOneRequest) {
    const bool isSaved = players.save() && !players.hasFailed();
    if (!isSaved) takeBack(isOneRequest);
    replies_.clear();
    for (const Value& news : std::exchange(announcements_, {}))
        for (const auto& one : sessions_)
            if (isSaved) push(one.first, "broadcast", news);
    for (const auto& one : clients_) one->connection->flush();
    evCommit(isSaved);
    return isSaved;
}

bool GameServer::apart(const std::function<void()>& change) {
    commit();
    change();
    const bool isSaved = commit(true);
    if (isSaved && running_) players.begin(); // its answer may be all that is left to save
    return isSaved;
}

// Nothing of it has happened, so nobody hears of it. One request is refused; after a whole frame those who would have
// heard something come back on another line, and are told how everything stands.
void GameServer::takeBack(bool isOneRequest) {
    players.hasFailed();
    singlyUntil_ = app().time() + singly;
    for (const Reply& one : replies_)
        if (one.number > 0 && !one.isRefusal) session(one.uid).memory.forget(one.number);
    for (const auto& one : clients_) {
        if (!one->connection->isWaiting()) continue;
        one->connection->takeBack();
        if (!isOneRequest) one->connection->close();
    }
    if (!isOneRequest) return;
    // Who loses a line may have something else answered by that.
    for (const Reply& one : std::exchange(replies_, {})) {
        const auto connection = one.connection.lock();
        if (!connection) continue;
        if (Client* client = one.enters ? clientOf(*connection) : nullptr) lose(*client);
        connection->sendResponse(one.seqid, failed(errors::notSaved));
    }
}

void GameServer::sweep() {
    players.backUp(settings.threads);
    // A phone may look at everybody there is.
    if (players.kept() > 2 * (settings.places + clients_.size())) players.tidy();
    for (const auto& one : clients_) {
        const double patience = one->lastSeqid == 0 ? firstWord : silence;
        if (app().time() - one->heardAt > patience || one->connection->unsent() > mostUnsent)
            one->connection->close();
    }
    callNext();
    dropClosed();
    for (const std::string& uid : std::set<std::string>(away_)) {
        Session& one = session(uid);
        if (!one.client && app().time() - one.lostAt < grace) continue;
        away_.erase(uid);
        if (one.client || !std::exchange(one.there, false)) continue;
        one.presence = {};
        one.evLeft();
        one.evLeft.clear();
    }
}

// Closed connections go here, never inside their own callbacks.
void GameServer::dropClosed() {
    for (size_t i = 0; i < clients_.size(); ++i)
        if (!clients_[i]->connection->isOpen()) lose(*clients_[i]);
    std::erase_if(clients_, [](const auto& one) { return !one->connection->isOpen(); });
}

// What was answered to who has left is on the disk.
void GameServer::tidy() {
    players.tidy();
    std::erase_if(sessions_, [](const auto& one) {
        const Session& session = one.second;
        return !session.there && !session.client && session.evLost.empty();
    });
}

// Parts the player from a connection that has ended, or that another one follows.
void GameServer::lose(Client& client) {
    if (client.uid.empty()) return;
    const std::string uid = std::exchange(client.uid, "");
    Session& one = session(uid);
    one.client = nullptr;
    one.lostAt = app().time();
    away_.insert(uid);
    one.evLost();
}

void GameServer::answer(Client& client, const std::string& cmd, const Value& message) {
    const int seqid = message["seqid"].whole();
    if (seqid <= client.lastSeqid) return;
    client.lastSeqid = seqid;
    client.heardAt = app().time();
    const auto refuse = [&](int code) { client.connection->sendResponse(seqid, failed(code)); };
    if (const auto script = scripted.find(cmd); script != scripted.end()) {
        if (!script->second.isNothing()) client.connection->sendResponse(seqid, copyOfTop(script->second));
        return;
    }
    const auto found = commands_.find(cmd);
    if (found == commands_.end()) return refuse(errors::unknownCommand);
    if (client.waits && !std::count(std::begin(outside), std::end(outside), cmd))
        return refuse(errors::notLoggedIn);
    const Command& command = found->second;
    int left = command.most;
    weigh(message, left);
    if (left < 0) return refuse(errors::tooMuch);
    // Before anybody is looked for: references end where there is no room.
    const bool isAlone = app().time() < singlyUntil_;
    if (isAlone) commit();
    Player* player = players.find(client.uid);
    if (!player && command.kind != Command::open && command.kind != Command::enters)
        return refuse(errors::notLoggedIn);

    const auto entry = std::make_shared<RequestMemory::Entry>();
    entry->seqid = seqid;
    entry->connection = client.connection;
    entry->enters = command.kind == Command::enters;
    const int64_t number = message["askId"].whole();
    if (command.kind == Command::books && number > 0) {
        RequestMemory& memory = session(client.uid).memory;
        const auto known = memory.find(number);
        const std::string reply = known ? known->reply : players.keptReply(client.uid, number);
        if (!reply.empty()) {
            std::string error;
            client.connection->sendResponse(seqid, evalTable(reply, error));
            // It tells what the player had then; a cup may have cost its fee since.
            if (player) push(player->uid, "play.totals", withTotals(*player));
            tellAll(client.uid); // what it began may have ended since, or with the server that gave it
            return;
        }
        if (known) { // still at work: the answer will take the new way
            known->seqid = seqid;
            known->connection = client.connection;
            return;
        }
        if (memory.size() >= mostOpen) return refuse(errors::tooMuch);
        entry->uid = client.uid;
        entry->number = number;
        entry->confirmed = message["answered"].whole();
        memory.add(entry);
    }
    Request request{*this, client, player, message};
    run(command, request, entry);
    if (isAlone) commit(true);
}

void GameServer::run(const Command& command, Request& request,
                     const std::shared_ptr<RequestMemory::Entry>& entry) {
    running_ = entry;
    const Value answered = command.run(request);
    running_ = nullptr;
    if (!answered.isNothing()) reply(*entry, answered);
}

// What the request has changed and the memory that it was done are saved together.
void GameServer::reply(RequestMemory::Entry& entry, const Value& reply) {
    const auto connection = std::exchange(entry.connection, nullptr);
    if (entry.number > 0) {
        const std::string text = stringize(reply);
        players.keepReply({entry.uid, entry.number, entry.confirmed, text});
        session(entry.uid).memory.answered(entry, text);
    }
    replies_.push_back({connection, entry.seqid, entry.uid, entry.number, entry.enters,
                        reply["err"].whole() == errors::notSaved});
    connection->sendResponse(entry.seqid, copyOfTop(reply));
}

GameServer::Answer GameServer::later() {
    running_->isLate = true;
    return [this, entry = running_](const Value& answered) {
        if (entry->connection) reply(*entry, answered);
    };
}

void GameServer::keepAnswers(const std::string& uid) {
    for (const auto& [number, one] : session(uid).memory.entries())
        if (one->isLate && !one->reply.empty()) players.keepReply({uid, number, one->confirmed, one->reply});
}

// One at a time for each connection, and households take turns: a school's pupils all come in, and whoever sends a heap
// of guesses keeps nobody else waiting. What a line waits with goes with it.
Value GameServer::slowly(Request& request, std::function<std::string()> work, Result then) {
    if (!worker_) return then(request, work());
    Client& asking = request.client;
    if (asking.busy) return failed(errors::tooMuch);
    asking.busy = true;
    asking.turn = turn_ + 1 + std::count_if(clients_.begin(), clients_.end(), [&](const auto& one) {
                      return one->slow && one->peer == asking.peer;
                  });
    const auto result = std::make_shared<std::string>();
    asking.slow = [this, result, work = std::move(work), then = std::move(then), args = request.args,
                   answer = later(), connection = asking.connection] {
        worker_->add([result, work] { *result = work(); },
                     [this, result, then, args, answer, connection] {
                         Client* client = clientOf(*connection);
                         if (!client) return;
                         client->busy = false;
                         Request again{*this, *client, nullptr, args};
                         answer(then(again, *result));
                     });
    };
    return {};
}

// One waits behind the one that is being done, so that the thread never does.
void GameServer::nextSlow() {
    if (!worker_ || worker_->waiting() > 0) return;
    Client* next = nullptr;
    for (const auto& one : clients_)
        if (one->slow && (!next || one->turn < next->turn)) next = one.get();
    if (!next) return;
    turn_ = next->turn;
    std::exchange(next->slow, nullptr)();
}

Client* GameServer::clientOf(const Connection& connection) const {
    for (const auto& one : clients_)
        if (one->connection.get() == &connection) return one.get();
    return nullptr;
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
    const bool isNew = !sameDevice || !one.there;
    one.there = true;
    one.client = &client;
    if (!sameDevice) {
        one.logins = ++logins_;
        one.memory.clear();
        players.forgetReplies(player.uid);
    }
    for (const Feature& feature : allFeatures())
        if (feature.entered && isNew) feature.entered(*this, player);
    // Behind the answer. Who has logged in asks for the player first, and is told then.
    if (sameDevice) agent->nextTick([this, uid = player.uid] { tellAll(uid); });
}

void GameServer::tellAll(const std::string& uid) {
    const Player* player = players.find(uid);
    for (const Feature& feature : allFeatures())
        if (feature.tell && player) feature.tell(*this, *player);
}

// After the answer to the request, which is saved first.
void GameServer::announce(const Player& player, const std::string& broadcastId) {
    announcements_.push_back(
        withData(Value::of({{"id", broadcastId}, {"nickname", player.info()["nickname"]}})));
}

void GameServer::push(const std::string& uid, const std::string& cmd, const Value& message) {
    if (isOnline(uid)) session(uid).client->connection->sendMessage(cmd, copyOfTop(message));
}
