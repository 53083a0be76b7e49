// The levels of the master road: strokes on a prepared table, each with balls to pot and rings to come to rest in.
#pragma once

#include "framework/touch/tree.h"
#include "game/frame/logic.h"
#include "game/master/master_score.h"
#include "game/rules/master_level.h"

#include <array>
#include <functional>
#include <memory>
#include <string>
#include <vector>

class Action_halo;
class Bezier;
class Logic_gameCushionLight;
class Logic_gameNoBag;
class Logic_poolGeneral;
class Scene_game;
class Widget_guideLightBg;
class Widget_titleMaster;

// The module that plays a level for this player: its first ones are led by the hand.
std::string masterModuleOf(const std::string& levelId);

// Lays out the level, counts its score and settles it. Who plays it is either the player (Logic_masterLevel) or the
// record (Logic_masterVideo).
class Logic_masterGeneral : public Logic {
  protected:
    // False for an id that there is no level of: the player is on the way to the road then.
    bool build(const std::string& levelId, bool isVideo);
    // All is laid out: play begins.
    void openPlay();

    const MasterMap::Step& step() const { return map_->steps[step_]; }
    const Value& stage() const { return *stage_; }
    bool isKick() const { return map_->isKick; }
    bool isWon() const { return isWon_; }
    // Whether the cue ball may meet it in this step: to pot it, or on the way.
    bool isWanted(int ball) const;
    // The one to aim at.
    int nextBall() const;

    virtual void nextShot() = 0; // the table is ready for the next stroke, also for the first one
    virtual void shotBegins(const pool::Hit&) {}
    virtual void shotEnds(bool /*isPassed*/, int /*ring*/) {}
    virtual void ended(bool isPassed) = 0; // the last stroke was played, or one has failed
    virtual void goOn() = 0;               // the result's right button

    // Hears out all that is said and flies, asks the server what the score is worth, and shows the result. `rewards` are
    // shown in place of the reply's.
    void settle(bool isPassed, bool isVideo, const Value& rewards = {});
    virtual void lost() {}
    virtual void settled() {} // the server has answered
    // What to show isn't the level's score alone: a level that was passed by its film brings experience, too.
    bool bringsExperience_ = false;

    void leaveToRoad();
    // Whether the road itself comes next: its list ends here, or all of it is done.
    bool isRoadNext(int city, int level) const;

    std::string levelId_;
    int city_ = 0;
    std::shared_ptr<Scene_game> scene_;
    std::shared_ptr<Logic_poolGeneral> table_;
    std::shared_ptr<Widget_titleMaster> title_;
    std::shared_ptr<Widget_titleMasterScore> bar_;

  private:
    void fillTitles(bool isVideo);
    void listenToTable();
    void begin(const pool::Hit& hit);
    void end();
    void countKicks(bool untilNone);
    void moveOn();
    void score(Score::From from, int MasterScore::*kind, int points, int index, Point at);

    void showArrows();
    void clearArrows();

    void askServer(bool isVideo, const Value& rewards);
    void reportFirst(const char* what, int lastLevel) const;
    void reportPass(const Value& reply) const;
    void flyMedal(const Value& won);
    void tellChanges(const Value& won, bool hasMedal);
    void showResult(const Value& won, bool hasMedal);

    const MasterMap* map_ = nullptr;
    const Value *stage_ = nullptr, *record_ = nullptr;
    std::vector<int> firstBalls_; // by step
    size_t step_ = 0;
    MasterScore score_;
    std::unique_ptr<MasterPlay> play_; // the strokes so far
    MasterPlay::Shot shot_;            // the one that runs
    size_t kicksSeen_ = 0;
    double struckAt_ = 0;
    Value strokes_ = Value::list();
    bool isWon_ = false;
    std::shared_ptr<void> quiet_; // no rewards over a running level
    ui::TouchLock lock_;
    Handle kicks_;

    std::shared_ptr<Logic_gameFlyGoal> flights_;
    std::shared_ptr<Widget_guideLightBg> lights_;
    std::shared_ptr<Logic_gameNoBag> noBag_;
    std::shared_ptr<Logic_gameCushionLight> cushions_;
    std::shared_ptr<Action_halo> halo_;
    std::shared_ptr<Bezier> cueWay_, ballWay_;
    bool isBallDue_ = true; // the yellow arrows wait for the first blue one
};
