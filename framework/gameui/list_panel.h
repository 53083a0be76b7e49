// A list whose items stand in the layout: rules, notices, descriptions.
#pragma once

#include "framework/gameui/scroll_panel.h"

#include <string_view>

namespace gameui {
struct Tables;
class Symbols;

// The items are stacked in the layout's order, with its margin between them. Across the list they lie where the
// layout puts them.
class ListViewPanel : public ScrollPanel {
  public:
    using ScrollPanel::ScrollPanel;

    // A part of an item, such as a text, has another size: the item grows with it, and what follows moves on.
    void updata(std::string_view item, std::string_view part, Size size);

  protected:
    void createChilds(Tables& tables) override;
    void resized() override;

  private:
    void layOut();
};

// Lets a text of a list's item take the room that it needs, at the width that it has.
void fitText(const Symbols& symbols, std::string_view list, std::string_view item, std::string_view text);
} // namespace gameui
