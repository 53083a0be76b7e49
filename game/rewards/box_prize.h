// What comes out of a box of treasure.
#pragma once

#include "engine/view/textkeys.h"
#include "framework/gameui/plain_widgets.h"
#include "game/frame/action.h"
#include "game/frame/pictures.h"

// A prize in its own light: icon, and the amount of a currency or the name of anything else.
class Action_famousBoxOpenFX : public GameAction {
  public:
    Action_famousBoxOpenFX(gameui::UIBase& father, const Value& record)
        : GameAction("act_famous_boxopen_05", father) {
        const Value& given = record["serverData"];
        showPicture(symbols()["nod_icon"], record["textureData"]["icon"]);
        auto& amount = symbols().get<gameui::Label>("fnt_famous_boxopen_name");
        auto& name = symbols().get<gameui::Label>("text_icon_name");
        amount.setText(format("x%'d", {given["num"].number(1)}));
        name.setText(record["basicData"]["name"].text());
        amount.setVisible(given["isCurrency"].truth());
        name.setVisible(!given["isCurrency"].truth());
    }

    void appear(gameui::ClipEnd ended) { playAction("act_glowlight_appear", std::move(ended)); }
    void disappear(gameui::ClipEnd ended) { playAction("act_glowlight_disappear", std::move(ended)); }
    void wait() { repeatAction("act_glowlight_wait"); }
};
