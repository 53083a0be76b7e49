/*
 * Buys goods for gems over the network and holds one flag from the request until the show has
 * ended, so that a second tap in between is dropped.
 */
#include "game/shop/gem_purchase.h"

#include "game/general/message_dialogs.h"
#include "game/rules/recharge.h"
#include "game/session/net_recharge.h"

void GemPurchase::buy(const char* goods, int index, Show show) {
    if (std::exchange(isBuying_, true)) return;
    const auto bought = [this, goods, show = std::move(show)](const Value& error, const Value& data) {
        if (error.truth()) {
            isBuying_ = false;
            return;
        }
        // The flag falls only when `shown` is called, so a `show` that never calls it blocks every
        // later purchase of this object.
        show(data, bound([this, goods, data] {
                 isBuying_ = false;
                 const Value& tip = GameConfig::readDataByID(goods)["basicData"]["tips"];
                 Tip told = Tip::of(tip);
                 told.text = format(tip[1].text(), {data[goods::exchangeOf(goods)->currency].number()});
                 openDialog<Dialog_pushTips>(told);
             }));
    };
    net<Net_recharge>().exchange(goods, index, bound(bought));
}
