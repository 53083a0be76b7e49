/*
 * Fills one place of the matching panel with a player and a stake, and plays the stake's flight.
 * The stake is kept in stake_, apart from the number on the label, so a countdown changes only
 * what is seen. The flying chips and the countdown share one duration, taken from the chips'
 * cycle.
 */
#include "game/player/widget_clubhead.h"

#include "engine/view/textkeys.h"
#include "framework/gameui/plain_widgets.h"
#include "framework/motion/transition.h"
#include "game/frame/pictures.h"
#include "game/general/config_head.h"
#include "game/general/effects.h"
#include "game/session/net_vipsystem.h"

#include <cmath>

void Action_infoFx::setBaseInfo(const Value& player) {
    symbols().get<gameui::Label>("txt_matchingClubFX_role_name").setPlainText(player["nickname"].text());
    symbols()
        .get<gameui::Label>("fnt_matchingClubFX_role_lv")
        .setText("Lv." + std::to_string(player["lv"].whole(1)));
    gameui::UIBase& badge = symbols()["cont_matchingClubFX_icon_vip"];
    badge.setVisible(!player["vipLv"].isNothing());
    showPicture(badge, Net_vipSystem::getSmallVipIconByLv(player["vipLv"]));
}

Widget_clubHead::Widget_clubHead(gameui::UIBase& father)
    : GameWidget("unit_matchingClub", father),
      info_(make<Action_infoFx>(get("cont_matchingClub_act_matchingClubFX"))) {}

void Widget_clubHead::setInfo(const Value& player) {
    Config_head::getHeadData(player["head"], player["headImgUrl"]).createIcon(get("cont_matchingClub_head"));
    info_->setBaseInfo(player);
    info_->wait();
}

void Widget_clubHead::showStake(double stake) {
    get<gameui::Label>("fnt_matchingClub_chip_num").setText(format("%'d", {stake}));
}

void Widget_clubHead::setCost(double stake) {
    // A countdown still running would write over the new stake.
    countdown_.cancel();
    showStake(stake_ = stake);
}

void Widget_clubHead::hideChips() {
    get("spi_matchingClub_chip_icon").hide();
    get("fnt_matchingClub_chip_num").hide();
}

// May be called again while chips fly: the old flight is removed and both timers are cancelled
// first. As stake_ stays as it was, the new countdown begins from the whole stake.
void Widget_clubHead::showChips(std::function<void()> half, std::function<void()> over) {
    if (chips_) chips_->remove();
    chips_ = make<Logic_chipParticleFly>(get("cont_matchingClub_chip_ptc"));
    const double time = chips_->getCycle();
    half_.cancel(), countdown_.cancel();
    // With a cycle of 2 seconds `half` is called after 1.
    if (half) half_ = rtAgent->after(time / 2, std::move(half));
    countdown_ = transition::change(
        rtAgent, time, stake_, 0, [this](double left) { showStake(std::floor(left)); },
        [this, over = std::move(over)] {
            // The chips stop before `over` is told.
            chips_->stop();
            if (over) over();
        });
}
