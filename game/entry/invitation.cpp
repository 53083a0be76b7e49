#include "game/entry/invitation.h"

#include "framework/log/log_manager.h"
#include "game/frame/director.h"
#include "game/general/message_dialogs.h"
#include "game/session/net_friend.h"

Invitation::Invitation() {
    Net_friend& friends = net<Net_friend>();
    on(friends.evReceiveApplyBattle, [this](const Value& inviter) { ask(inviter); });
    on(friends.evReceiveCancelBattle, [this](const Value&) { withdraw(); });
    on(friends.evReceiveIsApplyOffLine, [this] { withdraw(); });
}

void Invitation::ask(const Value& inviter) {
    dialogManager().clearDialogs();
    const auto box = openDialog<Dialog_frameIcon>(Config_dialog::getFrameDialogData("301022"));
    box->withFriendName(inviter["nickname"].text());
    box_ = box;
    on(box->evClose, [this, inviter](bool accepted) {
        if (accepted)
            accept(inviter);
        else
            net<Net_friend>().refusalFriendBattle(inviter);
    });
}

void Invitation::accept(const Value& inviter) {
    const auto failed = [this, inviter](const Value& error) {
        print(Category::LOGIC, Level::ERROR, "the invitation could not be accepted: ", error);
        ask(inviter);
    };
    net<Net_friend>().agreeFriendsBattle(
        inviter, bound([=](const Value& refused, const Value&) {
            if (refused.truth()) return failed(refused);
            net<Net_friend>().applyStartBattle(inviter, [=](const Value& error, const Value& match) {
                if (error.truth()) return failed(error);
                match.set("score", Value::list({0, 0}));
                GDirector().refreshStage();
                GDirector().moudle("generalLoading", {"friendGame", "10709001", match});
            });
        }));
}

void Invitation::withdraw() {
    if (const auto box = box_.lock()) box->dialogHide();
}
