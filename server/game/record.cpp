/*
 * Builds the nested table in which a player's data begins. newRecord puts the sections together
 * with their starting values and ends with addBaseEquips, which looks at the equipment already in
 * the table. grownRecord takes the result of newRecord and writes over parts of it, so whatever it
 * doesn't name keeps a new player's value. Pieces are numbered by what the record holds at that
 * moment, and cues refer to them by these numbers, so the order of the steps decides the numbers.
 */
#include "server/game/record.h"

#include "engine/core/app.h"
#include "game/rules/first_cue.h"

#include <cmath>

namespace {

double now() {
    return std::floor(app().wallTime() * 1000);
}

// The six zeros are slots, one for each part, into which wearParts writes the `index` of a piece.
// addPiece counts from 1, so 0 stands for no piece.
Value cue(const std::string& id, int level, int exp) {
    return Value::of({{"id", id},
                      {"lv", level},
                      {"exp", exp},
                      {"quality", 1},
                      {"star", 0},
                      {"sTec", 0},
                      {"equips", Value::list({0, 0, 0, 0, 0, 0})},
                      {"tecPortion", Value::of()},
                      {"advance", Value::of()}});
}

// A plain piece of equipment, unworn: "12103000" is quality 1, a piece of equipment, part 3.
Value addPiece(const Value& data, int part) {
    const Value owned = data["equips"];
    // One above the highest number in use, or 1 when there are no pieces. Gaps aren't filled:
    // after 1, 2 and 5 comes 6.
    int last = 0;
    for (const Value& piece : owned.table()->list()) last = std::max(last, piece["index"].whole());
    const Value piece = Value::of({{"index", last + 1},
                                   {"id", "1210" + std::to_string(part) + "000"},
                                   {"star", 0},
                                   {"propertys", Value::list({Value::of(), Value::of()})},
                                   {"isWear", false}});
    // The piece is in the record before it is returned: wearParts goes on changing it through what
    // it gets here.
    owned.add(piece);
    return piece;
}

// Its first parts, each with stars and a bonus of its own.
void wearParts(const Value& data, const Value& cue, int count) {
    // The name for a part is at part - 1, so `count` may be 6 at most.
    constexpr const char* bonuses[] = {"nPow", "nPlus", "gPlus", "nAccu", "nRot", "eTec"};
    for (int part = 1; part <= count; ++part) {
        const Value piece = addPiece(data, part);
        // Parts 1 to 6 get 2, 3, 1, 2, 3 and 1 stars.
        piece.set("star", 1 + part % 3);
        // Lists count from 1, so this fills the first of the two empty tables that addPiece made.
        // The bonus grows with the part, from nPow 5 for part 1 to eTec 10 for part 6.
        piece["propertys"][1].set(bonuses[part - 1], 4 + part);
        piece.set("isWear", true);
        // Wearing is noted on both sides, as `isWear` on the piece and as its number in the cue's
        // slot. Change them together.
        cue["equips"].set(part, piece["index"]);
    }
}

// One that can rise to the next quality, one half way there with technique still to spend, and a fresh one.
void addGrownCues(const Value& data) {
    // Expects the record as newRecord leaves it, with one cue and the unworn pieces 1 to 6. The
    // first cue then wears the new pieces 7 to 12, and the second wears 13 to 16 with its last two
    // slots still 0.
    const Value first = data["cues"][1], second = cue("10401001", 6, 35);
    first.set("lv", 10);
    wearParts(data, first, 6);
    second.set("star", 1);
    wearParts(data, second, 4);
    second.set("tecPortion", Value::of({{"nPow", 12}, {"nAccu", 20}}));
    data["cues"].add(second);
    data["cues"].add(cue("10401002", 2, 10));
}

// Every counter that the client adds to is there from the start.
Value newInfo(const std::string& uid) {
    // The empty tables matter as much as the numbers: addOnce in rewards.cpp, for one, adds to
    // `talkPacks` in place and doesn't create it. `current_cue` has the same id as the one cue
    // that newRecord puts into `cues`.
    return Value::of({{"uid", uid},
                      {"head", "12601002"},
                      {"lv", 1},
                      {"exp", 0},
                      {"vipLv", 0},
                      {"vipExp", 0},
                      {"vipInfo", Value::of({{"masterTimes", 0}})},
                      {"gem", 20},
                      {"chip", 3000},
                      {"ticket", 10},
                      {"piece", 100},
                      {"coin", 0},
                      {"masterTicket", 3},
                      {"grandScore", 0},
                      {"liveness", 0},
                      {"todayBuyChipTimes", 0},
                      {"todayBuyTicketTimes", 0},
                      {"ownedSkills", Value::of()},
                      {"talkPacks", Value::of()},
                      {"guide", Value::of()},
                      {"GAList", Value::of()},
                      {"current_cue", firstCue},
                      {"ring", "12599001"},
                      {"isDailyRewards", false},
                      {"isFirstRecharge", false},
                      {"isMonthSignIn", false},
                      {"isWeekSignIn", false},
                      {"clubBattle", Value::of()},
                      {"ownedBackPack", Value::of()},
                      {"isFirstOpenRewardBox", Value::list({false, false, false})},
                      {"masterVideo", Value::of()},
                      {"giftPackStatus", Value::of()},
                      {"yearGiftStatus", Value::of()},
                      {"todayIsGet", false},
                      {"newAccountTime", now()}});
}

// Whatever teaches: a grown player has seen it all.
Value allGuides() {
    const Value guides = Value::of();
    for (const int first :
         {17001001, 17002001, 17003001, 17004001, 17005001, 17097001, 17098001, 17098002, 17098003, 17199001})
        guides.set(std::to_string(first), true);
    // Ten groups of 40 serials, from 17101001 to 17110040: 400 keys besides the ten above.
    for (int group = 17101; group <= 17110; ++group)
        for (int serial = 1; serial <= 40; ++serial) guides.set(std::to_string(group * 1000 + serial), true);
    return guides;
}

// Stars and scores of the first cities' levels, the last city half way.
Value masterProgress(int cities) {
    const Value all = Value::of();
    for (int city = 1; city <= cities; ++city) {
        const Value levels = Value::of();
        // For 3 cities this makes 21, 21 and 10 levels. Stars go 2, 3, 1 and round again, the
        // score is 40 for each star, and every seventh level is perfect: level 7 has 2 stars and a
        // score of 80.
        for (int level = 1; level <= (city == cities ? 10 : 21); ++level)
            levels.add(Value::of(
                {{"star", 1 + level % 3}, {"score", 40 * (1 + level % 3)}, {"perfect", level % 7 == 0}}));
        all.add(levels);
    }
    return all;
}

// All eight stages of the first scenes.
Value famousProgress(int scenes) {
    const Value all = Value::of();
    for (int scene = 1; scene <= scenes; ++scene) {
        const Value stages = Value::of();
        // Scene 2 gives the group "10902", the stages "10902001" to "10902008" and the key
        // "10902017". The scene is put in as it is, so from 10 on the ids would grow longer than
        // eight digits.
        const std::string group = "1090" + std::to_string(scene);
        for (int stage = 1; stage <= 8; ++stage)
            stages.add(
                Value::of({{"id", group + "00" + std::to_string(stage)}, {"score", 300}, {"win", true}}));
        all.set(group + "017", Value::of({{"levelProgress", stages}}));
    }
    return all;
}

} // namespace

Value newRecord(const std::string& uid) {
    const Value data = Value::of({{"info", newInfo(uid)},
                                  {"cues", Value::list({cue(firstCue, 1, 0)})},
                                  {"equips", Value::of()},
                                  {"props", Value::of()},
                                  {"master", Value::of({{"masterLevelProgress", Value::of()},
                                                        {"masterRing", Value::of()},
                                                        {"masterRingCanReceive", Value::of()}})},
                                  {"masterVideos", Value::of()},
                                  {"famous", Value::of({{"lastCity", "10901017"},
                                                        {"life", 14},
                                                        {"buyLifeTimes", 0},
                                                        {"restartTimes", 0},
                                                        {"introLevelRewards", Value::of()},
                                                        {"cities", Value::of()}})},
                                  {"ladder", Value::of({{"lv", 15},
                                                        {"star", 0},
                                                        {"starNum", 0},
                                                        {"winNum", 0},
                                                        {"loseNum", 0},
                                                        {"totalWinNum", 0},
                                                        {"count", 0}})},
                                  {"friends", Value::of()},
                                  {"applies", Value::of()}});
    // Comes last, since it reads and fills the `equips` of the finished table. The six pieces that
    // it adds get the numbers 1 to 6.
    addBaseEquips(data);
    return data;
}

Value grownRecord(const std::string& uid) {
    // `info` is a part of `data`, so what is set on it below shows in the record that is returned.
    const Value data = newRecord(uid), info = data["info"];
    // Only these fields are replaced or added. Others, such as `coin` and `head`, stay as newInfo
    // made them.
    for (const Value::Field& one : std::initializer_list<Value::Field>{{"nickname", "Player" + uid},
                                                                       {"lv", 24},
                                                                       {"exp", 300},
                                                                       {"vipLv", 3},
                                                                       {"vipExp", 260},
                                                                       {"gem", 860},
                                                                       {"chip", 254000},
                                                                       {"ticket", 320},
                                                                       {"piece", 4200},
                                                                       {"masterTicket", 12},
                                                                       {"grandScore", 1250},
                                                                       {"guide", allGuides()}})
        info.set(one.key, one.value);
    addGrownCues(data);
    data["master"].set("masterLevelProgress", masterProgress(3));
    // The scene after the two that famousProgress fills on the next line, so it has no stages in
    // `cities` yet.
    data["famous"].set("lastCity", "10903017");
    data["famous"].set("cities", famousProgress(2));
    data["ladder"].set("lv", 9);
    data["ladder"].set("star", 2);
    data["ladder"].set("starNum", 27);
    data["ladder"].set("winNum", 61);
    data["ladder"].set("loseNum", 44);
    data["ladder"].set("totalWinNum", 61);
    // Goes with the counts above: 61 wins of 61 + 44 matches are 58.1 per cent. Change one and the
    // other has to follow.
    data["ladder"].set("count", 58.1);
    return data;
}

Value addBaseEquips(const Value& data) {
    const Value added = Value::of();
    // Indexed by the part itself, 1 to 6; place 0 stays unused.
    bool has[7] = {};
    for (const Value& piece : data["equips"].table()->list()) {
        const std::string& id = piece["id"].text();
        // The length is checked before the digits are read, and the range of the fifth one keeps
        // `has` within bounds. In "12103000" that digit is 3, the part. A worn piece doesn't
        // count, nor does one whose id begins with another digit than 1, so a player whose only
        // part 3 is on a cue gets a new one.
        if (id.size() == 8 && id[0] == '1' && id[4] >= '1' && id[4] <= '6' && !piece["isWear"].truth())
            has[id[4] - '0'] = true;
    }
    for (int part = 1; part <= 6; ++part)
        if (!has[part]) added.add(addPiece(data, part));
    // Empty when no part was wanting.
    return added;
}
