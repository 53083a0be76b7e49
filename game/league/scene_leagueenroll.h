// The hall of the league before it begins: the cups that can be played for, then eight places that fill.
#pragma once

#include "game/frame/action.h"
#include "game/general/actions.h"
#include "game/player/ready_scene.h"

#include <array>
#include <map>
#include <memory>
#include <string>
#include <vector>

// Light that runs over a cup.
class Action_leagueModeFX : public GameAction {
  public:
    Action_leagueModeFX(gameui::UIBase& father, const Value& record, int mode);
};

class Action_leagueFirstWinFX : public GameAction {
  public:
    explicit Action_leagueFirstWinFX(gameui::UIBase& father)
        : GameAction("act_championship_entrance_everyWeekFirstFX", father) {}
    void showFX() { repeatAction("act_championship_entrance_everyWeekFirstFX"); }
};

// A cup, with what it brings and asks for.
class Widget_leagueSingleMode : public GameWidget {
  public:
    Widget_leagueSingleMode(gameui::UIBase& father, int mode, const Value& record);

    // Whether the week's first win is still to come, which pays more.
    void setIsFirst(bool isFirst);

    Event<int> evInfo, evStart; // the cup's number

  private:
    const Value record_;
    const std::shared_ptr<Action_leagueFirstWinFX> firstWin_;
};

class Action_leaguePersonIcon : public GameAction {
  public:
    explicit Action_leaguePersonIcon(const gameui::Symbols& seat)
        : GameAction("slt_leaguePrepare_person", seat) {}
    void showLoading() { repeatAction("act_leaguePrepare_person_loading"); }
    void playerIn() { playAction("act_leaguePrepare_person_in"); }
    void playerOut() {
        playAction("act_leaguePrepare_person_out", [this] { showLoading(); });
    }
};

// A place of eight, dark or taken.
class Widget_leaguePersonIcon : public GameWidget {
  public:
    explicit Widget_leaguePersonIcon(gameui::UIBase& father);
    void playerIn() { action_->playerIn(); }
    void playerOut() { action_->playerOut(); }

  private:
    const std::shared_ptr<Action_leaguePersonIcon> action_;
};

// The cups.
class Action_leagueEnroll : public GameAction {
  public:
    explicit Action_leagueEnroll(const gameui::Symbols& scene)
        : GameAction("layer_championship_new", scene) {}
    void show() { playAction("act_championship_new_in"); }
    void hide() { playAction("act_championship_new_out"); }
};

// The eight places.
class Action_leagueMatch : public Action_general {
  public:
    explicit Action_leagueMatch(const gameui::Symbols& scene)
        : Action_general({"layer_leaguePrepareList", "leaguePrepareList_in", "leaguePrepareList_out",
                          "CSD_leaguePrepareList"},
                         scene) {}
};

class Scene_newLeagueEnroll : public ReadyScene {
  public:
    Scene_newLeagueEnroll();

    Event<> evCancel;
    Event<int> evStart, evRule; // the cup's number

    void createLeagueModeList(const std::vector<Value>& records);
    // By cups. Those beyond the list stay as they are.
    void initIsFirstGetCard(const Value& flags);

    // To the eight places, and back to the cups.
    void startMatch(const Value& record);
    void cancelMatch();
    void setPersonIconState(int seat, bool isTaken);

    void showLeagueDesc(const std::string& text);

  private:
    const std::shared_ptr<Action_general> titleAction_;
    const std::shared_ptr<Action_leagueEnroll> enrollAction_;
    const std::shared_ptr<Action_leagueMatch> matchAction_;
    std::vector<std::shared_ptr<Widget_leagueSingleMode>> modes_;
    std::vector<std::shared_ptr<Widget_leaguePersonIcon>> personIcons_;
    Handle timer_;
};
