// "grandGame": a match of the grand prix, from the opening or from where it was left to its settlement.
#pragma once

#include "game/frame/logic.h"
#include "game/grand/battle_info.h"

#include <memory>

class Logic_battleGame;
class Scene_game;
class Widget_grandResult;

class Logic_grandGame : public Logic {
  public:
    // The match's record, the session's id (else the record's own), whether it is the first lesson.
    void start(const Args& args) override;

  private:
    void fillTitles();
    void follow();
    BothFigures figures() const;
    void updateMultiple();
    void callCombos();
    void openBattleInfo();

    void askSettlement();
    void settled(const Value& settleData);
    void showResult(const Value& settleData);
    // The question after what the server hasn't answered.
    void askAgain(std::function<void()> again);
    void leave();

    Args args_;
    Value record_;
    const GrandSession* session_ = nullptr;
    int position_ = 0;
    bool isGuide_ = false, isWon_ = false, isSettled_ = false;
    std::shared_ptr<Scene_game> scene_;
    std::shared_ptr<Logic_battleGame> battle_;
    std::shared_ptr<Widget_grandBattleInfo> multiple_;
    std::shared_ptr<Action_grandCombo> combo_;
    std::shared_ptr<Widget_grandResult> panel_;
    std::weak_ptr<Dialog_grandBattleInfo> info_;
    std::shared_ptr<void> quiet_; // no pop-up lies over the match
    Handle patience_;
};
