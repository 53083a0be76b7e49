#include "game/match/table/pool_sounds.h"

#include "game/frame/audio.h"
#include "game/frame/define.h"

#include <algorithm>
#include <cmath>
#include <span>

namespace {
// Above the low value and up to the high one; the volume grows between them.
struct SoundRow {
    double low, high, quiet, loud;
    const char* sound;
};

// By the power number of the stroke; strong cues reach beyond 99.
constexpr SoundRow strikeSounds[] = {{1, 30, 30, 100, "sound_collision_cuewithball_small.ogg"},
                                     {30, 60, 40, 100, "sound_collision_cuewithball_medium.ogg"},
                                     {60, 99, 45, 100, "sound_collision_cuewithball_high.ogg"}};
// By speed, in table units a second.
constexpr SoundRow ballSounds[] = {{20, 2151, 15, 100, "sound_collision_ballwithball.ogg"}};
constexpr SoundRow cushionSounds[] = {{10, 2151, 10, 100, "sound_collision_cushion.ogg"}};
constexpr SoundRow pocketSounds[] = {{100, 300, 15, 80, "sound_pot_1.ogg"},
                                     {300, 1000, 20, 90, "sound_pot_2.ogg"},
                                     {1000, 2151, 25, 100, "sound_pot_3.ogg"}};

void playLoud(std::span<const SoundRow> rows, double value) {
    value = std::min(value, rows.back().high);
    for (const SoundRow& row : rows)
        if (row.low < value && value <= row.high)
            return GameAudio::playOneSound(row.sound, row.quiet + (value - row.low) * (row.loud - row.quiet) /
                                                                      (row.high - row.low));
}
} // namespace

void pool_sounds::strike(int force) {
    playLoud(strikeSounds, std::ceil(force * 99.0 / pool::T_PHYSICS.HIT_MAX));
}

void pool_sounds::contact(const pool::Contact& contact) {
    const double speed = contact.speed * 1.0 * VSCALE / ONE;
    switch (contact.kind) {
    case pool::Contact::ball:
        return playLoud(ballSounds, speed);
    case pool::Contact::cushion:
        return playLoud(cushionSounds, speed);
    case pool::Contact::pocket:
        return playLoud(pocketSounds, speed);
    }
}
