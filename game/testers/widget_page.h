// A page of the room "olderWidgets": a stage with widgets that no screen of the game shows, and cells that start things.
#pragma once

#include "engine/view/display.h"
#include "engine/view/presentations.h"
#include "framework/gameui/gameui.h"
#include "game/testers/cells.h"
#include "game/testers/test_screens.h"

namespace testers {
struct WidgetPage {
    // On black, unless the page has a ground of its own: what testers read in a corner would show through.
    explicit WidgetPage(WidgetRoom& room, bool hasGround = false)
        : owner(room), agent(room.rtAgent), stage(display().newStage2D()) {
        if (!hasGround) {
            const Box view = display().viewBox();
            const auto black = newRectWithSize(stage, view.width(), view.height());
            black->setPosition((view.left + view.right) / 2, (view.top + view.bottom) / 2);
            black->setMaskColor(0, 0, 0);
        }
        root = gameui::newRoot(stage, agent);
    }
    ~WidgetPage() {
        display().removeStage(stage);
        stage->remove();
    }

    gameui::UIPtr add(gameui::Description d) {
        const auto widget = gameui::createNode(std::make_shared<const gameui::Description>(std::move(d)));
        root->add(widget, tables, agent);
        return widget;
    }
    // An empty one, for what hangs on a widget.
    gameui::UIBase& place(double x, double y, double width = 0, double height = 0) {
        gameui::Description d;
        d.type = "gameui.Node";
        d.x = x, d.y = y, d.width = width, d.height = height;
        d.relateAnchory = -0.5;
        return *add(std::move(d));
    }
    void cell(double x, double y, const char* text, std::function<void()> tapped) {
        newCell(owner, stage, {x, y, x + 130, y + 44}, text, std::move(tapped));
    }

    WidgetRoom& owner;
    const Agent agent;
    gameui::Tables tables;
    StagePtr stage;
    gameui::UIPtr root;
};
} // namespace testers
