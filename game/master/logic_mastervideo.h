// The ideal shot of a level, played by the master's hand as the record has it.
#pragma once

#include "game/master/logic_mastergeneral.h"

class Logic_masterNormalVideo : public Logic_masterGeneral {
  public:
    // The level's id, and true for the first view: it passes the level. Later views lie above the level itself.
    void start(const Args& args) override;

  protected:
    void nextShot() override;
    void ended(bool isPassed) override;
    void goOn() override;

  private:
    void playShot();
    void pull();
    void passByWatching();
    void finish();
    void close();

    bool isFirst_ = false, isClosing_ = false;
    int shots_ = 0;
    Value rewards_;
};

class Logic_masterKBallVideo : public Logic_masterNormalVideo {};
