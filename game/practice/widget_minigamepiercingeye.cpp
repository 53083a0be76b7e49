/*
 * Asks for a number and lets the player look at four balls until the one that bears it is found.
 * Each look ends in one handler, which dims a wrong ball and counts it, or reports the stars for
 * the right one.
 */
#include "game/practice/widget_minigamepiercingeye.h"

#include "engine/core/app.h"
#include "game/practice/logic_piercingeyeball.h"

#include <numeric>

namespace practice {
namespace {
constexpr size_t offered = 4;
constexpr double passedOver = 0.5;
} // namespace

Widget_minigamePiercingEye::Widget_minigamePiercingEye(gameui::UIBase& father, const Value&,
                                                       Logic_gameCountDown& clock)
    : Minigame("unit_miniGame_eye_turn", father, clock) {
    std::vector<int> numbers(15);
    std::iota(numbers.begin(), numbers.end(), 1);
    app().random.shuffle(numbers);
    // The target comes from the first four shuffled numbers, the same four that the balls get, so
    // it can be found.
    target_ = numbers[static_cast<size_t>(app().random.whole(0, offered - 1))];
    get("spi_tips_minigame_eye_trun").show();
    get<gameui::Label>("fnt_tips_minigame_eye_turn").setText(target_);
    for (size_t i = 0; i < offered; ++i) {
        const std::string place = std::to_string(i + 1);
        balls_.push_back(make<Logic_piercingEyeBall>(get("cont_minigame_eye_ball_" + place),
                                                     get("area_minigame_eye_ball_" + place), numbers[i]));
        on(balls_[i]->evResult, [this, i](int) { seen(i); });
    }
}

void Widget_minigamePiercingEye::seen(size_t place) {
    sayJudged();
    if (balls_[place]->getBallID() != target_) {
        ++wrong_;
        return balls_[place]->setBrightness(passedOver);
    }
    get("spi_minigame_eye_rihgt_" + std::to_string(place + 1)).show();
    // No wrong look gives 3 stars, one or two give 2, and three give 1.
    report(wrong_ == 0 ? 3 : wrong_ < 3 ? 2 : 1);
}
} // namespace practice
