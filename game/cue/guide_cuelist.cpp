#include "game/cue/guide_cuelist.h"

#include "game/cue/cue_lessons.h"
#include "game/cue/layer_newcuepropertypanel.h"
#include "game/session/user_info.h"

void Guide_cueList::start() {
    if (!userInfo().getIsGuideEnd(levelLesson)) {
        isPointing_ = true;
        panel_.showLvUpAction(true);
        panel_.masterTalk("17107005");
    } else if (pointsAtRefit()) {
        panel_.showAdvanceAction(true);
        panel_.masterTalk("17107008");
    }
}

void Guide_cueList::cueChosen(bool isOwned) {
    if (isPointing_) panel_.showLvUpAction(isOwned);
}

bool Guide_cueList::pointsAtRefit() const {
    return userInfo().getIsGuideEnd(levelLesson) && !userInfo().getIsGuideEnd(equipLesson);
}

void Guide_cueList::holdEnded(bool hasRaised) {
    if (userInfo().getIsGuideEnd(levelLesson)) return;
    if (!hasRaised) return panel_.masterTalk("17107006");
    isPointing_ = false;
    panel_.showLvUpAction(false);
    lock_ = ui::filter();
    finishLesson(levelLesson, bound([this] {
                     panel_.masterTalk("17107007", bound([this] {
                                           lock_.cancel();
                                           start();
                                       }));
                 }));
}
