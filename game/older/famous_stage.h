// The older campaign's stages: the live ones, with other rules.
#pragma once

#include "game/famous/logic_famousgame.h"
#include "game/famous/ready_tips.h"
#include "game/general/message_dialogs.h"
#include "game/older/famous_model.h"

#include <string>

namespace older {
// What a live stage asks of its campaign, asked of the older one. Opened with the level's id, what famous.startGame
// told, and the key of the lobby to return to.
template <class Stage> class OlderStage : public Stage {
  public:
    void start(const Logic::Args& args) override {
        levelId_ = args[0].text("");
        lobby_ = args[2].text("olderFamousTest");
        Stage::start({Value(), FamousBox::stageOf(levelId_), args[1]});
    }

  protected:
    int lives() const override { return net<Net_famousTest>().getLife(); }
    void judge(const Value& shots, GameNet::Callback answered) override {
        net<Net_famousTest>().finishGame(
            levelId_, shots,
            this->bound([this, answered = std::move(answered)](const Value& error, const Value& reply) {
                hasWon_ = reply["result"].text("") == "win";
                answered(error, reply);
            }));
    }
    // Who gives a stage up has lost its lives, too.
    void leave() override {
        if (this->scene_ && !this->isOver() && this->shots().size() > 0) return this->finish();
        leaveThroughLoading(lobby_, {hasWon_});
    }
    TipReward tipReward() const override {
        return {[id = levelId_] { return net<Net_famousTest>().checkGetCDReward(id); },
                [id = levelId_](GameNet::Callback earned) {
                    net<Net_famousTest>().introReward(id, std::move(earned));
                }};
    }

    std::string levelId_, lobby_;
    bool hasWon_ = false;
};

// "olderFamousGame": shots cost lives, and no points.
class Logic_famousGameNormal : public OlderStage<Logic_famousGameNormalNew> {
  public:
    void start(const Args& args) override;

  private:
    void opened() override;
    void settled(const Value& reply, int lives) override;
    void ended(StageFoul foul, double lost) override;
    void timeOut() override;
    void nextShot() override;
    void retry() override;

    void goOn();
    void moreLives();
    void showResult(const Value& reply);

    StageRecord rules_;
    int curLife_ = 0;
};

// "olderFamousPuzzle": every fourth level. It costs nothing, and asks no questions.
class Logic_famousGameSpecial : public OlderStage<::Logic_famousGameSpecial> {
    std::shared_ptr<GameDialog> openTips(const Value&) override {
        return openDialog<Dialog_rule>("${OLDER_FAMOUS_RULES}");
    }
    void settled(const Value& reply, int lives) override;
};
} // namespace older
