/*
 * Shows a friend's newest line as a strip that rises, stays and falls. The phase allows one clip
 * at a time, and next_ holds at most one waiting friend. A message either starts the strip, sends
 * a showing one down, or waits for the end of the running clip, whose callback looks at next_ and
 * goes on from there.
 */
#include "game/player/widget_friendtalkingame.h"

#include "framework/gameui/plain_widgets.h"
#include "game/frame/action.h"
#include "game/frame/by_key.h"
#include "game/frame/data.h"
#include "game/general/config_head.h"
#include "game/session/net_friend.h"

using gameui::Label;

Widget_friendTalkInGame::Widget_friendTalkInGame(gameui::UIBase& father)
    : GameWidget("unit_friendTalk_game", father),
      action_(make<GameAction>("unit_friendTalk_game", symbols())) {
    setShown(false);
    // Who has a talk open sees it there, or by the red point afterwards.
    on(net<Net_friend>().evChatInGame, [this](const Value& who) {
        if (net<Net_friend>().getLookMsg().empty()) seriesFunc(who);
    });
    listen({{"btn_friendTalk_game_evTapped", [this] {
                 if (phase_ == Phase::showing) fall();
                 if (!net<Net_friend>().getChatList().empty()) openDialog("Dialog_chatFriend");
             }}});
}

// If B and C write while A's line is rising, C replaces B in next_; A's line falls as soon as it
// is up, and then C's rises.
void Widget_friendTalkInGame::seriesFunc(const Value& who) {
    next_ = who;
    if (phase_ == Phase::idle) rise();
    if (phase_ == Phase::showing) fall();
}

void Widget_friendTalkInGame::setChatAllInfo(const Value& who) {
    Config_head::getHeadData(who["head"], who["headImgUrl"])
        .createIcon(get("cont_friendTalk_head"), 0.5);
    get<Label>("txt_friendTalk_game_playerName").setPlainText(who["nickname"].text());
    get<Label>("txt_friendTalk_game_playerCondition").setPlainText(who["status"]["name"].text());
    const Value& lines = who["chatInfo"]["list"];
    auto& line = get<Label>("txt_friendTalk_game_playerTalk");
    // The list counts from 1, so its size is the key of the last line.
    line.setPlainText(lines[lines.size()]["text"].text());
    get("txt_friendTalk_game_more")
        .setVisible(line.getSize().width > get("cut_friendTalk_game").getSize().width);
}

void Widget_friendTalkInGame::rise() {
    // Emptying next_ here lets the later checks tell that somebody else has written since.
    setChatAllInfo(std::exchange(next_, {}));
    phase_ = Phase::rising;
    setShown(true);
    action_->playAction("act_friendTalk_game_in", [this] {
        phase_ = Phase::showing;
        // With another line waiting, the stay is skipped.
        if (next_.isTable()) return fall();
        const double stay = programData("game.game_numerica")["friendChatPopStayTime"].number();
        stay_ = rtAgent->after(stay, [this] { fall(); });
    });
}

void Widget_friendTalkInGame::fall() {
    // When a tap or a new line ends the stay early, the timer must not call fall again in a later
    // phase.
    stay_.cancel();
    phase_ = Phase::falling;
    action_->playAction("act_friendTalk_game_out", [this] {
        phase_ = Phase::idle;
        setShown(false);
        if (next_.isTable()) rise();
    });
}

void Widget_friendTalkInGame::setShown(bool isShown) {
    for (const char* part : {"btn_friendTalk_game", "cut_friendTalk_game"}) get(part).setVisible(isShown);
}
