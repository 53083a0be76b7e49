#include "game/match/logic_poolgeneral.h"

#include <cmath>

Logic_poolGeneral::Logic_poolGeneral(Scene_game& scene, const TableState& map,
                                     std::optional<PraiseInfo> praise)
    : Logic_pool(scene, map) {
    if (praise) praiseLogic->setInfo(std::move(*praise));
}

void Logic_poolGeneral::setForceLimit(int number) {
    limitForce_ = static_cast<int>(std::ceil(number / 99.0 * pool::T_PHYSICS.HIT_MAX));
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
