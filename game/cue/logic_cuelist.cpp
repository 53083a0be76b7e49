/*
 * Runs the cue list: events from the list and the panel arrive here, and nearly everything works
 * on the cue chosen in the list. Buying or using a cue is sent to the server, and the screen
 * changes when a reply without an error comes. Raising a level is a hold: beginHold makes hold_,
 * pour feeds it frame by frame, and endHold drops it. Both ways out, refit and goBack, pass
 * through leave.
 */
#include "game/cue/logic_cuelist.h"

#include "engine/view/textkeys.h"
#include "framework/log/log_manager.h"
#include "game/cue/cue_lessons.h"
#include "game/general/message_dialogs.h"
#include "game/session/net_friend.h"
#include "game/session/net_newcue.h"
#include "game/session/net_newequip.h"
#include "game/session/net_profile.h"
#include "game/session/user_info.h"

void Logic_cueList::start(const Args&) {
    scene_ = newScene();
    Layer_newCueList& list = *scene_->listLayer;
    Layer_newCuePropertyPanel& panel = *scene_->panelLayer;
    // Made before the handlers are connected, since showCue calls it as soon as a cue is chosen.
    guide_ = make<Guide_cueList>(rtAgent, panel);

    on(list.evChooseCue, [this] { showCue(); });
    on(list.evUseCue, [this] { useCue(); });
    on(panel.evBuy, [this] { askToBuy(); });
    on(panel.evLimitCue, [this] { tellLimit(); });
    // Until the lesson on levels is done, the button answers with a tip and the player stays here.
    on(panel.evRefit, [this] {
        if (!userInfo().getIsGuideEnd(guides::levelCue)) return openDialog("Dialog_pushTips", {"102010"});
        refit();
    });
    on(panel.evLvHoldBegin, [this] { beginHold(); });
    on(panel.evLvHolding, [this](double seconds) { pour(seconds); });
    on(panel.evLvHoldEnd, [this] { endHold(); });
    on(scene_->titleLogic->evBack, [this] { goBack(); });
    on(userInfo().evPiece, [&list](double pieces) { list.setPieceAmount(pieces); });

    list.setPieceAmount(userInfo().getCurNumByType("piece"));
    scene_->enterCueList(net<Net_newCue>().getCueListData(), bound([this] { guide_->start(); }));
    net<Net_friend>().setMyFriendStatus(Value::of({{"type", "cueBox"}}));
}

// A subclass can return its own kind of scene; start calls this after construction, so the
// override is used.
std::shared_ptr<Scene_cueList> Logic_cueList::newScene() {
    return make<Scene_cueList>();
}

void Logic_cueList::refit() {
    // The id is copied now, because the move itself comes when the scene has finished leaving.
    leave([id = cue()->id] { leaveFor("cueSystem", {id}); });
}

void Logic_cueList::goBack() {
    leave([] { leaveThroughLoading("main"); });
}

void Logic_cueList::showCue() {
    scene_->panelLayer->updateCurCue(cue());
    hintRefit();
    guide_->cueChosen(cue()->isOwned);
}

// Two reasons light the button: the cue can advance, or it is owned and the guide is pointing
// there.
void Logic_cueList::hintRefit() {
    scene_->panelLayer->showAdvanceAction(cue()->isCanAdvance() ||
                                          (cue()->isOwned && guide_->pointsAtRefit()));
}

// The list keeps its order until it is opened again.
void Logic_cueList::useCue() {
    net<Net_profile>().setCurCue(cue()->id, bound([this](const Value& error, const Value&) {
                                     if (error.truth())
                                         return print(Category::LOGIC, Level::ERROR, "use a cue: ", error);
                                     net<Net_newCue>().reSortCueList();
                                     scene_->listLayer->update();
                                 }));
}

void Logic_cueList::askToBuy() {
    const auto question = openDialog<Dialog_frameIcon>(Config_dialog::getFrameDialogData("301013"));
    const Value& price = cue()->basicData()["price"];
    question->withPrice(price[1].text(), price[2].number()).forGoods(cue()->basicData()["name"].text());
    // Keeps the cue the question was about, so a yes buys that one whatever the list has chosen by
    // then.
    on(question->evClose, [this, cue = cue()](bool confirmed) {
        if (confirmed) buy(cue);
    });
}

// An error ends it with a log entry and an unchanged screen. Otherwise showCue comes before the
// effects, so that the panel's buttons are chosen anew for the cue.
void Logic_cueList::buy(const CuePtr& cue) {
    const auto bought = [this, cue](const Value& error, const Value&) {
        if (error.truth()) return print(Category::LOGIC, Level::ERROR, "buy a cue: ", error);
        net<Net_newEquip>().getBaseEquip(nullptr);
        showCue();
        scene_->getCueFX(cue->basicData()["actType"].text() == "expert");
        scene_->listLayer->buyCueFX();
        scene_->listLayer->updateCurCue();
    };
    net<Net_newCue>().buyCue(cue->cueData()["shopID"].text(), bound(bought));
}

void Logic_cueList::tellLimit() {
    const std::string& where = cue()->cueData()["limitDesc"]["tips"][1].text();
    openDialog<Dialog_pushTips>(Config_dialog::getPushTipsData("102019", {textkeys::replace(where)}));
}

// The cue is fixed for the whole hold. If the hold is refused, title, pieces, list and panel are
// all drawn again from the current data.
void Logic_cueList::beginHold() {
    hold_.emplace(cue());
    hold_->refused = bound([this] {
        scene_->titleLogic->setTitleInfo(userInfo().getBaseInfo());
        scene_->listLayer->setPieceAmount(userInfo().getCurNumByType("piece"));
        scene_->listLayer->update();
        showCue();
    });
    lock_ = ui::filter();
}

// Redraws only in frames where the poured count has changed: from 0 to 1 also switches the pouring
// effect on, from 1 to 1 draws nothing. A frame can both raise the count and end the flow, so the
// drawing comes before the test of flow.
void Logic_cueList::pour(double seconds) {
    // Once the flow has stopped, later frames of the same hold end here, so tellEnd is heard once
    // and not in every frame.
    if (!hold_ || hold_->hasStopped()) return;
    const int before = hold_->poured();
    const CueHold::Flow flow = hold_->pour(seconds);
    if (hold_->poured() != before) {
        if (before == 0) scene_->setPouring(true);
        scene_->listLayer->updateCurCue();
        scene_->panelLayer->update();
    }
    if (flow == CueHold::Flow::on) return;
    scene_->setPouring(false);
    tellEnd(flow);
}

// At the limit the tip depends on whether a higher one follows: 102004 if nextLvLimit is above 0,
// otherwise 102011. Any other end is passed over in silence.
void Logic_cueList::tellEnd(CueHold::Flow flow) {
    if (flow == CueHold::Flow::atLimit)
        openDialog("Dialog_pushTips", {cue()->nextLvLimit() > 0 ? "102004" : "102011"});
    if (flow == CueHold::Flow::noPieces) openDialog("Dialog_pushTips", {"102014"});
}

void Logic_cueList::endHold() {
    if (!hold_) return;
    // Read before the reset, which destroys the hold; the guide needs it at the end.
    const bool hasRaised = hold_->hasRaised();
    hold_.reset();
    lock_.cancel();
    // Needed here too, as the finger may lift while the flow is still on.
    scene_->setPouring(false);
    hintRefit();
    guide_->holdEnded(hasRaised);
}

void Logic_cueList::leave(std::function<void()> next) {
    // Not cancelled here, so touches stay blocked until the next module takes over.
    lock_ = ui::filter();
    scene_->leaveCueList(bound(std::move(next)));
}
