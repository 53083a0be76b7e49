/*
 * Fills the lamps of a scene's road and the boss at its end. Both widgets load a layout through
 * GameWidget, then write into its named parts. A lamp also passes its button's tap on as evSelect,
 * and the next one to play gets a running light.
 */
#include "game/famous/widget_famouslevel.h"

#include "game/frame/action.h"
#include "game/frame/pictures.h"

#include <array>

using gameui::Label;

namespace {
constexpr const char* signs = "res://ani/asset/main/spi/main_01.plist";
// By stage: the puzzles have one in common.
constexpr std::array icons = {"5", "1", "2", "5", "3", "4", "5"};
constexpr int lastStage = 8;
} // namespace

Widget_famousLevel::Widget_famousLevel(gameui::UIBase& father, int stage, bool isNext)
    : GameWidget("slt_famous", father) {
    // Stages count from 1, the array from 0: stage 4 takes icons[3], "5", and so
    // img_famous_part_5.png. Outside 1 to 7 the index leaves the array.
    const std::string icon = std::string("img_famous_part_") + icons[static_cast<size_t>(stage) - 1] + ".png";
    showFrame(get("cont_famous_icon"), signs, icon);
    get<Label>("fnt_famous_score_normal").setText(stage);
    get("area_famous_lock_background").setVisible(!isNext);
    listen({{"btn_famous_normal_evTapped", [this] { evSelect(); }}});
    if (!isNext) return;
    const auto light = make<GameAction>("act_famousFX", get("cont_famous_act_famousFX"));
    for (const char* place : {"cont_famousFX_icon_1", "cont_famousFX_icon_2"})
        showFrame(light->symbols()[place], signs, icon);
    // The closure ends up inside the action that it repeats, so it holds a plain pointer; a shared
    // one would make the action keep itself alive.
    light->playAction("act_famousFX_new", [light = light.get()] { light->repeatAction("act_famousFX_slt"); });
}

Widget_famousLevelBoss::Widget_famousLevelBoss(gameui::UIBase& father, const Value& scene)
    : GameWidget("slt_famous_boss", father) {
    const Value& boss = scene["basicData"]["bossDetail"];
    get<Label>("txt_famous_name").setText(boss["nickname"].text());
    get<Label>("txt_famous_age").setText(boss["age"].text());
    get<Label>("txt_famous_type").setText(boss["profession"].text());
    get<Label>("BitmapFontLabel_1").setText(lastStage);
    showPicture(get("cont_famous_boss"), scene["textureData"]["bossStage"]);
}
