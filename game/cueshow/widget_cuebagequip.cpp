/*
 * Shows things from a bag, as a cell that can be filled again and as a panel that holds such a
 * cell beside a name and either words or a list of bonuses. Each filling of the cell first takes
 * away the selection, the mark of what is new, the stars and the count of the thing before. The
 * panel works out an equip's bonuses first, because they decide whether its description is written
 * or its list is filled.
 */
#include "game/cueshow/widget_cuebagequip.h"

#include "engine/view/textkeys.h"
#include "framework/gameui/widgets.h"
#include "game/cueshow/widget_generalstars.h"
#include "game/frame/action.h"
#include "game/frame/pictures.h"
#include "game/session/net_newcue.h"

namespace {
constexpr Color laterProperty{189 / 255.0, 181 / 255.0, 250 / 255.0, 1};

// What a part adds to one property.
struct Widget_cueBagEquipProperty : GameWidget {
    Widget_cueBagEquipProperty(gameui::UIBase& father, CueProperty key, double bonus, int place)
        : GameWidget("slt_cueBag_att", father) {
        auto &name = get<gameui::Label>("txt_cueBag_att"), &number = get<gameui::Label>("fnt_cueBag_att_num");
        // Technique has a picture in place of its name, so just one of the two is visible.
        const bool isTechnique = key == CueProperty::eTec;
        get("spi_cueBag_att").setVisible(isTechnique);
        name.setVisible(!isTechnique);
        name.setText(Config_newCue::getCuePropertyNameList()[key]);
        number.setText(bonusText(key, bonus));
        if (place == 1) return;
        name.getNode()->setMaskColor(laterProperty);
        number.getNode()->setMaskColor(laterProperty);
    }
};
} // namespace

// The index in points.all becomes the property by a cast, so both must keep the same order. Zeros
// are left out. A property that occurs in two entries of propertys gives two pairs, not a sum.
std::vector<std::pair<CueProperty, double>> bonusesOf(const Equip& equip) {
    std::vector<std::pair<CueProperty, double>> bonuses;
    for (const CuePoints& points : equip.propertys)
        for (size_t i = 0; i < points.all.size(); ++i)
            if (points.all[i] != 0) bonuses.push_back({static_cast<CueProperty>(i), points.all[i]});
    return bonuses;
}

std::string bonusText(CueProperty key, double bonus) {
    return format("+%s", {FormatArg(bonus).text()}) + Config_newCue::getExchangeList()[key];
}

Widget_cueBagEquip::Widget_cueBagEquip(gameui::UIBase& father) : GameWidget("slt_cueBag", father) {
    listen({{"btn_cueBag_evTapped", [this] { evTapped(); }}});
    clear();
}

void Widget_cueBagEquip::clear() {
    setNormal();
    clearIsNew();
    setStars(0);
    get<gameui::Label>("fnt_cueBag_goodsNum").setText("");
}

// The row of stars is made with the first count that is not 0. From then on it is kept and given a
// new length, even 0, which leaves no stars. Length and value are equal, so there are no unlit
// places.
void Widget_cueBagEquip::setStars(int count) {
    if (!stars_ && count == 0) return;
    if (!stars_) stars_ = make<Widget_generalStars>(get("cont_cueBag_star"), count);
    stars_->setLength(count);
    stars_->setValue(count);
}

void Widget_cueBagEquip::setEquip(const Equip& equip) {
    clear();
    equip.createIcon(get("cont_cueBag_equip"));
    equip.createIconBg(get("cont_cueBag_equipBg"));
    setStars(static_cast<int>(equip.star));
    get("spi_cueBag_new").setVisible(equip.isNew());
}

void Widget_cueBagEquip::setProp(const Prop& prop, bool showNew) {
    clear();
    prop.createIcon(get("cont_cueBag_equip"));
    prop.createIconBg(get("cont_cueBag_equipBg"));
    // Without showNew the cell stays as clear() left it, with neither mark nor count.
    if (!showNew) return;
    get("spi_cueBag_new").setVisible(prop.isNew());
    get<gameui::Label>("fnt_cueBag_goodsNum").setText(format("%'d", {prop.num}));
}

void Widget_cueBagEquip::clearIsNew() {
    get("spi_cueBag_new").hide();
}

void Widget_cueBagEquip::selected() {
    // Chosen twice, it keeps the action that runs: a second one would take its place in the
    // member, and setNormal could no longer remove the first.
    if (selectAction_) return;
    selectAction_ = make<GameAction>("act_bag_select", get("cont_act_cueBag_select"));
    selectAction_->repeatAction("act_bag_select");
}

void Widget_cueBagEquip::setNormal() {
    // The member is emptied as well, so that selected() can make a new action later and a second
    // setNormal does nothing.
    if (const auto gone = std::exchange(selectAction_, nullptr)) gone->remove();
}

Widget_cueBagEquipInfo::Widget_cueBagEquipInfo(gameui::UIBase& father)
    : GameWidget("unit_cueBag_attArea", father),
      icon_(make<Widget_cueBagEquip>(get("cont_cueBag_right_slt_cueBag_2"))) {
    clear();
}

void Widget_cueBagEquipInfo::clear(const std::string& words) {
    // This has to come first: show() reveals the cell and hides the notice, and the lines below
    // turn both round.
    show("", "");
    icon_->hide();
    get<gameui::Label>("txt_cueBag_right_equipShow_none_2").setText(words);
    get("txt_cueBag_right_equipShow_none_2").show();
}

void Widget_cueBagEquipInfo::show(const std::string& name, const std::string& words) {
    get<gameui::ListViewPanel2>("lpl_cueBag_att_right_2").clear();
    get<gameui::Label>("txt_cueBag_right_equipShow").setText(name);
    get<gameui::Label>("txt_cueBag_right_num").setText(words);
    get("txt_cueBag_right_equipShow_none_2").hide();
    icon_->show();
}

void Widget_cueBagEquipInfo::setPropsInfo(const Prop& prop) {
    show(prop.name(), prop.desc());
    icon_->setProp(prop, false);
}

void Widget_cueBagEquipInfo::setInfo(const Equip& equip) {
    const auto bonuses = bonusesOf(equip);
    // Also empties the list, so it must run before the list is filled. The description is written
    // only when there are no bonuses to list.
    show(equip.name(), bonuses.empty() ? equip.desc() : "");
    icon_->setEquip(equip);
    get<gameui::ListViewPanel2>("lpl_cueBag_att_right_2")
        .fill(bonuses, [this](gameui::UIBase& in, const auto& bonus, int place) {
            return make<Widget_cueBagEquipProperty>(in, bonus.first, bonus.second, place);
        });
}
