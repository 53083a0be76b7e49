// A page of the room "olderWidgets": a stage with widgets that no screen of the game shows, and cells that start things.
#pragma once

#include "engine/view/display.h"
#include "engine/view/presentations.h"
#include "framework/gameui/gameui.h"
#include "game/frame/logic.h"
#include "game/testers/cells.h"

namespace testers {
struct WidgetPage {
    // On black, unless the page has a ground of its own: what testers read in a corner would show through.
    explicit WidgetPage(Logic& logic, bool hasGround = false)
        : owner(logic), agent(logic.rtAgent), stage(display().newStage2D()) {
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
    void cell(double x, double y, const char* text, std::function<void()> tapped) {
        newCell(owner, stage, {x, y, x + 130, y + 44}, text, std::move(tapped));
    }

    Logic& owner;
    const Agent agent;
    gameui::Tables tables;
    StagePtr stage;
    gameui::UIPtr root;
};
} // namespace testers
