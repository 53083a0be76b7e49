/*
 * Brings three sources into one form: a server's message, a layout record and the running physics.
 * Ball i has its x at 2i and its y at 2i + 1 of the map, and bit i of mapFlag says that it is off.
 * Only ofServer checks its numbers and may return nothing; the other two always give a state.
 */
#include "game/match/table/table_state.h"

#include "game/frame/formula.h"

#include <cmath>
#include <cstdlib>

namespace {
// Some hands write numbers as texts.
std::optional<int> wholeOf(const Value& value) {
    const double number = value.isText() ? std::strtod(value.text().c_str(), nullptr) : value.number(NAN);
    // Put as a negation so that NAN, which stands for a value that is no number, fails as well.
    // The range is checked before rounding, so the result fits an int.
    if (!(std::abs(number) <= pool::ONE)) return {};
    return static_cast<int>(std::lround(number));
}
} // namespace

std::optional<TableState> TableState::ofServer(const Value& message) {
    TableState state;
    for (int i = 0; i < 2 * pool::BALLS; ++i) {
        const std::optional<int> place = wholeOf(message["map"][i + 1]);
        if (!place) return {};
        state.map[static_cast<size_t>(i)] = *place;
    }
    const std::optional<int> off = message["mapFlag"].isNothing() ? 0 : wholeOf(message["mapFlag"]);
    // One bit for each of the 16 balls: 3 takes balls 0 and 1 off. A negative number would turn
    // into a huge unsigned one.
    if (!off || *off < 0 || *off > 0xffff) return {};
    state.mapFlag = static_cast<unsigned>(*off);
    return state;
}

TableState TableState::ofRecord(const Value& map) {
    TableState state;
    for (int ball = 0; ball < pool::BALLS; ++ball) {
        const Value& spot = map[ball];
        // A spot may name its numbers x and y or list them as a pair, which counts from 1.
        const Value &x = spot["x"].isNothing() ? spot[1] : spot["x"],
                    &y = spot["y"].isNothing() ? spot[2] : spot["y"];
        if (!spot.isTable()) {
            // The ball's place stays 0, 0, which is also a valid place, so ask isOff before using
            // it.
            state.mapFlag |= 1u << ball;
            continue;
        }
        const Point at = formula::table2physics(x.number(), y.number());
        state.map[static_cast<size_t>(ball) * 2] = static_cast<int>(at.x);
        state.map[static_cast<size_t>(ball) * 2 + 1] = static_cast<int>(at.y);
    }
    return state;
}

TableState TableState::of(const pool::Physics& physics) {
    TableState state;
    for (int ball = 0; ball < pool::BALLS; ++ball) {
        const pool::Position at = physics.getPosition(ball);
        state.map[static_cast<size_t>(ball) * 2] = at.x;
        state.map[static_cast<size_t>(ball) * 2 + 1] = at.y;
    }
    state.mapFlag = physics.getMapFlag();
    return state;
}
