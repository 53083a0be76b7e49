// The older shelf of cues.
#pragma once

#include "framework/gameui/button.h"
#include "game/cue/layer_newcuelist.h"
#include "game/cue/widget_newcuebox.h"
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

// The shelf's own button to refit the chosen cue.
class Widget_cueRefit : public GameWidget {
  public:
    explicit Widget_cueRefit(gameui::UIBase& father) : GameWidget("unit_cueListRefit", father) {
        listen({{"btn_cueList_system_edu_evTapped", [this] { evTapped(); }}});
    }
    void setEnabled(bool enabled) { get<gameui::Button>("btn_cueList_system_edu").setEnabled(enabled); }

    Event<> evTapped;
};

// As many golden stars as the cue's quality.
class Widget_cueBox : public Widget_newCueBox {
  public:
    Widget_cueBox(gameui::UIBase& father, const CuePtr& cue) : Widget_newCueBox(father, cue) { showStars(); }

  private:
    void showStars() override;
};

// It frames the chosen cue. The button to use one also takes taps for those that aren't the player's, to say so.
class Layer_cueList : public Layer_newCueList {
  public:
    explicit Layer_cueList(const gameui::Symbols& symbols);

    void addRefit();
    Event<> evEquipCue; // the player wants to refit the chosen one

  private:
    void showUse() override;
    std::shared_ptr<Widget_newCueBox> newBox(gameui::UIBase& shelf, const CuePtr& cue) override {
        return make<Widget_cueBox>(shelf, cue);
    }

    std::shared_ptr<Widget_cueRefit> refit_;
};
} // namespace older
