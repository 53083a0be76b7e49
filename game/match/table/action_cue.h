// The cue on the table, behind the cue ball.
#pragma once

#include "game/frame/action.h"
#include "game/session/cue.h"

// In a match, with the parts that it wears at its tip, in place of what was shown there.
void showBattleCue(gameui::UIBase& in, const Cue& cue);

class Action_cue : public GameAction {
  public:
    using End = gameui::ClipEnd;

    explicit Action_cue(gameui::UIBase& father) : GameAction("act_GameCue", father) {}

    void setCue(const CuePtr& cue) { showBattleCue(symbols()["cont_GameCue_cue_1"], *cue); }

    void wait(End ended = {}); // rests
    void aim() { repeatAction("ani_player_cue_player_amin"); }
    void hand(End ended = {}); // a master's hand takes it
    void masterAim() { repeatAction("ani_player_cue_master_amin"); }
    // When the swing that is going on has come to its end, it strikes: the ball goes in the frame in which
    // `struck` is called.
    void shot(End struck = {});
    void afterShot(End ended = {}) { playAction("ani_player_cue_out", std::move(ended)); }
};
