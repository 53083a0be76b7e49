/*
 * Shares one hold among its holders and tells when the last lets go.
 */
#include "game/session/held_money.h"

std::shared_ptr<void> HeldMoney::hold() {
    if (auto held = hold_.lock()) return held;
    // The deleter frees nothing; hold_ has expired by then, so listeners find isHeld() false.
    const std::shared_ptr<void> held(this,
                                     [tell = bound([this] { evReleased(); })](void*) mutable { tell(); });
    hold_ = held;
    return held;
}
