/*
 * Fills the card after a score stage: the amounts count up, two rows of balls appear run by run,
 * and the rewards go to a container of their own. The constructor starts all of this, and the
 * count and the balls then go on through rtAgent. Without a stage id the part for rewards is cut
 * off the card instead. tellGoal stands apart and only writes the text of the goal.
 */
#include "game/famous/famous_result.h"

#include "engine/view/textkeys.h"
#include "framework/motion/transition.h"
#include "game/frame/action.h"
#include "game/match/results/stage_rewards.h"
#include "game/match/table/logic_gameball.h"

#include <cmath>
#include <memory>

namespace {
constexpr double pointsTime = 4, runTime = 0.3; // seconds: of the count, and between two runs
constexpr double ballStep = 28, runGap = 12;    // pixels
constexpr int mostInRow = 15;
constexpr double rewardsWidth = 268; // of the card

// The server's runs, as far as they can be shown: two balls and more, each of them a ball.
std::vector<std::vector<int>> runsToShow(const Value& runs) {
    // The limit of 15 is for the whole row, and only runs that were kept use it up. After runs of
    // 8 and 6, a run of 4 finds one place left, shrinks to a single ball and is dropped; after one
    // of 12, a run of 6 is cut to three. Numbers outside 1 to 15 are skipped and take no place.
    std::vector<std::vector<int>> all;
    int balls = 0;
    for (int i = 1; i <= runs.size(); ++i) {
        std::vector<int> run;
        for (int k = 1; k <= runs[i].size() && balls + static_cast<int>(run.size()) < mostInRow; ++k)
            if (const int ball = runs[i][k].whole(); ball >= 1 && ball <= 15) run.push_back(ball);
        if (run.size() < 2) continue;
        balls += static_cast<int>(run.size());
        all.push_back(std::move(run));
    }
    return all;
}
} // namespace

Widget_famousResult::Widget_famousResult(gameui::UIBase& father, const StageScore::Points& points,
                                         const std::string& stageId, const Value& reply)
    : GameWidget("unit_resultFamous", father) {
    count(points);
    showRuns("nod_cont_liangan_ball", reply["comboShot"]);
    showRuns("nod_cont_lianhao_ball", reply["comboNum"]);
    if (stageId.empty()) {
        withoutRewards();
        return;
    }
    make<Widget_gameResultRewardContainer>(get("cont_resultRewardMaster_unit_resultRewardTarget"),
                                           Value::of({{"stageID", stageId}, {"reward", reply["reward"]}}),
                                           true);
}

void Widget_famousResult::tellGoal(double points) {
    get<gameui::Label>("txt_resultFamous_goal").setText(format("${STAGE_GOAL}", {points}));
}

// Where misses cost lives, and a box gathers the points, the card is smaller.
void Widget_famousResult::withoutRewards() {
    get("nod_resultFamous_reduce").hide();
    // The card gets 268 narrower and goes 134 to the left inside the widget, while the widget
    // itself is set 134 to the right. Both shifts come from rewardsWidth and have to stay equal
    // and opposite, or the card drifts off its place.
    gameui::UIBase& card = get("s9_resultFamous_bg");
    card.setSize(card.getSize().width - rewardsWidth);
    card.move(-rewardsWidth / 2, 0);
    setPosition(rewardsWidth / 2, 0);
}

void Widget_famousResult::count(const StageScore::Points& points) {
    // The points are captured by value, because the count runs on long after the constructor's
    // argument may be gone. Each step writes the floor of amount times t, so 75 points read 37 at
    // t = 0.5.
    transition::timePeriod(rtAgent, pointsTime, [this, points](double t) {
        const auto write = [&](const char* name, const char* sign, double amount) {
            get<gameui::Label>(std::string("fnt_resultFamous_") + name)
                .setText(format(std::string(sign) + "%'d", {std::floor(amount * t)}));
        };
        write("normal", "", points.balls);
        write("liangan", "", points.shots);
        write("lianhao", "", points.numbers);
        write("normal_cue", "+", points.cueBalls);
        write("liangan_cue", "+", points.cueShots);
        write("lianhao_cue", "+", points.cueNumbers);
        write("reduce", "-", points.lost);
    });
}

// One run after the other lands.
void Widget_famousResult::showRuns(const char* row, const Value& runs) {
    const auto all = runsToShow(runs);
    int ball = 0;
    for (size_t run = 0; run < all.size(); ++run)
        for (const int number : all[run]) {
            // `ball` counts on through all runs, while the gap and the delay depend on the run, so
            // the balls of one run land together. With runs of 3 and 2, the first three lie at 0,
            // 28 and 56 after 0.3 seconds, and the fourth at 28 * 3 + 12 = 96 after 0.6.
            const double x = ballStep * ball++ + runGap * static_cast<double>(run);
            rtAgent->after(runTime * static_cast<double>(run + 1), [this, row, number, x] {
                const auto sprite = make<Logic_gameBall>(get(row), number);
                sprite->setPosition(x, 0);
                const auto flash = make<GameAction>("act_nextBall", get(row));
                flash->setPosition(x, 0);
                // The callback gets a raw pointer, since a shared one stored with the flash's own
                // action could keep the flash alive.
                flash->playAction("ani_result_ball_effect", [flash = flash.get()] { flash->remove(); });
            });
        }
}
