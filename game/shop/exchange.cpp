/*
 * Drives the exchange on the symbols of the dialog that builds it, with a page each for goods,
 * history and rules. The dialog calls load() to fetch goods and history; the rules are set on
 * construction. A tapped cell leads through exchange() and its box to confirmed(), which sends the
 * request. Depending on what was won, the reply ends in the usual display of rewards or in
 * askPhone(). isAsking_ is set only while that request is running.
 */
#include "game/shop/exchange.h"

#include "engine/view/textkeys.h"
#include "framework/gameui/widgets.h"
#include "game/frame/pictures.h"
#include "game/general/message_dialogs.h"
#include "game/general/phone_number.h"
#include "game/session/config_reward.h"
#include "game/session/net_props.h"
#include "game/session/net_shop.h"
#include "game/session/reward_queue.h"
#include "game/session/user_info.h"

using gameui::Label;
using gameui::WaterflowLayoutPanel;

namespace {
// Indexed by page from 1, so the first entry is a filler.
constexpr const char* parts[] = {"", "scr_grandShop_shop", "scr_grandShop_history", "area_grandShop_rule"};
constexpr const char *wanted = "301029", *tellPhone = "401005"; // frames
} // namespace

// A cell of the goods list. It only raises evExchange; the exchange decides whether a box may
// open.
class Widget_grandShopExchangeList : public GameWidget {
  public:
    Widget_grandShopExchangeList(gameui::UIBase& father, const Value& goods)
        : GameWidget("slt_grandShop", father) {
        const Value& pictures = goods["textureData"];
        get<Label>("txt_grandShop_name").setText(goods["basicData"]["name"].text());
        // The quote mark groups the thousands, so 12500 reads 12,500.
        get<Label>("fnt_grandShop_price").setText(format("%'d", {goods["basicData"]["price"][2].number()}));
        showPictures(get("cont_grandShop_img"), {&pictures["iconBg"], &pictures["icon"]});
        listen({{"btn_grandShop_evTapped", [this] { evExchange(); }}});
    }

    Event<> evExchange;
};

struct Widget_grandShopHistory : GameWidget {
    Widget_grandShopHistory(gameui::UIBase& father, const Value& goods)
        : GameWidget("slt_grandShop_history", father) {
        get<Label>("txt_grandShop_date").setPlainText(goods["time"].text());
        get<Label>("txt_grandShop_item_name").setText(goods["basicData"]["name"].text());
        // Taken from userInfo and not from the entry, so old exchanges too carry the present
        // nickname.
        get<Label>("txt_grandShop_name").setPlainText(userInfo().getNickname());
    }
};

GrandExchange::GrandExchange(const gameui::Symbols& symbols, std::string inputFrame)
    : GameObject(symbols["scr_grandShop_shop"].getRtAgent()), symbols_(symbols),
      inputFrame_(std::move(inputFrame)) {
    const auto showTickets = [this](double count) {
        symbols_.get<Label>("fnt_grandShop_num").setText(format("%'d", {count}));
    };
    // The event tells only of later changes, so the first count is set by hand.
    showTickets(userInfo().getCurNumByType("masterTicket"));
    on(userInfo().evGrandTicket, showTickets);
    pages_.emplace(std::vector{&symbols.get<gameui::Switch>("ckb_grandShop_shop"),
                               &symbols.get<gameui::Switch>("ckb_grandShop_history"),
                               &symbols.get<gameui::Switch>("ckb_grandShop_rule")});
    on(pages_->evSelected, [this](int page) { select(page); });
    pages_->setState(1);
    select(1);
    symbols.get<Label>("txt_grandShop_rule").setText(Config_shop::getExchangeDesc());
    // Comes after setText(), because the layout has to fit the new text.
    gameui::fitText(symbols, "lpl_grandShop_rule", "area_grandShop_rule_1", "txt_grandShop_rule");
}

// The two requests do not depend on each other: if one fails, the other still fills its page.
void GrandExchange::load() {
    net<Net_shop>().getGrandExchangeList(bound([this](const Value& error, const Value& goods) {
        if (!error.truth()) showGoods(goods);
    }));
    askHistory();
}

void GrandExchange::select(int chosen) {
    for (int page = 1; page <= 3; ++page) symbols_[parts[page]].setVisible(page == chosen);
}

void GrandExchange::showGoods(const Value& goods) {
    symbols_.get<WaterflowLayoutPanel>(parts[1]).fill(
        goods, [this](gameui::UIBase& father, const Value& one) {
            const auto cell = make<Widget_grandShopExchangeList>(father, one);
            // The goods are captured by value, since a tap comes long after the list was filled.
            on(cell->evExchange, [this, one] { exchange(one); });
            return cell;
        });
}

// The newest first.
void GrandExchange::askHistory() {
    net<Net_shop>().getExchangeHistory(bound([this](const Value& error, const Value& all) {
        if (error.truth()) return;
        // The lambda reaches the reply by reference, so it is good only while this callback runs.
        symbols_.get<WaterflowLayoutPanel>(parts[2]).fill(all.size(), [&](gameui::UIBase& father, int place) {
            // Places count from 1 and the reply has the oldest first. With three entries, place 1
            // takes all[3] and place 3 takes all[1].
            return make<Widget_grandShopHistory>(father, all[all.size() + 1 - place]);
        });
        symbols_["txt_grandShop_history_none"].setVisible(all.size() == 0);
    }));
}

void GrandExchange::exchange(const Value& goods) {
    // No new box opens while a request is running. The flag is not yet set while a box is open, so
    // confirmed() checks again.
    if (isAsking_) return;
    const auto box = openDialog<Dialog_frameIcon>(Config_dialog::getFrameDialogData(wanted));
    const Value& price = goods["basicData"]["price"];
    const std::string& currency = price[1].text();
    box->withPrice(currency, price[2].number(), userInfo().getCurNumByType(currency))
        .forGoods(goods["basicData"]["name"].text());
    on(box->evClose, [this, goods](bool isSure) {
        if (isSure) confirmed(goods);
    });
}

// What it brings is shown also when the page has gone meanwhile. A phone card comes with a question: which
// phone is it for?
void GrandExchange::confirmed(const Value& goods) {
    if (std::exchange(isAsking_, true)) return;
    // Bound to the page, unlike the handler below: the flag and the history matter only while the
    // page is there.
    const std::function<void(bool)> answered = bound([this](bool isDone) {
        isAsking_ = false;
        if (isDone) askHistory();
    });
    // Not bound, so it holds a weak pointer next to the plain one. The page may be used only after
    // the check further down.
    const auto done = [this, answered, page = weak_from_this()](const Value& error, const Value& reply) {
        answered(!error.truth());
        if (error.truth()) return;
        // Only the first reward decides whether a phone is asked for. If it has no object, prop
        // stays null and the rewards are shown as usual.
        const Value& won = reply["reward"][1]["obj"];
        const PropPtr prop = won.isTable() ? Net_props::getPropByObj(won) : nullptr;
        // A prop with a frameId needs a phone number.
        const bool isForPhone = prop && !prop->basicData()["frameId"].text().empty();
        // The lock keeps the page alive during askPhone(). If the page has gone or was removed, a
        // phone card is shown like any other reward.
        const auto there = page.lock();
        if (isForPhone && there && !there->isRemoved())
            askPhone(prop);
        else
            showRewards(Config_reward::getRewardList(reply["reward"]));
    };
    net<Net_shop>().grandExchange(goods["id"].text(), done);
}

void GrandExchange::askPhone(const PropPtr& prop) {
    const auto notice = openDialog<Dialog_singleFrame>(Config_dialog::getSingleDialogData(tellPhone));
    // The answer is ignored: however the notice is closed, the number is asked for next.
    on(notice->evClose, [this, prop](bool) {
        // A frame given to the constructor wins over the prop's own, as with the exchange in its
        // own dialog.
        const std::string& frame = inputFrame_.empty() ? prop->basicData()["frameId"].text() : inputFrame_;
        // This handler holds the prop alone, so it does not need the page.
        askPhoneNumber(frame,
                       [prop](const std::string& number) { net<Net_props>().sendToPhone(prop, number); });
    });
}
