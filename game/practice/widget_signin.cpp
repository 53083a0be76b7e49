/*
 * Builds a day's card from its prizes and its game's pictures and words, and can play its opening.
 * The opening is a chain in which each step starts the next when it ends: a fading clip, the
 * widening of the frame, then a turning clip that calls the caller back.
 */
#include "game/practice/widget_signin.h"

#include "engine/view/textkeys.h"
#include "framework/motion/transition.h"
#include "game/practice/widget_signinreward.h"
#include "game/frame/pictures.h"

using gameui::Label;

namespace practice {
Widget_signIn::Widget_signIn(gameui::UIBase& father, int day, const Value& prizes, const Value& game)
    : GameWidget("slt_signIn", father), action_(make<GameAction>("slt_signIn", symbols())) {
    const Value &pictures = game["info"]["textureData"], &words = game["info"]["basicData"];
    showPicture(get("cont_signIn_icon"), pictures["icon"]);
    showPicture(get("cont_signIn_bg_in"), pictures["showImage"]);
    get<Label>("txt_signIn_s").setText(format("${SIGNIN_DAY}", {day}));
    get<Label>("txt_signIn_bg_l").setText(words["name"].text());
    // The widgets are kept as well as handed to the list, so that their tips can be cleared later.
    get<gameui::ListViewPanel2>("lpl_signIn_m").fill(prizes, [this](gameui::UIBase& in, const Value& prize) {
        return rewards_.emplace_back(make<Widget_signInReward>(in, prize));
    });
}

void Widget_signIn::setCurSignIn() {
    get("s9_signIn_out").show();
}

void Widget_signIn::signInOpen(std::function<void()> opened) {
    action_->playAction("act_dieOut", [this, opened = std::move(opened)] {
        // The callback is copied into the inner step, which outlives this one.
        widen([this, opened] { action_->playAction("act_turnUp", opened); });
    });
}

void Widget_signIn::widen(std::function<void()> done) {
    // The starting sizes are read once, before anything moves; read within the steps, they would
    // already be changed and the blend would drift.
    const Size frame = get("s9_signIn_s").getSize(), window = get("s9_signIn_m").getSize();
    own(transition::interpolationTransition(
        rtAgent, 0.5,
        [this, frame, window](const transition::Mix& mix) {
            get("s9_signIn_s").setSize(mix(frame.width, 386), mix(frame.height, 332));
            get("s9_signIn_m").setSize(mix(window.width, 368), mix(window.height, 284));
        },
        std::move(done)));
}

// Calling this is harmless for prizes that show no tip, as each checks for itself.
void Widget_signIn::clearAllRewardTips() {
    for (const auto& reward : rewards_) reward->clearTips();
}
} // namespace practice
