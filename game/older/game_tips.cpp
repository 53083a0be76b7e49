/*
 * Runs a set of picture tips over a match and counts in the cache how often the set was begun.
 * guideStart checks that count and starts tip 1; tipsShow shows one tip and sets the timer for the
 * next, while set_ and curIndex_ remember which picture to hide.
 */
#include "game/older/game_tips.h"

#include "game/base/cache.h"

#include <array>
#include <cstdio>

namespace {
constexpr std::array tipKinds{"title", "menu", "menu", "title"};
constexpr int mostShown = 2;
constexpr double tipLasts = 3, nextAfter = 10; // seconds
constexpr double frameHeight = 640;
constexpr const char* counted = "guide";

std::string picture(int set, int tip) {
    char name[32];
    std::snprintf(name, sizeof name, "img_guide_%02d_%02d", set, tip);
    return name;
}
} // namespace

Logic_guideGameTips::Logic_guideGameTips(gameui::UIBase& father)
    : GameWidget("unit_gameTips", father), action_(make<GameAction>("unit_gameTips", symbols())) {
    setPosition(0, -frameHeight);
}

// It counts when it begins, whether or not it is seen to its end.
void Logic_guideGameTips::guideStart(int set) {
    const int shown = cache::getData(counted)[set].whole();
    // Two starts are counted and the third returns here; a set without a first picture returns
    // uncounted.
    if (shown >= mostShown || !symbols().has(picture(set, 1))) return;
    const Value counts = cache::getData(counted);
    counts.set(set, shown + 1);
    cache::saveData(counted, counts);
    if (curIndex_) get(picture(set_, curIndex_)).hide();
    // At 0 tipsShow hides nothing; an old index would be looked up in the new set.
    set_ = set, curIndex_ = 0;
    tipsShow(1);
}

void Logic_guideGameTips::tipsShow(int tip) {
    if (curIndex_) get(picture(set_, curIndex_)).hide();
    get(picture(set_, tip)).show();
    curIndex_ = tip;
    const std::string clip = std::string("act_guide_") + tipKinds[static_cast<size_t>(tip - 1)];
    // Otherwise the wait of the tip before could end this one with its own off clip.
    cancelWaitTimer();
    action_->playAction(clip + "_on", bound([this, clip] {
                            waitHandler_ = own(rtAgent->after(
                                tipLasts, [this, clip] { action_->playAction(clip + "_off"); }));
                        }));
    // Tips begin at 0, 10, 20 and 30 seconds; the fourth sets no further timer.
    if (tip < static_cast<int>(tipKinds.size()))
        interHandler_ = own(rtAgent->after(nextAfter, [this, tip] { tipsShow(tip + 1); }));
}
