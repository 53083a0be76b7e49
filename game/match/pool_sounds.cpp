#include "game/match/pool_sounds.h"

#include "game/frame/audio.h"
#include "game/frame/define.h"

#include <algorithm>
#include <cmath>
#include <span>

namespace {
// Above the low value and up to the high one; the volume grows between them.
struct Row {
    double low, high, quiet, loud;
    const char* sound;
};

// By the power number of the stroke; strong cues reach beyond 99.
constexpr Row strikes[] = {{1, 30, 30, 100, "sound_collision_cuewithball_small.ogg"},
                           {30, 60, 40, 100, "sound_collision_cuewithball_medium.ogg"},
                           {60, 99, 45, 100, "sound_collision_cuewithball_high.ogg"}};
// By speed, in table units a second.
constexpr Row balls[] = {{20, 2151, 15, 100, "sound_collision_ballwithball.ogg"}};
constexpr Row cushions[] = {{10, 2151, 10, 100, "sound_collision_cushion.ogg"}};
constexpr Row pockets[] = {{100, 300, 15, 80, "sound_pot_1.ogg"},
                           {300, 1000, 20, 90, "sound_pot_2.ogg"},
                           {1000, 2151, 25, 100, "sound_pot_3.ogg"}};

void play(std::span<const Row> rows, double value) {
    value = std::min(value, rows.back().high);
    for (const Row& row : rows)
        if (row.low < value && value <= row.high)
            return GameAudio::playOneSound(row.sound, row.quiet + (value - row.low) * (row.loud - row.quiet) /
                                                                      (row.high - row.low));
}
} // namespace

void pool_sounds::strike(int force) {
    play(strikes, std::ceil(force * 99.0 / pool::T_PHYSICS.HIT_MAX));
}

void pool_sounds::contact(const pool::Contact& contact) {
    const double speed = contact.speed * 1.0 * VSCALE / ONE;
    switch (contact.kind) {
    case pool::Contact::ball:
        return play(balls, speed);
    case pool::Contact::cushion:
        return play(cushions, speed);
    case pool::Contact::pocket:
        return play(pockets, speed);
    }
}
