/*
 * Plays a speech bubble through its round: it appears, stays for a time, disappears and then
 * reports that it has gone. The time to stay starts only when the entrance has ended. The two
 * bubbles differ in the keys and clips they hand to the shared base.
 */
#include "game/general/talk_bubble.h"

#include "game/frame/action.h"
#include "game/general/widgets.h"

TalkBubble::TalkBubble(const Names& names, gameui::UIBase& father)
    : GameWidget(names.key, father), names_(names), action_(make<GameAction>(names.key, symbols())) {
    hide();
}

void TalkBubble::showTips(const Value& tips, double seconds, std::function<void()> gone,
                          std::function<double()> speech) {
    // The timer of the text before would otherwise send the new one away too early. Its callback
    // is replaced uncalled.
    stay_.cancel();
    gone_ = std::move(gone);
    fillTip(symbols(), names_.frame, names_.text, Tip::of(tips));
    show();
    action_->playAction(names_.in, [this, seconds, speech = std::move(speech)] {
        // The voice begins here, with the bubble fully there, and its length takes the place of
        // `seconds`.
        stay_ = rtAgent->after(speech ? speech() : seconds, [this] { leave(); });
    });
}

void TalkBubble::leave() {
    action_->playAction(names_.out, [this] {
        hide();
        // gone_ is emptied before the call, so a callback that shows the next text can set a new
        // one without losing it.
        if (const auto gone = std::exchange(gone_, nullptr)) gone();
    });
}

void TalkBubble::setFontSize(double size) {
    get<gameui::Label>(names_.text).setFont(gameui::cacheTTF({}, size));
}

Widget_talkPlayer::Widget_talkPlayer(gameui::UIBase& father)
    : TalkBubble({"unit_talkPlayer", "s9_talkPlayer_bg", "txt_talkPlayer_content", "act_talkplayer_appear",
                  "act_talkplayer_disappear"},
                 father) {}

Widget_talkEnemy::Widget_talkEnemy(gameui::UIBase& father, bool isMirrored)
    : TalkBubble({"unit_talkEnemy", "s9_talkEnemy_bg", "txt_talkEnemy_content", "act_talkEnemy_appear",
                  "act_talkEnemy_disappear"},
                 father) {
    // A second mirroring makes the letters readable again; the frame stays mirrored.
    if (isMirrored) get(names_.text).setScale(-1, 1);
}
