// Orders for money, while lines break, phones die and the server is killed: what was paid for comes once.
#include "engine/core/app.h"
#include "engine/net/memory_network.h"
#include "game/base/net_manager.h"
#include "server/game/keys.h"
#include "server/game/orders.h"
#include "server/game/server.h"
#include "tests/support/folder.h"

#include <doctest/doctest.h>

#include <cstdlib>
#include <map>
#include <set>

namespace {
constexpr const char* gems = "16302013";
constexpr int perOrder = 60;

// The store's: by order whether it took the money, and of which the server hasn't heard.
struct Books {
    std::map<std::string, bool> orders;
    std::set<std::string> untold;
};

// Orders, pays most of it, and fetches whatever was paid for, until it is killed.
class Phone {
  public:
    explicit Phone(Books& books) : books_(books), net_({{"127.0.0.1:7710", 1, "", 0}}) {
        const auto goOn = [](const Value&, const NetManager::Continue& next) { next(); };
        net_.evServerStatus.add(goOn);
        net_.evClientVersion.add(goOn);
        net_.connectServer(1, [this] { login(); });
    }

    bool resting = false;

  private:
    void ask(const char* cmd, const Value& args,
             std::function<void(const Value& error, const Value& reply)> f) {
        net_.sendRequest(
            [this, f](const Value& error, const Value& reply) {
                net_.rtAgent->after(app().random.unit() * 0.02, [f, error, reply] { f(error, reply); });
            },
            cmd, args);
    }
    void login() {
        ask("user.loginUserPass", Value::of({{"userName", "ann"}, {"password", "x"}}),
            [this](const Value& error, const Value& reply) {
                if (error.truth()) return void(net_.rtAgent->after(1, [this] { login(); }));
                net_.sid = reply["sid"].text();
                fetch();
            });
    }
    void order() {
        if (resting) return void(net_.rtAgent->after(1, [this] { fetch(); }));
        ask("testpayment.requestRecharge", Value::of({{"rechargeID", gems}, {"channel", "LOGIN"}}),
            [this](const Value&, const Value& reply) {
                const std::string id = reply["data"]["requestId"].text();
                if (!id.empty()) pay(id);
                fetch();
            });
    }
    void pay(const std::string& id) {
        const bool isPaid = app().random.unit() > 0.2;
        if (books_.orders.emplace(id, isPaid).second && isPaid) books_.untold.insert(id);
    }
    void fetch() {
        ask("recharge.checkPlayerOrderList", {}, [this](const Value&, const Value& reply) {
            std::vector<std::string> ids;
            if (const Table* open = reply["paymentOrders"].table())
                for (const Value::Field& one : open->fields())
                    if (one.value["isPaid"].truth()) ids.push_back(one.key.text());
            check(ids);
        });
    }
    void check(std::vector<std::string> ids) {
        if (ids.empty()) return order();
        const std::string id = ids.back();
        ids.pop_back();
        ask("recharge.checkOrder", Value::of({{"cpOrderId", id}}),
            [this, ids](const Value&, const Value&) { check(ids); });
    }

    Books& books_;
    NetManager net_;
};
} // namespace

TEST_CASE("each paid order is delivered exactly once, and no unpaid one ever") {
    const char* wanted = std::getenv("QUORVEL_ORDERS");
    const size_t most = wanted ? static_cast<size_t>(std::atoi(wanted)) : 600;
    TestFolder folder;
    files::setRoots({"build/package", folder.path + "/data"});
    ServerSettings settings;
    settings.file = "data://players.db";
    settings.playMoney = true;
    App app;
    MemoryNetwork net;
    std::unique_ptr<GameServer> server;
    Books books;
    std::unique_ptr<Phone> phone;
    std::string uid;
    const auto startServer = [&] {
        server = nullptr;
        server = std::make_unique<GameServer>(settings);
        REQUIRE(server->start() == "");
        server->players.setFlushing(false);
    };
    startServer();
    {
        const Player& ann = server->players.create(false);
        uid = ann.uid;
        server->players.setName(ann, "account", "ann");
        ann.part("keys").set("password", keys::sealPassword("x"));
        ann.info().set("gem", 0);
        server->players.save();
    }
    const auto storeTells = [&] {
        std::erase_if(books.untold, [&](const std::string& id) { return orderPaid(*server, uid, id); });
    };
    phone = std::make_unique<Phone>(books);
    for (int round = 0; books.orders.size() < most && round < 100000; ++round) {
        net.weather = {0.02 * app.random.unit(), 0, 0.01, 0.05, 0, false};
        app.run(app.random.unit() * 3);
        storeTells();
        switch (app.random.whole(0, 5)) {
        case 0:
            startServer();
            break;
        case 1:
            phone = nullptr;
            phone = std::make_unique<Phone>(books);
            break;
        case 2:
            net.cut();
            break;
        default:
            break;
        }
    }
    net.weather = {};
    phone->resting = true;
    for (int i = 0; i < 10; ++i) storeTells(), app.run(10);
    int paid = 0;
    for (const auto& [id, isPaid] : books.orders) paid += isPaid;
    const Player& ann = *server->players.find(uid);
    CHECK(ann.info()["gem"].whole() == (paid + 1) * perOrder); // twice as many the first time
    for (const Value::Field& left : ann.part("orders").table()->fields())
        CHECK(!left.value["isPaid"].truth());
    MESSAGE(books.orders.size(), " orders, ", paid, " paid");
    phone = nullptr;
}
