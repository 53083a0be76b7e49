// Packs for money: those that can be had once, and those of a feast or with a cue.
#pragma once

#include "game/frame/dialog.h"

#include <memory>

class Widget_newGift;

// One of two packs at a time; arrows lead from one to the other while both can be had.
class Dialog_newGift : public GameDialog {
  public:
    Dialog_newGift();

  private:
    void step(int by);
    void showPack();

    std::shared_ptr<Widget_newGift> pack_;
    int shown_ = 1;
    bool areBothOpen_ = false;
};

class Dialog_firstGift : public GameDialog {
  public:
    Dialog_firstGift();
};

// The packs of an activity side by side.
class GiftActivity : public GameDialog {
  protected:
    struct Look {
        const char *activity, *list, *title, *picture;
    };
    explicit GiftActivity(const Look& look);
};

class Dialog_limitTimeSpecialGift : public GiftActivity {
  public:
    Dialog_limitTimeSpecialGift();
};

class Dialog_yearCueGift : public GiftActivity {
  public:
    Dialog_yearCueGift();
};
