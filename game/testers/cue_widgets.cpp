/*
 * Lays out one screen of cue and guide widgets, with cells near the bottom whose taps drive them.
 * The constructor makes the overlay and the coach before the cells, whose functions reach both
 * through the page. How far a trial has got is kept in the page's counters or in the mutable
 * captures of its function. newCuePage hands the page out as a shared_ptr<void>, so its holder
 * keeps it alive without knowing its type.
 */
#include "engine/view/text.h"
#include "game/cueshow/widget_generalstars.h"
#include "game/cueshow/widget_newcueequipbtn.h"
#include "game/guide/dialog_guidehitball.h"
#include "game/older/cue_panel.h"
#include "game/older/npc_talk.h"
#include "game/testers/widget_page.h"

#include <array>

namespace {
constexpr std::array<const char*, 4> buttonTypes = {"upgrade", "buy", "show", "combine"};
constexpr int headlines = 3;
} // namespace

struct CuePage : testers::WidgetPage {
    // The headlines lie below the page: black would cover them.
    explicit CuePage(WidgetRoom& room)
        : WidgetPage(room, true), overlay(room.make<Dialog_guideHitBall>()),
          coach(room.make<Action_guideNPCTalk>(place(480, 300))) {
        cell(800, 560, "First page", [] { leaveFor("olderWidgets"); });
        // From 0 the taps give 1, 2, 3 and then 3 % 3 + 1 = 1 again; 0 is never asked for.
        cell(40, 560, "Headline", [this] { overlay->titleTipsShow(headline = headline % headlines + 1); });
        cell(190, 560, "Coach", [this] {
            // The line moves on when this function runs, not at the tap, so a tap before that asks
            // for the same line again.
            coach->appear(line, [this] {
                coach->wait();
                line = line % Action_guideNPCTalk::lines + 1;
            });
        });
        cell(340, 560, "Coach leaves", [this] { coach->disappear(); });
        showButton();
        showStars();
        const auto part = owner.make<Widget_newCueEquipBtn>(place(700, 430), 1);
        part->isShowClickAction(true);
        // isShown starts as true to match the call above: the first tap hides the hand.
        cell(640, 560, "Hand",
             [part = part.get(), isShown = true]() mutable { part->isShowClickAction(isShown = !isShown); });
    }

    // A tap turns it into the next one; while the first is held its ticks are counted.
    void showButton() {
        const auto button = owner.make<older::PropertyButton>(place(340, 430), buttonTypes[0]);
        const auto told = testers::newCell(owner, stage, {190, 450, 320, 494}, "");
        owner.on(button->btnTapped,
                 [button = button.get(), told, type = size_t{0}](const std::string& tapped) mutable {
                     told->setPlainText(tapped);
                     type = (type + 1) % buttonTypes.size();
                     button->setType(buttonTypes[type]);
                 });
        // ticks isn't set back between two holds, so the count goes on.
        owner.on(button->evHolding,
                 [told, ticks = 0](double, double) mutable { told->setPlainText(std::to_string(++ticks)); });
    }

    // Both begin at the same height.
    void showStars() {
        using Direction = Widget_generalStars::Direction;
        for (const auto& [x, way] : {std::pair{60.0, Direction::top}, {120.0, Direction::bottom}}) {
            const auto stars = owner.make<Widget_generalStars>(place(x, 300), 3, way);
            stars->setAnchor(0, 0.5);
            stars->setValue(2);
        }
    }

    const std::shared_ptr<Dialog_guideHitBall> overlay;
    const std::shared_ptr<Action_guideNPCTalk> coach;
    int headline = 0, line = 1;
};

std::shared_ptr<void> newCuePage(WidgetRoom& room) {
    return std::make_shared<CuePage>(room);
}
