// The lobby's screen: the modes' balls on the long table, the dock, and what there is to fetch and to buy.
#pragma once

#include "game/frame/game_view.h"

#include <functional>
#include <map>
#include <memory>
#include <string>

class Action_firstPayNewFX;
class Action_mainBall;
class Action_mainTask;
class Action_newTips;
class GameAction;
class LobbyRoom;
class Logic_generalTitle;
class Ticker;
class Widget_mainMaster;

class Scene_main : public GameScene {
  public:
    Scene_main();

    // A button was tapped.
    Event<> evMasterAndFamous, evClub, evLadder, evLeague, evTopActivity; // the balls
    Event<> evCueBox, evTask, evMarket, evFriend, evMail, evNotice, evRank, evBackPack, evNpc;
    Event<> evChestBox, evFirstPay, evSlot, evSignIn7;
    Event<> evNewGift, evGiftCard, evSpecialGift, evYearCueGift, evYearSpecialGift, evVipSystem;

    // The red point of a button; see `news` in the layout.
    void setBadge(const char* place, bool lit);
    void setTaskState(bool done);

    // The open modes lie on the table, or come one after the other.
    void setBallsState();
    void setGuideBallsState(std::function<void()> done);
    // One opens; it comes first if it isn't there yet.
    void setOneBallState(int ball, std::function<void()> done);
    void closeBall(int ball);       // it sleeps, and answers no tap until it opens
    void showBallClickFX(int ball); // play this one

    void showCueClickFX(); // something waits for the cue
    void initFirstPayBtn(std::function<void()> shown);
    void playFirstPayBtnHideFX();               // which goes, if it has come
    void setChestBtnStatus(const char* reason); // why one can be opened; none when it takes chips or gems
    void setChestBoxDiscountFX(bool lit);
    void hideButton(const char* name) { get(name).hide(); }
    void showButton(const char* name, bool isShown) { get(name).setVisible(isShown); }

    std::shared_ptr<LobbyRoom> room;
    std::shared_ptr<Logic_generalTitle> titleLogic;
    std::shared_ptr<Widget_mainMaster> NPCWidget;
    std::shared_ptr<Ticker> ticker;

  private:
    void startBall(int ball);
    // In place of what moved there; nothing for an empty key.
    void loop(const char* place, const std::string& key, const char* clip = nullptr);

    std::map<int, std::shared_ptr<Action_mainBall>> balls_;
    std::map<std::string, std::shared_ptr<Action_newTips>> badges_; // by place, while they are lit
    std::map<std::string, std::shared_ptr<GameAction>> loops_;      // by place
    std::shared_ptr<Action_mainTask> task_;
    std::shared_ptr<Action_firstPayNewFX> firstPay_;
};
