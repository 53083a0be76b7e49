// The peak challenge, a prototype: level after level of balls of three kinds, as long as the lives last. "peakReady"
// leads to it, "peakGame" is a run.
#pragma once

#include "game/frame/logic.h"
#include "game/player/ready_scene.h"
#include "game/testers/peak_rules.h"
#include "pool/physics.h"

#include <array>
#include <memory>

class Logic_generalCitys;
class Logic_guideGameTips;
class Logic_poolGeneral;
class Scene_game;
class Text;
class Widget_titleFamous;

// Its records: "peak" in data/templateData.
struct Config_peakChallenge {
    static const Value& getLevelData(int level);
    static const Value& getBallData(const std::string& kind);
};

class Scene_peakReadyTest : public ReadyScene {
  public:
    Scene_peakReadyTest();

    const std::shared_ptr<Logic_generalCitys> citysLogic;
};

class Logic_peakReadyTest : public Logic {
  public:
    void start(const Args&) override;

  private:
    std::shared_ptr<Scene_peakReadyTest> scene_;
};

class Logic_peakChallengeGameTest : public Logic {
  public:
    void start(const Args& args) override; // the first level, from 1

  private:
    void initLevel();
    void scatter(const Value& wanted);
    void record(const pool::Hit& hit);
    void pot(int ball);
    void hitEnd(bool hasCueFallen);
    void show();
    void exitGame();

    PeakRules rules_;
    int level_ = 1, shownLives_ = PeakRules::lives, step_ = 0;
    bool isFreeBall_ = true;                     // the next shot is played with the cue ball in hand
    Value hitData_ = Value::list();              // the shots of this run
    std::array<std::string, pool::BALLS> kinds_; // of the balls on the table; empty: a spare
    std::shared_ptr<Scene_game> scene_;
    std::shared_ptr<Logic_poolGeneral> table_;
    std::shared_ptr<Widget_titleFamous> combo_;
    std::shared_ptr<Text> total_;
    std::shared_ptr<Logic_guideGameTips> tips_;
};
