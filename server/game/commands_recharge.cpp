// Orders that were paid for in a store: they wait until the game fetches them.
#include "server/game/rewards.h"

namespace {

constexpr int notConfirmed = 250403;

Value checkPlayerOrderList(Request& request) {
    return Value::of({{"paymentOrders", request.player->part("orders").clone()}});
}

Value checkOrder(Request& request) {
    const Player& player = *request.player;
    const Value orders = player.part("orders");
    const std::string& id = request.args["cpOrderId"].text();
    const Value order = orders[id];
    if (!order.isTable()) return failed(errors::badArguments);
    if (!order["isPaid"].truth()) return failed(notConfirmed);
    orders.set(id, {});
    return Value::of(
        {{"paymentOrder", Value::of({{"reward", giveReward(player, order["rewardId"].text())}})}});
}

// By order id: {rewardId, isPaid}.
Value fresh() {
    return Value::of();
}

} // namespace

Feature featureOf_recharge() {
    return {
        .commands =
            {
                {"recharge.checkPlayerOrderList", checkPlayerOrderList, Command::asks},
                {"recharge.checkOrder", checkOrder},
            },
        .parts = {{"orders", fresh}},
    };
}
