/*
 * Shows rewards as pictures that explain themselves while they are pressed, and sets a stage's
 * rewards out in rows of four. The words of a tip are worked out from the record at the moment of
 * the press, and the tooltip lives until the finger is lifted. The result list builds its rewards
 * with isResult set, which changes what some of the tips say.
 */
#include "game/general/rewards.h"

#include "framework/touch/node.h"
#include "game/frame/functions.h"
#include "game/frame/pictures.h"
#include "game/general/actions.h"
#include "game/general/widgets.h"

namespace {
constexpr int inRow = 4; // as many as the panel is wide

// For a currency the tip's text is a pattern that takes the amount. `dropData` is asked first, so
// its amount counts when both parts call themselves a currency. In a result, what else has a
// `serverData` table shows its name alone; in other cases the text stays as the record has it.
Tip tipOf(const Value& record, bool isResult) {
    Tip tip = Tip::of(record["basicData"]["tips"]);
    const Value &drop = record["dropData"], &granted = record["serverData"];
    if (drop["isCurrency"].truth())
        tip.text = format(tip.text, {drop["num"][1][1]});
    else if (granted["isCurrency"].truth())
        tip.text = format(tip.text, {granted["num"]});
    else if (isResult && granted.isTable())
        tip.text = record["basicData"]["name"].text();
    return tip;
}
} // namespace

Widget_readyReward::Widget_readyReward(gameui::UIBase& father, const Value& record, bool isResult)
    : GameWidget("slt_masterReward", father), record_(record), isResult_(isResult) {
    const Value& pictures = record["textureData"];
    showPictures(get("cont_masterReward_icon"), {&pictures["iconBg"], &pictures["icon"]});
    make<Action_rewardIcon>(get("nod_masterReward_act_generalFx"))->playRepeat();
    ui::Node& touched = get("btn_masterReward_tips").uiNode();
    on(touched.evTouchDown, [this](ui::Node&, ui::TouchEvent&) { showTip(); });
    on(touched.evTouchUp, [this](ui::Node&, ui::TouchEvent&) { hideTip(); });
}

// An older tip goes first, since tip_ holds only one and would lose hold of it.
void Widget_readyReward::showTip() {
    hideTip();
    gameui::UIBase& place = get("cont_masterReward_unit_itemTips");
    tip_ = make<Widget_itemTips>(place, tipOf(record_, isResult_));
    tip_->standOn(place.getNode()->localToWorld({}));
}

void Widget_readyReward::hideTip() {
    // tip_ is emptied before the removal, so a second call finds nothing to do.
    if (tip_) std::exchange(tip_, nullptr)->remove();
}

Widget_resultPlus::Widget_resultPlus(gameui::UIBase& father, const Value& rewards, bool isFamous)
    : GameWidget("unit_resultReward", father) {
    // With rewards the heading is the same for both kinds of stage; isFamous only chooses between
    // the two texts for an empty list.
    const int count = rewards.size();
    get(count      ? "txt_resultReward_reward_txt"
        : isFamous ? "txt_resultReward_reward_txt_3"
                   : "txt_resultReward_reward_txt_2")
        .show();
    const auto positionOf = publicFuncs::itemPosFactory(count, inRow);
    for (int place = 1; place <= count; ++place) {
        const auto reward =
            make<Widget_readyReward>(get("cont_resultReward_reward_left"), rewards[place], true);
        const Point at = positionOf(place, reward->getSize().width, reward->getSize().height);
        reward->setPosition(at.x, at.y);
    }
}
