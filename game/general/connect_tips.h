// What the player sees and may touch while the server is silent.
#pragma once

#include "engine/host/textview.h"
#include "framework/touch/tree.h"
#include "game/frame/action.h"
#include "game/frame/game_view.h"

#include <memory>

// One of them listens to the connection for as long as the program runs, on the layer that outlives all
// screens. While a request waits nothing takes touches; after some seconds, and whenever the connection is
// gone, it shows above all that is open and says why.
class DialogConnectTips : public GameView {
  public:
    DialogConnectTips();

    // Shows it; connectEnd hides it again, however often this was called.
    void responseWait();
    void connectEnd();
    bool isConnecting() const { return isConnecting_; }

  private:
    void watch();

    bool isConnecting_ = false;
    ui::TouchLock requestLock_, lock_;
    TextCover cover_;
    Handle waitTimer_, silence_;
    std::shared_ptr<GameAction> action_;
};
