/*
 * Shows a score in three stages: a number thrown out at its place, a token that flies to the score
 * bar, and the bar's growth. flyGoalStart() begins the chain, and the end of the number's clip
 * calls fly(). A token of the scene's presentation() is handed from stage to stage, so that the
 * scene counts the whole chain as one thing still being shown. Several scores may be on their way
 * at once, and flying_ counts them.
 */
#include "game/match/score_flight.h"

#include "framework/gameui/plain_widgets.h"
#include "framework/motion/transition.h"
#include "game/frame/define.h"
#include "game/frame/formula.h"
#include "game/match/scene_game.h"

using gameui::Label;

namespace {
constexpr double flightTime = 0.8;
// The way that a number is thrown from a cushion, by the physics' numbers: away from the rail.
constexpr int cushionClips[] = {0, 7, 1, 1, 6, 0, 0, 0, 7, 7, 1, 1, 1, 1, 6, 6, 0, 0};
// Where the token of a pocket sets out: on the cloth before it, to which the number was thrown.
constexpr Point mouths[] = {{480, -454}, {480, -70}, {888, -450}, {888, -76}, {80, -74}, {80, -444}};

int clipOf(const Score& score) {
    // Cushion 4 plays clip 6, by the table above, while pocket 4 plays clip 4. The index of a
    // cushion must lie within 0 to 17.
    return score.from == Score::From::cushion ? cushionClips[score.index] : score.index;
}

Point startOf(const Score& score) {
    // For a pocket `at` is ignored, and the hole's own place is converted from table units to the
    // layout's.
    if (score.from != Score::From::inBag) return score.at;
    const Hole& hole = T_HOLE[score.index];
    return formula::table2ccs(hole.x, hole.y);
}
} // namespace

Logic_gameFlyGoal::Logic_gameFlyGoal(Scene_game& scene, ScoreBar& bar)
    : GameObject(scene.rtAgent), scene_(scene), bar_(bar),
      place_(scene.symbols()["cont_contentGame_act_game"]) {}

Point Logic_gameFlyGoal::curve(Point from, Point to, double t) {
    // A cubic Bézier curve whose two inner points keep the height of the start, an eighth and a
    // quarter of the way across. From (0, 0) to (80, 40), half the time gives (21.25, 5): most of
    // the way is left for the second half.
    const double s = 1 - t, a = s * s * s, b = 3 * t * s * s, c = 3 * t * t * s, d = t * t * t;
    const double width = to.x - from.x;
    return {a * from.x + b * (from.x + width / 8) + c * (from.x + width / 4) + d * to.x,
            (a + b + c) * from.y + d * to.y};
}

void Logic_gameFlyGoal::flyGoalStart(const Score& score) {
    // Counted from the throw, not from the token's start, so testFlyGoalIsOver() is false while
    // only the number is seen.
    ++flying_;
    const auto number = make<GameAction>("act_scoreNum", place_);
    const Point from = startOf(score);
    number->setPosition(from.x, from.y);
    number->symbols().get<Label>("fnt_scoreNum").setText(score.score);
    number->playAction("scoreNum_" + std::to_string(clipOf(score)),
                       [this, number, score, presentation = scene_.presentation()] {
                           number->remove();
                           fly(score, presentation);
                       });
}

void Logic_gameFlyGoal::fly(const Score& score, const std::shared_ptr<void>& presentation) {
    const auto token = make<GameAction>("act_scoreFly", place_);
    const Point from = score.from == Score::From::inBag ? mouths[score.index] : score.at;
    // The bar's place is taken once, at the start of the flight; a bar that moves meanwhile isn't
    // followed.
    const Point to = place_.getNode()->screenToLocal(bar_.getScreenPos());
    token->repeatAction("scoreFly");
    transition::timePeriod(
        rtAgent, flightTime,
        [token, from, to](double part) {
            const Point at = curve(from, to, part);
            token->setPosition(at.x, at.y);
        },
        [this, token, per = score.newPer, presentation] {
            token->remove();
            // The empty callback is there for what it holds: the presentation lasts until the bar
            // lets go of it. evFlyGoalEnd doesn't wait for that and may come while the bar still
            // grows.
            bar_.update(per, [presentation] {});
            if (--flying_ == 0) evFlyGoalEnd();
        });
}

void Action_deductScore::playAll(int points, gameui::ClipEnd ended) {
    // Both labels carry the same text. The minus is put in front here, so 30 points are passed as
    // 30 and read "-30".
    for (const char* text : {"fnt_deductionNum_red", "fnt_deductionNum_white"})
        symbols().get<Label>(text).setText("-" + std::to_string(points));
    playAction("act_deductionNum_in", [this, ended = std::move(ended)]() mutable {
        playAction("act_deductionNum_out", std::move(ended));
    });
}
