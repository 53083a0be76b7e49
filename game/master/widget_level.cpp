/*
 * Shows one level as a tappable widget, in one of two looks that the constructor picks for good. A
 * look is a row of part names, so the same code serves both layouts. showLevel can fill the widget
 * again and again with another city and level; it takes the light off first. The light exists just
 * between selected and setNormal. A tap changes nothing here, it only reports the level shown
 * last.
 */
#include "game/master/widget_level.h"

#include "game/frame/action.h"
#include "game/frame/pictures.h"

namespace {
constexpr const char* shelf = "res://ani/asset/main/spi/main_01.plist";
// Exam pictures count from 1: level 19 takes img_master_lv_1.png, level 21 takes
// img_master_lv_3.png.
constexpr int firstExam = 19;
} // namespace

// Filled by position, so each entry must keep the order of Look's fields.
const Widget_level::Look Widget_level::small = {
    "slt_masterSmall",   "btn_masterSmall_select",        "cont_masterSmall_part",
    "img_master_part_",  "cont_masterSmall_act_masterFX", "cont_masterSmall_unit_starMasterSmall",
    "act_masterFX_small"};
const Widget_level::Look Widget_level::exam = {
    "slt_masterBig",    "btn_masterBig_exam",          "cont_masterBig_ball",
    "img_master_ball_", "cont_masterBig_act_masterFX", "cont_masterBig_unit_starMasterSmall",
    "act_masterFX_big"};

Widget_level::Widget_level(gameui::UIBase& father, bool isExam)
    : GameWidget((isExam ? exam : small).key, father), look_(isExam ? exam : small) {
    const auto row = make<GameAction>("unit_starMasterSmall", get(look_.stars));
    row->show();
    for (size_t i = 0; i < stars_.size(); ++i)
        stars_[i] = make<GameAction>(
            "act_starFX", row->symbols()["cont_starMasterSmall_act_starFX_0" + std::to_string(i + 1)]);
    listen({{std::string(look_.button) + "_evTapped", [this] { evSelected(level_); }}});
}

void Widget_level::showLevel(int city, int level, bool isLocked, const MasterLevel* passed) {
    setNormal();
    city_ = city;
    level_ = level;
    showFrame(get(look_.picture), shelf, look_.frame + std::to_string(city) + ".png");
    // look_ refers to one of the two static rows, so comparing addresses tells which it is.
    if (&look_ == &exam)
        showFrame(get("cont_masterBig_text"), shelf,
                  "img_master_lv_" + std::to_string(level - firstExam + 1) + ".png");
    else
        get<gameui::Label>("fnt_masterSmall_level").setText(level);
    get("spi_masterBig_lock").setVisible(isLocked);
    get("spi_masterBig_mine").setVisible(passed && passed->perfect);
    // With 2 stars, indexes 0 and 1 play the lit clip and 2 the unlit one; without a result all
    // three are unlit.
    for (size_t i = 0; i < stars_.size(); ++i)
        stars_[i]->playAction(passed && passed->star > static_cast<int>(i) ? "act_starFX_in_wait"
                                                                           : "act_starFX_out_wait");
}

void Widget_level::selected() {
    // Drops an earlier light, so that selecting twice doesn't stack two.
    setNormal();
    light_ = make<GameAction>("act_masterFX", get(look_.light));
    showFrame(light_->symbols()["cont_masterFX_icon"], shelf,
              &look_ == &exam ? "img_master_ball_bg.png"
                              : "img_master_part_" + std::to_string(city_) + ".png");
    light_->repeatAction(look_.clip);
}

void Widget_level::setNormal() {
    // light_ is emptied in the same step, so a second call finds nothing to remove.
    if (const auto light = std::exchange(light_, nullptr)) light->remove();
}
