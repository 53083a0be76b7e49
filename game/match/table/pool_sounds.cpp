/*
 * Scales a stroke's force or a contact's speed to the numbers of the sound table, then finds the
 * row whose range holds the value and plays its sound at a volume between the row's two.
 */
#include "game/match/table/pool_sounds.h"

#include "game/frame/audio.h"
#include "game/frame/data.h"
#include "game/frame/define.h"

#include <algorithm>
#include <cmath>

// Strong cues reach beyond the hardest row, which serves for them, too.
static void playLoud(const char* kind, double value) {
    const Value& rows = programData("audio.sound_game_pool")[kind];
    value = std::min(value, rows[rows.size()]["range"][2].number());
    for (int row = 1; row <= rows.size(); ++row) {
        const Value& range = rows[row]["range"];
        const double low = range[1].number(), high = range[2].number();
        const double quiet = range[3].number(), loud = range[4].number();
        // The low end is left out and the high end belongs to the row, so a value on a shared
        // border plays once. A range of 10 to 20 with volumes 0.2 to 0.6 gives 0.4 for 15.
        if (low < value && value <= high)
            return GameAudio::playOneSound(rows[row]["sound"].text(),
                                           quiet + (value - low) * (loud - quiet) / (high - low));
    }
}

void pool_sounds::strike(int force) {
    // HIT_MAX becomes 99, and a stronger cue goes above it.
    playLoud("cue2ball", std::ceil(force * 99.0 / pool::T_PHYSICS.HIT_MAX));
}

void pool_sounds::contact(const pool::Contact& contact) {
    const double speed = contact.speed * 1.0 * VSCALE / ONE;
    switch (contact.kind) {
    case pool::Contact::ball:
        return playLoud("ball2ball", speed);
    case pool::Contact::cushion:
        return playLoud("ball2cushion", speed);
    case pool::Contact::pocket:
        return playLoud("ball2bag", speed);
    }
}
