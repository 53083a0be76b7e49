/*
 * Runs the lessons on fitting parts and on raising a cue's quality, as a chain of callbacks. Each
 * talk, request or animation starts the next step when it ends, and lock_ holds back touches in
 * between. The bag's opening and closing and the first fitted part are reported from outside;
 * after that fitFrom() walks through the remaining places by itself and ends in start(), which
 * looks for the next lesson.
 */
#include "game/cue/guide_cuesystem.h"

#include "framework/gameui/gameui.h"
#include "framework/log/log_manager.h"
#include "game/cue/cue_lessons.h"
#include "game/cue/layer_newcuepropertypanel.h"
#include "game/cue/layer_newcuesystem.h"
#include "game/session/net_newcue.h"
#include "game/session/net_newequip.h"
#include "game/session/user_info.h"

namespace {
constexpr int lastPart = 6, plainQuality = 1;
}

Guide_cueSystem::Guide_cueSystem(const Agent& agent, const gameui::Symbols& symbols,
                                 Layer_newCuePropertyPanel& panel, Layer_newCueSystem& system, CuePtr cue)
    : GameObject(agent), symbols_(symbols), panel_(panel), system_(system), cue_(std::move(cue)) {
    on(system_.evSelectPos, [this](int) {
        // While lock_ is held, a talk or the fitting is under way or the hand already points, so a
        // selection changes nothing.
        if (!userInfo().getIsGuideEnd(guides::fitParts) && !lock_) pointAtChange();
    });
}

void Guide_cueSystem::start() {
    if (!userInfo().getIsGuideEnd(guides::fitParts))
        teachEquip();
    else if (!userInfo().getIsGuideEnd(guides::advanceCue) && cue_->isCanAdvance())
        teachAdvance();
}

void Guide_cueSystem::teachEquip() {
    lock_ = ui::filter();
    sayInTurn({guides::sixParts}, [this] {
        // The lock has to go before the instructions open, as it would keep touches from them.
        lock_.cancel();
        showInstructions(guides::sixParts, bound([this] { pointAtChange(); }));
    });
}

void Guide_cueSystem::teachAdvance() {
    panel_.showCombineTips(true);
    lock_ = ui::filter();
    sayInTurn({guides::finerCue}, [this] {
        lock_.cancel();
        showInstructions(guides::finerCue, bound([this] { panel_.removeMasterWidget(); }));
    });
}

// Only that button and the way back take touches.
void Guide_cueSystem::pointAtChange() {
    system_.isShowClickAction(true);
    ui::TouchEvent::Allowed open;
    for (const char* button : {"btn_cueSystem_equip_change", "btn_titleGeneral_back"})
        open.push_back(symbols_[button].uiNode().weak_from_this());
    lock_ = ui::filter(std::move(open));
}

void Guide_cueSystem::bagOpened() {
    // The filter lets through just two buttons of the screen beneath, so the bag couldn't be used
    // while it lasts.
    lock_.cancel();
    system_.isShowClickAction(false);
}

// A tap beside it may be an accident: nobody has to hear all of it again for that.
void Guide_cueSystem::bagClosed(bool byCross) {
    if (!userInfo().getIsGuideEnd(guides::fitParts)) byCross ? teachEquip() : pointAtChange();
}

void Guide_cueSystem::advancing() {
    // The lesson ends with the wish to advance, whatever comes of it.
    if (!userInfo().getIsGuideEnd(guides::advanceCue)) finishLesson(guides::advanceCue);
    panel_.showCombineTips(false);
}

void Guide_cueSystem::equipUsed(std::vector<const char*> praise) {
    if (userInfo().getIsGuideEnd(guides::fitParts)) return;
    // This lock lasts through the praise and all the automatic fitting, until the last talk in
    // fitFrom() is over.
    lock_ = ui::filter();
    praise.push_back(guides::partFitted);
    finishLesson(guides::fitParts, bound([this, praise] { sayInTurn(praise, [this] { fitFrom(1); }); }));
}

// The first plain part for each place that is still empty. One that is missing or refused is left out.
void Guide_cueSystem::fitFrom(int part) {
    EquipPtr spare;
    // The step to the next part runs before the test for a spare. If places 1 and 2 are filled and
    // a spare turns up for 3, the loop ends with part at 4, which is why the place is read from
    // the spare below.
    for (; part <= lastPart && !spare; ++part)
        if (!cue_->getEquipByPos(part)) spare = net<Net_newEquip>().getEquipByArgs(plainQuality, part);
    if (!spare)
        return sayInTurn({guides::allFitted, guides::betterParts}, [this] {
            panel_.removeMasterWidget();
            lock_.cancel();
            // fitParts is over by now, so this can only lead on to the lesson on advancing, if the
            // cue is ready for it.
            start();
        });
    const int position = spare->position();
    system_.selectCuePart(position);
    net<Net_newCue>().wearEquip(
        position, cue_->id, spare, bound([this, position](const Value& error, const Value&) {
            if (error.truth()) {
                print(Category::LOGIC, Level::ERROR, "fit part ", position, ": ", error);
                // Going on from the next place keeps a refused part from being asked for again
                // without end.
                return fitFrom(position + 1);
            }
            panel_.update();
            panel_.updateBtnState();
            // The next place waits for this callback, so the parts change one after another.
            system_.changeEquip(bound([this, position] { fitFrom(position + 1); }));
        }));
}

void Guide_cueSystem::sayInTurn(std::vector<const char*> talks, std::function<void()> over) {
    if (talks.empty()) return over();
    const std::string now = talks.front();
    talks.erase(talks.begin());
    // Each step carries its own copy of the talks still to come, and the empty list at last calls
    // over().
    panel_.masterTalk(now, bound([this, talks, over = std::move(over)] { sayInTurn(talks, over); }));
}
