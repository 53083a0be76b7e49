/*
 * Opens chests by id or by ticket: the first sends its own request and then marks the chest's
 * first opening, the second is left to Net_props.
 */
#include "game/session/net_chestbox.h"

#include "game/rules/chest.h"
#include "game/session/net_props.h"
#include "game/session/user_info.h"

#include <algorithm>

void Net_chestBox::openBox(const Value& boxId, Callback callback) {
    const auto known = std::find(std::begin(chest::ids), std::end(chest::ids), boxId.text());
    // Places count from 1. An id that isn't listed, like the bonus chest's number, gets the one
    // after the last.
    const int place = static_cast<int>(known - std::begin(chest::ids)) + 1;
    sendRequest(booked(std::move(callback),
                       [place](const Value&) {
                           // The first one was free, if it still was.
                           if (place <= chest::count) userInfo().setIsFirstOpenChestBox(place, true);
                       }),
                "reward.openRewardBox", Value::of({{"boxId", boxId}}));
}

void Net_chestBox::openWithTicket(const char* indexType, Callback callback) {
    net<Net_props>().useProps(Value::of({{"indexType", indexType}, {"index", 0}}), std::move(callback));
}
