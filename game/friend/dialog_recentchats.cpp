/*
 * Lists the friends with whom there are lines of talk, and opens the talk of the one tapped. Each
 * event of Net_friend leads to refresh, which takes the whole list again, drops those without
 * lines and moves the rows. The switch on a row shows whether its talk is open, and open_ alone
 * decides that.
 */
#include "game/friend/dialog_recentchats.h"

#include "framework/gameui/widgets.h"
#include "game/general/config_head.h"

#include <algorithm>

Dialog_recentChats::Dialog_recentChats()
    : GameDialog("pop_recentChats", {"recentChats_in", "recentChats_out"}) {
    listen({{"btn_recentChats_close_evTapped", [this] { dialogHide(); }}});
    get<gameui::ListViewEx>("ver_recentChats").getItem = [this](gameui::UIBase& father,
                                                                const gameui::ListItem& old, int place) {
        const gameui::ListItem row = old ? old : gameui::ListItem(addRow(father));
        row.as<Widget_chatFriend>().update(list_[static_cast<size_t>(place) - 1]);
        // A tap flips the switch by itself, so its state is set from open_ whenever the row is
        // filled.
        row.as<Widget_chatFriend>().getSwitch().setState(row.as<Widget_chatFriend>().uid() == open_);
        return row;
    };
    Net_friend& friends = net<Net_friend>();
    on(friends.evRefresh, [this](const Net_friend::Friends&) { refresh(); });
    on(friends.evChat, [this](const Value&) { refresh(); });
    on(friends.evOneNewMsg, [this](int, const std::string&) { refresh(); });
    refresh();
}

void Dialog_recentChats::refresh() {
    list_ = net<Net_friend>().getList();
    std::erase_if(list_, [](const Value& one) { return one["chatInfo"]["list"].size() == 0; });
    get("txt_recentChats_null").setVisible(list_.empty());
    get<gameui::ListViewEx>("ver_recentChats")
        .refill(static_cast<int>(list_.size()), [this](const gameui::ListItem& row) {
            // The row's new place, counted from 1, or 0 when its friend has dropped out.
            const auto found = std::find_if(list_.begin(), list_.end(), [&](const Value& one) {
                return one["uid"].text() == row.as<Widget_chatFriend>().uid();
            });
            return found == list_.end() ? 0 : static_cast<int>(found - list_.begin()) + 1;
        });
}

std::shared_ptr<Widget_chatFriend> Dialog_recentChats::addRow(gameui::UIBase& father) {
    const auto row = make<Widget_chatFriend>(father);
    // The uid is read at the tap, because the row may show somebody else by then. The plain
    // pointer keeps the handler from owning the row.
    on(row->evTapped, [this, row = row.get()] { talk(row->uid()); });
    return row;
}

void Dialog_recentChats::talk(const std::string& uid) {
    // Set before refresh, so that the row is switched on while the talk lies above; the callback
    // clears it and fills the rows again.
    open_ = uid;
    refresh();
    openDialog("Dialog_chatFriend", {uid}, bound([this] {
                   open_.clear();
                   refresh();
               }));
}

Widget_chatFriend::Widget_chatFriend(gameui::UIBase& father) : GameWidget("slt_friendList", father) {
    // On and off both count as a tap: which of them comes depends only on how the switch stood.
    listen(
        {{"ckb_friendList_evOn", [this] { evTapped(); }}, {"ckb_friendList_evOff", [this] { evTapped(); }}});
}

void Widget_chatFriend::update(const Value& player) {
    uid_ = player["uid"].text();
    Config_head::getHeadData(player["head"], player["headImgUrl"])
        .createIcon(get("cont_friendList_head"), headInFrame);
    get<gameui::Label>("txt_friendList_name").setPlainText(player["nickname"].text());
    get("spi_friendList_icon_isVip").setVisible(player["vipLv"].truth());
    const int unread = player["chatInfo"]["newNum"].whole();
    get("spi_friendList_talk").setVisible(unread > 0);
    // The number stops at 99, so 150 unread show as 99; at 0 it is hidden with its bubble.
    get<gameui::Label>("fnt_friendList_talk").setText(std::min(unread, 99));
}
