// A whole cue on the screen: it lies under the lamp, or close by, where its parts come off and others go on.
#pragma once

#include "engine/view/texture.h"
#include "game/frame/action.h"
#include "game/session/cue.h"

// Positions of parts run from 1, the butt's end, to 6, the tip. Who calls knows which one is open and in the
// middle; a new cue lies close by with its first part in the middle. Whatever is asked for cuts short what is
// going on.
class Action_newCueShow : public GameAction {
  public:
    using End = gameui::ClipEnd;

    explicit Action_newCueShow(gameui::UIBase& father);

    void create(const CuePtr& cue);

    // Under the lamp: rests there once; fades; comes there, and leaves for a closer look.
    void cueWait(End ended = {}) { playAction("act_cueShow_wait", std::move(ended)); }
    void cueOut(End ended = {}) { playAction("act_cueShow_fadeout", std::move(ended)); }
    void cueIn(End ended = {}) { playAction("act_cueShow_fadein", std::move(ended)); }
    void cueRIn(End ended = {}) { playAction("act_cueShow_in", std::move(ended)); }
    void cueROut(End ended = {}) { playAction("act_cueShow_out", std::move(ended)); }

    void openCuePart(int position, End ended = {});
    void closeCuePart(int position, End ended = {});
    // The piece leaves its place, and another comes: the small ones by themselves, the others as they open.
    void changePartClose(int position, End ended = {});
    void changePartOpen(int position, End ended = {});
    void cueMove(int from, int to, End ended = {});

    void selectCuePart(int from, int to, End ended = {}); // closes one, goes to the other, opens it
    void packupCue(int position, End ended = {});         // closes it and goes back to the first
    void unfoldCue(int position, End ended = {});         // goes there from the first, and opens it

    // Fades over to another cue; without one, to what the same cue wears now.
    void changeCue(const CuePtr& cue, End ended = {});
    // Swaps the piece there for what the cue wears now.
    void changeEquip(int position, End ended = {});

  private:
    void release() override;
    void draw();
    void drawPart(int position, const Equip& piece);
    EquipPtr pieceAt(int position) const;

    CuePtr cue_;
    TexturePtr picture_; // of the cue that is drawn; loaded for this display
};
