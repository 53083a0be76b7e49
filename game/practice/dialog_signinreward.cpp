/*
 * Shows the prizes of a finished game in a pop-up, one widget for each reward record, and closes
 * at the button.
 */
#include "game/practice/dialog_signinreward.h"

#include "game/practice/widget_signinreward.h"
#include "game/frame/functions.h"
#include "game/session/config_reward.h"

namespace practice {
Dialog_signInReward::Dialog_signInReward(const Value& entries)
    : GameDialog("pop_signIn_reward", {"signIn_reward_in", "signIn_reward_out"}) {
    listen({{"btn_signIn_reward_evTapped", [this] { dialogHide(); }}});
    const Value records = Config_reward::getRewardList(entries);
    const auto positionOf = publicFuncs::itemPosFactory(records.size());
    for (int place = 1; place <= records.size(); ++place) {
        const auto prize =
            make<Widget_signInReward>(get("cont_signIn_reward"), Widget_signInReward::Won{records[place]});
        // The widget has to exist before it can be placed, because the layout needs its size as
        // well as its place, counted from 1.
        const Point at = positionOf(place, prize->getSize().width, prize->getSize().height);
        prize->setPosition(at.x, at.y);
    }
}
} // namespace practice
