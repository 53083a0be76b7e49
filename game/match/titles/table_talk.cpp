/*
 * Plays phrases and shows their bubbles: the player's at once, the other's one by one from
 * talkList_, where the timer in speaking_ calls next() until the list is empty.
 */
#include "game/match/titles/table_talk.h"

#include "game/frame/director.h"
#include "game/match/titles/title_card.h"
#include "game/match/titles/widget_titlebg.h"

#include <algorithm>

namespace {
constexpr size_t mostWaiting = 4; // whoever says more isn't talking but drumming
constexpr double shortest = 1.5;  // seconds in which a phrase can be read
constexpr double bubbleMoves = 0.5; // until a bubble has come and gone
} // namespace

// The hold is taken now, not when the timer fires. It outlasts the phrase by half a second, so
// between queued phrases there is no gap.
void TableTalk::holdFor(double seconds) {
    own(GDirector().getRtAgent("time")->after(seconds + bubbleMoves,
                                              [held = hold_()]() mutable { held.reset(); }));
}

void TableTalk::playerTalk(const Value& phrase) {
    const double seconds = own_.playMusicOnce(phrase["sound"].text());
    holdFor(std::max(seconds, shortest));
    if (titles_.playerInfo) titles_.playerInfo->talkShow(phrase["tips"], std::max(seconds, shortest));
}

void TableTalk::enemyTalk(const Value& phrase) {
    // The one being spoken has left the list already; a phrase that finds four waiting is dropped.
    if (talkList_.size() < mostWaiting) talkList_.push_back(phrase);
    if (speaking_.isOver()) next();
}

void TableTalk::next() {
    if (talkList_.empty()) return;
    const Value phrase = talkList_.front();
    talkList_.pop_front();
    const double seconds = std::max(other_.playMusicOnce(phrase["sound"].text()), shortest);
    holdFor(seconds);
    if (titles_.enemyInfo) titles_.enemyInfo->talkShow(phrase["tips"], seconds);
    speaking_ = own(GDirector().getRtAgent("time")->after(seconds, [this] {
        speaking_ = {};
        next();
    }));
}
