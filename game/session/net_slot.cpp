/*
 * Plays a spin and keeps the list of open games. getStatusOfGames() answers from `statusList_`
 * once there is one; until then it repeats initStatusOfGames(), which fills the list after a
 * success or after the fifth failure in a row, so that the waiting comes to an end.
 */
#include "game/session/net_slot.h"

#include "engine/core/app.h"
#include "game/base/config.h"
#include "game/session/user_info.h"

namespace {
constexpr int mostFailures = 5;
constexpr double nextTry = 1; // seconds between two of them
} // namespace

void Net_slot::getGameResult(int stake, Callback callback) {
    // Stakes count from 1 and prices from 0. Stake 0 would wrap to a huge index, for which at()
    // throws before anything is sent.
    const int price = getGameDesc().price.at(static_cast<size_t>(stake) - 1);
    sendRequest(dataTo([price, callback = std::move(callback)](const Value& error, const Value& data) {
                    if (!error.truth()) userInfo().testAddCurrency("chip", -price);
                    if (callback) callback(error, data);
                    if (error.truth()) return;
                    // `chipNum` is added in full, apart from the stake: a stake of 100 and a win
                    // of 250 book -100, then +250.
                    userInfo().testAddCurrency("chip", data["chipNum"].number());
                    userInfo().updateUserInfo(data);
                }),
                "newGames.slotNewGame", Value::of({{"index", stake - 1}}));
}

void Net_slot::initStatusOfGames(std::function<void()> callback) {
    sendQuietly(dataTo([this, callback = std::move(callback)](const Value& error, const Value& list) {
                    if (!error.truth()) {
                        getTimes_ = 0;
                        // Of nothing that is told nothing is open.
                        statusList_ = list.isTable() && !list.table()->fields().empty()
                                          ? list
                                          : Value::of({{"entrance", false}});
                    } else if (++getTimes_ >= mostFailures) {
                        // Earlier failures left the list as it was; the fifth closes all games,
                        // even if a list was known.
                        getTimes_ = 0;
                        statusList_ = Value::of({{"entrance", false}});
                    }
                    if (callback) callback();
                }),
                "newGames.getAllGameUnitState", Value::of({{"channel", config().CHANNAL_SDK}}));
}

void Net_slot::getStatusOfGames(std::function<void(const Value& list)> callback) {
    // A known list is told at once, inside this call; otherwise the callback comes later.
    if (statusList_.isTable()) return callback(statusList_);
    own(app().root()->after(nextTry, [this, callback = std::move(callback)] {
        initStatusOfGames([this, callback] { getStatusOfGames(callback); });
    }));
}
