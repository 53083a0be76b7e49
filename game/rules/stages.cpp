/*
 * Turns the campaign's records into what the rules use: the kind of a stage from its id, its costs
 * and targets, and the places of its balls. stageMap() joins them: the kind decides whether its
 * result carries a table's id or the places that MapRecord::read() has filled in. barProgress()
 * stands apart and needs only its arguments.
 */
#include "game/rules/stages.h"

#include <cmath>
#include <cstdlib>

namespace {
constexpr double tableUnits = 480; // in pool::ONE

// Rounds up to a whole unit of the physics: 240 of the record's 480 units become half of
// pool::ONE.
int placeOf(const Value& units) {
    return static_cast<int>(std::ceil(units.number() / tableUnits * pool::ONE));
}
} // namespace

StageKind stageKind(const std::string& stageId) {
    // Only the number from the sixth character on counts: an id of eight characters that ends in
    // 005 gives 5, a score stage, and one in 012 a puzzle. Ids of another length give 0, so a
    // puzzle too.
    switch (stageId.size() == 8 ? std::atoi(stageId.c_str() + 5) : 0) {
    case 2:
    case 3:
    case 5:
    case 6:
        return StageKind::score;
    case 8:
        return StageKind::boss;
    default:
        return StageKind::puzzle;
    }
}

void StageRecord::read(const Fields& field) {
    field.maybe("linkData.mapId.1.1", mapId);
    field("basicData.time", time);
    field("modeData.reduceLife", reduceLife);
    field("modeData.addLife", addLife);
    field.maybe("modeData.specialFoul", specialFoul);
    field.maybe("modeData.commonFoul", commonFoul);
    field.maybe("rewardData", rewards);
    field.maybe("bossData.strength", boss.strength);
    field.maybe("bossData.banks", boss.style.banks);
    field.maybe("bossData.safety", boss.style.safety);
    field.maybe("bossData.power", boss.style.power);
    field.maybe("bossData.patience", boss.style.patience);
    // A stage without a table of targets is done here, and its `targets` stay empty.
    if (!field.at("targetData").isTable()) return;
    field("targetData.target_3.reward", rewards);
    targets.resize(3);
    for (size_t star = 0; star < targets.size(); ++star)
        field("targetData.target_" + std::to_string(star + 1) + ".score", targets[star]);
}

void MapRecord::read(const Fields& field) {
    const Value& places = field.at("map");
    for (int ball = 0; ball < pool::BALLS; ++ball) {
        const Value& place = places[ball];
        if (!place.isTable()) {
            // The spots of such a ball stay 0, 0, so this bit alone tells it from one that lies
            // there.
            off |= 1u << ball;
            continue;
        }
        // Two numbers for each ball: ball 3 fills spots[6] and spots[7].
        spots[static_cast<size_t>(ball) * 2] = placeOf(place[1]);
        spots[static_cast<size_t>(ball) * 2 + 1] = placeOf(place[2]);
    }
    field.maybe("target", target);
}

double barProgress(double total, double first, double second, double third) {
    constexpr double places[] = {0, 35 / 82.0, 60 / 82.0, 1};
    const double goals[] = {0, first, second, third};
    // With goals of 100, 200 and 400, a total of 150 is halfway to the second star: 35/82 + 25/82
    // * 0.5, about 0.58. From the second star on, the total is already above the goal before, so
    // two equal goals are never divided by.
    for (int star = 1; star <= 3; ++star)
        if (total <= goals[star])
            return places[star - 1] + (places[star] - places[star - 1]) * (total - goals[star - 1]) /
                                          (goals[star] - goals[star - 1]);
    return 1;
}

Value stageMap(const std::string& stageId) {
    const std::string& mapId = record<StageRecord>(stageId).mapId;
    if (stageKind(stageId) == StageKind::puzzle) return Value::of({{"mapId", mapId}});
    // The phone counts the balls by the list's length: they are the first ones.
    const MapRecord& map = record<MapRecord>(mapId);
    const Value places = Value::list();
    // Ends at the first ball that isn't there, even if later ones are: with bit 3 set, only the
    // six numbers of balls 0 to 2 go out.
    for (size_t i = 0; i < map.spots.size() && !(map.off >> i / 2 & 1); ++i) places.add(map.spots[i]);
    return Value::of({{"my_map", places}});
}
