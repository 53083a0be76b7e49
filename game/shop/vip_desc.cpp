/*
 * Fills one dialog in three ways, chosen by its first argument: a plain list of levels, rows that
 * unfold, or a pack with its contents beside it. The dialog shares its layout with other content,
 * so the constructor first hides those parts and shows its own. The remaining time and the coin
 * are drawn at once and again whenever evVipDay comes. Both buttons for buying time close the
 * dialog and open the recharge dialog.
 */
#include "game/shop/vip_desc.h"

#include "game/frame/pictures.h"
#include "game/general/vip_btn.h"
#include "game/session/config_reward.h"
#include "game/session/net_payments.h"
#include "game/session/net_terms.h"
#include "game/session/net_vipsystem.h"
#include "game/session/user_info.h"
#include "game/shop/gift_rewards.h"

using gameui::Label;

namespace {
// The title and the text under it start from their places in the layout and are moved apart by 13
// each, 26 in all.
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

Dialog_vipDesc::Dialog_vipDesc(const Args& args)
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
    // Argument 2 fills the plain list as well; showPack then hides the area and puts the pack in
    // its place, so it has to come second.
    args[0] == 1 ? showRights() : showList();
    if (args[0] == 2) showPack();
    showTime();
    // Listening starts before the request below, so a change that it brings is not missed. The
    // request itself gets no callback.
    on(userInfo().evVipDay, [this](double) { showTime(); });
    net<Net_terms>().getVipExpirationDate(nullptr);
}

void Dialog_vipDesc::leaveForGems() {
    // The other dialog opens from the callback of the hiding, not beside it.
    dialogHide([] { openDialog("Dialog_recharge", {2, 1}); });
}

void Dialog_vipDesc::showList() {
    get<gameui::ListViewPanel2>("ver_vipDesc_content")
        .fill(Net_vipSystem::getNewVipDescs(), [this](gameui::UIBase& father, const Value& level) {
            return make<Widget_vipDesc>(father, level);
        });
}

void Dialog_vipDesc::showRights() {
    auto& list = get<gameui::ListViewPanel2>("ver_vipDesc_content");
    rights_.reserve(VipRecord::highest);
    // Levels count from 1 and serve as the rows' places too. The rows must be added in that order,
    // as each finds those below it by its index in rights_.
    list.fill(VipRecord::highest, [this, &list](gameui::UIBase& father, int number) {
        const VipLevel& level = *Net_vipSystem::levelOf(number);
        const Value& basic = level.data()["basicData"];
        // One text for the part that unfolds: the first description, and the level's cue on a new
        // line.
        const std::string words = basic["desc"][1][1].text() + "\n" + level.getCueDesc();
        const Value right =
            Value::of({{"basicData", Value::of({{"name", basic["name"]}, {"desc", words}})},
                       {"textureData", Value::of({{"icon", Net_vipSystem::getSmallVipIconByLv(number)}})}});
        // Each row gets a reference to the member vector, not a copy, and so sees the rows that
        // are added after it.
        rights_.push_back(make<Widget_rechargeVip>(father, number, right, rights_));
        // The row's size has changed by then, so the list lays itself out anew.
        on(rights_.back()->evGrown, [&list](double) { list.refresh(); });
        return rights_.back();
    });
}

// With what is in it.
void Dialog_vipDesc::showPack() {
    constexpr double cardWidth = 440, cell = 114, gap = 12;
    gameui::UIBase& place = get("cont_unit_vip");
    place.show();
    get("area_vipDesc").hide();
    const Value pack = GameConfig::readDataByID("16308002"), basic = pack["basicData"];
    const Value drops = Config_reward::getRewardTextureData(pack["goodsData"]["reward"]);
    // Card, gap and column are centred as one block of 440 + 12 + 114 = 566. In a place 1000 wide
    // the card stands at 500 - 220 - 63 = 217, which is half of the 434 left over.
    const double middle = place.getSize().width / 2, aside = (gap + cell) / 2;
    // The record's totalPrice becomes the card's price, and its price the card's discountPrice.
    const auto card = make<Widget_vipGift>(
        place, drops, Value::of({{"price", basic["totalPrice"]}, {"discountPrice", basic["price"]}}));
    card->setPosition(middle - cardWidth / 2 - aside, 0);
    on(card->evBuy, [] { net<Net_payments>().pay(); });
    // The column is spread evenly about the middle: three rewards stand at -114, 0 and 114, two at
    // -57 and 57.
    for (int i = 1; i <= drops.size(); ++i)
        make<Widget_yearGiftSingleReward>(place, drops[i]) // from the middle
            ->setPosition(cardWidth / 2 + gap / 2, cell * (i - (drops.size() + 1) / 2.0));
}

void Dialog_vipDesc::showTime() {
    const double hours = userInfo().getCurNumByType("vipDay");
    const bool lasts = hours > 0;
    get("area_pop_vipDesc_yes").setVisible(lasts);
    get("s9_pop_vipDesc_gold_bg").setVisible(lasts);
    get("area_pop_vipDesc_no").setVisible(!lasts);
    // Without time left the text is not filled, as its area is hidden.
    if (lasts) left_.fill({timeLeft(hours)});
    // The coin goes by the VIP state and not by the hours above.
    userInfo().getVipState() ? coin_->vipRoll() : coin_->vipStay();
}

Widget_vipGift::Widget_vipGift(gameui::UIBase& father, const Value& rewards, const Value& basic)
    : GameWidget("unit_vipGift", father) {
    // The prices are written once, so the pattern need not be kept as a member.
    Pattern(get<Label>("txt_vipGift_desc_1"))
        .fill({basic["price"][2].number(), basic["discountPrice"][2].number()});
    std::vector<GiftCell> cells;
    // Lists in a Value count from 1, so the last index is the size itself.
    for (int i = 1; i <= rewards.size(); ++i)
        cells.push_back({rewards[i]["textureData"], rewards[i]["basicData"]["desc"].text()});
    make<GiftRewards>(get("cont_vipGift_reward"), cells, 3, 30, 30);
    listen({{"btn_vipGift_buy_evTapped", [this] { evBuy(); }}});
}
