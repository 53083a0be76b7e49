/*
 * Shows one of three extra pages in the spare area of the recharge dialog, chosen by the number
 * given to the constructor. Two of them hold a single card, whose purchase goes through one shared
 * GemPurchase; its answer starts the card's animation, and the end of that reports back. The third
 * asks the server for a list of goods and fills a scrolling panel. The dialog's symbols are kept
 * by reference, so the dialog must outlive the page.
 */
#include "game/shop/spare_page.h"

#include "game/rules/recharge.h"
#include "game/session/net_payments.h"
#include "game/session/net_recharge.h"
#include "game/session/user_info.h"
#include "game/shop/gem_purchase.h"
#include "game/shop/spare_cells.h"

SparePage::SparePage(const gameui::Symbols& dialog, int page)
    : GameObject(dialog["area_recharge_spare"].getRtAgent()), dialog_(dialog),
      purchase_(make<GemPurchase>(rtAgent)) {
    dialog_["area_recharge_spare"].show();
    // Any other number leaves the area shown but empty.
    if (page == luckyChips) showLuckyChips();
    if (page == oneTicket) showOneTicket();
    if (page == chipGoods) showChipGoods();
}

void SparePage::release() {
    // The panel belongs to the dialog and not to this page, so its cards are taken out here;
    // otherwise they would stay in it after the page is gone.
    dialog_.get<gameui::WaterflowLayoutPanel>("scr_recharge_spare").clear();
    dialog_["area_recharge_spare"].hide();
}

void SparePage::showLuckyChips() {
    chipCell_ = make<Widget_rechargeChip>(dialog_["cont_recharge_unit_spare"],
                                          Config_recharge::getRechargeByID(goods::luckyChips));
    // Set once from the stored count, then again with each change, so the card is right before the
    // first purchase too.
    chipCell_->setCostAndGetInfo(userInfo().get("todayBuyChipTimes").whole());
    on(userInfo().changed("todayBuyChipTimes"),
       [this](const Value& times) { chipCell_->setCostAndGetInfo(times.whole()); });
    on(chipCell_->evBuyChip, [this](const Value&) { buyChips(); });
}

void SparePage::buyChips() {
    purchase_->buy(goods::luckyChips, 0, [this](const Value& data, const std::function<void()>& shown) {
        const int times = data["criMultiRateValue"].whole(1);
        // The purchase is told that its result was shown only after the badges and the falling
        // chips. The history changes last, so it does not give the multiplier away during the
        // roll.
        chipCell_->buyChipsAction(times, [this, times, shown] {
            shown();
            chipCell_->setHistoryBuyInfo(times);
        });
    });
}

void SparePage::showOneTicket() {
    // The record offers several amounts, while the card knows one. The first price and the first
    // number are put into a record of the simpler shape that the card reads.
    const Value all = GameConfig::readDataByID(goods::tickets);
    const Value first = Value::of({{"basicData", Value::of({{"price", all["basicData"]["price"][1]}})},
                                   {"goodsData", Value::of({{"num", all["goodsData"]["num"][1]}})}});
    const auto cell = make<Widget_rechargeTicket>(dialog_["cont_recharge_unit_spare"], first);
    const auto count = [cell = cell.get()](const Value& times) { cell->setBuyAndGetInfo(times.whole()); };
    count(userInfo().get("todayBuyTicketTimes"));
    on(userInfo().changed("todayBuyTicketTimes"), count);
    // The handlers hold a plain pointer, so that the card's own event does not keep the card
    // alive.
    on(cell->evBuyTicket, [this, cell = cell.get()](const Value&) {
        purchase_->buy(goods::tickets, 0,
                       [cell](const Value&, auto shown) { cell->showTicket(std::move(shown)); });
    });
}

// What paying brings stands beside it.
void SparePage::showChipGoods() {
    const auto privilege = make<Widget_rechargePrivilege>(dialog_["cont_recharge_unit_privilege"]);
    on(privilege->evRecharge, [this](int tab) { evTab(tab); });
    const auto told = [this](const Value& error, const Value& goods) {
        // After an error the panel stays as it was, and the privilege card beside it can still be
        // used.
        if (error.truth()) return;
        dialog_.get<gameui::WaterflowLayoutPanel>("scr_recharge_spare")
            .fill(goods, [this](gameui::UIBase& father, const Value& one) {
                const auto cell = make<Widget_rechargeChipNew>(father, one);
                on(cell->evRechargeChip, [](const Value&) { net<Net_payments>().pay(); });
                return cell;
            });
    };
    net<Net_recharge>().getRechargeList("chip", bound(told));
}
