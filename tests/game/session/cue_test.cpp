/*
 * Builds cues from the packaged templates and checks the numbers that follow: properties, power,
 * spin, stars, the cost of levels, and what becomes of incomplete server data. A cue's properties
 * add up from its template, quality and level, its worn parts, its tuning and its advance; the
 * tests change these one at a time to show the share of each. The checks of cost also set the
 * shared user info, from which a cue learns what the player owns.
 */
#include "game/session/cue.h"

#include "game/session/user_info.h"

#include "tests/game/session/packaged.h"

#include <doctest/doctest.h>

namespace {
using enum CueProperty;

// Quality and level are set directly, without the limits that a server message is held to. The id
// must be known, as the pointer is used unchecked.
CuePtr cue(const char* id, int quality = 1, int lv = 1) {
    const CuePtr made = Config_newCue::getCueByID(id);
    made->quality = quality;
    made->lv = lv;
    return made;
}

// A part that a cue wears whole, as an opponent's does.
void wear(Cue& cue, int position, double star, CuePoints first = {}, CuePoints second = {}) {
    // The stand-by part supplies the id that belongs to this position; stars and properties are
    // then replaced.
    const EquipPtr piece = cue.getBackUpEquipByPos(position);
    piece->star = star;
    piece->propertys = {first, second};
    // Positions count from 1 to 6, the array from 0.
    cue.equips[position - 1].piece = piece;
}

CuePoints points(CueProperty key, double value) {
    CuePoints made;
    made[key] = value;
    return made;
}
} // namespace

TEST_CASE_FIXTURE(Packaged,
                  "what a cue can do follows from its template, its level, its parts and its tuning") {
    const CuePtr first = cue("10401099");
    for (const CueProperty key : {nPow, nRot, nAccu}) CHECK(first->totalPropertyCount(key) == 5);
    for (const CueProperty key : {nPlus, gPlus, hPlus}) CHECK(first->totalPropertyCount(key) == 50);
    CHECK(first->totalPropertyCount(eChip) == 0);
    CHECK(first->lostTec() == 50);
    CHECK(first->initialPower() == 85);
    CHECK(first->power() == 85);
    // The share is taken of 99, the top of the power scale.
    CHECK(first->pscForce() == doctest::Approx(85.0 / 99));
    CHECK(first->spinCoefficient() == doctest::Approx(0.50147).epsilon(1e-5));
    CHECK(first->pscSpin() == doctest::Approx(0.97996).epsilon(1e-5));
    CHECK(first->lineLength() == doctest::Approx(40.315).epsilon(1e-5));
    CHECK(first->pscAim() == doctest::Approx(0.80630).epsilon(1e-5));
    CHECK(first->percentPow() == 0);

    const CuePtr worn = cue("10401099");
    wear(*worn, 3, 0, points(nPow, 30), points(eTec, 5));
    CHECK(worn->totalPropertyCount(nPow) == 35);
    // What a part adds counts in the total and not in the base.
    CHECK(worn->basePropertyCount(nPow) == 5);
    // Power grows far more slowly than its points: 5 points give 85, 35 give 86, and the 80 of the
    // best cue below give 88.
    CHECK(worn->power() == 86);
    CHECK(worn->lostTec() == 55);

    const CuePtr tuned = cue("10401099");
    tuned->tecPortion[nPow] = 20;
    tuned->tecPortion[nRot] = 10;
    CHECK(tuned->totalPropertyCount(nPow) == 25);
    CHECK(tuned->percentPow() == 1);
    CHECK(tuned->spinCoefficient() == doctest::Approx(0.50440).epsilon(1e-5));
    CHECK(tuned->percentRot() == 0);
    // Of the 50 free points 20 and 10 are spent. The part above had raised the same number to 55
    // by its eTec.
    CHECK(tuned->lostTec() == 20);

    const CuePtr best = cue("10401001", 5, 50);
    CHECK(best->totalPropertyCount(nPow) == 80);
    CHECK(best->power() == 88);
    CHECK(best->totalPropertyCount(eTec) == 300);
    best->advance[nPow] = 0.9; // rounded once, with all the rest
    CHECK(best->totalPropertyCount(nPow) == 81);
    // Unlike a part's points, those of the advance belong to the base.
    CHECK(best->basePropertyCount(nPow) == 81);
}

TEST_CASE_FIXTURE(Packaged, "no cue is worse for a level more") {
    const Value& ids = Config_newCue::getCueIDList();
    for (int row = 1; row <= ids.size(); ++row)
        for (int quality = 1; quality <= 5; ++quality) {
            CuePoints before;
            // From the second quality on, the loop starts at the last level of the quality before:
            // 1 to 10, then 10 to 20, then 20 to 30. The memory of earlier points begins anew with
            // each quality.
            for (int lv = quality == 1 ? 1 : 10 * (quality - 1); lv <= 10 * quality; ++lv) {
                const CuePtr one = cue(ids[row][1].text().c_str(), quality, lv);
                CAPTURE(one->id);
                CAPTURE(lv);
                for (size_t key = 0; key < cuePropertyKeys.size(); ++key) {
                    const int points = one->totalPropertyCount(static_cast<CueProperty>(key));
                    CHECK(points >= before.all[key]);
                    before.all[key] = points;
                }
            }
        }
}

TEST_CASE_FIXTURE(Packaged, "stars are lit in three colours, and worn parts count more with the quality") {
    // The rows stand at the edges: 5.5 still lights five of the first colour, 6 lights one of the
    // second, 30 one of the third. From 110 on all five are lit and more changes nothing; a
    // negative number lights none.
    const struct {
        double stars;
        int colour, lit;
    } rows[] = {{0, 1, 0},   {5.5, 1, 5}, {6, 2, 1},   {29.9, 2, 5}, {30, 3, 1},
                {109, 3, 4}, {110, 3, 5}, {200, 3, 5}, {-1, 0, 0}};
    const CuePtr one = cue("10401099");
    for (const auto& row : rows) {
        CAPTURE(row.stars);
        one->star = row.stars;
        CHECK(one->rarityQuality() == row.colour);
        CHECK(one->rarityNum() == row.lit);
    }
    one->star = 1;
    wear(*one, 1, 3);
    wear(*one, 6, 2);
    const double plain = one->starSum();
    CHECK(plain > 1);
    // The stars stay as they are and only the quality changes, so the greater sum comes from how
    // worn parts are weighed.
    one->quality = 5;
    CHECK(one->starSum() > plain);
}

TEST_CASE_FIXTURE(Packaged,
                  "experience fills level after level, and none is charged that the last level can't take") {
    const CuePtr one = cue("10401099");
    const int need = one->needExp(), next = cue("10401099", 1, 2)->needExp();
    // The answer is the experience actually taken. Here all of it is: two levels are filled and 1
    // point is left at level 3.
    CHECK(one->upgradeCue(need + next + 1) == need + next + 1);
    CHECK(one->lv == 3);
    CHECK(one->exp == 1);

    one->lv = 9;
    one->exp = one->needExp() - 10;
    // Level 10 is the last at quality 1, and 10 points are missing to it. Of the 30 offered 10 are
    // taken, so the player isn't charged for the rest.
    CHECK(one->upgradeCue(30) == 10);
    CHECK(one->lv == 10);
    CHECK(one->exp == 0);
    CHECK(one->upgradeCue(30) == 0);

    for (int quality = 1, lv = 1; lv <= 50; ++lv) {
        // The quality follows the level: past the limit of one quality the next one is needed, as
        // a cue could not stand there otherwise.
        if (lv > cue("10401099", quality)->lvLimit()) ++quality;
        CHECK(cue("10401099", quality, lv)->needExp() > 0);
    }
    const CuePtr held = cue("10401099", 3, 30);
    const double hundredth = held->needExp() * 0.01;
    // At least 1 is given, and at most a hundredth of the level's need, rounded up; 60 gives no
    // more than 5 does.
    CHECK(held->getAddExp(0.01) == 1);
    CHECK(held->getAddExp(5) == std::ceil(hundredth));
    CHECK(held->getAddExp(60) == std::ceil(hundredth));
}

TEST_CASE_FIXTURE(Packaged, "a level takes pieces and chips; a rise takes the last level and six parts") {
    const CuePtr one = cue("10401099");
    const int need = one->needExp();
    const auto owns = [](int piece, int chip) {
        // The user info is shared, so these amounts stay in force until the next call.
        userInfo().updateUserInfo(Value::of({{"piece", piece}, {"chip", chip}}));
    };
    // A level costs as many pieces as chips here, so one chip too few is enough to refuse it.
    owns(need, need - 1);
    CHECK(!one->isCanLv());
    owns(need, need);
    CHECK(one->isCanLv());
    one->lv = 10;
    // However much is owned, the last level of a quality can't be passed without a rise.
    owns(99999, 99999);
    CHECK(!one->isCanLv());

    for (int position = 1; position <= 5; ++position) wear(*one, position, 0);
    CHECK(!one->isCanAdvance());
    one->equips[5].index = 77; // unknown to the backpack, and there all the same
    CHECK(one->isCanAdvance());
    CHECK(one->advanceCost() == 20000);
    one->lv = 9;
    CHECK(!one->isCanAdvance());
    // Quality 5 is the highest, so even the last level with six parts allows no rise, and the cost
    // is 0.
    one->lv = 50, one->quality = 5;
    CHECK(!one->isCanAdvance());
    CHECK(one->advanceCost() == 0);

    // Asking changes the answer: the tip is shown once, and again only after the quality has
    // changed. Whoever needs the answer twice has to keep it.
    CHECK(one->getIsShowAdvanceTips());
    CHECK(!one->getIsShowAdvanceTips());
    one->quality = 4;
    CHECK(one->getIsShowAdvanceTips());
}

TEST_CASE_FIXTURE(Packaged, "what the server tells may lack anything") {
    CHECK(!Config_newCue::getCueByObj({}));
    CHECK(!Config_newCue::getCueByObj(Value::of({{"id", "10499999"}})));
    CHECK(!Config_newCue::getCueByObj(Value::of({{"id", "12101000"}}))); // a part
    CHECK(!Config_newEquip::getEquipByObj(Value::of({{"id", "10401099"}, {"index", 3}})));

    const CuePtr bare = Config_newCue::getCueByObj(Value::of({{"id", "10401099"}}));
    REQUIRE(bare);
    CHECK(bare->power() == 85);
    CHECK(!bare->getEquipByPos(1));
    // An empty position has no worn part but still has a stand-by one, whose id carries the
    // position: 12104000 for the fourth.
    CHECK(bare->getBackUpEquipByPos(4)->id == "12104000");

    const Value part =
        Value::of({{"id", "12105000"}, {"propertys", Value::list({Value::of({{"nPow", 12}})})}});
    // Every field but the id is off: the quality is cut to 5, the level raised to 1, and the
    // entries that name no part are passed over. The last part lacks index and stars, yet it is
    // worn at position 5, which its id tells.
    const CuePtr odd = Config_newCue::getCueByObj(
        Value::of({{"id", "10401001"},
                   {"quality", 9},
                   {"lv", -3},
                   {"exp", "x"},
                   {"equips", Value::list({0, "?", Value::of({{"id", "?"}}), 4, part})}}));
    REQUIRE(odd);
    CHECK(odd->quality == 5);
    CHECK(odd->lv == 1);
    // The difference between total and base is what the parts add, so the 12 shows that the good
    // part survived among the bad entries.
    CHECK(odd->totalPropertyCount(nPow) - odd->basePropertyCount(nPow) == 12);
    CHECK(odd->getEquipByPos(5)->position() == 5);
}
