// A match of a contest, from the opening or from where it was left to its settlement.
#pragma once

#include "game/frame/game_net.h"
#include "game/frame/logic.h"
#include "game/grand/battle_info.h"
#include "game/session/user_info.h"

#include <memory>

class Logic_battleGame;
class Scene_game;
class Widget_contestResult;

// A contest is a row, and what ContestGame asks of it.
struct ContestMode {
    const char* game; // its module, and how praise is counted in it
    MatchSystem system;
    const char* presence; // what friends see
    const char* amount;   // of the outcome, which the result counts up
    const char* unit;     // the text for it; none: chips
};

class Logic_contestGame : public Logic {
  protected:
    explicit Logic_contestGame(const ContestMode& mode) : mode_(mode) {}

    // The module's arguments begin with the match's record. `session` is none when this game doesn't know it.
    void begin(const Args& args, const ContestSession* session, int position);

    // What the player's match is worth by now, between the players, and behind it.
    virtual std::shared_ptr<Widget_contestInfo> makeInfo(gameui::UIBase& father) = 0;
    virtual std::shared_ptr<Dialog_contestInfo> openInfo(const std::string& player,
                                                         const std::string& enemy) = 0;
    virtual std::shared_ptr<Widget_contestResult> makeResult(gameui::UIBase& father) = 0;
    virtual std::string worthOf(const ContestFigures& own, const ContestFigures& other) const = 0;
    // Asks the server for a settlement that was missed.
    virtual void getSettleData(const Value& gameId, GameNet::Callback callback) = 0;
    // Books what the settlement that came by itself has changed; one that was asked for brings the player's totals.
    virtual void book(const Value& /*settleData*/, bool /*isWon*/) {}
    virtual bool mayGoOn() const { return true; }
    virtual void goOn() = 0;
    virtual void leave() = 0;

    int position() const { return position_; }

  private:
    void fillTitles();
    void follow();
    BothFigures figures() const;
    void updateWorth();
    void callCombos();
    void openBattleInfo();

    void askSettlement();
    void settled(const Value& settleData);
    void showResult(const Value& settleData);
    // The question after what the server hasn't answered.
    void askAgain(std::function<void()> again);

    const ContestMode& mode_;
    Args args_;
    Value record_;
    const ContestSession* session_ = nullptr;
    int position_ = 0;
    bool isWon_ = false, isSettled_ = false;
    std::shared_ptr<Scene_game> scene_;
    std::shared_ptr<Logic_battleGame> battle_;
    std::shared_ptr<Widget_contestInfo> worth_;
    std::shared_ptr<Action_grandCombo> combo_;
    std::shared_ptr<Widget_contestResult> panel_;
    std::weak_ptr<Dialog_contestInfo> info_;
    std::shared_ptr<void> quiet_; // no pop-up lies over the match
    Handle patience_;
};

// `Contest` names its row, its session, its requests, and the widgets that show what a match is worth.
template <class Contest> class ContestGame : public Logic_contestGame {
  public:
    ContestGame() : Logic_contestGame(Contest::mode) {}

    // The match's record, the session's id (else the record's own).
    void start(const Args& args) override {
        using Config = ContestConfig<typename Contest::Session>;
        const int position = Config::positionOf(args[1].text(args[0]["pvpTypeId"].text()));
        session_ = position ? &Config::at(position) : nullptr;
        if (position)
            Config::setCurSession(position); // also of a match that is found again: the next begins there
        begin(args, session_, position);
    }

  private:
    std::shared_ptr<Widget_contestInfo> makeInfo(gameui::UIBase& father) override {
        return make<typename Contest::Info>(father);
    }
    std::shared_ptr<Dialog_contestInfo> openInfo(const std::string& player,
                                                 const std::string& enemy) override {
        return openDialog<typename Contest::Details>(*session_, player, enemy);
    }
    std::shared_ptr<Widget_contestResult> makeResult(gameui::UIBase& father) override {
        return make<typename Contest::Result>(father, *session_, userInfo().getBaseInfo());
    }
    std::string worthOf(const ContestFigures& own, const ContestFigures& other) const override {
        return Contest::worthOf(session_->worths, own, other);
    }
    void getSettleData(const Value& gameId, GameNet::Callback callback) override {
        net<typename Contest::Net>().getSettleData(gameId, std::move(callback));
    }

    const typename Contest::Session* session_ = nullptr;
};
