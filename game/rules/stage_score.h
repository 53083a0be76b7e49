// The points of the campaign's score stages. The phone counts them while balls fall, the server when it plays the record
// again.
#pragma once

#include "game/rules/cue_state.h"
#include "game/rules/stages.h"
#include "pool/pots.h"

enum class StageFoul {
    none,
    timeOut,
    cueBall, // it fell
    empty    // no ball fell, and the cue ball met no other one, or none a cushion
};
StageFoul stageFoul(const pool::Contacts& shot);

// Where shots cost lives, and no points: a miss takes one, the cue ball in a pocket two.
int livesLost(const pool::Contacts& shot);
StageRecord withoutFines(StageRecord stage);

class StageScore {
  public:
    // By what earned them; a cue adds to each kind.
    struct Points {
        double balls = 0, shots = 0, numbers = 0;
        double cueBalls = 0, cueShots = 0, cueNumbers = 0;
        double lost = 0; // by fouls

        double total() const { return balls + shots + numbers + cueBalls + cueShots + cueNumbers - lost; }
    };

    StageScore(const StageRecord& stage, const CueState& cue);

    // A ball falls, the cue ball among them. Gives what it brings.
    double pot(int ball);
    // The balls rest, or the time is over. Gives what the foul costs.
    double endShot(const pool::Contacts& shot);
    double endTime();

    const Points& points() const { return points_; }
    double total() const { return points_.total(); }
    int stars() const;       // 0 to 3; the first one passes the stage
    double progress() const; // of the score bar
    const pool::Runs& runs() const { return runs_; }
    // Balls of the runs that still grow: without a miss, and in the order of their numbers.
    int shotRun() const { return static_cast<int>(runs_.shots.back().size()); }
    int numberRun() const { return static_cast<int>(runs_.numbers.back().size()); }

  private:
    // Of the nth ball after a run's first one.
    using Curve = std::array<double, 3>;
    double fine(double part);

    const StageRecord& stage_;
    double base_ = 0;
    Curve shots_{}, numbers_{};
    double cueBall_, cueShot_, cueNumber_;
    Points points_;
    pool::Runs runs_;
    double earned_ = 0; // what fouls take their part of
};
