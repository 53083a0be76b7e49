#include "game/general/treasure_box.h"

#include "game/frame/pictures.h"

namespace {
constexpr const char* treasure = "res://ani/asset/main/act/act_famous_treasure.plist";
constexpr int places = 8; // of its pieces, each of which lies there twice
} // namespace

Action_famousBox::Action_famousBox(gameui::UIBase& father, int level) : GameAction("act_treasure", father) {
    const std::string number = std::to_string(level);
    for (int place = 1; place <= places; ++place)
        showFrame(symbols()["cont_treasure_box_" + std::to_string(place)], treasure,
                  "img_famous_treasure_" + number + "_" + std::to_string((place + 1) / 2) + ".png");
    for (const char* ball : {"cont_treasure_ball_is", "cont_treasure_ball_is_02"})
        showFrame(symbols()[ball], treasure, "img_famous_ball_" + number + ".png");
}

void Action_famousBox::dropAndOpen(gameui::ClipEnd opened) {
    playAction("act_treasure_box_drop", [this, opened = std::move(opened)]() mutable {
        playAction("act_treasure_box_open", std::move(opened));
    });
}
