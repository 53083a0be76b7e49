/*
 * Runs the lobby of the phone-fee contest from the list of sessions to the start of a match.
 * start() builds the scene and the matcher, then waits for the used entries before created() fills
 * the list with them. The boards are asked for on selection, by the hour, and again when an answer
 * has run out; the answers come back as events. A tap on start goes through startMatch() to the
 * matcher, whose find leads through found() into the match.
 */
#include "game/grand/logic_phonefeeready.h"

#include "game/frame/server_time.h"
#include "game/general/message_dialogs.h"
#include "game/grand/layer_grandmatch.h"
#include "game/grand/layer_phonefeelist.h"
#include "game/grand/net_phonefee.h"
#include "game/grand/scene_phonefeeready.h"
#include "game/match/online/matching.h"

#include <algorithm>

namespace {
constexpr const char* notOpen = "102030";
constexpr double soonest = 10; // seconds between two looks at a board, whatever the server says of it
} // namespace

void Logic_phoneFeeReady::start(const Args& args) {
    isGoon_ = args[0].truth();
    current_ = args[1].whole(1);
    scene_ = make<Scene_phoneFeeReady>();
    matching_ = make<Matching>(rtAgent, "phonefeeReady", "phonefeeMatch");
    on(matching_->evFound, [this](const Value& record) { found(record); });
    on(matching_->evEnded, [this] { scene_->cancelMatch(); });
    on(scene_->matchLayer->evCancel, [this] { matching_->cancel(); });
    askEntries([this] { created(); });
}

void Logic_phoneFeeReady::askEntries(std::function<void()> done) {
    net<Net_phoneFee>().getFreeInfo(
        bound([this, done = std::move(done)](const Value& error, const std::map<std::string, int>& used) {
            // An error keeps the former counts and still runs done, so the lobby opens even if the
            // server can't tell them.
            if (!error.truth()) used_ = used;
            done();
        }));
}

void Logic_phoneFeeReady::created() {
    Layer_phoneFeeList& list = *scene_->listLayer;
    list.create(current_);
    list.showEntries(used_);
    on(list.evStart, [this](int session) {
        if (Config_phoneFee::at(session).rules.isOpen) return startMatch(session);
        openDialog("Dialog_pushTips", {notOpen});
    });
    on(list.evSelect, [this](int) { askRanks(); });
    Widget_phoneFeeInfo& info = *list.infoWidget();
    on(info.evRank, [](const PhoneFeeSession& session, const std::string& board) {
        openDialog("Dialog_phonefeeRank", {session.id, board});
    });
    on(info.evRule, [](const PhoneFeeSession& session) { openDialog<Dialog_rule>(session.desc); });

    // Only what is told of the session in the light.
    const auto isShown = [&info](const Net_phoneFee::Board& board) {
        // An answer carries the board it was asked for. One that arrives after the player has
        // turned to another session, or that belongs to a settled board, is dropped here.
        return board.id == info.session().id && board.settleId.empty();
    };
    on(net<Net_phoneFee>().evRefresh,
       [this, &info, isShown](const Net_phoneFee::Board& board, const Value& rows, double holds) {
           if (!isShown(board)) return;
           info.setFirstRankInfo(rows[1]);
           // The look still pending is called off first, so that answers to taps, to the hour and
           // to the timer don't each leave a timer behind. An answer that holds for 3 seconds is
           // renewed after 10, one that holds for 60 after 60.
           again_.cancel();
           again_ = own(rtAgent->after(std::max(holds, soonest), [this] { askRanks(true); }));
       });
    on(net<Net_phoneFee>().evSelfRank, [&info, isShown](const Net_phoneFee::Board& board, const Value& own) {
        if (isShown(board)) info.setPlayerRankInfo(own);
    });
    // The handlers above must be in place by now, as the answers come only through them.
    askRanks();
    // A board ends with an hour, and the free entries begin anew with a day.
    own(everyHour(rtAgent, [this] {
        askEntries([this] { scene_->listLayer->showEntries(used_); });
        askRanks(true);
    }));
    // Playing on takes the session saved as last visited, not current_. The list isn't entered
    // then, since startMatch() has the scene send it away.
    if (isGoon_)
        startMatch(Config_phoneFee::getCurSession());
    else
        list.enter();
}

void Logic_phoneFeeReady::askRanks(bool quietly) {
    const Net_phoneFee::Board running{scene_->listLayer->infoWidget()->session().id, ""};
    net<Net_phoneFee>().getSelfRankData(running, quietly);
    // One row is enough, for only the first place is shown beside the player's own.
    net<Net_phoneFee>().getRankData(running, 1, quietly);
}

void Logic_phoneFeeReady::startMatch(int session) {
    // While a search runs, another start is ignored, so playedIn_ stays the session that the
    // opponent is being looked for in.
    if (matching_->isRunning()) return;
    playedIn_ = session;
    const PhoneFeeSession& data = Config_phoneFee::at(session);
    scene_->startMatch();
    // A session without an entry in used_ counts as 0 entries, so its fee is that of the first
    // one.
    matching_->start({"play.applyPhonefee", "play.cancelPhonefee", Value::of({{"phonefeeId", data.id}}),
                      static_cast<double>(data.rules.feeAfter(used_[data.id]))});
}

void Logic_phoneFeeReady::found(const Value& record) {
    scene_->matchLayer->found(
        record["enemy"], bound([this, record] {
            leaveThroughLoading("phoneFeeGame", {record, Config_phoneFee::at(playedIn_).id});
        }));
}
