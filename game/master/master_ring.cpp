/*
 * Presents a won ring with two separate widgets. The card opens on the page of the medals, turns
 * to the page of the ring at the first touch, and only then can be closed by another. The second
 * widget shows the ring's picture over smoke and carries it to a given point. In both, the steps
 * are chained by the callbacks of the motions.
 */
#include "game/master/master_ring.h"

#include "engine/view/textkeys.h"
#include "framework/motion/transition.h"
#include "game/frame/pictures.h"
#include "game/general/effects.h"
#include "game/match/score_flight.h"

using gameui::Label;

namespace {
constexpr double toHead = 0.5, smokeScale = 2; // seconds
} // namespace

// medal_ is made from a symbol inside card_, so card_ must stay declared before it. Touches are
// filtered from here until the card has come in, so no tap can turn the page early.
Widget_masterRingPop::Widget_masterRingPop(gameui::UIBase& father, const std::string& city,
                                           const std::string& ring)
    : GameWidget("unit_ring", father), action_(make<GameAction>("unit_ring", symbols())),
      card_(make<GameAction>("unit_masterRing", get("cont_ring_unit"))),
      medal_(make<GameAction>("act_deblockingMasterRing_icon", card_->symbols()["cont_masterRing_star"])),
      lock_(ui::filter()) {
    card_->show();
    medal_->hide();
    get<Label>("txt_ring_title").setText("${MASTER_RING}");
    showFrame(get("nod_ring_btn_spi"), "res://ani/asset/general/spi/general_01.plist",
              "text_general_continue.png");
    // The label's own text serves as the pattern and is overwritten by the result. Each label can
    // therefore be filled once only, as the placeholders are gone afterwards.
    const auto write = [this](const char* name, const std::vector<FormatArg>& values) {
        Label& text = card_->symbols().get<Label>(name);
        text.setText(format(text.getText(), values));
    };
    write("txt_masterRing_desc_1_1", {textkeys::replace(city)});
    write("txt_masterRing_desc_2_2", {textkeys::replace(city), textkeys::replace(ring)});
    listen({{"btn_ring_contiune_evTapped", [this] { goOn(); }}, {"btn_ring_evTapped", [this] { close(); }}});
    action_->playAction("ani_ring_in", [this] {
        lock_.cancel();
        medal_->playAction("act_deblockingMasterRing_icon_in",
                           [this] { medal_->repeatAction("act_deblockingMasterRing_icon_stay"); });
    });
}

void Widget_masterRingPop::goOn() {
    // Further taps on the button do nothing. evContinue is raised at once, while the pages change
    // only when the medal's motion has ended.
    if (std::exchange(isRingShown_, true)) return;
    get("btn_ring_contiune").hide();
    medal_->playAction("act_deblockingMasterRing_icon_out", [this] {
        card_->symbols()["area_masterRing_1"].hide();
        card_->symbols()["area_masterRing_2"].show();
    });
    evContinue();
}

void Widget_masterRingPop::close() {
    // A touch on the card counts only after goOn(), so the ring's page cannot be skipped.
    // Listeners hear evClose as the closing motion starts, before the widget is removed.
    if (!isRingShown_) return;
    lock_ = ui::filter();
    action_->playAction("ani_ring_out", [this] { remove(); });
    evClose();
}

Widget_masterRingAct::Widget_masterRingAct(gameui::UIBase& father, const Value& picture)
    : GameWidget("act_deblockingMasterRing", father),
      action_(make<GameAction>("act_deblockingMasterRing", symbols())),
      smoke_(make<FrameAction>(get("cont_deblockingMasterRing_smoke"), "ani_deblockingMasterRing_smoke",
                               "fly")) {
    smoke_->node().setScale(smokeScale, smokeScale);
    showPicture(get("cont_deblockingMasterRing_ring"), picture);
    action_->playAction("act_deblockingMasterRing_ring_in",
                        [this] { action_->repeatAction("act_deblockingMasterRing_ring_stay"); });
}

void Widget_masterRingAct::flyToHead(Point to, std::function<void()> done) {
    // The smoke stays until the first motion is over. `done` is called after the second one and
    // does not wait for the flight below, which runs beside them on its own clock.
    action_->playAction("act_deblockingMasterRing_ring_out", [this, done = std::move(done)] {
        smoke_->remove();
        action_->playAction("act_deblockingMasterRing_ring_head", done);
    });
    // The path starts at {0, 0}, so `to` is measured from the father's origin, and the widget is
    // expected to lie there.
    transition::timePeriod(rtAgent, toHead, [this, to](double t) {
        const Point at = Logic_gameFlyGoal::curve({0, 0}, to, t);
        setPosition(at.x, at.y);
    });
}
