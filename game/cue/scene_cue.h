// What the screens of the cue cabinet have in common: its doors, and the title bar.
#pragma once

#include "game/cue/cue_effects.h"
#include "game/frame/game_view.h"
#include "game/player/logic_generaltitle.h"

#include <initializer_list>
#include <memory>

class Scene_cue : public GameScene {
  public:
    std::shared_ptr<Logic_generalTitle> titleLogic;

  protected:
    // All screens are one layout. The layers that aren't needed go at once.
    explicit Scene_cue(std::initializer_list<const char*> unneeded);

    void openDoors(gameui::ClipEnd opened) { doors_->playAction("cue_Edge_in", std::move(opened)); }
    void closeDoors(gameui::ClipEnd closed) { doors_->playAction("cue_Edge_out", std::move(closed)); }

  private:
    std::shared_ptr<GameAction> doors_;
};
