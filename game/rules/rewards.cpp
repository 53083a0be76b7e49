/*
 * Turns reward records into concrete entries by weighted chance. drawReward() settles which drops
 * of a reward are given and passes each to drawDrop(), which picks the thing and rolls its amount.
 * For equipment, drawEquip() rolls stars and properties from the ranges that equipKind() finds.
 * The caller's Random supplies the chance throughout, and the kinds of equipment are kept per
 * edition of the records.
 */
#include "game/rules/rewards.h"

#include <algorithm>
#include <numeric>

namespace {
struct Kind {
    std::string_view type;
    RewardKind kind;
};
constexpr Kind kinds[] = {
    {"gem", RewardKind::currency},
    {"chip", RewardKind::currency},
    {"ticket", RewardKind::currency},
    {"piece", RewardKind::currency},
    {"liveness", RewardKind::currency},
    {"masterTicket", RewardKind::currency},
    {"life", RewardKind::life},
    {"vipExperience", RewardKind::vipDays},
    {"chestBox", RewardKind::prop},
    {"item", RewardKind::prop},
    {"goods", RewardKind::prop},
    {"equip", RewardKind::equip},
    {"cue", RewardKind::cue},
    {"talkPack", RewardKind::talkPack},
    {"masterVideo", RewardKind::masterVideo},
};
} // namespace

size_t drawn(const std::vector<double>& weights, Random& random) {
    double left = random.unit() * std::accumulate(weights.begin(), weights.end(), 0.0);
    size_t last = 0;
    for (size_t i = 0; i < weights.size(); ++i) {
        if (weights[i] <= 0) continue;
        // Kept in case rounding leaves a rest after the final subtraction: then the last place
        // with a positive weight wins, not one that weighs nothing.
        last = i;
        if ((left -= weights[i]) < 0) break;
    }
    return last;
}

RewardKind rewardKind(std::string_view type) {
    for (const Kind& one : kinds)
        if (one.type == type) return one.kind;
    return RewardKind::unknown;
}

void Drop::read(const Fields& field) {
    field("basicData.indexType", type);
    // The records name the days after the card that brings them.
    if (type == "cardExperience") type = "vipExperience";
    field("dropData.isCurrency", isCurrency);
    field("dropData.item", items);
    // {{amount, weight}}, {least, most}, a bare amount, or empty.
    const Value& num = field.at("dropData.num");
    // Tables count from 1. {{5, 100}} gives 5 to 5, its weight being left unread; {2, 4} gives 2
    // to 4.
    const Value& first = num.isTable() ? num[1] : num;
    least = first.isTable() ? first[1].whole(1) : first.whole(1);
    most = first.isTable() ? least : num[2].whole(least);
}

const EquipKind* equipKind(const std::string& id) {
    const auto& all = records::made([] {
        std::unordered_map<std::string, EquipKind> found;
        if (const Table* table = records::table("global.equipIds").table())
            for (const Value::Field& one : table->fields()) {
                const Value& stars = one.value["star"];
                found[one.key.text()] = {one.value["cueUnitId"].text(), {stars[1].whole(), stars[2].whole()}};
            }
        return found;
    });
    // The pointer leads into the map of one edition, which forget() leaves in place.
    const auto found = all.find(id);
    return found == all.end() ? nullptr : &found->second;
}

Value Given::entry(const Value& obj) const {
    const Value made = Value::of(
        {{"type", type}, {"itemID", itemID}, {"num", num}, {"id", dropID}, {"isCurrency", isCurrency}});
    if (!obj.isNothing()) made.set("obj", obj);
    return made;
}

std::vector<Given> drawReward(const std::string& rewardID, Random& random) {
    const RewardRecord& reward = record<RewardRecord>(rewardID);
    std::vector<Given> all;
    // What chance picks is picked anew each time: who gets four parts can wear more than one.
    const auto add = [&](const std::pair<std::string, int>& drop) {
        // A drop with three things and a count of 4 is drawn four times with a count of 1; with a
        // single thing it is drawn once with a count of 4. A count of 0 gives nothing in the first
        // case, and no division takes place.
        const int picks = record<Drop>(drop.first).items.size() > 1 ? drop.second : 1;
        for (int i = 0; i < picks; ++i) all.push_back(drawDrop(drop.first, drop.second / picks, random));
    };
    if (reward.draws.empty()) std::for_each(reward.drops.begin(), reward.drops.end(), add);
    // Each row adds at most one drop, and two rows may add the same one. A place beyond the drops
    // gives nothing.
    for (const std::vector<double>& weights : reward.draws)
        if (const size_t place = drawn(weights, random); place < reward.drops.size())
            add(reward.drops[place]);
    return all;
}

Given drawDrop(const std::string& dropID, int count, Random& random) {
    const Drop& drop = record<Drop>(dropID);
    std::vector<double> weights;
    for (const auto& [id, weight] : drop.items) weights.push_back(weight);
    const std::string item = drop.items.empty() ? dropID : drop.items[drawn(weights, random)].first;
    // The amount is rolled once and then multiplied: a roll of 3 with a count of 2 gives 6. A
    // count below 1 is taken as 1.
    const auto amount = static_cast<int>(random.whole(drop.least, drop.most));
    return {drop.type, item, dropID, amount * std::max(1, count), drop.isCurrency};
}

// A finer piece is better at what the player tunes, and from three stars on good for something else as well.
Value drawEquip(const std::string& id, Random& random) {
    const EquipKind* kind = equipKind(id);
    if (!kind) return {};
    constexpr std::array tuned = {"nPow", "nRot", "nAccu", "eTec"};
    constexpr std::array scored = {"nPlus", "gPlus", "hPlus", "eChip", "ePiece", "eGem"};
    const auto any = [&](const auto& keys) {
        return keys[static_cast<size_t>(random.whole(0, static_cast<int64_t>(keys.size()) - 1))];
    };
    const auto star = static_cast<int>(random.whole(kind->stars.first, kind->stars.second));
    // The first digit of the id is the quality: 3 with four stars gives 3 * 5 = 15 points.
    const int points = (id[0] - '0') * (star + 1);
    // The second stays an empty table below three stars, so the list has two places either way.
    const Value first = Value::of(), second = Value::of();
    first.set(any(tuned), points);
    if (star >= 3) {
        const std::string_view key = any(scored);
        // Keys with an e get a third, rounded up: 15 points become 5, and 4 become 2.
        second.set(key, key[0] == 'e' ? (points + 2) / 3 : points); // percentages of what a match pays
    }
    return Value::of({{"id", kind->cueUnitId},
                      {"star", star},
                      {"propertys", Value::list({first, second})},
                      {"isWear", false}});
}
