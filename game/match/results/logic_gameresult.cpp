/*
 * Puts the end of a match on the result layer, in one of two ways. startBallResult fades the layer
 * in and starts the ball's clips at once; contestResult chains clips of the layer, each starting
 * as the one before ends, and calls the mode's settle on the way. Totals count up through count,
 * whose handle count_ is shared, so a new count replaces a running one. The clips that must last
 * are held in outcome_, cueReward_ and layer_.
 */
#include "game/match/results/logic_gameresult.h"

#include "engine/view/textkeys.h"
#include "framework/gameui/trailer.h"
#include "framework/gameui/widgets.h"
#include "framework/motion/transition.h"
#include "game/frame/action.h"
#include "game/frame/pictures.h"
#include "game/general/effects.h"
#include "game/match/results/result_rewards.h"

#include <cmath>

using gameui::Label;

namespace {
constexpr const char* words = "res://ani/asset/general/spi/general_01.plist";
constexpr const char* balls = "res://ani/asset/game/act/act_game_01.plist";
constexpr const char* outcomes = "res://ani/asset/game/spi/game_result.plist";
constexpr double contestCountTime = 0.5;
constexpr double wordScale = 0.72, wordTime = 0.4, layerTime = 0.15;
} // namespace

// begin runs just before the clip starts and may be empty; the clip's end brings on the next step.
struct Logic_gameResult::Step {
    const char* clip;
    std::function<void()> begin;
};

Logic_gameResult::Logic_gameResult(const Agent& agent, const gameui::Symbols& symbols)
    : GameObject(agent), symbols_(symbols) {}

gameui::UIBase& Logic_gameResult::panel() const {
    return symbols_["cont_resultBg_unit_result"];
}

// One alone stands in the middle.
void Logic_gameResult::setBtnIcon(const char* left, const char* middle, const char* right) {
    // True if exactly one side button has words and the middle has none. With only left given, the
    // left button moves to the middle's x; left and right together stay where they are.
    if (!middle && !left != !right)
        symbols_[left ? "btn_resultBg_left" : "btn_resultBg_right"].setPosition(
            symbols_["btn_resultBg_mid"].getPosition().x);
    for (const auto& [side, word] : {std::pair{"left", left}, {"mid", middle}, {"right", right}}) {
        symbols_[std::string("btn_resultBg_") + side].setVisible(word != nullptr);
        if (word)
            showFrame(symbols_[std::string("cont_resultBg_") + side], words,
                      std::string("text_general_") + word + ".png");
    }
}

// What it covers isn't drawn.
void Logic_gameResult::showLayer() {
    // The nodes below are hidden only when the fade has ended, since they show through until then.
    trailer::uiNodeFadeIn(rtAgent, symbols_["CSD_resultBg"], layerTime, [this] {
        symbols_["CSD_titleBG"].hide();
        symbols_["CSD_menuGame"].hide();
    });
}

void Logic_gameResult::startBallResult(bool isWin, int ball) {
    showLayer();
    gameui::UIBase& place = symbols_["cont_resultBg_act_result"];
    // Makes and starts one piece, held in outcome_, and hands back its symbols for the ball's
    // pictures. A win with ball 3 plays SuccessBg, SuccessRing and SuccessBall and shows
    // img_ball_3.png; a loss has no Bg, but a grey frame besides.
    const auto play = [&](const std::string& name) -> const gameui::Symbols& {
        outcome_.push_back(make<GameAction>("act_result" + name, place));
        outcome_.back()->playAction("ani_result" + name);
        return outcome_.back()->symbols();
    };
    const std::string which = isWin ? "Success" : "Failure";
    if (isWin) play("SuccessBg");
    play(which + "Ring");
    const gameui::Symbols& parts = play(which + "Ball");
    const std::string in = "cont_result" + which + "Ball_ball", number = std::to_string(ball) + ".png";
    showFrame(parts[in], balls, "img_ball_" + number);
    showFrame(parts[in + "_num"], balls, "img_ballnum_" + number);
    if (!isWin) showFrame(parts[in + "_grey"], balls, "img_failure_ball_" + number);
}

void Logic_gameResult::showOutcome(bool isWin) {
    gameui::UIBase& place = symbols_["cont_resultBg_act_winout"];
    showFrame(place, outcomes, isWin ? "img_resultFx_victory.png" : "img_resultFx_defeat.png");
    place.setScale(wordScale);
    trailer::uiNodeFadeIn(rtAgent, place, wordTime);
}

void Logic_gameResult::count(const char* text, double total, double seconds, const char* unit) {
    Label& number = symbols_.get<Label>(text);
    number.show();
    // Otherwise a count that is still running would go on writing its own numbers.
    count_.cancel();
    const std::string pattern = unit ? unit : "%'d";
    count_ = transition::change(rtAgent, seconds, 0, total, [&number, pattern](double value) {
        number.setText(format(pattern, {std::floor(value)}));
    });
}

void Logic_gameResult::updateTotalScore(double total, double seconds) {
    count("fnt_resultBg_num", total, seconds);
}

void Logic_gameResult::updateTotalScore(int mine, int others) {
    Label& text = symbols_.get<Label>("fnt_resultBg_num");
    text.show();
    text.setText(std::to_string(mine) + " : " + std::to_string(others));
}

void Logic_gameResult::hideTotalScore() {
    symbols_["fnt_resultBg_num"].hide();
}

void Logic_gameResult::sayWhoPlayed(const Value& verdict) {
    symbols_["s9_resultBg_house"].setVisible(verdict["wasAway"].truth());
}

void Logic_gameResult::showCueReward(const char* title, const std::string& cueId, const Value& rewards) {
    if (rewards.size() == 0) return;
    cueReward_ = make<Action_cueReward>(symbols_["cont_resultBg_gameTarget"]);
    cueReward_->initBaseInfo(title, cueId);
    cueReward_->rewardShow(rewards);
}

void Logic_gameResult::addTarget(const char* title, int ball, const Value& rewards) {
    if (rewards.size() == 0) return;
    // The cue's reward or an earlier target makes way, but only once there is something to put in
    // its place.
    if (cueReward_) cueReward_->remove();
    const auto target = make<Action_resultTarget>(symbols_["cont_resultBg_gameTarget"]);
    // The ball's initBaseInfo hides the cue's and doesn't override it, so it has to be called
    // through target, before cueReward_ keeps it as the base type.
    target->initBaseInfo(title, ball);
    target->rewardShow(rewards);
    cueReward_ = target;
}

// unit is kept as a bare pointer until the number's step begins, so its text must live that long.
// settle runs before the data clip starts, so the mode can fill its panel before that clip plays.
void Logic_gameResult::contestResult(bool isWin, double amount, const char* unit,
                                     std::function<void()> settle) {
    hideTotalScore();
    symbols_["spi_resultBg_num_chip"].setVisible(!unit);
    const std::string outcome = isWin ? "victory" : "defeat";
    const auto ball = make<GameAction>("act_resultFx_" + outcome, symbols_["cont_resultBg_act_grand_result"]);
    showFrame(symbols_["cont_resultBg_act_winout"], outcomes, "img_resultFx_" + outcome + ".png");
    layer_ = make<GameAction>("layer_resultBg", symbols_);
    play(std::make_shared<const std::vector<Step>>(std::vector<Step>{
             {"act_grand_resultBg_out", nullptr},
             {"act_grand_resultBg_In", [this] { showLayer(); }},
             {"act_grand_resultBg_ballIn",
              [this, ball, outcome] {
                  const char* place =
                      outcome == "victory" ? "cont_resultBg_act_FX" : "cont_resultBg_act_grand_result";
                  make<Particle>(symbols_[place], "grand_" + outcome);
                  ball->playAction("act_resultFx_" + outcome);
              }},
             {"act_grand_resultBg_dataIn", std::move(settle)},
             {"act_grand_resultBg_nmbIn",
              [this, isWin, amount, unit] {
                  // A win, or anything with a unit, counts up in half a second; a loss of chips is
                  // written at once into a label of its own.
                  if (isWin || unit) return count("fnt_resultBg_num_1", amount, contestCountTime, unit);
                  symbols_["fnt_resultBg_num_lost"].show();
                  symbols_.get<Label>("fnt_resultBg_num_lost").setText(format("%'d", {amount}));
              }},
             {"act_grand_resultBg_btnIn", nullptr}}),
         0);
}

// The callbacks hold steps, which keeps the list alive between clips. layer_ must be set before
// the first call.
void Logic_gameResult::play(const Steps& steps, size_t next) {
    if (next == steps->size()) return;
    const Step& step = (*steps)[next];
    if (step.begin) step.begin();
    layer_->playAction(step.clip, [this, steps, next] { play(steps, next + 1); });
}
