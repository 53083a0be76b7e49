/*
 * Runs two rooms for cues: one just to pick a cue for play, and one where the player moves between
 * the shelf, a cue's parts, the whole cue and the tuning of a copy. The second keeps its place in
 * systemLayer, isWhole_ and tuned_, which decide what going back means and which button the panel
 * offers. Moves between views hold a touch lock until the new view has arrived. Changes to a cue
 * go to the host first, and the views follow when it answers without an error.
 */
#include "game/older/cue_rooms.h"

#include "framework/log/log_manager.h"
#include "game/general/message_dialogs.h"
#include "game/older/cues.h"
#include "game/older/part_exchange.h"
#include "game/rules/errors.h"
#include "game/session/net_newcue.h"
#include "game/session/net_profile.h"
#include "game/session/user_info.h"

namespace {
constexpr const char* firstPart = "17107010"; // what the host says of it
}

void Logic_changeCue::start(const Args&) {
    scene_ = make<older::Scene_changeCue>();
    for (const char* one : {"btn_cueList_game_equip", "s9_cueList_bg_piece_1"})
        scene_->symbols()[one].hide(); // the panel has a button, and nothing costs pieces here
    scene_->panel->setButtonType("equip");
    on(scene_->listLayer->evChooseCue, [this] { scene_->panel->updateCurCue(scene_->listLayer->curCue()); });
    on(scene_->panel->evBtnEquipTapped, [this] { use(); });
    on(scene_->titleLogic->evBack, [this] {
        // The lock isn't cancelled here, as the player leaves for another place when the list has
        // gone.
        lock_ = ui::filter();
        scene_->leaveCueList(bound([] { leaveFor("main"); }));
    });
    scene_->enterCueList(net<Net_newCue>().getCueListData(), nullptr);
}

void Logic_changeCue::use() {
    const CuePtr cue = scene_->listLayer->curCue();
    // The button takes taps for such a cue too, so the answer is a message and no request is sent.
    if (!cue->isOwned) return openDialog("Dialog_pushTips", {"102008"});
    net<Net_profile>().setCurCue(cue->id, bound([this](const Value& error, const Value&) {
                                     // After an error the shelf and the button stay as they were.
                                     if (error.truth()) return;
                                     net<Net_newCue>().reSortCueList(); // for the next visit
                                     scene_->listLayer->update();
                                     scene_->panel->updateBtnState();
                                 }));
}

std::shared_ptr<Scene_cueList> Logic_cue::newScene() {
    // The scene is kept here under its own type, as the rest of the class needs more than the
    // base's Scene_cueList offers.
    room_ = make<older::Scene_gameCue>();
    return room_;
}

void Logic_cue::start(const Args& args) {
    // This goes first: room_ has to be set before its events can be listened to.
    Logic_cueList::start(args);
    on(room_->panel->evShow, [this] { seeWhole(&older::Scene_gameCue::enterShow); });
    on(room_->panel->evCombine, [this] { advance(); });
    on(room_->panel->evDebug, [this] { tune(); });
    on(room_->shelf->evEquipCue, [this] { refit(); });
}

void Logic_cue::showCue() {
    Logic_cueList::showCue();
    showPanel();
}

// Beside the parts of a cue that can rise to the next quality, the button for that goes on asking.
void Logic_cue::showPanel() {
    const older::Cue chosen(cue());
    // On the shelf this is false whatever the cue, and the button is "upgrade" or "buy" by
    // ownership. Among the parts, a cue that can rise gets "combine" with the light round it, and
    // any other gets "show".
    const bool asksToRise = room_->systemLayer && chosen.checkCanUpgrade();
    room_->panel->showMixTipsAction(asksToRise);
    if (room_->systemLayer)
        room_->panel->setButtonType(asksToRise ? "combine" : "show");
    else
        room_->panel->setButtonType(chosen.live()->isOwned ? "upgrade" : "buy");
}

void Logic_cue::useCue() {
    if (!cue()->isOwned) return openDialog("Dialog_pushTips", {"102008"});
    Logic_cueList::useCue();
}

void Logic_cue::tellEnd(CueHold::Flow flow) {
    Logic_cueList::tellEnd(flow);
    // Running out of chips ends the hold like any other flow, and is then also told as an error.
    if (flow == CueHold::Flow::noChips) showServerError(errors::tooFewChips);
}

void Logic_cue::refit() {
    leave([this] { openParts(); });
}

// From wherever the player is in the room, one step back.
void Logic_cue::goBack() {
    // The order matters. The whole cue is seen from among the parts, so isWhole_ is tested before
    // systemLayer; otherwise one step back would lead straight to the shelf.
    if (tuned_) return endTuning();
    if (isWhole_) return seeParts();
    if (!room_->systemLayer) return Logic_cueList::goBack();
    leaveParts([this] {
        // The lock that leaveParts took lasts through this second move as well, and is cancelled
        // when the list is in.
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
    // The callback uses lesson_, which is made after this call, so it must not run before
    // openParts has gone on. The layer, in contrast, has to exist as soon as enterSystem returns.
    room_->enterSystem(cue(), bound([this] {
                           lock_.cancel();
                           lesson_->start();
                       }));
    older::Layer_cueSystem& system = *room_->systemLayer;
    lesson_ = make<Guide_cueSystem>(rtAgent, room_->symbols(), *room_->panel, system, cue());
    on(system.evSelectPos,
       [this](int part) { room_->systemLayer->isCanEquipAction(cue()->isCanEquip(part)); });
    on(system.evEquipChange, [this](int part) { offerPart(part); });
    on(system.evCueShowBack, [this] { seeParts(); });
    on(system.evCueAdvanceBack, [this] { seeParts(); });
    // Comes last, because the type of the button depends on systemLayer being there.
    showPanel();
}

void Logic_cue::leaveParts(std::function<void()> left) {
    // The lesson is built on the system layer, so it ends before that layer is left. From here
    // until openParts runs again lesson_ is null.
    std::exchange(lesson_, nullptr)->remove();
    room_->panel->showCombineTips(false); // the lesson's, on a button that isn't there on the shelf
    lock_ = ui::filter();
    room_->leaveSystem(bound(std::move(left)));
}

void Logic_cue::offerPart(int place) {
    const older::PartOffer offer = older::PartOffer::of(*cue(), place);
    // Without a part to offer no bag opens, and the lesson isn't told of one.
    if (!offer.part) return openDialog("Dialog_pushTips", {"102007"});
    lesson_->bagOpened();
    const auto exchange = openDialog<older::Dialog_equipShow>(offer);
    // The place and the offer are copied into the callback, which runs after this method has
    // returned.
    on(exchange->evEquip, [this, place, offer] { wear(place, offer.part); });
    on(exchange->evClose, [this, place] {
        // Closing without a change can still leave something to point out, so both marks are set
        // again for this place.
        room_->systemLayer->showNewEquipAction(place);
        room_->systemLayer->isCanEquipAction(cue()->isCanEquip(place));
        lesson_->bagClosed();
    });
    on(exchange->evToMarket, [] { openDialog("Dialog_shop", {1}); });
    on(exchange->evToFamous, [] { leaveThroughLoading("famousReady"); });
    on(exchange->evToLadder, [] { leaveThroughLoading("ladderReady"); });
}

void Logic_cue::wear(int part, const EquipPtr& equip) {
    const auto worn = [this, equip](const Value& error, const Value&) {
        if (error.truth()) return print(Category::LOGIC, Level::ERROR, "wear a part: ", error);
        room_->systemLayer->showChange(equip);
        room_->systemLayer->changeEquip();
        // The place has just been filled, so its mark is taken away without asking the cue again.
        room_->systemLayer->isCanEquipAction(false);
        room_->panel->update();
        // A new part may make the cue ready to rise, which changes the button from "show" to
        // "combine".
        showPanel();
        lesson_->equipUsed({firstPart});
    };
    net<Net_newCue>().wearEquip(part, cue()->id, equip, bound(worn));
}

void Logic_cue::advance() {
    // A cue below its highest level can't rise; the player is told that level and no request is
    // sent.
    if (const older::Cue chosen(cue()); !chosen.checkIsMaxLv()) {
        openDialog<Dialog_pushTips>(Config_dialog::getPushTipsData("102006", {chosen.maxLv()}));
        return;
    }
    lesson_->advancing();
    older::Net_cue::advance(cue()->id, bound([this](const Value& error, const Value&) {
                                if (error.truth())
                                    return print(Category::LOGIC, Level::ERROR, "advance a cue: ", error);
                                // The same way as for looking at the whole cue, but with the
                                // scene's other entrance, so going back leads to the parts from
                                // either.
                                seeWhole(&older::Scene_gameCue::enterCombine);
                            }));
}

void Logic_cue::seeWhole(void (older::Scene_gameCue::*enter)(std::function<void()>)) {
    lock_ = ui::filter();
    // Set when the move begins, not when it ends, so the state already names the view that is
    // coming.
    isWhole_ = true;
    ((*room_).*enter)(bound([this] { lock_.cancel(); }));
}

void Logic_cue::seeParts() {
    lock_ = ui::filter();
    isWhole_ = false;
    // The type is set before the panel gets the cue, so its update shows the buttons that belong
    // to the parts.
    showPanel();
    room_->panel->updateCurCue(cue());
    room_->leaveShow(bound([this] { lock_.cancel(); }));
}

void Logic_cue::tune() {
    leaveParts([this] {
        // Tuning works on a copy, so cue() keeps the old portions for the comparison in endTuning.
        // The copy is made when the parts have been left, and the lock from leaveParts holds until
        // the tuning is in.
        tuned_ = std::make_shared<Cue>(*cue());
        room_->enterDebug(tuned_, bound([this] { lock_.cancel(); }));
    });
}

void Logic_cue::endTuning() {
    // Without a difference there is nothing to ask. Otherwise a "no" drops the copy, and a "yes"
    // sends its portions; if the host answers with an error, tuned_ stays and the player is still
    // tuning, with the changes kept.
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
    // Cleared before the parts open again, or going back from them would be taken for the end of
    // tuning.
    tuned_ = nullptr;
    room_->leaveDebug(bound([this] {
        // openParts takes a lock of its own and cancels it when the parts are in, so none is
        // cancelled here. The panel then gets the real cue in place of the copy.
        openParts();
        room_->panel->updateCurCue(cue());
    }));
}
