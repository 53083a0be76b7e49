// The computer at the table: for itself, and for players who are away.
#include "server/match/room.h"

#include <array>

namespace {

// Of the pack that everybody has.
namespace phrases {
constexpr const char* greeting = "14001001";
constexpr const char* praise = "14001005";
} // namespace phrases

} // namespace

void Room::greet() {
    say(phrases::greeting, 0.6);
}

// For a player's third ball in a row.
void Room::applaud() {
    const pool::Runs& runs = referee_.figures(shooter()).runs;
    if (runs.shots.back().size() == 3 && !plan_.seats[shooter()].uid.empty()) say(phrases::praise, 0.7);
}

// The computer speaks for itself, never for a player who is away.
void Room::say(const char* phrase, double chance) {
    for (int seat = 0; seat < 2; ++seat) {
        if (!plan_.seats[seat].uid.empty() || !plan_.talks || random_.unit() >= chance) continue;
        agent_->after(random_.randomf(1, 3), [this, seat, phrase] {
            talk(seat, Value::of({{"talkID", phrase}}));
        });
    }
}

void Room::think(double wait) {
    hand_ = agent_->after(wait, [this] {
        const Seat& seat = plan_.seats[shooter()];
        // Nobody wins by being away where that counts.
        const bool isKind = seat.isKind || (plan_.mostAway > 0 && !seat.uid.empty());
        turn_ = planTurn(referee_, {seat.strength, seat.style}, seat.cue, aim_, random_, isKind);
        turn_.hurry(pace());
        perform(0);
    });
}

void Room::perform(size_t gesture) {
    const double before = gesture == 0 ? 0 : turn_.gestures[gesture - 1].at;
    if (gesture == turn_.gestures.size()) {
        hand_ = agent_->after(turn_.strikeAt - before, [this] {
            const pool::Placed& stroke = turn_.stroke;
            if (referee_.match().hand != pool::Hand::none) referee_.place(stroke.spot);
            play(shooter(), stroke.hit);
        });
        return;
    }
    hand_ = agent_->after(turn_.gestures[gesture].at - before, [this, gesture] {
        const Gesture& one = turn_.gestures[gesture];
        static constexpr const char* names[] = {"play.free_ball", "play.move_subline", "play.tech_ball"};
        if (one.kind == Gesture::aim) aim_ = {one.x, one.y};
        if (one.kind == Gesture::spin) spin_ = {one.x, one.y};
        tell(1 - shooter(), names[one.kind], pointOf({one.x, one.y}));
        perform(gesture + 1);
    });
}
