#include "game/session/net_friend.h"

Net_friend::Net_friend() {
    onPush("friend.pushApplyFriendBattle",
           [this](const Value& message) { invited(message["data"]["uid"].text()); });
    onPush("friend.pushCancelFriendBattle", [this](const Value& message) {
        endInvitation(inviter_, true);
        evReceiveCancelBattle(message["data"]);
    });
    onPush("friend.pushStatusFriend", [this](const Value& message) {
        const Value& news = message["data"];
        if (inviter_.empty() || news["uid"].text() != inviter_ || news["number"].number(1) != 0) return;
        sendRequest(nullptr, "friend.refusalFriendBattle", Value::of({{"uid", inviter_}}));
        endInvitation(inviter_, true);
        evReceiveIsApplyOffLine();
    });
}

void Net_friend::take(const char* cmd, const Value& args, Value& list, Callback callback) {
    sendRequest(
        [&list, callback = std::move(callback)](const Value& error, const Value& reply) {
            if (const Table* records = reply["data"].table())
                for (const Value& record : records->list()) list.add(record);
            callback(error, {});
        },
        cmd, args);
}

void Net_friend::updateFriendList(Callback callback) {
    take("friend.getList", Value::of({{"count", friendList_.size()}}), friendList_, std::move(callback));
}

void Net_friend::updateApplyList(Callback callback) {
    applyList_ = Value::of();
    take("friend.getApplyList", {}, applyList_, std::move(callback));
}

void Net_friend::setMyFriendStatus(const Value& status) {
    status_ = status;
    sendQuietly(nullptr, "friend.statusFriend", status);
}

const Value* Net_friend::find(const std::string& uid) const {
    for (const Value& one : friendList_.table()->list())
        if (one["uid"].text() == uid) return &one;
    return nullptr;
}

void Net_friend::invited(const std::string& uid) {
    if (uid.empty()) return;
    if (!inviter_.empty())
        return sendRequest(nullptr, "friend.refusalFriendBattle", Value::of({{"uid", uid}}));
    inviter_ = uid;
    statusBefore_ = status_;
    setMyFriendStatus(Value::of({{"type", "friendBattleMatch"}}));
    const Value* record = find(uid);
    evReceiveApplyBattle(record ? record->clone() : Value::of({{"uid", uid}}));
}

// Another one may have come since that was answered.
void Net_friend::endInvitation(const std::string& uid, bool isBack) {
    if (uid.empty() || uid != inviter_) return;
    inviter_.clear();
    if (isBack) setMyFriendStatus(statusBefore_);
}

void Net_friend::agreeFriendsBattle(const Value& inviter, Callback callback) {
    sendRequest(
        [this, uid = inviter["uid"].text(), callback = std::move(callback)](const Value& error,
                                                                            const Value& reply) {
            if (!error.truth()) endInvitation(uid, false);
            callback(error, reply["data"]);
        },
        "friend.agreeFriendBattle", inviter);
}

void Net_friend::applyStartBattle(const Value& inviter, Callback callback) {
    sendRequest(
        [this, uid = inviter["uid"].text(), callback = std::move(callback)](const Value& error,
                                                                            const Value& reply) {
            if (!error.truth()) endInvitation(uid, false);
            callback(error, reply);
        },
        "play.friendApply", Value::of({{"level", 9}, {"uid", inviter["uid"]}}));
}

void Net_friend::refusalFriendBattle(const Value& inviter, Callback callback) {
    sendRequest(
        [this, uid = inviter["uid"].text(), callback = std::move(callback)](const Value& error,
                                                                            const Value& reply) {
            // It is over either way: else nobody could invite the player any more.
            endInvitation(uid, true);
            if (callback) callback(error, reply["data"]);
        },
        "friend.refusalFriendBattle", inviter);
}
