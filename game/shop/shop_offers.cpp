/*
 * Runs two pages of offers, the hot sale and the player's own limited ones. `open` shows a page
 * and asks the server for its list, and the answer fills the page with cards. A tap on a card ends
 * in evBuy with the goods and a place, and `bought` later marks the card at that place as sold. A
 * refresh, free or paid, brings a new list that goes through showOwn just as the first one did.
 */
#include "game/shop/shop_offers.h"

#include "engine/view/textkeys.h"
#include "game/frame/action.h"
#include "game/frame/pictures.h"
#include "game/frame/server_time.h"
#include "game/general/message_dialogs.h"
#include "game/rules/prices.h"
#include "game/session/net_shop.h"
#include "game/session/user_info.h"

#include <algorithm>
#include <utility>

using gameui::Label;
using gameui::WaterflowLayoutPanel;

namespace {
constexpr const char* newOffers = "301012"; // a frame
constexpr const char *tooFewChips = "102009", *tooFewGems = "102002";
// The first three places of the player's offers get the larger kind of card, the rest the other.
constexpr int large = 3; // of the player's offers
constexpr double chipScale = 0.72;

// Twice as wide as other offers. Its price stands in the question that follows.
struct Widget_shopMonthCard : GameWidget {
    Widget_shopMonthCard(gameui::UIBase& father, const Value& goods)
        : GameWidget("slt_shopHotsaleCard", father) {
        showPicture(get("cont_shopHotsaleCard_icon"), goods["textureData"]["icon"]);
        listen({{"btn_slt_shopHotsaleCard_bg_os_evTapped", [this] { evBuy(); }}});
    }
    Event<> evBuy;
};
} // namespace

// The whole card is the button. Its widgets have names with `kind`: fnt_shopHotsaleCoin_price ...
class ShopOffer : public GameWidget {
  public:
    // The same class serves two layouts, which differ in `kind` alone, so both need the same set
    // of widget names.
    ShopOffer(const std::string& kind, gameui::UIBase& father, const Value& goods)
        : GameWidget("slt_" + kind, father), kind_(kind) {
        const Value &basic = goods["basicData"], &pictures = goods["textureData"], &price = basic["price"];
        get<Label>("txt_" + kind + "_name").setText(basic["name"].text());
        get<Label>("fnt_" + kind + "_num").setText(format("x%'d", {goods["goodsData"]["num"].number()}));
        get<Label>("fnt_" + kind + "_price").setText(format("%'d", {price[2].number()}));
        showPictures(get("cont_" + kind + "_icon"), {&pictures["iconBg"], &pictures["icon"]});
        gameui::UIBase& currency = get("cont_" + kind + "_currency");
        showFrame(currency, "res://ani/asset/general/spi/general_01.plist",
                  "icon_asset_" + price[1].text() + "_01.png");
        // The chip's picture alone is scaled down; other currencies keep the size of the layout.
        if (price[1].text() == "chip") currency.setScale(chipScale);
        listen({{"btn_slt_" + kind + "_bg_os_evTapped", [this] { evBuy(); }}});
    }

    bool isBought() const { return isBought_; }
    // There is no way back from sold: a new list makes new cards instead. The name is a txt_
    // widget and the other two are fnt_ ones, hence the choice of prefix.
    void setHavedBuy() {
        isBought_ = true;
        for (const char* part : {"_name", "_num", "_price"})
            get((part == std::string("_name") ? "txt_" : "fnt_") + kind_ + part).hide();
        get("spi_" + kind_ + "_geted").show();
    }

    Event<> evBuy;

  private:
    const std::string kind_;
    bool isBought_ = false;
};

ShopOffers::ShopOffers(const gameui::Symbols& symbols)
    : GameObject(symbols["scr_shop_tag_desc_patch"].getRtAgent()), symbols_(symbols) {
    on(symbols.get<gameui::Button>("btn_shop_tag_patch_refresh").evTapped,
       [this](const gameui::Press&) { askRefresh(); });
    // Asks again for whichever page was opened last, since `open` keeps it in `page_`.
    own(everyDay(rtAgent, [this] { open(page_); })); // it has other offers
}

void ShopOffers::open(Page page) {
    page_ = page;
    symbols_["area_shop_tag_hotsale"].setVisible(page == hotSale);
    symbols_["area_shop_tag_patch"].setVisible(page == timeLimit);
    if (page == hotSale)
        net<Net_shop>().getHotSaleIDList(bound([this](const Value& error, const Value& ids) {
            // After an error the page keeps what it showed before.
            if (!error.truth()) showHotSale(ids);
        }));
    if (page == timeLimit)
        net<Net_shop>().getTimeLimitIDList(bound([this](const Value& error, const Value& offers) {
            if (!error.truth()) showOwn(offers);
        }));
}

// The card, and one more.
void ShopOffers::showHotSale(const Value& ids) {
    const Value goods = Config_shop::getGoodsDataList(ids);
    symbols_.get<WaterflowLayoutPanel>("scr_shop_tag_desc_hotsale")
        .fill(std::min(goods.size(), 2),
              [this, &goods](gameui::UIBase& father, int place) -> std::shared_ptr<GameWidget> {
                  // Place 1 is the month card and place 2 an ordinary offer. Both pass 0 as their
                  // place, as the hot sale has no places from the server.
                  if (place > 1) return offer("shopHotsaleCoin", father, goods[place], 0);
                  const auto card = make<Widget_shopMonthCard>(father, goods[1]);
                  // The goods are captured by value because the list is a local that is gone by
                  // the time of the tap.
                  on(card->evBuy, [this, one = goods[1]] { evBuy(one, 0); });
                  return card;
              });
}

void ShopOffers::showOwn(const Value& offers) {
    refreshTimes_ = offers["refreshTimes"].whole();
    // This runs again after each refresh, so the old effect is removed before a new one may be
    // made. With no free refresh left, none is shown.
    if (free_) free_->remove();
    free_ = nullptr;
    if (refreshTimes_ > 0) {
        free_ = make<GameAction>("act_famousResetFX", symbols_["cont_shop_tag_refresh_act"]);
        free_->repeatAction("act_famousResetFX");
    }
    // Forgets the cards of the former list before the new ones are entered, or `bought` could mark
    // a card no longer on the page.
    own_.clear();
    const Value goods = Config_shop::getLimitGoodsData(offers["list"]);
    symbols_.get<WaterflowLayoutPanel>("scr_shop_tag_desc_patch")
        .fill(std::min(goods.size(), 2 * large), [this, &goods](gameui::UIBase& father, int place) {
            const Value& entry = goods[place]["serverData"];
            const char* kind = place <= large ? "shopHotsaleCoin" : "shopHotsaleSkill";
            // The place the server gave is the key for the purchase and for `own_`; it need not
            // equal the position in the list.
            const auto cell = offer(kind, father, goods[place], entry["place"].whole());
            own_[entry["place"].whole()] = cell;
            // No times left means that it was bought before the list came.
            if (entry["times"].whole() < 1) cell->setHavedBuy();
            return cell;
        });
}

std::shared_ptr<ShopOffer> ShopOffers::offer(const char* kind, gameui::UIBase& father, const Value& goods,
                                             int place) {
    const auto cell = make<ShopOffer>(kind, father, goods);
    on(cell->evBuy, [this, cell = cell.get(), goods, place] {
        // Whether it is sold is asked at the tap, so a card marked after it was made answers with
        // a tip and raises no purchase.
        if (cell->isBought())
            openDialog<Dialog_pushTips>(Tip{"${SOLD_OUT}", 400, 64});
        else
            evBuy(goods, place);
    });
    return cell;
}

void ShopOffers::bought(int place) {
    // A place without a card is passed over, so this may be called before any list has been shown.
    if (const auto cell = own_.find(place); cell != own_.end()) cell->second->setHavedBuy();
}

void ShopOffers::askRefresh() {
    const std::pair<std::string, int> price = Config_shop::getOtherData(services::shopOffers).at(1);
    const auto box = openDialog<Dialog_frameIcon>(Config_dialog::getFrameDialogData(newOffers));
    // The price is put into the question only when the refresh is not free.
    if (!box->isShopFreeTimes(refreshTimes_)) box->withPrice(price.first, price.second);
    on(box->evClose, [this, price](bool isSure) {
        // Checked when the box closes, so a second box confirmed during a request sends nothing.
        if (!isSure || isAsking_) return;
        // A free refresh skips the check of the balance. Otherwise, with a price of 20 gems and 15
        // in hand, the tip about gems opens and nothing is sent.
        if (refreshTimes_ <= 0 && userInfo().getCurNumByType(price.first) < price.second)
            return openDialog("Dialog_pushTips", {price.first == "chip" ? tooFewChips : tooFewGems});
        isAsking_ = true;
        net<Net_shop>().refreshTimes(bound([this](const Value& error, const Value& offers) {
            // Released before the error is looked at, so that a failed request can be tried again.
            isAsking_ = false;
            if (!error.truth()) showOwn(offers);
        }));
    });
}
