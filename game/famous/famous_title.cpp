/*
 * Shows two counters and the ball that is wanted next, which rolls through a small window.
 * nextBallShow notes the ball of the table in onTable_, rollIn puts a new ball with the same
 * number into the window, and shine lights up both places once that one has come to rest.
 * isLeaving_ sees to it that only one ball rolls out at a time.
 */
#include "game/famous/famous_title.h"

#include "game/frame/action.h"
#include "game/match/table/logic_gameball.h"

#include <algorithm>

namespace {
constexpr double windowRest = 51, windowEnd = 80; // of the ball in its window, from the left
constexpr double rollInTime = 0.5, rollOutTime = 0.2;
constexpr double windowBall = 1.2, tableLightScale = 1.8;
} // namespace

Widget_titleFamousScore::Widget_titleFamousScore(gameui::UIBase& father)
    : GoalBar(father, {"unit_titleFamousScore",
                       "titleFamousScore",
                       232,
                       "ani_famous_target",
                       {"target_", "piece_", "chip_"}}) {}

Widget_titleFamous::Widget_titleFamous(gameui::UIBase& father, gameui::UIBase& table)
    : GameWidget("unit_titleFamous", father), table_(table),
      windowLight_(make<GameAction>("act_nextBall", get("cont_titleFamous_nextball_glow"))) {
    windowLight_->hide();
    setComboAmount(0, 0);
}

void Widget_titleFamous::setComboAmount(int shots, int numbers) {
    const auto write = [this](const char* name, int count) {
        // A negative count reads "x0".
        get<gameui::Label>(name).setText("x" + std::to_string(std::max(0, count)));
    };
    write("fnt_titleFamous_liangan", shots);
    write("fnt_titleFamous_lianhao", numbers);
}

void Widget_titleFamous::cueComboAction(Counter counter) {
    const char* place = counter == Counter::shots ? "cont_titleFamous_liangan" : "cont_titleFamous_lianhao";
    const auto flash = make<GameAction>("act_famousCombo", get(place));
    flash->playAction("famousCombo", [flash = flash.get()] { flash->remove(); });
}

void Widget_titleFamous::nextBallShow(const std::shared_ptr<Logic_gameBall>& onTable) {
    // Stored before the check below, so that a call during a roll-out still changes what comes
    // next. If 3 is leaving for 5 and 7 is asked for within those 0.2 seconds, rollIn shows 7, and
    // 5 is never seen.
    onTable_ = onTable;
    if (isLeaving_) return; // what is wanted at its end counts
    if (!next_) return rollIn();
    isLeaving_ = true;
    next_->move(rollOutTime, {windowRest, 0}, {windowEnd, 0}, [this] {
        isLeaving_ = false;
        rollIn();
    });
}

void Widget_titleFamous::rollIn() {
    // The old ball goes before the wanted one is looked at, so that null leaves the window empty.
    // In that case the light on the table is left to end by itself.
    if (next_) std::exchange(next_, nullptr)->remove();
    if (!onTable_) return;
    if (tableLight_) tableLight_->remove();
    next_ = make<Logic_gameBall>(get("cont_titleFamous_nextball"), onTable_->node()->number);
    next_->setScale(windowBall);
    next_->rotating();
    next_->move(rollInTime, {0, 0}, {windowRest, 0}, [this] { shine(); });
}

void Widget_titleFamous::shine() {
    windowLight_->playAction("ani_nextball", [this] { windowLight_->hide(); });
    // The wanted ball may have left the table during the half second of rolling in; then only the
    // window shines. The window's light is hidden and used again, while the table gets a new one
    // each time.
    if (!onTable_ || !onTable_->getIsLive()) return;
    tableLight_ = make<GameAction>("act_nextBall", table_);
    tableLight_->setScale(tableLightScale);
    // It belongs to this ball, whichever is wanted meanwhile, and goes with it into the pocket.
    tableLight_->rtAgent->onFrame([light = tableLight_.get(), ball = onTable_](double, double) {
        // Returning here matters: after remove() the light must not be moved any more.
        if (!ball->getIsLive()) return light->remove();
        light->setPosition(ball->getPosition().x, ball->getPosition().y);
    });
    tableLight_->playAction("ani_nextball", [light = tableLight_.get()] { light->remove(); });
}
