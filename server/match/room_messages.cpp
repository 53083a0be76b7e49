// What a room tells its players, each from their own side.
#include "server/match/room.h"

#include <algorithm>
#include <cmath>

using namespace pool;

namespace {

// The cue ball comes first, and balls that are gone are not skipped, because the place in the list
// is all that says which ball is meant: ball 3 is the fourth pair, so three pairs stand before it.
Value mapOf(const Physics& table) {
    const Value map = Value::list();
    for (int ball = 0; ball < BALLS; ++ball) {
        const Position at = table.getPosition(ball);
        map.add(at.x);
        map.add(at.y);
    }
    return map;
}

// Keeps the runs and the balls in them in the referee's order. Runs of a single ball go along too,
// unlike in a stage's result.
Value runsOf(const std::vector<Runs::Run>& runs) {
    const Value all = Value::list();
    for (const Runs::Run& run : runs) {
        const Value one = Value::list();
        for (const int ball : run) one.add(ball);
        all.add(one);
    }
    return all;
}

template <class Counts> Value listOf(const Counts& counts) {
    const Value list = Value::list();
    for (const int count : counts) list.add(count);
    return list;
}

// What the referee says of a foul: to who made it, and to the other.
const char* tipOf(Reason reason, bool own) {
    switch (reason) {
    case Reason::scratch:
        return own ? "102001" : "103001";
    case Reason::wrongBall:
        return own ? "102002" : "103002";
    case Reason::noCushion:
        return own ? "102003" : "103003";
    case Reason::noContact:
        return own ? "102004" : "103004";
    case Reason::weakBreak:
        return own ? "102005" : "103005";
    // Every other reason shares this one pair, so a new kind of foul is told with these texts
    // until it has a case of its own.
    default:
        return own ? "105001" : "105002";
    }
}

// Why the match has ended.
const char* endTipOf(Reason ending, bool isWon) {
    switch (ending) {
    case Reason::blackPotted:
        return isWon ? "104003" : "104004";
    case Reason::blackEarly:
        return isWon ? "104005" : "104006";
    case Reason::blackFoul:
        return isWon ? "104007" : "104008";
    case Reason::tooManyFouls:
        return isWon ? "104009" : "104010";
    case Reason::gaveUp:
        return isWon ? "104011" : "104002";
    // Only the winner learns from the id that the other gave up. The loser gets the same "104002"
    // for giving up as for an end that has no case here.
    default:
        return isWon ? "104001" : "104002";
    }
}

} // namespace

void Room::tell(int seat, const char* cmd, const Value& message) {
    // Which came before. What the other one hears doesn't hurry them.
    if (std::any_of(moves_.begin(), moves_.end(), [&](const Move& one) { return one.watcher == seat; }))
        passMoves();
    // An empty uid is the computer's own seat, which has no phone to tell. A player whom the
    // computer stands in for still has a uid, so the messages go on to them.
    if (!plan_.seats[seat].uid.empty()) hall_.tell(plan_.seats[seat].uid, cmd, message);
}

Value Room::pointOf(Spot spot) {
    return Value::of({{"x", spot.x}, {"y", spot.y}});
}

Value Room::standing(int seat) const {
    const Match& match = referee_.match();
    // All of it is turned to the side of `seat`: 0 is whoever reads it, 1 the other. When seat 1
    // shoots, seat 1 reads player 0 and seat 0 reads player 1. The time left is rounded to tenths
    // of a second, so 12.34 goes out as 12.3.
    const Value table = Value::of({{"player", shooter() == seat ? 0 : 1},
                                   {"color", static_cast<int>(match.groups[seat])},
                                   {"map", mapOf(referee_.table())},
                                   {"mapFlag", referee_.table().getMapFlag()},
                                   {"isOpenBall", match.untouched},
                                   {"isBehindLine", isBehindLine(seat)},
                                   {"foulCount", foulCounts(seat)},
                                   {"playingTime", std::round(timeLeft() * 10) / 10},
                                   {"praiseInfo", praisesOf(seat)}});
    // Without a chess clock in the plan the key is left out altogether, not sent as zero.
    if (plan_.thinkTime > 0) table.set("clocks", clocks(seat));
    return table;
}

Value Room::record(int seat) const {
    const Value record = standing(seat);
    record.set("serverid", plan_.id);
    record.set("gameId", plan_.id);
    record.set("enemy", plan_.seats[1 - seat].card);
    // The mode's own fields are set last, on top of the standing. A plan whose extra is no table
    // adds nothing.
    if (const Table* extra = plan_.extra.table())
        for (const Value::Field& one : extra->fields()) record.set(one.key, one.value);
    return record;
}

Value Room::foulCounts(int seat) const {
    const auto& fouls = referee_.match().fouls;
    // Own fouls come first: with 2 for seat 0 and none for seat 1, seat 0 reads 2, 0 and seat 1
    // reads 0, 2.
    return Value::list({fouls[seat], fouls[1 - seat]});
}

Value Room::figuresOf(int seat) const {
    const Figures& figures = referee_.figures(seat);
    return Value::of({{"selfHoleBall", figures.ownBalls},
                      {"comboShot", runsOf(figures.runs.shots)},
                      {"comboNum", runsOf(figures.runs.numbers)}});
}

// As phones tell it themselves. Their place 0 would be lost on the way, so the keys are texts.
Value Room::praisesOf(int seat) const {
    const Value kinds = Value::of(), levels = Value::of();
    // Kinds are told for this player alone, the levels below for both sides.
    for (size_t kind = 0; kind < praised_[seat].kinds.size(); ++kind)
        kinds.set(std::to_string(kind), praised_[seat].kinds[kind]);
    // Key "0" is the reader and "1" the other, whatever their seats: for seat 1, "0" holds the
    // levels of seat 1 and "1" those of seat 0.
    for (const int player : {0, 1})
        levels.set(std::to_string(player), listOf(praised_[player == 0 ? seat : 1 - seat].levels));
    return Value::of({{"praiseTypeList", kinds}, {"praiseLevelList", levels}});
}

void Room::tellTurn(int seat, std::string_view detail, Reason reason) {
    const bool shoots = shooter() == seat;
    const Value message = standing(seat);
    message.set("detail", detail);
    // The turn must have passed before this is called, as whoever doesn't shoot now is taken for
    // the one who fouled. When seat 0 pots the cue ball and seat 1 is to shoot, seat 0 gets
    // "102001" with play.looking, and seat 1 gets "103001" with play.playing.
    if (detail == "foul") message.set("id", tipOf(reason, !shoots));
    tell(seat, shoots ? "play.playing" : "play.looking", message);
}

// To a player who looks on while the computer plays, or no longer does.
void Room::tellHouse(int seat, bool isPlaying) {
    tell(seat, "play.ownAIAutoTurn", Value::of({{"isAuto", isPlaying}}));
}

void Room::tellEnd(int seat) {
    const bool isWon = winner() == seat;
    // The result goes out before the settlement, so that a phone knows who won when it hears what
    // that brought.
    tell(seat, isWon ? "play.win" : "play.lose",
         Value::of({{"foulCount", foulCounts(seat)}, {"id", endTipOf(referee_.ending(), isWon)}}));
    // Reads what was booked earlier, so settled_ has to be filled before the ends are told. A seat
    // for which nothing was booked gets no such push.
    if (!settled_[seat].isNothing()) tell(seat, "play.settle", Value::of({{"result", settled_[seat]}}));
}

// Works for the first telling and for a repeated one, as it only reads what is settled. The
// computer's own seat then leaves after 6 to 15 seconds, by the same way as a player.
void Room::tellEnds() {
    for (int seat = 0; seat < 2; ++seat) {
        tellEnd(seat);
        if (plan_.seats[seat].uid.empty())
            agent_->after(random_.randomf(6, 15), [this, seat] { leave(seat); });
    }
}
