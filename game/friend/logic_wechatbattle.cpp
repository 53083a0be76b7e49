/*
 * Keeps the owner of a room at a table with an empty seat until a guest comes. start lays the
 * table, shows the number on a board and listens for the guest and for reconnections; a guest's
 * arrival leads to meet, a reconnection to a check of the room. number_ is the room that release
 * will close, so it has to change together with the board. The board also photographs the screen
 * and hands the picture on for sharing.
 */
#include "game/friend/logic_wechatbattle.h"

#include "engine/host/picturefile.h"
#include "engine/io/files.h"
#include "engine/view/display.h"
#include "engine/view/textkeys.h"
#include "framework/gameui/widgets.h"
#include "framework/log/log_manager.h"
#include "game/base/net_manager.h"
#include "game/frame/functions.h"
#include "game/friend/dialog_wechatpk.h"
#include "game/general/message_dialogs.h"
#include "game/match/logic_gamemenu.h"
#include "game/match/online/seats.h"
#include "game/match/scene_game.h"
#include "game/match/table/action_cue.h"
#include "game/match/table/logic_gameaim.h"
#include "game/match/table/logic_gametable.h"
#include "game/session/net_friend.h"
#include "game/session/user_info.h"

void Logic_wechatBattle::start(const Args& args) {
    layTable();
    showNumber(args[0].text());
    on(netManager().evOnReconnected, [this] { lookAfterRoom(); });
    on(net<Net_friend>().evReceiveBattlePush, [this](const Value& guest) {
        // A second push during a meeting is dropped. The flag is cleared when the callback of meet
        // is called, so that the next guest can be met.
        if (std::exchange(isMeeting_, true)) return;
        net<Net_friend>().meet(guest["uid"].text(), bound([this](const Value&) { isMeeting_ = false; }));
    });
    net<Net_friend>().setMyFriendStatus(Value::of({{"type", "wechatBattleMatch"}}));
}

void Logic_wechatBattle::layTable() {
    constexpr const char *skin = "10601001", *nobody = "12601025";
    scene_ = make<Scene_game>();
    scene_->tableLogic->setTableByID(skin);
    scene_->menuLogic->setBtIcon("club");
    scene_->cueAction->hide();
    scene_->aimLogic->hide();
    seatPlayer(*scene_);
    keepSeat(*scene_, Value::of({{"nickname", textkeys::replace("${ROOM_AWAITED}")}, {"head", nobody}}));
}

void Logic_wechatBattle::showNumber(const std::string& number) {
    number_ = number;
    // Taken away directly, not through evExit, which would lead back to the main screen.
    if (board_) board_->remove();
    board_ = openDialog<Dialog_wechaInvent>(number);
    // Release closes the room; should that fail, it is gone already.
    on(board_->evExit, [] { leaveThroughLoading("main"); });
}

// Who sends the number leaves the game for that, perhaps for longer than the room is kept.
void Logic_wechatBattle::lookAfterRoom() {
    net<Net_wechatBattle>().keepRoom(bound([this](const Value& error, const std::string& number) {
        // The same number means that the room is still there. After an error the old number stays
        // on the board. Only a different one is shown, with a tip, because the number already sent
        // no longer fits.
        if (error.truth() || number == number_) return;
        showNumber(number);
        openDialog("Dialog_pushTips", {"102034"});
    }));
}

// Whoever comes later would wait for nobody.
void Logic_wechatBattle::release() {
    // Runs on every way out, also when the match begins.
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
    // Places count from 1, the characters of the number from 0; hence the minus one below.
    const auto place = publicFuncs::itemPosFactory(count, inRow);
    for (int i = 1; i <= count; ++i) {
        const auto digit =
            make<Widget_wechatNum>(get("cont_wechat_invent_num"), number[static_cast<size_t>(i) - 1]);
        const Point at = place(i, digit->getSize().width, digit->getSize().height);
        digit->setPosition(at.x, at.y);
    }
    auto& title = get<gameui::Label>("txt_wechat_invent");
    // The label's own text is the pattern into which the nickname goes.
    title.setText(format(title.getText(), {userInfo().getNickname()}));
    listen({{"btn_wechat_invent_ok_evTapped", [this] { share(wxshareHelper::Scene::session); }},
            {"btn_wechat_invent_ok_1_evTapped", [this] { share(wxshareHelper::Scene::timeline); }},
            {"btn_wechat_invent_exit_evTapped", [this] { evExit(); }}});
}

// A picture of the whole screen, once the button has come up again.
void Dialog_wechaInvent::share(wxshareHelper::Scene scene) {
    // Only the scene is captured, not the dialog, so the board may be gone by the next tick.
    rtAgent->nextTick([scene] {
        constexpr const char* file = "data://screenshot.jpeg";
        // An error in writing ends it here with a log line and a tip, so no picture from an
        // earlier time is sent instead.
        if (const std::string error = files::write(file, encodeJpeg(display().photograph())); !error.empty()) {
            print(Category::RES, Level::ERROR, file, ": ", error);
            openDialog<Dialog_pushTips>(Tip{format("${WECHAT_UNSHARED}", {}), 560, 64});
            return;
        }
        // The whole of it, and the board for the thumbnail.
        const Size content = display().getContentSize();
        // The cut is 500 by 300 around the middle. For a content of 1280 by 720 it runs from 392,
        // 212 to 892, 512; contentToScreen then turns the corners into the screen's measure.
        const double left = content.width / 2 - 248, top = content.height / 2 - 148;
        const Point corner = display().contentToScreen({left, top}),
                    end = display().contentToScreen({left + 500, top + 300});
        wxshareHelper::sendImage(files::path(file), {corner.x, corner.y, end.x, end.y}, scene, [] {
            openDialog<Dialog_pushTips>(Tip::of(Config_dialog::getErrTipsData("1006")));
        });
    });
}
