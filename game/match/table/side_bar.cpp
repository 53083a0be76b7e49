/*
 * Plays one bar's clips and remembers whether it is out. The flag changes as a clip starts, so a
 * second showBar during the clip does nothing and drops its callback.
 */
#include "game/match/table/side_bar.h"

SideBar::SideBar(std::shared_ptr<GameAction> action, const char* clips, Side side)
    : action_(std::move(action)), clips_(std::string(clips) + (side == Side::left ? "left_" : "right_")) {
    waitBar();
}

void SideBar::play(bool isShown, const char* clip, std::function<void()> done) {
    isShown_ = isShown;
    action_->playAction(clips_ + clip, [done = std::move(done)] {
        if (done) done();
    });
}

void SideBar::showBar(std::function<void()> done) {
    if (!isShown_) play(true, "show", std::move(done));
}

void SideBar::hideBar(std::function<void()> done) {
    // After waitBar the flag is down, so a waiting bar plays no "off" clip.
    if (isShown_) play(false, "off", std::move(done));
}

void SideBar::waitBar(std::function<void()> done) {
    play(false, "wait", std::move(done));
}
