// The older campaign's answers to commands that it shares with the live one. Its phones say `older`.
#pragma once

#include "server/game/command.h"

namespace olderCampaign {
Value getLevelProgress(Request& request);
Value startGame(Request& request);
Value finishGame(Request& request);
Value buyLife(Request& request);
Value introReward(Request& request);

template <Value (*live)(Request&), Value (*older)(Request&)> Value either(Request& request) {
    return (request.args["older"].truth() ? older : live)(request);
}
} // namespace olderCampaign
