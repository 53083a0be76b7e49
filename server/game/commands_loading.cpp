// What a starting game asks for and no feature owns.
#include "server/game/server.h"

namespace {

Value getAllGameUnitState(Request&) {
    return withData(Value::of({{"entrance", true}, {"slotNewGame", true}}));
}

} // namespace

Feature featureOf_loading() {
    return {
        .commands =
            {
                {"newGames.getAllGameUnitState", getAllGameUnitState, Command::asks},
            },
    };
}
