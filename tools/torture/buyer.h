// A player who orders goods for money, pays for most of it, and fetches what was paid for: whatever happens to the
// server, to the line and to the phone, each paid order comes once, and no other ever.
#pragma once

#include "engine/core/app.h"
#include "game/base/net_manager.h"
#include "server/game/keys.h"
#include "server/game/server.h"

#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

namespace torture {

constexpr const char* buyers[] = {"ann", "ben", "cat", "dan", "eve", "fay", "gus", "hal"};
constexpr const char* soldGems = "16302013";
constexpr int gemsOfOrder = 60; // and as many again the first time

inline void addBuyer(GameServer& server, const std::string& name) {
    if (server.players.named("account", name)) return;
    const Player& player = server.players.create(false);
    server.players.setName(player, "account", name);
    player.part("keys").set("password", keys::sealPassword("x"));
    player.info().set("gem", 0);
    server.players.save();
}

// What the store and the phones have written down.
struct Orders {
    std::map<std::string, bool> paid;      // by order, of one player: whether the store took the money
    std::map<std::string, int> deliveries; // that a phone has heard of
};

// What is wrong between these books and the server's; empty when nothing is.
inline std::string compare(Players& players, const std::string& name, const Orders& orders) {
    const Player& player = *players.named("account", name);
    std::string wrong;
    int count = 0;
    for (const auto& [id, isPaid] : orders.paid) count += isPaid;
    const int gems = player.info()["gem"].whole();
    if (const int due = count ? (count + 1) * gemsOfOrder : 0; gems != due)
        wrong += " " + name + " has " + std::to_string(gems) + " gems in place of " + std::to_string(due);
    for (const Value::Field& left : player.part("orders").table()->fields())
        if (left.value["isPaid"].truth()) wrong += " undelivered:" + left.key.text();
    for (const auto& [id, times] : orders.deliveries) {
        const auto known = orders.paid.find(id);
        if (times > 1) wrong += " doubled:" + id;
        if (known == orders.paid.end() || !known->second) wrong += " unpaid:" + id;
    }
    return wrong;
}

class Buyer {
  public:
    // `pay` is the store's window: true when it has taken the money for that order. `delivered` hears what came.
    Buyer(std::string name, const std::string& gate, std::function<bool(const std::string& id)> pay,
          std::function<void(const std::string& id)> delivered)
        : name_(std::move(name)), pay_(std::move(pay)), delivered_(std::move(delivered)),
          net_({{gate, 1, "", 0}}) {
        const auto goOn = [](const Value&, const NetManager::Continue& next) { next(); };
        net_.evServerStatus.add(goOn);
        net_.evClientVersion.add(goOn);
        net_.connectServer(1, [this] { login(); });
    }

    double heardAt = 0;   // app time of the last answer
    bool resting = false; // orders nothing more

  private:
    static constexpr int notConfirmed = 250403; // an error
    static constexpr double pause = 0.1;

    void ask(const char* cmd, const Value& args,
             std::function<void(const Value& error, const Value& reply)> f) {
        net_.sendRequest(
            [this, f](const Value& error, const Value& reply) {
                heardAt = app().time();
                net_.rtAgent->after(app().random.unit() * 0.02, [f, error, reply] { f(error, reply); });
            },
            cmd, args);
    }
    void login() {
        ask("user.loginUserPass", Value::of({{"userName", name_}, {"password", "x"}}),
            [this](const Value& error, const Value& reply) {
                if (error.truth()) return void(net_.rtAgent->after(1, [this] { login(); }));
                net_.sid = reply["sid"].text();
                fetch();
            });
    }
    // As the lobby does when the player comes in.
    void fetch() {
        ask("recharge.checkPlayerOrderList", {}, [this](const Value&, const Value& reply) {
            std::vector<std::string> ids;
            if (const Table* open = reply["paymentOrders"].table())
                for (const Value::Field& one : open->fields())
                    if (one.value["isPaid"].truth()) ids.push_back(one.key.text());
            check(ids, [this] { order(); });
        });
    }
    void check(std::vector<std::string> ids, std::function<void()> done) {
        if (ids.empty()) return done();
        const std::string id = ids.back();
        ask("recharge.checkOrder", Value::of({{"cpOrderId", id}}),
            [this, ids, id, done](const Value& error, const Value& reply) mutable {
                if (reply["paymentOrder"].isTable()) delivered_(id);
                // The server hears of the payment a little later.
                if (error.whole() != notConfirmed) ids.pop_back();
                net_.rtAgent->after(error.truth() ? pause : 0, [this, ids, done] { check(ids, done); });
            });
    }
    void order() {
        if (resting) return void(net_.rtAgent->after(1, [this] { fetch(); }));
        ask("testpayment.requestRecharge", Value::of({{"rechargeID", soldGems}, {"channel", "LOGIN"}}),
            [this](const Value&, const Value& reply) {
                const std::string id = reply["data"]["requestId"].text();
                if (id.empty() || !pay_(id)) return order();
                check({id}, [this] { order(); });
            });
    }

    const std::string name_;
    const std::function<bool(const std::string& id)> pay_;
    const std::function<void(const std::string& id)> delivered_;
    NetManager net_;
};

} // namespace torture
