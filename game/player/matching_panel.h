// Where lobbies wait for an opponent: a lamp with two places below it, which comes while the title bar goes.
#pragma once

#include "game/frame/game_object.h"
#include "game/frame/game_view.h"

#include <functional>
#include <memory>

class Action_general;
class Action_matchingFx;
class FrameAction;
class Widget_clubHead;

// Works on layer_titleGeneral and layer_matching in its owner's layout.
class MatchingPanel : public GameObject {
  public:
    // `places`: the mode's own in that layer.
    MatchingPanel(const gameui::Symbols& symbols, const char* places);

    Event<> evCancel; // was tapped

    virtual void enter();
    virtual void leave();
    // Until the next search.
    void hideCancel();
    // What is played for whirls between the two places.
    void whirlChips();

  protected:
    const gameui::Symbols symbols_;

  private:
    const std::shared_ptr<Action_general> title_, lamp_;
    std::shared_ptr<FrameAction> chips_;
};

// With the players' heads.
class MatchingHeads : public MatchingPanel {
  public:
    explicit MatchingHeads(const gameui::Symbols& symbols);

    const std::shared_ptr<Widget_clubHead> player, enemy;

    // Faces come and go in the opponent's place, until there is one.
    void enter() override;
    void leave() override;
    // Shows who has come; then nobody can leave any more.
    void found(const Value& who, std::function<void()> done);

  private:
    const std::shared_ptr<Action_matchingFx> flash_;
    std::shared_ptr<FrameAction> faces_;
};
