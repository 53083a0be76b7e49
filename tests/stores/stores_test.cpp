// Every store over the bridge to Java: what its SDK is asked, word for word, and what the game makes of its answers.
#include "engine/core/app.h"
#include "engine/core/number.h"
#include "engine/host/jni/jni_bridge.h"
#include "game/base/cache.h"
#include "game/base/config.h"
#include "game/base/game_service.h"
#include "game/base/push_manager.h"
#include "game/base/quit.h"
#include "game/base/sdk.h"
#include "game/base/wechat.h"
#include "tests/stores/cases.h"
#include "tests/support/folder.h"
#include "tests/support/java.h"
#include "tests/support/log_text.h"
#include "tests/support/phone.h"

#include <doctest/doctest.h>

namespace {
// Each field holds its own name, so the text of an SDK call shows which field was passed in which
// place.
Value named(std::initializer_list<const char*> names) {
    const Value all = Value::of();
    for (const char* name : names) all.set(name, name);
    return all;
}

Value anOrder() {
    const Value order =
        named({"orderInfo",     "propsId",      "title",         "penParam",        "openid",
               "refresh_token", "access_token", "expires_in",    "point",           "goodsId",
               "cpOrderId",     "goodsName",    "productName",   "requestId",       "productDesc",
               "userName",      "sign",         "waresid",       "notifyurl",       "Exorderno",
               "cp_order_id",   "uid",          "product_id",    "product_subject", "product_body",
               "user_info",     "product_unit", "notify_uri",    "productId",       "qihu_user_id",
               "product_name",  "app_order_id", "product_count", "exchange_rate",   "gamemoney_name",
               "payNotifyUrl",  "extension",    "buyNum",        "callbackInfo",    "notifyUrl",
               "accountId",     "signType",     "accessKey",     "order_no",        "nonce_str"});
    // Numbers are kept apart from the names, because the SDKs take them as numbers.
    for (const char* price : {"price", "amount", "total_price"}) order.set(price, 6);
    for (const char* count : {"num", "count"}) order.set(count, 1);
    order.set("product_per_price", 0.5);
    // Too large for 32 bits, so a store that passes it on has to keep all of its digits.
    order.set("create_time", 1700000000123456);
    order.set("timeStamp", 1700000000);
    order.set("goods", Value::of({{"goodsName", "goodsName"}, {"amount", 6}}));
    return order;
}

Value aRole() {
    const Value role = named({"serverName", "roleName", "roleId", "partyName", "appName"});
    role.set("serverId", 3);
    role.set("userLevel", 7);
    role.set("vipLevel", 1);
    role.set("gameBalance", 250);
    role.set("newAccountSeconds", 2);
    return role;
}

// Writes the fields in the table's order, each followed by a blank: "flag=1 uid=b1 ". An empty
// record gives an empty text.
std::string listed(const Value& record) {
    std::string all;
    for (const Value::Field& one : record.table()->fields())
        all += one.key.text() + "=" + written(one.value) + " ";
    return all;
}

// A phone with the SDKs of all stores.
struct StorePhone {
    App app;
    // The most detailed level, so that the search for secrets at the end sees as much as possible.
    LogManager log{Level::TRACE};
    const std::shared_ptr<LogText> reader = std::make_shared<LogText>();
    Phone phone;
    // Stands before the bridge, whose callback writes into it.
    std::vector<std::string> faults;
    JniBridge bridge{app, java(), loader(), [this](const std::string& fault) { faults.push_back(fault); }};
    HostObjectPtr activity = bridge.bind("com.tarbello.dravikgame.DravikGame")->call("getActivity").object();
    HostObjectPtr sdk; // of the store that is tried
    std::vector<StoreReply> replies;
    // Keeps every reply, whatever its kind, so that tests can count them. After a success the
    // player is taken over, which is what storePlayer() gives afterwards.
    const StoreDone done = [this](const StoreReply& reply) {
        replies.push_back(reply);
        if (reply.told == StoreTold::done) takeStorePlayer();
    };

    StorePhone() {
        log.addAppender(reader, "reader", true);
        config().platform = "Android";
    }
    // Sets back the settings that all tests share. Every test that uses this phone also ends with
    // two checks: no secret in the log and no fault left. One that provokes a fault has to clear
    // it first.
    ~StorePhone() {
        config().platform = "win32";
        config().CHANNAL = "LOGIN";
        CHECK(reader->text.find("secret") == std::string::npos);
        CHECK(faults.empty());
    }

    // Makes another store the current one and drops what the last one left behind: its calls, its
    // replies and the time in which a repeated press is ignored.
    void use(const char* tag) {
        config().CHANNAL = tag;
        sdk = activity->call("getSdkHelper", {tag}).object();
        REQUIRE(sdk);
        asked();
        app.run(2); // what was pressed before is over
        replies.clear();
    }
    // Gives the calls made to the SDK since the last time, joined by semicolons, and empties the
    // list. Tests also call it just to forget earlier calls.
    std::string asked() { return sdk->call("asked").value().text(); }
    // Plays one callback of the SDK, written as its name and values with bars between them. The
    // reply may not come during the call itself, but in the frame that follows.
    void says(const char* line) {
        CAPTURE(line);
        const size_t before = replies.size();
        REQUIRE(sdk->call("says", {line}).value().truth());
        CHECK(replies.size() == before); // not on the vendor's thread
        app.frame(1.0 / 60);
    }
    // What nobody answers goes on for ever.
    void silence() {
        const size_t before = replies.size();
        app.run(600);
        CHECK(replies.size() == before);
    }
    void expectsFailure(const char* line) {
        CAPTURE(line);
        REQUIRE(replies.size() == 1);
        // A failure may be told in more than one way, so just the two that would be wrong are
        // ruled out.
        CHECK(replies[0].told != StoreTold::done);
        CHECK(replies[0].told != StoreTold::underway);
        // The first value, when there is one that says anything.
        const std::string all = line;
        // "onResp|-2|" must give the error -2 and "onLoginFailure|no" the error no. A line without
        // a bar has no value, and its error is 1.
        const size_t first = all.find('|'), second = all.find('|', first + 1);
        CHECK(written(replies[0].error) ==
              (first == all.npos ? "1" : all.substr(first + 1, second - first - 1)));
        replies.clear();
    }
};
} // namespace

TEST_CASE("every store logs in: late and once; a refusal or a cancel is never a login") {
    StorePhone phone;
    for (const StoreCase& one : storeCases) {
        CAPTURE(std::string(one.tag));
        phone.use(one.tag);
        for (const char* line : one.refusals) {
            // Each refusal gets a login of its own, for which exactly one reply is expected.
            loginInStore(one.tag, phone.done);
            phone.says(line);
            phone.expectsFailure(line);
        }
        // Forgets the calls of the refused logins, so that the next check sees this login's call
        // alone.
        phone.asked();
        loginInStore(one.tag, phone.done);
        CHECK(phone.asked() == "login");
        // The store answers only after ten minutes without a reply, so a login that gave up by
        // itself would be noticed.
        phone.silence();
        // The second, equal answer must not produce a reply.
        for (int i = 0; i < 2; ++i) phone.says(one.login);
        REQUIRE(phone.replies.size() == 1);
        CHECK(phone.replies[0].told == StoreTold::done);
        CHECK_FALSE(phone.replies[0].error.truth());
        CHECK(listed(phone.replies[0].record) == one.player);
        CHECK(listed(storePlayer()) == one.player);
    }
}

TEST_CASE(
    "every store is paid with its own order: late and once; what is under way is neither paid nor lost") {
    StorePhone phone;
    int selling = 0;
    for (const StoreCase& one : storeCases) {
        if (!one.pay) continue;
        ++selling;
        CAPTURE(std::string(one.tag));
        phone.use(one.tag);
        // Order and role are built anew for each attempt, so none sees what an earlier one did to
        // them.
        const auto pay = [&] { payInStore(one.tag, anOrder(), aRole(), phone.done); };
        for (const char* line : one.unpaid) {
            pay();
            phone.says(line);
            phone.expectsFailure(line);
        }
        phone.asked();
        pay();
        CHECK(phone.asked() == one.pay);
        phone.silence();
        // Some stores first say that the payment is still going on. That is a reply of its own,
        // and it must not keep the final one from coming.
        if (one.underway) {
            phone.says(one.underway);
            REQUIRE(phone.replies.size() == 1);
            CHECK(phone.replies[0].told == StoreTold::underway);
            phone.replies.clear();
        }
        // Paid twice by the SDK, told once to the game: otherwise one order could count as two.
        for (int i = 0; i < 2; ++i) phone.says(one.paid);
        REQUIRE(phone.replies.size() == 1);
        CHECK(phone.replies[0].told == StoreTold::done);
        CHECK(listed(phone.replies[0].record) == one.told);
    }
    // Catches a store that has lost its payment and would be passed over in silence.
    CHECK(selling == 15);

    // The payment by chat answers with a code, of which one alone is good.
    phone.use("WXPAYMENT");
    payInStore("WXPAYMENT", anOrder(), aRole(), phone.done);
    // The values are the names of the order's fields, except for the time stamp, which is a
    // number.
    CHECK(phone.asked() == "registerApp; requestPayment|order_no|nonce_str|1700000000|sign");
    phone.says("onResp|-2|");
    phone.expectsFailure("onResp|-2|");
    // No new payment is begun between the two codes, so whoever listens has to outlast the
    // refusal.
    phone.says("onResp|0|");
    CHECK(phone.replies[0].told == StoreTold::done);
}

TEST_CASE("every store lets the player out by its own dialog, or by the game's") {
    StorePhone phone;
    for (const StoreCase& one : storeCases) {
        CAPTURE(std::string(one.tag));
        // Plays one attempt to leave and names how it ends: the game asks, the program quits, or
        // neither. Without a line the SDK says nothing.
        const auto outcome = [&](const char* line) {
            phone.use(one.tag);
            phone.phone.quits = 0, phone.phone.asked.clear();
            // Two hits may still lead to one call of the SDK, as the next check shows.
            for (int i = 0; i < 2; ++i) exitGame(); // a key that is hit twice
            CHECK(phone.asked() == (one.exit ? one.exit : ""));
            if (line) phone.says(line);
            phone.app.run(0.1);
            const bool asks = !phone.phone.asked.empty();
            // Answers the dialog, so that it isn't still open at the next attempt. The outcome is
            // "asks" even if the answer makes the game quit.
            if (asks) phone.phone.asked[0].answered(1);
            return std::string(asks ? "asks" : phone.phone.quits ? "quits" : "stays");
        };
        // A store without a dialog of its own leaves the question to the game.
        if (!one.exit) CHECK(outcome(nullptr) == "asks");
        for (const char* line : one.quits) CHECK(outcome(line) == "quits");
        for (const char* line : one.stays) CHECK(outcome(line) == "stays");
        for (const char* line : one.asks) CHECK(outcome(line) == "asks");
    }

    // Whoever leaves in Quick's own dialog, and is still there.
    phone.use("QUICK");
    phone.phone.asked.clear();
    // The SDK never answers here. The first attempt goes to it, the second brings the game's
    // dialog instead, and the third goes to the SDK again. That leaves one dialog in all, which
    // the check below counts.
    for (const char* asked : {"exit", "", "exit"}) {
        exitGame();
        phone.app.run(2);
        CHECK(phone.asked() == asked);
    }
    REQUIRE(phone.phone.asked.size() == 1);
    phone.phone.asked[0].answered(1);
    // Answers the third attempt, which the SDK still has open.
    phone.says("exitFailed||");
}

TEST_CASE("the stores that want to know are told of a role, each in its own words") {
    StorePhone phone;
    for (const StoreCase& one : storeCases) {
        CAPTURE(std::string(one.tag));
        phone.use(one.tag);
        reportToStores(RoleMoment::entered, aRole());
        // A store that has nothing to report must not be called at all.
        CHECK(phone.asked() == (one.report ? one.report : ""));
    }
    phone.use("U8");
    // On connecting just the server is known, so the role's fields arrive in Java as null.
    reportToStores(RoleMoment::connected, Value::of({{"serverId", 3}, {"serverName", "Lamp"}}));
    CHECK(phone.asked() == "commitUserInfo|1|3|Lamp|null|null|null");
    phone.use("QIHU");
    // Asked for directly, the report expects the role inside a field, and not as the whole value.
    askStore("QIHU", "report", Value::of({{"role", aRole()}}));
    CHECK(phone.asked() == "updateUserInfo|enterServer|3|serverName|roleId|roleName|7|1");
    phone.use("TOLVANISDK");
    askStore("TOLVANISDK", "report", Value::of({{"role", aRole()}}));
    CHECK(phone.asked() == "uploadPlayerinfo|3|7|roleId|roleName");
}

TEST_CASE("a logout or another account in the store's own window ends the login, once; the game's own logout "
          "doesn't") {
    StorePhone phone;
    int left = 0;
    // The callback refers to a local counter, so it is cancelled before the test ends.
    Handle listening = evStoreLeft().add([&] { ++left; });
    // For each store: a login, the answers that end it, and those that leave it as it is. With
    // VIVO a new token for the same account v1 changes nothing, while the account v2 ends the
    // login.
    const struct {
        const char *tag, *login;
        std::vector<const char*> leaves, stays;
    } windows[] = {
        {"AMIGO",
         "onLoginSuccess|t|p1|u1",
         {"onLoginOut|bye", "onLoginSuccess|t|p2|u2"},
         {"onLoginFailure|no"}},
        {"MZ", "onLoginSuccess|1|m1|s|Max", {"onLogout|4", "onLoginSuccess|1|m2|s|Mia"}, {"onLoginExit|3"}},
        {"U8",
         "onLoginSuccess|1|u1|s|a|b|t|e",
         {"onLogoutSuc", "onSwitchAccountSuc|u2|s|a|b|t|e"},
         {"onExit"}},
        {"QUICK",
         "onLoginSuccess|1|q1|t|Quinn",
         {"logoutSuccess|1", "onChangeAccountnSuccess|1|q2|t|Quentin"},
         {"logoutFailed|1|no", "onChangeAccountExit|1"}},
        {"VIVO",
         "onLoginSuccess|1|v1|t|Viv",
         {"onLoginSuccess|1|v2|t|Val"},
         {"onLoginSuccess|1|v1|newer|Viv"}},
    };
    for (const auto& one : windows)
        for (const char* leaves : one.leaves) {
            CAPTURE(leaves);
            phone.use(one.tag);
            // First the store ends the login by itself, then the game has already forgotten the
            // player. In the second case the same answer is merely the echo of the game's own
            // logout.
            for (const bool isOurs : {false, true}) {
                left = 0;
                loginInStore(one.tag, phone.done);
                phone.says(one.login);
                for (const char* stays : one.stays) phone.says(stays);
                // Failed logouts and closed windows have been played by now, and none may count as
                // leaving.
                CHECK(left == 0);
                if (isOurs) forgetStorePlayer();
                // The answer comes twice, but the login can end just once.
                for (int i = 0; i < 2; ++i) phone.says(leaves);
                CHECK(left == (isOurs ? 0 : 1));
            }
        }
    listening.cancel();
}

TEST_CASE("U8 stands for the store that it has on this phone, or for itself") {
    StorePhone phone;
    phone.use("U8");
    // The first pair is spelled out so that the type of the others follows from it. For 16 and for
    // an empty id the answer is U8 itself.
    for (const auto& [id, channel] : {std::pair("5", "QIHU"), {"15", "SAMSUNG"}, {"16", "U8"}, {"", "U8"}}) {
        phone.sdk->call("standFor", {id});
        CHECK(channelBehindU8("U8") == channel);
    }
}

TEST_CASE("an SDK's other calls; one that a build is without says so") {
    StorePhone phone;
    // Each row has the store, the call, what the SDK must be asked, its answer, and the record
    // made of that answer. An empty record means that the answer brings no values.
    const struct {
        const char *tag, *call, *asked, *says, *record;
    } calls[] = {
        {"BAIDU", "initSDK", "initSDK", "onInitSuccess|1", "flag=1 "},
        {"BAIDU", "initLogin", "initLogin", "onLoginSuccess|1|b1", "flag=1 uid=b1 "},
        {"BAIDU", "changeAccount", "changeAccount", "onLoginSuccess|1|b2", "flag=1 uid=b2 "},
        {"HUAWEI", "initSDK", "initSDK|secret-key", "onInitSuccess|1", "flag=1 "},
        {"TOLVANISDK", "initSDK", "init|1234|secret-key|100291002", "onInitSuccess", ""},
        {"TOLVANISDK", "logout", "logout", "onLoginSuccess|a|b|c", ""},
        {"QUICK", "init", "init", "initSuccess|1", "flag=1 "},
        {"QUICK", "logout", "logout", "logoutSuccess|1", "flag=1 "},
        {"QUICK", "getChannelType", "getChannelType", "onGetChannelType|1|17", "flag=1 type=17 "},
    };
    // One table serves all of the calls, and each takes the keys it needs. The secrets have to
    // reach the SDK, but the phone's last check forbids them in the log.
    const Value keys = Value::of({{"buoySecret", "secret-key"},
                                  {"appId", "1234"},
                                  {"appSecret", "secret-key"},
                                  {"subChannelId", "100291002"}});
    for (const auto& one : calls) {
        CAPTURE(std::string(one.tag) + "." + one.call);
        phone.use(one.tag);
        askStore(one.tag, one.call, keys, phone.done);
        CHECK(phone.asked() == one.asked);
        phone.says(one.says);
        REQUIRE(phone.replies.size() == 1);
        CHECK(phone.replies[0].told == StoreTold::done);
        CHECK(listed(phone.replies[0].record) == one.record);
    }
    phone.use("BAIDU");
    askStore("BAIDU", "initSDK", {}, phone.done); // which has begun
    // Even a reply that needs no SDK waits for the next frame, so callers never get it during
    // their own call.
    phone.app.frame(1.0 / 60);
    CHECK(phone.asked() == "");
    CHECK((phone.replies.size() == 1 && phone.replies[0].told == StoreTold::done));

    // These never answer.
    const Value picture = Value::of({{"x", 1}, {"y", 2}, {"w", 3}, {"h", 4}});
    // The simple share must ignore the picture's edges, and the one with scissors must pass them
    // on.
    const Value shared = Value::of({{"path", "/a"}, {"scene", "session"}, {"picture", picture}});
    const Value charge = Value::of({{"orderID", "o1"},
                                    {"iapID", 7},
                                    {"currencyAmount", 6},
                                    {"currencyType", "CNY"},
                                    {"virtualCurrencyAmount", 60},
                                    {"paymentType", "UC"}});
    // Rows without a value hand over an empty one, so the missing alias becomes null in Java.
    const struct {
        const char *tag, *call, *asked;
        Value given = {};
    } orders[] = {
        {"JPUSH", "stopPush", "stopPush"},
        {"JPUSH", "resumePush", "resumePush"},
        {"JPUSH", "setAlias", "setAlias|null"},
        {"JPUSH", "clearTags", "clearTags"},
        {"JPUSH", "clearLocalNotification", "clearLocalNotification"},
        {"WXSHARE", "sendSimpleImage", "sendImage|/a|session", shared},
        {"WXSHARE", "sendImageWithScissor", "sendImage|/a|session|1|2|3|4", shared},
        {"TALKINGDATA", "onChargeRequest", "onChargeRequest|o1|7|6|CNY|60|UC", charge},
        {"TALKINGDATA", "onChargeSuccess", "onChargeSuccess|o1", charge},
    };
    for (const auto& one : orders) {
        phone.use(one.tag);
        askStore(one.tag, one.call, one.given);
        CHECK(phone.asked() == one.asked);
    }

    phone.use("OPPO");
    // OPPO is there but has no such call, and NOBODY is no store at all. Each caller still gets a
    // reply with an error, so nobody waits in vain.
    for (const char* tag : {"OPPO", "TALKINGDATA", "NOBODY"}) askStore(tag, "changeAccount", {}, phone.done);
    phone.app.frame(1.0 / 60);
    REQUIRE(phone.replies.size() == 3);
    for (const StoreReply& reply : phone.replies)
        CHECK((reply.told == StoreTold::unable && reply.error.truth()));
}

TEST_CASE("an SDK that throws is one that isn't there, and whoever waits for it is told") {
    StorePhone phone;
    phone.use("UC");
    askStore("UC", "report", {}, phone.done); // a number is missing
    // The exception is caught at the bridge and recorded once. It is cleared here because the
    // phone accepts no faults at its end.
    CHECK(phone.faults.size() == 1);
    phone.faults.clear();
    phone.app.frame(1.0 / 60);
    REQUIRE(phone.replies.size() == 1);
    CHECK(phone.replies[0].told == StoreTold::unable);
}

TEST_CASE("WeChat says who plays, and takes a picture with its thumbnail; it is told of the game once") {
    const TestFolder folder;
    // The keys have to be in place before WeChat is used. Login takes wxAppId, while sharing takes
    // the id listed under the name of the application's package.
    REQUIRE(files::makeFolder("data://cache/launcher") == "");
    REQUIRE(files::write("data://cache/launcher/storeKeys.scr",
                         R"({wxAppId = "wx-1", wxShareIds = {["com.tarbello.quorvel"] = "wx-2"}})") == "");
    StorePhone phone;
    phone.use("WXLOGIN");
    const std::string request = "requestLogin|snsapi_userinfo|0000";
    // The application is registered in the first round only, so the second has the request alone.
    for (const std::string& asked : {"registerApp|wx-1; " + request, request}) {
        phone.replies.clear();
        wxloginHelper::login(phone.done);
        CHECK(phone.asked() == asked);
        phone.says("onLoginFail|-4");
        phone.expectsFailure("onLoginFail|-4");
        // The success follows the failure without a new login in between, and must still arrive.
        // Its code goes to the caller but may not be logged.
        phone.says("onLoginSuc|0|secret-19|0000|zh|CN");
        REQUIRE(phone.replies.size() == 1);
        CHECK(listed(phone.replies[0].record) == "code=secret-19 state=0000 wxAppId=wx-1 ");
    }
    phone.use("WXSHARE");
    // The thumbnail is the whole picture, marked by -1 for width and height. The part to cut is
    // given by its edges and sent as a size: from 10 to 110 is 100, from 20 to 80 is 60.
    const std::string picture = "sendImage|/a.jpeg|timeline|0|0|-1|-1|10|20|100|60";
    int failures = 0;
    const auto share = [&] {
        wxshareHelper::sendImage("/a.jpeg", {10, 20, 110, 80}, wxshareHelper::Scene::timeline,
                                 [&] { ++failures; });
        phone.app.run(1);
    };
    for (const std::string& asked : {"initSDK|wx-2; " + picture, picture}) {
        share();
        CHECK(phone.asked() == asked);
    }
    CHECK(failures == 0);
    // Without a scene, the picture goes to the session.
    wxshareHelper::sendSimpleImage("/a.jpeg");
    wxshareHelper::sendImageWithScissor("/a.jpeg", {10, 20, 110, 80});
    CHECK(phone.asked() == "sendImage|/a.jpeg|session; sendImage|/a.jpeg|session|10|20|100|60");
    // Where the service is absent, the callback for failures is the one sign the caller gets.
    config().platform = "iOS"; // without WeChat
    share();
    CHECK(failures == 1);
}

TEST_CASE("one reminder waits for the player, a day from now; tags take the place of those before") {
    const TestFolder folder;
    cache::setPath("");
    StorePhone phone;
    phone.use("JPUSH");
    // The old reminder is removed first in each case, so turning the option on again doesn't leave
    // two. The delay is 24 * 60 * 60 = 86400 seconds.
    for (const bool isWanted : {true, false, true}) {
        cache::saveValueWithKey("option", "notification", isWanted);
        pushManager::refreshLoginNotification();
        CHECK(pushManager::isPushStopped() != isWanted);
        CHECK(phone.asked() == (isWanted ? "removeLocalNotification|10001; resumePush; "
                                           "addLocalNotification|10001|${PUSH_COME_BACK}||86400"
                                         : "removeLocalNotification|10001; stopPush"));
    }
    pushManager::onUpdateTags({"LEAGUE", "VIP"});
    // Old tags go first, and nothing takes effect before the closing setTags.
    CHECK(phone.asked() == "removeAllTags; addTag|LEAGUE; addTag|VIP; setTags");
    pushManager::setOnline();
    CHECK(phone.asked() == "addTag|ONLINE");
    CHECK(pushManager::getRegistrationID() == "phone-1");
    config().platform = "iOS"; // which has no such service
    // Done twice to show that the warning is logged once: its first and last place in the log must
    // be the same.
    for (int i = 0; i < 2; ++i) pushManager::refreshLoginNotification();
    CHECK(phone.asked().empty());
    CHECK(pushManager::isPushStopped());
    const std::string& log = phone.reader->text;
    CHECK(log.find("Cannot find push API") != log.npos);
    CHECK(log.find("Cannot find push API") == log.rfind("Cannot find push API"));
}

TEST_CASE("the game's service keeps the chips and the achievements where a build has it") {
    StorePhone phone;
    phone.use("GOOGLEPLAY");
    Logic_gameservice::submitChipLeaderboardScore(1); // the build has no such board
    CHECK(phone.asked().empty());
    config().chipLeaderboard = "richest";
    // This score doesn't fit in 32 bits and must arrive with all of its digits.
    Logic_gameservice::submitChipLeaderboardScore(12345678901);
    Logic_gameservice::showChipLeaderboard();
    Logic_achievement::showAchievements();
    CHECK(phone.asked() == "submitScore|richest|12345678901; showLeaderboard|richest; showAchievement");
    Logic_gameservice::submitLeaderboardScore("longest", 7);
    Logic_gameservice::showLeaderboard("longest");
    CHECK(phone.asked() == "submitScore|longest|7; showLeaderboard|longest");
    config().platform = "iOS";
    Logic_gameservice::showChipLeaderboard();
    CHECK(phone.asked().empty());
    // The phone doesn't set this one back, and other tests would find a board that they don't
    // expect.
    config().chipLeaderboard.clear();
}
