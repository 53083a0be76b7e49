/*
 * Keeps the progress on the master road as one list per city, whose length is the number of levels
 * passed there; the furthest level and first hits follow from that length. A full update replaces
 * the lists, while a pass merges one level into them. Passes, rings and videos go through booked,
 * each with a function that changes the state held here. The furthest level and the selected one
 * are separate: winning an old level again moves the selection alone.
 */
#include "game/session/net_master.h"

#include "game/base/cache.h"
#include "game/rules/records.h"
#include "game/session/booked.h"
#include "game/session/user_info.h"

#include <algorithm>

std::string Net_master::levelID(int city, int level) {
    return records::idOf(108, city, level);
}

std::string Net_master::cityID(int city) {
    return records::idOf(113, city, 1);
}

static int digits(const std::string& id, size_t at, size_t count) {
    // For "10801003", cityOf reads "01" as 1 and levelOf reads "003" as 3. An id of another length
    // gives 0, which setLevelData refuses and levels answers with an empty list.
    return id.size() == 8 ? std::atoi(id.substr(at, count).c_str()) : 0;
}

int Net_master::cityOf(const std::string& levelId) {
    return digits(levelId, 3, 2);
}

int Net_master::levelOf(const std::string& levelId) {
    return digits(levelId, 5, 3);
}

void Net_master::updateMasterData(Callback callback) {
    sendRequest(
        [this, callback = std::move(callback)](const Value& error, const Value& reply) {
            if (!error.truth()) {
                const Value& progress = reply["data"]["masterLevelProgress"];
                for (int city = 1; city <= maxCity; ++city) {
                    auto& levels = cities_[static_cast<size_t>(city) - 1];
                    levels.clear();
                    const Value& passed = progress[city];
                    // Replies count from 1, the vector from 0. Levels past 21 are left out, so a
                    // list never outgrows maxLevel.
                    for (int i = 1; i <= std::min(passed.size(), maxLevel); ++i)
                        levels.push_back({passed[i]["star"].whole(), passed[i]["score"].whole(),
                                          passed[i]["perfect"].truth()});
                }
                updateRingState(reply["data"]);
                findCurrent();
                // The first load alone moves the selection; later ones leave the road where the
                // player has put it.
                if (!isLoaded_) selectedCity_ = city_, selectedLevel_ = level_;
                isLoaded_ = true;
            }
            if (callback) callback({}, {});
        },
        "master.getLevelProgress");
}

void Net_master::updateOwnedMasterVideo(Callback callback) {
    sendRequest(
        [this, callback = std::move(callback)](const Value& error, const Value& reply) {
            const Value& owned = reply["data"]["ownedMasterVideo"];
            // Must stay a table whatever the reply has: getIsFirstVideo reads videos_.table()
            // without a check.
            if (!error.truth()) videos_ = owned.isTable() ? owned : Value::of();
            if (callback) callback(error, {});
        },
        "master.getOwnedMasterVideo", Value::of());
}

// The first city with a level left.
void Net_master::findCurrent() {
    // With 21 levels passed in city 1 and 5 in city 2 this gives city 2, level 6. When all are
    // passed it stops at city 7, and min holds the level at 21.
    for (city_ = 1; city_ < maxCity && checkLevelProgressK(city_) == maxLevel;) ++city_;
    level_ = std::min(checkLevelProgressK(city_) + 1, maxLevel);
}

void Net_master::advance() {
    // Level 21 of city 1 leads to city 2, level 1; the last level of city 7 leads nowhere.
    if (level_ < maxLevel)
        ++level_;
    else if (city_ < maxCity)
        ++city_, level_ = 1;
}

void Net_master::addSelectedLevel(int amount) {
    if (selectedLevel_ < maxLevel) selectedLevel_ += amount;
}

const std::vector<MasterLevel>& Net_master::levels(int city) const {
    static const std::vector<MasterLevel> none;
    return city >= 1 && city <= maxCity ? cities_[static_cast<size_t>(city) - 1] : none;
}

int Net_master::getCityStars(int city) const {
    int stars = 0;
    for (const MasterLevel& level : levels(city)) stars += level.star;
    return stars;
}

int Net_master::getCityMedals(int city) const {
    const auto& all = levels(city);
    return static_cast<int>(
        std::count_if(all.begin(), all.end(), [](const MasterLevel& level) { return level.perfect; }));
}

bool Net_master::getLevelIsPerfect(int city, int level) const {
    // The count is tested first, so the index below is within the list; a city out of range has a
    // count of 0.
    return level >= 1 && level <= checkLevelProgressK(city) &&
           levels(city)[static_cast<size_t>(level) - 1].perfect;
}

int Net_master::getRingState(int city) const {
    if (rings_.contains(city)) return 1;
    const auto found = receivable_.find(city);
    return found != receivable_.end() && found->second ? 0 : -1;
}

void Net_master::setLevelData(int city, int level, const Value& data) {
    if (city < 1 || city > maxCity || level < 1 || level > maxLevel) return;
    auto& all = cities_[static_cast<size_t>(city) - 1];
    const int star = data["star"].whole();
    if (level > static_cast<int>(all.size())) {
        // The list's length counts passed levels, so a try without a star must not lengthen it.
        if (star <= 0) return;
        all.resize(static_cast<size_t>(level));
    }
    MasterLevel& kept = all[static_cast<size_t>(level) - 1];
    // Each value keeps its own best: 2 stars with 900 points, then 3 stars with 700, leave 3 stars
    // and 900.
    kept.star = std::max(kept.star, star);
    kept.score = std::max(kept.score, data["score"].whole());
    kept.perfect = kept.perfect || data["perfect"].truth();
}

// Maps by city; what a reply lacks stays.
void Net_master::updateRingState(const Value& data) {
    // When the map is there it replaces all rings, so a city that it lacks loses its ring.
    if (const Value& owned = data["masterRing"]; owned.isTable()) {
        rings_.clear();
        for (int city = 1; city <= maxCity; ++city)
            if (const Value& ring = owned[std::to_string(city)]; ring.isTable()) rings_[city] = ring;
    }
    if (const Value& can = data["masterRingCanReceive"]; can.isTable())
        for (int city = 1; city <= maxCity; ++city) receivable_[city] = can[std::to_string(city)].truth();
}

// The player card points to new ones until it has been opened.
void Net_master::setMasterRing(int city, const Value& ring) {
    rings_[city] = ring;
    const Value seen = cache::getData("playerInfo");
    // Rings noted before stay in the list; it is set back below since it may be a new table.
    const Value rings = seen["newRing"].isTable() ? seen["newRing"] : Value::of();
    rings.add(ring["ringID"]);
    seen.set("newRing", rings);
    cache::saveData("playerInfo", seen);
}

void Net_master::passLevel(const std::string& levelId, int score, bool isVideo, const Value& strokes,
                           Callback callback) {
    const Value args = Value::of({{"levelID", levelId}, {"score", score}, {"isVideo", isVideo}});
    if (!isVideo) args.set("strokes", strokes);
    pass(levelId, args, true, std::move(callback));
}

void Net_master::passLevelVideo(const std::string& levelId, int score, Callback callback) {
    pass(levelId, Value::of({{"levelID", levelId}, {"score", score}, {"isVideo", true}}), false,
         std::move(callback));
}

void Net_master::pass(const std::string& levelId, const Value& args, bool leadsOn, Callback callback) {
    const auto keep = [this, levelId, leadsOn](const Value& data) {
        const int city = cityOf(levelId), level = levelOf(levelId);
        // Asked before setLevelData lengthens the list: with 5 passed, level 6 is a first hit, but
        // afterwards 6 > 6 would deny it.
        isFirstHit_ = level > checkLevelProgressK(city);
        setLevelData(city, level, data);
        updateRingState(data);
        // The view of an ideal shot through passLevelVideo, or a try without stars, moves neither
        // the furthest level nor the selection.
        if (!leadsOn || data["star"].whole() <= 0) return;
        if (levelId == levelID(city_, level_)) advance();
        addSelectedLevel(1);
    };
    sendRequest(booked(std::move(callback), keep), "master.passLevel", args);
}

void Net_master::receiveRing(int city, Callback callback) {
    sendRequest(booked(std::move(callback),
                       [this, city](const Value& data) {
                           if (data["ring"].isTable()) setMasterRing(city, data["ring"]);
                           receivable_[city] = false;
                       }),
                "master.receiveRing", Value::of({{"city", city}}));
}

void Net_master::buyMasterVideo(const std::string& levelId, Callback callback) {
    sendRequest(booked(std::move(callback),
                       [this, levelId](const Value& data) {
                           // Asked before videos_ gets the new id; after that the table is not
                           // empty and the answer would be false.
                           if (data.isTable()) data.set("isFirst", getIsFirstVideo());
                           if (data["times"].isNumber()) userInfo().setFreeVideoTimes(data["times"].whole());
                           videos_.set(levelId, 1);
                       }),
                "master.buyMasterVideo",
                Value::of({{"videoID", levelId}, {"masterVideoID", cityID(cityOf(levelId))}}));
}
