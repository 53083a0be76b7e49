/*
 * Runs the screen of one owned cue, where parts are worn, the whole cue is looked at and an
 * advance is made. Each passage between views takes lock_ before it starts and gives it back in
 * its last callback, so taps can't cut into a running animation. Changes go to the server first
 * and are shown when it has agreed. Afterwards hintChange and hintAdvance work out anew which
 * buttons should call for attention.
 */
#include "game/cue/logic_cuesystem.h"

#include "framework/log/log_manager.h"
#include "game/cue/cue_lessons.h"
#include "game/cue/dialog_cuebag.h"
#include "game/general/message_dialogs.h"
#include "game/session/net_newcue.h"
#include "game/session/user_info.h"

void Logic_cueSystem::start(const Args& args) {
    cue_ = net<Net_newCue>().getCueByID(args[0].text());
    if (!cue_ || !cue_->isOwned) {
        print(Category::LOGIC, Level::ERROR, "refit no cue of the player's: ", args[0]);
        // Waits a tick, so the module isn't left from within its own start; neither scene nor
        // guide has been made by then.
        rtAgent->nextTick([] { leaveFor("cueList"); });
        return;
    }
    scene_ = make<Scene_cueSystem>(cue_);
    guide_ =
        make<Guide_cueSystem>(rtAgent, scene_->symbols(), *scene_->panelLayer, *scene_->systemLayer, cue_);
    Layer_newCueSystem& system = *scene_->systemLayer;
    Layer_newCuePropertyPanel& panel = *scene_->panelLayer;

    on(system.evSelectPos, [this](int) { hintChange(); });
    on(system.evEquipChange, [this](int part) { openBag(part); });
    on(panel.evShow, [this] {
        lock_ = ui::filter();
        // The plain view shows total values, whereas advance switches to base ones.
        scene_->systemLayer->setPropertyMode(CueValue::total);
        scene_->cueShowIn(bound([this] { lock_.cancel(); }));
    });
    on(system.evCueShowBack, [this] {
        lock_ = ui::filter();
        scene_->cueShowOut(bound([this] { lock_.cancel(); }));
    });
    on(panel.evCombine, [this] { askToAdvance(); });
    on(system.evCueAdvanceBack, [this] {
        lock_ = ui::filter();
        // Unlike the way back from the plain view, this one renews both hints, since an advance
        // changes what the cue can do next.
        scene_->cueAdvanceOut(bound([this] {
            lock_.cancel();
            hintChange();
            hintAdvance();
        }));
    });
    on(panel.evDebug, [this] { leave("cueDebug", {cue_->id}); });
    on(scene_->titleLogic->evBack, [this] { leave("cueList"); });

    lock_ = ui::filter();
    scene_->enterCueSystem(bound([this] {
        lock_.cancel();
        hintChange();
        guide_->start();
        // Before that lesson is done, the glimmer stays off and the guide has the word.
        if (userInfo().getIsGuideEnd(guides::advanceCue)) scene_->panelLayer->checkShowStayAction();
    }));
}

// The first time, the lesson does it.
void Logic_cueSystem::hintAdvance() {
    // A cue that can't advance passes false, which also clears a hint left from before.
    if (userInfo().getIsGuideEnd(guides::advanceCue))
        scene_->panelLayer->showCombineTips(cue_->isCanAdvance());
}

void Logic_cueSystem::hintChange() {
    Layer_newCueSystem& system = *scene_->systemLayer;
    system.isCanEquipAction(cue_->isCanEquip(system.curSelectPart()));
}

// Whatever was done in the bag, closing it works out the tab's mark again and switches the change
// hint off, as the player has now seen what there is.
void Logic_cueSystem::openBag(int part) {
    guide_->bagOpened();
    const auto bag = openDialog<Dialog_cueBag>(cue_, part);
    on(bag->evChange, [this, part](const EquipPtr& equip) { wear(part, equip); });
    on(bag->evClose, [this, part](bool byCross) {
        scene_->systemLayer->showNewEquipAction(part);
        scene_->systemLayer->isCanEquipAction(false);
        guide_->bagClosed(byCross);
    });
}

// The item is captured for the reply, which shows it, fits it and redraws the panel. After an
// error nothing on the screen changes.
void Logic_cueSystem::wear(int part, const EquipPtr& equip) {
    const auto worn = [this, equip](const Value& error, const Value&) {
        if (error.truth()) return print(Category::LOGIC, Level::ERROR, "wear a part: ", error);
        scene_->systemLayer->showChange(equip);
        scene_->systemLayer->changeEquip();
        scene_->systemLayer->isCanEquipAction(false);
        scene_->panelLayer->update();
        // update redraws the values alone, so the foot buttons need this second call.
        scene_->panelLayer->updateBtnState();
        guide_->equipUsed();
        hintAdvance();
    };
    net<Net_newCue>().wearEquip(part, cue_->id, equip, bound(worn));
}

void Logic_cueSystem::askToAdvance() {
    guide_->advancing();
    const auto question = openDialog<Dialog_frameIcon>(Config_dialog::getFrameDialogData("301028"));
    question->withAdvance(cue_->advanceCost(),
                          {cue_->advanceGain(CueProperty::nPow), cue_->advanceGain(CueProperty::nRot),
                           cue_->advanceGain(CueProperty::nAccu)},
                          cue_->nextLvLimit());
    // A no brings the hint back, so the button goes on asking while the cue can still advance.
    on(question->evClose, [this](bool confirmed) { confirmed ? advance() : hintAdvance(); });
}

void Logic_cueSystem::advance() {
    // An advance needs a cue at its level limit: with a limit of 20, level 19 gets a tip naming 20
    // and nothing is sent, while level 20 goes on.
    if (cue_->lv < cue_->lvLimit()) {
        openDialog<Dialog_pushTips>(Config_dialog::getPushTipsData("102006", {cue_->lvLimit()}));
        return;
    }
    // Draws the base values before the request, while the cue still holds the old ones, so there
    // is something to count up from.
    scene_->systemLayer->setPropertyMode(CueValue::base);
    // Covers both the request and the animation after it, so the error branch has to cancel it as
    // well.
    lock_ = ui::filter();
    net<Net_newCue>().advance(cue_->id, bound([this](const Value& error, const Value&) {
                                  if (error.truth()) {
                                      lock_.cancel();
                                      return print(Category::LOGIC, Level::ERROR, "advance a cue: ", error);
                                  }
                                  scene_->cueAdvanceIn(bound([this] {
                                      lock_.cancel();
                                      // The whole panel is filled again, not just the numbers,
                                      // because cost and buttons depend on the new state too.
                                      scene_->panelLayer->updateCurCue(cue_);
                                  }));
                              }));
}

void Logic_cueSystem::leave(const std::string& module, const Args& args) {
    lock_ = ui::filter();
    // Both arguments are copied into the callback: they come in as references, often to
    // temporaries that are gone when the animation ends.
    scene_->leaveCueSystem(bound([module, args] { leaveFor(module, args); }));
}
