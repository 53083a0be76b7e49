// The match's screen: the table with all that is seen and touched around it. It knows no rules.
#pragma once

#include "game/frame/game_view.h"
#include "game/match/table/shot.h"
#include "pool/rules.h"

#include <array>
#include <functional>
#include <memory>

class Action_cue;
class GameAction;
class Logic_gameAim;
class Logic_gameBall;
class Logic_gameCountDown;
class Logic_gameMenu;
class Logic_gameResult;
class Logic_gameTable;
class Logic_gameTurning;
class Logic_userInfoChangeTips;
class Widget_chatFriendBtn;
class Widget_gearBar;
class Widget_msgTips;
class Widget_powerBar;
class Widget_titleBg;

// A mode makes it, then the table on it (Logic_pool), which switches the controls. What only one mode shows is
// a widget of that mode, in one of the layout's places:
//     make<Widget_titleFamous>(scene->symbols()["cont_titleBg_unit_titleEnemy"]);
class Scene_game : public GameScene {
  public:
    Scene_game();

    // From the floor up.
    const std::shared_ptr<Logic_gameTable> tableLogic;     // the table's skin
    const std::shared_ptr<Logic_gameAim> aimLogic;         // aim and lines
    const std::shared_ptr<Action_cue> cueAction;           // the cue on the table
    const std::shared_ptr<Widget_powerBar> powerBarWidget; // force
    const std::shared_ptr<Widget_gearBar> gearBarWidget;   // fine aim
    const std::shared_ptr<Logic_gameTurning> turningLogic; // spin
    const std::shared_ptr<Widget_titleBg> titleBgWidget;   // players, ball rows, ping
    const std::shared_ptr<Logic_gameCountDown> countDownLogic;
    const std::shared_ptr<Widget_msgTips> msgTipsWidget; // the referee's word
    const std::shared_ptr<Logic_gameMenu> menuLogic;
    const std::shared_ptr<Logic_userInfoChangeTips> changeTipsLogic; // new levels and titles, before a result
    const std::shared_ptr<Logic_gameResult> resultLogic;

    // Ball 0 is the cue ball. All are hidden until a table lays them out.
    using Balls = std::array<std::shared_ptr<Logic_gameBall>, 16>;
    const Balls& getBalls() const { return balls_; }
    void showBalls(bool visible); // the whole layer, whichever of them lie on the table

    Event<> evTurnShow;                          // the spin opens
    Event<> evLeft, evMid, evRight;              // the result's buttons
    Event<> evMasterRefresh, evSkill, evHistory; // the title bar's button, by what it is
    Event<> evVideo;                             // out of a video

    // The spin's way in: its button, and the dot on it, for a spin of a cue with that factor.
    void setIsCanSpin(bool flag);
    void setSpinPointPos(Spin spin, double coefficient = 1);
    // The way to the friends; lessons close it.
    void setFriendBtnState(bool isEnabled);
    // Any button of the layout.
    void lockOneBtn(const std::string& name, bool isEnabled);

    // The opening. The referee's hands bring the rack of a table that is laid out; then a banner says who
    // breaks, 0 the player.
    void handBall(std::function<void()> done = nullptr);
    void firstHand(int player, std::function<void()> done = nullptr);
    // The player's group.
    void chooseBall(pool::Group group);
    // Lights the side of the player who shoots, 0 or 1.
    void setTurner(int player);

    // Who shows something that a result has to wait for (a banner, a bubble, a flying score) holds this as
    // long.
    std::shared_ptr<void> presentation();
    // Calls back when nothing of it is left, at once when there is none.
    void isAllIntervalEnd(std::function<void()> done);

  private:
    void playBanner(const std::string& key, const std::string& clip, std::function<void()> done);

    const std::shared_ptr<Widget_chatFriendBtn> friendBtn_;
    Balls balls_;
    std::shared_ptr<GameAction> hands_, banner_;
    Handle rack_;
    int turner_ = -1;
    int presentations_ = 0;
    Event<> evPresented_;
};
