#include "bare_phone.h"
#include "engine/io/files.h"
#include "engine/net/memory_network.h"
#include "server/game/leagues.h"
#include "tests/support/folder.h"

#include <doctest/doctest.h>

#include <filesystem>
#include <map>
#include <set>

namespace {

// A Saturday at noon, for whoever lives near Greenwich: all cups are open.
constexpr double noon = 1'800'100'800;
constexpr int fee = 500;

struct Hall {
    explicit Hall(bool isKept = false) : isKept(isKept) {
        app.setWallTime(noon);
        start();
    }
    void start() {
        ServerSettings settings;
        if (isKept) settings.file = "data://players.db";
        files::setRoots({"build/package", files::roots().data});
        server = std::make_unique<GameServer>(settings);
        REQUIRE(server->start() == "");
        if (isKept) server->players.setFlushing(false);
    }
    // Whatever it hasn't saved is lost.
    void kill() {
        const std::string data = files::roots().data, copy = folder.path + "/copy";
        std::filesystem::remove_all(copy);
        std::filesystem::copy(data, copy);
        server.reset();
        std::filesystem::remove_all(data);
        std::filesystem::rename(copy, data);
        start();
    }

    TestFolder folder;
    App app;
    MemoryNetwork net;
    std::unique_ptr<GameServer> server;
    bool isKept;

    Value part(const BarePhone& phone) { return server->players.find(phone.uid)->part("league"); }
    double chips(const BarePhone& phone) { return server->players.find(phone.uid)->info()["chip"].number(); }
    Room* room(const BarePhone& phone) {
        Battle* battle = server->keep<Battles>().last(phone.uid);
        return battle && !battle->room->isOver() ? battle->room.get() : nullptr;
    }
    int enrol(BarePhone& phone, int mode = 1) {
        int result = -1;
        phone.ask("play.applyLeague", Value::of({{"room", 8}, {"id", mode}}),
                  [&](const Value& reply) { result = reply["err"].whole(); });
        app.run(0.3);
        return result;
    }
    void atBracket(BarePhone& phone) {
        phone.ask("friend.statusFriend", Value::of({{"type", "leagueGame"}}));
    }
    bool await(double seconds, const std::function<bool()>& holds) {
        for (double waited = 0; waited < seconds; waited += 0.5) {
            if (holds()) return true;
            app.run(0.5);
        }
        return holds();
    }
};

// What a player's chips must come to, told from what is kept of the leagues.
struct Ledger {
    double chips = 3000;
    std::string league;
    double since = 0; // when it was first seen
    bool isPaid = false;

    // Gives the prize, if it has come since the last time.
    double follow(const Value& now, double has, double time, double killedAt) {
        double prize = 0;
        if (now["id"].text() != league) {
            // Whoever had no end of it has quit, or was paid back by a later server that knew nothing of it.
            if (!league.empty() && !isPaid && since < killedAt && has == chips + fee) chips += fee;
            league = now["id"].text();
            isPaid = false;
            since = time;
            if (!league.empty()) chips -= fee;
        }
        if (now["reward"].isTable() && !isPaid) {
            isPaid = true;
            for (const Value& one : now["reward"]["reward"].table()->list()) prize += one["num"].number();
            chips += prize;
        }
        return prize;
    }
};

} // namespace

TEST_CASE("a league is won by one player, and each fee and prize is booked once, whatever happens") {
    Hall hall(true);
    const char* const many = std::getenv("QUORVEL_LEAGUES");
    const size_t wanted = many ? static_cast<size_t>(std::atoi(many)) : 3;
    Random dice(wanted);
    std::vector<std::unique_ptr<BarePhone>> phones;
    for (int i = 0; i < (many ? 18 : 5); ++i) phones.push_back(std::make_unique<BarePhone>());
    hall.app.run(1);

    std::vector<Ledger> ledgers(phones.size());
    std::map<std::string, std::set<int>> winners; // by league
    std::map<std::string, int> cups;
    int kills = 0, restarts = 0, losses = 0, quits = 0;
    double killedAt = -1000;
    const auto look = [&] {
        for (size_t i = 0; i < phones.size(); ++i) {
            const Value now = hall.part(*phones[i])["now"];
            const double has = hall.chips(*phones[i]);
            CAPTURE(i);
            CAPTURE(hall.app.time());
            if (ledgers[i].follow(now, has, hall.app.time(), killedAt) >= 3000) ++cups[ledgers[i].league];
            REQUIRE(has == ledgers[i].chips);
            if (!now.isTable()) continue;
            std::set<int>& known = winners[now["id"].text()];
            if (const int winner = Bracket(now["bracket"]).winner(); winner != -1) known.insert(winner);
        }
    };
    const auto ended = [&] {
        return static_cast<size_t>(std::count_if(winners.begin(), winners.end(),
                                                 [](const auto& one) { return !one.second.empty(); }));
    };
    double nextKill = 200;
    while (ended() < wanted) {
        REQUIRE(hall.app.time() < 1e6);
        // Before anybody does something else: a league that is over may be forgotten with the next request.
        look();
        for (int i = 0; i < 10; ++i) hall.app.frame(0.05), look();
        if (hall.app.time() > nextKill) {
            hall.kill();
            killedAt = hall.app.time();
            nextKill = hall.app.time() + dice.randomf(100, 1500);
            ++kills;
            look();
        }
        for (const auto& phone : phones) {
            const Value now = hall.part(*phone)["now"];
            const bool isIn = now.isTable() && !now["reward"].isTable();
            const double chance = dice.unit();
            if (!isIn && chance < 0.1) {
                // Who is broke has a friend.
                Ledger& ledger = ledgers[static_cast<size_t>(&phone - phones.data())];
                if (ledger.chips < fee) {
                    hall.server->players.find(phone->uid)->info().set("chip", ledger.chips += 3000);
                    hall.server->players.save();
                }
                phone->ask("play.applyLeague", Value::of({{"room", 8}, {"id", 1}}));
            } else if (isIn && chance < 0.2) {
                hall.atBracket(*phone);
            } else if (Room* room = hall.room(*phone); room && chance > 0.97) {
                room->giveUp(static_cast<int>(dice.whole(0, 1)));
            } else if (chance < 0.23) {
                // nothing happens
            } else if (chance < 0.233) {
                phone->hangUp(dice.randomf(0.2, 50)), ++losses;
            } else if (chance < 0.2335) {
                phone->restart(dice.randomf(0.2, 50)), ++restarts;
            } else if (chance < 0.2345) {
                phone->ask(dice.unit() < 0.5 ? "play.quitLeague" : "play.cancelLeague"), ++quits;
            }
        }
    }
    for (const auto& [id, known] : winners) CHECK(known.size() <= 1);
    for (const auto& [id, count] : cups) CHECK(count == 1);
    MESSAGE(winners.size(), " leagues, ", ended(), " with a winner, ", cups.size(), " cups for players, ",
            kills, " servers killed, ", losses, " lines lost, ", restarts, " games begun anew, ", quits,
            " wishes to quit, ", hall.app.time() / 3600, " h");
    // Whatever still runs comes to its end by itself.
    phones.clear();
    CHECK(hall.await(4000, [&] { return hall.server->keep<Leagues>().count() == 0; }));
}
