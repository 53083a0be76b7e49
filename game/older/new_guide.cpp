/*
 * Offers the player two ways on, the club or the master, while the entry and the gate are animated
 * one after the other.
 */
#include "game/older/new_guide.h"

#include "game/frame/by_key.h"

Widget_masterNewGuide::Widget_masterNewGuide(gameui::UIBase& father, std::function<void()> master)
    : GameWidget("unit_masterNewGuide", father), entry_(make<GameAction>("unit_masterNewGuide", symbols())),
      gate_(make<GameAction>("act_opengateFX", get("cont_master_newGuide_club"))) {
    // The gate stays out of sight until the entry is over; then it opens once and goes on in a
    // loop.
    gate_->hide();
    listen({{"btn_master_newGuide_club_evTapped", [] { leaveThroughLoading("main"); }},
            {"btn_master_newGuide_master_evTapped", std::move(master)}});
    entry_->playAction("act_master_newguide_in", bound([this] {
                           gate_->playAction("act_opengateFX_in",
                                             bound([this] { gate_->repeatAction("act_opengateFX_stay"); }));
                       }));
}
