// "phoneFeeGame": a match of the phone-fee contest, which brings points for its boards.
#pragma once

#include "game/grand/logic_contestgame.h"
#include "game/grand/net_phonefee.h"
#include "game/grand/widget_contestresult.h"

// Gives the shared contest match what is particular to the phone-fee contest: its session, net and
// widget types, the keys of its mode, and the text for what a match is worth. The course of the
// match is inherited from ContestGame. Added here are just the two ways out, both back to
// phoneFeeReady.
struct PhoneFeeContest {
    using Session = PhoneFeeSession;
    using Net = Net_phoneFee;
    using Info = Widget_phoneFeeBattleInfo;
    using Details = Dialog_phoneFeeBattleInfo;
    using Result = Widget_phoneFeeResult;
    static constexpr ContestMode mode{"phoneFeeGame", MatchSystem::phoneFee, "phonefeeGame", "phonefeeScore",
                                      "${PHONEFEE_POINTS}"};

    static std::string worthOf(const ContestWorths& worths, const ContestFigures& own,
                               const ContestFigures& other) {
        return multipleText(worths.points(own, other).sum());
    }
};

class Logic_phoneFeeGame : public ContestGame<PhoneFeeContest> {
  private:
    // The lobby reads the flag as args[0]: true makes it look for an opponent as soon as it is
    // built, false lets it open on the list at this position.
    void goOn() override { leaveFor("phoneFeeReady", {true, position()}); }
    void leave() override { leaveThroughLoading("phoneFeeReady", {false, position()}); }
};
