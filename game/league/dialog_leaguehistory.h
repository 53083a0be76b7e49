// The player's matches of this league, a row for each round.
#pragma once

#include "game/frame/action.h"
#include "game/frame/dialog.h"

#include <memory>

class Action_leagueHistoryBg : public GameAction {
  public:
    explicit Action_leagueHistoryBg(gameui::UIBase& father)
        : GameAction("act_league_historymatch_userbgFX", father) {}
    void showAction() {
        playAction("act_league_history_userbgFX_appear",
                   [this] { repeatAction("act_league_history_userbgFX_stay"); });
    }
};

class Widget_leagueHistorySlt : public GameWidget {
  public:
    // Their entries of the same round.
    Widget_leagueHistorySlt(gameui::UIBase& father, const Value& enemy, const Value& player);
};

class Dialog_leagueHistory : public GameDialog {
  public:
    Dialog_leagueHistory();
};

// The way to it.
class Widget_leagueHistory : public GameWidget {
  public:
    explicit Widget_leagueHistory(gameui::UIBase& father) : GameWidget("unit_leagueHistory", father) {
        listen({{"btn_leagueHistory_evTapped", [this] { evHistory(); }}});
    }
    Event<> evHistory;
};
