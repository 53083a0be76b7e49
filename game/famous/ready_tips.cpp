/*
 * Shows the dialog before a stage and, inside it, the sheet with the tip. Dialog_famousReadyTips
 * chooses titles and area by the stage's kind, fills in the targets of a score stage, and hands
 * the reward on to Widget_famousKnowledge. There isShowOrHide() opens and closes the sheet, and
 * opening it can start a countdown that ends in earn(). The widget stores nothing about what was
 * earned but asks reward_.isEarned() whenever it needs to know.
 */
#include "game/famous/ready_tips.h"

#include "engine/view/presentations.h"
#include "engine/view/textkeys.h"
#include "framework/motion/transition.h"
#include "game/famous/knowledge.h"
#include "game/frame/pictures.h"
#include "game/general/actions.h"
#include "game/general/effects.h"
#include "game/rules/stages.h"
#include "game/session/net_famousnewzel.h"

#include <bit>

using gameui::Label;

namespace {
constexpr const char* readyTitles = "res://ani/asset/game/act/act_famous_01.plist";
constexpr double tipTime = 5, unfoldTime = 0.2; // seconds
constexpr Size foldedSheet{52, 52}, openSheet{470, 180};
constexpr double glowScale = 0.35;

// A table's balls, without the white one.
int ballsOn(const std::string& stageId) {
    // A set bit in `off` means a ball that is not on the table. The mask keeps bits 1 to 15 and
    // drops bit 0, the white one: with off = 0xffe0 the inverted low bits are 0x1f, the mask
    // leaves 0x1e, and that makes 4 balls.
    return std::popcount(~record<MapRecord>(record<StageRecord>(stageId).mapId).off & 0xfffeu);
}
} // namespace

TipReward TipReward::ofStage(const std::string& stageId) {
    // Both functions hold their own copy of the id, since they are called after this one has
    // returned.
    return {[stageId] { return net<Net_famousNewZel>().checkGetCDReward(stageId); },
            [stageId](GameNet::Callback earned) {
                net<Net_famousNewZel>().introReward(stageId, std::move(earned));
            }};
}

Widget_famousKnowledge::Widget_famousKnowledge(gameui::UIBase& father, const Value& tip, TipReward reward)
    : GameWidget("unit_famousReadyTips", father), reward_(std::move(reward)),
      action_(make<GameAction>("unit_famousReadyTips", symbols())),
      glow_(make<Action_rewardIcon>(get("cont_famousReadyTips_ani_target"))),
      wheel_(newReadingWheel(get("cont_famousReadyTips_timebar"))) {
    make<FrameAction>(get("cont_famousReadyTips_ani_target"), "ani_famous_target", "chip_wait");
    showPicture(get("cont_famousReadyTips_img"), tip["textureData"]["icon"]);
    get<Label>("txt_famousReadyTips_title").setText(tip["basicData"]["name"].text());
    get<Label>("txt_famousReadyTips_desc").setText(tip["basicData"]["desc"].text());
    glow_->setScale(glowScale);
    setGetState();
    listen({{"btn_famousReadyTips_evTapped", [this] { isShowOrHide(); }},
            {"btn_famousReadyTips_get_chip_evTapped", [this] { isShowOrHide(); }}});
}

// It glows, and says so, as long as there is something to earn.
void Widget_famousKnowledge::setGetState() {
    const bool isEarned = reward_.isEarned();
    isEarned ? glow_->stopRepeat() : glow_->playRepeat();
    if (isEarned) get<Label>("txt_famousReadyTips_note").setText("${STAGE_TIP_AGAIN}");
}

void Widget_famousKnowledge::unfold(bool isOpen, std::function<void()> done) {
    // Both directions share one formula, with the ends swapped. Half way through, the sheet
    // measures 261 by 116 either way.
    const Size from = isOpen ? foldedSheet : openSheet, to = isOpen ? openSheet : foldedSheet;
    transition::timePeriod(
        rtAgent, unfoldTime,
        [this, from, to](double t) {
            get("s9_famousReadyTips_bg")
                .setSize(from.width + (to.width - from.width) * t,
                         from.height + (to.height - from.height) * t);
        },
        std::move(done));
}

void Widget_famousKnowledge::isShowOrHide() {
    isShow_ = !isShow_;
    // What the last opening started is dropped first: who closes after three seconds and opens
    // again begins at zero.
    count_.cancel();
    wheel_->setValue(0);
    // Held until the last animation of this turn is over, so that a tap can't turn the sheet again
    // half way.
    lock_ = ui::filter();
    if (!isShow_) {
        // Closing runs the opening backwards: the contents leave, then the sheet shrinks, and the
        // glow is set again at the end.
        action_->playAction("unit_famousReadyTips_out", [this] {
            unfold(false, [this] {
                lock_.cancel();
                setGetState();
            });
        });
        return;
    }
    glow_->stopRepeat();
    unfold(true, [this] { action_->playAction("unit_famousReadyTips_in", [this] { lock_.cancel(); }); });
    // With the reward already earned there is no countdown, and the wheel stays at 0.
    if (reward_.isEarned()) return;
    // This starts along with the unfolding, so those 0.2 seconds are part of the five.
    count_ = transition::timePeriod(
        rtAgent, tipTime, [this](double part) { wheel_->setValue(part); }, [this] { earn(); });
}

void Widget_famousKnowledge::earn() {
    wheel_->setValue(0);
    reward_.earn(bound([this](const Value& error, const Value&) {
        // After an error the sheet stays as it is; closing and opening it starts another countdown
        // if the reward is still to be had.
        if (error.truth()) return;
        setGetState();
        for (const char* name : {"chips_spread", "star_spread"})
            make<Particle>(get("nod_famousReadyTips_act_generalFx"), name);
    }));
}

Dialog_famousReadyTips::Dialog_famousReadyTips(const std::string& stageId, const Value& tip, double score,
                                               TipReward reward)
    : GameDialog("pop_readyTips", {"pop_readyTips_in", "pop_readyTips_out"}) {
    const bool isPuzzle = stageKind(stageId) == StageKind::puzzle;
    // The number in the picture's name is the count of balls, so a table with 5 takes
    // text_famous_5.png; a puzzle takes 0.
    showFrame(get("cont_readyTips_title_1"), readyTitles,
              "text_famous_" + std::to_string(isPuzzle ? 0 : ballsOn(stageId)) + ".png");
    showFrame(get("cont_readyTips_title_2"), readyTitles,
              isPuzzle ? "text_famous_special.png" : "text_famous_normal.png");
    get("area_readyTips_normal").setVisible(!isPuzzle);
    get("area_readyTips_special").setVisible(isPuzzle);
    if (!isPuzzle) showTargets(Config_famousZel::getStageData(stageId)["targetData"]);
    setCurScore(score);
    make<Widget_famousKnowledge>(get("cont_readyTips_unit_famousReadyTips"), tip, std::move(reward));
    listen({{"btn_readyTips_evTapped", [this] { dialogHide(); }}});
}

void Dialog_famousReadyTips::showTargets(const Value& targets) {
    constexpr const char* signs[] = {"target_wait", "piece_wait", "chip_wait"};
    // Stars count from 1, as in the names and keys, while `signs` counts from 0: star 1 takes
    // target_wait.
    for (int star = 1; star <= 3; ++star) {
        const std::string number = std::to_string(star);
        get<Label>("fnt_readyTips_target_" + number)
            .setText(format("%'d", {targets["target_" + number]["score"].number()}));
        make<FrameAction>(get("ani_readyTips_target_" + number), "ani_famous_target", signs[star - 1]);
    }
}

void Dialog_famousReadyTips::setCurScore(double score) {
    get<Label>("fnt_readyTips_score").setText(format("%'d", {score}));
}
