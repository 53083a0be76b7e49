/*
 * Lists friends and applicants, and starts what can be done with them: chatting, inviting, adding
 * and deleting. Net_friend holds the records; its events lead to refresh, which takes the list
 * anew and moves the existing rows to their new places. Rows only report taps, which makeRow ties
 * to requests or further dialogs. An invitation opens a waiting box that ends by an answer, by the
 * player or after a minute. The second dialog sends a request to a player by name.
 */
#include "game/friend/dialog_friend.h"

#include "engine/view/textkeys.h"
#include "framework/gameui/widgets.h"
#include "game/base/text_view.h"
#include "game/friend/dialog_wechatpk.h"
#include "game/friend/widget_friend.h"
#include "game/general/message_dialogs.h"
#include "game/session/friend_status.h"

#include <algorithm>

using gameui::Label;

static constexpr double patience = 60; // seconds that an invitation is open

Dialog_friend::Dialog_friend(const Args& args)
    : GameDialog("pop_friend", {"friend_in", "friend_out"}), isInGame_(args[0].text() == "inGame"),
      friends_(net<Net_friend>()) {
    get("btn_friend_wechat").setVisible(!isInGame_);
    // Adding somebody ends the deleting mode first.
    const auto add = [this](const std::string& nickname) {
        setDeleting(false);
        openDialog<Dialog_friendAdd>(nickname);
    };
    // The checkbox works the other way round: on is the ordinary state, off means deleting.
    listen({{"btn_pop_friend_close_evTapped", [this] { dialogHide(); }},
            {"btn_friend_lastPlayer_evTapped", [this, add] { add(lastPlayer_); }},
            {"btn_friend_addPlayer_evTapped", [add] { add(""); }},
            {"btn_friend_wechat_evTapped", [] { openDialog<Dialog_wechatPK>(); }},
            {"ckb_friend_deletePlayer_evOn", [this] { setDeleting(false); }},
            {"ckb_friend_deletePlayer_evOff", [this] { setDeleting(true); }}});
    // Places count from 1, list_ from 0. A row that is handed back is used again for another
    // friend, so both the record and the deleting state are set each time.
    get<gameui::ListViewEx>("ver_friend_list").getItem = [this](gameui::UIBase& father,
                                                                const gameui::ListItem& old, int place) {
        const gameui::ListItem row = old ? old : gameui::ListItem(makeRow(father));
        row.as<Widget_friend>().setFriendInfo(list_[static_cast<size_t>(place) - 1]);
        row.as<Widget_friend>().deleteFriendState(isDeleting_);
        return row;
    };
    follow();
    refresh();
    // The name comes later than the first refresh, so the part for the last opponent is brought up
    // to date again here.
    friends_.getLastPvpPlayer(bound([this](const Value&, const Value& player) {
        lastPlayer_ = player["nickname"].text();
        showLastPlayer();
    }));
}

void Dialog_friend::follow() {
    // Many may move at once.
    on(friends_.evRefresh, [this](const Net_friend::Friends&) {
        // The first event of a burst orders one refresh for the next tick; those after it find
        // isRefreshing_ set and add nothing. refresh clears the flag.
        if (!std::exchange(isRefreshing_, true)) rtAgent->nextTick([this] { refresh(); });
    });
    // A message changes only one number, so the list isn't filled anew. The count goes into the
    // record, for rows made later, and into the row that shows this friend now, if there is one.
    on(friends_.evOneNewMsg, [this](int unread, const std::string& uid) {
        for (Value& one : list_)
            if (one["uid"].text() == uid) one["chatInfo"].set("newNum", unread);
        for (const auto& [place, row] : get<gameui::ListViewEx>("ver_friend_list").items())
            if (row.as<Widget_friend>().uid() == uid) row.as<Widget_friend>().addRedPointAct(unread);
    });
    on(friends_.evReceiveAgreeBattle, [this](const Value& other) {
        // The box stays while the two are being brought together, and closes if the callback of
        // meet is called.
        friends_.meet(other["uid"].text(), bound([this](const Value&) { stopWaiting(); }));
    });
    on(friends_.evReceiveApplyOffLine, [this] { stopWaiting(); });
    on(friends_.evReceiverefusalBattle, [this](const Value&) {
        // A refusal leaves the box open with another text. When it has been closed already, lock
        // gives null and nothing happens.
        if (const auto box = waiting_.lock())
            box->refreshContent(Config_dialog::getSingleDialogData("401002"));
    });
}

void Dialog_friend::stopWaiting() {
    if (const auto box = waiting_.lock()) box->dialogHide();
}

// Whoever is invited would come to an empty table.
void Dialog_friend::release() {
    if (const auto box = waiting_.lock()) box->remove();
    // Cancelled even without a box: the request may have gone out while its answer, which opens
    // the box, is still to come.
    friends_.cancelFriendBattle();
    GameDialog::release();
}

// Friends move all the time: their rows go with them, so that a finger that is on one meets nobody else.
void Dialog_friend::refresh() {
    // Cleared before the list is read, so that a later change orders a new refresh.
    isRefreshing_ = false;
    list_ = friends_.getList();
    showCount();
    auto& list = get<gameui::ListViewEx>("ver_friend_list");
    list.setVisible(!list_.empty());
    // For each old row refill can ask where its friend is now; 0 says that he is no longer listed.
    list.refill(static_cast<int>(list_.size()),
                [this](const gameui::ListItem& row) { return placeOf(row.as<Widget_friend>().uid()); });
    showLastPlayer();
}

// The place counted from 1, as the list view has it: the record at index 2 gives 3, an unknown uid
// 0.
int Dialog_friend::placeOf(const std::string& uid) const {
    const auto found =
        std::find_if(list_.begin(), list_.end(), [&](const Value& one) { return one["uid"].text() == uid; });
    return found == list_.end() ? 0 : static_cast<int>(found - list_.begin()) + 1;
}

// Applicants are in the list but count as no friends. With one applicant, one friend offline and
// two above offline the label reads 2/3.
void Dialog_friend::showCount() {
    int all = 0, here = 0;
    for (const Value& one : list_) {
        const int number = one["status"]["number"].whole();
        all += number != friendNumber::applies;
        here += number != friendNumber::applies && number > friendNumber::offline;
    }
    get<Label>("fnt_friend_num").setText(std::to_string(here) + "/" + std::to_string(all));
    get("txt_friend_null").setVisible(list_.empty());
    get("ckb_friend_deletePlayer").setVisible(all > 0);
    // The checkbox has just been hidden, so the player couldn't end the deleting mode by it any
    // more.
    if (all == 0 && isDeleting_) setDeleting(false);
}

std::shared_ptr<Widget_friend> Dialog_friend::makeRow(gameui::UIBase& father) {
    // The handlers take the record that the row passes with the event, not one from the time the
    // row was made: a row shows different friends in turn.
    const auto row = make<Widget_friend>(father, isInGame_);
    on(row->evApplyAgree, [this](const Value& one) { friends_.agreeApplyFriend(one["uid"].text()); });
    on(row->evApplyRefuse, [this](const Value& one) { friends_.refuseApplyFriend(one["uid"].text()); });
    on(row->evDelete, [this](const Value& one) { askToRemove(one["uid"].text()); });
    on(row->evLookInfo, [this](const Value& one) {
        friends_.getFriendInfo(one["uid"].text(), bound([](const Value& error, const Value& card) {
                                   if (!error.truth()) openDialog("Dialog_enemyInfo", {card});
                               }));
    });
    on(row->evChat, [](const Value& one) { openDialog("Dialog_chatFriend", {one["uid"]}); });
    on(row->evInvite, [this](const Value& one) { invite(one); });
    return row;
}

void Dialog_friend::setDeleting(bool isDeleting) {
    isDeleting_ = isDeleting;
    // Also called from code, not only by a tap, so the checkbox has to follow; on stands for not
    // deleting.
    get<gameui::Switch>("ckb_friend_deletePlayer").setState(!isDeleting);
    for (const auto& [place, row] : get<gameui::ListViewEx>("ver_friend_list").items())
        row.as<Widget_friend>().deleteFriendState(isDeleting);
}

// Only to be added: a friend isn't offered.
void Dialog_friend::showLastPlayer() {
    // Compared by nickname, since no more is kept of the last opponent. An applicant doesn't count
    // as a friend here, so he can still be offered.
    const bool isFriend = std::any_of(list_.begin(), list_.end(), [this](const Value& one) {
        return one["status"]["number"].whole() != friendNumber::applies &&
               one["nickname"].text() == lastPlayer_;
    });
    get<Label>("txt_friend_lastPlayer_name").setPlainText(lastPlayer_);
    for (const char* part : {"btn_friend_lastPlayer", "area_friend_lastPlayer"})
        get(part).setVisible(!lastPlayer_.empty() && !isFriend);
}

void Dialog_friend::askToRemove(const std::string& uid) {
    const auto question = openDialog<Dialog_frameIcon>(Config_dialog::getFrameDialogData("301017"));
    on(question->evClose, [this, uid](bool confirmed) {
        // Without a yes the deleting mode goes on and another friend can be picked.
        if (!confirmed) return;
        setDeleting(false);
        friends_.deleteFriend(uid);
    });
}

void Dialog_friend::invite(const Value& player) {
    friends_.applyFriendsBattle(player["uid"].text(), bound([this, player](const Value& error, const Value&) {
                                    // The box opens only once the request has gone through; after
                                    // an error there is nothing to wait for.
                                    if (error.truth()) return;
                                    const auto box = openDialog<Dialog_singleFrame>(
                                        Config_dialog::getSingleDialogData("401001"), true);
                                    box->withEnemyName(player["nickname"].text());
                                    // Held weakly: the box may close by itself, and the events in
                                    // follow then find nothing.
                                    waiting_ = box;
                                    on(box->evClose, [this](bool) { friends_.cancelFriendBattle(); });
                                    // The timer belongs to the box's own agent, so it can hold a
                                    // plain pointer to the box. A shared one would let the box's
                                    // timer keep the box alive.
                                    box->rtAgent->after(patience, [this, box = box.get()] {
                                        // When there was nothing left to cancel, the box keeps its
                                        // text; otherwise it changes to the one that a refusal
                                        // shows.
                                        if (!friends_.cancelFriendBattle()) return;
                                        box->refreshContent(Config_dialog::getSingleDialogData("401002"));
                                    });
                                }));
}

Dialog_friendAdd::Dialog_friendAdd(const std::string& nickname)
    : GameDialog("pop_friendAdd", {"friendAdd_in", "friendAdd_out"}), nickname_(nickname) {
    listen({{"btn_friendAdd_close_evTapped", [this] { dialogHide(); }},
            {"btn_friendAdd_confirm_evTapped", [this] {
                 // The dialog closes on either outcome; only success brings the tip.
                 const auto answered = bound([this](const Value& error, const Value&) {
                     if (!error.truth())
                         openDialog<Dialog_pushTips>(Config_dialog::getPushTipsData("101018"));
                     dialogHide();
                 });
                 net<Net_friend>().applyFriend(typedIn(field_), answered);
             }}});
}

void Dialog_friendAdd::onShown() {
    field_ = displayTextView(*get("nod_friendAdd_name").getNode(), 460, 64);
    field_->setHint(textkeys::replace("${FRIEND_NAME_HINT}"));
    field_->setText(nickname_);
}

// Reached from onHiding and again from release; the second time the pointer is null already.
void Dialog_friendAdd::closeField() {
    if (const TextViewPtr gone = std::exchange(field_, nullptr)) gone->remove();
}

void Dialog_friendAdd::release() {
    closeField();
    GameDialog::release();
}
