/*
 * Builds a dark rectangular cell with a text in it, and makes it react to taps if a callback is
 * given.
 */
#include "game/testers/cells.h"

#include "engine/view/presentations.h"
#include "engine/view/text.h"
#include "framework/gameui/gameui.h"
#include "framework/touch/node.h"

std::shared_ptr<Text> testers::newCell(Removable& owner, const NodePtr& parent, Box place,
                                       const std::string& text, std::function<void()> tapped) {
    const NodePtr cell = parent->createNode();
    // The node sits at the middle of the box, and the tap area is anchored to match.
    cell->setPosition((place.left + place.right) / 2, (place.top + place.bottom) / 2);
    newRectWithSize(cell, place.width(), place.height())->setMaskColor(0.2, 0.2, 0.2);
    const auto label = newText(cell, gameui::cacheTTF({}, 20), text);
    // Long text shrinks to fit: a cell 100 wide leaves it 92.
    label->setFit(Text::Fit::shrink, place.width() - 8, place.height());
    // An empty callback leaves a cell that only displays.
    if (tapped)
        ui::getOrRegisterNode(cell)
            ->withShape(Box::anchored({place.width(), place.height()}, 0, 0))
            .catchTap()
            .evTapped.add(owner.bound([tapped = std::move(tapped)](ui::Node&, const ui::Tap&) { tapped(); }));
    return label;
}
