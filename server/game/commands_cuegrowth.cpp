// Cues rise, are tuned, wear other parts, and earn something after a match.
#include "game/rules/cue_records.h"
#include "game/rules/cue_state.h"
#include "server/game/battles.h"
#include "server/game/cues.h"
#include "server/game/master.h"
#include "server/game/rewards.h"
#include "server/game/tasks.h"

#include <cmath>

namespace {

// The player's cue of that id, and what it can do; nothing for one that isn't theirs.
Value ownCue(const Player& player, const Value& id) {
    // The cue handed back is the player's own and not a copy: the callers below change the player
    // by calling set() on it.
    for (const Value& cue : player.part("cues").table()->list())
        if (cue["id"] == id) return cue;
    return {};
}

// Joins the cue to the player's pieces for reckoning. What is changed in the state reaches the
// player only when the caller writes it back to the cue.
WornCue stateOf(const Player& player, const Value& cue) {
    return WornCue(cue, player.part("equips"));
}

// Each point of experience costs a piece and a chip.
Value cueLevelUp(Request& request) {
    const Player& player = *request.player;
    const Value cue = ownCue(player, request.args["cueID"]);
    const int exp = request.args["exp"].whole();
    // Zero experience is let through here. Only a negative count or a cue of somebody else's is an
    // error.
    if (cue.isNothing() || exp < 0) return failed(errors::badArguments);
    WornCue state = stateOf(player, cue);
    // Raises the state alone and tells how much of the experience it could take. The cue itself
    // stays as it was until the price is paid, so every return before that leaves the player
    // unchanged.
    const int used = state.upgradeCue(exp);
    if (exp > 0 && used == 0) return failed(errors::cueAtLimit);
    // Both purses are looked at before either pays. Otherwise a player with enough pieces but too
    // few chips would lose the pieces and get no level.
    for (const char* currency : {"piece", "chip"})
        if (purse(player, currency) < used) return tooFew(currency);
    pay(player, "piece", used);
    pay(player, "chip", used);
    // Has to come before the new level is written, for the cue still holds the old one: from level
    // 3 to 5 the task counts 2.
    countTasks(player, {{"cueLevel", state.lv - cue["lv"].whole()}});
    cue.set("lv", state.lv);
    cue.set("exp", state.exp);
    return withData(withTotals(player));
}

// A rise makes the cue better at all that can be tuned, the more the higher it leads.
Value advance(Request& request) {
    const Player& player = *request.player;
    const Value cue = ownCue(player, request.args["cueID"]);
    if (cue.isNothing()) return failed(errors::badArguments);
    const WornCue state = stateOf(player, cue);
    // A part must be worn in each of the six positions before the cue may rise.
    for (int position = 1; position <= 6; ++position)
        if (!state.part(position)) return failed(errors::badArguments);
    // Quality 5 is the end. Below that, the cue must first have reached the highest level that its
    // present quality allows.
    if (state.quality >= 5 || state.lv < state.lvLimit()) return failed(errors::cueAtLimit);
    // The last check, and it takes the chips at once, so nothing after it may fail.
    if (!pay(player, "chip", state.advanceCost())) return tooFew("chip");
    cue.set("quality", state.quality + 1);
    // The state was made before the rise and still has the old quality, so the points follow from
    // the cue as it was. They are added to those of earlier rises.
    for (const char* key : {"nPow", "nRot", "nAccu"})
        cue["advance"].set(key, cue["advance"][key].number() + state.advancePoints());
    return withData(withTotals(player, cue.clone()));
}

// Divides the technique of the cue among three properties. The request brings the whole division
// anew, not a change to the last one.
Value tecPortion(Request& request) {
    const Player& player = *request.player;
    const Value cue = ownCue(player, request.args["cueID"]);
    if (cue.isNothing()) return failed(errors::badArguments);
    const Value wanted = Value::of();
    double sum = 0;
    for (const char* key : {"nPow", "nRot", "nAccu"}) {
        const double points = request.args["tecPortion"][key].number();
        // Written as "not at least zero" so that a value that is not a number is refused too; a
        // plain "less than zero" would let it pass. The second half refuses fractions such as 1.5.
        if (!(points >= 0) || points != std::floor(points)) return failed(errors::badArguments);
        if (points > 0) wanted.set(key, points);
        sum += points;
    }
    // Less than the total may be spent, and exactly the total, but no more: with 5 points to give,
    // 3 and 2 pass, 3 and 3 do not.
    if (sum > stateOf(player, cue).totalPropertyCount(CueProperty::eTec)) return failed(errors::badArguments);
    // Replaces the old division whole, so a property that got no points now has no entry left over
    // from before.
    cue.set("tecPortion", wanted);
    return withData(Value::of({{"tecPortion", wanted.clone()}}));
}

// Frees the piece that was there, and the technique that was spent.
Value wearEquip(Request& request) {
    const Player& player = *request.player;
    const Value cue = ownCue(player, request.args["cueId"]), pieces = player.part("equips");
    const int position = request.args["position"].whole();
    const int64_t index = equipIndex(request.args["index"]);
    // One walk through the pieces finds both: the one to be put on, and the one that now sits in
    // that position.
    Value chosen, before;
    // With a wrong cue or position the search is left out. Then chosen stays nothing, and the
    // check behind the loop refuses the request.
    if (!cue.isNothing() && position >= 1 && position <= 6)
        for (const Value& piece : pieces.table()->list()) {
            const int64_t own = equipIndex(piece["index"]);
            if (own == index) chosen = piece;
            if (own == equipIndex(cue["equips"][position])) before = piece;
        }
    // The mark is on the piece and not on the cue, so a piece that any cue wears must be freed
    // before it can go elsewhere. This also refuses the piece that is already in this position.
    if (chosen.isNothing() || chosen["isWear"].truth()) return failed(errors::badArguments);
    const CueUnitRecord& unit = record<CueUnitRecord>(chosen["id"].text());
    // A piece fits one position only, and only a cue of its own quality. A cue without a quality
    // counts as 1.
    if (unit.position != position || unit.quality != cue["quality"].whole(1))
        return failed(errors::badArguments);
    if (!before.isNothing()) before.set("isWear", false);
    chosen.set("isWear", true);
    cue["equips"].set(position, chosen["index"]);
    // Another piece may change the technique there is to spend, and the old division could then
    // exceed the total that tecPortion checks.
    cue.set("tecPortion", Value::of());
    return done();
}

Value setCurrentCue(Request& request) {
    const Value& id = request.args["currentCue"];
    // Only an owned cue is accepted, since cueInHand later looks the id up among the player's
    // cues.
    if (ownCue(*request.player, id).isNothing()) return failed(errors::badArguments);
    request.player->info().set("current_cue", id);
    return done();
}

// Shared by earnsByCue, which writes these percentages, and rewardCueGain, which reads them, so
// that both go by the same keys.
constexpr CueProperty gainKinds[] = {CueProperty::eChip, CueProperty::ePiece, CueProperty::eGem};

// The value of the enum is the index into the table of keys, so the order of the two must stay the
// same.
const char* nameOf(CueProperty key) {
    return cuePropertyKeys[static_cast<size_t>(key)];
}

// What the cue earns in a match: percentages of what the room's record names. Once for each match that has
// ended: see earnsByCue.
Value rewardCueGain(Request& request) {
    const Player& player = *request.player;
    const Value due = player.part("cueGain");
    const Value entries = Value::of();
    // Once taken, the levelID is nothing. Asking for a text first keeps a request without a
    // levelID from matching it.
    if (due["levelID"].isText() && due["levelID"] == request.args["levelID"]) {
        const Value& gains = records::byID(due["levelID"].text())["rewardData"]["cueGain"];
        for (const CueProperty key : gainKinds) {
            const Value& gain = gains[nameOf(key)];
            // Whole numbers, rounded down: 50 at 30 percent give 15, while 5 at 10 percent give 0
            // and are left out of the reward.
            const int num = gain["num"].whole() * due[nameOf(key)].whole() / 100;
            if (num > 0 && gain["type"].isText())
                entries.add(give(player, {gain["type"].text(), "", "", num, true}));
        }
        // Ends the claim even if every gain came to zero. A second request gets an empty reward,
        // not an error.
        due.set("levelID", Value());
    }
    return withData(withTotals(player, Value::of({{"reward", entries}})));
}

// Levels count down to the highest.
bool hasClimbedLadder(const Player& player) {
    // A player without a level reads as -1 and so does not pass for one at the top, which is 0.
    return player.part("ladder")["lv"].whole(-1) == 0;
}

// What the modes give away, once. Asked again, it is there already.
Value giftCue(Request& request) {
    struct Gift {
        const char *flag, *cueID;
        bool (*isWon)(const Player& player);
    };
    constexpr Gift gifts[] = {{"master", "10402004", hasEndedRoad}, {"ladder", "10402003", hasClimbedLadder}};
    // Flag, cue and feat must belong to the same gift: who has climbed the ladder can't ask for
    // the cue of the other mode.
    for (const Gift& gift : gifts)
        if (request.args["flag"] == gift.flag && request.args["cueID"] == gift.cueID &&
            gift.isWon(*request.player)) {
            give(*request.player, {"cue", gift.cueID, "", 1, false});
            return withData(Value::of({{"ownedCues", request.player->part("cues").clone()}}));
        }
    return failed(errors::badArguments);
}

// Without a levelID there is nothing to claim, so rewardCueGain pays a new player nothing.
Value noGain() {
    return Value::of();
}

void settled(const Settlement& match) {
    // A match that teaches nothing leaves an earlier claim standing.
    if (!match.merit().learns()) return;
    const Battle& battle = match.battle;
    // The cue is read from the card at the seat, not from what the player has in hand by now.
    const Room::Seat& seat = battle.room->plan().seats[static_cast<size_t>(match.seat)];
    earnsByCue(match.player, battle.mode.gains ? battle.mode.gains : battle.stake,
               WornCue(seat.card["currentCueInfo"]));
}

} // namespace

// Keeps one claim per player: the next match overwrites a gain that was not fetched. The
// percentages are fixed here, so tuning the cue afterwards does not raise them.
void earnsByCue(const Player& player, const std::string& levelID, const CueState& cue) {
    const Value due = player.part("cueGain");
    due.set("levelID", levelID);
    for (const CueProperty key : gainKinds) due.set(nameOf(key), cue.totalPropertyCount(key));
}

WornCue cueInHand(const Player& player) {
    return stateOf(player, ownCue(player, player.info()["current_cue"]));
}

// The cue with the pieces themselves in place of their indexes, so that a WornCue can be made of
// it without the player's list of pieces.
Value wholeCueInHand(const Player& player) {
    const Value cue = ownCue(player, player.info()["current_cue"]);
    // For an id that is not among the player's cues, a plain cue of the lowest level stands in.
    if (cue.isNothing()) return Value::of({{"id", player.info()["current_cue"]}, {"lv", 1}, {"quality", 1}});
    // The equips are replaced below. On the player's own cue that would overwrite the indexes that
    // wearEquip compares.
    const Value whole = copyOfTop(cue), worn = Value::list();
    for (int slot = 1; slot <= cue["equips"].size(); ++slot) {
        // An empty slot, or an index that no piece has, stays 0 in the list, so that the later
        // pieces keep their positions.
        Value found = 0;
        for (const Value& piece : player.part("equips").table()->list())
            if (piece["index"] == cue["equips"][slot]) found = piece;
        worn.add(found);
    }
    whole.set("equips", worn);
    return whole;
}

Feature featureOf_cuegrowth() {
    return {
        .commands =
            {
                {"cue.cueLevelUp", cueLevelUp},
                {"cue.advance", advance},
                {"cue.tecPortion", tecPortion},
                {"cue.rewardCueGainFunc", rewardCueGain},
                {"equip.wearEquip", wearEquip},
                {"shop.giftCue", giftCue},
                {"userProfile.setCurrentCue", setCurrentCue},
            },
        .parts = {{"cueGain", noGain}},
        .settled = settled,
    };
}
