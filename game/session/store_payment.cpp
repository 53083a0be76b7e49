/*
 * Holds one row for each store's SDK and pays an order through it. storeOf finds the row by its
 * tag; payInStore fetches that store's helper from the host, builds the callback object and the
 * arguments that the row asks for, and starts the payment. valueOf turns each asked entry into an
 * argument, taken from the order, the role or a constant. Whatever the SDK then reports goes
 * through one shared callback that works a single time.
 */
#include "game/session/store_payment.h"

#include "engine/core/app.h"
#include "engine/core/number.h"
#include "framework/log/log_manager.h"
#include "game/base/sdk.h"

#include <algorithm>
#include <cmath>

namespace {
// "order.goods.amount" and "role.roleId"; with a "$" before it the value goes as text, with a "*" as a text of cents.
const std::vector<StoreRow> stores = {
    {"QUICK",
     "quickrecharge.quickOrderRequestRecharge",
     "cpOrderId",
     {"$role.serverId", "role.serverName", "role.roleName", "role.roleId", "$role.userLevel",
      "$role.vipLevel", "$role.gameBalance", "role.partyName", "order.cpOrderId", "order.goodsName",
      "$order.count", "$order.amount", "order.goodsId", "role.extrasParams"},
     {"flag", "sdkOrderId", "cpOrderId", "extrasParams"}},
    {"VIVO",
     "vivorecharge.vivoOrderRequestRecharge",
     "cpOrderId",
     {"order.goods.goodsName", "order.goods.goodsName", "*order.goods.amount", "order.accessKey",
      "order.order_no", "$role.gameBalance", "$role.vipLevel", "$role.userLevel", "role.partyName",
      "role.roleId", "role.roleName", "role.serverName", "role.roleId"},
     {"flag", "transNo", "result_code", "pay_msg"}},
    {"COOLPAD",
     "coolpadrecharge.coolpadOrderRequestRecharge",
     "cpOrderId",
     {"order.openid", "order.refresh_token", "order.access_token", "order.expires_in", "order.point",
      "order.goodsId", "$order.num", "$order.amount", "order.cpOrderId", "order.goodsName"},
     {"flag", "orderData"}},
    {"SMS",
     "weixinpayment.weixinOrderRequestRecharge",
     "cpOrderId",
     {"order.order_no", "order.nonce_str", "$order.timeStamp", "order.sign"},
     {},
     "requestPayment"},
    {"TOLVANI",
     "tolvanisdkpayment.requestRecharge",
     "cpOrderId",
     {"order.cpOrderId", "order.productId", "order.productName", "$order.price", "$role.serverId",
      "role.roleId", "role.roleName", "$order.gameBalance", "=extra"},
     {}},
    {"MZ",
     "meizupayment.meizuOrderRequestRecharge",
     "cp_order_id",
     {"order.cp_order_id", "order.uid", "order.product_id", "$order.total_price", "$order.product_per_price",
      "order.product_subject", "order.product_body", "order.user_info", "$order.create_time",
      "order.product_unit", "order.sign"},
     {"cpOrderId"}},
    {"BAIDU",
     "baidupayment.baiduOrdeRequestRecharge",
     "cpOrderId",
     {"order.propsId", "$order.price", "order.title", "=1", "order.penParam"},
     {"flag", "order_id", "order_status", "order_pay_channel"}},
    {"XIAOMI",
     "xiaomipayment.xiaomiOrderRequestRecharge",
     "cpOrderId",
     {"order.cpOrderId", "order.goods.amount", "$role.userLevel", "role.roleName", "role.roleId",
      "$role.serverId"},
     {}},
    {"QIHU",
     "qihupayment.qihupaymentOrderRequestRecharge",
     "app_order_id",
     {"order.qihu_user_id", "$order.amount", "order.product_name", "order.product_id", "order.notify_uri",
      "role.appName", "role.roleName", "role.roleId", "order.app_order_id", "order.product_count",
      "$role.serverId", "role.serverName", "order.exchange_rate", "order.gamemoney_name", "role.roleId",
      "role.roleName", "role.userLevel", "role.gameBalance", "$role.vipLevel"},
     {}},
    {"OPPO",
     "oppopayment.oppoPaymentOrderRequestRecharge",
     "cpOrderId",
     {"order.cpOrderId", "$order.amount", "order.productName", "order.notify_uri"},
     {}},
    {"LENOVO",
     "lenovopayment.lenovoPaymentOrderRequestRecharge",
     "Exorderno",
     {"order.waresid", "order.notifyurl", "order.Exorderno", "$order.price"},
     {}},
    {"AMIGO", "amigopayment.amigoPaymentOrderRequestRecharge", "cpOrderId", {"order.orderInfo"}, {}},
    {"UC",
     "ucpayment.ucOrderRequestRecharge",
     "cpOrderId",
     {"order.callbackInfo", "order.amount", "order.notifyUrl", "order.cpOrderId", "order.accountId",
      "order.signType", "order.sign"},
     {}},
    {"HUAWEI",
     "huaweipayment.huaweiOrderRequestRecharge",
     "requestId",
     {"$order.amount", "order.productName", "order.requestId", "order.productDesc", "order.userName",
      "order.sign"},
     {"returnCode", "errMsg", "userName", "orderId", "requestId", "amount", "time", "sign"}},
    {"U8",
     "u8payment.u8OrderRequestRecharge",
     "extension",
     {"order.productId", "order.productName", "order.productDesc", "order.price", "role.gameBalance",
      "$role.serverId", "role.serverName", "role.roleId", "role.roleName", "$role.userLevel",
      "$role.vipLevel", "order.payNotifyUrl", "order.extension", "order.buyNum"},
     {"returnCode", "errMsg"}},
};

// Turns one entry of a row's asked list into an argument. "=1" gives the text "1" and looks at
// neither table; otherwise the leading mark is cut off and kept as the form, and the rest is
// followed as a path.
Value valueOf(std::string path, const Value& order, const Value& role) {
    if (path[0] == '=') return path.substr(1);
    const char form = path[0] == '$' || path[0] == '*' ? path[0] : 0;
    if (form) path.erase(0, 1);
    // A path that doesn't start with "order." is looked up in the role; the first word itself is
    // never used as a key.
    Value value = path.starts_with("order.") ? order : role;
    // Goes down one key for each dot. In "order.goods.amount" the dots stand at 5 and 11: the
    // first round takes the 5 letters from 6 on, "goods", the second takes the rest, "amount", and
    // the missing third dot ends the loop.
    for (size_t at = path.find('.'); at != path.npos;) {
        const size_t next = path.find('.', at + 1);
        // The field is copied into a Value of its own before the assignment, since it lives in the
        // table that `value` is about to let go of.
        value = Value(value[path.substr(at + 1, next == path.npos ? next : next - at - 1)]);
        at = next;
    }
    // Rounded, not cut: 0.29 * 100 comes out just below 29 as a double, and cutting would charge
    // 28.
    if (form == '*') return std::to_string(std::llround(value.number() * 100));
    // Only "$" can get here with a form, as "*" has returned above. A missing field goes as "0",
    // so the SDK still gets a text in that place.
    if (form && value.isNothing()) return "0";
    // Under "$" a number becomes text, and what is text already passes unchanged. Without a mark
    // the value keeps its own type, so the mark has to fit the parameter of the SDK's method.
    return form && value.isNumber() ? Value(numberText(value.number(), 14)) : value;
}
} // namespace

// Compares the tags by their text, upper and lower case apart. The pointer leads into the constant
// list above and stays good while the program runs.
const StoreRow* storeOf(const std::string& tag) {
    const auto found =
        std::find_if(stores.begin(), stores.end(), [&](const StoreRow& one) { return tag == one.tag; });
    return found == stores.end() ? nullptr : &*found;
}

void payInStore(const StoreRow& store, const Value& order, const Value& role,
                std::function<void(const Value& error, const Value& told)> callback) {
    // SDKs notify more than once.
    const auto once = [callback = std::make_shared<decltype(callback)>(std::move(callback))](
                          const Value& error, const Value& told) {
        // The callback is taken out before it is called, and all copies of `once` share it. A
        // second notice, even one that comes during the call, finds it empty and does nothing.
        if (const auto tell = std::exchange(*callback, nullptr)) tell(error, told);
    };
    const HostObjectPtr helper = sdkHelper(store.tag);
    if (!helper) {
        print(Category::SDK, Level::ERROR, "no payment of the store ", store.tag, " in this build");
        // Put off to the next tick, so that the caller isn't called back before payInStore has
        // returned.
        app().root()->nextTick([once] { once("no such store", {}); });
        return;
    }
    // The first value is taken as the reason. When there is none, or it is empty or false,
    // "refused" stands in, so that a failure can't look like a payment, whose error is nothing.
    const auto failed = [once](const HostValues& values) {
        const Value reason = values.empty() ? Value() : values[0].value();
        once(reason.truth() ? reason : Value("refused"), {});
    };
    // Pairs the SDK's values with the row's names by their place, so the order in `told` matters.
    // The shorter list sets the end: with two names and three values the third is dropped, and a
    // row without names gives an empty table.
    const auto paid = [once, fields = store.told](const HostValues& values) {
        const Value told = Value::of();
        for (size_t i = 0; i < std::min(fields.size(), values.size()); ++i)
            told.set(fields[i], values[i].value());
        once({}, told);
    };
    // The payment by chat answers with a code, of which "0" alone is good.
    const auto answered = [failed, paid](const HostValues& values) {
        // "0" counts as paid, with an empty table. Any other code goes on to `failed` and becomes
        // the reason itself: "1" gives the error "1". No values at all give "refused".
        !values.empty() && values[0].value().text() == "0" ? paid({}) : failed(values);
    };
    // A player who leaves the store's window counts as a failure too, so the caller hears of an
    // error and needs no third case.
    HostValues arguments = {hostBridge().implement(
        "com.tarbello.sdk.PayCallback",
        {{"onPaySuccess", paid}, {"onPayFailed", failed}, {"onPayExit", failed}, {"onPayResult", answered}})};
    // The callback object comes first, then the values in the row's order, which therefore has to
    // be the order of the method's parameters.
    for (const char* one : store.asked) arguments.push_back(valueOf(one, order, role));
    // The method is a plain char pointer; made into a string, it is compared by its text. In the
    // list only the "SMS" row names another method than "pay", and its helper gets "init" before
    // the payment.
    if (store.method != std::string("pay")) helper->call("init");
    helper->call(store.method, arguments);
}
