/*
 * Steps through a list of widgets, showing one and hiding the others. The list is either handed
 * over by showFrames or gathered by stepFrames from the uppermost layout. It holds its widgets
 * weakly, so it doesn't keep a closed screen alive, and each step checks what is still there.
 */
#include "game/testers/frames.h"

#include "engine/view/display.h"
#include "framework/log/log_manager.h"

#include <algorithm>

namespace {
struct Frames {
    std::vector<std::weak_ptr<gameui::UIBase>> widgets;
    const gameui::UIBase* layout = nullptr; // theirs; none of widgets that somebody has given
    size_t shown = 0;                       // from 1; 0: all are as they were
} frames;

bool areThere() {
    return std::any_of(frames.widgets.begin(), frames.widgets.end(), [](const auto& one) {
        const gameui::UIPtr widget = one.lock();
        return widget && !widget->isRemoved();
    });
}

// The one that is drawn last.
const gameui::UIBase* uppermostLayout(const DisplayNode& node) {
    if (!node.isVisible()) return nullptr;
    const auto* widget = static_cast<const gameui::UIBase*>(node.uiObject);
    if (widget && !widget->father()) return widget;
    const gameui::UIBase* found = nullptr;
    for (const NodePtr& child : node.children())
        if (const gameui::UIBase* layout = uppermostLayout(*child)) found = layout;
    return found;
}

// The nearest that have a name.
void gatherFrames(const gameui::UIBase& father) {
    // The search goes down through nameless widgets and ends at a named one, whose own children
    // are not listed.
    for (const gameui::UIPtr& child : father.getChilds())
        child->name().empty() ? gatherFrames(*child) : frames.widgets.push_back(child);
}
} // namespace

void showFrames(const std::vector<gameui::UIPtr>& widgets) {
    // layout and shown fall back to null and 0, which marks the list as given and not yet stepped
    // through.
    frames = {{widgets.begin(), widgets.end()}};
}

void stepFrames(bool isForth) {
    const gameui::UIBase* layout = nullptr;
    for (const StagePtr& stage : display().getStages())
        if (const gameui::UIBase* upper = uppermostLayout(*stage)) layout = upper;
    // A given list has no layout, so it is replaced when none of its widgets is left; a gathered
    // one also when another layout has come uppermost.
    if (layout && (!areThere() || (frames.layout && frames.layout != layout))) {
        frames = {{}, layout};
        gatherFrames(*layout);
    }
    if (!areThere()) return;
    // With three widgets, forth goes 0, 1, 2, 3 and stays at 3; back goes from 3 to 2 to 1 and
    // stays, and from 0 it gives 1.
    frames.shown =
        isForth ? std::min(frames.shown + 1, frames.widgets.size()) : std::max<size_t>(frames.shown, 2) - 1;
    for (size_t i = 0; i < frames.widgets.size(); ++i) {
        const gameui::UIPtr widget = frames.widgets[i].lock();
        if (!widget) continue;
        widget->setVisible(i + 1 == frames.shown);
        if (widget->isVisible())
            print(Category::RES, Level::MARK, "frame ", frames.shown, ": ", widget->name());
    }
}
