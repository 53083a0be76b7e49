// One property of a cue.
#pragma once

#include "game/cueshow/cue_value.h"
#include "game/frame/game_view.h"

#include <memory>
#include <optional>

class Action_newCueAddNum;

class Widget_cuePropertyRow : public GameWidget {
  public:
    static constexpr double countTime = 0.5; // seconds

    void setMode(CueValue mode) { mode_ = mode; }
    void setInfo(const Cue& cue);
    // Counts to the cue's value and says by how much it has changed. False when there is nothing to count:
    // the value is the same, or none was ever shown.
    bool update(const Cue& cue);

  protected:
    struct Layout {
        const char *key, *title, *number, *change;
    };
    Widget_cuePropertyRow(gameui::UIBase& father, const Layout& layout, CueProperty key);

    // What goes with the number. It follows a count frame by frame, and glides over to another cue.
    virtual void fill(double value) = 0;

    const CueProperty key_;

  private:
    void write(double value);
    void glide(double value);

    const Layout layout_;
    CueValue mode_ = CueValue::total;
    std::optional<int> property_; // that is shown, or being counted to
    double filled_ = 0;
    std::shared_ptr<Action_newCueAddNum> change_; // none before the first change
    Handle counting_;
};

// Power, spin and aim, which the player tunes: with a sign and a bar. Places are those of
// getDebugPropertyIdx, from 1.
class Widget_cuePropertyDebug : public Widget_cuePropertyRow {
  public:
    Widget_cuePropertyDebug(gameui::UIBase& father, int place);

  private:
    void fill(double value) override;
};

// What the cue earns; pale where that is nothing. Places are those of getNormalPropertyIdx, from 1.
class Widget_cuePropertyNormal : public Widget_cuePropertyRow {
  public:
    Widget_cuePropertyNormal(gameui::UIBase& father, int place);

  private:
    void fill(double value) override;
};
