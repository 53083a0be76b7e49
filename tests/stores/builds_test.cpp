// Each store's build of the game, on a phone whose host application is Java.
#include "engine/core/number.h"
#include "engine/host/jni/jni_bridge.h"
#include "game/base/stores.h"
#include "game/launcher/login_types.h"
#include "game/session/net_payments.h"
#include "server/game/orders.h"
#include "tests/journeys/journey.h"
#include "tests/stores/cases.h"
#include "tests/support/java.h"
#include "tests/support/log_text.h"

#include <sstream>

TEST_CASE("in every store's build its login leads into the game, and its payment brings what was bought") {
    Journey player;
    ServerSettings settings;
    settings.trustStores = settings.playMoney = true;
    player.serve(settings);
    // Faults of the bridge are gathered over all builds and checked at the end.
    std::vector<std::string> faults;
    JniBridge bridge(player.program->app, java(), loader(),
                     [&](const std::string& fault) { faults.push_back(fault); });
    const HostObjectPtr activity =
        bridge.bind("com.tarbello.dravikgame.DravikGame")->call("getActivity").object();
    config().platform = "Android";
    const auto log = std::make_shared<LogText>();
    player.program->log.addAppender(log, "log", true);
    int builds = 0;
    for (const StoreCase& one : storeCases) {
        const std::string tag = one.tag;
        // Two SDKs live in a build that goes by another name. For the rest, the tag is the
        // channel.
        const std::string channel = tag == "TOLVANISDK" ? "TOLVANI" : tag == "FACEBOOK" ? "GOOGLEPLAY" : tag;
        // The button's name is the selector up to its ending: btn_x_evTapped gives btn_x.
        std::string button;
        for (const LoginButtons::Button& known : loginButtons(channel).buttons)
            if (known.type == tag) button = known.selector.substr(0, known.selector.find("_evTapped"));
        // A store without a login button in its channel is passed over. The count at the end
        // notices if that happens to more of them than it should.
        if (button.empty()) continue;
        ++builds;
        CAPTURE(tag);
        config().CHANNAL = config().CHANNAL_SDK = channel;
        cache::setPath("");
        // Clears the login that the build before has left, so that this one begins at the login
        // again.
        cache::saveData("loginInfo", Value::of());
        player.start();
        // This is the Java side of the SDK. Its says() plays an answer of the store, so it has to
        // come after the tap that asks for one.
        const HostObjectPtr sdk = activity->call("getSdkHelper", {tag}).object();
        if (channel == "TOLVANI") CHECK(sdk->call("says", {"onInitSuccess"}).value().truth());
        player.closeNews();
        player.tap(button);
        CHECK(sdk->call("says", {one.login}).value().truth());
        player.tap("btn_luncher_startGame");
        REQUIRE(player.awaits("btn_createName_start"));
        player.wait(1);
        player.type("nod_createName_name", one.tag); // two may be proposed the same name
        player.tap("btn_createName_start");
        CHECK(player.awaits("nod_guide_finger"));
        // The file must name the store that was used, but keep nothing of the secret that the
        // store's answer contained.
        std::stringstream kept;
        kept << std::ifstream(player.data.path + "/loginInfo.scr").rdbuf();
        CHECK(kept.str().find(tag) != std::string::npos);
        CHECK(kept.str().find("secret") == std::string::npos);

        if (!one.pay) continue;
        // Answers are appended, so a second one would show as a longer text in the check below.
        std::string told;
        net<Net_payments>().payBy(channel, "16302013", [&](const Value& error, const Value& order) {
            told += error.truth() ? "refused " + written(error) : order["rechargeID"].text();
        });
        player.wait(1);
        const std::string uid = userInfo().getUid();
        const Value orders = player.server->players.find(uid)->part("orders");
        // Stops here if no order was made, because back() needs at least one field.
        REQUIRE(!orders.table()->fields().empty());
        // The server counts the order as paid before the SDK reports to the game. The callback is
        // due after both.
        CHECK(orderPaid(*player.server, uid, orders.table()->fields().back().key.text()));
        CHECK(sdk->call("says", {one.paid}).value().truth());
        player.wait(1);
        CHECK(told == "16302013");
    }
    CHECK(builds == 15);
    // Shows that logins did reach the log, without which finding no secret in it would prove
    // nothing.
    CHECK(log->text.find("user.sdkLogin") != log->text.npos);
    const size_t told = log->text.find("secret");
    // When there is one, the message shows the log around it, from up to 200 characters before.
    CHECK_MESSAGE(told == log->text.npos, log->text.substr(told - std::min<size_t>(told, 200), 300));
    for (const std::string& fault : faults) CHECK(fault == "");
}
