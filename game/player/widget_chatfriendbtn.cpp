/*
 * Opens the friends dialog on a tap and switches between a still and a repeating clip as the badge
 * changes. The badge's watcher calls glow, which keeps the last state in isGlowing_.
 */
#include "game/player/widget_chatfriendbtn.h"

#include "framework/gameui/button.h"
#include "game/frame/action.h"
#include "game/frame/by_key.h"
#include "game/session/badges.h"

Widget_chatFriendBtn::Widget_chatFriendBtn(gameui::UIBase& father, const std::string& gameType)
    : GameWidget("unit_friendbtnFX", father), action_(make<GameAction>("unit_friendbtnFX", symbols())) {
    listen({{"btn_firends_1_evTapped", [gameType] { openDialog("Dialog_friend", {gameType}); }}});
    action_->playAction("unit_friendbtn_stay");
    badges().watch("friend", *this, [this](bool lit) { glow(lit); });
}

void Widget_chatFriendBtn::glow(bool lit) {
    // The same state reported again must not start the clip anew.
    if (std::exchange(isGlowing_, lit) == lit) return;
    if (lit)
        action_->repeatAction("unit_friendbtn_on");
    else
        action_->playAction("unit_friendbtn_stay");
}

void Widget_chatFriendBtn::setEnabled(bool enabled) {
    get<gameui::Button>("btn_firends_1").setEnabled(enabled);
}
