// The screens between the lobby and the matches of a mode. Their title bar leads back to the lobby, friends are at hand,
// and most have a panel that begins a match, with the ranks and the mode's rules beside it.
#pragma once

#include "game/frame/game_view.h"
#include "game/general/widgets.h"
#include "game/player/logic_generaltitle.h"

#include <memory>
#include <string>

class ReadyScene : public GameScene {
  public:
    const std::shared_ptr<Logic_generalTitle> titleLogic;
    const std::shared_ptr<Widget_readyStart> startWidget; // none in those that begin in another way

  protected:
    // `startPanel`: the widget in which the panel stands.
    explicit ReadyScene(const std::string& key, const char* startPanel = nullptr);
};
