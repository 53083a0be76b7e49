// How the stake of a grand prix has grown, seen while it is played and beside its result.
#pragma once

#include "game/frame/action.h"
#include "game/frame/dialog.h"
#include "game/grand/session.h"
#include "game/match/online/logic_pooleight.h"

#include <array>
#include <map>

// Both players' figures; the first one is at this phone.
using BothFigures = std::array<ContestFigures, 2>;

// What the own stake is worth by now, between the players.
class Widget_grandBattleInfo : public GameWidget {
  public:
    explicit Widget_grandBattleInfo(gameui::UIBase& father);

    Event<> evBattleInfo;
    void setMultiple(double multiple);
};

// The factors behind it, line by line.
class Dialog_grandBattleInfo : public GameDialog {
  public:
    Dialog_grandBattleInfo(const GrandSession& session, const std::string& player, const std::string& enemy);

    void setInfo(const BothFigures& figures);

  private:
    const GrandSession& session_;
};

// Calls out a long run of pots, and what it has made of the stake.
class Action_grandCombo : public GameAction {
  public:
    explicit Action_grandCombo(gameui::UIBase& father);

    // After the shot of that player. One run after the other; each is called once for every ball that it gains.
    void call(int player, const std::vector<Logic_poolEight::Combo>& combos, double multiple,
              const std::function<std::shared_ptr<void>()>& presentation);

  private:
    struct Banner {
        Logic_poolEight::Combo combo;
        double multiple;
        std::shared_ptr<void> presentation; // a result waits for it
    };
    void next();

    std::map<std::string, int> called_; // by kinds of runs
    int player_ = -1;
    std::deque<Banner> waiting_;
    bool isPlaying_ = false;
};
