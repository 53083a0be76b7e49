/*
 * Fills the title bar from the user's data once, then listens to that data and redraws the part
 * that changed. All three amounts go through `showMoney`, which stands still while `HeldMoney`
 * holds them back. The scene's name decides about the extras: in the lobby the VIP buttons are set
 * from the start and a present is offered to whoever has too few chips, elsewhere the bar only
 * reacts when the VIP state falls to 0. The table `ways` ties buttons to dialogs, both for opening
 * them and for switching the buttons on and off.
 */
#include "game/player/logic_generaltitle.h"

#include "engine/view/textkeys.h"
#include "framework/gameui/widgets.h"
#include "game/frame/by_key.h"
#include "game/frame/pictures.h"
#include "game/frame/server_time.h"
#include "game/general/config_head.h"
#include "game/general/vip_btn.h"
#include "game/player/exp_bar.h"
#include "game/player/widget_benefitsgrand.h"
#include "game/rules/relief.h"
#include "game/session/held_money.h"
#include "game/session/net_benefits.h"
#include "game/session/net_vipsystem.h"
#include "game/session/user_info.h"

using gameui::Button;
using gameui::Label;

namespace {
constexpr double titleHeadScale = 0.5;
constexpr const char* lobby = "main";

// Where its buttons lead.
struct Way {
    const char *button, *dialog;
    Args args;
};
const Way ways[] = {{"btn_titleGeneral_player_info", "Dialog_playerInfo", {}},
                    {"btn_titleGeneral_option", "Dialog_option", {}},
                    {"btn_titleGeneral_chip", "Dialog_recharge", {1}},
                    {"btn_titleGeneral_gem", "Dialog_recharge", {2}},
                    {"btn_titleGeneral_ticket", "Dialog_recharge", {3}}};

// A glint that comes again and again.
struct IconGlow : GameAction {
    IconGlow(const char* clip, gameui::UIBase& father) : GameAction(clip, father) {
        repeatAction(clip);
        restBehindDialogs();
    }
};
} // namespace

Logic_generalTitle::Logic_generalTitle(const gameui::Symbols& symbols, std::string scene)
    : GameObject(symbols["cont_titleGeneral_player_head"].getRtAgent()), symbols_(symbols),
      scene_(std::move(scene)) {
    UserInfo& user = userInfo();
    showHead(user.getHeadID());
    setTitleInfo(user.getBaseInfo());
    on(user.evHead, [this](const std::string& id) { showHead(id); });
    on(user.evNickname, [this](const std::string& name) {
        symbols_.get<Label>("txt_titleGeneral_player_name").setPlainText(name);
    });
    // The amount that comes with the event is ignored: any change reads all three anew, so the
    // hold is respected in one place.
    for (Event<double>* money : {&user.evChip, &user.evGem, &user.evTicket})
        on(*money, [this](double) { showMoney(); });
    // Changes during the hold were not drawn, so the amounts have to be caught up with here.
    on(net<HeldMoney>().evReleased, [this] { showMoney(); });
    // The icon follows every change, the buttons not: outside the lobby a level of 3 redraws only
    // the icon, while 0 also brings out the button for who isn't VIP.
    on(user.evVipState, [this](double level) {
        showVip(level);
        if (level == 0 || scene_ == lobby) initVipBtn(level != 0);
    });

    // The handler keeps a reference to the table's entry, which outlives every title bar. With
    // entries copied into the loop it would point to nothing after the loop.
    for (const Way& way : ways)
        on(symbols_.get<Button>(way.button).evTapped,
           [&way](const gameui::Press&) { openDialog(way.dialog, way.args); });
    on(symbols_.get<Button>("btn_titleGeneral_back").evTapped, [this](const gameui::Press&) { evBack(); });
    // Elsewhere it is seen only when the VIP's time runs out. The lobby has a way of its own.
    if (scene_ != lobby)
        on(symbols_.get<Button>("btn_titleGeneral_unvip").evTapped,
           [](const gameui::Press&) { openDialog("Dialog_vipSystem"); });

    make<IconGlow>("act_chipiconFX", symbols_["cont_act_chipiconFX"]);
    make<IconGlow>("act_diamondiconFX", symbols_["cont_act_diamondiconFX"]);
    symbols_.get<Button>("btn_titleGeneral_ticket").setEnabled(false);
    if (scene_ == lobby) {
        initVipBtn(user.getCurNumByType("vipLv") != 0);
        // The chips can cross the smallest stake at any time and a new day can begin while the
        // lobby is open, so both look again, besides the look taken now.
        on(user.evChip, [this](double) { offerRelief(); });
        own(everyDay(rtAgent, [this] { offerRelief(); }));
        offerRelief();
    }
}

// Whoever can't pay any stake finds a present there.
void Logic_generalTitle::offerRelief() {
    // Asked twice, before the request and again in its answer, since the chips may have changed in
    // between.
    const auto isBroke = [] { return userInfo().getCurNumByType("chip") < relief::smallestStake(); };
    if (!isBroke()) {
        // Enough chips take the present away again; `relief_` is emptied first, so that a later
        // fall can bring a new one.
        if (const auto gone = std::exchange(relief_, nullptr)) gone->remove();
        return;
    }
    if (relief_) return;
    net<Net_benefits>().getBenefitsInfo(bound([this, isBroke](const Value& error, const Value& info) {
        // `relief_` stays null until an answer comes, so two requests may be under way; the second
        // answer finds the present in place and stops. No `times` left means no present.
        if (error.truth() || !info["times"].truth() || relief_ || !isBroke()) return;
        relief_ = make<Widget_benefitsGrand>(symbols_["cont_titleGeneral_act_brokeBox_btn"], info);
        // A reward may still leave the player below the smallest stake, so the search starts over
        // and may bring the next present.
        on(relief_->evGetRewardOK, [this] {
            relief_ = nullptr;
            offerRelief();
        });
    }));
}

void Logic_generalTitle::setTitleInfo(const Value& baseInfo) {
    symbols_.get<Label>("txt_titleGeneral_player_name").setPlainText(baseInfo["nickname"].text());
    symbols_.get<Label>("fnt_titleGeneral_player_lv")
        .setText("Lv." + std::to_string(baseInfo["lv"].whole(1)));
    showVip(baseInfo["vipLv"]);
    showMoney();
    showExpBar(symbols_["s9_titleGeneral_exp_bg"], symbols_["sbar_titleGeneral_exp_bar"],
               symbols_["spi_titleGeneral_exp_fx"],
               expPart(baseInfo["exp"].number(), baseInfo["upgradeExp"].number()));
}

void Logic_generalTitle::showMoney() {
    // The labels keep what they show, including an amount put there by `setChip`, until the hold
    // is released.
    if (net<HeldMoney>().isHeld()) return;
    setChip(userInfo().getCurNumByType("chip"));
    setAmount("fnt_titleGeneral_gem_num", userInfo().getCurNumByType("gem"));
    setAmount("fnt_titleGeneral_ticket_num", userInfo().getCurNumByType("ticket"));
}

void Logic_generalTitle::setChip(double chip) {
    // Writes the label alone, past the hold and without touching the user's data; the next
    // `showMoney` that isn't held back replaces it.
    setAmount("fnt_titleGeneral_chip_num", chip);
}

void Logic_generalTitle::setAmount(const char* text, double amount) {
    // The mark in the pattern groups the digits by thousands, for amounts such as 1234567.
    symbols_.get<Label>(text).setText(format("%'d", {amount}));
}

void Logic_generalTitle::showHead(const std::string& id) {
    Config_head::getHeadData(id, userInfo().get("headImgUrl"))
        .createIcon(symbols_["cont_titleGeneral_player_head"], titleHeadScale);
}

void Logic_generalTitle::showVip(const Value& level) {
    showPicture(symbols_["cont_titleGeneral_icon_vip"], Net_vipSystem::getSmallVipIconByLv(level));
}

void Logic_generalTitle::titleClick(bool enabled) {
    // The back button and the one for who isn't VIP open nothing from the table, so they are
    // switched by themselves below.
    for (const Way& way : ways) symbols_.get<Button>(way.button).setEnabled(enabled);
    symbols_.get<Button>("btn_titleGeneral_back").setEnabled(enabled);
    symbols_.get<Button>("btn_titleGeneral_unvip").setEnabled(enabled);
}

void Logic_generalTitle::initVipBtn(bool isVip) {
    symbols_["btn_titleGeneral_vip"].setVisible(isVip);
    symbols_["btn_titleGeneral_unvip"].setVisible(!isVip);
    symbols_["cont_titleGeneral_vipRoll"].setVisible(isVip);
    if (!isVip) return;
    // Made when first needed and kept from then on: losing the VIP state only hides its container,
    // and a later call starts the same coin again.
    if (!vip_) {
        vip_ = make<Action_vipBtn>(symbols_["cont_titleGeneral_vipRoll"]);
        vip_->restBehindDialogs();
    }
    vip_->vipRoll();
}

void Logic_generalTitle::setLeftBtnType(const std::string& type) {
    // Any type other than "back" hides the button.
    symbols_["btn_titleGeneral_back"].setVisible(type == "back");
    symbols_["btn_titleGeneral_teach"].hide();
}
