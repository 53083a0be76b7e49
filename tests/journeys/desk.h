// A journey's player with an empty place in the middle of the screen, for widgets that are tried by
// themselves.
#pragma once

#include "framework/gameui/gameui.h"
#include "game/frame/director.h"
#include "tests/journeys/journey.h"

struct Desk : Journey {
    gameui::UIPtr root;

    Desk() {
        enter();
        REQUIRE(awaits("btn_createName_start"));
        GDirector().refreshStage();
        root = gameui::newRoot(GDirector().getStage("action"), GDirector().getRtAgent("action"));
        const Size screen = display().getContentSize();
        root->setPosition(screen.width / 2, screen.height / 2);
    }
    ~Desk() { root->remove(); }
};
