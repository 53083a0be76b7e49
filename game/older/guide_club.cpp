#include "game/older/guide_club.h"

#include "game/club/logic_clubgame.h"
#include "game/club/scene_clubready.h"
#include "game/general/citys.h"
#include "game/general/config_guide.h"
#include "game/general/widgets.h"
#include "game/match/online/matching.h"
#include "game/player/logic_generaltitle.h"
#include "game/player/widget_clubhead.h"
#include "game/rules/clubs.h"
#include "game/session/user_info.h"

static constexpr const char* greeting = "17102006"; // a guide

void Logic_guideClub::start(const Args&) {
    scene_ = make<Scene_clubReady>();
    matching_ = make<Matching>(rtAgent, "clubReady", "clubMatch");
    const Config_club& room = Config_club::of(Config_club::idOf(1));
    scene_->citysLogic->lockCityRange(1);
    scene_->citysLogic->initInfo(1);
    scene_->showRoom(room);
    scene_->setClubTaskInfo({});
    scene_->startWidget->showMasterTips(Config_guide::getGuideData(greeting), [] {});
    on(scene_->titleLogic->evBack, [] { leaveFor("main"); });
    on(scene_->startWidget->evStart, [this, fee = 1.0 * room.admission] {
        if (matching_->isRunning()) return;
        scene_->startWidget->hideMasterTips();
        scene_->leftClubHeadWidget->setInfo(userInfo().getBaseInfo());
        scene_->startMatch();
        scene_->matchHeadStart();
        scene_->hideCancel();
        matching_->start({"play.guideApply", "play.cancelApply", Value::of(), fee});
    });
    on(matching_->evFound, [this](const Value& record) { found(record); });
    on(matching_->evEnded, [this] {
        scene_->matchHeadEnd();
        scene_->cancelMatch();
    });
}

void Logic_guideClub::found(const Value& record) {
    scene_->matchHeadEnd();
    scene_->rightClubHeadWidget->setInfo(record["enemy"]);
    scene_->matchingFxAction->fxShow(bound([record] { leaveThroughLoading("guideClubGame", {record}); }));
}

void Logic_guideClubGame::start(const Args& args) {
    PvpMode mode = clubMode(Config_club::idOf(1), "clubGame");
    mode.rules.aimHelp = BattleRules::AimHelp::grouped;
    mode.mustAgree = true;
    mode.isHost = true;
    mode.praise = &Net_praise::guideClubPraiseReward;
    begin(std::move(mode), args[0]);
}
