// A level of the master road that the player plays.
#pragma once

#include "game/master/logic_mastergeneral.h"

#include <memory>

class Dialog_buyMasterVideo;
class Dialog_frameIcon;
class GameAction;
class GameDialog;
class Logic_masterSpeech;

class Logic_masterNormal : public Logic_masterGeneral {
  public:
    // The level's id, and true when the road itself leads to it.
    void start(const Args& args) override;

  protected:
    void nextShot() override;
    void shotBegins(const pool::Hit& hit) override;
    void shotEnds(bool isPassed, int ring) override;
    void ended(bool isPassed) override;
    void goOn() override;
    void lost() override;
    void settled() override;

    // The coach has his first word.
    virtual void meetCoach(bool isFromRoad);
    virtual bool canRestart() const { return true; }
    // Not passed before.
    bool isNew() const;

    // The ideal shot: shown at once to who owns it; else it can be bought.
    void playVideo();

    std::shared_ptr<Logic_masterSpeech> coach_;

  private:
    void fillMenu();
    void restart();
    void askToLeave();
    void buyVideo();
    void playOneVideo(bool isFirst);

    std::weak_ptr<GameDialog> question_;
    bool isOver_ = false, isBuying_ = false;
};

// In the kick city a ball is to be kicked out of its rings.
class Logic_masterKBall : public Logic_masterNormal {};

// The first levels lead by the hand: the coach opens each, and one can be left by its ideal shot only.
class Logic_masterGeneralImposedGuide : public Logic_masterNormal {
  protected:
    void meetCoach(bool isFromRoad) override;
    bool canRestart() const override;

  private:
    void teachScoring();
    void pointToVideo();

    std::shared_ptr<GameAction> restart_; // the sign on that button, while it is locked
    bool isUnlocked_ = false;
    ui::TouchLock lesson_;
};
