#include "game/older/one_button.h"

#include "framework/gameui/widget.h"
#include "framework/touch/node.h"

// All that stands beside the way from the screen down to the button.
void older::leaveOnly(const gameui::UIBase& button, const gameui::UIBase& screen) {
    for (const DisplayNode* way = button.getNode().get(); way != screen.getNode().get() && way->parent();
         way = way->parent())
        for (const NodePtr& beside : way->parent()->children())
            if (beside.get() != way) ui::getOrRegisterNode(beside)->disable();
}
