/*
 * One session is told of finished guides one after another, and after each the next system guide
 * is asked for. What earlier cases taught still counts, so their order matters; an empty next
 * means nothing is left to teach.
 */
#include "game/session/net_guide.h"

#include "game/session/user_info.h"
#include "tests/game/session/packaged.h"

#include <doctest/doctest.h>

TEST_CASE_FIXTURE(Packaged, "the lobby teaches in order, and passes over what the player can't use yet") {
    struct Case {
        const char *learnt, *next; // learnt since the case before
    };
    const Case cases[] = {
        {"17001001", "17199001"}, {"17199001", "17002001"}, {"17002001", ""}, {"17203001", "17004001"},
        {"17108031", "17003001"}, {"17003001", "17004001"}, {"17004001", ""},
    };
    for (const Case& one : cases) {
        CAPTURE(one.learnt);
        userInfo().setFinishGuides(one.learnt);
        CHECK(Net_guide::checkIsSystemGuide() == one.next);
    }
}
