// Waiting for an opponent, in the lobbies of contests: two places below a lamp, and the city between them.
#pragma once

#include "game/frame/game_view.h"

#include <functional>
#include <memory>

class Action_general;
class Action_matchingFx;
class FrameAction;
class GameAction;
class Widget_clubHead;

// Works on layer_matching in its owner's layout, which it shows when it is entered.
class Layer_grandMatch : public GameObject {
  public:
    explicit Layer_grandMatch(const gameui::Symbols& symbols);

    Event<> evQuit;

    void enter();
    void leave();
    // Shows who has come; then nobody can leave any more.
    void success(const Value& enemy, std::function<void()> done);
    // For good: the first match isn't called off.
    void hideCancelBtn();

  private:
    void stopSearch();

    const gameui::Symbols symbols_;
    const std::shared_ptr<Action_general> panel_;
    const std::shared_ptr<Action_matchingFx> flash_;
    const std::shared_ptr<Widget_clubHead> player_, enemy_;
    std::shared_ptr<FrameAction> chips_, heads_;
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
