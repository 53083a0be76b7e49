#include "bare_phone.h"
#include "engine/io/files.h"
#include "engine/net/memory_network.h"
#include "server/game/leagues.h"
#include "tests/support/folder.h"

#include <doctest/doctest.h>

#include <ctime>
#include <filesystem>
#include <map>
#include <set>

namespace {

// A day of January 2027, which has a Saturday on the 16th, on the clock of wherever this runs.
double localTime(int day, int hour) {
    std::tm moment{};
    moment.tm_year = 127, moment.tm_mday = day, moment.tm_hour = hour, moment.tm_isdst = -1;
    return static_cast<double>(std::mktime(&moment));
}
constexpr int fee = 500;

struct Hall {
    explicit Hall(bool isKept = false) : isKept(isKept) {
        app.setWallTime(localTime(16, 12)); // all cups are open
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

TEST_CASE("a cup lets in whom it can, and nobody out once it has begun") {
    Hall hall;
    BarePhone ann;
    hall.app.run(1);
    const auto at = [&](int day, int hour, int cup) {
        hall.app.setWallTime(localTime(day, hour));
        const int refusal = hall.enrol(ann, cup);
        ann.ask("play.cancelLeague");
        hall.app.run(0.3);
        return refusal;
    };
    CHECK(at(15, 9, 1) == 320101);
    CHECK(at(15, 10, 1) == 0);
    CHECK(at(15, 22, 1) == 320101);
    CHECK(at(15, 12, 3) == 320101); // a Friday
    CHECK(at(15, 12, 2) != 0);      // too dear
    CHECK(at(15, 12, 4) != 0);      // there is none
    hall.server->players.find(ann.uid)->info().set("gem", 25);
    CHECK(at(17, 3, 3) == 0);
    CHECK(hall.chips(ann) == 3000);

    hall.app.setWallTime(localTime(16, 12));
    REQUIRE(hall.enrol(ann) == 0);
    REQUIRE(hall.await(30, [&] { return hall.chips(ann) == 3000 - fee; }));
    int refusal = 0;
    ann.ask("play.cancelLeague", {}, [&](const Value& reply) { refusal = reply["err"].whole(); });
    hall.app.run(0.3);
    CHECK(refusal == 320102);
    CHECK(hall.chips(ann) == 3000 - fee);
}
