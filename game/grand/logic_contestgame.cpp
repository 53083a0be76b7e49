/*
 * Runs a contest match from its record to the result, leaving to each contest what a match is
 * worth and how it is shown. begin builds the scene, then the battle, then listens to the table,
 * whose events refresh the worth and call out combos. When the match ends, the settlement either
 * arrives by itself or is asked for after a wait; both ways meet in settled, which acts once. From
 * there the tips and then the result follow. Whatever fails on the way ends in a question: try
 * again, or leave.
 */
#include "game/grand/logic_contestgame.h"

#include "framework/log/log_manager.h"
#include "game/base/game_service.h"
#include "game/general/message_dialogs.h"
#include "game/grand/widget_contestresult.h"
#include "game/match/logic_gamemenu.h"
#include "game/match/menu_panels.h"
#include "game/match/online/logic_battlegame.h"
#include "game/match/online/seats.h"
#include "game/match/results/change_tips.h"
#include "game/match/results/logic_gameresult.h"
#include "game/match/scene_game.h"
#include "game/match/titles/widget_titlebg.h"
#include "game/rules/errors.h"
#include "game/session/net_friend.h"
#include "game/session/reward_queue.h"
#include "game/session/user_info.h"

namespace {
constexpr double settleTime = 8; // seconds from a match's end, until the game asks for what it has missed
constexpr Point comboPlace{960, -150}; // at the table's right edge, below the praise
constexpr const char *notPlayable = "102032", *unsettled = "301040";
} // namespace

// The arguments are kept whole, so that an abandoned match can be opened again with them. Without
// a known session or a battle record nothing is built, and the player is sent to the main module
// with a tip.
void Logic_contestGame::begin(const Args& args, const ContestSession* session, int position) {
    args_ = args;
    record_ = args[0];
    session_ = session;
    position_ = position;
    if (!session || !isBattle(record_)) {
        print(Category::LOGIC, Level::ERROR, "no match for ", mode_.game, " in its record");
        leaveFor("main");
        return openDialog("Dialog_pushTips", {notPlayable});
    }
    // Held until showResult lets go of it, or until this logic is destroyed.
    quiet_ = net<RewardQueue>().hold();
    scene_ = make<Scene_game>();
    fillTitles();
    BattleRules rules{.praise = mode_.game};
    rules.aimHelp = BattleRules::AimHelp::either;
    rules.talks = false;
    rules.isContest = true;
    battle_ = make<Logic_battleGame>(*scene_, record_, std::move(rules));
    // Listening starts after fillTitles, whose widgets the handlers use, and before startBattle,
    // so that no event of the opening is missed.
    follow();
    net<Net_friend>().setMyFriendStatus(
        Value::of({{"type", mode_.presence}, {"args", Value::list({session_->name})}}));
    battle_->startBattle();
}

void Logic_contestGame::fillTitles() {
    seatPlayer(*scene_);
    seatEnemy(*scene_, record_["enemy"]);
    scene_->titleBgWidget->addFoulCountInfo(session_->maxFoul);

    worth_ = makeInfo(scene_->symbols()["cont_unit_grandData"]);
    combo_ = make<Action_grandCombo>(scene_->symbols()["cont_contentGame_act_game"]);
    combo_->setPosition(comboPlace.x, comboPlace.y);
    panel_ = makeResult(scene_->resultLogic->panel());
    on(worth_->evBattleInfo, [this] { openBattleInfo(); });
    on(panel_->playerWidget->evBattleInfo, [this] { openBattleInfo(); });

    // Nobody leaves, and nobody talks.
    Logic_gameMenu& menu = *scene_->menuLogic;
    menu.setBtIcon("club");
    menu.setLeftBtnState(false);
    menu.optionWidget->setExitBtnState(false);
    on(menu.evBtRight, [&menu] { menu.clubMenuShowOrHide("option"); });
}

void Logic_contestGame::follow() {
    Logic_poolEight& table = *battle_->poolLogic;
    // The server's count may come after the balls have come to rest, but before the next turn.
    on(table.evHitEnd, [this](bool, bool) { callCombos(); });
    on(table.evTurn, [this](int, bool) { updateWorth(); });
    on(table.evReline, [this, &table](const Value&) {
        updateWorth();
        // Combos reached up to here are skipped for both players; otherwise the next call could
        // praise them a second time.
        for (const int player : {0, 1}) combo_->skip(player, table.combosOf(player));
    });
    on(table.evResult, [this](bool isWon) {
        isWon_ = isWon;
        callCombos();
        // The wait starts at the end of the match, and settled cancels it if the settlement comes
        // in time.
        patience_ = own(rtAgent->after(settleTime, [this] { askSettlement(); }));
    });
    on(table.evSettle, [this](const Value& data) {
        // Data without a table for the player's outcome is no settlement, so it is asked for at
        // once instead of after the wait.
        if (!data[isWon_ ? "win" : "lose"].isTable()) return askSettlement();
        // The end has told the totals already, or else they are reckoned here.
        if (!isSettled_ && !battle_->poolLogic->verdict()["chip"].isNumber()) book(data, isWon_);
        settled(data);
    });
    on(battle_->evAbandoned, [this] {
        if (battle_->isCancelled()) return leave();
        // The retry captures copies and not this logic, since it leaves for the same module with
        // the same record.
        askAgain([key = mode_.game, args = args_] { leaveFor(key, args); });
    });
    on(scene_->evLeft, [this] { leave(); });
    on(scene_->evRight, [this] { goOn(); });
}

// What the match is worth.

BothFigures Logic_contestGame::figures() const {
    // Index 0 is the player and 1 the enemy; the other methods rely on this order.
    const Logic_poolEight& table = *battle_->poolLogic;
    return {ContestFigures::of(table.getPlayerInfo(0)), ContestFigures::of(table.getPlayerInfo(1))};
}

void Logic_contestGame::updateWorth() {
    const BothFigures both = figures();
    worth_->setWorth(worthOf(both[0], both[1]));
    // The dialog is held weakly: once it is closed there is nothing to refresh, and this logic
    // doesn't keep it alive.
    if (const auto info = info_.lock()) info->setInfo(both);
}

void Logic_contestGame::callCombos() {
    updateWorth();
    const Logic_poolEight& table = *battle_->poolLogic;
    // The worth called out is seen from the shooter's side. When the enemy shoots, the shooter is
    // 1, so both[1] comes first and both[0] second, while updateWorth always begins with the
    // player.
    const auto shooter = static_cast<size_t>(table.getPlayer());
    const BothFigures both = figures();
    combo_->call(table.getPlayer(), table.checkCurPlayerCombo(), worthOf(both[shooter], both[1 - shooter]),
                 [this] { return scene_->presentation(); });
}

void Logic_contestGame::openBattleInfo() {
    const auto dialog = openInfo(userInfo().getNickname(), record_["enemy"]["nickname"].text());
    BothFigures both = figures();
    // A settled phone-fee match adds the win to the winner's figures: after a loss, both[1] wins
    // over both[0]. This touches only the local copy, so opening the dialog twice doesn't add it
    // twice.
    if (isSettled_ && mode_.system == MatchSystem::phoneFee) both[isWon_ ? 0 : 1].win(both[isWon_ ? 1 : 0]);
    dialog->setInfo(both);
    info_ = dialog;
}

// The settlement comes behind the end of the match. Who has missed it asks for it, and then the server's word on who
// has won counts.

void Logic_contestGame::askSettlement() {
    if (isSettled_) return;
    // This may also be reached from evSettle or a retry, and a wait still running would send a
    // second request.
    patience_.cancel();
    getSettleData(record_["gameId"], bound([this](const Value& error, const Value& data) {
                      if (error.whole() == errors::cancelled) {
                          leave();
                          return showServerError(error); // once more: leaving has closed it
                      }
                      const Value& info = data["settleInfo"];
                      // An error and an answer without settlement data are treated alike: the
                      // player decides whether to ask again.
                      if (error.truth() || !info["settleData"].isTable())
                          return askAgain([this] { askSettlement(); });
                      // The settlement may have come by itself while the request was under way.
                      if (isSettled_) return;
                      isWon_ = info["result"].text() == "win";
                      settled(info["settleData"]);
                  }));
}

void Logic_contestGame::settled(const Value& settleData) {
    // The pushed and the requested settlement can both arrive; only the first one counts, so
    // achievements and the result aren't given twice.
    if (std::exchange(isSettled_, true)) return;
    patience_.cancel();
    dialogManager().clearDialogs();
    for (const char* counted : {"13201001", isWon_ ? "13202001" : "13203001"})
        Logic_achievement::unlock(counted, 1);
    const Value& verdict = battle_->poolLogic->verdict();
    if (verdict["isVoid"].truth() || verdict["hasNoExp"].truth())
        scene_->changeTipsLogic->setIsCanGetExp(false);
    // The result waits for the intervals to end and then for the tips. Both callbacks hold their
    // own copy of the data, because the reference passed in may be gone by then.
    scene_->isAllIntervalEnd(bound([this, settleData] {
        scene_->changeTipsLogic->show({mode_.system, position_, isWon_},
                                      bound([this, settleData] { showResult(settleData); }));
    }));
}

void Logic_contestGame::showResult(const Value& settleData) {
    // The player may have opened another dialog since settled cleared them, during the intervals
    // or the tips.
    dialogManager().clearDialogs();
    Logic_gameResult& result = *scene_->resultLogic;
    result.setBtnIcon("exit", nullptr, mayGoOn() ? "continue" : nullptr);
    result.sayWhoPlayed(battle_->poolLogic->verdict());
    // The mode names the field to count up: a grand prix win reads settleData["win"]["currency"].
    // The panel starts its own settling only when contestResult calls back.
    result.contestResult(isWon_, settleData[isWon_ ? "win" : "lose"][mode_.amount].number(), mode_.unit,
                         [this, settleData] { panel_->startSettle(settleData, isWon_); });
    quiet_.reset();
    tellIfVoid(battle_->poolLogic->verdict());
}

// Confirming runs `again`, and any other way of closing leaves, so the player is never stuck in a
// match without an answer.
void Logic_contestGame::askAgain(std::function<void()> again) {
    const auto question = openDialog<Dialog_frameIcon>(Config_dialog::getFrameDialogData(unsettled));
    on(question->evClose, [this, again = std::move(again)](bool confirmed) {
        if (confirmed)
            again();
        else
            leave();
    });
}
