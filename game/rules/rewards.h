// What rewards are made of. The server draws and books them; the game shows them ahead, and books what the
// server says.
#pragma once

#include "engine/core/random.h"
#include "game/rules/record.h"

// One slot of a reward: an amount, or things.
struct Drop {
    static constexpr const char* family = "dropTable";

    std::string type; // as reward entries have it: "chip", "equip", "goods" ...
    bool isCurrency = false;
    int least = 1, most = 1; // the amount, or how many
    // What it gives, and how likely each is; nothing for a currency.
    std::vector<std::pair<std::string, double>> items;

    void read(const Fields& field);
};

// Drops, and how many of each.
struct RewardRecord {
    static constexpr const char* family = "reward";

    std::vector<std::pair<std::string, int>> drops;
    // Where chance decides: each row draws one of the drops, which it weighs. Without a row all are given.
    std::vector<std::vector<double>> draws;

    void read(const Fields& field) {
        field("rewardData", drops);
        field.maybe("drawData", draws);
    }
};

// Parts of cues that can be won: 30501009 is one of quality 3 for position 1, with 3 to 5 stars.
struct EquipKind {
    std::string cueUnitId;
    std::pair<int, int> stars = {0, 0};
};
// None for an id that isn't one.
const EquipKind* equipKind(const std::string& id);

// What becomes of an entry of a reward, by its type.
enum class RewardKind { currency, life, vipDays, prop, equip, cue, talkPack, masterVideo, unknown };
RewardKind rewardKind(std::string_view type);

// An entry of a reply's list.
struct Given {
    std::string type;
    std::string itemID; // of the thing; for a currency its drop's
    std::string dropID;
    int num = 1;
    bool isCurrency = false;

    // `obj` is what the server has made of it: a piece, a prop.
    Value entry(const Value& obj = {}) const;
};

// The place of one of them, as often as it weighs.
size_t drawn(const std::vector<double>& weights, Random& random);
std::vector<Given> drawReward(const std::string& rewardID, Random& random);
Given drawDrop(const std::string& dropID, int count, Random& random);
// A new piece of that kind, as the server keeps it, but for its index. Nothing for an id that isn't one.
Value drawEquip(const std::string& id, Random& random);
