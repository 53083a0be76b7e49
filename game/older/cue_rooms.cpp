#include "game/older/cue_rooms.h"

#include "framework/log/log_manager.h"
#include "game/cue/dialog_cuebag.h"
#include "game/general/message_dialogs.h"
#include "game/session/net_newcue.h"
#include "game/session/net_profile.h"
#include "game/session/user_info.h"

void Logic_changeCue::start(const Args&) {
    scene_ = make<older::Scene_changeCue>();
    scene_->symbols()["btn_cueList_game_equip"].hide(); // the panel has one
    scene_->panel->setButtonType("equip");
    on(scene_->listLayer->evChooseCue, [this] { scene_->panel->updateCurCue(scene_->listLayer->curCue()); });
    on(scene_->panel->evBtnEquipTapped, [this] { use(); });
    on(scene_->titleLogic->evBack, [this] {
        lock_ = ui::filter();
        scene_->leaveCueList(bound([] { leaveFor("main"); }));
    });
    scene_->listLayer->setPieceAmount(userInfo().getCurNumByType("piece"));
    scene_->enterCueList(net<Net_newCue>().getCueListData(), nullptr);
}

void Logic_changeCue::use() {
    const CuePtr cue = scene_->listLayer->curCue();
    if (!cue->isOwned) return openDialog("Dialog_pushTips", {"102008"});
    net<Net_profile>().setCurCue(cue->id, bound([this](const Value& error, const Value&) {
                                     if (error.truth()) return;
                                     net<Net_newCue>().reSortCueList(); // for the next visit
                                     scene_->listLayer->update();
                                     scene_->panel->updateBtnState();
                                 }));
}

std::shared_ptr<Scene_cueList> Logic_cue::newScene() {
    room_ = make<older::Scene_gameCue>();
    on(room_->listLayer->evChooseCue, [this] { showPanel(); });
    return room_;
}

void Logic_cue::start(const Args& args) {
    Logic_cueList::start(args);
    on(room_->panel->evShow, [this] { seeWhole(&older::Scene_gameCue::enterShow); });
    on(room_->panel->evCombine, [this] { advance(); });
    on(room_->panel->evDebug, [this] { tune(); });
}

// Beside the parts of a cue that can rise to the next quality, the button for that goes on asking.
void Logic_cue::showPanel() {
    const Cue& chosen = *room_->listLayer->curCue();
    const bool asksToRise = room_->systemLayer && chosen.isCanAdvance();
    room_->panel->showCombineTips(asksToRise);
    if (room_->systemLayer)
        room_->panel->setButtonType(asksToRise ? "combine" : "show");
    else
        room_->panel->setButtonType(chosen.isOwned ? "upgrade" : "buy");
}

void Logic_cue::useCue() {
    if (!cue()->isOwned) return openDialog("Dialog_pushTips", {"102008"});
    Logic_cueList::useCue();
}

void Logic_cue::tellEnd(CueHold::Flow flow) {
    Logic_cueList::tellEnd(flow);
    if (flow == CueHold::Flow::noChips)
        openDialog<Dialog_pushTips>(Tip::of(Config_dialog::getErrTipsData("130106")));
}

void Logic_cue::refit() {
    leave([this] { openParts(); });
}

// From wherever the player is in the room, one step back.
void Logic_cue::goBack() {
    if (tuned_) return endTuning();
    if (isWhole_) return seeParts();
    if (!room_->systemLayer) return Logic_cueList::goBack();
    leaveParts([this] {
        room_->enterList(bound([this] {
            lock_.cancel();
            guide_->start();
        }));
    });
}

void Logic_cue::openParts() {
    lock_ = ui::filter();
    room_->panel->showLvUpAction(false);
    room_->panel->showAdvanceAction(false);
    room_->enterSystem(cue(), bound([this] {
                           lock_.cancel();
                           lesson_->start();
                       }));
    older::Layer_cueSystem& system = *room_->systemLayer;
    lesson_ = make<Guide_cueSystem>(rtAgent, room_->symbols(), *room_->panel, system, cue());
    on(system.evSelectPos,
       [this](int part) { room_->systemLayer->isCanEquipAction(cue()->isCanEquip(part)); });
    on(system.evEquipChange, [this](int part) { openBag(part); });
    on(system.evCueShowBack, [this] { seeParts(); });
    on(system.evCueAdvanceBack, [this] { seeParts(); });
    showPanel();
}

void Logic_cue::leaveParts(std::function<void()> left) {
    std::exchange(lesson_, nullptr)->remove();
    lock_ = ui::filter();
    room_->leaveSystem(bound(std::move(left)));
}

void Logic_cue::openBag(int part) {
    lesson_->bagOpened();
    const auto bag = openDialog<Dialog_cueBag>(cue(), part);
    on(bag->evChange, [this, part](const EquipPtr& equip) { wear(part, equip); });
    on(bag->evClose, [this, part] {
        room_->systemLayer->showNewEquipAction(part);
        room_->systemLayer->isCanEquipAction(false);
        lesson_->bagClosed();
    });
}

void Logic_cue::wear(int part, const EquipPtr& equip) {
    const auto worn = [this, equip](const Value& error, const Value&) {
        if (error.truth()) return print(Category::LOGIC, Level::ERROR, "wear a part: ", error);
        room_->systemLayer->showChange(equip);
        room_->systemLayer->changeEquip();
        room_->systemLayer->isCanEquipAction(false);
        room_->panel->update();
        showPanel();
        lesson_->equipUsed();
    };
    net<Net_newCue>().wearEquip(part, cue()->id, equip, bound(worn));
}

void Logic_cue::advance() {
    if (cue()->lv < cue()->lvLimit()) {
        openDialog<Dialog_pushTips>(Config_dialog::getPushTipsData("102006", {cue()->lvLimit()}));
        return;
    }
    lesson_->advancing();
    net<Net_newCue>().advance(cue()->id, bound([this](const Value& error, const Value&) {
                                  if (error.truth())
                                      return print(Category::LOGIC, Level::ERROR, "advance a cue: ", error);
                                  seeWhole(&older::Scene_gameCue::enterCombine);
                              }));
}

void Logic_cue::seeWhole(void (older::Scene_gameCue::*enter)(std::function<void()>)) {
    lock_ = ui::filter();
    isWhole_ = true;
    ((*room_).*enter)(bound([this] { lock_.cancel(); }));
}

void Logic_cue::seeParts() {
    lock_ = ui::filter();
    isWhole_ = false;
    showPanel();
    room_->panel->updateCurCue(cue());
    room_->leaveShow(bound([this] { lock_.cancel(); }));
}

void Logic_cue::tune() {
    leaveParts([this] {
        tuned_ = std::make_shared<Cue>(*cue());
        room_->enterDebug(tuned_, bound([this] { lock_.cancel(); }));
    });
}

void Logic_cue::endTuning() {
    if (tuned_->tecPortion.all == cue()->tecPortion.all) return leaveTuning();
    const auto question = openDialog<Dialog_frameIcon>(Config_dialog::getFrameDialogData("301025"));
    on(question->evClose, [this](bool confirmed) {
        if (!confirmed) return leaveTuning();
        net<Net_newCue>().cueTecPortion(cue()->id, tuned_->tecPortion,
                                        bound([this](const Value& error, const Value&) {
                                            if (!error.truth()) leaveTuning();
                                        }));
    });
}

void Logic_cue::leaveTuning() {
    lock_ = ui::filter();
    tuned_ = nullptr;
    room_->leaveDebug(bound([this] {
        openParts();
        room_->panel->updateCurCue(cue());
    }));
}
