// Two players who do nothing but book, and a book of what they were told: whatever happens to their server, to the
// line and to themselves, nothing may be lost or done twice.
#pragma once

#include "engine/core/app.h"
#include "game/base/net_manager.h"
#include "server/game/keys.h"
#include "server/game/server.h"

#include <functional>
#include <map>
#include <set>
#include <string>

namespace torture {

constexpr const char* names[] = {"ann", "ben"};
constexpr int chips = 1000000; // that each begins with

// Gives one of the player's chips to the other and notes the number of that gift.
inline Value give(Request& request) {
    Players& players = request.server.players;
    const Player &from = *request.player, *to = players.named("account", request.args["to"].text());
    if (!to) return failed(errors::badArguments);
    from.part("gifts").add(Value::of({{"number", request.args["number"]}}));
    from.info().set("chip", from.info()["chip"].whole() - 1);
    to->info().set("chip", to->info()["chip"].whole() + 1);
    return withData(Value::of({{"count", from.part("gifts").size()}}));
}

inline void prepare(GameServer& server) {
    server.add({.commands = {{"torture.give", give}}});
    for (const char* name : names) {
        if (server.players.named("account", name)) continue;
        const Player& player = server.players.create(false);
        server.players.setName(player, "account", name);
        player.part("keys").set("password", keys::sealPassword("x"));
        player.info().set("chip", chips);
    }
    server.players.save();
}

// What one player knows of the gifts: by number, what became of them.
struct Book {
    enum State { asked, done, refused };
    std::map<int, State> gifts;
};

class Booker {
  public:
    // `note` hears of each gift before it is asked for and after it was answered.
    using Note = std::function<void(int number, Book::State state)>;

    Booker(int who, const std::string& gate, int firstNumber, Note note)
        : who_(who), number_(firstNumber), note_(std::move(note)), net_({{gate, 1, "", 0}}) {
        const auto goOn = [](const Value&, const NetManager::Continue& next) { next(); };
        net_.evServerStatus.add(goOn);
        net_.evClientVersion.add(goOn);
        net_.connectServer(1, [this] { login(); });
    }

    double heardAt = 0; // app time of the last answer
    bool resting = false;

  private:
    void login() {
        net_.sendRequest(
            [this](const Value& error, const Value& reply) {
                if (error.truth()) return void(net_.rtAgent->after(1, [this] { login(); }));
                net_.sid = reply["sid"].text();
                give();
            },
            "user.loginUserPass", Value::of({{"userName", names[who_]}, {"password", "x"}}));
    }
    void give() {
        if (resting) return;
        const int number = number_++;
        note_(number, Book::asked);
        net_.sendRequest(
            [this, number](const Value& error, const Value&) {
                heardAt = app().time();
                // Given up after a long silence: nobody knows.
                if (!error.isText()) note_(number, error.truth() ? Book::refused : Book::done);
                net_.rtAgent->after(app().random.unit() * 0.05, [this] { give(); });
            },
            "torture.give", Value::of({{"number", number}, {"to", names[1 - who_]}}));
    }

    const int who_;
    int number_;
    const Note note_;
    NetManager net_;
};

// What is wrong between the players' books and the server's; empty when nothing is.
inline std::string compare(Players& players, const Book (&books)[2]) {
    std::string wrong;
    int given[2] = {};
    for (const int who : {0, 1}) {
        std::set<int> kept;
        for (const Value& gift : players.named("account", names[who])->part("gifts").table()->list()) {
            const int number = gift["number"].whole();
            const auto known = books[who].gifts.find(number);
            if (!kept.insert(number).second) wrong += " doubled:" + std::to_string(number);
            if (known == books[who].gifts.end() || known->second == Book::refused)
                wrong += " unasked:" + std::to_string(number);
            ++given[who];
        }
        for (const auto& [number, state] : books[who].gifts)
            if (state == Book::done && !kept.count(number)) wrong += " lost:" + std::to_string(number);
    }
    for (const int who : {0, 1}) {
        const int has = players.named("account", names[who])->info()["chip"].whole();
        if (has != chips - given[who] + given[1 - who]) wrong += std::string(" chips of ") + names[who];
    }
    return wrong;
}

} // namespace torture
