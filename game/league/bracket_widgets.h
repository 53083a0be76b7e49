// The bracket: a place for each player, two of them at a table, the tables of a round, and the way from round to round.
#pragma once

#include "engine/core/value.h"
#include "game/frame/action.h"
#include "game/frame/game_view.h"

#include <array>
#include <functional>
#include <memory>
#include <string>

// A place in a round, as it was tapped.
struct LeagueSpot {
    int part = 1, group = 1, pos = 1;
};

// The clips of a place. Each is played once, but for the one that lights somebody who may come.
class Action_leaguePlayerBg : public GameAction {
  public:
    explicit Action_leaguePlayerBg(const gameui::Symbols& symbols)
        : GameAction("unit_leagueAreaSingle_8to4", symbols) {}

    // Who is lit as somebody who may come stays so.
    void playerIn() {
        if (!isLit_) once(isIn_, "act_leagueAreaSingle_player_in");
    }
    void selfIn() { once(isShowSelf_, "act_leagueAreaSingle_playerMyself_in"); }
    void playerOut() { once(isOut_, "act_leagueAreaSingle_player_out"); }
    void underLying();
    void stay();

  private:
    void once(bool& isPlayed, const char* clip) {
        if (!std::exchange(isPlayed, true)) playAction(clip);
    }

    bool isIn_ = false, isShowSelf_ = false, isOut_ = false, isLit_ = false;
};

// Empty until somebody has come to it; then it is theirs.
class Widget_leaguePlayerInfo : public GameWidget {
  public:
    Widget_leaguePlayerInfo(gameui::UIBase& father, int pos);

    void setPlayerInfo(const Value& player);
    const std::shared_ptr<Action_leaguePlayerBg> act;

    Event<const Value&, LeagueSpot> evInfo; // tapped: the player, without a `uid` when there is none

  private:
    Value player_ = Value::of();
};

class Widget_leagueBattle : public GameWidget {
  public:
    Widget_leagueBattle(gameui::UIBase& father, int group, int round);

    const std::shared_ptr<Widget_leaguePlayerInfo> leftPlayerWidget, rightPlayerWidget;

    // As the round is shown.
    void setPlayerInfo(const Value& player, bool isArriving);
    // The player has come, or is out, while one looks on.
    void udpateStatus(const Value& player);

    Event<const Value&, LeagueSpot> evPlayerInfo;

  private:
    Widget_leaguePlayerInfo& cell(const Value& player) const;
};

class Action_leagueType : public GameAction {
  public:
    // Not seen before its entrance.
    Action_leagueType(const std::string& key, const gameui::Symbols& symbols) : GameAction(key, symbols) {
        setCurrentFrame(0);
    }
    // Once.
    void showArea(std::function<void()> shown);

  private:
    bool isPlay_ = false;
};

// A table of a round.
class Widget_leagueType : public GameWidget {
  public:
    Widget_leagueType(gameui::UIBase& father, int part, int round);

    std::shared_ptr<Widget_leagueBattle> battle;

    void showOneArea(std::function<void()> shown) { action_->showArea(std::move(shown)); }
    // Lights both players; puts them to rest.
    void showUnderlying();
    void setNormol();

    Event<const Value&, LeagueSpot> evPlayerInfo;

  private:
    const std::shared_ptr<Action_leagueType> action_;
};

// The ball on the way to the cup.
class Action_leagueSchedule : public GameAction {
  public:
    explicit Action_leagueSchedule(const gameui::Symbols& way) : GameAction("unit_leagueChange8", way) {}
    void moveProgressBar(int from, int to) {
        playAction("act_leagueChange_" + std::to_string(from) + "to" + std::to_string(to));
    }
};

class Widget_leagueSchedule : public GameWidget {
  public:
    explicit Widget_leagueSchedule(gameui::UIBase& father)
        : GameWidget("unit_leagueChange8", father), action_(make<Action_leagueSchedule>(symbols())) {}
    void changeSchedule(int from, int to) { action_->moveProgressBar(from, to); }

  private:
    const std::shared_ptr<Action_leagueSchedule> action_;
};
