/*
 * Runs one match between two players, from the server's record to the way out. begin builds the
 * scene and the battle, connects their events and only then starts play. A decided match goes from
 * ended through a chain in which one step starts the next: praise, cue bonus, refreshed data,
 * experience tips, result; a void one skips the first two. isOver_, isGivingUp_ and unheard_
 * settle what happens when a result and a surrender cross.
 */
#include "game/match/online/logic_pvpgame.h"

#include "framework/log/log_manager.h"
#include "game/general/config_talk.h"
#include "game/general/message_dialogs.h"
#include "game/match/logic_gamemenu.h"
#include "game/match/menu_panels.h"
#include "game/match/net_praise.h"
#include "game/match/online/seats.h"
#include "game/match/results/logic_gameresult.h"
#include "game/match/scene_game.h"
#include "game/match/titles/title_card.h"
#include "game/rules/errors.h"
#include "game/session/net_friend.h"
#include "game/session/net_newcue.h"
#include "game/session/reward_queue.h"
#include "game/session/user_info.h"

namespace {
// Value lists count from 1, so the loop includes size() itself: three packs are owned[1] to
// owned[3], and a size of 0 gives an empty vector.
std::vector<std::string> ownedPacks() {
    std::vector<std::string> packs;
    const Value& owned = userInfo().get("talkPacks");
    for (int i = 1; i <= owned.size(); ++i) packs.push_back(owned[i].text());
    return packs;
}
} // namespace

void Logic_pvpGame::begin(PvpMode mode, const Value& record) {
    // Kept before the record is tested, because abandoned reads mode_.back on its way out.
    mode_ = std::move(mode);
    if (!isBattle(record)) {
        print(Category::LOGIC, Level::ERROR, "no match in the record for ", mode_.rules.praise);
        return abandoned();
    }
    quiet_ = net<RewardQueue>().hold();
    scene_ = make<Scene_game>();
    seatPlayer(*scene_);
    seatEnemy(*scene_, record["enemy"]);
    battle_ = make<Logic_battleGame>(*scene_, record, mode_.rules);
    fillMenu();
    // The panel is filled from battle_->enemy(), so the battle has to be made first.
    makePanel(scene_->resultLogic->panel());

    Logic_poolEight& table = *battle_->poolLogic;
    on(table.evResult, [this](bool isWon) {
        // A result that arrives while a surrender is still unanswered is only noted; the reply in
        // giveUp decides whether it is shown.
        if (isGivingUp_)
            unheard_ = isWon;
        else
            ended(isWon);
    });
    on(table.evReplay, [this](bool isWanted) {
        if (panel_) panel_->enemyInfo->showReplayTips(isWanted);
    });
    // Between the rounds of a cup nobody goes home.
    if (!mode_.isHost && !mode_.isRound)
        on(table.evQuit, [this] {
            if (panel_) panel_->enemyInfo->showReplayTips(false);
        });
    on(battle_->evAbandoned, [this] { abandoned(); });
    on(scene_->evLeft, [this] { leave(); });
    on(scene_->evRight, [this] { more(); });
    seated(*scene_, *battle_);
    net<Net_friend>().setMyFriendStatus(mode_.presence);
    battle_->startBattle();
}

void Logic_pvpGame::makePanel(gameui::UIBase& father) {
    panel_ = newPanel(father);
    panel_->playerInfo->initInfo(userInfo().getBaseInfo());
    panel_->enemyInfo->initInfo(battle_->enemy());
}

void Logic_pvpGame::fillMenu() {
    Logic_gameMenu& menu = *scene_->menuLogic;
    menu.setBtIcon("club");
    menu.addTalkMenu(ownedPacks());
    on(menu.evBtLeft, [&menu] { menu.clubMenuShowOrHide("talk"); });
    on(menu.evBtRight, [&menu] { menu.clubMenuShowOrHide("option"); });
    on(menu.talkWidget->evTalk, [this, &menu](const std::string& id) {
        battle_->poolLogic->playerTalk(Config_talk::getSoundData(id)["basicData"]);
        menu.talkWidget->slient();
        menu.clubMenuShowOrHide();
    });
    on(menu.optionWidget->evExitGame, [this, &menu] {
        menu.clubMenuShowOrHide();
        askToGiveUp();
    });
}

// The end. The match itself is booked at once; what the server adds is booked as it comes. Then all that is still
// being said is heard out, and the result shows whatever has failed meanwhile.

void Logic_pvpGame::ended(bool isWon) {
    isOver_ = true;
    isWon_ = isWon;
    scene_->menuLogic->optionWidget->setExitBtnState(false);
    // question_ is emptied before the dialog hides, and isOver_ is already set, so a close event
    // from it can't start giving up.
    if (question_) std::exchange(question_, nullptr)->dialogHide();
    const Value& verdict = battle_->poolLogic->verdict();
    if (verdict["isVoid"].truth()) return cancelled();
    if (verdict["hasNoExp"].truth()) scene_->changeTipsLogic->setIsCanGetExp(false);
    // With the prize in it, when the server tells the total.
    if (isWon && !verdict["chip"].isNumber()) userInfo().testAddCurrency("chip", mode_.prize);
    decided(isWon);
    askPraise();
}

// The fee is back, where there was one, and nothing else has changed.
void Logic_pvpGame::cancelled() {
    // showPanel still counts the prize, so it becomes 0 here; without cueBonus, showResult leaves
    // out the cue reward.
    mode_.prize = 0;
    mode_.cueBonus = nullptr;
    scene_->changeTipsLogic->setIsCanGetExp(false);
    tellIfVoid(battle_->poolLogic->verdict());
    tellChanges();
}

void Logic_pvpGame::askPraise() {
    (net<Net_praise>().*mode_.praise)(mode_.level, battle_->poolLogic->praiseLogic->getPraiseList(),
                                      bound([this](const Value&, const Value& data) {
                                          // The second number is the other player's and is cut
                                          // only for a VIP: with a share of 0.5, a chipNum of 30
                                          // and 40 becomes {30, 20}.
                                          const double share =
                                              battle_->enemy()["vipLv"].truth() ? mode_.enemyVipShare : 1;
                                          const Value& chips = data["chipNum"];
                                          praiseChips_ = {chips[1].number(), chips[2].number() * share};
                                          if (panel_ && !(chips[1].isNumber() && chips[2].isNumber()))
                                              panel_->praise->hideChips();
                                          askCueBonus();
                                      }));
}

void Logic_pvpGame::askCueBonus() {
    if (!mode_.cueBonus) return tellChanges();
    net<Net_newCue>().getCueGainReward(mode_.cueBonus,
                                       mode_.bonusLevel.empty() ? mode_.level : mode_.bonusLevel,
                                       bound([this](const Value&, const Value& bonus) {
                                           cueBonus_ = bonus;
                                           tellChanges();
                                       }));
}

// Three waits, one inside the other: the mode's request, the scene's intervals, then the tips. An
// override of refresh has to call done, or the result never appears.
void Logic_pvpGame::tellChanges() {
    refresh(bound([this] {
        scene_->isAllIntervalEnd(bound([this] {
            scene_->changeTipsLogic->show({mode_.system, mode_.experience, isWon_},
                                          bound([this] { showResult(); }));
        }));
    }));
}

void Logic_pvpGame::showResult() {
    Logic_gameResult& result = *scene_->resultLogic;
    showButtons(*scene_);
    result.sayWhoPlayed(battle_->poolLogic->verdict());
    result.startBallResult(isWon_, mode_.ball);
    if (mode_.cueBonus) result.showCueReward("${CLUB_CUE_BONUS}", userInfo().getCurCue(), cueBonus_);
    showPanel(result);
    // The hold from begin ends last, when the result is already up, so that nothing held back
    // comes before it.
    quiet_.reset();
}

// Uses panel_ without a test, so a mode that overrides makePanel without calling this class's
// version must override this too. isRound wins over keepsScore. With a prize of 500, a loss hands
// {0, 500} to updateRoleChips.
void Logic_pvpGame::showPanel(Logic_gameResult& result) {
    panel_->playerInfo->winOrLose(isWon_);
    panel_->enemyInfo->winOrLose(!isWon_);
    celebrate(*scene_);
    if (mode_.isRound) {
        result.hideTotalScore();
    } else if (mode_.keepsScore) {
        result.updateTotalScore(isWon_ ? 1 : 0, isWon_ ? 0 : 1);
    } else {
        result.showOutcome(isWon_);
        result.updateTotalScore(mode_.prize);
    }
    panel_->updateRoleChips({isWon_ ? mode_.prize : 0, isWon_ ? 0 : mode_.prize}, [this] { countPraise(); });
}

PraiseTally::Levels Logic_pvpGame::praises() const {
    const Logic_praise& praise = *battle_->poolLogic->praiseLogic;
    return {praise.account(0).levels, praise.account(1).levels};
}

void Logic_pvpGame::showButtons(Scene_game& scene) {
    scene.resultLogic->setBtnIcon("exit", nullptr, moreWord(isWon_));
}

void Logic_pvpGame::countPraise() {
    // The panel gets praiseChips_ in any case, but they are added to the role chips only outside a
    // round and with a weight of 1.
    panel_->praise->update(praises(), praiseChips_, [this] {
        if (mode_.isRound || battle_->poolLogic->praiseLogic->weight() != 1) return;
        panel_->showChipParticle(praiseChips_);
        panel_->updateRoleChips(praiseChips_, [] {});
    });
}

// Giving up.

void Logic_pvpGame::askToGiveUp() {
    if (isOver_) return;
    question_ = openDialog<Dialog_frameIcon>(Config_dialog::getFrameDialogData(mode_.exit));
    on(question_->evClose, [this](bool confirmed) {
        question_ = nullptr;
        // Asked again, since the match may have ended while the question was open.
        if (confirmed && !isOver_) giveUp();
    });
}

// No result is shown to who leaves. When the server keeps the player in, the match goes on; or it was decided by the
// shot that still rolls here, and its result comes.
void Logic_pvpGame::giveUp() {
    isGivingUp_ = true;
    battle_->poolLogic->clubNet().giveUp(bound([this](const Value& error, const Value& reply) {
        // unheard_ is tested for holding a result, not for its value: a noted loss counts as
        // decided too.
        const bool isDecided = error.whole() == errors::decided || unheard_;
        // Only an error can keep the player in. If nothing is decided, mustAgree makes the
        // difference: without it any error still leads out, with it only errors::cancelled does.
        if (error.truth() && (isDecided || (mode_.mustAgree && error.whole() != errors::cancelled))) {
            isGivingUp_ = false;
            // A noted result has already fired its event and must be played from here. Otherwise
            // evResult is still to come, and with isGivingUp_ cleared it goes straight to ended.
            if (unheard_) ended(*unheard_);
            return;
        }
        if (reply["hasNoExp"].truth() || !mode_.quittersLearn) scene_->changeTipsLogic->setIsCanGetExp(false);
        scene_->changeTipsLogic->check({mode_.system, mode_.experience, false});
        leave();
    }));
}

void Logic_pvpGame::abandoned() {
    leave();
    if (!battle_ || !battle_->isCancelled()) openDialog("Dialog_pushTips", {"102032"});
}

// Nobody need wait for a word about another match.
void Logic_pvpGame::leave() {
    // Either flag implies that battle_ exists, since both are set by events connected after it was
    // made. When begin has refused the record, both are false and the null battle_ isn't touched.
    if (isOver_ || isGivingUp_) battle_->poolLogic->clubNet().cancel();
    leaveThroughLoading(mode_.back, mode_.backWith);
}
