/*
 * Keeps the friends, the applications and the unread chats in step with the server, from the
 * replies to the player's own requests and from what it pushes. Both ways lead through the same
 * helpers, such as addFriend, addApply and wrote, and tellChange then sets the badges and hands
 * out copies. The records are shared: those in chatList_ are the very ones of friendList_, so a
 * change made through either shows in both, and who leaves the friends has to leave the chats too.
 * After a lost connection catchUp compares everything anew.
 */
#include "game/session/net_friend.h"

#include "game/base/net_manager.h"
#include "game/rules/friends.h"
#include "game/session/badges.h"
#include "game/session/booked.h"
#include "game/session/friend_status.h"

#include <algorithm>
#include <cassert>

namespace {
enum Role { me = 1, other = 2 };

Value withUid(const std::string& uid) {
    return Value::of({{"uid", uid}});
}

auto place(Net_friend::Friends& all, const std::string& uid) {
    return std::find_if(all.begin(), all.end(), [&](const Value& one) { return one["uid"].text() == uid; });
}

void removeFrom(Net_friend::Friends& all, const std::string& uid) {
    if (const auto found = place(all, uid); found != all.end()) all.erase(found);
}

// Anything but a table, such as the data of a failed reply, gives an empty list, so callers can
// loop over it without looking at the error first.
std::vector<Value> recordsIn(const Value& records) {
    return records.isTable() ? records.table()->list() : std::vector<Value>();
}
} // namespace

Net_friend::Net_friend() {
    on(netManager().evOnReconnected, [this] { catchUp(); });
    followFriends();
    followInvitations();
}

void Net_friend::followFriends() {
    onPush("friend.pushApplyFriend", [this](const Value& message) {
        addApply(message["data"]);
        tellChange();
    });
    onPush("friend.pushAgreeFriend", [this](const Value& message) {
        const Value& record = message["data"];
        if (record["uid"].text().empty()) return;
        sendQuietly(nullptr, "friend.agreeFriendSubscribe", withUid(record["uid"].text()));
        // Until news of the friend comes, they are taken to be in the lobby. It has to be set
        // before addFriend, which works out the status's number from it.
        record.set("status", Value::of({{"type", "main"}}));
        removeApply(record["uid"].text()); // both may have asked
        addFriend(record);
        sortFriends();
        setMyFriendStatus(status_);
        tellChange();
    });
    onPush("friend.pushDeleteFriend", [this](const Value& message) {
        const std::string uid = message["data"]["uid"].text();
        sendQuietly(nullptr, "friend.removeFriendSubscribe", withUid(uid));
        removeFrom(friendList_, uid);
        removeFrom(chatList_, uid);
        takenBack(uid);
        // A friend who was invited and ends the friendship has refused as well: the invitation is
        // closed before the listeners hear of it.
        if (uid == invited_) {
            endInvitation(invited_, uid);
            evReceiverefusalBattle(message["data"]);
        }
        tellChange();
    });
    onPush("friend.pushStatusFriend", [this](const Value& message) { moved(message["data"]); });
    onPush("friend.initFriendStatus", [this](const Value&) { setMyFriendStatus(status_); });
    // Lines that may have been lost with the connection come again.
    onPush("friend.pushChatFriend", [this](const Value& message) {
        const Value& line = message["data"];
        if (line["number"].isNothing() || heard_.insert(line["number"].number()).second)
            wrote(line["uid"].text(), line["chat"].text(), other);
    });
}

// While the line was gone the server may have taken this player for offline, and what friends did went unheard.
void Net_friend::catchUp() {
    if (netManager().sid.empty()) return; // not in the game yet
    setMyFriendStatus(status_);
    sendQuietly(
        [this](const Value& error, const Value& reply) {
            // The data of a failed reply has no records, and going on would erase all friends as
            // if they had left.
            if (error.truth()) return;
            const std::vector<Value> records = recordsIn(reply["data"]);
            // Who isn't in the reply is no friend any more. That holds only for a whole list,
            // which is why this asks with a count of 0 and updateFriendList with the number
            // already known.
            for (Friends* list : {&friendList_, &chatList_})
                std::erase_if(*list, [&](const Value& known) {
                    return std::none_of(records.begin(), records.end(),
                                        [&](const Value& one) { return one["uid"] == known["uid"]; });
                });
            // Known friends are updated where they are, so their talk outlives the reconnection.
            for (const Value& record : records) addFriend(record);
            sortFriends();
            tellChange();
            // Who has called and does something else by now has taken it back, unheard.
            if (!inviter_.empty() && getFriend(inviter_)["status"]["type"].text() != arranging)
                takenBack(std::string(inviter_));
        },
        "friend.getList", Value::of({{"count", 0}}));
    sendQuietly(
        [this](const Value& error, const Value& reply) {
            if (error.truth()) return;
            // Emptied first, so that applications the server no longer lists disappear. As above,
            // an error must not get this far.
            applyList_.clear();
            for (const Value& record : recordsIn(reply["data"])) addApply(record);
            tellChange();
        },
        "friend.getApplyList");
}

// The list.

void Net_friend::updateFriendList(Callback callback) {
    sendRequest(
        [this, callback = std::move(callback)](const Value& error, const Value& reply) {
            // After an error there are no records and the lists stay as they are; the callback is
            // told of it. It is called without a check, so one must be given.
            for (const Value& record : recordsIn(reply["data"])) addFriend(record);
            sortFriends();
            // evRefresh isn't raised here: the caller reads the new list with getList.
            callback(error, {});
        },
        "friend.getList", Value::of({{"count", friendList_.size()}}));
}

void Net_friend::updateApplyList(Callback callback) {
    sendRequest(
        [this, callback = std::move(callback)](const Value& error, const Value& reply) {
            for (const Value& record : recordsIn(reply["data"])) addApply(record);
            updateBadges();
            callback(error, {});
        },
        "friend.getApplyList");
}

// Who is there already keeps the talk, and the place in chatList_.
void Net_friend::addFriend(const Value& record) {
    if (record["uid"].text().empty()) return;
    // This writes into the caller's record. sortFriends needs the number that friendStatus adds.
    record.set("status", friendStatus(record["status"]));
    if (const auto known = place(friendList_, record["uid"].text()); known != friendList_.end()) {
        // The fields are copied into the known record, which isn't replaced: chatList_ may hold
        // the same one, and its `chatInfo` has to stay.
        for (const Value::Field& field : record.table()->fields()) known->set(field.key, field.value);
        return;
    }
    // wrote adds lines to this list without looking whether it is there, so each new friend must
    // start with an empty one.
    record.set("chatInfo", Value::of({{"list", Value::of()}, {"newNum", 0}}));
    friendList_.push_back(record);
}

void Net_friend::addApply(const Value& record) {
    if (record["uid"].text().empty()) return;
    record.set("status", Value::of({{"number", friendNumber::applies}}));
    const auto known = place(applyList_, record["uid"].text());
    // Who asks again gets the newer record in the old place, and no second entry.
    if (known != applyList_.end())
        *known = record;
    else
        applyList_.push_back(record);
    // At most one is added at a time, so dropping the one in front, the oldest, is enough to keep
    // the limit.
    if (applyList_.size() > mostApplies) applyList_.erase(applyList_.begin());
}

void Net_friend::sortFriends() {
    // Higher numbers come first, and equal ones keep their order, so friends don't jump about at
    // each refresh: 2, 5, 2 becomes 5, 2, 2 with both 2s as they stood.
    std::stable_sort(friendList_.begin(), friendList_.end(), [](const Value& a, const Value& b) {
        return a["status"]["number"].number() > b["status"]["number"].number();
    });
}

void Net_friend::tellChange() {
    updateBadges();
    // getList clones every record, which is spared when nobody listens.
    if (!evRefresh.empty()) evRefresh(getList());
}

void Net_friend::updateBadges() const {
    badges().set("friend.apply", !applyList_.empty());
    // Any open chat puts this badge out, even if another friend's lines are still unread.
    badges().set("friend.chat", !chatList_.empty() && lookingAt_.empty());
}

Net_friend::Friends Net_friend::getList() const {
    Friends all;
    all.reserve(applyList_.size() + friendList_.size());
    for (const Friends* list : {&applyList_, &friendList_})
        for (const Value& one : *list) all.push_back(one.clone());
    return all;
}

Value Net_friend::getFriend(const std::string& uid) const {
    // The record is the list's own and no copy: wrote and setLookMsg change the friend through it.
    // Who is to get something of their own uses getList.
    for (const Value& one : friendList_)
        if (one["uid"].text() == uid) return one;
    return {};
}

void Net_friend::applyFriend(const std::string& nickname, Callback callback) {
    sendRequest(dataTo(std::move(callback)), "friend.applyFriend", Value::of({{"nickname", nickname}}));
}

void Net_friend::agreeApplyFriend(const std::string& uid) {
    sendRequest(
        [this, uid](const Value& error, const Value& reply) {
            // The application stays in the list until the server has agreed, so the player can try
            // again after an error.
            if (error.truth()) return;
            removeApply(uid);
            if (reply["data"].isTable()) addFriend(reply["data"]);
            sortFriends();
            setMyFriendStatus(status_); // the new friend takes the player to be in the lobby
            tellChange();
        },
        "friend.agreeFriend", withUid(uid));
}

void Net_friend::refuseApplyFriend(const std::string& uid) {
    sendRequest(
        [this, uid](const Value& error, const Value&) {
            if (error.truth()) return;
            removeApply(uid);
            tellChange();
        },
        "friend.refusalApplyFriend", withUid(uid));
}

void Net_friend::removeApply(const std::string& uid) {
    removeFrom(applyList_, uid);
}

void Net_friend::deleteFriend(const std::string& uid) {
    sendRequest(
        [this, uid](const Value& error, const Value&) {
            if (error.truth()) return;
            removeFrom(friendList_, uid);
            // Left in chatList_, the friend would keep the chat badge lit, with no chat to open
            // that could put it out.
            removeFrom(chatList_, uid);
            tellChange();
        },
        "friend.deleteFriend", withUid(uid));
}

void Net_friend::getFriendInfo(const std::string& uid, Callback callback) {
    sendRequest(dataTo(std::move(callback)), "friend.getFriendInfo", withUid(uid));
}

void Net_friend::getLastPvpPlayer(Callback callback) {
    sendQuietly(dataTo(std::move(callback)), "friend.getLastPvpPlayer");
}

// Where everybody is.

void Net_friend::setMyFriendStatus(const Value& status) {
    assert(isFriendStatus(status["type"].text()));
    // Kept so that it can be sent again, after a reconnection, to a new friend or when the server
    // asks for it.
    status_ = status;
    sendQuietly(nullptr, "friend.statusFriend", status);
}

void Net_friend::moved(const Value& news) {
    const std::string& uid = news["uid"].text();
    const Value status = friendStatus(news);
    // An empty uid has to be ruled out, because inviter_ and invited_ are empty while no
    // invitation is open and would match it. This comes before the search among the friends, so an
    // invitation ends even if its player isn't listed.
    if (status["number"].whole() == friendNumber::offline && !uid.empty()) {
        if (uid == inviter_) {
            sendQuietly(nullptr, "friend.refusalFriendBattle", withUid(uid));
            endInvitation(inviter_, uid);
            evReceiveIsApplyOffLine();
        }
        if (uid == invited_) {
            cancelFriendBattle();
            evReceiveApplyOffLine();
        }
    }
    const auto known = place(friendList_, uid);
    // News of somebody who isn't a friend ends here, with nothing to sort or show.
    if (known == friendList_.end()) return;
    known->set("status", status);
    evStatusForSendBtn(uid, status);
    sortFriends();
    tellChange();
}

// Talk.

void Net_friend::friendChat(const std::string& uid, const std::string& text, Callback callback) {
    sendRequest(
        [this, uid, callback = std::move(callback)](const Value& error, const Value& reply) {
            // What is kept is the text that the server gives back, and only once it has accepted
            // the line.
            if (!error.truth()) wrote(uid, reply["data"]["chat"].text(), me);
            if (callback) callback(error, reply["data"]);
        },
        "friend.chatFriend", Value::of({{"uid", uid}, {"chat", text}}));
}

void Net_friend::wrote(const std::string& uid, const std::string& text, int role) {
    const Value one = getFriend(uid);
    if (!one.isTable()) return;
    const Value& chat = one["chatInfo"];
    chat["list"].add(Value::of({{"text", text}, {"role", role}}));
    // The draft goes only if it is still this very line. What the player has typed since then
    // stays.
    if (role == me && chat["draft"].text() == text) chat.set("draft", "");
    if (role == other && lookingAt_ != uid) {
        chat.set("newNum", chat["newNum"].whole() + 1);
        // A friend enters once, with the first unread line, and further ones only raise the
        // number. That keeps the longest waiting in front.
        if (place(chatList_, uid) == chatList_.end()) chatList_.push_back(one);
        evOneNewMsg(chat["newNum"].whole(), uid);
    }
    updateBadges();
    evChat(one);
    if (role == other) evChatInGame(one);
}

void Net_friend::setLookMsg(const std::string& uid) {
    lookingAt_ = uid;
    // An empty uid, for a closed chat, finds no friend, as addFriend takes none without one, so
    // nothing is marked as read.
    if (const Value one = getFriend(uid); one["chatInfo"]["newNum"].whole() > 0) {
        one["chatInfo"].set("newNum", 0);
        removeFrom(chatList_, uid);
        evOneNewMsg(0, uid);
    }
    // Needed even when nothing was unread, since opening or closing a chat alone can switch the
    // chat badge.
    updateBadges();
}
