/*
 * Draws one level of the ladder: its pictures, title, rank and row of stars. Widget_ladderSlt
 * builds a new row for each setSurface, so a pointer from stars() holds only until the next one.
 * In the row starNum_ is both the number of lit stars and the index of the next to light, and
 * setStars, addOneStar and loseOneStar all keep it between 0 and the capacity.
 */
#include "game/ladder/widget_ladderslt.h"

#include "framework/gameui/plain_widgets.h"
#include "game/frame/pictures.h"

#include <algorithm>
#include <cstdio>

using gameui::Label;

namespace {
std::string twoDigits(int number) {
    char text[16];
    std::snprintf(text, sizeof text, "%02d", number);
    return text;
}
} // namespace

// The capacity picks the layout: 5 gives "unit_starLadder_05", whose stars are numbered from 01.
Widget_ladderStars::Widget_ladderStars(gameui::UIBase& father, int capacity)
    : GameWidget("unit_starLadder_" + twoDigits(capacity), father) {
    for (int i = 1; i <= capacity; ++i) {
        stars_.push_back(make<GameAction>(
            "act_starFX", get("cont_starLadder_" + twoDigits(capacity) + "_act_starFX_" + twoDigits(i))));
        stars_.back()->hide();
    }
}

void Widget_ladderStars::setStars(int count) {
    // A count outside the row is cut to fit: 7 in a row of 5 lights 5.
    starNum_ = std::clamp(count, 0, static_cast<int>(stars_.size()));
    for (size_t i = 0; i < stars_.size(); ++i) {
        const bool isLit = static_cast<int>(i) < starNum_;
        if (!isLit) {
            stars_[i]->hide();
            continue;
        }
        stars_[i]->show();
        stars_[i]->playAction("act_starFX_in_wait");
    }
}

bool Widget_ladderStars::addOneStar(bool isInStreak, std::function<void()> done) {
    if (starNum_ >= static_cast<int>(stars_.size())) return false;
    // With 2 lit, this takes stars_[2], the third, and counts it before its animation ends.
    GameAction& star = *stars_[static_cast<size_t>(starNum_++)];
    star.show();
    star.playAction(isInStreak ? "act_starFX_in_2" : "act_starFX_in", std::move(done));
    return true;
}

bool Widget_ladderStars::loseOneStar(std::function<void()> done) {
    if (starNum_ <= 0) return false;
    // The count drops first, so the index is that of the last lit star.
    stars_[static_cast<size_t>(--starNum_)]->playAction("act_starFX_out", std::move(done));
    return true;
}

Widget_ladderSlt::Widget_ladderSlt(gameui::UIBase& father)
    : GameWidget("slt_ladder", father), action_(make<GameAction>("slt_ladder", symbols())) {}

void Widget_ladderSlt::setSurface(const LadderInfo& info) {
    const LadderLevel& level = Config_ladder::getLadderLVData(info.lv);
    showPicture(get("cont_ladder_ball_bg"), level.iconBg);
    showPicture(get("cont_ladder_ball"), level.icon);
    get<Label>("txt_ladder_title").setText(level.name);
    get("fnt_ladder_rank").setVisible(info.lv == LadderLevel::top);
    get<Label>("fnt_ladder_rank").setText(info.rank ? std::to_string(info.rank) : "");
    // The old row goes even when the new level has none; stars() then gives null.
    if (stars_) std::exchange(stars_, nullptr)->remove();
    if (level.maxStar == 0) return;
    stars_ = make<Widget_ladderStars>(get("cont_ladder_unit_starLadder"), level.maxStar);
    stars_->setStars(info.star);
}

void Widget_ladderSlt::move(const char* direction, std::function<void()> done) {
    action_->playAction(std::string("ladder_") + direction, std::move(done));
}
