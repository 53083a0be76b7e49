/*
 * Builds a wall of buttons on a stage of its own, one for each test request that has a label and a
 * last one that just closes. The single open panel is held in openPanel, and toggleGmPanel either
 * lets it go or makes a new one. A tap on a button runs its function and then closes the panel.
 */
#include "game/testers/gm_panel.h"

#include "engine/core/app.h"
#include "engine/host/native.h"
#include "engine/view/display.h"
#include "framework/touch/node.h"
#include "game/testers/cells.h"

namespace {
constexpr size_t perColumn = 15;
constexpr double buttonWidth = 160, buttonHeight = 40, gap = 2, top = 38;

std::shared_ptr<GmPanel>& openPanel() {
    static std::shared_ptr<GmPanel> panel;
    return panel;
}
} // namespace

void toggleGmPanel() {
    // From the tap of one of its own buttons, too.
    if (auto open = std::exchange(openPanel(), nullptr); open && !open->isRemoved()) return letGo(open);
    openPanel() = std::make_shared<GmPanel>();
}

GmPanel::GmPanel() : stage_(display().newStage2D()), root_(stage_->createNode()) {
    root_->setPosition(0, top);
    size_t place = 0;
    for (const TestOrder& order : TestNet::orders())
        if (*order.label)
            addButton(place++, std::string("|cFF00FF00") + order.label, [this, &order] { send(order); });
    addButton(place, "|cFFFF0000关闭面板", [] {});
}

void GmPanel::onRemove() {
    ui::getOrRegisterNode(root_)->remove();
    display().removeStage(stage_);
    stage_->remove();
}

void GmPanel::addButton(size_t place, const std::string& label, std::function<void()> tapped) {
    // Columns are filled from top to bottom: place 16 is column 1, row 1, so x = 162 + 2 = 164 and
    // y = 42 - 40 = 2.
    const double x = (buttonWidth + gap) * static_cast<double>(place / perColumn) + gap,
                 y = (buttonHeight + gap) * static_cast<double>(place % perColumn) - buttonHeight;
    testers::newCell(*this, root_, {x, y, x + buttonWidth, y + buttonHeight}, label,
                     [tapped = std::move(tapped)] {
                         tapped();
                         toggleGmPanel();
                     });
}

void GmPanel::send(const TestOrder& order) {
    // It doesn't capture the panel, which closes right after the tap, before the question need be
    // answered.
    const auto go = [&order] { net<TestNet>().send(order.name); };
    if (!order.reachesAll) return go();
    native::confirm("Every player will hear of this.", order.label, {"Send", "Cancel"}, [go](int button) {
        if (button == 0) go();
    });
}
