/*
 * Sets up an online match by the ladder's rules and gives it the ladder's own result panel. start
 * fills a PvpMode and hands it to the base class, whose hooks do the rest. makePanel must come
 * before showPanel, which uses panel_ unchecked. The player's place is read from Net_ladder each
 * time, so what refresh fetched is what showPanel moves to.
 */
#include "game/ladder/logic_laddergame.h"

#include "game/ladder/widget_ladderresult.h"
#include "game/match/results/logic_gameresult.h"

void Logic_ladderGame::start(const Args& args) {
    PvpMode mode;
    mode.rules.praise = "ladderGame";
    mode.level = Config_ladder::room;
    mode.system = MatchSystem::ladder;
    mode.ball = 4;
    mode.enemyVipShare = 1.5;
    mode.cueBonus = "ladder";
    mode.back = "ladderReady";
    mode.mustAgree = true;
    mode.quittersLearn = false;
    mode.presence = Value::of({{"type", "ladderGame"}});
    begin(std::move(mode), args[0]);
}

void Logic_ladderGame::makePanel(gameui::UIBase& father) {
    panel_ = make<Widget_ladderResult>(father);
    panel_->playerInfo->setGroups(net<Net_ladder>().getBaseInfo());
    // Net_ladder knows just the player's own place; the opponent's comes with the match.
    panel_->enemyInfo->setGroups(LadderInfo::of(enemy()["ladder"], enemy()["nickname"].text()));
}

// The match's experience goes by the level after it. Without an answer the old one holds.
void Logic_ladderGame::refresh(std::function<void()> done) {
    // The error is ignored on purpose: done has to run either way, or the result would wait for
    // good.
    net<Net_ladder>().getLadderInfo(bound([this, done = std::move(done)](const Value&, const Value&) {
        setExperience(net<Net_ladder>().getBaseInfo().lv);
        done();
    }));
}

void Logic_ladderGame::showPanel(Logic_gameResult& result) {
    result.hideTotalScore();
    result.showOutcome(isWon());
    panel_->enemyInfo->winOrLose(!isWon());
    // The new place and the praise wait until the player's win or loss has been played.
    panel_->playerInfo->winOrLose(isWon(), bound([this] {
                                      panel_->playerInfo->updateGroups(net<Net_ladder>().getBaseInfo());
                                      panel_->praise->update(praises(), praiseChips(), [] {});
                                  }));
}
