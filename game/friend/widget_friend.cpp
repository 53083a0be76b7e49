/*
 * Fills one row of the friend list from a player record and turns taps on its buttons into events
 * that carry that record. setFriendInfo stores the record before anything else, because the
 * status, the buttons and the events all read the stored one. deleteFriendState changes the
 * buttons alone.
 */
#include "game/friend/widget_friend.h"

#include "framework/gameui/widgets.h"
#include "game/frame/pictures.h"
#include "game/general/config_head.h"
#include "game/session/friend_status.h"
#include "game/session/net_vipsystem.h"

#include <algorithm>

using gameui::Label;

Widget_friend::Widget_friend(gameui::UIBase& father, bool isInGame)
    : GameWidget("slt_friend", father), isInGame_(isInGame) {
    // The handlers read friend_ when the tap comes, so a row that has been given another record
    // sends the new one.
    listen({{"btn_friend_invite_evTapped", [this] { evInvite(friend_); }},
            {"btn_friendApply_ok_evTapped", [this] { evApplyAgree(friend_); }},
            {"btn_friendApply_no_evTapped", [this] { evApplyRefuse(friend_); }},
            {"btn_friend_information_evTapped", [this] { evLookInfo(friend_); }},
            {"btn_friend_talking_evTapped", [this] { evChat(friend_); }},
            {"btn_friend_delete_evTapped", [this] { evDelete(friend_); }}});
}

void Widget_friend::setFriendInfo(const Value& player) {
    friend_ = player;
    Config_head::getHeadData(player["head"], player["headImgUrl"])
        .createIcon(get("cont_slt_friend_icon"), headInFrame);
    get<Label>("txt_friend_desc").setPlainText(player["nickname"].text());
    if (player["vipLv"].truth())
        showPicture(get("cont_friend_icon_vip"), Net_vipSystem::getSmallVipIconByLv(player["vipLv"]));
    else
        hidePicture(get("cont_friend_icon_vip"));
    showStatus();
    showButtons();
    addRedPointAct(player["chatInfo"]["newNum"].whole());
}

void Widget_friend::showStatus() {
    const int number = friend_["status"]["number"].whole();
    // Applicants are taken out first, so the state and title belong to friends with a number above
    // 0; at 0 or below neither is seen.
    const bool applies = number == friendNumber::applies, isThere = !applies && number > 0;
    get("txt_friendApply_state").setVisible(applies);
    get("txt_friendApply_offLine").setVisible(number == friendNumber::offline);
    get("txt_friend_state").setVisible(isThere);
    get("txt_friend_title").setVisible(isThere);
    get<Label>("txt_friend_title").setPlainText(friend_["status"]["name"].text());
    get<gameui::Button>("btn_friend_talking").setEnabled(!applies);
    // Applicants stay bright whatever their status. Dimming is only a look: the talk button of a
    // dimmed friend remains enabled.
    rootNode().getNode()->setBrightness(applies || canTalkNow(friend_["status"]) ? 1 : 0.5);
}

void Widget_friend::showButtons() {
    // Answering and deleting exclude each other: an applicant keeps both answer buttons while the
    // list is deleting, and gets no delete button.
    const bool applies = friend_["status"]["number"].whole() == friendNumber::applies;
    get("btn_friendApply_ok").setVisible(applies);
    get("btn_friendApply_no").setVisible(applies);
    get("btn_friend_delete").setVisible(isDeleting_ && !applies);
    get("btn_friend_invite").setVisible(!isDeleting_ && !isInGame_ && canPlayNow(friend_["status"]));
}

void Widget_friend::addRedPointAct(int unread) {
    get("spi_friend_newMessage").setVisible(unread > 0);
    // Only the number stops at 99, so 120 unread messages read 99; at 0 the mark is hidden.
    get<Label>("fnt_friend_newMessage_num").setText(std::min(unread, 99));
}

void Widget_friend::deleteFriendState(bool isDeleting) {
    isDeleting_ = isDeleting;
    showButtons();
}
