// "grandGame": a match of the grand prix, whose stake grows with what is played.
#pragma once

#include "game/grand/logic_contestgame.h"
#include "game/grand/net_grand.h"
#include "game/grand/widget_contestresult.h"

struct GrandContest {
    using Session = GrandSession;
    using Net = Net_grand;
    using Info = Widget_grandBattleInfo;
    using Details = Dialog_grandBattleInfo;
    using Result = Widget_grandResult;
    static constexpr ContestMode mode{"grandGame", MatchSystem::grand, "grandGame", "currency", nullptr};

    static std::string worthOf(const ContestWorths& worths, const ContestFigures& own,
                               const ContestFigures& other) {
        return timesText(worths.multiple(own, other));
    }
};

class Logic_grandGame : public ContestGame<GrandContest> {
  public:
    // The third argument: whether it is the first lesson.
    void start(const Args& args) override;

  private:
    void book(const Value& settleData, bool isWon) override;
    bool mayGoOn() const override { return !isGuide_; }
    void goOn() override { leaveFor("grandReady", {false, true}); }
    void leave() override { leaveThroughLoading(isGuide_ ? "main" : "grandReady"); }

    bool isGuide_ = false;
};
