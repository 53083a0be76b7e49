// Waiting for an opponent, in the lobbies of contests, and the city between the two places.
#pragma once

#include "game/player/matching_panel.h"

class GameAction;

// Nothing is put down here: the contest's own chips whirl from the beginning.
class Layer_grandMatch : public MatchingHeads {
  public:
    explicit Layer_grandMatch(const gameui::Symbols& symbols);

    void enter() override;
    // For good: the first match isn't called off.
    void hideCancelBtn();

  private:
    bool isCancelable_ = true;
};

// Works on layer_citySelect: no arrows, and seen only while an opponent is looked for.
class Layer_grandCity : public GameObject {
  public:
    Layer_grandCity(const gameui::Symbols& symbols, int city);

    void selectCity(int city);
    void enter();
    void leave();

  private:
    void show();

    const gameui::Symbols symbols_;
    const std::shared_ptr<Action_general> bar_;
    std::shared_ptr<GameAction> picture_;
    int city_;
};
