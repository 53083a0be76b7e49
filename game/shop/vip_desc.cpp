#include "game/shop/vip_desc.h"

#include "game/frame/pictures.h"
#include "game/general/vip_btn.h"
#include "game/session/net_terms.h"
#include "game/session/net_vipsystem.h"
#include "game/session/user_info.h"
#include "game/shop/gift_rewards.h"

using gameui::Label;

namespace {
constexpr double halfLine = 13, badgeScale = 0.36;

// A level, and what is best about it.
struct Widget_vipDesc : GameWidget {
    Widget_vipDesc(gameui::UIBase& father, const Value& level) : GameWidget("slt_vipDesc", father) {
        get<Label>("txt_vipDesc_title").setText(level["basicData"]["name"].text());
        get<Label>("txt_vipDesc_title_desc").setText(level["basicData"]["desc"].text());
        get("txt_vipDesc_title").move(0, -halfLine);
        get("txt_vipDesc_title_desc").move(0, halfLine);
        get("txt_vipDesc_title_desc").show();
        showPicture(get("cont_vipDesc_icon"), level["textureData"]["icon"]);
        get("cont_vipDesc_icon").setScale(badgeScale);
    }
};
} // namespace

Dialog_vipDesc::Dialog_vipDesc()
    : GameDialog("pop_vipDesc", {"act_vipDesc_in", "act_vipDesc_out", "act_vipDesc_stay"}),
      left_(get<Label>("txt_vipDesc_lastDays_num")) {
    for (const char* part : {"area_vip_title", "btn_vip", "btn_vip_recharge", "cont_unit_vip",
                             "btn_vip_select_l", "btn_vip_select_r", "spi_vip_title_icon"})
        get(part).hide();
    for (const char* part : {"area_vipDesc", "area_vipDesc_back"}) get(part).show();
    coin_ = make<Action_vipBtn>(get("cont_vipDesc_act_vipLogoFX"));
    listen({{"btn_vipDesc_evTapped", [this] { dialogHide(); }},
            {"btn_vipDesc_buy_evTapped", [this] { leaveForGems(); }},
            {"btn_pop_vipDesc_no_evTapped", [this] { leaveForGems(); }}});
    showList();
    showTime();
    on(userInfo().evVipDay, [this](double) { showTime(); });
    net<Net_terms>().getVipExpirationDate(nullptr);
}

void Dialog_vipDesc::leaveForGems() {
    dialogHide([] { openDialog("Dialog_recharge", {2, 1}); });
}

void Dialog_vipDesc::showList() {
    get<gameui::ListViewPanel2>("ver_vipDesc_content")
        .fill(Net_vipSystem::getNewVipDescs(), [this](gameui::UIBase& father, const Value& level) {
            return make<Widget_vipDesc>(father, level);
        });
}

void Dialog_vipDesc::showTime() {
    const double hours = userInfo().getCurNumByType("vipDay");
    const bool lasts = hours > 0;
    get("area_pop_vipDesc_yes").setVisible(lasts);
    get("s9_pop_vipDesc_gold_bg").setVisible(lasts);
    get("area_pop_vipDesc_no").setVisible(!lasts);
    if (lasts) left_.fill({timeLeft(hours)});
    userInfo().getVipState() ? coin_->vipRoll() : coin_->vipStay();
}

Widget_vipGift::Widget_vipGift(gameui::UIBase& father, const Value& rewards, const Value& basic)
    : GameWidget("unit_vipGift", father) {
    Pattern(get<Label>("txt_vipGift_desc_1"))
        .fill({basic["price"][2].number(), basic["discountPrice"][2].number()});
    std::vector<GiftCell> cells;
    for (int i = 1; i <= rewards.size(); ++i)
        cells.push_back({rewards[i]["textureData"], rewards[i]["basicData"]["desc"].text()});
    make<GiftRewards>(get("cont_vipGift_reward"), cells, 3, 30, 30);
    listen({{"btn_vipGift_buy_evTapped", [this] { evBuy(); }}});
}
