#include "game/entry/invitation.h"

#include "engine/core/app.h"
#include "framework/log/log_manager.h"
#include "game/frame/director.h"
#include "game/general/message_dialogs.h"
#include "game/session/friend_status.h"
#include "game/session/net_friend.h"
#include "game/session/reward_queue.h"

// Seconds until a new screen has told the friends where the player is.
static constexpr double longestOpening = 5;

Invitation::Invitation() {
    Net_friend& friends = net<Net_friend>();
    on(friends.evReceiveApplyBattle, [this](const Value& inviter) { ask(inviter); });
    on(friends.evReceiveCancelBattle, [this](const Value& friendly) {
        if (friendly["uid"] == inviter_["uid"]) withdraw();
    });
    on(friends.evReceiveIsApplyOffLine, [this] { withdraw(); });
}

void Invitation::ask(const Value& inviter) {
    inviter_ = inviter;
    dialogManager().clearDialogs(DialogManager::butPrizes);
    open();
}

void Invitation::open() {
    const auto box = openDialog<Dialog_frameIcon>(Config_dialog::getFrameDialogData("301022"));
    box->withFriendName(inviter_["nickname"].text(inviter_["uid"].text()));
    box_ = box;
    on(box->evClose, [this](bool accepted) {
        if (inviter_.isNothing()) return; // taken back as the box closed
        accepted ? accept() : refuse();
    });
    on(box->evGone, [this, inviter = inviter_](const Value& answer) {
        if (answer.isNothing()) wasCut(inviter);
    });
}

// By another screen. Once that has opened the player is asked again, unless it is one that nobody is called away from.
void Invitation::wasCut(const Value& inviter) {
    if (inviter_.isNothing() || !(inviter == inviter_)) return;
    settling_ = own(app().root()->onFrame([this, since = app().time()](double, double) {
        const Value status = friendStatus(net<Net_friend>().myStatus());
        const bool isOpening = status["type"].text() == Net_friend::arranging;
        if (isOpening && app().time() - since < longestOpening) return;
        settling_.cancel();
        isOpening || canPlayNow(status) ? open() : refuse();
    }));
}

// Goes on whether or not the box is still there.
void Invitation::accept() {
    const auto quiet = net<RewardQueue>().hold(); // nothing else opens until the match has begun
    net<Net_friend>().agreeFriendsBattle(
        inviter_, bound([=, this, inviter = inviter_](const Value& error, const Value&) {
            if (error.truth()) return failed(inviter, error);
            net<Net_friend>().meet(inviter["uid"].text(),
                                   bound([=, this](const Value& refused) { failed(inviter, refused); }));
        }));
}

void Invitation::refuse() {
    net<Net_friend>().refusalFriendBattle(std::exchange(inviter_, {}));
}

// The player may choose again, as long as the friend waits.
void Invitation::failed(const Value& inviter, const Value& error) {
    print(Category::LOGIC, Level::ERROR, "the invitation could not be accepted: ", error);
    if (!(inviter == inviter_)) return;
    const Value status = net<Net_friend>().getFriend(inviter["uid"].text())["status"];
    status["type"].isText() && status["type"].text() != Net_friend::arranging ? refuse() : open();
}

void Invitation::withdraw() {
    inviter_ = {};
    settling_.cancel();
    if (const auto box = box_.lock()) box->dialogHide();
}
