#include "game/friend/logic_wechatbattle.h"

#include "engine/host/picturefile.h"
#include "engine/io/files.h"
#include "engine/view/display.h"
#include "framework/gameui/widgets.h"
#include "framework/log/log_manager.h"
#include "game/friend/dialog_wechatpk.h"
#include "game/friend/friend_battle.h"
#include "game/frame/functions.h"
#include "game/general/message_dialogs.h"
#include "game/session/net_friend.h"
#include "game/session/user_info.h"

void Logic_wechatBattle::start(const Args& args) {
    number_ = args[0].text();
    const auto board = openDialog<Dialog_wechaInvent>(number_);
    // Release closes the room; should that fail, it is gone already.
    on(board->evExit, [] { leaveThroughLoading("main"); });
    on(net<Net_friend>().evReceiveBattlePush, [this](const Value& guest) {
        if (std::exchange(isMeeting_, true)) return;
        startFriendBattle(guest["uid"].text(), bound([this] { isMeeting_ = false; }));
    });
    net<Net_friend>().setMyFriendStatus(Value::of({{"type", "wechatBattleMatch"}}));
}

// Whoever comes later would wait for nobody.
void Logic_wechatBattle::release() {
    net<Net_wechatBattle>().deleteRoom(number_);
    Logic::release();
}

namespace {
class Widget_wechatNum : public GameWidget {
  public:
    Widget_wechatNum(gameui::UIBase& father, char digit) : GameWidget("slt_wechat_num", father) {
        get<gameui::Label>("fnt_wechat_num").setPlainText(std::string(1, digit));
    }
};
} // namespace

Dialog_wechaInvent::Dialog_wechaInvent(const std::string& number)
    : GameDialog("pop_wechat_invent", {"pop_wechat_invent_in", "pop_wechat_invent_out"}) {
    constexpr int inRow = 6;
    const int count = static_cast<int>(number.size());
    const auto place = publicFuncs::itemPosFactory(count, inRow);
    for (int i = 1; i <= count; ++i) {
        const auto digit =
            make<Widget_wechatNum>(get("cont_wechat_invent_num"), number[static_cast<size_t>(i) - 1]);
        const Point at = place(i, digit->getSize().width, digit->getSize().height);
        digit->setPosition(at.x, at.y);
    }
    auto& title = get<gameui::Label>("txt_wechat_invent");
    title.setText(format(title.getText(), {userInfo().getNickname()}));
    listen({{"btn_wechat_invent_ok_evTapped", [this] { share(wxshareHelper::Scene::session); }},
            {"btn_wechat_invent_ok_1_evTapped", [this] { share(wxshareHelper::Scene::timeline); }},
            {"btn_wechat_invent_exit_evTapped", [this] { evExit(); }}});
}

// A picture of the whole screen, once the button has come up again.
void Dialog_wechaInvent::share(wxshareHelper::Scene scene) {
    rtAgent->nextTick([scene] {
        constexpr const char* file = "data://screenshot.jpeg";
        if (const std::string error = files::write(file, encodeJpeg(display().capture())); !error.empty())
            return print(Category::RES, Level::ERROR, file, ": ", error);
        // The whole of it, and the board for the thumbnail.
        const Size content = display().getContentSize();
        const double left = content.width / 2 - 248, top = content.height / 2 - 148;
        const Point corner = display().contentToScreen({left, top}),
                    end = display().contentToScreen({left + 500, top + 300});
        if (!wxshareHelper::sendImage(files::path(file), {corner.x, corner.y, end.x, end.y}, scene))
            openDialog<Dialog_pushTips>(Tip::of(Config_dialog::getErrTipsData("1006")));
    });
}
