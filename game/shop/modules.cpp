/*
 * Registers the shop's dialogs under the names by which they can be opened, as
 * openDialog("Dialog_recharge", {2}) does.
 */
#include "game/shop/dialog_giftcard.h"
#include "game/shop/dialog_ordergenerate.h"
#include "game/shop/dialog_recharge.h"
#include "game/shop/dialog_shop.h"
#include "game/shop/dialog_vipsystem.h"
#include "game/shop/gift_packs.h"
#include "game/shop/offers.h"
#include "game/shop/vip_desc.h"

// The compiler checks the type in each line but not the string. If a class is renamed, its string
// and the callers that open it by name have to be kept in step by hand.
void modulesOf_shop(ModuleList& list) {
    list.add<Dialog_recharge>("Dialog_recharge");
    list.add<Dialog_shop>("Dialog_shop");
    list.add<Dialog_grandShop>("Dialog_grandShop");
    list.add<Dialog_vipSystem>("Dialog_vipSystem");
    list.add<Dialog_vipLevelUpTips>("Dialog_vipLevelUpTips");
    list.add<Dialog_vipDesc>("Dialog_vipDesc");
    list.add<Dialog_giftCard>("Dialog_giftCard");
    list.add<Dialog_returnGift>("Dialog_returnGift");
    list.add<Dialog_firstPay>("Dialog_firstPay");
    list.add<Dialog_orderGenerate>("Dialog_orderGenerate");
    list.add<Dialog_newGift>("Dialog_newGift");
    list.add<Dialog_firstGift>("Dialog_firstGift");
    list.add<Dialog_limitTimeSpecialGift>("Dialog_limitTimeSpecialGift");
    list.add<Dialog_yearCueGift>("Dialog_yearCueGift");
}
