// The master road. A level is played again here by the strokes that have passed it: stars, medals, rings and rewards
// follow from what is seen.
#include "game/rules/first_cue.h"
#include "game/rules/master_level.h"
#include "server/game/master.h"
#include "server/game/rewards.h"
#include "server/game/tasks.h"
#include "server/game/vip.h"

namespace {
constexpr int cities = 7, levelsOfACity = 21;
constexpr const char* roadEnded = "12701014"; // a broadcast

struct CityRecord {
    static constexpr const char* family = "master";

    std::string ring;
    int medals = 0; // that bring it

    void read(const Fields& field) {
        field("targetData.target_1.reward.1.rewardId", ring);
        field("targetData.target_1.perfectNum", medals);
    }
};

// A level as the player meets it: its map, what its film costs with and without VIP, and a reward
// for each star.
struct LevelRecord {
    static constexpr const char* family = "masterStage";

    std::string map;
    std::pair<std::string, int> price, vipPrice;
    std::array<Value, 3> rewards; // by star

    void read(const Fields& field) {
        field("linkData.mapId.1.1", map);
        field("basicData.price", price);
        field("basicData.vipPrice", vipPrice);
        // Stars count from 1 in the record and from 0 in the array: target_1 is rewards[0].
        for (size_t star = 0; star < rewards.size(); ++star)
            rewards[star] = field.at("targetData.target_" + std::to_string(star + 1) + ".reward");
    }
};

std::string cityId(int city) {
    return records::idOf(113, city, 1);
}

// A level that the player may play.
struct Place {
    int city = 0, level = 0;
    std::string id;
};

// Passed levels are a list without gaps, so its size is both how many there are and the number of
// the last one.
int passedIn(const Player& player, int city) {
    return player.part("master")["masterLevelProgress"][city].size();
}

// Takes city and level out of the id, two characters from the fourth and three from the sixth. The
// family is looked at first, as std::stoi throws on text that isn't a number. The city before must
// be passed to its last level, and the level may be one beyond those passed: after 4 levels, 1 to
// 5 can be played. On false, place may be half filled.
bool find(const Player& player, const Value& levelID, Place& place) {
    place.id = levelID.text();
    if (records::familyOf(place.id) != LevelRecord::family) return false;
    place.city = std::stoi(place.id.substr(3, 2));
    place.level = std::stoi(place.id.substr(5, 3));
    if (place.city > 1 && passedIn(player, place.city - 1) < levelsOfACity) return false;
    return place.level <= passedIn(player, place.city) + 1;
}

// Fills the list with empty cities up to this one, so that what comes back belongs to the player's
// part and a level added to it stays there. For city 2 with only the first begun, one empty entry
// is added.
Value recordsOf(const Player& player, int city) {
    const Value all = player.part("master")["masterLevelProgress"];
    while (all.size() < city) all.add(Value::of());
    return all[city];
}

// With enough medals of a city its ring waits to be received.
void countMedals(const Player& player, int city) {
    const Value levels = recordsOf(player, city), master = player.part("master");
    int medals = 0;
    for (int i = 1; i <= levels.size(); ++i) medals += levels[i]["perfect"].truth();
    const std::string key = std::to_string(city);
    // A ring that was received stands in masterRing, so later medals don't offer it again.
    if (medals >= record<CityRecord>(cityId(city)).medals && master["masterRing"][key].isNothing())
        master["masterRingCanReceive"].set(key, true);
}

Value getLevelProgress(Request& request) {
    return withData(request.player->part("master"));
}

Value getOwnedMasterVideo(Request& request) {
    return withData(Value::of({{"ownedMasterVideo", request.player->part("masterVideos")}}));
}

// Plays the strokes, one for each step of the level; false when they don't pass it.
bool passes(MasterPlay& play, const Value& strokes) {
    for (int i = 1; i <= strokes.size(); ++i) {
        const Value& one = strokes[i];
        const bool isPassed = play.strike({one["vigor"].whole(), one["rx"].whole(), one["ry"].whole(),
                                           one["tx"].whole(), one["ty"].whole()})
                                  .isPassed;
        if (!isPassed) return false;
    }
    // Strokes that pass but are too few leave the level unfinished, which counts as not passed.
    return play.isOver();
}

// Finds what the strokes or the film are worth, merges that into the kept record, pays the stars
// that are new, and then counts medals and tasks. All refusals stand before the first change, so a
// refused request leaves the player as he was.
Value passLevel(Request& request) {
    const Player& player = *request.player;
    const bool isVideo = request.args["isVideo"].truth();
    Place at;
    if (!find(player, request.args["levelID"], at)) return failed(errors::badArguments);
    if (isVideo && !player.part("masterVideos")[at.id].truth()) return failed(errors::badArguments);
    const LevelRecord& level = record<LevelRecord>(at.id);
    const MasterMap& map = record<MasterMap>(level.map);
    // The film shows the ideal strokes.
    MasterPlay play(map);
    if (!isVideo && !passes(play, request.args["strokes"])) return failed(errors::badArguments);
    // A film counts for at least the last goal, even where the ideal strokes add up to less.
    const int score = isVideo ? std::max(map.idealTotal(), map.goal.back()) : play.total();

    const int star = map.starsOf(score);
    const bool isPerfect = !isVideo && play.isPerfect();
    const Value levels = recordsOf(player, at.city),
                data = Value::of({{"star", star}, {"score", score}, {"perfect", isPerfect}});
    // As find allows at most one level beyond the passed ones, a first level is the very next, and
    // adding it at the end gives it the right index.
    const bool isFirst = at.level > levels.size();
    // Read before the record changes, as the rewards below are paid from this star on. A try
    // without a star isn't kept, so the level stays a first one and the next stays shut.
    const int before = isFirst ? 0 : levels[at.level]["star"].whole();
    if (isFirst && star > 0)
        levels.add(Value::of({{"star", star}, {"score", score}, {"perfect", isPerfect}}));
    else if (!isFirst) {
        // Stars and score keep their best separately, and a later try never takes "perfect" away.
        const Value kept = levels[at.level];
        kept.set("star", std::max(before, star));
        kept.set("score", std::max(kept["score"].whole(), score));
        if (isPerfect) kept.set("perfect", true);
    }
    // Only the first passing of the last level gets here, so each city is announced once. Cities 1
    // to 6 give 12701001 to 12701006, and the last city has a broadcast of its own.
    if (levels.size() == levelsOfACity && isFirst && star > 0)
        request.server.announce(player, at.city == cities ? roadEnded : "1270100" + std::to_string(at.city));
    if (isFirst) gainExp(player, MatchSystem::master, at.city, star > 0);
    const Value won = Value::of();
    // Pays each star not reached before: from 1 star to 3, the entries with index 1 and 2. With no
    // better result nothing is paid.
    for (int next = before; next < star; ++next) {
        const Value entries = giveRewards(player, level.rewards[static_cast<size_t>(next)]);
        for (int i = 1; i <= entries.size(); ++i) won.add(entries[i]);
    }
    data.set("reward", won);
    // Before the answer takes masterRingCanReceive, so that a ring earned by this very level is
    // already in it.
    countMedals(player, at.city);
    data.set("masterRingCanReceive", player.part("master")["masterRingCanReceive"]);
    // Watching the film of a level that was passed before counts for no task; playing it again
    // counts as a game, but not as a new level.
    countTasks(player,
               {{"masterGame", star > 0 && (isFirst || !isVideo)}, {"masterLevel", isFirst && star > 0}});
    return withData(withTotals(player, data));
}

Value receiveRing(Request& request) {
    const Player& player = *request.player;
    const Value master = player.part("master"), can = master["masterRingCanReceive"];
    const int city = request.args["city"].whole();
    const std::string key = std::to_string(city);
    // A ring not yet earned and one already received both lack this mark. It also stops cities
    // that don't exist before their record is looked up.
    if (!can[key].truth()) return failed(errors::takenAlready);
    const Value ring = Value::of({{"ringID", record<CityRecord>(cityId(city)).ring}, {"time", serverDate()}});
    master["masterRing"].set(key, ring);
    can.set(key, false);
    // City 1 gives 12701007 and city 7 gives 12701013, between the broadcasts for passed cities
    // and roadEnded.
    request.server.announce(player, std::to_string(12701006 + city));
    // The newest one is worn; ids grow from city to city, and the plain ring's is above them all.
    const std::string worn = player.info()["ring"].text();
    // The ids are compared as text, which follows their numbers as long as they have the same
    // length. The plain ring needs a test of its own, or it would never give way.
    if (worn == plainRing || worn < ring["ringID"].text()) player.info().set("ring", ring["ringID"]);
    return withData(Value::of({{"ring", ring}}));
}

// Free when the city's were bought together, or as often as the player's VIP level allows.
Value buyMasterVideo(Request& request) {
    const Player& player = *request.player;
    const Value videos = player.part("masterVideos");
    Place at;
    if (!find(player, request.args["videoID"], at)) return failed(errors::badArguments);
    if (videos[at.id].truth()) return failed(errors::takenAlready);
    if (!player.info()["masterVideo"][cityId(at.city)].truth()) {
        const LevelRecord& level = record<LevelRecord>(at.id);
        const auto& [currency, amount] = vipLevelOf(player) > 0 ? level.vipPrice : level.price;
        // The order matters: a film that costs nothing must not use up a free one, and nothing is
        // paid when a free one was taken.
        if ((amount == 0 || !takeFreeVideo(player)) && !pay(player, currency, amount))
            return tooFew(currency);
    }
    videos.set(at.id, 1);
    return withData(withTotals(player, Value::of({{"times", freeVideos(player)}})));
}

Value fresh() {
    return Value::of({{"masterLevelProgress", Value::of()},
                      {"masterRing", Value::of()},
                      {"masterRingCanReceive", Value::of()}});
}

// Stars and scores of three cities' levels, the last city half way.
void grow(const Player& player) {
    constexpr int known = 3;
    const Value all = Value::of();
    for (int city = 1; city <= known; ++city) {
        const Value levels = Value::of();
        // Level 1 gets 2 stars and 80 points, level 3 gets 1 star and 40. Levels 7, 14 and 21 are
        // perfect, which makes three medals in a full city.
        for (int level = 1; level <= (city == known ? 10 : levelsOfACity); ++level)
            levels.add(Value::of(
                {{"star", 1 + level % 3}, {"score", 40 * (1 + level % 3)}, {"perfect", level % 7 == 0}}));
        all.add(levels);
    }
    player.part("master").set("masterLevelProgress", all);
}

} // namespace

// Looking at the last city is enough, as find opens a city only after all levels of the one
// before.
bool hasEndedRoad(const Player& player) {
    return passedIn(player, cities) >= levelsOfACity;
}

Feature featureOf_master() {
    return {
        .commands =
            {
                {"master.getLevelProgress", getLevelProgress, Command::asks},
                {"master.getOwnedMasterVideo", getOwnedMasterVideo, Command::asks},
                {"master.passLevel", passLevel},
                {"master.receiveRing", receiveRing},
                {"master.buyMasterVideo", buyMasterVideo},
            },
        .parts = {{"master", fresh, grow}, {"masterVideos", [] { return Value::of(); }}},
    };
}
