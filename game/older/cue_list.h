// The older shelf of cues.
#pragma once

#include "game/cue/layer_newcuelist.h"
#include "game/frame/game_view.h"

namespace older {
// A frame in the colour of a quality.
class Widget_cueEdge : public GameWidget {
  public:
    explicit Widget_cueEdge(gameui::UIBase& father) : GameWidget("unit_cueListEdge", father) {}

    // The one before goes first.
    void setQuality(int quality);

  private:
    void turn();
    gameui::UIBase& edge() const { return get("spi_cueList_box_edge_" + std::to_string(shown_)); }

    int wanted_ = 0, shown_ = 0; // none at first
    bool isTurning_ = false;
};

// It frames the chosen cue. The button to use one also takes taps for those that aren't the player's, to say so.
class Layer_cueList : public Layer_newCueList {
  public:
    explicit Layer_cueList(const gameui::Symbols& symbols);

  private:
    void showUse() override;
};
} // namespace older
