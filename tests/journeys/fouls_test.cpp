// A match of fouls: the cue ball goes from hand to hand, and is drawn on displays of any rate.
#include "server/game/battles.h"
#include "server/game/clock.h"
#include "tests/journeys/striker.h"
#include "tests/server/game/bare_phone.h"

namespace {
// Plays a match whose strokes are meant to foul, and checks that the phone draws the balls where
// the server's referee has them. The constructor brings the player and a second phone, driven by
// the test, into one match. From there play goes through a turn for whichever side has it: lay
// puts down a ball in hand, the stroke is made, and compare sets the drawn table against the
// referee's. The field turn counts the strokes, names the pictures and picks the kind of stroke.
struct Clumsy : Striker {
    BarePhone other;
    double (*const usual)() = nextFrame;
    int turn = 0;

    Clumsy() {
        open("clubReady");
        other.plays = false;
        wait(1);
        tap("btn_readyStart_start");
        other.play("play.apply", Value::of({{"id", 1}}));
        REQUIRE(awaits("cut_powerBar_cue", 20));
        wait(9);
    }
    // A test may have changed the frame rate or shifted the server's clock; the next one has to
    // begin with neither.
    ~Clumsy() { nextFrame = usual, serverAhead = 0; }

    const Referee& referee() const {
        return server->keep<Battles>().last(userInfo().getUid())->room->referee();
    }

    // The free spot farthest from where the cue ball lies.
    pool::Spot farAway() const {
        const pool::Position from = referee().table().getPosition(0);
        pool::Spot best;
        double most = 0;
        for (int x = -58000; x <= 58000; x += 4000)
            for (int y = -26000; y <= 26000; y += 4000) {
                const double way = std::hypot(x - from.x, y - from.y);
                // The distance is tried first, so the referee is asked just about spots that would
                // beat the best so far.
                if (way < most || !referee().mayPlace({x, y}) || !referee().table().isFree(x, y, 0)) continue;
                most = way;
                best = {x, y};
            }
        // Without a free spot most stays 0 and best was never set.
        REQUIRE(most > pool::ONE / 4);
        return best;
    }

    // By a finger, which holds the ball from its lower right; or as the other one's phone tells of it.
    void lay(pool::Spot to) {
        constexpr int steps = 12;
        const pool::Position lies = referee().table().getPosition(0);
        const auto way = [&](int step) {
            // Multiplied before it is divided, so that step 12 of 12 ends on the target itself.
            return pool::Spot{lies.x + (to.x - lies.x) * step / steps,
                              lies.y + (to.y - lies.y) * step / steps};
        };
        const DisplayNode& layer = *find("cont_contentGame_ball")->getNode();
        const auto glass = [&](pool::Spot spot, double aside) {
            const Point at = formula::physics2ccs(spot.x, spot.y);
            return layer.localToScreen({at.x + aside, at.y + aside});
        };
        // Asked once, so that a ball picked up by finger is also put down by finger.
        const bool isOwn = isOnTurn();
        if (isOwn) touch(SDL_FINGERDOWN, glass(way(0), 0));
        for (int i = 1; i <= steps; ++i) {
            if (isOwn)
                touch(SDL_FINGERMOTION, glass(way(i), 50));
            else
                other.ask("play.free_ball", Value::of({{"x", way(i).x}, {"y", way(i).y}}));
            film("fouls_" + std::to_string(turn) + "_carried" + std::to_string(i), 1, 0.1);
        }
        if (isOwn) touch(SDL_FINGERUP, glass(to, 50));
    }

    // At a ball; a soft stroke doesn't reach it, or doesn't send it to a cushion.
    pool::Hit strokeOf(int force) const {
        const pool::Physics& table = referee().table();
        int ball = 1;
        while (!table.isOnTable(ball)) ++ball;
        const pool::Position from = table.getPosition(0), to = table.getPosition(ball);
        // In units of ONE, so the direction below gets the length ONE: a ball 3 across and 4 up
        // gives 0.6 and 0.8 of it.
        const double x = to.x - from.x, y = to.y - from.y, way = std::hypot(x, y) / pool::ONE;
        return {force, static_cast<int>(x / way), static_cast<int>(y / way), 0, 0};
    }

    void compare(const std::string& when) {
        CAPTURE(when);
        const TableState drawn = seen();
        const pool::Physics& truth = referee().table();
        CHECK(drawn.mapFlag == truth.getMapFlag());
        for (int ball = 0; ball < pool::BALLS; ++ball) {
            if (!truth.isOnTable(ball)) continue;
            CAPTURE(ball);
            const pool::Position at = truth.getPosition(ball);
            // Places lie in pairs, x before y: ball 3 has entries 6 and 7.
            const size_t x = static_cast<size_t>(ball) * 2;
            CHECK(std::hypot(drawn.map[x] - at.x, drawn.map[x + 1] - at.y) < pool::ONE / 480.0); // a pixel
        }
        shoot("fouls_" + std::to_string(turn) + "_" + when);
    }

    // Whoever's turn it is, after laying the ball that is in hand.
    void play(int force, double rolls) {
        CAPTURE(turn);
        if (referee().match().hand != pool::Hand::none) {
            const pool::Spot to = farAway();
            lay(to);
            // The drop has to reach the server before its referee is asked.
            wait(0.5);
            const pool::Position lies = referee().table().getPosition(0);
            CHECK(std::hypot(lies.x - to.x, lies.y - to.y) < pool::ONE / 240.0);
            compare("laid");
        }
        const auto fall = wayIntoPocket(referee().table());
        // Turns 2, 3, 6 and 7 take the way into a pocket if there is one, and ignore force; turns
        // 0, 1, 4 and 5 take the stroke at a ball.
        const pool::Hit hit = turn % 4 > 1 && fall ? *fall : strokeOf(force); // either player's, each way
        // Named in full because this play hides the one of Striker.
        if (isOnTurn())
            Striker::play(hit);
        else
            other.ask("play.hit", Value::of({{"vigor", hit.force}, {"rx", hit.ax}, {"ry", hit.ay}}));
        film("fouls_" + std::to_string(turn) + "_rolls", 10, 0.1);
        wait(rolls);
        compare("rests");
        ++turn;
    }
};
} // namespace

TEST_CASE_FIXTURE(Clumsy, "after each foul all balls are seen where the referee has them, at any rate") {
    play(pool::T_PHYSICS.HIT_MAX * 3 / 4, 15); // the break
    double (*const rates[])() = {[] { return 1 / 59.94; }, [] { return 1 / 90.0; }, [] { return 1 / 120.0; }};
    for (const auto rate : rates) {
        nextFrame = rate;
        // Four strokes show each rate both kinds from an even and an odd turn: after the break
        // come soft, pocket, pocket, soft.
        for (int fouls = 0; fouls < 4; ++fouls) {
            play(pool::T_PHYSICS.HIT_MAX / 20, 6);
            // Proves that the stroke was judged a foul, and makes the next play lay the ball
            // first.
            CHECK(referee().match().hand == pool::Hand::anywhere);
        }
    }
}

TEST_CASE_FIXTURE(Clumsy,
                  "a turn has the time that the server gives it, however late the phone hears of it") {
    constexpr int foul = pool::T_PHYSICS.HIT_MAX / 20;
    // Each case starts as the other one's stroke hands over the turn, so a turn of the player's
    // own is fouled away first.
    if (isOnTurn()) play(foul, 6);
    REQUIRE_FALSE(isOnTurn());
    const auto otherPlays = [&] {
        const pool::Hit hit = strokeOf(foul);
        other.ask("play.hit", Value::of({{"vigor", hit.force}, {"rx", hit.ax}, {"ry", hit.ay}}));
        while (!isOnTurn()) program->app.frame(aFrame());
    };
    otherPlays();
    SUBCASE("its line stood still") {
        network->weather.silent = true;
        watch(14);
        network->weather.silent = false;
    }
    SUBCASE("it was put away") {
        sleep(14);
    }
    SUBCASE("the server's clock was put back") {
        serverAhead -= 3600;
    }
    SUBCASE("the server's clock was put ahead, and its line stood still a turn later") {
        serverAhead += 3600;
        // The shifted clock must also hold for a later turn, so this one is played out before the
        // line falls silent.
        wait(6);
        play(foul, 6);
        REQUIRE_FALSE(isOnTurn());
        otherPlays();
        network->weather.silent = true;
        watch(14);
        network->weather.silent = false;
    }
    const Room& room = *server->keep<Battles>().last(userInfo().getUid())->room;
    const int seat = room.seatOf(userInfo().getUid());
    while (room.record(seat)["playingTime"].number() > 3.5) program->app.frame(aFrame());
    // Frames ran until the server's own count was at 3.5 seconds or less; a phone that had lost
    // the 14 seconds would show another number.
    CHECK(textOf("fnt_ingame_time_hint_number") == "3");
}
