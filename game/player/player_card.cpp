/*
 * Draws what the player's own card and a stranger's share: head, name, level, experience and the
 * panels, which `desc_` handles. The base constructor prepares the layout and the cup places, then
 * the derived one supplies the data. `Dialog_enemyInfo` takes everything from the one record it is
 * opened with and asks the server for nothing.
 */
#include "game/player/player_card.h"

#include "framework/gameui/widgets.h"
#include "game/frame/pictures.h"
#include "game/general/config_head.h"
#include "game/player/exp_bar.h"
#include "game/player/widget_playerdesc.h"
#include "game/rules/levels.h"
#include "game/session/net_vipsystem.h"

namespace {
constexpr int cupPlaces = 11;
constexpr double cardHeadScale = 0.5;
} // namespace

PlayerCard::PlayerCard()
    : GameDialog("pop_role", {"role_in", "role_out"}),
      desc_(make<Widget_playerDesc>(get("cont_role_unit_popRoleDesc"))) {
    listen({{"btn_role_cup_evTapped", [this] { changePanel("honor"); }},
            {"btn_role_info_evTapped", [this] { changePanel("info"); }}});
    get("spi_role_cup_new").hide();
    desc_->initPlayerCup(cupPlaces);
}

void PlayerCard::setHeadIcon(const Head& head) {
    head.createIcon(get("cont_role_playerhead"), cardHeadScale);
}

void PlayerCard::setInfo(const Value& player) {
    const int lv = player["lv"].whole(1);
    get<gameui::Label>("txt_role_playername").setPlainText(player["nickname"].text());
    get<gameui::Label>("fnt_role_player_lv").setText("Lv." + std::to_string(lv));
    const Value& vip = player["vipLv"];
    // A record without a VIP state leaves the icon as it is; the frame is decided by the level
    // that `vipLevel` makes of the value, which may be a flag.
    if (vip.truth()) showPicture(get("cont_role_icon_vip"), Net_vipSystem::getSmallVipIconByLv(vip));
    get("s9_role_vip").setVisible(vipLevel(vip) > 0);
    // What the level takes comes from the rules, not from the record, so a record needs only `lv`
    // and `exp` for the bar.
    showExpBar(get("s9_role_exp"), get("sbar_role_exp"), get("spi_role_exp_glow"),
               expPart(player["exp"].number(), PlayerLevel{lv}.needExp()));
}

void PlayerCard::changePanel(const std::string& panel) {
    desc_->changeDescInfo(panel);
    get("btn_role_info").setVisible(desc_->panel() != "info");
}

Dialog_enemyInfo::Dialog_enemyInfo(const Args& args) {
    const Value &player = args[0], &statistics = player["info"];
    get("btn_role_chg_head").hide();
    get("spi_role_changename").hide();
    // The button lies in the shared layout, but a stranger's name can't be changed.
    get<gameui::Button>("btn_role_changename").setEnabled(false);
    listen({{"btn_role_evTapped", [this] { dialogHide(); }}});

    setHeadIcon(Config_head::getHeadData(player["head"], player["headImgUrl"]));
    setInfo(player);
    desc_->initBaseInfo(statistics);
    desc_->initPlayerPower(statistics["attr"]);
    desc_->initVerticalBar(statistics["times"].whole());
    desc_->initTitleName(player["titleRole"]);
    // Stays empty when the record has no table of rings, and the panel is still set up.
    std::map<int, Value> rings;
    if (const Table* owned = player["masterRing"].table()) {
        // The keys are read as text and turned into numbers, so the map puts ring 9 before ring
        // 10, where text would sort them the other way round.
        for (const Value::Field& one : owned->fields()) rings[std::atoi(one.key.text().c_str())] = one.value;
    }
    desc_->initPlayerRing(rings, false);
}
