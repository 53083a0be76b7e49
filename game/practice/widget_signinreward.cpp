/*
 * Shows a prize with its icon and amount, either as a day's offer or as something won; both public
 * constructors end in the private one. Only the offer reacts to touch: pressing it builds a tip in
 * a root of its own on another stage, and letting go removes both.
 */
#include "game/practice/widget_signinreward.h"

#include "engine/view/textkeys.h"
#include "framework/touch/node.h"
#include "game/frame/director.h"
#include "game/frame/pictures.h"
#include "game/general/widgets.h"

namespace practice {
namespace {
std::string promised(const Value& drop) {
    // A currency shows its first amount, or 1 if none is given, so 50 becomes "x50"; anything else
    // is "x1".
    return "x" + std::to_string(drop["isCurrency"].truth() ? drop["num"][1][1].whole(1) : 1);
}
std::string given(const Value& entry) {
    // This one type is shown as a single thing even when it is flagged as a currency.
    const bool isCounted = entry["isCurrency"].truth() && entry["type"].text() != "vipExperience";
    return isCounted ? "x" + std::to_string(entry["num"].whole()) : "x 1";
}
} // namespace

Widget_signInReward::Widget_signInReward(gameui::UIBase& father, const Value& record,
                                         const std::string& amount)
    : GameWidget("slt_signIn_reward", father) {
    showPicture(get("cont_signIn_reward_img"), record["textureData"]["icon"]);
    get<gameui::Label>("txt_signIn_reward").setText(amount);
}

Widget_signInReward::Widget_signInReward(gameui::UIBase& father, const Value& slot)
    : Widget_signInReward(father, slot["info"], promised(slot["info"]["dropData"])) {
    get("spi_signIn_reward").setVisible(slot["isReward"].truth());
    ui::Node& touched = get("btn_signIn_reward").uiNode();
    // The handler keeps its own record, because the slot is only a reference and the touch comes
    // long after construction.
    on(touched.evTouchDown, [this, record = slot["info"]](ui::Node&, ui::TouchEvent&) { showTips(record); });
    on(touched.evTouchUp, [this](ui::Node&, ui::TouchEvent&) { clearTips(); });
}

Widget_signInReward::Widget_signInReward(gameui::UIBase& father, const Won& won)
    : Widget_signInReward(father, won.record, given(won.record["serverData"])) {}

void Widget_signInReward::showTips(const Value& record) {
    // A second press without a release between would otherwise overwrite the pointers and leave
    // the first tip standing.
    clearTips();
    above_ = gameui::newRoot(GDirector().getStage("action"), rtAgent);
    Tip tip = Tip::of(record["basicData"]["tips"]);
    tip.text = format(tip.text, {record["dropData"]["num"][1][1]});
    tips_ = make<Widget_itemTips>(*above_, tip);
    // The tip stands at the middle of the prize's width: for a width of 120 that is x = 60 in its
    // own coordinates.
    tips_->standOn(rootNode().getNode()->localToWorld({getSize().width / 2, 0}));
}

void Widget_signInReward::clearTips() {
    // The pointer is emptied before the removal, so a repeated call finds nothing to do. The tip
    // goes before the root that carries it.
    if (tips_) std::exchange(tips_, nullptr)->remove();
    if (above_) std::exchange(above_, nullptr)->remove();
}
} // namespace practice
