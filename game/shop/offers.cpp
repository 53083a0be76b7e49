/*
 * Two dialogs that lead to a payment: one picks a pack by the size of a loss, the other points to
 * the recharge dialog.
 */
#include "game/shop/offers.h"

#include "game/general/pattern.h"
#include "game/rules/recharge.h"
#include "game/session/net_payments.h"
#include "game/session/net_recharge.h"

#include <array>

using gameui::Label;

std::string returnPack(double lost, double total) {
    constexpr std::array bounds = {30000, 60000, 120000, 200000, 500000, 1000000, 1600000, 3600000};
    // The test of `total` comes first, so nothing is divided by zero. Exactly half still earns a
    // pack.
    if (total <= 0 || lost / total < 0.5) return "";
    // Counts the bounds that the loss has reached: 70000 of 100000 passes 30000 and 60000, so the
    // place is 2 and the id 16307003. From 3600000 on it is 16307009.
    size_t place = 0;
    while (place < bounds.size() && lost >= bounds[place]) ++place;
    return "1630700" + std::to_string(place + 1);
}

Dialog_returnGift::Dialog_returnGift(const Args& args)
    : GameDialog("pop_returnGift", {"act_returnGift_in", "act_returnGift_out"}) {
    const double lost = args[0].number();
    const std::string id = returnPack(lost, args[1].number());
    get<Label>("fnt_returnGift_desc_1").setText(format("%'d", {lost}));
    get("txt_returnGift_desc_3").setVisible(!id.empty());
    get<gameui::Button>("btn_returnGift_buy").setEnabled(!id.empty());
    if (!id.empty()) {
        const RechargeRecord& pack = record<RechargeRecord>(id);
        // What the pack gives beyond making up the loss.
        get<Label>("fnt_returnGift_desc_2").setText(format("%'d", {pack.num - lost}));
        Pattern(get<Label>("txt_returnGift_desc_3")).fill({pack.num, pack.cash()});
    }
    listen({{"btn_returnGift_buy_evTapped", [] { net<Net_payments>().pay(); }},
            {"btn_returnGift_close_evTapped", [this] { dialogHide(); }}});
    // Other deliveries can arrive while this is open, and only that of the offered pack closes it.
    on(net<Net_recharge>().evDelivered, [this, id](const std::string& delivered) {
        if (delivered == id) dialogHide();
    });
}

Dialog_firstPay::Dialog_firstPay()
    : GameDialog("pop_rechargeEve", {"pop_rechargeEve_in", "pop_rechargeEve_out"}) {
    listen({{"btn_rechargeEve_evTapped", [this] { dialogHide(); }},
            {"btn_rechargeEve_first_evTapped",
             [this] { dialogHide([] { openDialog("Dialog_recharge", {2}); }); }}});
    make<Action_firstPayFX>(get("cont_rechargeEve_act_firstPay"))->repeatFirstPayFX();
}
