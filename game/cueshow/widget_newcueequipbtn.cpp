/*
 * Draws the button of one cue part: icon and text by its position, an edge tinted by the quality
 * of the part worn there, and two repeating hints that are switched independently. The pictures
 * are chosen once, in the constructor; edge and hints follow later calls.
 */
#include "game/cueshow/widget_newcueequipbtn.h"

#include "game/frame/action.h"
#include "game/frame/pictures.h"

#include <string>

namespace {
constexpr const char* cueSheet = "res://ani/asset/system/cue/spi/cue_system_01.plist";
// Quality 1 to 5 finds its colour at index quality - 1. Index 0 also serves a position without a
// part.
constexpr unsigned edges[] = {0xFFFFFF, 0x4FD07C, 0x41A6FF, 0xB667FF, 0xFF9A2E}; // by quality
} // namespace

Widget_newCueEquipBtn::Widget_newCueEquipBtn(gameui::UIBase& father, int position)
    : GameWidget("slt_equipBtn", father) {
    const std::string number = std::to_string(position) + ".png";
    showFrame(get("cont_equipBtn_icon"), cueSheet, "icon_cue_equip_part_" + number);
    showFrame(get("cont_equipBtn_text"), cueSheet, "text_cue_equip_part_" + number);
    showFrame(get("cont_equipBtn_quality"), cueSheet, "img_cue_equip_qualityedge.png");
}

void Widget_newCueEquipBtn::setEquip(const EquipPtr& equip) {
    get("cont_equipBtn_quality").getNode()->setMaskColor(Color::hex(edges[equip ? equip->quality() - 1 : 0]));
}

void Widget_newCueEquipBtn::showNewEquipAction(bool isNew) {
    if (hint_) hint_->remove();
    if (!isNew) return;
    hint_ = make<GameAction>("act_cue_partFX", get("cont_equipBtn_act_cue_partFX"));
    hint_->repeatAction("act_cue_btnFX_2");
}

void Widget_newCueEquipBtn::isShowClickAction(bool wanted) {
    // The old hand goes first in either case, so there is at most one, and a call with false
    // leaves the member empty.
    if (hand_) std::exchange(hand_, nullptr)->remove();
    if (!wanted) return;
    hand_ = make<GameAction>("act_guide_btnFX", get("cont_equipBtn_act_guide_btnFx"));
    hand_->symbols()["s9_guide_btnFX"].hide(); // it fits wider buttons
    hand_->repeatAction("act_guide_btnFX");
}
