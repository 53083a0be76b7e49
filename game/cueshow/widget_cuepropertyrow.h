// One property of a cue.
#pragma once

#include "game/cueshow/cue_value.h"
#include "game/frame/game_view.h"

#include <memory>
#include <optional>
#include <vector>

class Action_newCueAddNum;

// The two kinds of rows: those that the player tunes have a sign and a bar, the others a unit.
struct CuePropertyKind {
    const char *layout, *title, *number, *change;
    const std::vector<CueProperty>& (*keys)();
    bool isTuned;
};
extern const CuePropertyKind cuePropertyDebug, cuePropertyNormal;

class Widget_cuePropertyRow : public GameWidget {
  public:
    static constexpr double countTime = 0.5; // seconds

    // Of one of the kind's keys, from 1.
    Widget_cuePropertyRow(gameui::UIBase& father, const CuePropertyKind& kind, size_t place);

    void setMode(CueValue mode) { mode_ = mode; }
    void setInfo(const Cue& cue); // at once; only the bar glides there
    // Counts to the cue's value and says by how much it has changed. False when there is nothing to count: the
    // value is the same, or none was ever shown.
    bool update(const Cue& cue);

  private:
    void write(double value);
    void fill(double value);

    const CuePropertyKind& kind_;
    const CueProperty key_;
    CueValue mode_ = CueValue::total;
    std::optional<int> property_; // that is shown, or being counted to
    double shown_ = 0;            // where the bar has come to
    const std::shared_ptr<Action_newCueAddNum> change_;
    Handle counting_;
};
