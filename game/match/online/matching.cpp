#include "game/match/online/matching.h"

#include "game/frame/dialog.h"
#include "game/match/online/logic_battlegame.h"
#include "game/session/net_friend.h"
#include "game/session/user_info.h"

Matching::Matching(const Agent& agent, std::string choosing, std::string searching)
    : GameObject(agent), choosing_(std::move(choosing)), searching_(std::move(searching)) {
    setPresence(choosing_);
}

void Matching::setPresence(const std::string& type) {
    net<Net_friend>().setMyFriendStatus(Value::of({{"type", type}}));
}

// Who can't pay the fee is told so by the server, and has paid nothing.
void Matching::start(Application application) {
    if (std::exchange(isRunning_, true)) return;
    setPresence(searching_);
    cancelCmd_ = application.cancel;
    args_ = application.args;
    const double fee = userInfo().getCurNumByType("chip") >= application.fee ? application.fee : 0;
    userInfo().testAddCurrency("chip", -fee);
    const double left = userInfo().getCurNumByType("chip");
    const std::function<void(const Value&)> answered = bound([this](const Value& record) {
        isRunning_ = false;
        if (isBattle(record)) {
            // Whatever leads elsewhere now would leave the match to the computer, without a word.
            lock_ = ui::filter();
            dialogManager().clearDialogs(DialogManager::butPrizes);
            return evFound(record);
        }
        setPresence(choosing_);
        evEnded();
    });
    net<Net_club>().sendRequest(
        [fee, left, answered](const Value& error, const Value& reply) {
            if (error.truth() && userInfo().getCurNumByType("chip") == left)
                userInfo().testAddCurrency("chip", fee);
            else if (error.truth())
                userInfo().refresh(); // the server has told the purse meanwhile, perhaps with the fee in it
            else
                userInfo().updateUserInfo(reply);
            answered(error.truth() ? Value() : reply);
        },
        application.apply, application.args);
}

void Matching::cancel() {
    if (isRunning_) net<Net_club>().sendRequest(nullptr, cancelCmd_, args_);
}

void Matching::release() {
    cancel();
}
