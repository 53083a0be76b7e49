#include "engine/core/app.h"
#include "server/game/server.h"

#include <cmath>

namespace {

Value getServerNowtime(Request&) {
    return Value::of({{"nowTime", std::floor(app().wallTime() * 1000)}});
}

} // namespace

Feature featureOf_clock() {
    return {.commands = {{"userProfile.getServerNowtime", getServerNowtime, Command::asks}}};
}
