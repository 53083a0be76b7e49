/*
 * Shows a whole cue as a column of property rows and a part with the bonuses it adds. The column
 * is filled at once when the layer is made; after a rise in quality it counts up row by row and
 * then calls back. News of the backpack refreshes the marks on the parts while the layer is open.
 */
#include "game/older/cue_refit.h"

#include "framework/gameui/widgets.h"
#include "game/cueshow/widget_cuebagequip.h"
#include "game/cueshow/widget_generalstars.h"
#include "game/cueshow/widget_newcueproperty.h"
#include "game/older/cues.h"

namespace older {
CuePropertySlt::CuePropertySlt(gameui::UIBase& father, int place)
    : Widget_cuePropertyRow(
          father,
          {"slt_cueColumn", "txt_cueProperty_title_2", "fnt_cueProperty_num", "cont_cueProperty_act_addNum"},
          Config_newCue::getCuePropertyIndex()[static_cast<size_t>(place) - 1]) {
    // Places beyond the list of debug properties get no icon from here.
    if (place <= static_cast<int>(Config_newCue::getDebugPropertyIdx().size()))
        Config_newCue::createDebugPropertyIcon(get("cont_cueProperty_type_icon"), place);
}

Widget_cueColumn::Widget_cueColumn(gameui::UIBase& father) : GameWidget("unit_cueColumn", father) {
    get<gameui::ListViewPanel2>("ver_cueSyttem_create_slt_cueProperty")
        .fill(static_cast<int>(Config_newCue::getCuePropertyIndex().size()),
              [this](gameui::UIBase& in, int place) {
                  // Each row is kept as well as handed to the list, since setCue and countFrom go
                  // through rows_.
                  return rows_.emplace_back(make<CuePropertySlt>(in, place));
              });
}

void Widget_cueColumn::setCue(const CuePtr& cue) {
    for (const auto& row : rows_) row->setInfo(*cue);
}

// Rows whose update returns false are passed without a wait. If just the rows at 2 and 5 change,
// it waits countTime twice and then calls counted, which happens once. With no change at all,
// counted runs before this returns.
void Widget_cueColumn::countFrom(size_t row, const CuePtr& cue, std::function<void()> counted) {
    while (row < rows_.size() && !rows_[row]->update(*cue)) ++row;
    if (row == rows_.size()) return counted();
    rtAgent->after(Widget_cuePropertyRow::countTime, [=, this] { countFrom(row + 1, cue, counted); });
}

// The scene's symbols are kept by reference and must outlive the layer. Virtual calls made while
// the base is being built don't reach this class, so the stars and the part are shown from here.
Layer_cueSystem::Layer_cueSystem(const gameui::Symbols& symbols, const CuePtr& cue)
    : Layer_newCueSystem(symbols, cue), symbols_(symbols), cue_(cue),
      column_(make<Widget_cueColumn>(symbols["cont_cueSystem_create_slt_cueProperty"])) {
    // The new show is stored first, and then the base's one is removed.
    std::exchange(cueShow_, make<CueShow>(symbols["cont_cueSystem_act_cueShow"]))->remove();
    cueShow_->create(cue);
    property_->hide();
    showStars();
    updateCueData();
    showPart();
    on(net<Net_newEquip>().evBackPackStatus, [this](bool) {
        for (int part = 1; part <= 6; ++part) showNewEquipAction(part);
        isCanEquipAction(cue_->isCanEquip(curSelectPart()));
    });
}

void Layer_cueSystem::showStars() {
    stars_->setQuality(1);
    stars_->setValue(cue_->quality);
}

void Layer_cueSystem::showPart() {
    Layer_newCueSystem::showPart();
    const EquipPtr worn = cue_->getEquipByPos(curSelectPart());
    std::string lines;
    // With no part worn, or one without bonuses, lines stays empty and the text set by the base
    // remains.
    if (worn)
        for (const auto& [key, bonus] : bonusesOf(*worn))
            lines += Config_newCue::getCuePropertyNameList()[key] + " " + bonusText(key, bonus) + "\n";
    if (!lines.empty()) symbols_.get<gameui::Label>("txt_cueSystem_equip_desc").setText(lines);
}

// The next cue gets buttons of its own.
void Layer_cueSystem::release() {
    symbols_.get<gameui::ListViewPanel2>("hor_cueSystem_slt_equip_btn").clear();
}

void Layer_cueSystem::enterCombine(std::function<void()> shown) {
    property_->setCue(); // what nobody sees needs no time to count
    // Counting starts when the advance has been entered, and shown is called after the last
    // changed row.
    enterAdvance(bound([this, shown = std::move(shown)] { column_->changeNumeric(cue_, shown); }));
}
} // namespace older
