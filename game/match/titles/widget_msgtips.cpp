/*
 * Shows one message at a time: it comes in, stays for its time and goes out, each step begun by
 * the end of the one before.
 */
#include "game/match/titles/widget_msgtips.h"

#include "game/frame/action.h"
#include "game/frame/data.h"

Widget_msgTips::Widget_msgTips(gameui::UIBase& father)
    : GameWidget("unit_gameMsg", father), action_(make<GameAction>("unit_gameMsg", symbols())) {
    hide();
}

void Widget_msgTips::tipsPlay(const std::string& id) {
    const Value& tip = GameConfig::readData("global.msgTips")[id];
    // Otherwise the old message's timer could end the new one.
    stay_.cancel();
    if (isShown_)
        action_->playAction("unit_gameMsg_out", [this, tip] { say(tip); });
    else
        say(tip);
}

void Widget_msgTips::say(const Value& tip) {
    isShown_ = true;
    get<gameui::Label>("txt_gameMsg").setText(tip["msg"].text());
    show();
    // The time counts from the end of the entrance.
    action_->playAction("unit_gameMsg_in", [this, time = tip["delayTime"].number(2)] {
        stay_ = rtAgent->after(time, [this] { tipsEnd(); });
    });
}

void Widget_msgTips::tipsEnd() {
    stay_.cancel();
    // The flag lets the exit play once, however often this is called.
    if (std::exchange(isShown_, false)) action_->playAction("unit_gameMsg_out", [this] { hide(); });
}
