/*
 * Shows the talk with one friend and sends what the player types. The constructor fills in the
 * friend's head, name and status and the lines so far; events of Net_friend then bring new lines
 * and changes of status. The text field exists only between onShown and closeField, so whatever
 * answers later has to check it. The talk and the unsent draft are kept in Net_friend's record of
 * the friend, not in the dialog.
 */
#include "game/friend/dialog_chatfriend.h"

#include "framework/gameui/widgets.h"
#include "game/base/text_view.h"
#include "game/general/config_head.h"
#include "game/session/friend_status.h"
#include "game/session/net_friend.h"

using gameui::Label;

// An empty text when nobody is waiting.
static std::string longestWaiting() {
    const Net_friend::Friends& waiting = net<Net_friend>().getChatList();
    return waiting.empty() ? "" : waiting.front()["uid"].text();
}

Dialog_chatFriend::Dialog_chatFriend(const Args& args)
    : GameDialog("pop_friendTalk", {"friendTalk_in", "friendTalk_out"}),
      uid_(args[0].text(longestWaiting())) {
    listen({{"btn_pop_friend_close_evTapped", [this] { dialogHide(); }},
            {"btn_friendTalk_send_evTapped", [this] { send(); }}});
    Net_friend& friends = net<Net_friend>();
    showWho(friends.getFriend(uid_));
    addLines();
    on(friends.evChat, [this](const Value& who) {
        if (who["uid"].text() == uid_) addLines();
    });
    on(friends.evStatusForSendBtn, [this](const std::string& uid, const Value& status) {
        if (uid == uid_) showStatus(status);
    });
    // Also when that is no friend any more.
    on(friends.evRefresh,
       [this](const Net_friend::Friends&) { showStatus(net<Net_friend>().getFriend(uid_)["status"]); });
}

void Dialog_chatFriend::showWho(const Value& who) {
    Config_head::getHeadData(who["head"], who["headImgUrl"])
        .createIcon(get("cont_slt_friendTalk_icon"), headInFrame);
    get("spi_friendTalk_icon_isVip").setVisible(who["vipLv"].truth());
    get<Label>("txt_friendTalk_titleName").setPlainText(who["nickname"].text());
    showStatus(who["status"]);
}

// Called with the friend's record at first, then by both status events, so the labels and the send
// button change together.
void Dialog_chatFriend::showStatus(const Value& status) {
    const bool isThere = status["number"].whole() > friendNumber::offline;
    get("txt_friendTalk_ing_0").setVisible(isThere);
    get("txt_friendTalk_ing").setVisible(isThere);
    get("txt_friendTalk_ing_1").setVisible(!isThere);
    get<Label>("txt_friendTalk_ing").setPlainText(status["name"].text());
    get<gameui::Button>("btn_friendTalk_send").setEnabled(canTalkNow(status));
}

void Dialog_chatFriend::addLines() {
    const Value lines = net<Net_friend>().getFriend(uid_)["chatInfo"]["list"];
    auto& list = get<gameui::ListViewPanel2>("scr_friendTalk_talking");
    const double width = list.UIBase::getSize().width;
    while (shown_ < lines.size())
        list.addItem(make<Widget_chatText>(list.container(), lines[++shown_], width));
    list.setContainerPosition(shown_);
}

void Dialog_chatFriend::onShown() {
    constexpr double besideIt = 234; // the button, and the gaps
    const double width = get("s9_friendTalk_talking_is_01").getSize().width - besideIt;
    field_ = displayTextView(*get("cont_friendTalk_talking_input").getNode(), width, 64);
    field_->setText(net<Net_friend>().getFriend(uid_)["chatInfo"]["draft"].text());
    net<Net_friend>().setLookMsg(uid_);
}

// What was typed is there again the next time: a friend's call may have closed the chat.
void Dialog_chatFriend::closeField() {
    // Both onHiding and release come here; the exchange leaves nothing for the second call to do.
    const TextViewPtr gone = std::exchange(field_, nullptr);
    if (!gone) return;
    // Somebody who is no friend any more has no record to keep a draft in.
    if (const Value who = net<Net_friend>().getFriend(uid_); who.isTable())
        who["chatInfo"].set("draft", gone->getText());
    gone->remove();
}

void Dialog_chatFriend::release() {
    closeField();
    // Another talk may have put its own uid there since; that one must stay.
    if (net<Net_friend>().getLookMsg() == uid_) net<Net_friend>().setLookMsg("");
    GameDialog::release();
}

void Dialog_chatFriend::send() {
    // The text is tested first: an empty one must not set isSending_, for no answer would come to
    // clear it.
    if (typedIn(field_).empty() || std::exchange(isSending_, true)) return;
    net<Net_friend>().friendChat(uid_, field_->getText(), bound([this](const Value& error, const Value&) {
                                     isSending_ = false;
                                     // After an error the text stays, to be sent again. The field
                                     // may have been closed before the answer.
                                     if (!error.truth() && field_) field_->setText("");
                                 }));
}

Widget_chatText::Widget_chatText(gameui::UIBase& father, const Value& line, double width)
    : GameWidget("slt_friendTalk", father) {
    constexpr int me = 1;
    constexpr Color mine{1, 151 / 255.0, 29 / 255.0};
    auto& text = get<Label>("txt_friendTalk");
    // The width limit comes before the text, since the height read below depends on how the lines
    // break.
    text.setMaxWidth(width);
    text.setPlainText(line["text"].text());
    if (line["role"].whole() == me) text.getNode()->setMaskColor(mine);
    setSize(width, text.getSize().height + 10);
}
