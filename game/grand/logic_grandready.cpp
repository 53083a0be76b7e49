/*
 * Lets the player choose a grand prix place and looks for an opponent there. The scene's layers
 * report taps, Matching talks to the server, and this logic connects the two until a found record
 * leads on to the match. The first lesson and an immediate replay skip the list and start matching
 * directly.
 */
#include "game/grand/logic_grandready.h"

#include "game/general/message_dialogs.h"
#include "game/grand/layer_grandlist.h"
#include "game/grand/layer_grandmatch.h"
#include "game/grand/scene_grandready.h"
#include "game/match/online/matching.h"
#include "game/session/net_newcue.h"
#include "game/session/user_info.h"

namespace {
// The nearest place that lets the player in with today's chips and this cue: a chest may have closed the last one.
int openPlace(int last) {
    const double chips = userInfo().getCurNumByType("chip");
    const CuePtr cue = net<Net_newCue>().getCueByID(userInfo().getCurCue());
    // Searches outwards from the last place, the higher neighbour first: from 3 of 5 it tries 3,
    // 4, 2, 5, 1.
    for (int away = 0; away < Config_grand::shown(); ++away)
        for (const int place : {last + away, last - away}) {
            if (place < 1 || place > Config_grand::shown()) continue;
            const GrandSession& at = Config_grand::at(place);
            // A `most` of 0 means no upper limit, and without a cue its level isn't checked.
            if (chips >= at.least && (at.most == 0 || chips <= at.most) && (!cue || cue->lv >= at.cueLvLimit))
                return place;
        }
    // No place fits, so the list opens where it was.
    return last;
}
} // namespace

void Logic_grandReady::start(const Args& args) {
    isGuide_ = args[0].truth();
    const int last = Config_grand::getCurSession();
    scene_ = make<Scene_grandReady>(openPlace(last));
    matching_ = make<Matching>(rtAgent, "grandReady", "grandMatch");
    on(matching_->evFound, [this](const Value& record) { found(record); });
    on(matching_->evEnded, [this] { scene_->cancelMatch(); });

    on(scene_->listLayer->evStart, [this](int session) { startMatch(session); });
    on(scene_->listLayer->evSelect, [this](int session) { scene_->cityLayer->selectCity(session); });
    on(scene_->listLayer->evRule,
       [](int session) { openDialog<Dialog_rule>(Config_grand::at(session).desc); });
    on(scene_->listLayer->evRank, [] { openDialog("Dialog_grandRank"); });
    on(scene_->matchLayer->evCancel, [this] { matching_->cancel(); });

    if (isGuide_) {
        scene_->matchLayer->hideCancelBtn();
        // Positions count from 1, so the list's size is the position of its last session.
        startMatch(static_cast<int>(Config_grand::getSessionList().size()));
    } else if (args[1].truth()) {
        startMatch(last);
    } else {
        scene_->listLayer->enter();
    }
}

void Logic_grandReady::startMatch(int session) {
    // A second start is ignored while matching runs; it would change playedIn_ under the running
    // request.
    if (matching_->isRunning()) return;
    playedIn_ = session;
    scene_->startMatch();
    matching_->start(
        {"play.applyGrand", "play.cancelGrand", Value::of({{"id", Config_grand::at(session).id}})});
}

void Logic_grandReady::found(const Value& record) {
    scene_->matchLayer->found(
        record["enemy"], bound([this, record] {
            // The order is what Logic_grandGame::start reads: the record, the session's id, the
            // lesson flag.
            leaveThroughLoading("grandGame", {record, Config_grand::at(playedIn_).id, isGuide_});
        }));
}
