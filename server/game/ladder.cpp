/*
 * Moves a place on the ladder by one match, or works it out from a total of stars, and copies it
 * from and to a record.
 */
#include "server/game/ladder.h"

#include <algorithm>

LadderPlace LadderPlace::of(const Value& record) {
    return {record["lv"].whole(lowest), record["star"].whole(), record["starNum"].whole(),
            record["streak"].whole()};
}

LadderPlace LadderPlace::with(int starNum) {
    LadderPlace place;
    place.star = place.starNum = starNum;
    // A full level is kept until one more star comes: 60 stars end at level 1 with 5, 61 reach
    // level 0.
    for (; place.lv > 0 && place.star > starsOf(place.lv); --place.lv) place.star -= starsOf(place.lv);
    if (place.lv == 0) place.star = 0;
    return place;
}

void LadderPlace::write(const Value& record) const {
    record.set("lv", lv);
    record.set("star", star);
    record.set("starNum", starNum);
    record.set("streak", streak);
}

void LadderPlace::play(bool isWon) {
    streak = isWon ? streak + 1 : 0;
    const int step = !isWon ? -1 : streak > 1 ? 2 : 1;
    if (lv == 0) {
        starNum = std::max(crown, starNum + step);
        return;
    }
    starNum = std::max(0, starNum + step);
    star += step;
    // At level 5 with 5 stars a step of 2 makes 7, which becomes level 4 with 2.
    if (star > starsOf(lv)) {
        star -= starsOf(lv);
        if (--lv == 0) star = 0;
    } else if (star < 0) {
        // An empty level is left with the next loss.
        star = lv < lowest ? starsOf(++lv) - 1 : 0;
    }
}
