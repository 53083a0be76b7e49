/*
 * Books a finished match's experience, unless that is switched off, and queues a notice for a new
 * level and one for a changed title. The level is compared at once, the title only when its
 * request is answered, so the level's notice stands first. Then show opens the queued dialogs one
 * at a time, while check leaves them in infoQueue_ for a later show.
 */
#include "game/match/results/change_tips.h"

#include "game/base/cache.h"
#include "game/session/net_profile.h"
#include "game/session/user_info.h"

void Logic_userInfoChangeTips::show(const MatchOutcome& outcome, std::function<void()> done) {
    check(outcome, [this, done = std::move(done)] { showNext(done); });
}

void Logic_userInfoChangeTips::check(const MatchOutcome& outcome, std::function<void()> done) {
    checkUpgrade(outcome);
    checkTitleName(outcome.system, std::move(done));
}

void Logic_userInfoChangeTips::checkUpgrade(const MatchOutcome& outcome) {
    if (!isCanGetExp_) return;
    // Read before updateExp changes them, because the dialog's bar starts from the old level and
    // experience.
    const int lv = userInfo().getLv(), exp = userInfo().getExp();
    const int gained = userInfo().updateExp(outcome.system, outcome.level, outcome.isWon);
    if (userInfo().getLv() != lv) infoQueue_.push_back({"Dialog_levelUpTips", {lv, exp, gained}});
}

// The player's card keeps the title that it has shown. Who has never seen one isn't told of a change.
void Logic_userInfoChangeTips::checkTitleName(MatchSystem system, std::function<void()> done) {
    net<Net_profile>().getTitleRole(
        bound([this, system, done = std::move(done)](const Value& error, const Value& title) {
            const Value known = cache::getData("titleName");
            bool isChanged = false;
            for (int i = 1; i <= known.size(); ++i) isChanged |= !(known[i] == title[i]);
            // A failed request queues nothing, yet done still runs below, so the result isn't held
            // up.
            if (!error.truth() && isChanged)
                infoQueue_.push_back({"Dialog_playerInfo", {title, static_cast<int>(system)}});
            else if (!error.truth())
                net<Net_profile>().getStatInfo([](const Value& refused, const Value& statistics) {
                    if (!refused.truth()) cache::saveData("statInfo", statistics["attr"]);
                });
            if (done) done();
        }));
}

void Logic_userInfoChangeTips::showNext(const std::function<void()>& done) {
    if (infoQueue_.empty()) {
        if (done) done();
        return;
    }
    // Taken out before the dialog opens, so that its callback finds the next notice in front.
    const Notice notice = std::move(infoQueue_.front());
    infoQueue_.pop_front();
    openDialog(notice.dialog, notice.args, bound([this, done] { showNext(done); }));
}
