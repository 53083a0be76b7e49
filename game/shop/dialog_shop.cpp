/*
 * Runs the market dialog, and the exchange as a dialog of its own. Voices and offers share one way
 * of buying: buy() opens a box with the price or the ticket count, and after a yes confirmed()
 * sends a single request and reports its success. The exchange does its own work in GrandExchange;
 * both dialogs only build it on their symbols and load it once they are shown. Tabs end in
 * select(), which shows one area or one kind of offer and hides the rest.
 */
#include "game/shop/dialog_shop.h"

#include "framework/gameui/widgets.h"
#include "game/frame/audio.h"
#include "game/frame/pictures.h"
#include "game/general/config_talk.h"
#include "game/general/message_dialogs.h"
#include "game/session/net_props.h"
#include "game/session/net_shop.h"
#include "game/session/user_info.h"
#include "game/shop/exchange.h"
#include "game/shop/shop_offers.h"

#include <algorithm>

using gameui::Label;

namespace {
constexpr const char *forGems = "301013", *forTicket = "301027"; // frames
constexpr const char *voice = "talkPack", *voiceTicket = "voiceTicket";
constexpr const char* phoneFrame = "302005";
} // namespace

// A voice pack on the shelf. It plays its phrases itself but only raises evBuy, leaving the
// purchase to the dialog.
class Widget_shopTalkPack : public GameWidget {
  public:
    Widget_shopTalkPack(gameui::UIBase& father, const Value& pack)
        : GameWidget("slt_shopTalk", father), phrases_(pack["talkData"]) {
        const Value& basic = pack["basicData"];
        get<Label>("txt_shopTalk_desc").setText(basic["desc"].text());
        get<Label>("fnt_shopTalk_price").setText(basic["price"][2].whole());
        showPicture(get("nod_shopTalk_city"), pack["textureData"]["text"]);
        listen({{"btn_shopTalk_evTapped", [this] { speak(); }},
                {"btn_shopTalk_get_evTapped", [this] { evBuy(); }}});
        // What costs nothing comes with the table.
        const auto show = [this, id = basic["id"].text(), isFree = basic["price"][2].whole() <= 0] {
            setHavedBuy(isFree || userInfo().checkHavedTalkPack(id));
        };
        // The event tells only of later changes, so the first state is set by the call below. A
        // pack just bought turns to owned without filling the list again.
        on(userInfo().changed("talkPacks"), [show](const Value&) { show(); });
        show();
    }

    Event<> evBuy;

  private:
    void setHavedBuy(bool isOwned) {
        get("btn_shopTalk_get").setVisible(!isOwned);
        get("spi_shopTalk_geted").setVisible(isOwned);
    }

    // The next phrase of the pack, from the second one on.
    void speak() {
        // Without this an empty pack would divide by zero in the next line.
        if (phrases_.size() == 0) return;
        // Phrases count from 1. With three of them phrase_ goes 1, 2, 3 and back to 1; a single
        // phrase repeats, as 1 % 1 + 1 is 1.
        phrase_ = phrase_ % phrases_.size() + 1;
        voice_.playMusicOnce(
            Config_talk::getSoundData(phrases_[phrase_].text())["basicData"]["sound"].text());
    }

    const Value phrases_;
    int phrase_ = 1;
    OnceSound voice_;
};

Dialog_shop::Dialog_shop(const Args& args)
    : GameDialog("pop_shop", {"ani_pop_recharge_appear", "ani_pop_recharge_disappear"}) {
    exchange_ = make<GrandExchange>(symbols());
    // The info button selects 0, which is no tab: both areas and the offers are hidden until the
    // back button selects 1.
    listen({{"btn_shop_close_evTapped", [this] { dialogHide(); }},
            {"btn_shop_tag_patch_info_evTapped", [this] { select(0); }},
            {"btn_shop_info_patch_back_evTapped", [this] { select(1); }}});
    tabs_.emplace(std::vector{&get<gameui::Switch>("ckb_shop_tag_grandShop"),
                              &get<gameui::Switch>("ckb_shop_tag_sound")});
    on(tabs_->evSelected, [this](int tab) { select(tab); });
    // Has to exist before the select() below, which uses offers_ without a check.
    offers_ = make<ShopOffers>(symbols());
    on(offers_->evBuy, [this](const Value& goods, int place) { buy(goods, place); });
    // Out of range numbers go to the nearest tab: 0 gives 1, and 9 gives 4.
    const int tab = std::clamp(args[0].whole(1), 1, 4);
    // There are switches for 1 and 2 only, so tabs 3 and 4 leave them at 0, while select() gets
    // the real number.
    tabs_->setState(tab <= 2 ? tab : 0);
    select(tab);
}

void Dialog_shop::onShown() {
    showTalkPacks();
    exchange_->load();
}

void Dialog_shop::select(int tab) {
    get("area_shop_grandShop").setVisible(tab == 1);
    get("area_shop_tag_sound").setVisible(tab == 2);
    // Called for every tab, because leaving 3 or 4 has to close the offers again.
    offers_->open(tab == 3 ? ShopOffers::hotSale : tab == 4 ? ShopOffers::timeLimit : ShopOffers::none);
}

void Dialog_shop::showTalkPacks() {
    get<gameui::WaterflowLayoutPanel>("scr_shop_tag_desc_sound")
        .fill(Config_shop::getTalkPackList(), [this](gameui::UIBase& father, const Value& pack) {
            const auto cell = make<Widget_shopTalkPack>(father, pack);
            on(cell->evBuy, [this, pack] { buy(pack); });
            return cell;
        });
}

// Who holds a voice ticket pays with it.
void Dialog_shop::buy(const Value& goods, int place) {
    const bool isVoice = goods["basicData"]["indexType"].text() == voice;
    // Other goods count as 0 tickets, so they take the price branch below.
    const int count = isVoice ? net<Net_props>().getPropsCount(voiceTicket) : 0;
    const auto box =
        openDialog<Dialog_frameIcon>(Config_dialog::getFrameDialogData(count > 0 ? forTicket : forGems));
    const Value& price = goods["basicData"]["price"];
    if (count > 0)
        box->withRefreshCardCount(count);
    else
        box->withPrice(price[1].text(), price[2].number());
    box->forGoods(goods["basicData"]["name"].text());
    // The count is kept from when the box opened, so the way of paying is the one the player saw.
    on(box->evClose, [this, goods, place, count](bool isSure) {
        if (isSure) confirmed(goods, place, count > 0);
    });
}

void Dialog_shop::confirmed(const Value& goods, int place, bool withTicket) {
    // Set only after a yes. Another confirmed box is ignored until the request is answered.
    if (std::exchange(isBuying_, true)) return;
    const std::string& shopId = goods["modeData"]["shopID"].text();
    const auto done = bound([this, goods, place](const Value& error, const Value&) {
        // Cleared before the error is looked at, so a failed purchase can be tried again.
        isBuying_ = false;
        if (error.truth()) return;
        openDialog<Dialog_pushTips>(Tip::of(goods["basicData"]["tips"]));
        offers_->bought(place);
    });
    if (withTicket)
        net<Net_props>().useProps(Value::of({{"indexType", voiceTicket}, {"shopId", shopId}}), done);
    else
        net<Net_shop>().buyGoods(shopId, done, place);
}

Dialog_grandShop::Dialog_grandShop()
    : GameDialog("pop_grandShop", {"act_grandShop_in", "act_grandShop_out"}) {
    // With a frame given, the question for a phone number uses it instead of the prop's own.
    exchange_ = make<GrandExchange>(symbols(), phoneFrame);
    listen({{"btn_grandShop_close_evTapped", [this] { dialogHide(); }}});
}

void Dialog_grandShop::onShown() {
    exchange_->load();
}
