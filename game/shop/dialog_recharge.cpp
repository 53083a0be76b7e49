/*
 * Turns the recharge dialog between its three shelves and the spare pages beyond them. Tab changes
 * end in select(), which shows one shelf and builds or removes the spare page. Chips and gems are
 * lists asked of the server when the dialog is shown, and again for the matching shelf after a
 * delivery. Tickets go another way: the ticket cell reports an option, and GemPurchase buys it for
 * gems.
 */
#include "game/shop/dialog_recharge.h"

#include "game/rules/recharge.h"
#include "game/session/net_payments.h"
#include "game/session/net_recharge.h"
#include "game/session/user_info.h"
#include "game/shop/gem_purchase.h"
#include "game/shop/recharge_cells.h"
#include "game/shop/spare_page.h"
#include "game/shop/ticket_cell.h"
#include "game/shop/vip_bar.h"

namespace {
struct Shelf {
    const char *surface, *kind;
};
// Indexed by Tab, which starts at 1, hence the empty first entry. Tickets have no kind, because
// ask() is called for chips and gems only.
constexpr Shelf shelves[] = {
    {}, {"scr_recharge_chip_desc", "chip"}, {"scr_recharge_dimond_desc", "gem"}, {"scr_recharge_vip", ""}};

constexpr VipBar::Look vipBar = {"cont_recharge_title_vip",       "spi_recharge_title_vip",
                                 "txt_recharge_title_vip_desc_2", "sbar_recharge_title",
                                 52 /* under the badge */,        212};

// A missing tab and one out of range both open the chips: 0 gives 1, and so does anything above
// SparePage::chipGoods.
int tabOf(const Args& args) {
    const int tab = args[0].whole(1);
    return tab >= 1 && tab <= SparePage::chipGoods ? tab : 1;
}
} // namespace

Dialog_recharge::Dialog_recharge(const Args& args)
    : GameDialog("pop_recharge", {"ani_pop_recharge_appear", "ani_pop_recharge_disappear"}),
      purchase_(make<GemPurchase>(rtAgent)), lit_(args[1].whole()) {
    make<VipBar>(symbols(), vipBar);
    ticketCell_ = make<Widget_rechargeTicketNew>(get("cont_recharge_unit_ticket"));
    ticketCell_->setRightInfo(static_cast<int>(userInfo().getCurNumByType("todayBuyTicketTimes")));
    on(userInfo().changed("todayBuyTicketTimes"), // by another one, or since a new day has begun
       [this](const Value& times) { ticketCell_->setRightInfo(times.whole()); });
    on(ticketCell_->evBuyTicket, [this](int option) { buyTickets(option); });
    listen({{"btn_recharge_close_evTapped", [this] { dialogHide(); }},
            {"btn_recharge_vip_no_evTapped", [this] { tabs_->select(gems); }},
            {"btn_recharge_vip_yes_evTapped", [this] { tabs_->select(tickets); }},
            {"btn_recharge_title_vip_evTapped",
             [this] { dialogHide([] { openDialog("Dialog_vipSystem"); }); }}});
    // The order gives the numbers of Tab: chips 1, gems 2, tickets 3.
    tabs_.emplace(std::vector{&get<gameui::Switch>("ckb_recharge_tag_chip"),
                              &get<gameui::Switch>("ckb_recharge_tag_diamond"),
                              &get<gameui::Switch>("ckb_recharge_tag_vip")});
    on(tabs_->evSelected, [this](int tab) { select(tab); });
    // The switches and the shelves are set separately, so both must get the same tab.
    tabs_->setState(tabOf(args));
    select(tabOf(args));

    // What was bought no longer counts double.
    on(net<Net_recharge>().evDelivered, [this](const std::string& id) {
        // Cleared before the lists are asked for again, so the new gem cells are built without the
        // lamp.
        lit_ = 0;
        for (const Tab tab : {chips, gems})
            if (record<RechargeRecord>(id).kind == shelves[tab].kind) ask(tab);
    });
}

// Both lists are fetched whichever tab is open, so turning to the other needs no request.
void Dialog_recharge::onShown() {
    ask(chips);
    ask(gems);
}

// Only the tab is read here. {2, 1} turns an open dialog to the gems but leaves lit_ as it was.
bool Dialog_recharge::reopen(const Args& args) {
    tabs_->select(tabOf(args));
    return true;
}

void Dialog_recharge::select(int chosen) {
    // For a tab above 3 none matches, so all three shelves are hidden and the spare page takes
    // their place.
    for (const Tab tab : {chips, gems, tickets}) get(shelves[tab].surface).setVisible(tab == chosen);
    get("s9_recharge_vip_bg").setVisible(chosen == tickets && userInfo().getVipState());
    // The member is emptied first, and the local pointer keeps the old page alive until remove()
    // is done. That matters when the page itself asked for the change through evTab.
    if (const auto before = std::exchange(sparePage_, nullptr)) before->remove();
    if (chosen <= tickets) return;
    sparePage_ = make<SparePage>(symbols(), chosen);
    on(sparePage_->evTab, [this](int tab) { tabs_->select(tab); });
}

void Dialog_recharge::ask(Tab tab) {
    net<Net_recharge>().getRechargeList(shelves[tab].kind,
                                        bound([this, tab](const Value& error, const Value& goods) {
                                            // After an error the shelf keeps the goods it has.
                                            if (!error.truth()) showGoods(tab, goods);
                                        }));
}

void Dialog_recharge::showGoods(Tab tab, const Value& goods) {
    get<gameui::WaterflowLayoutPanel>(shelves[tab].surface)
        .fill(goods, [this, tab](gameui::UIBase& father, const Value& one, int place) {
            const auto cell = make<Widget_rechargeDiamond>(father, one, place);
            on(cell->evRechargeGem, [](const Value&) { net<Net_payments>().pay(); });
            // lit_ is read as the cell is built; changing it later shows only after the next fill.
            if (tab == gems) cell->playFX(lit_);
            return cell;
        });
}

void Dialog_recharge::buyTickets(int option) {
    // The cell counts its options from 1, the purchase from 0: option 1 is passed as 0.
    purchase_->buy(goods::tickets, option - 1,
                   [this](const Value&, auto shown) { ticketCell_->showTicket(std::move(shown)); });
}
