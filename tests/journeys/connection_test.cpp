/*
 * Drives the game frame by frame against a scripted server over a simulated network, spoils the
 * line at chosen moments and checks that requests end once and in order, or that the player is
 * told why not. `enterGame` brings the player in and scripts the echoes; an `Asker` then sends
 * commands and tallies the answers, while `play` lays a fault on the line and `comes` lets frames
 * pass until a condition holds. Tests go through the shared `netManager()`, and scripts must be in
 * place before the question they answer is asked.
 */
#include "framework/touch/tree.h"
#include "game/base/net_login.h"
#include "game/session/user_info.h"
#include "tests/journeys/journey.h"
#include "tests/support/certificate.h"

#include <deque>

namespace {
constexpr const char* unreachable = "${NETWORK_FAILED}";

// Asks the server for things, and keeps what became of each.
struct Asker {
    // `number` is the place in the order of asking, counted from 0, and `answers` has to end at
    // exactly 1: 0 is a lost request, 2 one that was answered twice.
    struct Question {
        int number;
        std::string cmd;
        int answers = 0;
    };
    // A deque, because the callbacks keep references to its elements: adding at the end leaves
    // those valid, where a vector could move them.
    std::deque<Question> asked;
    std::vector<int> order; // of the answers
    int errors = 0;

    void ask(const std::string& cmd, const Value& args = {}) {
        // The size is read before the element is added, so the first question gets number 0.
        Question& one = asked.emplace_back(Question{static_cast<int>(asked.size()), cmd});
        // The callback holds `this` and the question by reference, so the Asker has to stay where
        // it is for as long as an answer may come.
        netManager().sendRequest(
            [this, &one](const Value& error, const Value& reply) {
                ++one.answers;
                order.push_back(one.number);
                // A reply to another question counts as an error too: `test.a` answered with `is`
                // = `test.b` adds one, just as a failed request does.
                if (error.truth() || reply["is"].text() != one.cmd) ++errors;
            },
            cmd, args);
    }
    // Counts answers, not answered questions. With three asked, two answers to the first and one
    // to the second also make it true; `check` then fails on the counts 2 and 0.
    bool isDone() const { return order.size() >= asked.size(); }
    // The order 0, 1, 2 passes. The order 0, 2, 1 passes only if something failed or the line was
    // garbled. The doubled brackets are needed because the test macro doesn't take a bare `||`.
    void check(bool isGarbled = false) const {
        for (const Question& one : asked) CHECK_MESSAGE(one.answers == 1, one.cmd);
        // What nobody has answered ends after the others.
        CHECK((errors > 0 || isGarbled || std::is_sorted(order.begin(), order.end())));
    }
};

// Replies that say which question they answer.
void answerEchoes(GameServer& server) {
    for (const char* cmd : {"test.a", "test.b", "test.c"}) server.scripted[cmd] = Value::of({{"is", cmd}});
}

// Lets time go by until it holds.
template <class Condition> bool comes(Journey& player, double seconds, Condition condition) {
    // The condition is tested before each frame, so one that holds already costs no time, and once
    // more after the last frame. It may therefore run twice in a row on the same state.
    for (double t = 0; t < seconds && !condition(); t += 1.0 / 60) player.program->app.frame(1.0 / 60);
    return condition();
}

// One way for the line to fail. The weather is put on the network only for faults that last and
// that the phone is awake for.
struct Fault {
    const char* name;
    MemoryNetwork::Weather weather;
    double lasts; // seconds
    // Whether the game has to recover by itself. If not, the player must be told that the server
    // can't be reached.
    bool isPassing = true;
    bool isAsleep = false; // the phone; else the player waits
};
// The values follow the order of the fields, so the pocket has to spell out `isPassing` to get to
// `isAsleep`.
const std::vector<Fault> faults = {
    {"a drop", {.delay = 0.01}, 0},
    {"a tunnel", {.delay = 0.01, .silent = true}, 20},
    {"a pocket", {.delay = 0.01}, 200, true, true},
    {"garbage", {.delay = 0.01, .garble = 1}, 0.1},
    {"no network", {.delay = 0.01, .silent = true}, 250, false},
};

// A length of 0 means a single cut. The other faults take up their whole length before this
// returns, so what is checked afterwards is the recovery.
void play(Journey& player, const Fault& fault) {
    if (fault.lasts == 0) return player.network->cut();
    if (fault.isAsleep) return player.sleep(fault.lasts);
    player.network->weather = fault.weather;
    player.wait(fault.lasts);
    // Silence and garbling have to end here, or they would last into the next round.
    player.network->weather = {.delay = 0.01};
}

// Earlier questions to the player are forgotten first, so that `phone.asked` holds just those of
// this start. The page for choosing a name shows that the login went through.
void enterGame(Journey& player) {
    player.phone.asked.clear();
    player.start();
    player.enter();
    REQUIRE(player.awaits("btn_createName_start"));
    answerEchoes(*player.server);
}
} // namespace

TEST_CASE("whatever happens on whichever frame of connecting, the player gets in or is told") {
    Journey player;
    for (const Fault& fault : faults) {
        enterGame(player);
        // Passing faults strike after 0, 1, 2 up to 23 frames, the lasting one after 0, 6, 12 and
        // 18, as each of its rounds costs 250 seconds of game time and a new start.
        for (int frames = 0; frames < 24; frames += fault.isPassing ? 1 : 6) {
            CAPTURE(std::string(fault.name));
            CAPTURE(frames);
            Asker asker;
            asker.ask("test.a");
            // The three questions meet the line in three states: `test.a` has just been sent,
            // `test.b` is asked right after the cut, and `test.c` comes some frames into the new
            // connecting.
            player.network->cut();
            asker.ask("test.b");
            player.wait(frames / 60.0);
            asker.ask("test.c");
            play(player, fault);
            const bool isGarbled = fault.weather.garble > 0;
            const auto isTold = [&] { return !player.phone.asked.empty(); };
            // Ends at whichever comes first, all answers or a question to the player, since after
            // the latter the answers may not come.
            const bool isAnswered = comes(player, 80, [&] { return asker.isDone() || isTold(); });
            // A garbled session id is a wrong one, a garbled status says that the server is closed.
            if (!fault.isPassing ||
                (isGarbled && (isTold() || player.sees("txt_luncherNotice_notice_title")))) {
                // If the player was asked something, it has to be the message about the
                // unreachable server. If not, only garbling excuses it, so a lasting fault that
                // goes untold fails here.
                CHECK((isTold() ? player.wasAsked(unreachable) : isGarbled));
                // The next round needs a player who is in the game again; the answers of this
                // round are not judged.
                enterGame(player);
                continue;
            }
            // A question that was garbled into another one is answered by the time limit alone.
            CHECK(isAnswered);
            asker.check(isGarbled);
            CHECK((asker.errors == 0 || isGarbled));
            // Being connected isn't enough: a touch lock left behind would leave the player with a
            // dead screen.
            CHECK(comes(player, 1, [&] { return netManager().isConnected() && !ui::touches().isLocked(); }));
            CHECK(!isTold());
        }
    }
}

TEST_CASE("whatever happens on whichever frame of the first connecting, the news come") {
    Journey player;
    for (const Fault& fault : faults)
        for (int frames = 0; frames < 24 && fault.isPassing; ++frames) {
            CAPTURE(std::string(fault.name));
            CAPTURE(frames);
            player.start();
            player.wait(frames / 60.0);
            play(player, fault);
            // A garbled list is none.
            CHECK(comes(player, 60, [&] {
                // Either the news are shown or, where their list was lost, the login buttons, so
                // the start has not got stuck.
                return player.sees("btn_luncherNotice_confirm") || player.sees("btn_launcher_login_GUEST");
            }));
            CHECK(player.phone.asked.empty());
        }
}

TEST_CASE("an error in answer to each step of connecting") {
    Journey player;
    const Value error = Value::of({{"err", 1234.0}});
    // With the status refused, the player gets a notice and no connection, but must still be able
    // to touch the screen.
    player.server->scripted["conn.getServiceStatus"] = error;
    player.start();
    REQUIRE(player.awaits("txt_luncherNotice_notice_title"));
    player.wait(1);
    CHECK(!netManager().isConnected());
    CHECK(!ui::touches().isLocked());

    // The server is back: the player needn't do anything.
    player.server->scripted = {{"conn.getClientVersion", error}};
    // The new script no longer holds the status error, so connecting gets as far as the client
    // version. An error there must not stop it.
    player.network->cut();
    CHECK(comes(player, 10, [] { return netManager().isConnected(); }));
    enterGame(player);

    // The cut makes the game resume its session, which is refused. The player is asked once, not
    // again for each further try.
    player.server->scripted["conn.resume"] = error;
    player.network->cut();
    player.wait(5);
    CHECK(player.phone.asked.size() == 1);
    CHECK(player.wasAsked(unreachable));
}

TEST_CASE("the players' own server is spoken to by TLS, and whoever poses as it is not spoken to") {
    constexpr const char *somebodyElse = "${SERVER_UNPROVEN}", *notToday = "${SERVER_OUTDATED}";
    // Each wrong certificate fails for one reason: `foreign` has the right name but isn't trusted
    // below, `old` is trusted but dated, `other` is trusted but made out to another name.
    const TestCertificate own("gate.quorvel.example"), foreign("gate.quorvel.example"),
        old("gate.quorvel.example", "20210101000000"), other("other.example");
    trustCertificates(own.pem + old.pem + other.pem);
    Journey player;
    // Without a certificate the settings keep no identity, which gives a server that can't prove
    // itself.
    const auto answers = [&](const TestCertificate* certificate) {
        std::string error;
        ServerSettings settings;
        if (certificate) settings.identity = readIdentity(certificate->pem, certificate->key, error);
        player.serve(settings);
    };
    const auto begin = [&] {
        player.phone.asked.clear();
        // The old game has to be gone before the new one is built; assigning the new one directly
        // would build it while the old one still lives.
        player.game = nullptr;
        player.game = std::make_unique<Game>(1);
    };

    for (const TestCertificate* one : {&foreign, &old, &other}) {
        answers(one);
        begin();
        CHECK(comes(player, 5, [&] { return player.wasAsked(one == &old ? notToday : somebodyElse); }));
    }
    answers(nullptr);
    begin();
    // The game must not fall back to an unproven connection. The wait runs its full 100 seconds,
    // and the message may come during it or in the 60 after.
    CHECK(!comes(player, 100, [] { return netManager().isConnected(); }));
    CHECK(comes(player, 60, [&] { return player.wasAsked(unreachable); }));

    answers(&own);
    begin();
    player.enter();
    REQUIRE(player.awaits("btn_createName_start"));
    player.network->cut();
    // Gives the game time to notice the cut, as `comes` looks before its first frame and could
    // otherwise find the old state.
    player.wait(1);
    CHECK(comes(player, 10, [] { return netManager().isConnected(); }));
    CHECK(player.phone.asked.empty());

    // In the middle of the game there may be a better network round the corner.
    answers(&foreign);
    // At the start the message came within 5 seconds. Here the first minute has to pass in
    // silence, and the player is told within the 100 seconds after it.
    player.wait(60);
    CHECK(player.phone.asked.empty());
    CHECK(comes(player, 100, [&] { return player.wasAsked(somebodyElse); }));
}

TEST_CASE("what was done at the table is never sent again") {
    Journey player;
    enterGame(player);
    player.server->scripted["play.hit"] = Value::of();
    std::vector<std::string> answers;
    const auto hit = [&] {
        netManager().sendRequest([&](const Value& error, const Value&) { answers.push_back(error.text()); },
                                 "play.hit");
    };
    // The first stroke has half a second to be answered, the second is on its way when the line is
    // cut, and the third is asked for on the broken line.
    hit();
    player.wait(0.5);
    hit();
    player.network->cut();
    hit();
    player.wait(5);
    // An empty text is success. The two others end with an error instead of waiting for the new
    // connection, and a fourth entry would mean that one was answered twice.
    CHECK(answers == std::vector<std::string>{"", "disconnected", "disconnected"});
}

TEST_CASE("a thousand drops lose no request, answer none twice and leave nothing locked") {
    Journey player;
    Random dice(11);
    int drops = 0, pushes = 0;
    enterGame(player);
    const Handle listener = netManager().base_pool.evOnRequest.add([&](const Value& message) {
        if (message["cmd"].text() == "push.push") ++pushes;
    });
    const auto live = [&](double seconds) {
        for (double t = 0; t < seconds; t += 1.0 / 60) {
            // Both the cut and the count depend on the `if`, as the comma joins them into one
            // statement.
            if (dice.unit() < 0.06) player.network->cut(), ++drops;
            player.program->app.frame(1.0 / 60);
        }
    };
    // Looked at between rounds only, so the last round is finished and the count may pass 1000.
    while (drops < 1000) {
        CAPTURE(drops);
        // As after a start of the game: the login meets drops, too.
        netManager().sid.clear();
        int logins = 0;
        // One success gives 1. A second would give 2, an error 100, and one of each 101, so the
        // later check for 1 rules out all of these.
        NetLogin::login([&](const Value& error, const Value&) { logins += error.truth() ? 100 : 1; });
        live(0.5);
        REQUIRE(comes(player, 20, [&] { return logins > 0; }));
        Asker asker;
        for (int i = 0; i < 40; ++i) {
            asker.ask(i % 3 == 0 ? "test.a" : i % 3 == 1 ? "test.b" : "test.c");
            // Four times a round, at 0, 10, 20 and 30, a request without a callback goes between
            // the others and must not upset their order.
            if (i % 10 == 0) netManager().sendRequest(nullptr, "user.getInfo");
            live(dice.unit());
        }
        // From here on no more cuts are made, so what is still open has to finish on a steady
        // line.
        REQUIRE(comes(player, 60, [&] { return asker.isDone(); }));
        asker.check();
        CHECK(asker.errors == 0);
        CHECK(logins == 1);
        REQUIRE(comes(player, 5, [&] { return netManager().isConnected() && !ui::touches().isLocked(); }));
    }
    CHECK(pushes > 30);
    CHECK(player.phone.asked.empty());
}

TEST_CASE("a request for which the connection ends each time is given up, and all others are answered") {
    Journey player;
    enterGame(player);
    // Set after `enterGame`, whose echoes would replace it. At 3 MiB this reply is large but still
    // accepted.
    player.server->scripted["test.a"] = Value::of({{"is", "test.a"}, {"load", std::string(3 << 20, 'x')}});
    player.server->scripted["test.b"] = Value::of({{"is", std::string(5 << 20, 'x')}}); // more than we take
    Asker asker;
    for (const char* cmd : {"test.a", "test.b", "test.c", "test.a"}) asker.ask(cmd);
    CHECK(comes(player, 30, [&] { return asker.isDone(); }));
    asker.check();
    // The one error belongs to `test.b`. The questions before and after it, the second large one
    // included, must come through although the connection ends under them.
    CHECK(asker.errors == 1);
    CHECK(comes(player, 5, [&] { return netManager().isConnected() && !ui::touches().isLocked(); }));
    CHECK(player.phone.asked.empty());
}

TEST_CASE("an answer that takes its time on a slow line is asked for once") {
    Journey player;
    enterGame(player);
    player.server->scripted["test.a"] = Value::of({{"is", "test.a"}, {"load", std::string(60000, 'x')}});
    player.network->weather.most = 1000;
    player.network->weather.rate = 1000;
    int times = 0;
    const Handle listener = netManager().evOnRequest.add(
        [&](const NetManager::Requests&, const std::string& cmd) { times += cmd == "test.a"; });
    Asker asker;
    for (const char* cmd : {"test.a", "test.b"}) asker.ask(cmd);
    // 60000 characters at a rate of 1000 take about 60 seconds: not done after 50, done within the
    // next 30.
    CHECK(!comes(player, 50, [&] { return asker.isDone(); }));
    CHECK(comes(player, 30, [&] { return asker.isDone(); }));
    asker.check();
    CHECK(asker.errors == 0);
    // Counts the sendings, not the answers. A second one would mean that the game took a slow
    // answer for a lost one and began again.
    CHECK(times == 1);
    CHECK(!ui::touches().isLocked());
}

TEST_CASE("a server that never answers keeps nobody for ever, whatever else it tells") {
    for (const bool isTalking : {false, true}) {
        CAPTURE(isTalking);
        Journey player;
        enterGame(player);
        // An empty `Value()` leaves the command unanswered, unlike `Value::of()`, which is a reply
        // without content.
        player.server->scripted = {{"test.a", Value()}, {"conn.p", Value()}};
        Asker asker;
        asker.ask("test.a");
        // At most 120 times 5 seconds, ten minutes in all. The news sent every 5 seconds must not
        // put off the end of the open question.
        for (int i = 0; i < 120 && !asker.isDone(); ++i) {
            if (isTalking) player.server->push(userInfo().getUid(), "test.news", Value::of());
            player.watch(5);
        }
        asker.check();
        CHECK(asker.errors == 1);
        CHECK(comes(player, 1, [] { return netManager().isConnected() && !ui::touches().isLocked(); }));
        CHECK(player.phone.asked.empty());
    }
}

TEST_CASE("nothing is bought twice while a server that has started anew is asked again") {
    Journey player;
    ServerSettings settings;
    // Both servers get the same file, so the second one knows the player whom the first one let
    // in.
    settings.file = "data://players.db";
    player.serve(settings);
    enterGame(player);
    // Slow enough that the questions are still open when the server is replaced.
    player.network->weather.delay = 0.2;
    Asker asker;
    netManager().sendRequest(nullptr, "friend.getList", {}, true); // nobody waits for this one
    for (const char* cmd : {"test.a", "test.b"}) asker.ask(cmd);
    player.serve(settings);
    answerEchoes(*player.server);
    REQUIRE(comes(player, 10, [] { return netManager().isConnected(); }));
    CHECK(!asker.isDone());
    CHECK(comes(player, 10, [&] {
        // Stands inside the condition so that it is checked on each frame: as long as an answer is
        // missing, touches stay locked and no button can be pressed again.
        CHECK((asker.isDone() || ui::touches().isLocked()));
        return asker.isDone();
    }));
    asker.check();
    CHECK(asker.errors == 0);
    CHECK(!ui::touches().isLocked());
}
