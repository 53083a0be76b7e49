// What the player sees while the server is silent.
#pragma once

#include "engine/host/textview.h"
#include "framework/touch/tree.h"
#include "game/frame/action.h"
#include "game/frame/game_view.h"

#include <memory>

// Made once by the launcher, on the layer that outlives all screens. It shows above all that is open, and
// nothing takes touches meanwhile.
class DialogConnectTips : public GameView {
  public:
    DialogConnectTips();

    // Shows it; connectEnd hides it again, however often this was called.
    void responseWait();
    void connectEnd();
    bool isConnecting() const { return isConnecting_; }

  private:
    bool isConnecting_ = false;
    ui::TouchLock lock_;
    TextCover cover_;
    Handle silence_;
    std::shared_ptr<GameAction> action_;
};
