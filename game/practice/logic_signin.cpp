/*
 * Leads through one day's practice: the cards, the coach's greeting, today's card, the game, the
 * sending of its stars, the prizes and the farewell. Each step starts the next through a callback,
 * and greet() sets the state_ and day_ that later steps read. An error on the way leads back to
 * the lobby, except that stars which couldn't be sent may be sent again.
 */
#include "game/practice/logic_signin.h"

#include "framework/touch/tree.h"
#include "game/general/message_dialogs.h"
#include "game/practice/config_signin.h"
#include "game/practice/dialog_signinreward.h"
#include "game/practice/scene_signin.h"
#include "game/rules/errors.h"
#include "game/session/net_checkin.h"

namespace practice {
namespace {
constexpr double lookTime = 3; // at the open card
constexpr const char* unsentScore = "301041";
constexpr int cycle = 7;

void leave() {
    leaveThroughLoading("main");
}

// After so many seconds, or at a tap: whoever comes every day has seen it.
void wait(const Agent& agent, double seconds, std::function<void()> next) {
    // The timer and the tap hang on an agent of their own. Whichever comes first removes it and so
    // takes the other away; otherwise `next` could run twice.
    const Agent waiting = agent->createAgent();
    const auto end = [waiting, next = std::move(next)] {
        waiting->remove();
        next();
    };
    waiting->after(seconds, end);
    ui::tapAnywhere(waiting, end);
}
} // namespace

void Logic_signIn::start(const Args& args) {
    scene_ = make<Scene_signIn>();
    // A table as the first argument is the state already fetched, so the server isn't asked again.
    if (args[0].isTable()) return greet(args[0]);
    net<Net_checkIn>().getSignInInfo(
        bound([this](const Value& error, const Value& state) { error.truth() ? leave() : greet(state); }));
}

void Logic_signIn::greet(const Value& state) {
    // day_ can be up to 7 and indexes both lists, so shorter ones can't be played.
    if (state["rewardInfo"].size() < cycle || state["gameList"].size() < cycle) return leave();
    state_ = Config_signIn::getSignIn(state);
    // The days go round: 0 times gives day 1, 6 gives day 7, and 7 gives day 1 again.
    day_ = state["times"].whole() % cycle + 1;
    scene_->listPart->createList(state_, day_);
    const auto open = bound([this] {
        scene_->listPart->showMiniGameAction(bound([this] { wait(rtAgent, lookTime, [this] { play(); }); }));
    });
    scene_->titlePart->masterTalk2(Config_signIn::getRandomSoundID(Config_signIn::Talk::greeting), open);
}

void Logic_signIn::play() {
    scene_->minigameCreate(state_["gameList"][day_], bound([this](int stars) { played(stars); }));
}

void Logic_signIn::played(int stars) {
    const auto answered = [this, stars](const Value& error, const Value& entries) {
        if (!error.truth()) return won(stars, entries);
        // Today's prizes are already booked, so sending again would gain nothing.
        if (error.whole() == errors::takenAlready) return leave();
        // The stars are still there: they can be sent again.
        const auto question = openDialog<Dialog_frameIcon>(Config_dialog::getFrameDialogData(unsentScore));
        // A yes goes back through played() with the same stars, so another failure asks again.
        on(question->evClose, [this, stars](bool again) { again ? played(stars) : leave(); });
    };
    net<Net_checkIn>().getSignInGameResult(stars, bound(answered));
}

// The order matters: the prizes are marked in state_ first, because createList() then builds the
// cards anew from it. The farewell waits until the prize dialog is gone.
void Logic_signIn::won(int stars, const Value& entries) {
    scene_->titlePart->resultStar(stars, bound([this, entries] {
                                      const Value& slots = state_["rewardInfo"][day_];
                                      // Entries and slots are matched by place alone, so the
                                      // shorter list sets the end: three entries and two slots
                                      // mark two.
                                      for (int slot = 1; slot <= std::min(entries.size(), slots.size());
                                           ++slot)
                                          slots[slot].set("isReward", true);
                                      scene_->showCards();
                                      scene_->listPart->createList(state_, day_);
                                      const auto prizes = openDialog<Dialog_signInReward>(entries);
                                      on(prizes->evGone, [this](const Value&) { sayGoodbye(); });
                                  }));
}

void Logic_signIn::sayGoodbye() {
    // A tap cuts the farewell short; without one, its end leads to the lobby.
    ui::tapAnywhere(rtAgent, leave);
    scene_->titlePart->masterTalk2(Config_signIn::getRandomSoundID(Config_signIn::Talk::farewell), leave);
}
} // namespace practice
