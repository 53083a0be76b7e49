// Two older tables for one player, and the rooms where testers play on them.
#pragma once

#include "game/frame/logic.h"
#include "game/match/logic_poolgeneral.h"

#include <deque>
#include <memory>
#include <string>

class Bezier;
class Logic_poolPVE;
class Scene_game;

// What is pushed to such a table, applied in its order and never while a ball rolls.
class FSM_poolPVE : public GameObject {
  public:
    FSM_poolPVE(const Agent& agent, Logic_poolPVE& table) : GameObject(agent), table_(table) {}

    // At the same pace as an online match.
    void start();
    // With its name as `cmd`. What isn't for the table, or comes after the end, is dropped.
    void onReceive(const Value& push);
    void setBallMoving(bool flag) { isMoving_ = flag; }

  private:
    void pump(double time);
    void freeBall(const Value& push);
    void playing(const Value& push);
    void end(const std::string& result);

    Logic_poolPVE& table_;
    std::deque<Value> queue_;
    double lastTime_ = 0;
    bool isMoving_ = false, isOver_ = false;
};

// The server says whose turn it is, and when it is over, but hears of no shot.
class Logic_poolPVE : public Logic_poolGeneral {
  public:
    Logic_poolPVE(Scene_game& scene, const TableState& map);

    Event<const Value&> evAsyncData;    // a turn begins: the push that says so
    Event<const std::string&> evResult; // "win" or "lose"

    void startGame();

    const std::shared_ptr<FSM_poolPVE> fsm;

  protected:
    void strikeOwn() override;
};

// The cue strikes without a swing, whatever it can do, and a fallen cue ball is back before the shot's end is told.
class Logic_poolModel : public Logic_poolGeneral {
  public:
    Logic_poolModel(Scene_game& scene, const TableState& map);

    void setCue(const CuePtr& cue);

  protected:
    void strikeOwn() override;
};

// A few balls to pot, and then the result.
class TestTable : public Logic {
  protected:
    explicit TestTable(std::string key) : key_(std::move(key)) {}

    void open();
    void showResult(bool isWon);

    std::shared_ptr<Scene_game> scene_;

  private:
    const std::string key_;
};

// "servedTable". What no server pushes the room does itself: a cue ball that has fallen is a foul, and with the last
// ball it loses.
class Logic_servedTable : public TestTable {
  public:
    Logic_servedTable() : TestTable("servedTable") {}
    void start(const Args&) override;

  private:
    void judge(bool hasCueFallen, bool isEmpty);

    std::shared_ptr<Logic_poolPVE> table_;
};

// "olderTable". Three lives: a fallen cue ball costs one, and so does a turn that runs out.
class Logic_olderTable : public TestTable {
  public:
    Logic_olderTable() : TestTable("olderTable") {}
    void start(const Args&) override;

  private:
    void nextShot(bool isFoul);
    void showWay();

    std::shared_ptr<Logic_poolModel> table_;
    std::shared_ptr<Bezier> way_;
    int lives_ = 3, lastBall_ = 1;
};
