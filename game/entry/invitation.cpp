#include "game/entry/invitation.h"

#include "framework/log/log_manager.h"
#include "game/frame/director.h"
#include "game/general/message_dialogs.h"
#include "game/rules/clubs.h"
#include "game/session/net_friend.h"
#include "game/session/reward_queue.h"

Invitation::Invitation() {
    Net_friend& friends = net<Net_friend>();
    on(friends.evReceiveApplyBattle, [this](const Value& inviter) { ask(inviter); });
    on(friends.evReceiveCancelBattle, [this](const Value&) { withdraw(); });
    on(friends.evReceiveIsApplyOffLine, [this] { withdraw(); });
}

void Invitation::ask(const Value& inviter) {
    dialogManager().clearDialogs();
    open(inviter);
}

void Invitation::open(const Value& inviter) {
    inviter_ = inviter;
    const auto box = openDialog<Dialog_frameIcon>(Config_dialog::getFrameDialogData("301022"));
    box->withFriendName(inviter["nickname"].text(inviter["uid"].text()));
    box_ = box;
    on(box->evClose, [this, inviter](bool accepted) {
        if (accepted)
            accept(inviter);
        else
            net<Net_friend>().refusalFriendBattle(inviter);
    });
}

// Goes on whether or not the box is still there.
void Invitation::accept(const Value& inviter) {
    const auto start = [this, inviter](const Value& error, const Value& match) {
        if (error.truth()) return failed(inviter, error);
        match.set("score", Value::list({0, 0}));
        leaveThroughLoading("friendGame", {friendRoom, match});
    };
    // Nothing else opens until the match has begun.
    const auto quiet = net<RewardQueue>().hold();
    net<Net_friend>().agreeFriendsBattle(
        inviter, bound([=, this](const Value& error, const Value&) {
            if (error.truth()) return failed(inviter, error);
            net<Net_friend>().applyStartBattle(
                inviter,
                bound([start, quiet](const Value& refused, const Value& match) { start(refused, match); }));
        }));
}

// The player may choose again, as long as the friend waits.
void Invitation::failed(const Value& inviter, const Value& error) {
    print(Category::LOGIC, Level::ERROR, "the invitation could not be accepted: ", error);
    if (inviter == inviter_) open(inviter);
}

void Invitation::withdraw() {
    inviter_ = {};
    if (const auto box = box_.lock()) box->dialogHide();
}
