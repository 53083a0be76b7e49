/*
 * Times the server's work inside one process. Three of the five benchmarks start a whole
 * GameServer over a MemoryNetwork, where an App stepped by hand supplies the time, so a simulated
 * minute costs just the work done in it. The other two write to a Players store directly. In each,
 * the App is made before the server or the store, and the set-up ends before the timed loop
 * begins.
 */
#include "engine/core/app.h"
#include "engine/io/files.h"
#include "engine/net/memory_network.h"
#include "server/game/battles.h"
#include "server/game/ladder.h"
#include "tests/server/game/bare_phone.h"
#include "tests/support/processor_time.h"

#include <benchmark/benchmark.h>

#include <filesystem>
#include <unistd.h>

namespace {

// Each match takes two phones, so 400 connect.
constexpr int matches = 200;

// A phone that says much and reads nothing, so that what is measured is the server.
struct Phone {
    std::shared_ptr<Connection> connection;
    std::string uid;
    Value match;
    bool isDeaf = false;

    // The gate sends a request that names a port; the phone leaves the gate, connects to that port
    // and signs in as a guest, and the reply fills uid. The callbacks capture this, so the phone
    // must stay at its address.
    void connect(int gate) {
        Connection::Handler atGate;
        atGate.onRequest = [this](Connection& one, const std::string&, const Value& place,
                                  const std::string&) {
            one.close();
            Connection::Handler handler;
            handler.onRawData = [this](Connection&, std::string_view) {
                // uid and match are taken from replies, so the phone listens until it has both.
                return isDeaf ? std::optional<std::string>("") : std::nullopt;
            };
            Connection::asyncConnect({"127.0.0.1", place["port"].whole(), "", jsondata::create(), handler},
                                     [this](const std::string&, const std::shared_ptr<Connection>& line) {
                                         connection = line;
                                         line->sendRequest(
                                             [this](const Value& reply) { uid = reply["uid"].text(); },
                                             "user.guest", {});
                                     });
        };
        Connection::asyncConnect(
            {"127.0.0.1", gate, "", jsondata::create(), atGate},
            [this](const std::string&, const std::shared_ptr<Connection>& one) { gate_ = one; });
    }
    // Both players call this, each naming the other. The reply is stored before play.ready goes
    // out, since say() takes the serverid from it.
    void meet(const Phone& other) {
        isDeaf = false;
        connection->sendRequest(
            [this](const Value& reply) {
                match = reply;
                isDeaf = true;
                say("play.ready", Value::of());
            },
            "play.friendApply", Value::of({{"level", 9}, {"uid", other.uid}}));
    }
    void say(const char* cmd, const Value& args) {
        // This writes into the caller's value, so each caller hands over one made for that
        // command.
        args.set("serverid", match["serverid"]);
        connection->sendRawData(jsondata::create()->packRequest(++said_, cmd, args));
    }

  private:
    std::shared_ptr<Connection> gate_;
    int said_ = 100; // numbers of its own: one that comes twice is heard once
};

} // namespace

// A second of 200 matches at once: ten aims a second in each, and a stroke every ten seconds. It may take
// half a second.
static void referee(benchmark::State& state) {
    App a;
    MemoryNetwork net;
    files::setRoots({"build/package", ""});
    GameServer server(ServerSettings{});
    server.start();
    // Sized at once, because connect() leaves callbacks that point to these phones, and a vector
    // that grew would move them.
    std::vector<Phone> phones(2 * matches);
    for (Phone& one : phones) one.connect(server.port());
    // The uids must have arrived before meet() can pass them on.
    a.run(1);
    // Phones 2i and 2i + 1 play each other: match 3 belongs to phones 6 and 7.
    const auto meet = [&](size_t match) {
        phones[2 * match].meet(phones[2 * match + 1]);
        phones[2 * match + 1].meet(phones[2 * match]);
    };
    for (size_t i = 0; i < matches; ++i) meet(i);
    a.run(2);
    int64_t second = 0, strokes = 0;
    for (auto _ : state) {
        ++second;
        for (int frame = 0; frame < 60; ++frame) {
            // Frames 0, 6, 12 and so on to 54 pass the test, which makes ten aims a second; on the
            // others the loop ends at once.
            for (size_t i = 0; frame % 6 == 0 && i < matches; ++i) {
                const Battle* battle = server.keep<Battles>().last(phones[2 * i].uid);
                if (!battle) continue;
                const Referee& judge = battle->room->referee();
                const int seat = judge.match().player;
                // The referee names the seat to play. The even phone speaks if it has that seat,
                // otherwise its partner does.
                Phone& phone = phones[2 * i + (battle->room->seatOf(phones[2 * i].uid) == seat ? 0 : 1)];
                const int turn = static_cast<int>(a.random.whole(-20000, 20000));
                phone.say("play.move_subline", Value::of({{"x", 62000}, {"y", turn}}));
                // Strokes are spread over ten seconds: in second 3 the matches 7, 17 and so on to
                // 197 strike, twenty in all. Frame 0 is also an aiming frame, so a stroke follows
                // an aim with the same turn.
                if (frame != 0 || (second + static_cast<int64_t>(i)) % 10 != 0) continue;
                // A finished match spends its turn to strike on beginning anew, and no stroke is
                // counted.
                if (judge.isOver()) {
                    meet(i);
                    continue;
                }
                const pool::Position from = judge.table().getPosition(0);
                phone.say("play.hit", Value::of({{"vigor", 40000},
                                                 {"rx", 65536},
                                                 {"ry", turn},
                                                 {"tx", 0},
                                                 {"ty", 0},
                                                 {"px", from.x},
                                                 {"py", from.y}}));
                ++strokes;
            }
            a.frame(1.0 / 60);
        }
    }
    // At most 20 for each simulated second; less where matches were over or had not begun.
    state.counters["strokes"] =
        benchmark::Counter(static_cast<double>(strokes) / static_cast<double>(second));
    state.counters["playing"] = server.keep<Battles>().count("friend");
}
// Thirty simulated seconds give each match three turns to strike.
BENCHMARK(referee)->Unit(benchmark::kMillisecond)->Iterations(30);

// 10,000 accounts that have played for some months, 200 of them online.
struct House {
    House() {
        std::filesystem::create_directories(folder);
        files::setRoots({"", folder});
        players = std::make_unique<Players>("data://players.db");
        players->setFlushing(false);
        for (int i = 0; i < 10000; ++i) {
            // Later accounts overwrite earlier ones, so the array ends up with accounts 9800 to
            // 9999.
            online[i % 200] = players->create(true).uid;
            if (i % 100 == 99) players->tidy(), players->letGo();
        }
        players->save();
    }
    ~House() {
        // As a member the store would outlive this body, so it is ended by hand before its folder
        // is deleted.
        players = nullptr;
        std::filesystem::remove_all(folder);
    }
    const std::string folder =
        std::filesystem::temp_directory_path() / ("quorvel-bench-" + std::to_string(getpid()));
    App app;
    std::unique_ptr<Players> players;
    std::string online[200];
};

// Chips change, a piece of equipment rises, and the answer is remembered. With flush = 1 it waits for the disk, as the
// server does.
static void book(benchmark::State& state) {
    // Built once for both values of flush, so the second run works on the accounts as the first
    // has left them.
    static House house;
    house.players->setFlushing(state.range(0) != 0);
    const std::string reply(300, 'x');
    // The constructor let accounts go, so they are looked up here and not first in the timed loop.
    for (const std::string& uid : house.online) house.players->find(uid);
    int64_t number = 0;
    for (auto _ : state) {
        const Player& player = *house.players->find(house.online[house.app.random.whole(0, 199)]);
        player.info().set("chip", player.info()["chip"].whole() + 1);
        const Value piece = player.part("equips")[1];
        piece.set("star", piece["star"].whole() + 1);
        // The numbers run on across accounts: 1 after 0, then 2 after 1, whichever player was
        // drawn.
        const Players::KeptReply kept{player.uid, ++number, number - 1, reply};
        house.players->keepReply(kept);
        if (!house.players->save()) state.SkipWithError("not saved");
    }
}
// Real time, since a thread that waits for the disk uses hardly any processor time.
BENCHMARK(book)->ArgName("flush")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond)->UseRealTime();

// A player who has collected 13,000 pieces changes one of them, or wins another.
static void bookOfMany(benchmark::State& state) {
    App life;
    Players players("");
    const Player& player = players.create(true);
    const Value pieces = player.part("equips");
    while (pieces.size() < 13000) pieces.add(pieces[1].clone());
    players.save();
    for (auto _ : state) {
        // The draw stays within the first 13,000 even when the list grows.
        const Value piece = pieces[static_cast<int>(life.random.whole(1, 13000))];
        piece.set("star", piece["star"].whole() + 1);
        // Here the list gains one piece with each iteration, on top of the changed star.
        if (state.range(0)) pieces.add(piece.clone());
        players.save();
    }
}
BENCHMARK(bookOfMany)->ArgName("another")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

// The first look at the ladder's ranking, which puts 10,000 players in order.
static void rank(benchmark::State& state) {
    App a;
    MemoryNetwork net;
    files::setRoots({"build/package", ""});
    GameServer server(ServerSettings{});
    server.start();
    BarePhone ann;
    a.run(1);
    // Places repeat after 70 players, so about 143 share each value.
    for (int i = 0; i < 10000; ++i) {
        const Value ladder = server.players.create(false).part("ladder");
        LadderPlace::with(i % 70).write(ladder);
        ladder.set("winNum", 1);
    }
    server.players.save();
    for (auto _ : state) {
        a.run(61); // it is kept for a minute
        // Just the request is measured; the 61 seconds stepped before it stay outside.
        const double before = processorTime();
        if (ann.replyTo("rank.getLadderRank", Value::of({{"start", 1}, {"count", 10}}))["rank"].size() != 10)
            state.SkipWithError("no ranking");
        state.SetIterationTime((processorTime() - before) / 1000);
    }
}
BENCHMARK(rank)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(5);

// 5000 players who were looked at once, and have left, are let go: how long a frame takes at most meanwhile.
static void letGo(benchmark::State& state) {
    App a;
    MemoryNetwork net;
    files::setRoots({"build/package", ""});
    GameServer server(ServerSettings{});
    server.start();
    std::vector<std::string> uids;
    for (int i = 0; i < 5000; ++i) uids.push_back(server.players.create(true).uid);
    for (auto _ : state) {
        // The players are looked up again each time, because the iteration before has let them go.
        for (const std::string& uid : uids)
            server.players.find(uid), server.session(uid).presence = Value::of({{"type", "main"}});
        a.frame(0);
        double longest = 0;
        // These are 7800 frames, or 130 simulated seconds.
        for (int i = 0; i < 130 * 60; ++i) {
            const double before = processorTime();
            a.frame(1.0 / 60);
            longest = std::max(longest, processorTime() - before);
        }
        if (server.players.kept() > 0) state.SkipWithError("not let go");
        // Milliseconds become seconds here, and what is reported is the worst single frame, not
        // the sum.
        state.SetIterationTime(longest / 1000);
    }
}
BENCHMARK(letGo)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(3);
