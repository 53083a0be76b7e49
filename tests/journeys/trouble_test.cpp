// What can go wrong before the game begins, as players meet it: they read what is the matter, and get on.
#include "engine/io/files.h"
#include "framework/log/log_manager.h"
#include "game/base/stores.h"
#include "server/game/command.h"
#include "tests/journeys/journey.h"
#include "tests/journeys/web_server.h"

namespace {
// The toast's words, and whether the next tap of "start" leads in.
bool getsInAfter(Journey& player, const char* text, const std::string& picture) {
    // The scripted answers must be set before the call, for this tap is the one that meets them.
    // The toast is read at once and its result kept, as it may be gone after the waits. Then the
    // script is cleared, so that the second tap gets the server's own answer.
    player.tap("btn_luncher_startGame");
    const bool isTold = player.textOf("txt_pushTips_content") == format(text, {});
    player.wait(0.3);
    player.shoot(picture);
    player.server->scripted.clear();
    player.wait(4);
    player.tap("btn_luncher_startGame");
    return isTold && player.awaits("btn_createName_start");
}

// On a phone whose store lets players in, and which takes guests, too.
struct GuestBesideStore : Journey {
    GuestBesideStore() : Journey("GOOGLEPLAY") {
        ServerSettings settings;
        settings.trustStores = true;
        serve(settings);
        program->bridge.sdks = {"GOOGLEPLAY"};
        // The store answers in two steps: the call itself returns nothing, and the result comes
        // later through the object that the game passed along. Keeping these objects lets a test
        // answer whenever it likes, even too late.
        program->bridge.answers["GOOGLEPLAY"]["login"] = [this](const HostValues& values) {
            windows.push_back(values[0].object());
            return HostValue();
        };
        // Server, SDK and its answer are all in place before the game starts.
        start();
        closeNews();
    }
    std::vector<HostObjectPtr> windows; // that the store has opened
};
} // namespace

TEST_CASE("a busy server isn't a wrong password: the login waits for the next try") {
    const Value busy = failed(errors::tooMuch);
    SUBCASE("an account") {
        Journey player("LOGIN");
        player.closeNews();
        player.tap("btn_launcher_login_COOLPAD_2_2");
        player.wait(1);
        player.type("nod_launcherLogin_account_input", "otto");
        player.type("nod_launcherLogin_account_code_input", "sesame");
        player.tap("btn_launcher_register_confirm");
        // Both requests get the same answer, so the login is refused as busy whichever of them the
        // tap on "start" sends.
        player.server->scripted = {{"user.loginUserPass", busy}, {"user.register", busy}};
        CHECK(getsInAfter(player, "${LOGIN_FAILED}", "busy_account"));
    }
    SUBCASE("a guest who comes back, and is the same one") {
        Journey player;
        player.enter();
        REQUIRE(player.awaits("btn_createName_start"));
        // The uid is kept from before the restart. If the busy answer made the game drop its guest
        // and take a new one, the last check would see another uid.
        const std::string uid = userInfo().getUid();
        player.start();
        player.closeNews();
        player.server->scripted = {{"user.relogin", busy}};
        CHECK(getsInAfter(player, "${LOGIN_FAILED}", "busy_guest"));
        CHECK(userInfo().getUid() == uid);
    }
}

TEST_CASE("a guest whom the server doesn't know any more is told so, and can begin anew") {
    Journey player;
    player.enter();
    REQUIRE(player.awaits("btn_createName_start"));
    player.start();
    player.closeNews();
    // Unlike the busy server above, this answer means that trying again is no use: another text is
    // due, and the way on leads through logging out.
    player.server->scripted = {{"user.relogin", failed(errors::wrongLogin)}};
    player.tap("btn_luncher_startGame");
    CHECK(player.textOf("txt_pushTips_content") == format("${LOGIN_UNKNOWN}", {}));
    player.wait(0.3);
    player.shoot("unknown_guest");
    // The answer has to be ready before the tap that brings the question. It is filed under the
    // finished text, hence the replacing of the key.
    player.phone.answers[textkeys::replace("${ACCOUNT_LOGOUT}")] = 0;
    player.wait(4);
    player.tap("btn_luncher_startGame_logout");
    player.tap("btn_launcher_login_GUEST");
    player.tap("btn_luncher_startGame");
    CHECK(player.awaits("btn_createName_start"));
}

TEST_CASE("a store's window that nobody waits for any more answers what it will: the guest plays on") {
    GuestBesideStore player;
    player.tap("btn_launcher_GOOGLEPLAY");
    player.tap("btn_launcher_GUEST");
    player.tap("btn_luncher_startGame");
    REQUIRE(player.awaits("btn_createName_start"));
    const std::string uid = userInfo().getUid();
    // The window belongs to the first tap, which the guest login has overtaken. It reports success
    // twice, under two names, and neither time may the guest lose the screen or a store's player
    // be noted.
    for (const char* name : {"g-1", "g-2"}) {
        player.windows.at(0)->call("onLoginSuccess", {name, "a token"});
        player.wait(1);
        CHECK(player.sees("btn_createName_start"));
        CHECK(storePlayer().isNothing());
    }
    evStoreLeft()(); // and should a store ever say so: the guest's only key stays
    player.closeNews();
    player.tap("btn_luncher_startGame");
    REQUIRE(player.awaits("btn_createName_start"));
    CHECK(userInfo().getUid() == uid);
}

TEST_CASE("a store's SDK that breaks down leaves another way in, and the way out") {
    GuestBesideStore player;
    const auto breaks = [](const HostValues&) { return HostValue::broken(); };
    // Takes the place of the answer that GuestBesideStore has set, before the button is tapped for
    // the first time.
    player.program->bridge.answers["GOOGLEPLAY"]["login"] = breaks;
    player.tap("btn_launcher_GOOGLEPLAY");
    CHECK(player.textOf("txt_pushTips_content") == format("${LOGIN_NOT_HERE}", {}));
    player.wait(0.3);
    player.shoot("store_broken");
    player.tap("btn_launcher_GUEST");
    player.tap("btn_luncher_startGame");
    CHECK(player.awaits("btn_createName_start"));

    // From here on it is about leaving: the store is another one, and its exit breaks down. The
    // key for going back must then bring up the game's own question.
    config().platform = "Android";
    config().CHANNAL = "OPPO";
    player.program->bridge.sdks = {"OPPO"};
    player.program->bridge.answers["OPPO"]["exit"] = breaks;
    SDL_Event event{};
    event.key.keysym.sym = SDLK_AC_BACK;
    // SDL_Event is a union that begins with its type, so the key's symbol set above outlasts the
    // change of type. SDL copies the event as it is pushed, so one variable serves for both.
    for (const SDL_EventType type : {SDL_KEYDOWN, SDL_KEYUP}) {
        event.type = type;
        SDL_PushEvent(&event);
    }
    player.program->host.step(Journey::aFrame());
    player.wait(0.5);
    CHECK(player.wasAsked("${QUIT_GAME}"));
}

TEST_CASE("the log of whoever plays after a tester stays on the phone") {
    Journey player("MZ");
    // Platform and SDK are set before start(), so that the game comes up as on a phone with this
    // store.
    const auto start = [&] {
        ServerSettings settings;
        settings.trustStores = true;
        player.serve(settings);
        config().platform = "Android";
        player.program->bridge.sdks = {"MZ"};
        player.start();
        player.closeNews();
    };
    HostObjectPtr window;
    player.program->bridge.answers["MZ"]["login"] = [&](const HostValues& values) {
        window = values[0].object();
        return HostValue();
    };
    files::makeFolder("data://cache/launcher");
    // The address has to be on the phone before start(). Its host is the name under which the
    // WebServer below stands.
    REQUIRE(files::write("data://cache/launcher/addresses.scr", R"({collector = "http://collector/log"})") ==
            "");
    start();
    WebServer collector("collector");
    // One visit from login to log: the server is told what to say about this player, the store
    // reports success, and an error line is printed only once the player is in. The 70 seconds
    // leave time for the log to be sent.
    const auto comes = [&](const char* uid, bool isTester) {
        player.server->scripted["user.isInnerUser"] = withData(Value::of({{"isInnerUser", isTester}}));
        player.tap("btn_launcher_login_MZ");
        window->call("onLoginSuccess", {"1", uid, "a session", uid});
        player.tap("btn_luncher_startGame");
        REQUIRE(player.awaits("btn_createName_start"));
        print(Category::LOGIC, Level::ERROR, "somebody's line");
        player.wait(70);
    };
    comes("tester", true);
    CHECK(collector.asked != "");
    window->call("onLogout", {"4"});
    player.closeNews();
    player.wait(70);
    // Cleared only after another 70 seconds, so that what was still on its way from the tester
    // isn't held against the next player.
    collector.asked.clear();
    comes("player", false);
    CHECK(collector.asked == "");
    config().platform = "win32";
}
