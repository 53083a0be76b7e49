// A press on the level button.
#pragma once

#include "game/session/cue.h"

// As long as it lasts, pieces and chips flow into the cue on which it began: by the clock, the more the longer.
// However it ends, what was poured in is reported.
class CueHold {
  public:
    explicit CueHold(CuePtr cue) : cue_(std::move(cue)), levelBefore_(cue_->lv) {}
    CueHold(const CueHold&) = delete;
    CueHold& operator=(const CueHold&) = delete;
    ~CueHold();

    enum class Flow { on, atLimit, noPieces, noChips };
    // So many seconds have passed. Once it has stopped it doesn't flow again.
    Flow pour(double seconds);

    bool hasStopped() const { return flow_ != Flow::on; }
    int poured() const { return poured_; }
    bool hasRaised() const { return cue_->lv > levelBefore_; }

    // Told when the server has refused it, and cue and money are the server's again.
    std::function<void()> refused;

  private:
    void drop(double held);

    const CuePtr cue_;
    const int levelBefore_;
    Flow flow_ = Flow::on;
    double held_ = 0, next_ = 0; // seconds since it began
    int poured_ = 0;
};
