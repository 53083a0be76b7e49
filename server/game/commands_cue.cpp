// Cues and the equipment that they wear.
#include "game/rules/first_cue.h"
#include "server/game/rewards.h"

namespace {

Value cue(const std::string& id, int level, int exp) {
    const Value made = newCue(id);
    made.set("lv", level);
    made.set("exp", exp);
    return made;
}

// A plain piece of equipment, unworn: "12103000" is quality 1, a piece of equipment, part 3.
Value addPiece(const Value& owned, int part) {
    int last = 0;
    for (const Value& piece : owned.table()->list()) last = std::max(last, piece["index"].whole());
    const Value piece = Value::of({{"index", last + 1},
                                   {"id", "1210" + std::to_string(part) + "000"},
                                   {"star", 0},
                                   {"propertys", Value::list({Value::of(), Value::of()})},
                                   {"isWear", false}});
    owned.add(piece);
    return piece;
}

// Unworn equipment of the simplest kind for each of the six parts that none is left for. Gives what was
// added.
Value addBasePieces(const Value& owned) {
    const Value added = Value::of();
    bool has[7] = {};
    for (const Value& piece : owned.table()->list()) {
        const std::string& id = piece["id"].text();
        if (id.size() == 8 && id[0] == '1' && id[4] >= '1' && id[4] <= '6' && !piece["isWear"].truth())
            has[id[4] - '0'] = true;
    }
    for (int part = 1; part <= 6; ++part)
        if (!has[part]) added.add(addPiece(owned, part));
    return added;
}

Value getOwnedCues(Request& request) {
    return withData(Value::of({{"ownedCues", request.player->part("cues")}}));
}

Value getOwnedEquips(Request& request) {
    return withData(Value::of({{"ownedBackPack", request.player->part("equips")}}));
}

Value addBaseEquip(Request& request) {
    return withData(addBasePieces(request.player->part("equips")));
}

Value freshCues() {
    return Value::list({cue(firstCue, 1, 0)});
}

Value freshEquips() {
    const Value owned = Value::of();
    addBasePieces(owned);
    return owned;
}

// Its first parts, each with stars and a bonus of its own.
void wearParts(const Player& player, const Value& cue, int count) {
    constexpr const char* bonuses[] = {"nPow", "nPlus", "gPlus", "nAccu", "nRot", "eTec"};
    for (int part = 1; part <= count; ++part) {
        const Value piece = addPiece(player.part("equips"), part);
        piece.set("star", 1 + part % 3);
        piece["propertys"][1].set(bonuses[part - 1], 4 + part);
        piece.set("isWear", true);
        cue["equips"].set(part, piece["index"]);
    }
}

// One that can rise to the next quality, one half way there with technique still to spend, and a fresh one.
void growCues(const Player& player) {
    const Value cues = player.part("cues"), first = cues[1], second = cue("10401001", 6, 35);
    first.set("lv", 10);
    wearParts(player, first, 6);
    second.set("star", 1);
    wearParts(player, second, 4);
    second.set("tecPortion", Value::of({{"nPow", 12}, {"nAccu", 20}}));
    cues.add(second);
    cues.add(cue("10401002", 2, 10));
}

} // namespace

Feature featureOf_cue() {
    return {
        .commands =
            {
                {"cue.getOwnedCues", getOwnedCues, Command::asks},
                {"equip.getOwnedEquips", getOwnedEquips, Command::asks},
                {"equip.addBaseEquip", addBaseEquip},
            },
        .parts =
            {
                {"cues", freshCues, growCues},
                {"equips", freshEquips},
            },
    };
}
