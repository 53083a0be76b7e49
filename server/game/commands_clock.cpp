#include "server/game/rewards.h"

#include <cmath>

namespace {

// Besides the moment: by how many seconds the clocks here are ahead of UTC.
Value getServerNowtime(Request&) {
    return Value::of({{"nowTime", serverNow()}, {"zone", std::round(serverClock() - serverNow() / 1000)}});
}

} // namespace

Feature featureOf_clock() {
    return {.commands = {{"userProfile.getServerNowtime", getServerNowtime, Command::asks}}};
}
