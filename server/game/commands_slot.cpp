// The slot machine.
#include "game/rules/slot.h"
#include "server/game/rewards.h"

#include "engine/core/app.h"

namespace {

Value slotNewGame(Request& request) {
    const Player& player = *request.player;
    const SlotRecord& machine = record<SlotRecord>(slotMachine);
    const Value& stake = request.args["index"];
    // The index counts from zero: with four prices, 0 to 3 pass and 4 is refused. This check must
    // come before the price is looked up.
    if (!stake.isNumber() || stake.whole() < 0 || stake.whole() >= static_cast<int>(machine.price.size()))
        return failed(errors::badArguments);
    const int price = machine.price[static_cast<size_t>(stake.whole())];
    // The stake is taken before the draw, so whoever can't pay never draws.
    if (!pay(player, "chip", price)) return tooFew("chip");
    const Value win = machine.draw(app().random);
    // The prize is the whole stake times the multiple: a stake of 100 at 3 brings 300, so the
    // player is 200 up.
    const int multiple = win[2].whole(), chips = price * multiple;
    if (chips > 0) give(player, {"chip", "", "", chips, true});
    return withData(withTotals(player, Value::of({{"result", win.isNothing() ? "lose" : "win"},
                                                  {"type", win[3]},
                                                  {"chipNum", chips},
                                                  {"multiple", multiple}})));
}

} // namespace

Feature featureOf_slot() {
    return {.commands = {{"newGames.slotNewGame", slotNewGame}}};
}
