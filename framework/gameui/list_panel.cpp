/*
 * Stacks widgets that come from the layout inside the scrolling container, and restacks them when
 * a size changes. createChilds needs the container before it can put the layout's children in it;
 * resized and updata then go through the same layOut, which also renews the scroll range.
 */
#include "framework/gameui/list_panel.h"

#include "framework/gameui/built.h"
#include "framework/gameui/gameui.h"
#include "framework/gameui/plain_widgets.h"

namespace gameui {
void ListViewPanel::createChilds(Tables& tables) {
    vertical_ = data().list.vertical;
    createContainer(tables);
    createChildsIn(container(), tables);
    layOut();
}

void ListViewPanel::layOut() {
    double place = 0;
    for (const UIPtr& item : container().getChilds()) {
        if (vertical_) {
            item->setAnchor({}, -0.5);
            item->setRelateAnchor({}, -0.5);
            item->setPosition({}, place);
        } else {
            item->setAnchor(-0.5);
            item->setRelateAnchor(-0.5);
            item->setPosition(place);
        }
        // UIBase::getSize is the widget's own box; a plain getSize may be overridden, as Label
        // does with the size of its text.
        place += along(item->UIBase::getSize()) + data().list.itemMargin;
    }
    // The last item adds a margin too many: two items of 100 with a margin of 10 end at 220, so
    // the content is 210 and a panel of 150 scrolls by 60.
    catchScroll(0, std::max(0.0, place - data().list.itemMargin - length()));
}

void ListViewPanel::resized() {
    ScrollPanel::resized();
    if (!isRemoved()) layOut();
}

void ListViewPanel::updata(std::string_view itemName, std::string_view partName, Size size) {
    for (const UIPtr& item : container().getChilds())
        for (const UIPtr& part : std::vector(item->getChilds())) {
            if (part->name() != partName) continue;
            // Taken before the part is resized: from 30 to 50 is a growth of 20, which takes an
            // item of 80 to 100.
            const double growth = along(size) - along(part->UIBase::getSize());
            const Size whole = item->UIBase::getSize();
            if (vertical_)
                part->setSize({}, size.height);
            else
                part->setSize(size.width);
            if (item->name() != itemName) continue;
            if (vertical_)
                item->setSize({}, whole.height + growth);
            else
                item->setSize(whole.width + growth);
        }
    layOut();
}

void fitText(const Symbols& symbols, std::string_view list, std::string_view item, std::string_view text) {
    Label& label = symbols.get<Label>(text);
    const double width = label.UIBase::getSize().width;
    label.setMaxWidth(width);
    symbols.get<ListViewPanel>(list).updata(item, text, label.getSize());
    label.setMaxWidth(width); // its new size has fitted it anew
}
} // namespace gameui
