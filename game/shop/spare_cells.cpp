/*
 * Draws cards and rows for buying tickets, chips and VIP rights. Each card fills its labels from a
 * goods record and turns a touch into an event, so the purchase itself is left to whoever listens.
 * Effects such as the chip roll take a callback and call it when the last animation ends, which
 * lets the owner carry on in order. The VIP rows also work on each other: a row looks through the
 * shared list to close the open one and to shift those below it.
 */
#include "game/shop/spare_cells.h"

#include "framework/gameui/trailer.h"
#include "game/frame/pictures.h"
#include "game/general/effects.h"

#include <iterator>

using gameui::Label;
using gameui::Switch;

namespace {
constexpr std::pair<int, const char*> badges[] = {
    {1, "05"}, {2, "01"}, {4, "02"}, {8, "03"}, {16, "04"}}; // and pictures
constexpr double rainTime = 2;                               // of chips, in seconds
// A slide is made of two moves of this length, so it takes 0.2 seconds in all.
constexpr double slideTime = 0.1, overshoot = 5;             // and the same time back
} // namespace

Widget_rechargeChipNew::Widget_rechargeChipNew(gameui::UIBase& father, const Value& goods)
    : Widget_rechargeDiamond(father, goods) {
    get("txt_rechargeDiamond_name").hide();
    get("txt_rechargeChip_name").show();
    get<Label>("txt_rechargeChip_name").setText(goods["basicData"]["name"].text());
    get("spi_rechargeDiamond_recommend").setVisible(goods["isRecommend"].truth());
    // The base card reports its touch through evRechargeGem; it is passed on under this card's own
    // event, so listeners need not know the base.
    on(evRechargeGem, [this](const Value& wanted) { evRechargeChip(wanted); });
}

Widget_rechargeTicket::Widget_rechargeTicket(gameui::UIBase& father, const Value& goods)
    : GameWidget("unit_rechargeTicket", father), goods_(goods), sum_(get<Label>("txt_rechargeTicket_desc")),
      roll_(make<Action_buyTicket>(get("cont_rechargeTicket_act"))) {
    get<Label>("fnt_rechargeTicket_cost_gem_num").setText(goods["basicData"]["price"][2].whole());
    get<Label>("fnt_rechargeTicket_get_num").setText(goods["goodsData"]["num"].whole());
    // The handler reads the member goods_, as the reference given to the constructor may be gone
    // by the time of a touch.
    listen({{"btn_rechargeTicket_confirm_evTapped", [this] { evBuyTicket(goods_["basicData"]); }}});
    setBuyAndGetInfo(0);
}

void Widget_rechargeTicket::setBuyAndGetInfo(int times) {
    sum_.fill({goods_["basicData"]["price"][2].number(), goods_["goodsData"]["num"].number(), times});
}

Widget_rechargePrivilege::Widget_rechargePrivilege(gameui::UIBase& father)
    : GameWidget("unit_rechargePrivilege", father) {
    listen({{"btn_rechargePrivilege_evTapped", [this] { evRecharge(1); }}});
}

Action_chipCri::Action_chipCri(gameui::UIBase& father) : GameAction("act_rechargeChipscrit", father) {
    showBadge(1);
    symbols()["spi_glowFX"].hide();
}

void Action_chipCri::showBadge(int times) {
    // The same picture goes to the badge and to its glowing copy. A number that is not in the
    // table matches nothing and leaves the last picture standing, so new multipliers need an entry
    // there.
    for (const auto& [number, picture] : badges)
        for (const char* place : {"cont_rechargeChipscrit", "cont_rechargeChipscritFX"})
            if (number == times)
                showFrame(symbols()[place], "res://ani/asset/general/spi/general_01.plist",
                          std::string("img_recharge_chipscrit_") + picture + ".png");
}

void Action_chipCri::randomCri(int times, std::function<void()> done) {
    symbols()["spi_glowFX"].hide();
    roll(0, times, done);
}

// Each step shows one badge and lets the end of its animation start the next. With times = 4 the
// badges go 1, 2, 4, 8, 16, and then 4 stays with the glow. Only the closing animation gets the
// caller's callback.
void Action_chipCri::roll(size_t badge, int times, const std::function<void()>& done) {
    if (badge < std::size(badges)) {
        showBadge(badges[badge].first);
        return playAction("act_chipscrit_2x_move", [=, this] { roll(badge + 1, times, done); });
    }
    showBadge(times);
    symbols()["spi_glowFX"].show();
    playAction("act_chipscrit_2x_stop", done);
}

Widget_rechargeChip::Widget_rechargeChip(gameui::UIBase& father, const Value& goods)
    : GameWidget("unit_rechargeChip", father), gems_(goods["basicData"]["price"][1][2].whole()),
      chips_(goods["goodsData"]["num"][1].whole()), sum_(get<Label>("txt_rechargeChip_desc")),
      badges_(make<Action_chipCri>(get("cont_rechargeChip_crit"))) {
    // The record is copied into the handler, because the card itself keeps just the two numbers
    // from it.
    listen({{"btn_rechargeChip_desc_confirm_evTapped", [this, goods] { evBuyChip(goods["basicData"]); }}});
    setCostAndGetInfo(0);
    setHistoryBuyInfo(0);
}

void Widget_rechargeChip::setCostAndGetInfo(int count) {
    get<Label>("fnt_rechargeChip_gem_num").setText(gems_);
    get<Label>("fnt_rechargeChip_chip_num").setText(format("%'d", {chips_}));
    sum_.fill({gems_, chips_, count});
}

// The cost does not grow with the multiplier, only the chips do: with 20 gems, 1000 chips and
// times = 4 it shows 20, 4,000 and 4. Zero times shows zeros in all three.
void Widget_rechargeChip::setHistoryBuyInfo(int times) {
    get<Label>("fnt_rechargeChip_history_cost_num").setText(times ? gems_ : 0);
    get<Label>("fnt_rechargeChip_history_get_num").setText(format("%'d", {chips_ * times}));
    get<Label>("fnt_rechargeChip_history_times").setText(times);
}

void Widget_rechargeChip::buyChipsAction(int times, std::function<void()> done) {
    badges_->randomCri(times, [this, times, done = std::move(done)] {
        const auto rain = make<Particle>(get("cont_rechargeChip_act"), "chips_fallingdown");
        rain->setDensity(times);
        rain->start();
        // The timer's handler shares ownership of the particles, so they are still there when it
        // stops them. The caller hears of the end only after that.
        rtAgent->after(rainTime, [rain, done] {
            rain->stop();
            done();
        });
    });
}

// Places count from 1, indices in the list from 0. The list is kept by reference and does not hold
// this row yet, so nothing here may look into it.
Widget_rechargeVip::Widget_rechargeVip(gameui::UIBase& father, int place, const Value& right, const List& all)
    : GameWidget("slt_rechargeVip", father), place_(static_cast<size_t>(place) - 1), all_(all) {
    get<Label>("txt_rechargeVip_name").setText(right["basicData"]["name"].text());
    get<Label>("txt_rechargeVip_desc").setText(right["basicData"]["desc"].text());
    showPicture(get("cont_rechargeVip_icon"), right["textureData"]["icon"]);
    // Sets only the looks; sliding would need the neighbours, which may not exist yet.
    setOpen(false);
    listen({{"ckb_rechargeVip_evOff", [this] { open(); }}, {"ckb_rechargeVip_evOn", [this] { close({}); }}});
}

// The extra height counts from the moment isOpen_ changes, before the slide has ended. Whoever
// lays out the list should therefore wait for evGrown.
Size Widget_rechargeVip::getSize() const {
    const Size closed = GameWidget::getSize();
    return {closed.width, closed.height + (isOpen_ ? get("txt_space").getSize().height : 0)};
}

void Widget_rechargeVip::setOpen(bool isOpen) {
    isOpen_ = isOpen;
    // The switch stands the other way round: it is set while the row is closed. That is why its
    // evOff opens the row and its evOn closes it.
    get<Switch>("ckb_rechargeVip").setState(!isOpen);
    get("spi_rechargeVip_arrow_on").setVisible(isOpen);
    get("spi_rechargeVip_arrow_off").setVisible(!isOpen);
    get("txt_rechargeVip_name").getNode()->setMaskColor(Color::hex(isOpen ? 0xFFFFFF : 0xFF9710));
}

void Widget_rechargeVip::open() {
    // If another row is open, it closes first and then calls this method again. The second pass
    // finds no open row and goes on below, so the two slides do not move the same rows at once.
    for (const auto& one : all_)
        if (one.get() != this && one->isOpen_) return one->close(bound([this] { open(); }));
    setOpen(true);
    get("txt_space").show();
    slide(true, {});
}

void Widget_rechargeVip::close(std::function<void()> done) {
    setOpen(false);
    // The text is hidden only when it has slid back, or it would vanish at the start. After a
    // touch on the row itself there is no callback, hence the check.
    slide(false, [this, done = std::move(done)] {
        get("txt_space").hide();
        if (done) done();
    });
}

void Widget_rechargeVip::slide(bool isDown, std::function<void()> done) {
    // Touches are held back for the whole slide, since a second one would start from rows that are
    // halfway.
    lock_ = ui::filter();
    const double height = get("txt_space").getSize().height, way = isDown ? 1 : -1;
    // Rows above stay where they are. All moves take equally long, so the one for the text,
    // started last, can carry the callback for the rest.
    for (size_t i = place_ + 1; i < all_.size(); ++i) move(all_[i]->rootNode(), way * height);
    move(get("txt_space"), way * get("item_space").getSize().height,
         [this, grown = way * height, done = std::move(done)] {
             // Touches are freed and the list is told before the callback, which may start another
             // row's slide.
             lock_.cancel();
             evGrown(grown);
             if (done) done();
         });
}

// A little too far down, and back.
void Widget_rechargeVip::move(gameui::UIBase& widget, double way, std::function<void()> done) {
    // The two moves add up to the way asked for. Down by 80 is 85 and then -5; up by 80 is 5 down
    // first and then -85. The widget is held by reference and must outlive both moves.
    const double first = way > 0 ? way + overshoot : overshoot;
    trailer::uiNodeMoveToDistance(rtAgent, widget, slideTime, 0, first, [=, this, &widget] {
        trailer::uiNodeMoveToDistance(rtAgent, widget, slideTime, 0, way - first, done);
    });
}
