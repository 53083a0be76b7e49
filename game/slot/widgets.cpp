/*
 * Animates the parts of the slot machine: the falling balls, the lever, the multiple and the chips
 * won. Each widget chains its actions through their end callbacks, so one step starts when the
 * step before it is over. The ball and the chip number report their end to the caller, while the
 * multiple just removes itself.
 */
#include "game/slot/widgets.h"

#include "engine/core/app.h"
#include "engine/view/textkeys.h"
#include "framework/touch/node.h"
#include "game/frame/pictures.h"
#include "game/session/net_slot.h"

#include <algorithm>

namespace {
constexpr int passing = 5; // balls before the one that lands
constexpr int eight = 8, lastBall = 15;
constexpr int landedFrame = 40; // the last one of act_slot_ball_stop

constexpr const char* sheet = "res://ani/asset/main/spi/main_slot.plist";
constexpr int pictured[] = {2, 3, 5, 8, 10, 15, 20, 30, 50, 100, 200}; // multiples
constexpr int jackpot = 200;
} // namespace

Widget_slotBall::Widget_slotBall(gameui::UIBase& father)
    : GameWidget("act_slot_ball", father), action_(make<GameAction>("act_slot_ball", symbols())) {
    show(eight);
    action_->setCurrentFrame(landedFrame); // none has fallen yet
}

void Widget_slotBall::show(int ball) {
    // Balls count from 0 and pictures from 1, so ball 0 asks for picture 1 and ball 15 for picture
    // 16.
    showPicture(get("cont_slot_ball"), Net_slot::getGameDesc().icon, ball + 1);
}

void Widget_slotBall::setNum(int ball, std::function<void()> landed) {
    fall(passing, ball, landed);
}

// Calls itself with one less after each move. From 5, the move plays five times: the old ball is
// still seen during the first, and the random one set after the fifth is replaced at once by the
// ball that lands.
void Widget_slotBall::fall(int left, int ball, const std::function<void()>& landed) {
    if (left == 0) {
        show(ball);
        return action_->playAction("act_slot_ball_stop", landed);
    }
    // Captures by value, since `landed` is a reference that may be gone when the action ends.
    action_->playAction("act_slot_ball_move", [=, this] {
        show(static_cast<int>(app().random.whole(0, lastBall)));
        fall(left - 1, ball, landed);
    });
}

Widget_slotSlider::Widget_slotSlider(gameui::UIBase& father)
    : GameWidget("unit_slot", father), action_(make<GameAction>("unit_slot", symbols())) {
    gameui::UIBase& lever = get("slider_slot_machine");
    ui::Node& touched = lever.uiNode();
    touched.withShape(lever.getLocalRect()).catchTouch();
    const auto height = [&lever](const ui::TouchEvent& touch) {
        return lever.getNode()->screenToLocal({touch.x, touch.y}).y;
    };
    on(touched.evTouchDown, [this, height](ui::Node&, ui::TouchEvent& touch) { pressedAt_ = height(touch); });
    on(touched.evTouchUp, [this, height, &lever](ui::Node&, ui::TouchEvent& touch) {
        // Heights are compared in the lever's own coordinates. On a lever 200 high, the release
        // must be at least 100 beyond the press in rising y; a shorter or opposite drag does
        // nothing.
        if (height(touch) - pressedAt_ >= lever.getSize().height / 2) evStart();
    });
}

Widget_slotAct::Widget_slotAct(gameui::UIBase& father, int multiple) : GameWidget("act_slotFX", father) {
    // A multiple that isn't in the list has no picture of its own, so the layout's is left as it
    // is.
    if (std::find(std::begin(pictured), std::end(pictured), multiple) != std::end(pictured))
        showFrame(get("cont_slot_x"), sheet, "img_slot_x" + std::to_string(multiple) + ".png");
    const bool isBig = multiple == jackpot;
    const auto action = make<GameAction>("act_slotFX", symbols());
    action->playAction(
        isBig ? "act_slot_bigWin_in" : "act_slot_Win_in", [this, isBig, action = action.get()] {
            action->playAction(isBig ? "act_slot_bigWin_out" : "act_slot_Win_out", [this] { remove(); });
        });
}

Widget_slotNum::Widget_slotNum(gameui::UIBase& father, double chips, std::function<void()> gone)
    : GameWidget("act_slotFX_chipsnum", father) {
    get<gameui::Label>("text_slot_chipsnmb").setText(format("%'d", {chips}));
    const auto action = make<GameAction>("act_slotFX_chipsnum", symbols()).get();
    action->playAction("act_slotFX_chipsnmb_in", [this, action, gone = std::move(gone)] {
        action->playAction("act_slotFX__chipsnmb_stay", [this, action, gone] {
            action->playAction("act_slotFX__chipsnmb_out", [this, gone] {
                // The widget goes before the caller is told, so whatever `gone` starts doesn't
                // find the old number on screen.
                remove();
                gone();
            });
        });
    });
}
