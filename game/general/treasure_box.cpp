/*
 * Dresses a treasure box for its level and plays its clips. A change of looks is put between two
 * clips, one that takes the old away and one that brings the new. Callbacks are handed along to
 * the last clip of such a chain, so the caller hears only when the whole is over.
 */
#include "game/general/treasure_box.h"

#include "game/frame/pictures.h"

namespace {
constexpr const char* treasure = "res://ani/asset/main/act/act_famous_treasure.plist";
constexpr int places = 8; // of its pieces, each of which lies there twice
constexpr int lastLevel = 4, shines = 3;
} // namespace

Action_famousBox::Action_famousBox(gameui::UIBase& father, int level) : GameAction("act_treasure", father) {
    setBox(level);
}

void Action_famousBox::setBox(int level) {
    level_ = level;
    const std::string number = std::to_string(level);
    // Two neighbouring places share a picture: 1 and 2 take piece 1, 7 and 8 take piece 4.
    for (int place = 1; place <= places; ++place)
        showFrame(symbols()["cont_treasure_box_" + std::to_string(place)], treasure,
                  "img_famous_treasure_" + number + "_" + std::to_string((place + 1) / 2) + ".png");
    for (const char* ball : {"cont_treasure_ball_is", "cont_treasure_ball_is_02"})
        showFrame(symbols()[ball], treasure, "img_famous_ball_" + number + ".png");
    // All lights go out here, so whoever wants one has to show it after setBox.
    for (int shine = 1; shine <= shines; ++shine)
        symbols()["rec_treasure_golw_" + std::to_string(shine)].hide();
}

// The ball on its lid turns away, and comes back as another, in a light that is the stronger the more the box holds.
void Action_famousBox::changeBox(int level, std::function<void()> changed) {
    // Nothing is played in this case and `changed` is called at once, so it must not be empty.
    if (level == level_ || level < 0 || level > lastLevel) return changed();
    playAction("act_treasure_ball_in", [this, level, changed = std::move(changed)] {
        setBox(level);
        // Level 2 lights the first, level 4 the third; levels 0 and 1 have none.
        if (level > 1) symbols()["rec_treasure_golw_" + std::to_string(level - 1)].show();
        playAction("act_treasure_ball_out", changed);
    });
}

void Action_famousBox::exchangeBox(gameui::ClipEnd come) {
    // The lambda is mutable so that `come` can be moved on to the second clip.
    playAction("act_treasure_box_disappear", [this, come = std::move(come)]() mutable {
        setBox(0);
        playAction("act_treasure_box_appear", std::move(come));
    });
}

void Action_famousBox::dropAndOpen(gameui::ClipEnd opened) {
    playAction("act_treasure_box_drop",
               [this, opened = std::move(opened)]() mutable { openBox(std::move(opened)); });
}
