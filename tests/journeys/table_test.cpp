// The table of a match, by touches and by the server's pushes.
#include "framework/log/log_manager.h"
#include "game/base/net_manager.h"
#include "game/frame/director.h"
#include "game/match/logic_poolgeneral.h"
#include "game/match/online/logic_pooleight.h"
#include "game/match/scene_game.h"
#include "game/match/table/logic_gameball.h"
#include "game/match/table/logic_gametable.h"
#include "game/rules/errors.h"
#include "tests/journeys/journey.h"

#include <algorithm>
#include <random>
#include <vector>

namespace {
using Pairs = std::initializer_list<Value::Field>;

// Keeps the log lines that contain "ERROR" and drops the rest. with() counts the kept lines that
// hold a given part, so a test can ask for exactly one complaint or for none.
struct Lines : Appender {
    std::vector<std::string> all;
    void append(const std::string& line) override {
        if (line.find("ERROR") != line.npos) all.push_back(line);
    }
    int with(const char* part) const {
        return static_cast<int>(std::count_if(all.begin(), all.end(), [part](const std::string& line) {
            return line.find(part) != line.npos;
        }));
    }
};

struct Hall : Journey {
    std::shared_ptr<Scene_game> scene;
    std::shared_ptr<Lines> faults = std::make_shared<Lines>();

    // The scene is made by hand, with its table set but no match on it; each test puts its own
    // logic on top. The appender hears only the LOGIC category, and only from here on.
    Hall() {
        arrive();
        GDirector().refreshStage();
        scene = std::make_shared<Scene_game>();
        scene->tableLogic->setTableByID("10601001");
        program->log.getLogger(Category::LOGIC).addAppender("table", faults);
    }
    // Runs after the body of ~Match, so a Match has removed its table by the time the scene goes.
    // Tests that use Hall alone remove their table themselves before they end.
    ~Hall() { scene->remove(); }

    // Pulls the cue so far down its groove, of 288 design pixels, and lets go.
    void pull(double way) {
        REQUIRE(awaits("cut_powerBar_cue"));
        wait(0.5);
        const Point top = middle(*find("cut_powerBar_cue"));
        // Design pixels become screen pixels by the height of the view over 640: on a view 1280
        // high, a way of 110 is a drag of 220.
        const double pixels = way * display().getViewSize().height / 640;
        touch(SDL_FINGERDOWN, top);
        for (int i = 1; i <= 10; ++i) touch(SDL_FINGERMOTION, {top.x, top.y + pixels * i / 10});
        touch(SDL_FINGERUP, {top.x, top.y + pixels});
    }
    Point glassOf(int ball) const {
        return scene->getBalls()[static_cast<size_t>(ball)]->node()->localToScreen({0, 0});
    }
};

// The flat list that a match record and the referee's pushes carry: x and then y of each ball, 32
// places for 16 balls.
Value mapOf(const pool::Physics& table) {
    const Value map = Value::list();
    for (const int place : TableState::of(table).map) map.add(place);
    return map;
}

// An online table and its referee, who is this test.
struct Match : Hall {
    pool::Physics referee;
    std::shared_ptr<Logic_poolEight> table;
    std::vector<std::string> asked;
    std::vector<int> turns;
    std::vector<bool> results;
    Handle asking;

    explicit Match(int first = 0) {
        asking = netManager().evOnRequest.add(
            [this](const NetManager::Requests&, const std::string& cmd) { asked.push_back(cmd); });
        // An empty reply, since the ruling on a stroke comes from the test itself, through
        // tellTurn().
        server->scripted["play.hit"] = Value::of();
        begin(first);
    }
    // May be called again for a fresh table and drops the old one first. The rack is shuffled from
    // the fixed seed 5, so each call starts from the same balls, and the record takes its map from
    // the referee, so both sides begin alike. Player 0 is the one at this device, 1 the other.
    // What asked, turns and results hold stays; a test that begins anew clears what it counts.
    void begin(int first) {
        if (table) table->remove();
        REQUIRE(referee.init(pool::rack(std::mt19937_64(5))));
        table = std::make_shared<Logic_poolEight>(
            *scene,
            Value::of({{"serverid", "m1"}, {"map", mapOf(referee)}, {"player", first}, {"color", 0}}));
        table->evTurn.add([this](int player, bool) { turns.push_back(player); });
        table->evResult.add([this](bool isWon) { results.push_back(isWon); });
        table->startGame();
        table->openingOver();
        wait(3.2);
    }
    ~Match() {
        // The handler holds this object, so it has to be off before the members go.
        asking.cancel();
        table->remove();
    }

    int times(const char* cmd) const { return static_cast<int>(std::count(asked.begin(), asked.end(), cmd)); }
    // Hands the message straight to the pool's event, past the network and the server.
    void push(const char* cmd, Pairs fields = {}) {
        const Value message = Value::of(fields);
        message.set("cmd", cmd);
        netManager().base_pool.evOnRequest(message);
    }
    // A ruling with the referee's whole table. In the tests below play.playing gives the turn to
    // player 0 and play.looking to player 1.
    void tellTurn(const char* cmd, const char* detail) {
        push(cmd, {{"detail", detail},
                   {"map", mapOf(referee)},
                   {"mapFlag", referee.getMapFlag()},
                   {"id", "102001"},
                   {"foulCount", Value::list({0, 0})}});
    }
    // The referee's table plays it, and what has to comes back.
    void play(const pool::Hit& stroke) {
        pool::Contacts contacts;
        REQUIRE(referee.hit(stroke));
        referee.run(contacts);
        // Judged with a new pool::Match, so the ruling rests on the contacts of this stroke alone.
        pool::putBack(referee, pool::judge(pool::Match{}, contacts).spotted);
    }
    // Whole numbers are compared without tolerance: one unit of difference in one ball is enough
    // to fail.
    bool sameAsReferee() const {
        return TableState::of(referee).map == table->getCurrentMap().map &&
               referee.getMapFlag() == table->physics().getMapFlag();
    }
};
} // namespace

TEST_CASE("a whole shot by touches: aim, pull, roll, pot") {
    Hall player;
    // Ball 1 before the lower middle pocket.
    const Value map =
        Value::of({{0, Value::list({0, -40})}, {1, Value::list({0, -160})}, {2, Value::list({300, 90})}});
    const auto table = std::make_shared<Logic_poolGeneral>(*player.scene, TableState::ofRecord(map));
    std::vector<int> fallen;
    int ends = 0;
    table->evBall2Bag.add([&](int ball, int, int) { fallen.push_back(ball); });
    table->evHitEnd.add([&](bool, bool) { ++ends; });
    table->startGame();
    player.wait(0.5);
    player.tapAt(player.glassOf(1)); // to aim at it
    // The cue ball at y -40 and ball 1 at y -160 have the same x, so the aim must point straight
    // along negative y.
    CHECK(table->aim().y < -65000);
    player.shoot("table_aim");

    player.pull(2);
    player.pull(0);
    player.wait(1);
    CHECK(ends == 0); // called off, or too weak to count

    player.pull(110);
    player.wait(0.4);
    player.shoot("table_roll");
    player.wait(8);
    // Exactly one end, so neither of the two small pulls has counted late.
    CHECK(ends == 1);
    CHECK(fallen == std::vector{1});
    CHECK_FALSE(player.scene->getBalls()[1]->getIsLive());
    player.shoot("table_rest");
    table->remove();
}

TEST_CASE("the cue ball is carried to where it may lie, and its way is told") {
    Match match;
    match.tellTurn("play.playing", "start");
    match.wait(1);
    const Point from = match.glassOf(0);
    const double scale = match.glassOf(1).x - match.glassOf(0).x; // of 432 table units, or a little less
    const double begun = match.program->app.time();
    match.touch(SDL_FINGERDOWN, from);
    for (int i = 1; i <= 30; ++i) match.touch(SDL_FINGERMOTION, {from.x + scale * i / 30, from.y + i * 4});
    match.shoot("table_hand");
    match.touch(SDL_FINGERUP, {from.x + scale, from.y + 120});
    // It stays behind the line, and was told some ten times a second.
    CHECK(match.table->physics().getPosition(0).x == -29491);
    CHECK(match.times("play.free_ball") >= 4);
    // The limit grows with the time the drag took: after 2 seconds it is 3 + 20 = 23 messages.
    CHECK(match.times("play.free_ball") <= 3 + 10 * (match.program->app.time() - begun));
    // The end of the turn takes it out of the hand.
    match.touch(SDL_FINGERDOWN, match.glassOf(0));
    // The referee never took over the carried place, so its map puts the cue ball back, and the
    // motion that follows must not move it again.
    match.tellTurn("play.looking", "turn");
    match.wait(0.3);
    match.touch(SDL_FINGERMOTION, from);
    match.touch(SDL_FINGERUP, from);
    CHECK(match.sameAsReferee());
}

TEST_CASE("rulings wait until the balls lie") {
    Match match;
    match.tellTurn("play.playing", "start");
    match.wait(1);
    pool::Hit stroke;
    // Takes the stroke as the game made it from the pull, so the referee can play the very same
    // numbers.
    match.table->evHitBegin.add([&](const pool::Hit& hit) { stroke = hit; });
    match.pull(250);
    match.wait(1.5);
    REQUIRE(stroke.force > 0);
    CHECK(match.times("play.hit") == 1);
    match.play(stroke);
    match.turns.clear();
    // This ruling arrives while the balls still roll. No turn may be told after half a second, and
    // exactly one once they lie.
    match.tellTurn("play.looking", "turn");
    match.wait(0.5);
    CHECK(match.turns.empty());
    CHECK(match.table->isMoving());
    match.program->host.step(Journey::aFrame());
    CHECK(display().canvas.statistics().calls <= 40);
    match.shoot("table_break");
    match.wait(15);
    CHECK(match.turns == std::vector{1});
    CHECK(match.sameAsReferee());
    match.shoot("table_looking");
}

TEST_CASE("the other player's hand is seen at work, and his stroke ends here as there, to the last bit") {
    Match match(1);
    match.tellTurn("play.looking", "start");
    match.wait(0.5);
    match.push("play.free_ball", {{"x", -40000}, {"y", 5000}});
    match.wait(0.3);
    match.push("play.move_subline", {{"x", 65000}, {"y", 8000}});
    match.push("play.move_subline", {{"x", 65300}, {"y", -4600}});
    match.wait(0.8); // also where one frame takes long
    CHECK(match.table->aim() == Aim{65300, -4600});
    const pool::Hit stroke{50000, 65300, -4600, 0, 9000};
    match.push("play.hit", {{"vigor", stroke.force},
                            {"rx", stroke.ax},
                            {"ry", stroke.ay},
                            {"tx", stroke.sx},
                            {"ty", stroke.sy},
                            {"selfHoleBall", 2}});
    // The referee moves the cue ball to the pushed place before it plays, since both tables must
    // start alike to end alike.
    REQUIRE(match.referee.freeBall(-40000, 5000, 0));
    match.play(stroke);
    int differences = 0;
    // doctest runs the case from its beginning for each subcase, so the second has a new match and
    // not what the first left.
    SUBCASE("alike") {}
    SUBCASE("a difference is named, and the referee's table holds") {
        int ball = 1;
        while (!match.referee.isOnTable(ball)) ++ball;
        const pool::Position at = match.referee.getPosition(ball);
        // Shifts the first ball still on the table along x by the smallest step that freeBall()
        // accepts. The pushed map then differs from what the game worked out, which must give one
        // line in the log and leave the ball at the referee's place.
        for (int aside = 1; !match.referee.freeBall(at.x + aside, at.y, ball); ++aside) REQUIRE(aside < 5000);
        differences = 1;
    }
    match.tellTurn("play.playing", "turn");
    match.wait(16);
    CHECK(match.faults->with("differs from the referee's") == differences);
    CHECK(match.table->getPlayerInfo(1)["selfHoleBall"].whole() == 2);
    // The 1 comes from play.looking at the start, the 0 from the ruling after the stroke.
    CHECK(match.turns == std::vector{1, 0});
    CHECK(match.sameAsReferee());
}

TEST_CASE("nonsense is dropped, and the whole table asked for") {
    struct Case {
        const char* cmd;
        Value message;
    };
    Match match(1);
    const Value wild = Value::of({{"vigor", 9e9}, {"rx", 1}, {"ry", 0}, {"tx", 0}, {"ty", 0}});
    // In order: a force beyond a 32-bit int, a stroke without its fields, an aim without
    // direction, text for a number, and a map of 3 places instead of 32.
    for (const Case& one :
         {Case{"play.hit", wild}, Case{"play.hit", Value::of()},
          Case{"play.move_subline", Value::of({{"x", 0}, {"y", 0}})},
          Case{"play.free_ball", Value::of({{"x", "far"}})},
          Case{"play.playing", Value::of({{"detail", "turn"}, {"map", Value::list({1, 2, 3})}})}}) {
        CAPTURE(one.cmd);
        match.begin(1);
        match.tellTurn("play.looking", "start");
        match.wait(0.5);
        // Cleared after the table has begun, so that only what the nonsense sets off is counted.
        match.asked.clear();
        match.turns.clear();
        const Value message = one.message.clone();
        message.set("cmd", one.cmd);
        netManager().base_pool.evOnRequest(message);
        match.wait(0.2);
        CHECK(match.times("play.reline") == 1);
        CHECK(match.turns.empty());
        CHECK(match.sameAsReferee());
    }
}

TEST_CASE("an end is told once, whatever comes after it") {
    Match match;
    match.push("play.win");
    match.push("play.lose");
    match.push("play.settle", {{"result", Value::of()}});
    match.wait(1);
    CHECK(match.results == std::vector<bool>{true});
    CHECK(match.table->isOver());
}

TEST_CASE("nobody plays on in a match that was over before the line came back") {
    Match match;
    int takeovers = 0;
    match.table->evAIAutoTurn.add([&](bool) { ++takeovers; });
    // The reply is an error and yet carries the result, which has to be told as the end of the
    // match.
    match.server->scripted["play.reline"] = Value::of({{"err", errors::over}, {"result", "lose"}});
    match.network->cut();
    match.wait(12);
    CHECK(match.results == std::vector<bool>{false});
    CHECK(takeovers == 0);
}

TEST_CASE("a match against the server's computer, with the line lost in a shot") {
    Hall player;
    player.program->app.random = Random(2); // a match of more than a few strokes
    Value record;
    net<Net_club>().apply(1, [&](const Value& error, const Value& reply) {
        CHECK_FALSE(error.truth());
        record = reply;
    });
    player.wait(12);
    REQUIRE(record["map"].size() == 32);
    const auto table = std::make_shared<Logic_poolEight>(*player.scene, record);
    int turns = 0, relines = 0, ends = 0;
    bool isMine = false;
    table->evTurn.add([&](int who, bool) { ++turns, isMine = who == 0; });
    // After a reconnect the turn is read from the table, so a turn that came back with the reply
    // is played too.
    table->evReline.add([&](const Value&) { ++relines, isMine = table->getPlayer() == 0; });
    table->evResult.add([&](bool) { ++ends; });
    table->startGame();
    table->clubNet().ready([](const Value&, const Value&) {});
    player.wait(4);
    table->openingOver();
    for (int round = 0, shots = 0; round < 400 && ends == 0 && shots < 6; ++round) {
        player.wait(1);
        // Takes the flag and lowers it at once, so each turn gives one pull, and the next pull
        // needs a new evTurn or evReline.
        if (!std::exchange(isMine, false)) continue;
        table->helpAimNextObj();
        player.pull(200);
        player.wait(0.6);
        if (++shots == 3) player.network->cut();
    }
    player.wait(20);
    CHECK(turns > 5);
    CHECK(relines >= 1);
    // The game and the server work out each stroke for themselves; no line here means that their
    // tables agreed, also across the lost line.
    CHECK(player.faults->with("differs from the referee's") == 0);
    table->remove();
}
