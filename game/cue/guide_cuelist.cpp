/*
 * Leads the player through the first levelling of a cue, then points at the refit. The stored
 * lesson state decides which hint start() gives, while isPointing_ tells whether the hand has to
 * follow the chosen cue.
 */
#include "game/cue/guide_cuelist.h"

#include "game/cue/cue_lessons.h"
#include "game/cue/layer_newcuepropertypanel.h"
#include "game/session/user_info.h"

void Guide_cueList::start() {
    if (!userInfo().getIsGuideEnd(guides::levelCue)) {
        isPointing_ = true;
        panel_.showLvUpAction(true);
        panel_.masterTalk(guides::holdToLevel);
    } else if (pointsAtRefit()) {
        panel_.showAdvanceAction(true);
        panel_.masterTalk(guides::nowRefit);
    }
}

void Guide_cueList::cueChosen(bool isOwned) {
    if (isPointing_) panel_.showLvUpAction(isOwned);
}

bool Guide_cueList::pointsAtRefit() const {
    return userInfo().getIsGuideEnd(guides::levelCue) && !userInfo().getIsGuideEnd(guides::fitParts);
}

void Guide_cueList::holdEnded(bool hasRaised) {
    if (userInfo().getIsGuideEnd(guides::levelCue)) return;
    // Too short a hold leaves the lesson open, so the player can simply try again.
    if (!hasRaised) return panel_.masterTalk(guides::holdLonger);
    isPointing_ = false;
    panel_.showLvUpAction(false);
    lock_ = ui::filter();
    finishLesson(guides::levelCue, bound([this] {
                     panel_.masterTalk(guides::hasLevelled, bound([this] {
                                           lock_.cancel();
                                           // With levelCue ended, start() now takes its second
                                           // branch, unless fitParts is over too.
                                           start();
                                       }));
                 }));
}
