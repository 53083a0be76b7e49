/*
 * Gathers the player's aim, spin and force in hit_, and turns what the physics reports into ball
 * pictures, sounds and events. An own stroke goes from letLoose through strikeOwn and strike to
 * hitBegin; after that motion_ calls raise for contacts, showBalls for frames and endShot at rest.
 * The physics inside motion_ is the one state of the balls, and the views are drawn from it. A
 * listener may remove the table, so isRemoved is asked after an event before more is done.
 * strikes_ numbers the strokes, by which late callbacks of the cue are told apart.
 */
#include "game/match/logic_pool.h"

#include "framework/log/log_manager.h"
#include "game/frame/director.h"
#include "game/frame/formula.h"
#include "game/match/logic_praise.h"
#include "game/match/scene_game.h"
#include "game/match/table/action_cue.h"
#include "game/match/table/logic_gameaim.h"
#include "game/match/table/logic_gameball.h"
#include "game/match/table/logic_gameinbag.h"
#include "game/match/table/logic_gametable.h"
#include "game/match/table/logic_gameturning.h"
#include "game/match/table/pool_sounds.h"
#include "game/match/table/widget_gearbar.h"
#include "game/match/table/widget_powerbar.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr double wheelRatio = 0.04;                    // of the angle that a finger on the wheel sweeps
constexpr double targetLength = 40, objectLength = 50; // of the lines beyond the contact, at the longest
} // namespace

// praiseLogic is built first of the members below the events: its constructor may listen to those,
// but motion_, inBag_ and hit_ don't exist yet. inBag_ needs motion_ and therefore comes after it.
Logic_pool::Logic_pool(Scene_game& scene, const TableState& map)
    : GameObject(GDirector().getRtAgent("pool")), praiseLogic(make<Logic_praise>(*this, scene)),
      scene_(scene), motion_(rtAgent),
      inBag_(make<Logic_gameInBag>(rtAgent, scene.symbols()["cont_contentGame_ball"], motion_.physics)) {
    on(motion_.evStep, [this](const pool::Contacts& contacts) { raise(contacts); });
    on(motion_.evRest, [this] { endShot(); });
    on(motion_.evFrame, [this] { showBalls(); });
    wire();
    resetPool(map);
}

void Logic_pool::resetPool() {
    // Passes a copy, because the other overload assigns to map_ what it was given.
    resetPool(TableState(map_));
}

void Logic_pool::resetPool(const TableState& map) {
    endMotion();
    // impose is tried only when init refuses. If both do, the method leaves with the motion ended
    // but map_ and hit_ as they were.
    if (!motion_.physics.init(map.map, map.mapFlag) && !motion_.physics.impose(map.map, map.mapFlag))
        return print(Category::LOGIC, Level::ERROR, "no balls can lie as this table has them");
    map_ = map;
    hit_ = {};
    isOpenBall_ = isRack_ = true;
    contacts_.clear();
    setObjectBall(pool::Group::open);
    showBalls();
    resetShow();
}

bool Logic_pool::chekIsOpenBall() const {
    const TableState now = getCurrentMap();
    if (!isRack_) return false;
    // Bit 0 is the cue ball's; setting it on both sides means that moving or losing the cue ball
    // doesn't count.
    if ((now.mapFlag | 1) != (map_.mapFlag | 1)) return false;
    // Each ball has two entries, so 6 and 7 belong to ball 3. Starting at 2 skips the cue ball.
    for (size_t i = 2; i < now.map.size(); ++i)
        if (!now.isOff(static_cast<int>(i / 2)) && now.map[i] != map_.map[i]) return false;
    return true;
}

// What the player's hand does to the controls, the table shows; then whoever plays on it hears of it.
void Logic_pool::wire() {
    Logic_gameAim& aim = *scene_.aimLogic;
    // The view goes first, so that onAim finds hit_ and the table already up to date.
    on(aim.evTouching, [this](Aim to) { updateAimView(to), onAim(Moment::moves); });
    on(aim.evTouchUp, [this](Aim to) { updateAimView(to), onAim(Moment::ends); });

    // Shared by both handlers, as a touch that one begins is carried on by the other.
    const auto fine = std::make_shared<Logic_gameAim::FineAim>(aim.updateAimFactory(wheelRatio));
    on(scene_.gearBarWidget->evTouchDown, [fine](Point at) { fine->touchDownFunc(at); });
    on(scene_.gearBarWidget->evTouching, [fine](Point at) { fine->touchingFunc(at); });

    Logic_gameTurning& turning = *scene_.turningLogic;
    const auto spins = [this](Moment moment) {
        return [this, moment](Spin to) {
            scene_.turningLogic->updateView(to);
            updateSpin(to);
            onSpin(moment);
        };
    };
    on(turning.evTouchDown, spins(Moment::begins));
    on(turning.evTouching, spins(Moment::moves));
    on(turning.evTouchUp, spins(Moment::ends));

    Widget_powerBar& bar = *scene_.powerBarWidget;
    const auto pulls = [this](Moment moment) {
        return [this, moment](int force) {
            hit_.force = force;
            if (moment == Moment::begins) scene_.cueAction->aim();
            scene_.powerBarWidget->updateView(force);
            onPull(moment);
        };
    };
    on(bar.evTouchDown, pulls(Moment::begins));
    on(bar.evTouching, pulls(Moment::moves));
    // Not made by pulls: a release may strike, and then onPull isn't told.
    on(bar.evTouchUp, [this](int force) { letLoose(force); });
}

void Logic_pool::letLoose(int force) {
    hit_.force = force;
    if (isStroke(force)) {
        // The controls change before the cue moves, so that they are in the state of a running
        // shot during the stroke.
        hitState();
        return strikeOwn();
    }
    hit_.force = 0;
    scene_.powerBarWidget->updateView(0);
    scene_.cueAction->wait();
    onPull(Moment::ends);
}

void Logic_pool::strike(const pool::Hit& hit, Done struck) {
    // Kept by both callbacks. If this is stroke 4 and endMotion or another stroke raises the
    // counter to 5, the callbacks of 4 do nothing.
    const int strike = ++strikes_;
    scene_.cueAction->shot(bound([this, strike, hit, struck = std::move(struck)](bool) {
        if (strike != strikes_) return;
        // Set up before hitBegin, whose listeners may remove the table or start another stroke.
        scene_.cueAction->afterShot(bound([this, strike](bool isPlayed) {
            if (!isPlayed || strike != strikes_) return; // the next turn has the cue already
            scene_.cueAction->wait();
            scene_.aimLogic->hide();
            scene_.aimLogic->showLine();
        }));
        hitBegin(hit);
        if (struck && !isRemoved()) struck();
    }));
}

void Logic_pool::hitBegin(const pool::Hit& hit) {
    // Judged while the balls still lie as they did before the shot; once they run, the comparison
    // would fail.
    isOpenBall_ = chekIsOpenBall();
    contacts_.clear();
    evHitBegin(hit);
    if (isRemoved()) return;
    pool_sounds::strike(hit.force);
    if (motion_.hit(hit)) return;
    // Whoever waits for the balls must not wait for ever.
    print(Category::LOGIC, Level::ERROR, "no cue can play this: force ", hit.force, ", aim ", hit.ax, " ",
          hit.ay, ", spin ", hit.sx, " ", hit.sy);
    // Ends the shot a tick later rather than here, so that strike can still call struck before
    // evHitEnd comes. contacts_ is empty then, so no cue ball is reported as fallen.
    own(rtAgent->nextTick([this] { endShot(); }));
}

void Logic_pool::raise(const pool::Contacts& contacts) {
    const pool::Contacts met = contacts; // a listener may strike again
    contacts_.insert(contacts_.end(), met.begin(), met.end());
    // Goes through the batch once for each kind: pocket, cushion, ball as they came are told as
    // ball, cushion, pocket. contacts_ keeps the order in which they came.
    for (const auto kind : {pool::Contact::ball, pool::Contact::cushion, pool::Contact::pocket})
        for (const pool::Contact& c : met) {
            if (c.kind != kind) continue;
            if (kind == pool::Contact::pocket) {
                Logic_gameBall& ball = *scene_.getBalls()[static_cast<size_t>(c.a)];
                // The ball on the table disappears before the pocket's animation takes over its
                // picture.
                ball.hide();
                inBag_->inBagAnimation(ball, c.b, c.speed);
            }
            (kind == pool::Contact::ball      ? evBall2Ball
             : kind == pool::Contact::cushion ? evBall2Cushion
                                              : evBall2Bag)(c.a, c.b, c.speed);
            if (isRemoved()) return;
            pool_sounds::contact(c);
        }
}

void Logic_pool::endShot() {
    const bool isCueBall = std::any_of(contacts_.begin(), contacts_.end(), [](const pool::Contact& c) {
        return c.kind == pool::Contact::pocket && c.a == 0;
    });
    // A set bit means that the ball is off the table. With the cue ball's bit forced on, 0xfffe
    // and 0xffff both say that balls 1 to 15 are gone.
    evHitEnd(isCueBall, (physics().getMapFlag() | 1) == 0xffff);
}

void Logic_pool::showBalls() {
    for (const auto& ball : scene_.getBalls()) {
        if (!physics().isOnTable(ball->index)) {
            ball->hide();
            continue;
        }
        const TableMotion::Pose pose = motion_.poseOf(ball->index);
        ball->setPosition(pose.at.x, pose.at.y);
        ball->setRotate(pose.turn[0], pose.turn[1], pose.turn[2], pose.turn[3]);
        ball->show();
    }
}

void Logic_pool::endMotion() {
    // Makes every stroke under way outdated, so its callbacks neither move the balls nor touch the
    // cue.
    ++strikes_;
    isCarried_ = false;
    for (Handle* hand : {&aiming_, &spinning_, &forcing_, &carrying_}) hand->cancel();
    motion_.stop();
}

bool Logic_pool::syncPool(const TableState& state) {
    // Tried on a copy, so a refused state leaves balls and motion alone. map_ isn't touched, so a
    // plain resetPool still goes back to the layout from before.
    pool::Physics next = motion_.physics;
    if (!next.impose(state.map, state.mapFlag)) return false;
    endMotion();
    motion_.physics = next;
    showBalls();
    return true;
}

void Logic_pool::updateAimView(Aim to) {
    // A zero vector has no direction; the aim stays as it was.
    if (to == Aim{0, 0}) return;
    hit_.ax = to.x;
    hit_.ay = to.y;
    updateAimView();
}

void Logic_pool::updateAimView() {
    const pool::Sight sight = physics().sight(hit_.ax, hit_.ay);
    const pool::Position cue = physics().getPosition(0);
    const Point from = formula::physics2ccs(cue.x, cue.y), contact = formula::physics2ccs(sight.cx, sight.cy);
    const bool isBallHit = sight.id >= 0;
    // From a full hit, 0, to the thinnest, 1.
    const double aimed = std::atan2(hit_.ay, hit_.ax), sent = std::atan2(sight.tvy, sight.tvx);
    // remainder takes the short way round: from 170 to -170 degrees the difference is -340, which
    // becomes 20. Without a ball the cut is NAN, and setRedPoint receives it like that.
    const double cut = isBallHit ? std::abs(std::remainder(sent - aimed, 2 * std::numbers::pi)) : NAN;
    const double thin = isBallHit ? std::min(cut * 2 / std::numbers::pi, 1.0) : 0;

    Logic_gameAim& view = *scene_.aimLogic;
    view.setAimDefaultValue(aim());
    view.setAim(from, rotationOf(aim()), formula::distance(from.x, from.y, contact.x, contact.y));
    view.setTarget(contact, rotationOf({sight.cvx, sight.cvy}), thin * targetLength);
    // Without a ball, sight.id is negative and there is no position to ask for.
    if (isBallHit) {
        const pool::Position ball = physics().getPosition(sight.id);
        view.setObject(formula::physics2ccs(ball.x, ball.y), rotationOf({sight.tvx, sight.tvy}),
                       (1 - thin) * objectLength);
    }
    view.setCueAndTargetLine(isBallHit);
    view.setRedPoint(cut);
    // True for a ball of the allowed group, and also when the aim meets no ball at all.
    view.setObjetBallCircle(!isBallHit || (objectBalls_ >> sight.id & 1));
    evObjBall(sight.id);
}

void Logic_pool::updateSpin(Spin to) {
    hit_.sx = to.x;
    hit_.sy = to.y;
    scene_.setSpinPointPos(to, spinFactor_);
}

void Logic_pool::resetShow() {
    // Force and spin go back to nothing, but the direction of the aim stays and is drawn again.
    hit_.force = 0;
    scene_.powerBarWidget->updateView(0);
    scene_.turningLogic->updateView({});
    updateSpin({});
    updateAimView();
}

void Logic_pool::aimAt(int ball) {
    if (!physics().isOnTable(ball)) return;
    const pool::Position to = physics().getPosition(ball), from = physics().getPosition(0);
    // The y difference is turned round for the rotation: a ball straight ahead along the physics'
    // y gives -90 degrees, which aimOfRotation turns back into an aim.
    updateAimView(aimOfRotation(std::atan2(from.y - to.y, to.x - from.x)));
}

void Logic_pool::helpAimNextObj() {
    // When none of the group is on the table, the aim stays where it is.
    for (int ball = 1; ball < pool::BALLS; ++ball)
        if (objectBalls_ >> ball & 1 && physics().isOnTable(ball)) return aimAt(ball);
}

void Logic_pool::createObjectBall(const Value& potStack) {
    // Collects the balls of all steps in one mask, steps counted from 1: ball 2 in step 1 and ball
    // 5 in step 2 give 4 + 32 = 36. An empty stack leaves no ball allowed.
    objectBalls_ = 0;
    for (int step = 1; step <= potStack.size(); ++step)
        for (int ball = 1; ball < pool::BALLS; ++ball)
            if (!potStack[step][ball].isNothing()) objectBalls_ |= 1u << ball;
}

void Logic_pool::setCue(const CuePtr& cue, bool hasFactors) {
    // Without factors everything counts as 1. The spin's factor is kept, as each later updateSpin
    // hands it to the scene; the point already shown isn't moved here.
    spinFactor_ = hasFactors ? cue->pscSpin() : 1;
    scene_.powerBarWidget->setCueDebugValue(hasFactors ? cue->pscForce() : 1, cue);
    scene_.aimLogic->setCueDebugValue(hasFactors ? cue->pscAim() : 1);
    scene_.turningLogic->setCueDebugValue(spinFactor_);
    scene_.cueAction->setCue(cue);
    scene_.powerBarWidget->setCue(cue);
}
