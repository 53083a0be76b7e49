/*
 * Seats two players in a Room and checks what its calls answer and what each player is told. The
 * hall that Sitting gives the room writes every message to told and counts the settlements, and
 * last and count search that record. Some messages go out within the call, as play.hit does;
 * others come only when app.run has let time pass, hence the many runs of 0.1 seconds before a
 * check. Tests call begin first, unless something has to happen before the match's first moment.
 */
#include "engine/core/app.h"
#include "server/match/form.h"
#include "server/match/room.h"

#include <doctest/doctest.h>

using namespace pool;

namespace {

struct Told {
    std::string uid, cmd;
    Value message;
};

// Two players at a table, and all that they are told. Ann breaks.
struct Sitting {
    // An empty second name seats the computer. Both times are in seconds: thinkTime is each
    // player's clock for the whole match, mostAway how long one may be gone before the match is
    // lost.
    explicit Sitting(const std::string& second = "ben", const Rules& rules = {}, double thinkTime = 0,
                     double mostAway = 0) {
        Room::Plan plan;
        plan.id = "m1";
        plan.seats[0].uid = "ann";
        plan.seats[1].uid = second;
        plan.rules = rules;
        plan.thinkTime = thinkTime;
        plan.mostAway = mostAway;
        Room::Hall hall;
        // Both functions hold on to this, so a Sitting has to stay where it was made as long as
        // its room lives.
        hall.tell = [this](const std::string& uid, const char* cmd, const Value& message) {
            told.push_back({uid, cmd, message});
        };
        hall.settle = [this](const Room&) {
            ++settled;
            // Seat 0 gets "a" and seat 1 gets "b", so a test can see that a result reached the
            // right player.
            return std::array<Value, 2>{"a", "b"};
        };
        room = std::make_unique<Room>(app.root(), app.random, std::move(plan), std::move(hall));
    }

    void begin() {
        room->ready(0);
        room->ready(1);
        app.run(0.1);
    }
    // Both wait until there is somebody to shoot.
    Value strike(int seat, int force, int ax, int ay) {
        return room->strike(seat,
                            Value::of({{"vigor", force}, {"rx", ax}, {"ry", ay}, {"tx", 0}, {"ty", 0}}));
    }
    // The second player strikes softly, the first does nothing, until that holds.
    bool passes(const std::function<bool()>& until) {
        // Gives up after 3000 steps of 0.1, which is 300 seconds, and then returns false unless
        // the condition has come true with the last step.
        for (int i = 0; i < 3000 && !until(); ++i) {
            app.run(0.1);
            if (room->referee().match().player == 1) strike(1, 3000, 0, ONE);
        }
        return until();
    }
    // The last of these that the player was told; nothing when there was none.
    Value last(const std::string& uid, const std::string& cmd) const {
        // The test comes before the decrement, so the unsigned index stops at 0 instead of
        // wrapping round, and an empty record is never read.
        for (size_t i = told.size(); i-- > 0;)
            if (told[i].uid == uid && told[i].cmd == cmd) return told[i].message;
        return {};
    }
    int count(const std::string& uid, const std::string& cmd) const {
        return static_cast<int>(std::count_if(
            told.begin(), told.end(), [&](const Told& one) { return one.uid == uid && one.cmd == cmd; }));
    }

    // Declared before the room and so destroyed after it: the room is built on the app's root and
    // random numbers, and its hall writes to told.
    App app;
    std::vector<Told> told;
    int settled = 0;
    std::unique_ptr<Room> room;
};

} // namespace

TEST_CASE("a stroke is shown to the other, judged, and told to each from their own side") {
    Sitting table;
    table.begin();
    CHECK(table.last("ann", "play.playing")["detail"].text() == "start");
    CHECK(table.last("ben", "play.looking")["detail"].text() == "start");
    // Too soft a break: Ben gets the ball, but only behind the line.
    const Value reply = table.strike(0, 12000, ONE, 0);
    CHECK(reply["err"].isNothing());
    CHECK(reply["comboShot"].isTable());
    // Ben sees the stroke at once, before any time has passed; whose turn is next comes with the
    // run below.
    CHECK(table.last("ben", "play.hit")["vigor"].whole() == 12000);
    table.app.run(0.1);
    // One and the same foul has a different id for each side.
    CHECK(table.last("ann", "play.looking")["id"].text() == "102005");
    CHECK(table.last("ben", "play.playing")["id"].text() == "103005");
    // One's own fouls come first, so the same count reads 1, 0 for Ann and 0, 1 for Ben.
    CHECK(table.last("ann", "play.looking")["foulCount"].same(Value::list({1, 0})));
    CHECK(table.last("ben", "play.playing")["foulCount"].same(Value::list({0, 1})));
    CHECK(table.last("ben", "play.playing")["map"].size() == 32);
    CHECK(table.room->placeBall(1, Value::of({{"x", 0}, {"y", 9000}}))["err"].truth());
    CHECK(table.room->placeBall(1, Value::of({{"x", -40000}, {"y", 9000}}))["err"].isNothing());
    CHECK(table.last("ann", "play.free_ball")["x"].whole() == -40000);
    // A phone that has lost sight of the table doesn't know where the foul came from.
    CHECK(table.room->rejoin(1)["isFreeBall"].truth());
    // The very spot that was refused above is now accepted: since the rejoin the line no longer
    // binds him.
    CHECK(table.room->placeBall(1, Value::of({{"x", 0}, {"y", 9000}}))["err"].isNothing());
}

TEST_CASE("what a changed game sends is refused and changes nothing") {
    Sitting table;
    table.begin();
    // A stroke that would be accepted. Each case spoils one thing about it, so a refusal can only
    // come from that.
    const Value good = Value::of({{"vigor", 30000}, {"rx", ONE}, {"ry", 0}, {"tx", 0}, {"ty", 0}});
    struct {
        const char* what;
        int seat;
        Value::Field change;
    } const cases[] = {{"not one's turn", 1, {"vigor", 30000}},
                       {"no force", 0, {"vigor", 0}},
                       {"more than the cue has", 0, {"vigor", T_PHYSICS.HIT_MAX + 1000}},
                       {"no number", 0, {"vigor", "much"}},
                       {"no aim", 0, {"rx", 0}},
                       {"an endless aim", 0, {"ry", 1e12}},
                       {"too much spin", 0, {"ty", -2 * ONE}},
                       {"from within the rack", 0, {"px", ONE * 216 / 480}},
                       {"from beyond the line", 0, {"px", 0}},
                       {"from outside", 0, {"px", -3 * ONE}}};
    const Value before = table.room->record(0)["map"];
    const size_t told = table.told.size();
    for (const auto& one : cases) {
        CAPTURE(one.what);
        // Changing good itself would carry one case's fault into the next, and into the stroke
        // that has to succeed at the end.
        const Value args = good.clone();
        // Set in every case, so that those which name px give a whole spot.
        args.set("py", 0);
        args.set(one.change.key, one.change.value);
        CHECK(table.room->strike(one.seat, args)["err"].truth());
    }
    CHECK(table.room->turnCue(1, Value::of({{"x", ONE}, {"y", 0}}))["err"].truth());
    CHECK(table.room->turnCue(0, Value::of({{"x", 0}, {"y", 0}}))["err"].truth());
    // Neither part is more than ONE, but together they reach 1.41 * ONE.
    CHECK(table.room->setSpin(0, Value::of({{"x", ONE}, {"y", ONE}}))["err"].truth());
    CHECK(table.room->talk(0, Value::of({{"talkID", "../../x"}}))["err"].truth());
    table.app.run(0.1);
    // Ben hasn't heard of any refused call, not even after time for held back messages.
    CHECK(table.told.size() == told);
    CHECK(table.room->record(0)["map"].same(before));
    // One stroke a turn, also within the same moment.
    CHECK(table.room->strike(0, good)["err"].isNothing());
    // A second stroke is accepted only if the first has left Ann at the table.
    CHECK((table.room->strike(0, good)["err"].truth() || table.room->referee().match().player == 0));
}

TEST_CASE("time runs out, and who never comes is played for") {
    Sitting table;
    table.begin();
    table.app.run(39.5); // the opening, 35 seconds, and a little for what is on its way
    // With the 0.1 of begin, 39.6 seconds have passed and the turn is still Ann's; at 40.1 it has
    // gone to Ben.
    CHECK(table.count("ann", "play.looking") == 0);
    table.app.run(0.5);
    CHECK(table.last("ann", "play.looking")["id"].text() == "105001");
    CHECK(table.last("ben", "play.playing")["id"].text() == "105002");
    CHECK(table.room->rejoin(1)["playingTime"].number() == doctest::Approx(35).epsilon(0.1));
    // Both phones lie on a table somewhere, and aim by themselves: after two silent turns each the computer ends
    // the match.
    for (int second = 0, shooter = -1; second < 1500; ++second) {
        const int now = table.room->referee().match().player;
        // Exchange stores the new shooter and returns the old one, so the cue is turned once when
        // a turn begins and not every second. With isHelp it is the phone's own aiming, which
        // doesn't count as a sign of life.
        if (std::exchange(shooter, now) != now)
            table.room->turnCue(now, Value::of({{"x", ONE}, {"y", 0}, {"isHelp", true}}));
        table.app.run(1);
    }
    CHECK(table.room->isOver());
    // Ann hears once that the other is played for, however many turns that lasts.
    CHECK(table.count("ann", "play.AIAutoTurn") == 1);
    CHECK(table.settled == 1);
}

TEST_CASE("who comes back to a silent phone sees the house play, and has the cue at the first touch") {
    Sitting table;
    table.begin();
    REQUIRE(table.passes([&] { return table.count("ann", "play.ownAIAutoTurn") == 1; }));
    CHECK(table.last("ann", "play.ownAIAutoTurn")["isAuto"].truth());
    // Ann has not struck herself, so the first stroke that Ben sees is the house's. She has to be
    // shown the same one.
    REQUIRE(table.passes([&] { return table.count("ben", "play.hit") == 1; }));
    CHECK(table.last("ann", "play.hit")["vigor"] == table.last("ben", "play.hit")["vigor"]);

    // In the first moment of her next turn.
    REQUIRE(table.passes([&] { return table.room->referee().match().player == 0; }));
    // Without isHelp this is a real touch, and it gives her the cue back.
    CHECK(table.room->turnCue(0, Value::of({{"x", 0}, {"y", ONE}}))["err"].isNothing());
    CHECK_FALSE(table.last("ann", "play.ownAIAutoTurn")["isAuto"].truth());
    const int struck = table.count("ben", "play.hit");
    // Long enough for the house to have played, but short of her 35 seconds.
    table.app.run(25);
    CHECK(table.count("ben", "play.hit") == struck);
    CHECK(table.strike(0, 3000, 0, ONE)["err"].isNothing());
}

TEST_CASE("who has missed the break's announcement has all the time for it, and both see that") {
    Sitting table;
    // Not begin, which would let 0.1 seconds pass: the lines have to break before the start is
    // announced.
    table.room->ready(0);
    table.room->ready(1);
    table.room->lost(0);
    table.room->lost(1);
    table.app.run(9);
    table.room->rejoin(1); // who looks on changes nothing
    table.app.run(0.1);
    // Ben's return has left the clock running. Only when the breaker herself comes back does it
    // start again at 35, for both.
    CHECK(table.last("ben", "play.looking")["playingTime"].number() < 30);
    table.room->rejoin(0);
    table.app.run(0.1);
    for (const auto& [uid, cmd] : {std::pair("ann", "play.playing"), {"ben", "play.looking"}}) {
        CHECK(table.last(uid, cmd)["detail"].text() == "start");
        CHECK(table.last(uid, cmd)["playingTime"].number() == 35);
    }
}

TEST_CASE("where it counts to be there, who is away for a minute has lost, and hasn't won before") {
    Sitting table("", {}, 0, 60);
    table.begin();
    table.strike(0, 40000, ONE, 0);
    table.room->lost(0);
    // The test case runs from the top for each part, so both begin with Ann just gone.
    SUBCASE("back in time") {
        table.app.run(50);
        table.room->rejoin(0);
        // 80 seconds after the line broke, but only the 50 before her return were spent away.
        table.app.run(30);
        CHECK_FALSE(table.room->isOver());
    }
    SUBCASE("for good") {
        // The limit lies between the two checks: 59.5 seconds are still allowed, 60.5 are not.
        table.app.run(59.5);
        CHECK_FALSE(table.room->isOver());
        table.app.run(1);
        CHECK(table.room->winner() == 1);
        CHECK(table.room->quitter() == 0);
        CHECK(table.settled == 1);
    }
}

TEST_CASE("a lost line: the other hears of it, the computer helps out, and the end is told again") {
    Sitting table;
    table.begin();
    table.room->lost(0);
    CHECK(table.count("ben", "play.offline") == 1);
    // Too short an absence for the computer to step in; the 30 seconds further down are enough.
    table.app.run(9);
    CHECK(table.count("ben", "play.AIAutoTurn") == 0);
    CHECK(table.room->rejoin(0)["player"].whole() == 0);
    CHECK(table.count("ben", "play.online") == 1);
    table.app.run(0.1);
    // The break's announcement went with the line.
    CHECK(table.count("ann", "play.playing") == 2);

    table.room->lost(0);
    table.app.run(30);
    CHECK(table.count("ben", "play.AIAutoTurn") == 1);
    CHECK(table.count("ben", "play.hit") >= 1);
    // Ben also sees the computer take aim for her, not just the stroke.
    CHECK(table.count("ben", "play.move_subline") > 5);

    table.room->giveUp(1);
    table.app.run(0.1);
    CHECK(table.settled == 1);
    CHECK(table.room->quitter() == 1);
    CHECK(table.count("ben", "play.lose") == 1);
    // Forgets the first telling of the end, so that what follows can only come from the rejoin.
    table.told.clear();
    CHECK(table.room->rejoin(0)["map"].size() == 32);
    table.app.run(0.1);
    REQUIRE(table.told.size() == 2);
    CHECK(table.told[0].cmd == "play.win");
    // The result that settle gave for seat 0 is told once more. It must have been kept, since
    // settled is still 1 below.
    CHECK(table.told[1].message["result"].text() == "a");
    CHECK(table.settled == 1);
}

TEST_CASE("who gives up a match that is decided hears that it is too late, and loses nothing by it") {
    Sitting table;
    table.begin();
    CHECK(table.room->giveUp(1)["err"].isNothing());
    // Ben's giving up has already decided the match, although no time has passed and nobody has
    // been told yet.
    CHECK(table.room->giveUp(0)["err"].whole() == 21021);
    // Asking again from the same seat is no error and doesn't change who quit.
    CHECK(table.room->giveUp(1)["err"].isNothing()); // the answer was lost
    table.app.run(0.1);
    CHECK(table.room->winner() == 0);
    CHECK(table.room->quitter() == 1);
    CHECK(table.settled == 1);
    CHECK(table.count("ann", "play.win") == 1);
}

TEST_CASE("the computer moves like a finger, and its stroke is the one that it showed") {
    Sitting table("");
    table.begin();
    table.strike(0, 40000, ONE, 0);
    // At most 60 seconds, and it stops within 0.1 of the computer's first stroke, so the last aim
    // told is the one that belongs to it.
    for (int i = 0; i < 600 && table.count("ann", "play.hit") == 0; ++i) {
        table.app.run(0.1);
        // Ann passes.
        if (table.room->referee().match().player == 0) table.strike(0, 3000, 0, ONE);
    }
    const Value hit = table.last("ann", "play.hit"), aim = table.last("ann", "play.move_subline");
    REQUIRE(hit.isTable());
    CHECK(aim["x"] == hit["rx"]);
    CHECK(aim["y"] == hit["ry"]);
    CHECK(table.count("ann", "play.move_subline") > 8);
}

TEST_CASE("a chess clock runs on its player's turns alone, and loses the match for whom it runs out") {
    Sitting table("ben", {}, 30);
    table.begin();
    // Returns one's own time and then the other's, in seconds; the message has them in
    // milliseconds at 1 and 2.
    const auto left = [&](const char* uid, const char* cmd) {
        const Value clocks = table.last(uid, cmd)["clocks"];
        return std::pair(clocks[1].number() / 1000, clocks[2].number() / 1000);
    };
    CHECK(left("ann", "play.playing") == std::pair(30.0, 30.0));
    table.app.run(11); // 5 of them for the opening
    REQUIRE(table.strike(0, 12000, ONE, 0)["err"].isNothing());
    table.app.run(0.1);
    CHECK(left("ben", "play.playing").first == 30);
    // Of the 11 seconds 5 were the opening, so Ann has used about 6 of her 30. Ben's clock hasn't
    // moved.
    CHECK(left("ben", "play.playing").second == doctest::Approx(24).epsilon(0.05));
    // Both are told the same clocks, each with their own first.
    CHECK(left("ann", "play.looking").first == left("ben", "play.playing").second);

    // The phone can't end it before its time, nor by silence put it off. A lost line stops nothing.
    CHECK(table.room->outOfTime(1)["clocks"][1].number() > 25000);
    // Time for the match to end, had the phone been believed while more than 25 seconds were left.
    table.app.run(0.1);
    CHECK_FALSE(table.room->isOver());
    table.room->lost(1);
    table.app.run(5);
    CHECK(table.room->rejoin(1)["clocks"][1].number() < 30000);
    SUBCASE("as the phone says") {
        // Rejoin serves to read the clock here. The phone reports the end with at most 1.5 seconds
        // to go.
        while (!table.room->isOver() && table.room->rejoin(1)["clocks"][1].number() > 1500)
            table.app.run(0.5);
        REQUIRE_FALSE(table.room->isOver());
        table.room->outOfTime(1);
        table.app.run(0.1);
    }
    SUBCASE("by itself") {
        // More than the whole 30 seconds, without a word from the phone.
        table.app.run(40);
    }
    table.app.run(5);
    CHECK(table.room->winner() == 0);
    CHECK(table.count("ben", "play.lose") == 1);
    CHECK(table.settled == 1);
}

TEST_CASE("the computer hurries when little time is left, and never loses by its clock") {
    Sitting table("", {}, 20);
    table.begin();
    for (int second = 0; second < 3000 && !table.room->isOver(); ++second) {
        // Ann strikes as soon as she may, so hardly any time goes by on her side, while the
        // computer has 20 seconds for all its turns.
        table.app.run(1);
        table.strike(0, 6000, ONE, 0); // refused when it isn't Ann's turn
    }
    REQUIRE(table.room->isOver());
    CHECK(table.room->winner() == 1);
}

TEST_CASE("of a flood the other sees the newest, and hears at once of what follows it") {
    Sitting table;
    table.begin();
    table.app.run(4);
    const auto aimAt = [&](int y) {
        CHECK(table.room->turnCue(0, Value::of({{"x", ONE}, {"y", y}}))["err"].isNothing());
    };
    const size_t before = table.told.size();
    // Three messages each time, 3000 in all, with a run of 0.01 after every ten rounds: one second
    // altogether.
    for (int i = 1; i <= 1000; ++i) {
        aimAt(i);
        table.room->setSpin(0, Value::of({{"x", i}, {"y", 0}}));
        table.room->placeBall(0, Value::of({{"x", -40000}, {"y", i}}));
        if (i % 10 == 0) table.app.run(0.01);
    }
    // Up to 22 of each kind may get through; the rest are replaced by newer ones.
    CHECK(table.told.size() - before <= 3 * 22); // in a second
    // After the flood the last state still has to arrive, or Ben would go on looking at an old
    // one.
    table.app.run(0.1);
    CHECK(table.last("ben", "play.move_subline")["y"].whole() == 1000);
    CHECK(table.last("ben", "play.tech_ball")["x"].whole() == 1000);
    CHECK(table.last("ben", "play.free_ball")["y"].whole() == 1000);

    // No time passes between these and the stroke, so the newest aim is still waiting when she
    // strikes.
    aimAt(1);
    aimAt(2);
    aimAt(3);
    table.told.clear();
    REQUIRE(table.strike(0, 12000, ONE, 0)["err"].isNothing());
    table.app.run(1);
    std::string heard;
    for (const Told& one : table.told)
        if (one.uid == "ben") heard += one.cmd.substr(5) + " ";
    // The order matters: aim and spot that were held back go out before the stroke that was played
    // from them.
    CHECK(heard == "move_subline free_ball hit playing ");
    CHECK(table.told[0].message["y"].whole() == 3);
}

TEST_CASE("who comes and goes without end is told of now and then, and how it stands at last") {
    Sitting table;
    table.begin();
    const auto flood = [&](const auto& comeBack) {
        // A number and not an iterator, because told grows meanwhile and may move its entries.
        const size_t before = table.told.size();
        for (int i = 0; i < 500; ++i) {
            table.room->leave(0);
            comeBack();
            table.app.run(0.01);
        }
        const auto isBens = [](const Told& one) { return one.uid == "ben"; };
        const auto first = table.told.begin() + static_cast<std::ptrdiff_t>(before);
        CHECK(std::count_if(first, table.told.end(), isBens) <= 15); // in five seconds
        table.app.run(2);
        // Each round ends with her return, so the last thing Ben hears must be that she is there.
        CHECK(std::find_if(table.told.rbegin(), table.told.rend(), isBens)->cmd == "play.online");
    };
    flood([&] { table.room->rejoin(0); });
    // Any sign from her counts as coming back, even a call without arguments.
    flood([&] { table.room->placeBall(0, {}); });
}

TEST_CASE("an early stroke is played as its turn begins, unless another one or a lost line calls it off") {
    Sitting table;
    table.begin();
    std::vector<bool> answers;
    // A stroke that has to wait returns nothing, and its answer comes later through the function;
    // one that can be played now is answered directly.
    const auto strike = [&](int force) {
        const Value args = Value::of({{"vigor", force}, {"rx", ONE}, {"ry", 0}, {"tx", 0}, {"ty", 0}});
        return table.room->strikeInTurn(
            0, args, [&](const Value& reply) { answers.push_back(reply["err"].isNothing()); });
    };
    CHECK(strike(12000).isNothing());
    CHECK(strike(13000).isNothing());
    // The second stroke has taken the place of the first, which is refused at once and not only
    // when the turn begins.
    CHECK(answers == std::vector{false});
    SUBCASE("played") {
        table.app.run(2);
        CHECK(table.count("ben", "play.hit") == 0);
        table.app.run(2);
        CHECK(answers == std::vector{false, true});
        // The newer of the two was kept.
        CHECK(table.last("ben", "play.hit")["vigor"].whole() == 13000);
    }
    SUBCASE("called off") {
        table.room->lost(0);
        // The waiting stroke is refused the moment the line breaks.
        CHECK(answers == std::vector{false, false});
        table.app.run(8);
        CHECK(table.count("ben", "play.hit") == 0);
        table.app.run(3); // who is away is played for
        CHECK(table.count("ben", "play.AIAutoTurn") == 1);
    }
}

TEST_CASE("a stroke calls off the early one before it, also when the turn has begun meanwhile") {
    Sitting table;
    table.begin();
    int answers = 0;
    const auto strike = [&] {
        const Value args = Value::of({{"vigor", 12000}, {"rx", ONE}, {"ry", 0}, {"tx", 0}, {"ty", 0}});
        return table.room->strikeInTurn(0, args,
                                        [&](const Value& reply) { answers += reply["err"].truth(); });
    };
    // The lost line keeps the break from starting, so the first stroke has to wait; the rejoin
    // then starts the turn.
    table.room->lost(0);
    REQUIRE(strike().isNothing());
    table.room->rejoin(0); // who breaks has all the time for it, from now on
    table.app.run(0.1);
    CHECK(strike()["err"].isNothing());
    // Only refusals are counted: the waiting stroke got one, so it can't be played after the one
    // just made.
    CHECK(answers == 1);
}

TEST_CASE("idle phones whose lines break and come back don't play for ever") {
    for (const double every : {20, 60, 71}) {
        CAPTURE(every);
        Sitting table;
        table.begin();
        for (double time = 0; time < 3600 && !table.room->isOver(); time += every) {
            // Both are there for all but the last second of each round and never touch the cue.
            // Coming back must not wipe out the silent turns, or the match would outlast the hour.
            table.app.run(every - 1);
            for (const int seat : {0, 1}) table.room->lost(seat);
            table.app.run(1);
            for (const int seat : {0, 1}) table.room->rejoin(seat);
        }
        CHECK(table.room->isOver());
    }
}

TEST_CASE("who comes back to a match that the house has played on has time to look at the table") {
    Sitting table;
    table.begin();
    // Ann has been silent for so long that the house has her cue, and it plays on while her line
    // is gone.
    REQUIRE(table.passes([&] { return table.count("ann", "play.ownAIAutoTurn") == 1; }));
    table.room->lost(0);
    table.app.run(30);
    table.room->rejoin(0);
    // Taken after her return, so that what the house did before doesn't count.
    const int struck = table.count("ben", "play.hit"), turns = table.count("ann", "play.playing");
    REQUIRE(table.passes([&] { return table.count("ann", "play.playing") == turns + 1; }));
    // Almost the whole 35 seconds go by without a stroke from the house, although she hasn't
    // touched anything since she came back.
    table.app.run(34);
    CHECK(table.count("ben", "play.hit") == struck);
    CHECK(table.strike(0, 3000, 0, ONE)["err"].isNothing());
}
