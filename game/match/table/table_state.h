// Where all balls lie: as records lay a table out, and as the server tells it.
#pragma once

#include "engine/core/value.h"
#include "pool/physics.h"

#include <array>
#include <optional>

struct TableState {
    std::array<int, 2 * pool::BALLS> map{}; // x0, y0, x1, y1 ... in units of the physics
    unsigned mapFlag = 0;                   // bit i: ball i is off the table

    // From a message's `map`, 32 numbers, and its `mapFlag`; without one no ball is off. Nothing when it is no
    // table: too short, or numbers beyond it.
    static std::optional<TableState> ofServer(const Value& message);
    // From a record: {x, y} in table units by ball number; a ball without a place is off.
    static TableState ofRecord(const Value& map);
    static TableState of(const pool::Physics& physics);

    bool isOff(int ball) const { return mapFlag >> ball & 1; }
};
