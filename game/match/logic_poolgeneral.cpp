/*
 * Runs a table without an opponent: pulls above a limit become strokes, weaker ones are only
 * reported through evLimitForce. strokeOf may replace the hit just before it is struck.
 */
#include "game/match/logic_poolgeneral.h"

#include <cmath>

namespace {
constexpr pool::Spot breakPlace{-29491, 0};
constexpr double glideTime = 0.5; // seconds
} // namespace

Logic_poolGeneral::Logic_poolGeneral(Scene_game& scene, const TableState& map, const std::string& gameType)
    : Logic_pool(scene, map) {
    praiseLogic->setGameType(gameType);
}

void Logic_poolGeneral::setForceLimit(int number) {
    // Rounded up, and isStroke asks for more than the limit: 0 still refuses a force of 0, and 99
    // stands for HIT_MAX.
    limitForce_ = static_cast<int>(std::ceil(number / 99.0 * pool::T_PHYSICS.HIT_MAX));
}

void Logic_poolGeneral::bringCueBall(std::function<void()> done) {
    notCanHitState();
    autoBall(breakPlace, 0, glideTime, [this, done = std::move(done)] {
        if (!physics().isOnTable(0)) {
            // Nothing on its way has let it in.
            pool::Physics table = physics();
            // Works on a copy, which syncPool then hands over as a whole.
            pool::putBack(table, 1);
            syncPool(TableState::of(table));
        }
        done();
    });
}

void Logic_poolGeneral::onSpin(Moment moment) {
    if (moment == Moment::ends) evSpinOver();
}

void Logic_poolGeneral::onPull(Moment moment) {
    if (moment == Moment::begins) evTouchBar();
}

bool Logic_poolGeneral::isStroke(int force) {
    if (force > limitForce_) return true;
    evLimitForce(force);
    return false;
}

void Logic_poolGeneral::strikeOwn() {
    strike(strokeOf ? strokeOf(hit_) : hit_, nullptr);
}
