// The chests of the strongroom, as the server opens them and the game shows them.
#pragma once

#include "game/rules/record.h"

#include <string>
#include <utility>
#include <vector>

struct ChestRecord {
    static constexpr const char* family = "chestBox";

    std::string name, openDesc;    // texts
    std::vector<std::string> desc; // for each day of the week
    std::pair<std::string, int> price;
    double time = 0; // milliseconds until it opens for nothing again; 0: it never does
    int times = 0;   // keys that it brings, of the ten that open the bonus chest
    std::vector<std::vector<std::string>> rewards; // rows of one for each day of the week, from Monday
    // How often the stall shows each thing: on six days, and on the seventh.
    std::vector<std::vector<double>> probability;
    std::vector<double> randomtime; // seconds between two of them, drawn once

    void read(const Fields& field) {
        field("basicData.name", name);
        field("basicData.openDesc", openDesc);
        field("basicData.price", price);
        field("basicData.time", time);
        field("goodsData.times", times);
        rewards.resize(static_cast<size_t>(field.at("goodsData.reward").size()));
        for (size_t i = 0; i < rewards.size(); ++i)
            field("goodsData.reward." + std::to_string(i + 1) + ".rewardIds", rewards[i]);
        // The bonus chest stands in no stall.
        field.maybe("goodsData.probability", probability);
        if (probability.empty()) return;
        field("basicData.desc", desc);
        field("goodsData.randomtime", randomtime);
    }
};

namespace chest {
// 1 copper, 2 silver, 3 gold.
constexpr const char* ids[] = {"31901000", "41902000", "51903000"};
constexpr const char* tickets[] = {"bronzeLottery", "silverLottery", "goldenLottery"}; // kinds of props
constexpr int count = 3;
constexpr int bestDay = 7; // of the week: silver and gold hold one thing more

// Opened by so many keys.
constexpr int bonus = 11904001;
constexpr int keysForBonus = 10;

// The event while which silver and gold cost less: a fifth, as their stalls say.
constexpr const char* sale = "15001011";
inline int salePrice(int price) {
    return price - price / 5;
}
} // namespace chest
