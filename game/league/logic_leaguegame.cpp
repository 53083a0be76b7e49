/*
 * Runs a league match on top of the general online match. start describes the mode and hands over
 * the record; seated then hangs the two clocks, the banner and the history on the scene. Each told
 * turn sets both clocks and starts one of them, and a hit stops both. The own clock's end is only
 * reported to the server, whose answer may give time back. After the result a short countdown
 * leaves the match.
 */
#include "game/league/logic_leaguegame.h"

#include "game/frame/pictures.h"
#include "game/league/league_clock.h"
#include "game/league/net_league.h"
#include "game/match/results/logic_gameresult.h"
#include "game/match/scene_game.h"
#include "game/match/titles/title_card.h"
#include "game/match/titles/widget_titlebg.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr double openingTime = 20; // seconds of a match's whole time that aren't for thought
constexpr int backAfter = 5;       // seconds that the result is looked at
constexpr const char* praiseLevel = "10708001";
constexpr const char* bonusLevel = "12201001"; // for all cups
} // namespace

Action_leagueGameBegin::Action_leagueGameBegin(gameui::UIBase& father, int round)
    : GameAction("act_league_gamebegin", father) {
    // The picture depends on the round: 8 and 4 have their own, and whatever else comes gets that
    // of the final.
    setPosition(480, -290);
    showFrame(symbols()["cont_league_stage"], "res://ani/asset/game/spi/game_02.plist",
              round == 8   ? "img_match_gamebegin_8in4l.png"
              : round == 4 ? "img_match_gamebegin_semifinal.png"
                           : "img_match_gamebegin_final.png");
}

Widget_leagueResult::Widget_leagueResult(gameui::UIBase& father)
    : Widget_clubResult(father, "resultLeague", "cont_resultClub_Unit_resultClubRole_player_10",
                        "cont_resultClub_Unit_resultClubRole_enemy_12") {
    for (const auto& card : {playerInfo, enemyInfo}) card->isShowChip(false);
}

void Widget_leagueResult::winOrLose(bool isWon) {
    get("s9_resultClub_win").setVisible(isWon);
    get("s9_resultClub_lose").setVisible(!isWon);
}

void Logic_leagueGame::start(const Args& args) {
    record_ = args[0];
    PvpMode mode;
    mode.rules.praise = "leagueGame";
    mode.level = praiseLevel;
    mode.praise = &Net_praise::clubPraiseReward;
    mode.system = MatchSystem::league;
    mode.experience = 1;
    mode.enemyVipShare = 1.5;
    mode.cueBonus = "league";
    mode.bonusLevel = bonusLevel;
    mode.quittersLearn = false;
    mode.ball = 5;
    mode.isRound = true;
    mode.back = "leagueReady";
    mode.exit = "301019";
    mode.presence = Value::of({{"type", "leagueGame"}});
    begin(std::move(mode), record_);
}

void Logic_leagueGame::seated(Scene_game& scene, Logic_battleGame& battle) {
    Widget_titleBg& titles = *scene.titleBgWidget;
    titles.setLeftBtn("league");
    on(scene.evHistory, [] { openDialog("Dialog_leagueHistory"); });
    on(scene.evMid, [this] { leave(); });

    const gameui::Symbols &own = titles.playerInfo->symbols(), &other = titles.enemyInfo->symbols();
    clocks_ = {make<LeagueClock>(own, "titlePlayer"), make<LeagueClock>(other, "titleEnemy")};
    // Only the own clock is listened to; the opponent's may run down to zero here without anything
    // being reported.
    on(clocks_[0]->evOver, [this] { outOfTime(); });
    // The record has milliseconds. 320000 become 320 seconds, less 20 for the opening, so 300 for
    // each player. At least one second remains, however short the match.
    const double total = std::max(1.0, std::floor(record_["totalPlayTime"].number() / 1000) - openingTime);
    for (const auto& clock : clocks_) clock->set(total);

    battle.banner = [this, &scene](std::function<void()> shown) {
        banner_ = make<Action_leagueGameBegin>(scene.symbols()["cont_contentGame_act_game"],
                                               net<Net_league>().getCurProgress());
        banner_->showGameAction([this, shown = std::move(shown)] {
            std::exchange(banner_, nullptr)->remove();
            shown();
        });
    };
    Logic_poolEight& table = *battle.poolLogic;
    on(table.evTurn, [this, &table](int, bool) { takeClocks(table); });
    on(table.evReline, [this, &table](const Value& reply) {
        // After a reconnection the clocks are taken up again, unless the match is over or its
        // start is still due.
        if (!table.isOver() && !reply["isStartDue"].truth()) takeClocks(table);
    });
    on(table.evHitBegin, [this](const pool::Hit&) { stopClocks(); });
}

// The message may have been long on its way. Balls that still rolled then have cost nobody anything: until they rest,
// there is more time left than a turn has.
void Logic_leagueGame::takeClocks(const Logic_poolEight& table) {
    // Finds how many seconds of the told turn have passed. If a turn lasts 30, the message told 25
    // and the table has 22 left, 3 are gone. While balls roll the table has more left than was
    // told, and the inner min makes the difference 0.
    const double turn = BattleRules().turnTime;
    const Value& told = table.turnTold();
    const double then = std::min(turn, told["playingTime"].number(turn));
    setClocks(told["clocks"], table.getPlayer(), then - std::min(then, table.timeLeft().value_or(then)));
}

void Logic_leagueGame::setClocks(const Value& left, int player, double since) {
    // Stopping first ends a running warning and clears hasReported_, so that the newly set time
    // can be reported again when it runs out.
    stopClocks();
    for (int one = 0; one < 2; ++one) {
        LeagueClock& clock = *clocks_[static_cast<size_t>(one)];
        // Only the player whose turn it is pays for `since`: 84500 told and 3 seconds gone make
        // 81.5. A missing number leaves that clock's time as it was.
        if (left[one + 1].isNumber()) clock.set(left[one + 1].number() / 1000 - (one == player ? since : 0));
        clock.appear();
    }
    clocks_[static_cast<size_t>(player)]->start();
}

void Logic_leagueGame::stopClocks() {
    // Clearing this makes outOfTime drop a reply that is still on its way: by then the turn has
    // changed and its times are old.
    hasReported_ = false;
    for (const auto& clock : clocks_) clock->stop();
}

// The server goes by its own clock. Where that one still has some time, this one goes on with it.
void Logic_leagueGame::outOfTime() {
    // One report for each running out, until the clocks are stopped or set anew.
    if (std::exchange(hasReported_, true)) return;
    net<Net_league>().timeLose(record_["serverid"], bound([this](const Value&, const Value& reply) {
                                   // Time left on the server starts the own clock once more with
                                   // both told values. Otherwise it stays at zero, and the match's
                                   // end is left to the server.
                                   if (hasReported_ && reply["clocks"][1].number() > 0)
                                       setClocks(reply["clocks"], 0);
                               }));
}

std::shared_ptr<Widget_clubResult> Logic_leagueGame::newPanel(gameui::UIBase& father) {
    // Kept as its own type too, since showButtons needs winOrLose; the panel must have been made
    // before that.
    return panel_ = make<Widget_leagueResult>(father);
}

void Logic_leagueGame::decided(bool isWon) {
    stopClocks();
    // It could otherwise stay open over the result.
    closeDialog("Dialog_leagueHistory");
    // A loss that the league knows nothing of: the server has begun anew meanwhile, and so will the match.
    if (!isWon && !net<Net_league>().getOutcome()) rtAgent->nextTick([this] { leave(); });
}

void Logic_leagueGame::showButtons(Scene_game& scene) {
    panel_->winOrLose(isWon());
    // Behind the final there is no next round.
    scene.resultLogic->setBtnIcon(nullptr, net<Net_league>().getOutcome() ? "outrank" : "riseinrank",
                                  nullptr);
    countDown(scene, backAfter);
}

// Shows 5, 4, 3, 2, 1 at one second each and leaves at zero. Each call plans the next one.
void Logic_leagueGame::countDown(Scene_game& scene, int seconds) {
    if (seconds == 0) return leave();
    gameui::Label& text = scene.symbols().get<gameui::Label>("txt_resultBg_mid");
    text.show();
    text.setText("(" + std::to_string(seconds) + ")");
    rtAgent->after(1, [this, &scene, seconds] { countDown(scene, seconds - 1); });
}
