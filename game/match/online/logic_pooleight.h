// The table of a match that the server referees.
#pragma once

#include "game/match/logic_pool.h"
#include "game/match/logic_praise.h"
#include "game/match/online/fsm_pooleight.h"
#include "game/match/online/net_club.h"
#include "game/match/titles/table_talk.h"

#include <array>
#include <optional>
#include <string>

// The mode makes it, calls startGame, asks the server with clubNet().ready, and shows the opening; when both are
// done it calls openingOver. From then on the server's word comes through the events below. Player 0 is always
// the one at this phone.
class Logic_poolEight : public Logic_pool {
  public:
    Logic_poolEight(Scene_game& scene, const Value& record, const std::string& gameType = "");

    Event<int, bool> evTurn;                  // who shoots; whether the rack still stood before the last shot
    Event<pool::Group, pool::Group> evChoose; // those of player 0 and 1
    Event<std::string> evRefreeTip;           // the referee says the tip of that id
    Event<bool> evResult;                     // won or lost, once
    Event<const Value&> evSettle;             // once; without data when the match was over before
    Event<std::string> evTalk;     // a phrase of the other player, by its id: give its record to enemyTalk
    Event<const Value&> evReline;  // the table was laid anew from this reply
    Event<> evOffline;             // this phone has lost the line
    Event<> evAbandoned;           // the line is there, but the server gives no table: leave
    Event<> evCancelled;           // the match ended with the server that ran it, and nobody has won: leave
    Event<bool> evAIAutoTurn;      // the computer plays for this player, or no more
    Event<bool> evEnemyAIAutoTurn; // the same for the other one
    Event<bool> evReplay;          // after the match: the other one wants another, or no more
    Event<> evQuit;                // after the match: the other one has left

    void startGame();
    void openingOver();
    // Into a match that runs already, instead of an opening.
    void onlineGame();
    // Deaf to the server from here on, as before giving up.
    void clearServerListener() { pushes_.cancel(); }

    Net_club& clubNet() const { return net<Net_club>(); }
    const Value& record() const { return netData_; }
    int getPlayer() const { return player_; }
    // Seconds that were left of the turn when the server last spoke of it; nothing: all of them.
    std::optional<double> timeLeft() const { return timeLeft_; }
    // What told it, which may have been long on its way.
    const Value& turnTold() const { return turnTold_; }
    // The own clock has run out: the server's word is on its way.
    void timeOver();
    pool::Group getColor() const { return colors_[static_cast<size_t>(player_)]; }
    pool::Group getColor(int player) const { return colors_[static_cast<size_t>(player)]; }
    bool getStart() const { return isStart_; } // the break has been announced
    bool isOver() const { return isResulted_; }
    void setMaster(bool flag) { isMaster_ = flag; } // the other player's strokes are a master's
    bool getMaster() const { return isMaster_; }

    // On the own turn; the other player sees it.
    void aimHelpFunc(int ball);
    void playerTalk(const Value& phrase);
    void enemyTalk(const Value& phrase) { talk_.enemyTalk(phrase); }

    // What a player has done so far, as the server counts: `foulCount`, `selfHoleBall`, `comboShot`, `comboNum`.
    const Value& getPlayerInfo(int player) const { return playersInfo_[static_cast<size_t>(player)]; }
    // The runs that a player has going, if any.
    struct Combo {
        std::string type; // "comboShot" or "comboNum"
        int count;
    };
    std::vector<Combo> combosOf(int player) const;
    std::vector<Combo> checkCurPlayerCombo() const { return combosOf(player_); }

    // For FSM_poolEight.
    bool takeTable(const TableState& state);
    void giveHand(bool isGiven, bool isBehindLine);
    bool isBehindLine(const Value& message) const;
    void showHand(bool isShown);
    void aimForGroup();
    void setTips(const std::string& id) { evRefreeTip(id); }
    void setStart() { isStart_ = true; }
    void setPlayer(int player) { player_ = player; }
    void setColor(int color);                                       // player 0's group, as messages tell it
    void setTurn(bool isOpen, const Value& message, double waited); // seconds since the server told it
    // The computer plays for this player, or no more. What it does is seen here as another's hand.
    void setAIAutoTurn(bool isAuto);
    bool isHousePlaying() const { return isAIAutoTurn_ && player_ == 0; }
    void setStatistics(int player, const Value& message);
    void setResult(bool isWon, const Value& message = {});
    void setSettle(const Value& data = {});
    // What the server has said of the end: the player's totals, `isVoid` of a match that doesn't count,
    // and then `hasFeeBack` when it had cost chips.
    const Value& verdict() const { return verdict_; }
    // The server has no running match for this phone: takes its word on what became of it. False for other errors.
    bool takeEnd(const Value& error, const Value& reply);
    // Asks for the whole table and lays it down.
    void resync();

  protected:
    void onAim(Moment moment) override;
    void onSpin(Moment moment) override;
    void strikeOwn() override;

  private:
    // A stream of one kind: so many reports a second, and always the last.
    struct Stream {
        double toldAt = -1;
        bool mayTell(double now, bool isLast);
    };

    void lost();
    void relaid(const Value& error, const Value& reply);
    void lay(const Value& reply);
    void takeFouls(const Value& message);
    void takeTime(const Value& message, double waited = 0);

    const Value netData_;
    const std::shared_ptr<FSM_poolEight> poolEightFSM_;
    TableTalk talk_;
    int player_;
    std::array<pool::Group, 2> colors_{};
    std::array<Value, 2> playersInfo_;
    Value verdict_, turnTold_;
    std::optional<double> timeLeft_;
    Stream aims_, spins_;
    Handle pushes_, takeover_, again_;
    int relines_ = 0; // asked for in a row, without a table
    bool isStart_ = false, isResulted_ = false, isSettled_ = false, isAIAutoTurn_ = false, isOffline_ = false;
    bool isRelineDue_ = false;  // once the opening is over
    bool isBackDue_ = false;    // the player waits to hear that the line is back
    bool isComparable_ = false; // a shot has run here just as the server has it
};
