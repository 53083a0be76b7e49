#include "game/guide/logic_guidehitball.h"

#include "game/general/guide_finger.h"
#include "game/guide/dialog_guidehitball.h"
#include "game/match/logic_poolgeneral.h"
#include "game/match/scene_game.h"
#include "game/match/table/logic_gameaim.h"
#include "game/match/table/logic_gametable.h"
#include "game/match/table/widget_gearbar.h"
#include "game/match/table/widget_powerbar.h"
#include "game/rules/guides.h"
#include "game/session/config_reward.h"
#include "game/session/net_guide.h"
#include "game/session/net_newcue.h"
#include "game/session/reward_queue.h"
#include "game/session/user_info.h"

namespace {
constexpr const char *mapId = "11501121", *tableId = "10601001";
constexpr int ball = 1;
constexpr double glideTime = 1, // of the aim to where it should be, in seconds
    retryPause = 1;             // before the server is asked again

pool::Hit idealOf(const Value& map) {
    const Value &aim = map["rotationStack"][1], &spin = map["spinStack"][1];
    return {map["powerStack"][1].whole(), aim[1].whole(), aim[2].whole(), spin[1].whole(), spin[2].whole()};
}
} // namespace

void Logic_guideHitBall::start(const Args&) {
    scene_ = make<Scene_game>();
    overlay_ = make<Dialog_guideHitBall>();
    clearTable();
    const Value& map = GameConfig::readDataByID(mapId);
    ideal_ = idealOf(map);
    table_ = make<Logic_poolGeneral>(*scene_, TableState::ofRecord(map["map"]));
    // Whatever the player pulls, the shot that is known to pot the ball is struck.
    table_->strokeOf = [this](const pool::Hit&) { return ideal_; };
    table_->createObjectBall(map["potStack"]);
    table_->setCue(net<Net_newCue>().getCueByID(userInfo().getCurCue()), false);
    table_->canHitState();
    table_->updateAimView({ideal_.ax, ideal_.ay});

    on(table_->evObjBall, [this](int met) {
        target_ = met;
        if (met == ball && step_ == Step::aiming) step_ = Step::found;
    });
    on(table_->evHitBegin, [this](const pool::Hit&) { overlay_->removeLineTips(); });
    // The stored shot pots the ball. If it ever didn't, nobody should be left on a dead table.
    on(table_->evHitEnd, [this](bool, bool) { finish(); });
    teachAim();
}

// Nothing distracts: there is no opponent, no time, no menu.
void Logic_guideHitBall::clearTable() {
    for (const char* part : {"CSD_titleBG", "area_menuGame_timebar", "area_menuGame_bg"})
        scene_->symbols()[part].hide();
    scene_->gearBarWidget->hideForever();
    scene_->tableLogic->setTableByID(tableId);
    overlay_->showLineTips();
}

void Logic_guideHitBall::teachAim() {
    scene_->powerBarWidget->waitBar();
    scene_->powerBarWidget->setIsCanForce(false);
    overlay_->changeGuideStep(1);
    Action_guideFinger& finger = *overlay_->fingerAction;
    on(finger.evAim,
       [aim = scene_->aimLogic->updateAimFactory()](Point at) mutable { aim.touchingFunc(at); });
    finger.startMove();
    on(scene_->aimLogic->evTouchDown, [this, &finger](Aim) {
        finger.stopMove();
        step_ = Step::aiming;
    });
    on(scene_->aimLogic->evTouchUp, [this](Aim) {
        if (step_ == Step::found && target_ == ball) teachPower();
    });
}

void Logic_guideHitBall::teachPower() {
    step_ = Step::pulling;
    overlay_->changeGuideStep(2);
    scene_->aimLogic->setIsCanAiming(false);
    table_->autoAiming({ideal_.ax, ideal_.ay}, glideTime);

    Widget_powerBar& bar = *scene_->powerBarWidget;
    bar.show();
    bar.setIsCanForce(true);
    const auto finger = make<Action_guideFinger>(bar.arrowNode());
    finger->startMoveFromUp();
    on(bar.evTouchDown, [this, finger](int) {
        finger->stopMove();
        table_->autoAiming({ideal_.ax, ideal_.ay}, 0); // a quick pull is over before the glide
    });
    on(bar.evTouchUp, [this, finger](int force) {
        if (force == 0) return finger->startMoveFromUp();
        overlay_->changeGuideStep(0);
    });
}

// The player goes on whatever the server says: to the first match, which is a guided one, or at worst to the lobby. A
// mark that is missing brings the lesson back at the next start.
void Logic_guideHitBall::finish(int tries) {
    if (userInfo().getIsGuideEnd(guides::firstStroke)) {
        leaveFor("main");
        return;
    }
    const std::function<void()> play = bound([] { leaveThroughLoading("grandReady", {true}); });
    const std::function<void()> failed = bound([this, tries] {
        if (tries > 1)
            own(rtAgent->after(retryPause, [this, tries] { finish(tries - 1); }));
        else
            leaveThroughLoading("main");
    });
    net<Net_guide>().finishGuide(guides::firstStroke, [play, failed](const Value& error, const Value& reply) {
        if (error.truth()) return failed();
        userInfo().setFinishGuides(guides::firstStroke);
        const Value won = Config_reward::obtain(reply["data"]["reward"]);
        won.size() > 0 ? showRewards(won, play) : play();
    });
}
