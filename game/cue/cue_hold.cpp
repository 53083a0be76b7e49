/*
 * Pours experience into a cue in drops at fixed times, pays for each from the local pieces and
 * chips, and reports the sum to the server when the hold is destroyed.
 */
#include "game/cue/cue_hold.h"

#include "game/session/net_newcue.h"
#include "game/session/user_info.h"

#include <algorithm>

namespace {
constexpr double dropTime = 1.0 / 36; // seconds from one drop of experience to the next
constexpr double longestFrame = 0.25; // of one that took longer the phone was busy, not the player
} // namespace

CueHold::~CueHold() {
    net<Net_newCue>().cueUpgrade(cue_->id, poured_,
                                 [refused = std::move(refused)](const Value& error, const Value&) {
                                     if (error.truth() && refused) refused();
                                 });
}

CueHold::Flow CueHold::pour(double seconds) {
    held_ += std::min(seconds, longestFrame);
    // Catches up on all drops that are due: a first frame of 0.1 s brings four, at 0, 1/36, 2/36
    // and 3/36.
    for (; flow_ == Flow::on && next_ <= held_; next_ += dropTime) drop(next_);
    return flow_;
}

void CueHold::drop(double held) {
    UserInfo& user = userInfo();
    const int amount = cue_->getAddExp(held);
    if (cue_->lv >= cue_->lvLimit())
        flow_ = Flow::atLimit;
    else if (user.getCurNumByType("piece") < amount)
        flow_ = Flow::noPieces;
    else if (user.getCurNumByType("chip") < amount)
        flow_ = Flow::noChips;
    if (flow_ != Flow::on || amount == 0) return;
    // The cue may use less than was offered, and only that is paid.
    const int used = cue_->upgradeCue(amount);
    poured_ += used;
    user.testAddCurrency("piece", -used);
    user.testAddCurrency("chip", -used);
}
