/*
 * Lets the player tune a copy of an owned cue and sends the result to the server if it differs and
 * the player agrees. start gives the copy to the scene; on the way back it is compared with cue_,
 * which leads either straight to leave or through askToSave and save. The first visit to each tab
 * brings its lesson, after a general one.
 */
#include "game/cue/logic_cuedebug.h"

#include "framework/log/log_manager.h"
#include "game/cue/cue_lessons.h"
#include "game/general/message_dialogs.h"
#include "game/session/net_newcue.h"
#include "game/session/user_info.h"

namespace {
// Tabs count from 1: tab 1 takes the first lesson, tab 3 the last.
constexpr const char* tabLessons[] = {guides::tunePower, guides::tuneAim, guides::tuneSpin};
} // namespace

void Logic_cueDebug::start(const Args& args) {
    cue_ = net<Net_newCue>().getCueByID(args[0].text());
    if (!cue_ || !cue_->isOwned) {
        print(Category::LOGIC, Level::ERROR, "tune no cue of the player's: ", args[0]);
        // Put off to the next tick so that start has returned before the module is left.
        rtAgent->nextTick([] { leaveFor("cueList"); });
        return;
    }
    tuned_ = std::make_shared<Cue>(*cue_);
    scene_ = make<Scene_cueDebug>(tuned_);
    on(scene_->debugLayer->evSelect, [this](int tab) { teach(tab); });
    on(scene_->titleLogic->evBack,
       [this] { tuned_->tecPortion.all == cue_->tecPortion.all ? leave() : askToSave(); });
    scene_->enterCueDebug();
}

// The touch lock lasts until the general talk is over; then come the instructions, and after them
// the lesson of the chosen tab.
void Logic_cueDebug::teach(int tab) {
    if (userInfo().getIsGuideEnd(guides::tuneCue)) return teachTab(tab);
    lock_ = ui::filter();
    finishLesson(guides::tuneCue);
    scene_->debugLayer->NPCTalk(guides::tuneCue, bound([this, tab] {
                                    lock_.cancel();
                                    showInstructions(guides::tuneCue, bound([this, tab] { teachTab(tab); }));
                                }));
}

void Logic_cueDebug::teachTab(int tab) {
    const char* lesson = tabLessons[tab - 1];
    if (userInfo().getIsGuideEnd(lesson)) return scene_->debugLayer->endNPCTalk();
    finishLesson(lesson);
    scene_->debugLayer->NPCTalk(lesson);
}

void Logic_cueDebug::askToSave() {
    const auto question = openDialog<Dialog_frameIcon>(Config_dialog::getFrameDialogData("301025"));
    // Declining drops the copy, and the cue keeps its old tuning.
    on(question->evClose, [this](bool confirmed) { confirmed ? save() : leave(); });
}

// A refusal leaves the screen as it is: the player may try again.
void Logic_cueDebug::save() {
    net<Net_newCue>().cueTecPortion(
        cue_->id, tuned_->tecPortion, bound([this](const Value& error, const Value&) {
            if (error.truth()) return print(Category::LOGIC, Level::ERROR, "tune a cue: ", error);
            leave();
        }));
}

void Logic_cueDebug::leave() {
    lock_ = ui::filter();
    scene_->leaveCueDebug(bound([id = cue_->id] { leaveFor("cueSystem", {id}); }));
}
