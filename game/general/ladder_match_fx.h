// A burst of light in which a level shows itself.
#pragma once

#include "game/frame/action.h"
#include "game/frame/pictures.h"

class Action_ladderMatchFX : public GameAction {
  public:
    explicit Action_ladderMatchFX(gameui::UIBase& father) : GameAction("act_ladderFX", father) {}

    // With the icon of a level's record, if one is given.
    void fxShow(const Value& level = {}, gameui::ClipEnd ended = {}) {
        showPicture(symbols()["cont_ladderFX_icon"], level["textureData"]["icon"]);
        playAction("act_matchingFX", std::move(ended));
    }
};
