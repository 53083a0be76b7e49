/*
 * Leads a player from the club's waiting room into a match with the coach. The first logic fixes
 * city and room, and a tap on start runs the matching; when an opponent is found, his record
 * travels through the loading screen to the second logic as args[1]. That one turns the club's
 * rules into a lesson, then hooks the coach's lines and the picture tips to the table's events.
 */
#include "game/older/guide_club.h"

#include "engine/view/textkeys.h"
#include "framework/gameui/widget.h"
#include "game/club/logic_clubgame.h"
#include "game/club/scene_clubready.h"
#include "game/general/citys.h"
#include "game/general/config_guide.h"
#include "game/general/widgets.h"
#include "game/match/online/matching.h"
#include "game/match/online/net_club.h"
#include "game/match/scene_game.h"
#include "game/older/game_tips.h"
#include "game/older/one_button.h"
#include "game/player/matching_panel.h"
#include "game/rules/clubs.h"

namespace {
constexpr const char *invitation = "17102001", *challenge = "17102002",
                     *afterFirstShot = "17102003"; // guides
} // namespace

// Nothing but the start button takes touches.
void Logic_guideClub::start(const Args&) {
    scene_ = make<Scene_clubReady>();
    matching_ = make<Matching>(rtAgent, "clubReady", "clubMatch");
    scene_->citysLogic->lockCityRange(1);
    scene_->citysLogic->initInfo(1);
    scene_->showRoom(Config_club::of(coachRoom));
    // Emptied first, then filled when the reply comes; on an error the panel simply stays empty.
    scene_->setClubTaskInfo({});
    net<Net_club>().getClubTask(1, bound([this](const Value& error, const Value& task) {
                                    if (!error.truth()) scene_->setClubTaskInfo(task);
                                }));
    scene_->startWidget->showMasterTips(Config_guide::getGuideData(invitation), [] {});
    on(scene_->startWidget->evStart, [this] { startMatch(); });
    on(matching_->evFound, [this](const Value& record) { found(record); });
    on(matching_->evEnded, [this] { scene_->cancelMatch(); });
    older::leaveOnly(scene_->startWidget->symbols()["btn_readyStart_start"], scene_->rootNode());
}

void Logic_guideClub::startMatch() {
    // A second tap while the search runs would start another one.
    if (matching_->isRunning()) return;
    // The scene and the matching get the same fee, read from the room's record.
    const double fee = Config_club::of(coachRoom).admission;
    scene_->startMatch(fee);
    scene_->matching->hideCancel();
    matching_->start(
        {"play.guideApply", "play.cancelApply", Value::of({{"id", coachLevel}, {"withVudizo", false}}), fee});
}

void Logic_guideClub::found(const Value& record) {
    // The name must be replaced before the scene shows the opponent.
    record["enemy"].set("nickname", textkeys::replace("${THE_COACH}"));
    scene_->found(record["enemy"], bound([record] {
                      leaveThroughLoading("guideClubGame", {coachRoom, record});
                  }));
}

// He leaves after the match, and there is no other.
void Logic_guideClubGame::start(const Args& args) {
    // Begins as the ordinary club mode of this room; the lines below change only what the lesson
    // needs, such as the coach's turn time and his level as the experience.
    PvpMode mode = clubMode(coachRoom, "clubGame");
    mode.rules.aimHelp = BattleRules::AimHelp::none;
    mode.rules.turnTime = coachTurn;
    mode.experience = coachLevel;
    mode.mustAgree = true;
    mode.quittersLearn = false;
    mode.isHost = true;
    mode.praise = &Net_praise::guideClubPraiseReward;
    begin(std::move(mode), args[1]);
}

void Logic_guideClubGame::seated(Scene_game& scene, Logic_battleGame& battle) {
    Logic_poolEight& table = *battle.poolLogic;
    const auto say = [&table](const char* line) {
        table.enemyTalk(Config_guide::getGuideData(line)["basicData"]);
    };
    table.setMaster(true);
    say(challenge);
    // The flag lives inside the lambda, which is mutable for that reason: exchange gives true
    // once, so later strokes stay silent. The first stroke counts whoever plays it.
    on(table.evHitEnd, [say, isFirst = true](bool, bool) mutable {
        if (std::exchange(isFirst, false)) say(afterFirstShot);
    });
    const auto tips = make<Logic_guideGameTips>(scene.symbols()["cont_contentGame_act_game"]);
    // The same trick for the first turn; guideStart may still show nothing if this set has been
    // seen often enough.
    on(table.evTurn, [tips = tips.get(), isFirst = true](int, bool) mutable {
        if (std::exchange(isFirst, false)) tips->guideStart(3);
    });
}
