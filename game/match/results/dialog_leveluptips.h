// A new level, under a lamp: the bar fills once for each.
#pragma once

#include "game/frame/dialog.h"

#include <memory>
#include <vector>

class GameAction;

// Who has risen, and how far.
class Widget_levelUpTips : public GameWidget {
  public:
    // The level and the experience before the match, and what the match has brought.
    Widget_levelUpTips(gameui::UIBase& father, int lv, int exp, int gained);

    void upgradeStart();
    bool hasGifts() const { return hasGifts_; }

  private:
    // A way of the bar, from 0 to 1, in as many seconds; then the level stands there.
    struct Segment {
        int level;
        double from, to;
    };
    static std::vector<Segment> segmentsOf(int lv, int exp, int gained);

    void play(size_t next);
    void finish();
    void showGifts(const Value& gifts);
    void setLevel(int lv);
    void setBar(double part);

    const std::vector<Segment> segments_;
    const std::shared_ptr<GameAction> action_;
    Handle move_;
    bool hasGifts_ = false;
};

// Opened with what its widget takes. It closes by itself, or at a tap.
class Dialog_levelUpTips : public GameDialog {
  public:
    explicit Dialog_levelUpTips(const Args& args);

  private:
    void onShown() override;
    void onHiding() override;

    const std::shared_ptr<Widget_levelUpTips> panel_;
};
