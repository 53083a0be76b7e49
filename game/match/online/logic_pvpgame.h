// The screen of matches that two people play for chips and praise: in the club, among friends.
#pragma once

#include "game/frame/logic.h"
#include "game/match/net_praise.h"
#include "game/match/online/logic_battlegame.h"
#include "game/match/results/change_tips.h"
#include "game/match/results/widget_clubresult.h"

#include <memory>
#include <optional>
#include <string>

class Dialog_frameIcon;
class Logic_gameResult;
class Scene_game;

// A mode is a row of what differs.
struct PvpMode {
    BattleRules rules;
    std::string level; // the id of the room or stage, for which praise is paid
    MatchSystem system = MatchSystem::club;
    int experience = 0;             // the level of it
    double prize = 0;               // chips for the winner
    double enemyVipShare = 1;       // of the other one's praise chips, when that player has a VIP level
    const char* cueBonus = nullptr; // "club": what the cue brings beside; none in other modes
    std::string bonusLevel;         // the id by which that is asked for, when it isn't `level`
    int ball = 2;                   // of the result
    // Who asks what the praise is worth.
    void (Net_praise::*praise)(const std::string&, const Value&,
                               GameNet::Callback) = &Net_praise::praiseReward;
    const char* back = "main";   // the screen after it
    Args backWith;               // what that screen is told
    const char* exit = "301007"; // the question before it is given up
    bool mustAgree = false;      // giving up counts once the server has agreed
    bool quittersLearn = true;   // who gives up has the experience of a loss
    bool keepsScore = false;     // 1 : 0 in place of the prize
    bool isHost = false;         // the other one lives here, and never leaves after a match
    bool isRound = false;        // of something greater: there is neither a prize nor a score
    Value presence;              // what friends see
};

// A mode fills its row in `start`, then calls begin.
class Logic_pvpGame : public Logic {
  protected:
    void begin(PvpMode mode, const Value& record);
    // What only the mode books, at once when the match is decided.
    virtual void decided(bool) {}
    // The table is there, and nobody has begun: what only the mode adds to it.
    virtual void seated(Scene_game&, Logic_battleGame&) {}
    virtual std::shared_ptr<Widget_clubResult> newPanel(gameui::UIBase& father) {
        return make<Widget_clubResult>(father);
    }
    // A mode with a panel of another kind makes it before the match, and plays it when all has been told.
    virtual void makePanel(gameui::UIBase& father);
    virtual void showPanel(Logic_gameResult& result);
    // What the mode asks the server before the result.
    virtual void refresh(std::function<void()> done) { done(); }
    // The ways on from the result.
    virtual void showButtons(Scene_game& scene);
    // What only the mode adds to the result.
    virtual void celebrate(Scene_game&) {}
    // The result's right button: its word, if there is one, and what it does.
    virtual const char* moreWord(bool /*isWon*/) const { return nullptr; }
    virtual void more() {}
    void leave();

    bool isWon() const { return isWon_; }
    const Value& enemy() const { return battle_->enemy(); }
    PraiseTally::Levels praises() const;
    const PraiseTally::Chips& praiseChips() const { return praiseChips_; }
    void setExperience(int level) { mode_.experience = level; }

  private:
    void fillMenu();
    void ended(bool isWon);
    void cancelled();
    void askPraise();
    void askCueBonus();
    void tellChanges();
    void showResult();
    void countPraise();
    void askToGiveUp();
    void giveUp();
    void abandoned(); // there is no match to play

    PvpMode mode_;
    std::shared_ptr<Scene_game> scene_;
    std::shared_ptr<Logic_battleGame> battle_;
    std::shared_ptr<Widget_clubResult> panel_;
    std::shared_ptr<Dialog_frameIcon> question_;
    std::shared_ptr<void> quiet_; // no pop-up lies over the match
    bool isGivingUp_ = false;
    std::optional<bool> unheard_; // how the match ended while the player was giving up
    // The result.
    bool isOver_ = false, isWon_ = false;
    Widget_clubResult::Chips praiseChips_{};
    Value cueBonus_;
};
