// Somebody of the house has a word of advice, and two ways to go.
#pragma once

#include "game/frame/dialog.h"

// Tells 1 or 2, the way that was chosen, once it has gone; 0 when the player stays:
//
//     openDialog("Dialog_skipHint", {"17301006"}, bound([this](const Value& way) { go(way.whole()); }));
class Dialog_skipHint : public GameDialog {
  public:
    // The hint's id, and whether a tap beside the two ways does nothing.
    explicit Dialog_skipHint(const Args& args);

    // That way is closed.
    void lockBtn(int way);

  private:
    void onShown() override;
    void addNewAct();
    void choose(int way);

    const bool opensGate_;
};
