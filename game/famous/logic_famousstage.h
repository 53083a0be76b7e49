// What the campaign's stages have in common when somebody plays them alone: the table with all around it, the tips
// before it, the boss who looks in, the record of the shots, and the server that judges it.
#pragma once

#include "framework/touch/tree.h"
#include "game/famous/boss_guide.h"
#include "game/frame/game_net.h"
#include "game/frame/logic.h"
#include "game/match/table/table_state.h"
#include "pool/physics.h"

#include <memory>
#include <string>

class Dialog_famousReadyTips;
class Dialog_frameIcon;
class GameDialog;
class Logic_poolGeneral;
class Scene_game;
struct TipReward;

// "famousGameNormal" and "famousGameSpecial": lives that may come back, the stage's id, what famous.startGame told.
class Logic_famousStage : public Logic {
  protected:
    // Lays the table out. Without one the player is on the way back already, and it gives false.
    bool build(const std::string& stageId, const std::optional<TableState>& map, const char* skin,
               const std::string& gameType, const BossWords::Groups& words);
    // All listeners are there: the tips open, and then the stage begins.
    void open();

    virtual double score() const { return 0; } // for the tips
    void tellScore();                          // it has changed, and they may lie open
    virtual void opened() {}                   // the tips have closed for the first time
    // The server has judged. `lives` is what the player had before.
    virtual void settled(const Value& reply, int lives) = 0;

    // The campaign that the stage belongs to: its lives, its word on the shots, and the way back to it.
    virtual int lives() const;
    virtual void judge(const Value& shots, GameNet::Callback answered);
    virtual void leave();
    virtual std::shared_ptr<GameDialog> openTips(const Value& tip);
    virtual TipReward tipReward() const;

    // A row of the record: "freeball", "hit" or "timeout".
    void record(const char* type, const Value& args);
    void recordStroke(const char* type, const pool::Hit& hit, int number);

    // Nothing is left to play: asks the server, again and again if need be.
    void finish();
    bool isOver() const { return isOver_; }
    const Value& shots() const { return shots_; }

    int sceneNumber() const;
    std::string stageId_;
    std::shared_ptr<Scene_game> scene_;
    std::shared_ptr<Logic_poolGeneral> table_;
    std::shared_ptr<Logic_famousBossGuide> boss_;
    ui::TouchLock lock_;
    std::shared_ptr<void> quiet_; // no rewards over a running stage

  private:
    void fillMenu();
    void showTips();
    void askToLeave();

    Value tip_;
    Value shots_ = Value::list();
    bool isOpened_ = false, isOver_ = false;
    std::weak_ptr<Dialog_frameIcon> question_;
    std::weak_ptr<Dialog_famousReadyTips> tips_;
};

// Offers lives to who has too few, as that dialog's record says; `bought` is told only then.
void buyLives(const std::string& dialog, std::function<void(int)> bought);
