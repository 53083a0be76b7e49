/*
 * Shows a player's ladder level between its two neighbours and plays the stars won or lost in a
 * match. setGroups must come first: it fills the three slots and remembers the standing that
 * updateGroups compares with. The difference becomes a number of stars, which step plays one at a
 * time, each animation's end starting the next. When a row is full or empty the whole column
 * slides, and current_ moves on to the neighbour's slot.
 */
#include "game/ladder/widget_ladderresult.h"

#include <algorithm>

namespace {
constexpr double slotHeight = 240;

int starsOf(int lv) {
    return Config_ladder::getLadderLVData(lv).maxStar;
}
} // namespace

Widget_ladderResultInfo::Widget_ladderResultInfo(gameui::UIBase& father)
    : GameWidget("unit_resultLadderRole", father) {
    gameui::UIBase& column = get("cont_resultLadderRole_slt_ladder");
    for (size_t i = 0; i < slots_.size(); ++i) {
        slots_[i] = make<Widget_ladderSlt>(column);
        // The slots lie at -240, 0 and 240. The cast comes before the subtraction, as an unsigned
        // 0 - 1 would wrap.
        slots_[i]->setPosition(0, (static_cast<double>(i) - 1) * slotHeight);
    }
}

// The level above waits empty, the one below is full.
void Widget_ladderResultInfo::setGroups(const LadderInfo& info) {
    info_ = info;
    current_ = 1;
    get<gameui::Label>("txt_resultLadderRole_name").setPlainText(info.name);
    for (int i = 0; i < 3; ++i) {
        LadderInfo shown = info;
        // A smaller lv is a higher level, so slot 0 holds the better one.
        shown.lv = info.lv + i - 1;
        const bool isLevel = shown.lv >= LadderLevel::top && shown.lv <= LadderLevel::lowest;
        if (!isLevel) {
            slots_[static_cast<size_t>(i)]->hide();
            continue;
        }
        slots_[static_cast<size_t>(i)]->show();
        shown.star = i == 0 ? 0 : i == 1 ? info.star : starsOf(shown.lv);
        slots_[static_cast<size_t>(i)]->setSurface(shown);
    }
}

// What stars can't tell, such as the way to the top, shows at once.
void Widget_ladderResultInfo::updateGroups(const LadderInfo& now) {
    const LadderInfo before = info_;
    const int levels = now.lv - before.lv;
    if (now.lv == LadderLevel::top || before.lv == LadderLevel::top || std::abs(levels) > 1) {
        if (levels != 0 || now.rank != before.rank) setGroups(now);
        return;
    }
    // From 2 of 3 stars up to the next level with 1, this is 1 + 3 - 2 = 2: one star fills the old
    // row, one lights in the new.
    const int gained = levels < 0   ? now.star + starsOf(before.lv) - before.star
                       : levels > 0 ? -(before.star + starsOf(now.lv) - now.star)
                                    : now.star - before.star;
    step(std::abs(gained), gained > 0, gained > 1);
}

void Widget_ladderResultInfo::step(int left, bool isGain, bool isInStreak) {
    if (left <= 0) return;
    const auto next = bound([this, left, isGain, isInStreak] { step(left - 1, isGain, isInStreak); });
    Widget_ladderStars* stars = slots_[current_]->stars();
    if (stars && (isGain ? stars->addOneStar(isInStreak, next) : stars->loseOneStar(next))) return;
    // Full, or empty: on with the level beside it, unless that was the last.
    if (current_ == (isGain ? 0u : 2u)) return;
    // For a gain the -1 wraps in size_t and still takes one off; the check above keeps current_
    // within 0 to 2.
    current_ += isGain ? -1 : 1;
    // A slide costs no star, so left stays the same. Just one slot gets this callback, or the rest
    // would be played three times.
    const auto moved = bound([this, left, isGain, isInStreak] { step(left, isGain, isInStreak); });
    for (size_t i = 0; i < slots_.size(); ++i)
        slots_[i]->move(isGain ? "down" : "up", i == current_ ? moved : std::function<void()>());
}

void Widget_ladderResultInfo::winOrLose(bool isWin, std::function<void()> shown) {
    badge_ = make<Action_winOrLose>(get("cont_resultLadderRole_ani_result"), isWin, std::move(shown));
}

Widget_ladderResult::Widget_ladderResult(gameui::UIBase& father)
    : GameWidget("unit_resultLadder", father),
      playerInfo(make<Widget_ladderResultInfo>(get("cont_resultLadder_Unit_resultClubRole_player"))),
      enemyInfo(make<Widget_ladderResultInfo>(get("cont_resultLadder_Unit_resultClubRole_enemy"))),
      praise(make<PraiseTally>(symbols(), "resultLadder")) {}
