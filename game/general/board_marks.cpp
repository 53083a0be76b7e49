/*
 * Sets the widgets of a board row that tell a place and its change. Both functions build the
 * widgets' names from `of`, and set the visibility of each alternative on every call, so a row can
 * be used again for somebody else.
 */
#include "game/general/board_marks.h"

#include "framework/gameui/widgets.h"
#include "game/frame/pictures.h"

#include <cstdlib>

using gameui::Label;

void showPlace(const gameui::Symbols& symbols, const std::string& of, int place) {
    constexpr int medals = 3;
    gameui::UIBase& medal = symbols["cont_" + of + "_num_icon"];
    // Place 2 shows rank_no_2.png without plate or number; place 4 shows the number on the plate.
    const bool hasMedal = place <= medals;
    if (hasMedal)
        showFrame(medal, "res://ani/asset/main/spi/main_01.plist",
                  "rank_no_" + std::to_string(place) + ".png");
    else
        hidePicture(medal);
    symbols["spi_" + of + "_bg"].setVisible(!hasMedal);
    Label& number = symbols.get<Label>("fnt_" + of + "_my_num");
    number.setVisible(!hasMedal);
    number.setText(place);
}

void showMove(const gameui::Symbols& symbols, const std::string& of, std::optional<int> places) {
    struct Way {
        const char* sign;
        Color color;
    };
    constexpr Way ways[] = {
        {"up", Color::hex(0x00FF0C)}, {"med", Color::hex(0xA99BEB)}, {"down", Color::hex(0xFF8A7A)}};
    const int change = places.value_or(0);
    // A change of -3 picks "up" and reads 3, the sign being told by the picture. No value counts
    // as 0 here, but then all signs and the number are hidden.
    const Way& way = ways[change < 0 ? 0 : change == 0 ? 1 : 2];
    for (const Way& one : ways) symbols["spi_" + of + "_line_" + one.sign].setVisible(places && &one == &way);
    Label& number = symbols.get<Label>("fnt_" + of + "_line");
    number.setVisible(places.has_value());
    number.setText(std::abs(change));
    number.getNode()->setMaskColor(way.color);
}
