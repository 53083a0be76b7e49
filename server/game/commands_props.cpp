#include "server/game/server.h"

namespace {

Value getPropsBackPack(Request& request) {
    return withData(Value::of({{"propsBackPack", request.player->part("props")}}));
}

} // namespace

Feature featureOf_props() {
    return {.commands = {{"props.getPropsBackPack", getPropsBackPack, Command::asks}}};
}
