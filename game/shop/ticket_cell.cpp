/*
 * Lets the player choose how many tickets to buy, with a sliding row of numbers or with two
 * buttons that step through it. Both ways end in curIndex_, from which the labels, the summary and
 * the purchase event all take the choice. That index counts from 1, as the event does, while the
 * vectors of counts and prices and the start position of the row count from 0. Both vectors need
 * an entry for each choice, and there must be at least one.
 */
#include "game/shop/ticket_cell.h"

#include "game/frame/pictures.h"
#include "game/general/circle_list.h"
#include "game/shop/recharge_cells.h"

using gameui::Label;

namespace {
constexpr double numberPitch = 70;
constexpr const char* numberSheet = "res://ani/asset/general/spi/general_02.plist";

struct Widget_rechargeTicketNum : GameWidget {
    Widget_rechargeTicketNum(gameui::UIBase& father, int count) : GameWidget("slt_ticketNmb", father) {
        showFrame(get("cont_ticketNmb"), numberSheet, "nmb_" + std::to_string(count) + ".png");
    }
};
} // namespace

Widget_rechargeTicketNew::Widget_rechargeTicketNew(gameui::UIBase& father)
    : GameWidget("unit_rechargeTicket_new", father), goods_(record<RechargeRecord>(goods::tickets)),
      sum_(get<Label>("txt_rechargeTicket_new_desc")) {
    get("hor_rechargeTicket_new_slt_ticketNmb").hide();
    roll_ = make<Action_buyTicket>(get("cont_rechargeTicket_new_act"));
    listen({{"btn_rechargeTicket_new_delete_evTapped", [this] { step(-1); }},
            {"btn_rechargeTicket_new_add_evTapped", [this] { step(1); }},
            {"btn_rechargeTicket_new_confirm_evTapped", [this] { evBuyTicket(curIndex_); }}});
    build();
    showOption();
}

void Widget_rechargeTicketNew::build() {
    // An earlier row is taken away before a new one is made in the same place; the first time
    // there is none.
    if (numbers_) numbers_->remove();
    gameui::UIBase& place = get("nod_rechargeTicket_num");
    const auto create = [this, &place](int option) {
        return make<Widget_rechargeTicketNum>(place, goods_.counts[static_cast<size_t>(option) - 1])
            ->rootNode()
            .getNode();
    };
    numbers_ =
        make<TestCircleList>(place, get("slide_rechargeTicket_num"), static_cast<int>(goods_.counts.size()),
                             create, TestCircleList::Settings{numberPitch, TestCircleList::Axis::x, 0, 0.5});
    numbers_->setStartPosition(curIndex_ - 1);
    // A slide by hand has already moved the row, so only the index and the labels follow.
    on(numbers_->evMoveEnd, [this](int option) {
        curIndex_ = option;
        showOption();
    });
}

// Beyond the last one comes the first.
void Widget_rechargeTicketNew::step(int by) {
    const int count = static_cast<int>(goods_.counts.size());
    // Adding count keeps the remainder from going negative. With four choices, one step back from
    // 1 gives (0 - 1 + 4) % 4 + 1 = 4, and one step on from 4 gives 8 % 4 + 1 = 1.
    const int next = (curIndex_ - 1 + by + count) % count + 1;
    numbers_->setStartPosition(next - 1);
    curIndex_ = next;
    showOption();
}

void Widget_rechargeTicketNew::showOption() {
    const size_t at = static_cast<size_t>(curIndex_) - 1;
    get<Label>("fnt_rechargeTicket_new_ticket_nmb").setText(goods_.counts[at]);
    get<Label>("fnt_rechargeTicket_new_gem_nmb").setText(goods_.prices[at].second);
    // The summary names the price and the number too, so it is filled again with the count of
    // purchases last told.
    setRightInfo(times_);
}

void Widget_rechargeTicketNew::setRightInfo(int times) {
    times_ = times;
    const size_t at = static_cast<size_t>(curIndex_) - 1;
    sum_.fill({goods_.prices[at].second, goods_.counts[at], times});
}

void Widget_rechargeTicketNew::showTicket(std::function<void()> done) {
    roll_->showTicket(std::move(done));
}
