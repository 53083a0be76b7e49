// The table of every mode: binds the physics to what is seen and touched, and judges nothing.
#pragma once

#include "game/frame/game_object.h"
#include "game/match/table/ball_in_hand.h"
#include "game/match/table/shot.h"
#include "game/match/table/table_motion.h"
#include "game/match/table/table_state.h"
#include "game/session/cue.h"
#include "pool/rules.h"

#include <functional>
#include <memory>
#include <vector>

class Logic_gameInBag;
class Logic_praise;
class Scene_game;

// A mode makes its scene, then one of the two tables on it: Logic_poolGeneral, or online Logic_poolEight.
//
// What may be touched is one of six control states. Whoever listens to an event may remove the table.
class Logic_pool : public GameObject {
  public:
    Logic_pool(Scene_game& scene, const TableState& map);

    // A shot: before the physics hears of it; what meets, in the order of kinds; when all balls lie.
    Event<const pool::Hit&> evHitBegin;
    Event<int, int, int> evBall2Ball;    // who struck, the other, speed as the physics has it
    Event<int, int, int> evBall2Cushion; // ball, cushion, speed
    Event<int, int, int> evBall2Bag;     // ball, pocket, speed
    Event<bool, bool> evHitEnd;          // whether the cue ball fell; whether no other ball is left
    Event<int> evObjBall;                // the ball that the aim meets first, -1: none
    Event<int, int> evPraise;            // kind, level

    // Lays the balls out anew, as given or as they were at the start.
    void resetPool();
    void resetPool(const TableState& map);
    TableState getCurrentMap() const { return TableState::of(motion_.physics); }
    const pool::Physics& physics() const { return motion_.physics; }
    // All that met in the last shot, in the order in which it did: what rules judge.
    const pool::Contacts& contacts() const { return contacts_; }
    bool isMoving() const { return motion_.isMoving(); }
    // The rack, or whatever was laid out, stood untouched when the last shot began; before one, whether it does.
    bool isOpenBall() const { return isOpenBall_; }
    bool chekIsOpenBall() const;

    // What may be touched.
    void canHitState(std::function<void()> shown = nullptr); // the own turn
    void lookingState();                                     // the other one aims
    void hitState();                                         // an own shot runs
    void otherHitState();                                    // another's runs
    void notCanHitState();                                   // nobody may shoot
    void showState();                                        // all is seen and nothing may be touched

    // The balls run, without a cue.
    void hitBegin(const pool::Hit& hit);

    void updateAimView(Aim aim);
    void updateAimView();
    void updateSpin(Spin spin);
    Aim aim() const { return {hit_.ax, hit_.ay}; }
    Spin spin() const { return {hit_.sx, hit_.sy}; }
    // No force, no spin.
    void resetShow();
    // Turns the aim to a ball, when it is on the table.
    void aimAt(int ball);
    void helpAimNextObj(); // to the lowest of the group

    // Hands at work that aren't the player's: another player, a demonstration. Each glides in that many seconds
    // and replaces one of its kind; `done` doesn't come when it is replaced or ended.
    using Done = std::function<void()>;
    void autoAiming(Aim aim, double duration = REQUESTINTERVAL, Done done = nullptr);
    void autoSpin(Spin spin, double duration = REQUESTINTERVAL, bool isShown = false, Done done = nullptr,
                  double delay = 0);
    void autoForce(const pool::Hit& hit, double duration = REQUESTINTERVAL, Done struck = nullptr);
    void masterAutoForce(const pool::Hit& hit, double duration = REQUESTINTERVAL, Done struck = nullptr,
                         double delay = 0);
    void autoBall(pool::Spot to, int ball = 0, double duration = REQUESTINTERVAL, Done done = nullptr);
    // Ends all of these, a stroke that hasn't met the ball yet, and all motion, silently.
    void endMotion();

    // Ball in hand.
    void freeBall(int ball, BallInHand::Rules rules = {});
    void freeAllBalls(); // for whoever lays out a shot to try
    void cancelFreeBall();

    // Whom the shooter may meet first: a group of the rules, or the balls of a level's steps.
    void setObjectBall(pool::Group group) { setObjectBalls(pool::ballsOf(group)); }
    void setObjectBalls(pool::Balls balls) { objectBalls_ = balls; }
    void createObjectBall(const Value& potStack);
    pool::Balls getObjectBall() const { return objectBalls_; }
    // None of them is left on the table.
    bool testObjectBallsIsLive() const { return (objectBalls_ & ~physics().getMapFlag()) == 0; }

    // Imposes a state whole and ends all motion. False, and nothing changed, when it is none that can be.
    bool syncPool(const TableState& state);

    // The shooter's; without factors it only looks.
    void setCue(const CuePtr& cue, bool hasFactors);

    const std::shared_ptr<Logic_praise> praiseLogic;

  protected:
    // The player's own hand, once the table shows what it did.
    enum class Moment { begins, moves, ends };
    virtual void onAim(Moment) {}
    virtual void onSpin(Moment) {}
    virtual void onPull(Moment) {} // not for a release that strikes
    // The player lets go. False: no stroke.
    virtual bool isStroke(int force) { return force > 0; }
    virtual void strikeOwn() { strike(hit_, nullptr); }

    // The cue strikes; the balls run in the frame in which it meets the ball, after which `struck` is called.
    void strike(const pool::Hit& hit, Done struck);
    Scene_game& scene() const { return scene_; }
    void setOpenBall(bool flag) { isOpenBall_ = flag; }
    // The balls that were laid out weren't the rack any more.
    void breakRack() { isRack_ = false; }

    pool::Hit hit_;         // what is aimed at present
    bool isMaster_ = false; // a hand that plays stands for another player

  private:
    struct Controls;
    void setControls(const Controls& controls);
    void wire();
    void letLoose(int force);
    void raise(const pool::Contacts& contacts);
    void endShot();
    void showBalls();
    void putInHand(int ball, BallInHand::Rules rules);
    void pull(const pool::Hit& hit, double duration, Done then);
    void takeCue(); // once a carried ball lies

    Scene_game& scene_;
    TableState map_;
    TableMotion motion_;
    std::shared_ptr<Logic_gameInBag> inBag_;
    std::vector<std::unique_ptr<BallInHand>> inHand_;
    Handle aiming_, spinning_, forcing_, carrying_;
    pool::Contacts contacts_;
    pool::Balls objectBalls_ = pool::ballsOf(pool::Group::open);
    double spinFactor_ = 1;
    bool isCarried_ = false; // a ball, by a hand that plays: cue and aim are hidden
    int strikes_ = 0;        // tells a stroke from one that was ended
    bool isOpenBall_ = true, isRack_ = true;
};
