#include "game/base/sdk.h"

HostObjectPtr sdkHelper(const std::string& tag) {
    const HostObjectPtr game = hostBridge().bind("com.tarbello.dravikgame.DravikGame");
    const HostObjectPtr activity = game ? game->call("getActivity").object() : nullptr;
    return activity ? activity->call("getSdkHelper", {tag}).object() : nullptr;
}
