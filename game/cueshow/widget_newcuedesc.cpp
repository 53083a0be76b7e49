/*
 * Writes a cue's name and description, and a technique icon with its text in each of three places.
 */
#include "game/cueshow/widget_newcuedesc.h"

#include "framework/gameui/plain_widgets.h"

#include <string>

void Widget_newCueDesc::setCue(const Cue& cue) {
    get<gameui::Label>("txt_create_desc_name").setText(cue.name());
    get<gameui::Label>("txt_create_desc_6").setText(cue.desc());
    // Icons, labels and the entries read from descTech are all numbered from 1.
    for (int i = 1; i <= 3; ++i) {
        cue.createCueTechIcon(get("cont_create_tech_icon_" + std::to_string(i)), i);
        get<gameui::Label>("txt_create_desc_info_" + std::to_string(i))
            .setText(cue.cueData()["descTech"][i].text());
    }
}
