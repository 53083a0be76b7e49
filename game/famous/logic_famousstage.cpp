/*
 * Holds what the stages played alone share: the scene and its table, the tips, the record of the
 * shots and its way to the server. A derived start() calls build(), adds its own listeners and
 * ends with open(); opened() follows when the first tips have gone. Strokes gather in shots_ until
 * finish() marks the stage as over, sends the record and hands the reply to settled(). If no
 * verdict comes, the same record can be sent again. The purchase of lives is shared with the map.
 */
#include "game/famous/logic_famousstage.h"

#include "framework/log/log_manager.h"
#include "game/famous/knowledge.h"
#include "game/famous/ready_tips.h"
#include "game/famous/unsent_stage.h"
#include "game/general/message_dialogs.h"
#include "game/match/logic_gamemenu.h"
#include "game/match/logic_poolgeneral.h"
#include "game/match/menu_panels.h"
#include "game/match/online/seats.h"
#include "game/match/scene_game.h"
#include "game/match/table/logic_gameaim.h"
#include "game/match/table/logic_gametable.h"
#include "game/match/table/widget_powerbar.h"
#include "game/match/titles/title_ballrow.h"
#include "game/match/titles/widget_titlebg.h"
#include "game/session/net_famousnewzel.h"
#include "game/session/net_friend.h"
#include "game/session/net_newcue.h"
#include "game/session/net_shop.h"
#include "game/session/reward_queue.h"
#include "game/session/user_info.h"

#include <cstdlib>

namespace {
constexpr const char *leaveStage = "301009", *stageUnsent = "301042", *noStage = "102001";
} // namespace

int Logic_famousStage::sceneNumber() const {
    // Takes the fourth and fifth characters: an id with 04 there belongs to scene 4. The id needs
    // at least three characters, or substr throws.
    return std::atoi(stageId_.substr(3, 2).c_str());
}

// False means that the player is already being led out and that scene_, table_ and boss_ were not
// made, so the caller has to return at once.
bool Logic_famousStage::build(const std::string& stageId, const std::optional<TableState>& map,
                              const char* skin, const std::string& gameType, const BossWords::Groups& words) {
    stageId_ = stageId;
    if (!map) {
        print(Category::LOGIC, Level::ERROR, "no table to play the stage ", stageId, " on");
        leave();
        openDialog("Dialog_pushTips", {noStage});
        return false;
    }
    // Taken before the scene is made and held until the derived class resets quiet_ at its result.
    quiet_ = net<RewardQueue>().hold();
    scene_ = make<Scene_game>();
    scene_->tableLogic->setTableByID(skin);
    table_ = make<Logic_poolGeneral>(*scene_, *map, gameType);
    table_->setCue(net<Net_newCue>().getCueByID(userInfo().getCurCue()), true);
    table_->canHitState();
    boss_ = make<Logic_famousBossGuide>(*scene_, stageId, words);
    seatPlayer(*scene_);
    scene_->titleBgWidget->addLeftBallHoles();
    scene_->titleBgWidget->leftBallBg->initLifeBalls(lives());
    fillMenu();
    // The boss steps aside as soon as the player aims or reaches for the power bar.
    on(scene_->aimLogic->evTouchDown, [this](Aim) { boss_->makeWay(); });
    on(scene_->powerBarWidget->evTouchDown, [this](int) { boss_->makeWay(); });
    on(scene_->evLeft, [this] { leave(); });
    const Value& place = Config_famousZel::getSceneData(Net_famousNewZel::sceneID(sceneNumber()));
    net<Net_friend>().setMyFriendStatus(
        Value::of({{"type", "famousGame"}, {"args", Value::list({place["basicData"]["name"]})}}));
    return true;
}

void Logic_famousStage::fillMenu() {
    Logic_gameMenu& menu = *scene_->menuLogic;
    menu.setBtIcon("famous");
    on(menu.evBtLeft, [this, &menu] {
        // If the call returns true, the tap was spent on the menu. The tips stay away once the
        // stage is over.
        if (!menu.clubMenuShowOrHide() && !isOver_) showTips();
    });
    on(menu.evBtRight, [&menu] { menu.clubMenuShowOrHide("option"); });
    on(menu.optionWidget->evExitGame, [this, &menu] {
        menu.clubMenuShowOrHide();
        askToLeave();
    });
}

void Logic_famousStage::open() {
    // Drawn once for the stage, so tips opened again from the menu show the same text.
    tip_ = Config_knowledge::getOneRdmData();
    showTips();
}

void Logic_famousStage::showTips() {
    on(openTips(tip_)->evGone, [this](const Value&) {
        // The tips can be opened often, but only their first closing starts the play; the flag
        // lets opened() through once.
        if (!std::exchange(isOpened_, true)) opened();
    });
}

std::shared_ptr<GameDialog> Logic_famousStage::openTips(const Value& tip) {
    const auto tips = openDialog<Dialog_famousReadyTips>(stageId_, tip, score(), tipReward());
    tips_ = tips;
    return tips;
}

TipReward Logic_famousStage::tipReward() const {
    return TipReward::ofStage(stageId_);
}

void Logic_famousStage::tellScore() {
    // tips_ does not keep the dialog alive, so a score that changes after it has closed is simply
    // not told.
    if (const auto tips = tips_.lock()) tips->setCurScore(score());
}

void Logic_famousStage::askToLeave() {
    if (isOver_) return;
    const auto question = openDialog<Dialog_frameIcon>(Config_dialog::getFrameDialogData(leaveStage));
    question_ = question;
    on(question->evClose, [this](bool confirmed) {
        // Asked again, because the last shot can end the stage while the question is open.
        if (confirmed && !isOver_) leave();
    });
}

int Logic_famousStage::lives() const {
    return net<Net_famousNewZel>().getLife();
}

void Logic_famousStage::leave() {
    leaveThroughLoading("famousReady");
}

// The record, and who judges it.

void Logic_famousStage::record(const char* type, const Value& args) {
    // Entries are added in the order of play: a placing of the cue ball stands before its stroke.
    shots_.add(Value::of({{"type", type}, {"args", args}}));
}

void Logic_famousStage::recordStroke(const char* type, const pool::Hit& hit, int number) {
    record(type, Value::of({{"cueID", userInfo().getCurCue()},
                            {"vigor", hit.force},
                            {"rx", hit.ax},
                            {"ry", hit.ay},
                            {"tx", hit.sx},
                            {"ty", hit.sy},
                            {"times", number}}));
}

void Logic_famousStage::finish() {
    // finish() runs again for each new attempt at sending; the exchange makes the exit button go
    // off only the first time.
    if (!std::exchange(isOver_, true)) scene_->menuLogic->optionWidget->setExitBtnState(false);
    // The lives are counted before the request, so settled() gets the number from before the
    // reply.
    const auto answered = [this, lives = lives()](const Value& error, const Value& reply) {
        const bool isJudged = unsentStage::isJudged(error);
        if (!error.truth()) {
            dialogManager().clearDialogs();
            return settled(reply, lives);
        }
        // An error that is itself a verdict would not change by sending again, so the stage is
        // left. After any other error the player chooses between another attempt and leaving.
        if (isJudged) return leave(); // however often it is told
        const auto question = openDialog<Dialog_frameIcon>(Config_dialog::getFrameDialogData(stageUnsent));
        on(question->evClose, [this](bool again) { again ? finish() : leave(); });
    };
    judge(shots_, bound(answered));
}

// Kept until then, in case that the phone dies.
void Logic_famousStage::judge(const Value& shots, GameNet::Callback answered) {
    unsentStage::keep(stageId_, shots);
    net<Net_famousNewZel>().finishGame(
        stageId_, shots,
        [id = stageId_, answered = std::move(answered)](const Value& error, const Value& reply) {
            if (unsentStage::isJudged(error)) unsentStage::forget(id);
            answered(error, reply);
        });
}

// Calls bought only after a purchase that succeeded; a refusal or an error ends without a word to
// the caller.
void buyLives(const std::string& dialog, std::function<void(int)> bought) {
    const auto offer = openDialog<Dialog_frameIcon>(Config_dialog::getFrameDialogData(dialog));
    offer->widthTimes(net<Net_famousNewZel>().getBuyLifeTimes());
    offer->evClose.add([bought = std::move(bought)](bool confirmed) {
        if (!confirmed) return;
        net<Net_shop>().buyLife(
            [bought, before = net<Net_famousNewZel>().getLife()](const Value& error, const Value&) {
                if (!error.truth()) bought(net<Net_famousNewZel>().getLife() - before);
            });
    });
}
