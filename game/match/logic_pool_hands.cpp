// The six control states, and hands that play without the player's.
#include "engine/core/app.h"
#include "framework/motion/transition.h"
#include "game/frame/formula.h"
#include "game/match/logic_pool.h"
#include "game/match/scene_game.h"
#include "game/match/table/action_cue.h"
#include "game/match/table/logic_gameaim.h"
#include "game/match/table/logic_gameball.h"
#include "game/match/table/logic_gametable.h"
#include "game/match/table/logic_gameturning.h"
#include "game/match/table/widget_gearbar.h"
#include "game/match/table/widget_powerbar.h"

#include <cmath>
#include <numbers>

namespace {
// In seconds. Another player's hand tells its way in steps, between which the cue would flicker.
constexpr double handRests = 0.3;
} // namespace

// States fill this by position, so the order of the fields matters: a third value alone is
// keepsSpin, and isOn needs a fourth. What a state leaves out stays false.
struct Logic_pool::Controls {
    enum class Display { hidden, withoutLines, shown } aim;
    enum class Bars { hidden, waiting, shown } bars;
    bool keepsSpin = false; // an open spin selector stays
    bool isOn = false;      // all of it may be touched
};

// Applies what is seen first and what may be touched second. Aiming, power, gear, spin and turning
// share the one isOn, so no state can leave a single input open.
void Logic_pool::setControls(const Controls& controls) {
    Logic_gameAim& aim = *scene_.aimLogic;
    if (controls.aim == Controls::Display::hidden) aim.hide();
    if (controls.aim == Controls::Display::withoutLines) aim.hideLine();
    if (controls.aim == Controls::Display::shown) aim.show();

    Widget_powerBar& power = *scene_.powerBarWidget;
    Widget_gearBar& wheel = *scene_.gearBarWidget;
    if (controls.bars == Controls::Bars::hidden) power.hide(), wheel.hide();
    if (controls.bars == Controls::Bars::waiting) power.waitBar(), wheel.waitBar();
    // The power bar isn't shown here: canHitState and showState do it themselves, since the former
    // passes a callback along.
    if (controls.bars == Controls::Bars::shown) wheel.show();

    aim.setIsCanAiming(controls.isOn);
    power.setIsCanForce(controls.isOn);
    wheel.setIsCanGear(controls.isOn);
    scene_.setIsCanSpin(controls.isOn);
    scene_.turningLogic->setIsCanTurning(controls.isOn);
    // What follows only takes things away, so the state in which the player may act keeps an open
    // selector and the free area.
    if (controls.isOn) return;
    if (!controls.keepsSpin) scene_.turningLogic->hide();
    scene_.tableLogic->freeAreaHide();
    aim.setLineWidth();
}

// The only state that turns isOn. It doesn't call cancelFreeBall, as the watching and striking
// states do, so a ball in hand stays in hand.
void Logic_pool::canHitState(std::function<void()> shown) {
    scene_.cueAction->wait();
    scene_.aimLogic->showLine();
    resetShow();
    setControls({Controls::Display::shown, Controls::Bars::shown, true, true});
    scene_.powerBarWidget->show(std::move(shown));
}

void Logic_pool::showState() {
    resetShow();
    setControls({Controls::Display::shown, Controls::Bars::shown, true});
    scene_.powerBarWidget->show();
}

void Logic_pool::lookingState() {
    cancelFreeBall();
    scene_.cueAction->wait();
    scene_.aimLogic->showLine();
    resetShow();
    setControls({Controls::Display::shown, Controls::Bars::waiting});
}

void Logic_pool::hitState() {
    cancelFreeBall();
    setControls({Controls::Display::withoutLines, Controls::Bars::hidden});
}

void Logic_pool::otherHitState() {
    cancelFreeBall();
    // The third value keeps the selector open, so that an autoSpin still running isn't cut from
    // view. Touching stays off.
    setControls({Controls::Display::withoutLines, Controls::Bars::waiting, true});
}

void Logic_pool::notCanHitState() {
    cancelFreeBall();
    setControls({Controls::Display::hidden, Controls::Bars::hidden});
}

// Turns the aim from where it is now. From 3.0 to -3.0 radians the difference is -6.0, which
// std::remainder makes about 0.28, a small turn onwards. The last step uses the given aim itself,
// so no rounding is left in it.
void Logic_pool::autoAiming(Aim to, double duration, Done done) {
    // Along the shorter arc: halfway between opposite aims there is no direction.
    const double from = rotationOf(aim()), way = std::remainder(rotationOf(to) - from, 2 * std::numbers::pi);
    takeCue();
    aiming_.cancel();
    aiming_ = transition::timePeriod(
        rtAgent, duration,
        [this, to, from, way](double t) { updateAimView(t < 1 ? aimOfRotation(from + way * t) : to); },
        std::move(done));
}

// Moves the spin in steps, then hides the selector, whether or not this call opened it, and calls
// done. A delay keeps the selector open that much longer.
void Logic_pool::autoSpin(Spin to, double duration, bool isShown, Done done, double delay) {
    const Spin from = spin();
    if (isShown) scene_.turningLogic->show();
    const auto end = [this, done = std::move(done)] {
        scene_.turningLogic->hide();
        if (done) done();
    };
    // The handle holds first the movement and then the delay, so one cancel stops either.
    spinning_.cancel();
    spinning_ = transition::timePeriod(
        rtAgent, duration,
        [this, from, to](double t) {
            // Spins are whole numbers: from 0 to 5, t = 0.5 gives 2.5, rounded to 3, and t = 1
            // gives exactly 5.
            const auto between = [t](int a, int b) { return a + static_cast<int>(std::lround((b - a) * t)); };
            const Spin now{between(from.x, to.x), between(from.y, to.y)};
            scene_.turningLogic->updateView(now);
            updateSpin(now);
        },
        [this, delay, end] { delay > 0 ? void(spinning_ = rtAgent->after(delay, end)) : end(); });
}

// The force rises on the bar.
void Logic_pool::pull(const pool::Hit& hit, double duration, Done then) {
    // Starts from the force already on the bar, so a new pull doesn't jump back to 0: from 20 to
    // 60, half the time gives 40. Only the force is taken from the hit; aim and spin have their
    // own movements.
    const int from = hit_.force;
    takeCue();
    forcing_.cancel();
    forcing_ = transition::timePeriod(
        rtAgent, duration,
        [this, from, to = hit.force](double t) {
            hit_.force = from + static_cast<int>(std::lround((to - from) * t));
            scene_.powerBarWidget->updateView(hit_.force);
        },
        std::move(then));
}

void Logic_pool::autoForce(const pool::Hit& hit, double duration, Done struck) {
    scene_.cueAction->aim();
    pull(hit, duration, [this, hit, struck = std::move(struck)] {
        // The controls change before the stroke, so nothing can be touched once the ball is
        // struck.
        otherHitState();
        strike(hit, struck);
    });
}

void Logic_pool::masterAutoForce(const pool::Hit& hit, double duration, Done struck, double delay) {
    const auto shoot = [this, hit, struck = std::move(struck)] {
        // Read when the shot falls, not when it was ordered, so a change of isMaster_ in between
        // counts.
        isMaster_ ? otherHitState() : hitState();
        strike(hit, struck);
    };
    // Numbers this stroke. It hides the method of the same name from here on, so shoot, which
    // calls that method, has to be defined above it.
    const int strike = ++strikes_;
    scene_.cueAction->hand(bound([this, strike, hit, duration, delay, shoot](bool) {
        // A hand that finishes after a newer stroke was ordered does nothing: the first holds 1,
        // strikes_ is already 2.
        if (strike != strikes_) return;
        scene_.cueAction->masterAim();
        pull(hit, duration,
             [this, delay, shoot] { delay > 0 ? void(forcing_ = rtAgent->after(delay, shoot)) : shoot(); });
    }));
}

void Logic_pool::autoBall(pool::Spot to, int ball, double duration, Done done) {
    const pool::Position from = physics().getPosition(ball);
    Logic_gameBall& sprite = *scene_.getBalls()[static_cast<size_t>(ball)];
    scene_.aimLogic->hide();
    // Remembers that the aim was hidden for the carried ball, so that takeCue knows to bring it
    // back.
    isCarried_ = true;
    carrying_.cancel();
    carrying_ = transition::timePeriod(
        rtAgent, duration,
        [this, from, to, ball, &sprite](double t) {
            const pool::Spot spot{from.x + static_cast<int>(std::lround((to.x - from.x) * t)),
                                  from.y + static_cast<int>(std::lround((to.y - from.y) * t))};
            // The sprite follows the straight path even where the physics doesn't follow; the end
            // of the movement sets that right.
            motion_.physics.freeBall(spot.x, spot.y, ball);
            const Point at = formula::physics2ccs(spot.x, spot.y);
            sprite.setPosition(at.x, at.y);
            sprite.show();
            updateAimView();
        },
        [this, done = std::move(done)] {
            showBalls(); // where the physics last took it
            updateAimView();
            // Without done another step may follow, so the cue waits. The wait sits in carrying_,
            // where the next autoBall cancels it before the cue shows.
            if (!done) return void(carrying_ = rtAgent->after(handRests, [this] { takeCue(); }));
            takeCue();
            done();
        });
}

// The exchange clears the flag, so only the first call after a carry shows the aim. The aiming and
// pulling hands can therefore call it each time.
void Logic_pool::takeCue() {
    if (std::exchange(isCarried_, false)) scene_.aimLogic->show();
}

void Logic_pool::freeBall(int ball, BallInHand::Rules rules) {
    cancelFreeBall();
    putInHand(ball, std::move(rules));
}

// Cancels once, before the loop: putInHand only adds, so several balls can be in hand together.
void Logic_pool::freeAllBalls() {
    cancelFreeBall();
    for (int ball = 0; ball < pool::BALLS; ++ball)
        if (physics().isOnTable(ball)) putInHand(ball, {});
}

void Logic_pool::putInHand(int ball, BallInHand::Rules rules) {
    // Read before rules is moved away below; afterwards its content can't be relied on.
    const bool isBehindLine = rules.isBehindLine;
    // Held by pointer, so the reference stays good when the list grows.
    BallInHand& hand = *inHand_.emplace_back(std::make_unique<BallInHand>(
        motion_.physics, *scene_.getBalls()[static_cast<size_t>(ball)], std::move(rules)));
    on(hand.evTaken, [this, isBehindLine] {
        scene_.aimLogic->setIsCanAiming(false);
        scene_.aimLogic->hide();
        if (isBehindLine) scene_.tableLogic->freeAreaShow();
    });
    on(hand.evLaid, [this] {
        updateAimView();
        scene_.aimLogic->setIsCanAiming(true);
        scene_.aimLogic->show();
        scene_.tableLogic->freeAreaHide();
    });
}

void Logic_pool::cancelFreeBall() {
    // The list is emptied before the hands are let go, so a call that comes back here meanwhile
    // finds nothing to release twice.
    for (auto& hand : std::exchange(inHand_, {})) letGo(hand);
}
