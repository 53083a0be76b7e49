/*
 * Plays a banner whose three pictures are swapped in by number before its one clip runs. The VIP
 * parts are hidden from the start and stay as setVipPraise last left them, whatever praise shows.
 */
#include "game/match/action_praise.h"

#include "game/frame/define.h"
#include "game/frame/pictures.h"

Action_praise::Action_praise(gameui::UIBase& father) : GameAction("act_praise", father) {
    setPosition(WIDTH, -HEIGHT / 2.0); // it is drawn to the left of that
    setVipPraise(false);
}

void Action_praise::setVipPraise(bool isVip) {
    for (const char* part : {"nod_vipLogo_praiseFX", "nod_vip_praiseFX"}) symbols()[part].setVisible(isVip);
}

void Action_praise::praise(int kind, int level, gameui::ClipEnd ended) {
    const auto show = [this](const char* part, const std::string& picture, int number) {
        showFrame(symbols()[part], "res://ani/asset/game/act/act_game_02.plist",
                  picture + std::to_string(number) + ".png");
    };
    // Level picks the text and the background, kind the effect: kind 3 at level 2 shows
    // text_praise_2.png, text_praise_type_3.png and bg_praise_2.png.
    show("cont_praise_text_1", "text_praise_", level);
    show("nod_praise_fx", "text_praise_type_", kind);
    show("cont_praise_bg", "bg_praise_", level);
    playAction("ani_praise", std::move(ended));
}
