// A stage of the campaign, played again from the phone's record. What a stage pays follows from what is seen here, never
// from what the phone says of it.
#pragma once

#include "game/rules/cue_state.h"

#include <string>

// What misses and fouls cost. Where it is lives, the cue ball lies ready, a time that ran out is a stroke without
// force, and a stage may be given up.
enum class StageRules { points, lives };

struct StageReplay {
    const char* refused = nullptr; // why it can't have been played like that; then the rest says nothing
    bool isPassed = false;
    int stars = 0; // 1 to 3 for a passed score stage
    double score = 0;
    int livesLost = 0;
    // Runs of pots without a miss, and in the order of their numbers, ball by ball: as replies tell them.
    Value comboShot = Value::list(), comboNum = Value::list();
};

// `shots` is the hitProgress of famous.finishGame, `cue` the one that the player has in hand:
//
//     const StageReplay seen = replayStage(stageId, request.args["hitProgress"], WornCue(cue, player.part("equips")));
//     if (seen.refused) return failed(errors::badArguments);
StageReplay replayStage(const std::string& stageId, const Value& shots, const CueState& cue,
                        StageRules rules = StageRules::points);
