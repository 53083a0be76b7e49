/*
 * Builds a dialog from the general frame and puts into it one widget with a cue's technique icons,
 * logo, title and story. Both are filled once, in their constructors, from the cue they are given.
 * After that only the close button acts.
 */
#include "game/cueshow/dialog_cueinfo.h"

#include "framework/gameui/list_panel.h"
#include "framework/gameui/plain_widgets.h"
#include "game/frame/pictures.h"

#include <string>

Dialog_cueInfo::Dialog_cueInfo(const Cue& cue)
    : GameDialog("pop_mainFrame", {"mainFrame_in", "mainFrame_out"}) {
    constexpr const char* sheet = "res://ani/asset/main/spi/main_01.plist";
    make<Widget_cueInfo>(get("cont_mainFrame_unit_cueFirmDesc"), cue);
    showFrame(get("cont_mainFrame_icon"), sheet, "icon_title_company.png");
    showFrame(get("cont_mainFrame_title"), sheet, "text_title_company.png");
    for (const char* list : {"ver_mainFrame", "hor_mainFrame"}) get(list).hide();
    // evClose is raised from the callback of dialogHide and not at the tap, so whoever listens
    // does not cut the closing short.
    listen({{"btn_pop_main_close_evTapped", [this] { dialogHide([this] { evClose(); }); }}});
}

Widget_cueInfo::Widget_cueInfo(gameui::UIBase& father, const Cue& cue)
    : GameWidget("unit_cueFirmDesc", father) {
    // Places count from 1: the icons get 1, 2 and 3 in the order of the list.
    int place = 0;
    for (const char* icon : {"cont_cueFirmDesc_Technology_01", "cont_cueFirmDesc_Technology_02",
                             "cont_cueFirmDesc_Technology_03"})
        cue.createCueTechIcon(get(icon), ++place);
    cue.createLogo(get("cont_cueFirmDesc_cueDesc_logo"));
    const auto write = [this](const char* part, const Value& text) {
        const std::string name = std::string("cueFirmDesc_cueDesc_") + part;
        get<gameui::Label>("txt_" + name).setText(text.text());
        gameui::fitText(symbols(), "lpl_cueFirmDesc_cueDesc", "area_" + name, "txt_" + name);
    };
    write("title", cue.cueData()["cueDescTitle"]);
    write("cont", cue.cueData()["cueDesc"]);
}
