/*
 * Books gains and payments in the player's record and makes the entries that tell the client of
 * them. giveReward draws the things, giveAll splits equipment into single pieces, and give changes
 * the record by the kind of each thing. Currencies go through change, which keeps them within
 * limits, while pay first asks purse, so that chips held for a match aren't spent.
 */
#include "server/game/rewards.h"

#include "engine/core/app.h"
#include "game/rules/cue_state.h"
#include "game/rules/days.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {
constexpr double day = 86400000; // milliseconds
constexpr double most = 2e9;     // of any currency

// The next number for a new entry of a list whose entries have an `index`.
int nextIndex(const Value& list) {
    // An empty list gives 1, and gaps aren't filled: after 1 and 4 comes 5.
    int last = 0;
    for (const Value& one : list.table()->list()) last = std::max(last, one["index"].whole());
    return last + 1;
}

// The entry tells a stack as if it held one: the client adds the others itself.
Value addProp(const Player& player, const Given& given) {
    const Value props = player.part("props");
    // Each phone card has a number of its own.
    const bool stacks = given.type != "item";
    Value stack;
    for (const Value& one : props.table()->list())
        if (stacks && one["itemID"].text() == given.itemID) stack = one;
    if (stack.isNothing()) {
        const int index = nextIndex(props);
        stack = Value::of({{"index", index},
                           {"itemID", given.itemID},
                           {"indexType", records::byID(given.itemID)["basicData"]["indexType"].text()},
                           {"num", 0}});
        if (!stacks) stack.set("prepaiedcardId", player.uid + "-" + std::to_string(index));
        props.add(stack);
    }
    // A new stack starts at 0 above, so that new and old ones are counted up by the same line.
    stack.set("num", stack["num"].whole() + given.num);
    // A copy, because the 1 is meant for the reply alone: a stack of 3 that gains 2 is kept as 5
    // and told as 1.
    const Value told = stack.clone();
    told.set("num", 1);
    return told;
}

Value addEquip(const Player& player, const std::string& id) {
    const Value pieces = player.part("equips"), piece = drawEquip(id, app().random);
    // Nothing was drawn, so the record stays as it is.
    if (piece.isNothing()) return {};
    piece.set("index", nextIndex(pieces));
    pieces.add(piece);
    return piece.clone();
}

void addCue(const Player& player, const std::string& id) {
    const Value cues = player.part("cues");
    // A cue that the player has already is left alone, with its level and equipment.
    for (const Value& one : cues.table()->list())
        if (one["id"].text() == id) return;
    cues.add(newCue(id));
}

void addOnce(const Value& list, const std::string& id) {
    for (const Value& one : list.table()->list())
        if (one.text() == id) return;
    list.add(id);
}

void addVipDays(const Player& player, int days) {
    const Value ends = player.part("ends");
    // Days are added to the later of the old end and now. With 2 days left, 7 more end in 9 days;
    // when the old end has passed, they end in 7.
    ends.set("vip", std::max(ends["vip"].number(), serverNow()) + days * day);
}

// All ideal shots of a city of the master road.
void addVideos(const Player& player, const std::string& cityID) {
    const Value videos = player.part("masterVideos");
    // Compares the fourth and fifth characters of both ids. An id of fewer than three characters
    // makes compare throw std::out_of_range.
    for (const std::string& level : records::idsOf("masterStage"))
        if (level.compare(3, 2, cityID, 3, 2) == 0) videos.set(level, 1);
}
} // namespace

Value newCue(const std::string& id) {
    return Value::of({{"id", id},
                      {"lv", 1},
                      {"exp", 0},
                      {"quality", 1},
                      {"star", 0},
                      {"sTec", 0},
                      {"equips", Value::list({0, 0, 0, 0, 0, 0})},
                      {"tecPortion", Value::of()},
                      {"advance", Value::of()}});
}

double change(const Player& player, const std::string& currency, double amount) {
    const Value info = player.info();
    // Whoever has more than `most` already keeps it but gains nothing. The result is what was
    // really booked: 50 changed by -80 gives -50, and 1999999900 changed by 500 gives 100.
    const double had = info[currency].number(), has = std::clamp(had + amount, 0.0, std::max(had, most));
    if (has != had) info.set(currency, has);
    return has - had;
}

double purse(const Player& player, const std::string& currency) {
    double held = 0;
    // Only chips can be held. Of 1000 chips with holds of 300 and 200, 500 may be spent.
    if (currency == "chip")
        for (const Value::Field& one : player.part("holds").table()->fields()) held += one.value.number();
    return std::max(0.0, player.info()[currency].number() - held);
}

Value give(const Player& player, const Given& given) {
    // Stays nothing except for props and equipment, whose new entry the client is told. An unknown
    // kind changes nothing in the record, yet still gets its entry.
    Value made;
    switch (rewardKind(given.type)) {
    case RewardKind::currency:
        change(player, given.type, given.num);
        break;
    case RewardKind::life: {
        const Value famous = player.part("famous");
        famous.set("life", famous["life"].whole() + given.num);
        break;
    }
    case RewardKind::vipDays:
        addVipDays(player, given.num);
        break;
    case RewardKind::prop:
        made = addProp(player, given);
        break;
    case RewardKind::equip:
        made = addEquip(player, given.itemID);
        break;
    case RewardKind::cue:
        addCue(player, given.itemID);
        break;
    case RewardKind::talkPack:
        addOnce(player.info()["talkPacks"], given.itemID);
        break;
    case RewardKind::masterVideo:
        addVideos(player, given.itemID);
        break;
    case RewardKind::unknown:
        break;
    }
    return given.entry(made);
}

Value giveAll(const Player& player, const std::vector<Given>& things) {
    const Value entries = Value::of();
    for (Given one : things) {
        // Takes the count out and leaves 1 in the copy: equipment with a `num` of 3 becomes three
        // calls of give, each with a draw and an index of its own. Other kinds are given once,
        // with their whole `num`.
        const int pieces = rewardKind(one.type) == RewardKind::equip ? std::exchange(one.num, 1) : 1;
        for (int i = 0; i < pieces; ++i) entries.add(give(player, one));
    }
    return entries;
}

Value giveReward(const Player& player, const std::string& rewardID, int times) {
    std::vector<Given> drawn;
    // Each time is a draw of its own, and all are drawn before the first is given.
    for (int i = 0; i < times; ++i)
        for (Given& one : drawReward(rewardID, app().random)) drawn.push_back(std::move(one));
    return giveAll(player, drawn);
}

Value giveRewards(const Player& player, const Value& rows) {
    const Value entries = Value::of();
    for (int i = 1; i <= rows.size(); ++i) {
        // A row without `num` counts once.
        const Value given = giveReward(player, rows[i]["rewardId"].text(), rows[i]["num"].whole(1));
        for (const Value& one : given.table()->list()) entries.add(one);
    }
    return entries;
}

bool pay(const Player& player, const std::string& currency, int amount) {
    // A negative amount would turn into a gain in change below. An amount of 0 goes through.
    if (amount < 0 || purse(player, currency) < amount) return false;
    change(player, currency, -amount);
    return true;
}

Value tooFew(const std::string& currency) {
    // Whatever isn't named here is refused as too few gems.
    return failed(currency == "chip"     ? errors::tooFewChips
                  : currency == "piece"  ? errors::tooFewPieces
                  : currency == "ticket" ? errors::tooFewTickets
                                         : errors::tooFewGems);
}

Value withTotals(const Player& player, const Value& data) {
    const Value info = player.info();
    // These are the full totals: chips that purse holds back are included.
    for (const char* currency : {"gem", "chip", "ticket", "piece"}) data.set(currency, info[currency]);
    return data;
}

void gainExp(const Player& player, MatchSystem system, int level, bool isWon) {
    const Value info = player.info();
    PlayerLevel reached{info["lv"].whole(1), info["exp"].whole()};
    reached.add(matchExp(system, level, isWon));
    info.set("lv", reached.lv);
    info.set("exp", reached.exp);
}

int64_t takeProp(const Player& player, const std::string& indexType, int64_t index) {
    const Value props = player.part("props");
    for (const Value& stack : props.table()->list()) {
        // With `index` 0 the first stack of that kind is taken.
        if (stack["indexType"].text() != indexType || (index && equipIndex(stack["index"]) != index))
            continue;
        const int64_t taken = equipIndex(stack["index"]);
        if (stack["num"].whole() > 1) {
            stack.set("num", stack["num"].whole() - 1);
            return taken;
        }
        // The last one goes together with its stack. The rows are copied before the table is
        // cleared, then put back without it, and the return ends the outer loop, which mustn't go
        // on over the rebuilt table.
        const std::vector<Value> all = props.table()->list();
        props.table()->clear();
        for (const Value& one : all)
            if (equipIndex(one["index"]) != taken) props.add(one);
        return taken;
    }
    return 0;
}
