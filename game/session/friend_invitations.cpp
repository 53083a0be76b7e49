// Invitations of Net_friend, from both sides.
#include "game/frame/by_key.h"
#include "game/rules/clubs.h"
#include "game/session/booked.h"
#include "game/session/friend_status.h"
#include "game/session/net_friend.h"
#include "game/session/reward_queue.h"

static Value onlyUid(const Value& player) {
    // A new table with the uid alone, so the rest of the player's record isn't sent along.
    return Value::of({{"uid", player["uid"]}});
}

void Net_friend::followInvitations() {
    onPush("friend.pushApplyFriendBattle",
           [this](const Value& message) { invited(message["data"]["uid"].text()); });
    // A message without a uid is taken to mean whoever is inviting now.
    onPush("friend.pushCancelFriendBattle",
           [this](const Value& message) { takenBack(message["data"]["uid"].text(inviter_)); });
    // Answers to an invitation that was taken back meanwhile.
    const auto isOpen = [this](const Value& answer) {
        // An answer that names nobody counts as coming from the invited friend; with nobody
        // invited, no answer counts.
        return !invited_.empty() && answer["uid"].text(invited_) == invited_;
    };
    onPush("friend.pushAgreeFriendBattle", [this, isOpen](const Value& message) {
        if (!isOpen(message["data"])) return;
        // The status isn't restored here: a match is to follow, and if its start fails,
        // applyStartBattle() still needs statusBefore_.
        invited_.clear();
        evReceiveAgreeBattle(message["data"]);
    });
    onPush("friend.pushRefusalFriendBattle", [this, isOpen](const Value& message) {
        if (!isOpen(message["data"])) return;
        endInvitation(invited_, invited_);
        evReceiverefusalBattle(message["data"]);
    });
    onPush("room.pushfriendEnterRoom",
           [this](const Value& message) { evReceiveBattlePush(message["data"]); });
}

// By whoever it was: another friend's call stays.
void Net_friend::takenBack(const std::string& uid) {
    // The event below is told even when the uid isn't the present inviter's and nothing was ended.
    endInvitation(inviter_, uid);
    evReceiveCancelBattle(Value::of({{"uid", uid}}));
}

// `side` is inviter_ or invited_. The old status must be saved before the new one is set, or
// restoreStatus() would have nothing to go back to.
void Net_friend::begin(std::string& side, const std::string& uid) {
    side = uid;
    statusBefore_ = status_;
    setMyFriendStatus(Value::of({{"type", arranging}}));
}

// Another one may have come since that was answered.
void Net_friend::endInvitation(std::string& side, const std::string& uid) {
    // With "15" in `side`, a late answer for "12" changes neither the invitation nor the status.
    if (uid.empty() || uid != side) return;
    // Callers may pass the same string as both arguments, so `uid` can be empty from here on.
    side.clear();
    restoreStatus();
}

// Unless a screen has told its own meanwhile.
void Net_friend::restoreStatus() {
    // Taking statusBefore_ out empties it, so a second call finds no table and does nothing.
    if (status_["type"].text() == arranging && statusBefore_.isTable())
        setMyFriendStatus(std::exchange(statusBefore_, {}));
}

// The player's own.

void Net_friend::applyFriendsBattle(const std::string& uid, Callback callback) {
    // One invitation at a time, in either direction. The callback isn't called when this turns the
    // player away.
    if (!inviter_.empty() || !invited_.empty()) return;
    // Set before the server replies, so that a second call is turned away and an early answer or a
    // crossing invitation is recognised.
    invited_ = uid;
    sendRequest(
        [this, uid, callback = std::move(callback)](const Value& error, const Value& reply) {
            // The invitation may have been answered or taken back before this reply. Only if it
            // still stands does an error clear it, or a success change the status to arranging.
            if (invited_ == uid) {
                if (error.truth())
                    invited_.clear();
                else
                    begin(invited_, uid);
            }
            callback(error, reply["data"]);
        },
        "friend.applyFriendBattle", Value::of({{"uid", uid}}));
}

// It is over whatever the server says: else the player could invite nobody any more.
bool Net_friend::cancelFriendBattle() {
    if (invited_.empty()) return false;
    // The request must be built before the next line, which empties invited_.
    sendQuietly(nullptr, "friend.cancelFriendBattle", Value::of({{"uid", invited_}}));
    endInvitation(invited_, invited_);
    return true;
}

// A friend's.

void Net_friend::invited(const std::string& uid) {
    // A repeated call from the same friend is neither shown again nor refused.
    if (uid.empty() || uid == inviter_) return;
    // Both have asked, at the same moment: each is the other's answer.
    if (uid == invited_) {
        // Our own invitation has served its purpose, and no agreement is sent: the friend's call
        // is passed on as if it were one.
        invited_.clear();
        return evReceiveAgreeBattle(Value::of({{"uid", uid}}));
    }
    const Value inviter = getFriend(uid);
    // Refused as well are strangers to the friend list and calls while the player's status number
    // is outside 2 to 8, such as 18 in a club game.
    if (!inviter_.empty() || !invited_.empty() || !inviter.isTable() || !canPlayNow(friendStatus(status_)))
        return refuse(uid);
    begin(inviter_, uid);
    // Listeners get a copy, so what they write into it stays out of the friend list.
    evReceiveApplyBattle(inviter.clone());
}

// Unasked; a flood of calls leaves no flood of answers.
void Net_friend::refuse(const std::string& uid) {
    constexpr size_t most = 5;
    // A sixth caller gets no answer while five refusals are under way, nor does one whose refusal
    // is still unanswered. The reply, error or not, frees the place.
    if (refusing_.size() >= most || !refusing_.insert(uid).second) return;
    sendQuietly([this, uid](const Value&, const Value&) { refusing_.erase(uid); },
                "friend.refusalFriendBattle", Value::of({{"uid", uid}}));
}

void Net_friend::agreeFriendsBattle(const Value& inviter, Callback callback) {
    sendRequest(
        [this, uid = inviter["uid"].text(), callback = std::move(callback)](const Value& error,
                                                                            const Value& reply) {
            // After an error the invitation stays open, so the player can agree again or refuse.
            // On success the status is left for the match to change.
            if (!error.truth() && inviter_ == uid) inviter_.clear();
            callback(error, reply["data"]);
        },
        "friend.agreeFriendBattle", onlyUid(inviter));
}

void Net_friend::applyStartBattle(const Value& other, Callback callback) {
    sendRequest(
        [this, callback = std::move(callback)](const Value& error, const Value& reply) {
            // No match came of it, so the status from before the invitation returns.
            if (error.truth()) restoreStatus();
            // This hands on the whole reply, not its "data" as the other requests here do; meet()
            // takes it as the match.
            callback(error, reply);
        },
        "play.friendApply", Value::of({{"level", 9}, {"uid", other["uid"]}}));
}

void Net_friend::meet(const std::string& uid, std::function<void(const Value& error)> failed) {
    // The callback below holds a copy, which keeps the queue waiting until the reply has been
    // handled.
    const auto quiet = net<RewardQueue>().hold(); // nothing else opens until the match has begun
    applyStartBattle(Value::of({{"uid", uid}}),
                     [quiet, failed = std::move(failed)](const Value& error, const Value& match) {
                         // `failed` may be empty; then an error ends here without a word.
                         if (error.truth()) return failed ? failed(error) : void();
                         // The score is written into the reply itself, before the loading screen
                         // receives it.
                         match.set("score", Value::list({0, 0}));
                         leaveThroughLoading("friendGame", {friendRoom, match});
                     });
}

void Net_friend::refusalFriendBattle(const Value& inviter, Callback callback) {
    sendRequest(
        [this, uid = inviter["uid"].text(), callback = std::move(callback)](const Value& error,
                                                                            const Value& reply) {
            // It is over either way: else nobody could invite the player any more.
            endInvitation(inviter_, uid);
            // The callback may be left out here, unlike in agreeFriendsBattle().
            if (callback) callback(error, reply["data"]);
        },
        "friend.refusalFriendBattle", onlyUid(inviter));
}
