/*
 * Plays the launcher by touches, from the news through the choice of a login to the start button,
 * and on into the game. A new player who has come in is known by btn_createName_start, a grown one
 * by btn_mainui_cue. The phone's saved loginInfo links one start() to the next, so many cases
 * start twice and compare the uid. Stores and SDKs are played by answers set on program->bridge,
 * which have to be there before the start that uses them. The disk's space and config() are shared
 * by the whole program, so a case that fills the disk has to give the room back.
 */
#include "engine/io/files.h"
#include "framework/touch/tree.h"
#include "game/base/net_login.h"
#include "game/base/net_manager.h"
#include "game/launcher/login_types.h"
#include "game/session/user_info.h"
#include "server/game/keys.h"
#include "tests/journeys/journey.h"
#include "tests/support/log_text.h"

#include <sstream>

namespace {
// A list with one notice, in the form that the server hands out. The time is plain text and isn't
// compared with any clock here.
Value news(const char* title, const std::string& content) {
    return Value::list({Value::of({{"notice", Value::of({{"title", title}, {"content", content}})},
                                   {"postedBy", "The house"},
                                   {"time", "22.12."}})});
}

// This fills in the account and confirms it, no more. The server judges the password once the
// start button is tapped, so callers tap that themselves.
void logIn(Journey& player, const char* account, const char* password) {
    player.tap("btn_launcher_login_COOLPAD_2_2");
    player.wait(1);
    player.type("nod_launcherLogin_account_input", account);
    player.type("nod_launcherLogin_account_code_input", password);
    player.shoot("account_typed");
    player.tap("btn_launcher_register_confirm");
}
} // namespace

TEST_CASE("an account is made by its first login, and its password counts from then on") {
    Journey player("LOGIN");
    player.server->notices = news("Open tonight", "The lamps are lit.");
    player.awaits("btn_luncherNotice_confirm");
    player.wait(1);
    player.shoot("news");
    CHECK(player.textOf("txt_luncherNotice_notice_title") == "Open tonight");
    player.tap("btn_luncherNotice_confirm");
    logIn(player, "otto", "sesame");
    player.tap("btn_luncher_startGame");
    REQUIRE(player.awaits("btn_createName_start"));

    // The digest is kept, never the password; nothing but the uid in the player's own folder.
    CHECK(cache::getData("user")["sid"].isNothing());
    // The path points to the player's own folder after the login; the empty one leads back to the
    // common folder, where loginInfo lies.
    cache::setPath("");
    const Value record = cache::getData("loginInfo");
    CHECK(record["userName"].text() == "otto");
    // The six letters of the password can't be 40 characters long, so what is kept is the digest.
    CHECK(record["password"].text().size() == 40);

    player.start();
    player.closeNews();
    REQUIRE(player.awaits("btn_luncher_startGame"));
    player.wait(1);
    player.shoot("known");
    // The saved login puts the start button there at once, so it has to be given up before another
    // password can be typed.
    player.tap("btn_luncher_startGame_logout");
    logIn(player, "otto", "wrong");
    player.tap("btn_luncher_startGame");
    // A wrong password leads back to the choice of logins and not into the game.
    CHECK(player.awaits("btn_launcher_login_COOLPAD_2_2"));
    player.wait(0.5);
    player.shoot("wrong_password");
    player.wait(4);
    logIn(player, "otto", "sesame");
    player.tap("btn_luncher_startGame");
    CHECK(player.awaits("btn_createName_start"));
}

TEST_CASE("who has a password wrong too often reads so, and comes in a moment later") {
    Journey player("LOGIN");
    player.closeNews();
    logIn(player, "otto", "sesame");
    player.tap("btn_luncher_startGame");
    REQUIRE(player.awaits("btn_createName_start"));
    player.start();
    player.closeNews();
    player.tap("btn_luncher_startGame_logout");
    // One wrong login, from giving up the one before to the tip that answers it. It needs the
    // start button to be on the screen, as each failed try must leave it.
    const auto told = [&] {
        logIn(player, "otto", "wrong");
        player.tap("btn_luncher_startGame");
        player.wait(0.5); // the tip before may still be there
        return player.textOf("txt_pushTips_content");
    };
    // It counts the tries that get the ordinary tip. The bound of 20 keeps the loop from running
    // on if no limit ever answers.
    int mistakes = 0;
    while (told() == format("${LOGIN_WRONG}", {}) && mistakes < 20) ++mistakes;
    CHECK(mistakes >= 5);
    CHECK(player.textOf("txt_pushTips_content") == format("${SERVERERRORCODETIPS_1011_1}", {}));
    player.shoot("wrong_too_often");
    // The stop has run out by then, and the right password must work again although it was refused
    // to nobody but wrong ones.
    player.wait(16);
    player.tap("btn_luncher_startGame_logout");
    logIn(player, "otto", "sesame");
    player.tap("btn_luncher_startGame");
    CHECK(player.awaits("btn_createName_start"));
}

TEST_CASE("a blank behind an account makes no second one, and lets the owner of an old one in") {
    Journey player("LOGIN");
    // Each call starts the game anew and gives up a login that is still saved, so the account
    // typed decides who comes in. The uid it returns tells whether two spellings lead to one
    // player.
    const auto comeIn = [&](const char* account) {
        player.start();
        player.closeNews();
        if (player.sees("btn_luncher_startGame")) player.tap("btn_luncher_startGame_logout");
        logIn(player, account, "sesame");
        player.tap("btn_luncher_startGame");
        REQUIRE(player.awaits("btn_createName_start"));
        return userInfo().getUid();
    };
    const std::string otto = comeIn("otto ");
    CHECK(comeIn("otto") == otto);
    CHECK(comeIn(" otto\u3000") == otto);

    Players& players = player.server->players;
    const Player& old = players.create(false);
    // This account is written straight into the server's players with its blank. The digest is
    // made from the account as well as the password, so it has to be made with the same blank.
    players.setName(old, "account", "ida ");
    old.part("keys").set("password", keys::sealPassword(NetLogin::accountHash("ida ", "sesame")));
    CHECK(comeIn("ida ") == old.uid);
}

TEST_CASE("the agreement is read, scrolled and accepted") {
    Journey player;
    player.tap("btn_luncherNotice_confirm");
    // The box is ticked at first, so this tap takes the consent away, and the start button then
    // has to show the notice instead of going on.
    player.tap("ckb_launcher_login_agree");
    player.tap("btn_launcher_login_GUEST");
    player.tap("btn_luncher_startGame");
    player.wait(1);
    player.shoot("not_accepted");
    CHECK(player.sees("txt_luncher_startGame_notice"));
    player.tap("btn_luncher_startGame_agreement");
    player.wait(1);
    player.shoot("agreement");
    // Touches are given in points of the screen, so the middle of the content has to be converted
    // first.
    const Point middle = display().contentToScreen({display().getContentSize().width / 2, 320});
    player.touch(SDL_FINGERDOWN, middle);
    // Ten moves of 12 make 120 upwards, and the finger is lifted where the last one ended, so that
    // the lifting adds no jump.
    for (int i = 1; i <= 10; ++i) player.touch(SDL_FINGERMOTION, {middle.x, middle.y - 12.0 * i});
    player.touch(SDL_FINGERUP, {middle.x, middle.y - 120});
    player.wait(1);
    player.shoot("agreement_scrolled");
    player.tap("btn_luncherAgreement_confirm");
    player.wait(1);
    CHECK(!player.sees("btn_luncherAgreement_confirm"));

    // The tick given here takes the notice away, and the same button that was refused before now
    // leads in.
    player.tap("ckb_luncher_startGame");
    CHECK(!player.sees("txt_luncher_startGame_notice"));
    player.tap("btn_luncher_startGame");
    CHECK(player.awaits("btn_createName_start"));
}

TEST_CASE("who can't come in is told why, and comes in when the server opens") {
    Journey player;
    // The status has to be set before the start, as the launcher asks for it on its way up.
    player.server->status = "closed";
    player.start();
    REQUIRE(player.awaits("btn_luncherNotice_confirm"));
    player.wait(1);
    player.shoot("closed");
    player.tap("btn_luncherNotice_confirm");
    // The phone counts the wish to quit but doesn't end the game, which is why the case can go on
    // with it.
    CHECK(player.phone.quits == 1);

    player.server->status = "online";
    // The cut makes the phone connect anew, and so hear that the server is open.
    player.network->cut();
    player.wait(2);
    player.enter();
    CHECK(player.awaits("btn_createName_start"));
}

TEST_CASE("another device takes the player's place") {
    Journey player;
    player.enter();
    REQUIRE(player.awaits("btn_createName_start"));
    // Here the server tells the phone outright. The subcase below reaches the same end without a
    // message.
    SUBCASE("") {
        player.server->push(userInfo().getUid(), "kick", {});
    }
    SUBCASE("while this one has no line") {
        // A new key on the server makes the one on the phone worthless. The phone finds out as it
        // connects again after the cut.
        player.server->players.newKey(player.kept(), "sid");
        player.network->cut();
    }
    player.wait(5);
    // One question and no more, and the phone must not connect again by itself: two devices would
    // otherwise keep pushing each other out.
    CHECK(player.phone.asked.size() == 1);
    CHECK(player.wasAsked("${LOGGED_IN_ELSEWHERE}"));
    CHECK(!netManager().isConnected());
}

TEST_CASE("a tunnel is shown while it lasts, and forgotten behind it") {
    Journey player;
    player.enter();
    REQUIRE(player.awaits("btn_createName_start"));
    player.wait(1);
    // The silence begins before the name is sent, so it is this request that hangs in the tunnel.
    player.network->weather.silent = true;
    player.type("nod_createName_name", "Otto");
    player.tap("btn_createName_start");
    player.wait(8);
    player.shoot("tunnel");
    // The touches are locked while the answer is awaited, so the name can't be sent a second time.
    CHECK(ui::touches().isLocked());
    player.wait(20);
    player.network->weather.silent = false;
    // The name gets through after 8 + 20 = 28 seconds of silence without another tap, and the
    // player was asked nothing meanwhile.
    CHECK(player.awaits("nod_guide_finger", 60));
    CHECK(player.phone.asked.empty());
}

TEST_CASE("while the server is silent, nothing that is open looks as if it could be touched") {
    Journey player;
    REQUIRE(player.awaits("btn_luncherNotice_confirm"));
    player.network->weather.silent = true;
    player.wait(15);
    player.shoot("silent_news");
    CHECK(ui::touches().isLocked());
    CHECK(player.sees("txt_connect"));
    // The last stage is the topmost. The sign of waiting has to lie there, above the news that was
    // already open.
    CHECK(display().getStages().back() == GDirector().getStage("globalDialog"));
    player.network->weather.silent = false;
    player.wait(30);
    player.tap("btn_luncherNotice_confirm");
    CHECK(player.awaits("btn_launcher_login_GUEST"));
}

TEST_CASE("who puts the game away to switch the network on comes in") {
    Journey player;
    player.network->weather.silent = true;
    player.start();
    player.wait(80);
    player.network->weather.silent = false;
    // Putting the game away and coming back is what makes it try again. No question may be left
    // from the 80 seconds without an answer.
    player.sleep(60);
    CHECK(player.awaits("btn_luncherNotice_confirm"));
    CHECK(player.phone.asked.empty());
}

TEST_CASE("an account needs a name and a password") {
    Journey player("LOGIN");
    player.tap("btn_luncherNotice_confirm");
    // First the account is missing, then the password; each must bring a tip and leave the player
    // at the login.
    for (const auto& [account, password] : {std::pair("", "sesame"), std::pair("otto", "")}) {
        logIn(player, account, password);
        player.wait(1);
        CHECK(player.sees("txt_pushTips_content"));
        // The tip has to be gone before the next round, or it would pass for the answer to that
        // one.
        player.wait(4);
    }
    CHECK(player.sees("btn_launcher_login_COOLPAD_2_2"));
}

TEST_CASE("a phone with an old package is sent to its store") {
    Journey player;
    config().platform = "Android";
    const Value newer = Value::of({{"major", 2}, {"minor", 0}, {"patch", 0}, {"build", 1}});
    // Both commands are answered by script: a version above the phone's own, and the page where
    // the new package is to be had.
    player.server->scripted = {
        {"conn.getClientVersion", Value::of({{"data", newer}})},
        {"conn.getDownloadUrl", Value::of({{"downloadUrl", "https://store.example/quorvel"}})}};
    player.start();
    REQUIRE(player.awaits("btn_update_go"));
    player.wait(1);
    player.shoot("update");
    player.tap("btn_update_go");
    player.wait(0.5);
    // The phone notes the addresses it was to open, so the test can compare them without opening a
    // browser.
    CHECK(player.phone.opened == std::vector<std::string>{"https://store.example/quorvel"});
    // Only web pages are opened, whatever the server says.
    player.server->scripted["conn.getDownloadUrl"] = Value::of({{"downloadUrl", "file:///etc/passwd"}});
    player.tap("btn_update_go");
    player.wait(0.5);
    // Still one: the second address was not opened, and the player reads a tip instead.
    CHECK(player.phone.opened.size() == 1);
    CHECK(player.textOf("txt_pushTips_content") == format("${LAUNCHER_NO_DOWNLOAD}", {}));
    player.shoot("update_nowhere");
    player.tap("btn_update_exit");
    CHECK(player.phone.quits == 1);

    // Newer files come with the next start.
    config().NO_UPDATE = false;
    // This answer names newer files and no newer package, so another dialog comes. Its button ends
    // the game, the second quit in this case.
    player.server->scripted["conn.getClientVersion"] = Value::of({{"data", Value::of({{"res", "7"}})}});
    player.start();
    player.tap("btn_update_confirm");
    player.shoot("update_files");
    CHECK(player.phone.quits == 2);
    // The setting belongs to the whole program; left as it is, the cases that follow would look
    // for updates too.
    config().NO_UPDATE = true;
}

TEST_CASE("no secret is logged or uploaded, whichever way the player comes in") {
    Journey player("LOGIN");
    // The reader gathers what is logged from here on. It has to be added before the first login,
    // or that one's lines would be missed.
    const auto reader = std::make_shared<LogText>();
    player.program->log.addAppender(reader, "reader", true);
    // The digest counts as a secret like the password, since it is what the server compares. Each
    // login below adds the keys that it brings.
    std::vector<std::string> secrets = {"sesame", NetLogin::accountHash("otto", "sesame")};
    player.server->evSms.add([&](const std::string&, const std::string& code) { secrets.push_back(code); });

    player.tap("btn_luncherNotice_confirm");
    logIn(player, "otto", "sesame");
    player.tap("btn_luncher_startGame");
    REQUIRE(player.awaits("btn_createName_start"));
    secrets.push_back(netManager().sid);
    player.network->cut();
    player.wait(2);

    // Logs in once more by the given way and notes the new sid, token and authId. The old sid is
    // cleared first, so that what is noted comes from this login. It returns the reply, or an
    // empty table if there was none.
    const auto again = [&](const std::function<void(NetLogin::Callback)>& logsIn) {
        netManager().sid.clear();
        Value got;
        logsIn([&](const Value& error, const Value& reply) {
            CHECK(!error.truth());
            got = reply.isTable() ? reply : Value::of();
        });
        player.wait(1);
        secrets.push_back(netManager().sid);
        for (const char* key : {"token", "authId"})
            if (!got[key].isNothing()) secrets.push_back(got[key].text());
        return got;
    };
    const Value phone = Value::of({{"phoneNumber", "13800000000"}});
    NetLogin::requestSmsCode(phone, nullptr);
    player.wait(1);
    // The code is the latest secret because the listener above has just noted it. Nothing may log
    // in between the request and this line.
    phone.set("code", secrets.back());
    // The first login by message goes in with the code and brings an authId; with that in the
    // table, the next line tries the way of a phone that is already known.
    phone.set("authId", again([&](auto done) { NetLogin::smsLogin(phone, done); })["authId"]);
    again([&](auto done) { NetLogin::smsLogin(phone, done); });
    const Value guest = again([](auto done) { NetLogin::login(done); });
    guest.set("loginType", "GUEST");
    // The last login finds the guest's record on the phone, so it takes the way of a guest who
    // returns and not of a new one.
    cache::saveData("loginInfo", guest);
    again([](auto done) { NetLogin::login(done); });

    // A list that was hardly filled would let the loop below pass without having looked for much.
    CHECK(secrets.size() > 8);
    // The log must really hold the requests; an empty one would contain no secrets either.
    CHECK(reader->text.find("user.sendUidSmsLogin") != std::string::npos);
    for (const std::string& secret : secrets) {
        // A very short text could turn up in the log by chance, and an empty one is found in any
        // text.
        REQUIRE(secret.size() > 5);
        const size_t at = reader->text.find(secret);
        // A failure shows 160 characters, beginning at most 80 before the find, so that the guilty
        // line can be recognised.
        CHECK_MESSAGE(at == std::string::npos,
                      reader->text.substr(at == std::string::npos ? 0 : at - std::min<size_t>(at, 80), 160));
    }
}

TEST_CASE("a store's login lets its player in, now and the next time") {
    Journey player("GOOGLEPLAY");
    ServerSettings settings;
    settings.trustStores = true;
    player.serve(settings);
    player.start();
    player.closeNews();
    player.wait(1);
    player.shoot("stores");
    player.tap("btn_launcher_FACEBOOK"); // which this build lacks
    player.wait(1);
    player.shoot("store_missing");
    CHECK(player.sees("btn_launcher_FACEBOOK"));

    int logins = 0;
    player.program->bridge.sdks = {"GOOGLEPLAY"};
    // This store answers at once, within the call itself. The login has to cope with that as well
    // as with a late answer.
    player.program->bridge.answers["GOOGLEPLAY"]["login"] = [&](const HostValues& values) {
        ++logins;
        values[0].object()->call("onLoginSuccess", {"g-77", "a token"});
        return HostValue();
    };
    player.tap("btn_launcher_GOOGLEPLAY");
    player.tap("btn_luncher_startGame");
    REQUIRE(player.awaits("btn_createName_start"));
    const std::string uid = userInfo().getUid();

    player.start();
    player.enter();
    REQUIRE(player.awaits("btn_createName_start"));
    // The second start has asked the store again, and the same store account has led to the same
    // player.
    CHECK(logins == 2);
    CHECK(userInfo().getUid() == uid);
}

namespace {
// A phone on which the store MZ logs the player in, as the test wants it.
struct StorePlayer : Journey {
    // The server is replaced and the store's answers are set before start(), since the launcher
    // looks for its stores as it starts. The store answers nothing by itself: each login leaves
    // its listener in windows.
    StorePlayer() : Journey("MZ") {
        ServerSettings settings;
        settings.trustStores = true;
        serve(settings);
        program->bridge.sdks = {"MZ"};
        program->bridge.answers["MZ"]["login"] = [this](const HostValues& values) {
            windows.push_back(values[0].object());
            return HostValue();
        };
        start();
        closeNews();
    }
    // Only what the next start needs is on the phone.
    void checkFile() {
        // The file is read raw, as it lies on the disk. Finding the store's name proves that there
        // was something to read; an absent file would lack the token too.
        std::stringstream whole;
        whole << std::ifstream(data.path + "/loginInfo.scr").rdbuf();
        CHECK(whole.str().find("MZ") != std::string::npos);
        CHECK(whole.str().find("s3cr3t") == std::string::npos);
    }
    // A window's number is its place in the order of opening, from 0. at() throws if the store was
    // not asked that often. It is the same account m-1 each time.
    void logIn(size_t window) { windows.at(window)->call("onLoginSuccess", {"1", "m-1", "s3cr3t", "Max"}); }

    // The listeners are kept after they have answered, so that a test can let an old window speak
    // again.
    std::vector<HostObjectPtr> windows; // that the store has opened
};
} // namespace

TEST_CASE("a store's login counts however late it comes; its other windows only say who has left") {
    StorePlayer player;
    player.tap("btn_launcher_login_MZ");
    player.wait(100); // the player types
    CHECK(player.sees("btn_launcher_login_MZ"));
    // Now two windows are open. The answer of the first still counts, and the exit from the second
    // must not undo it.
    player.tap("btn_launcher_login_MZ"); // and has another look
    player.logIn(0);
    player.wait(0.1);
    REQUIRE(player.sees("btn_luncher_startGame"));
    player.windows.at(1)->call("onLoginExit", {"3"});
    player.checkFile();
    player.tap("btn_luncher_startGame");
    REQUIRE(player.awaits("btn_createName_start"));
    player.checkFile();

    // The next start asks the store by itself, for so long; the buttons are there before it answers.
    player.start();
    player.wait(5);
    // Two windows are from before, and the third was opened by the start itself, without a tap.
    REQUIRE(player.windows.size() == 3);
    CHECK_FALSE(player.sees("btn_launcher_login_MZ"));
    // After 20 seconds in all the buttons are there, although the store is still silent.
    player.wait(15);
    // This opens a fourth window, number 3, but the answer comes from number 2, the one that the
    // start had opened.
    player.tap("btn_launcher_login_MZ");
    player.logIn(2);
    player.tap("btn_luncher_startGame");
    REQUIRE(player.awaits("btn_createName_start"));

    // The window that was opened meanwhile lets another player in.
    player.windows.at(3)->call("onLoginSuccess", {"1", "m-2", "s3cr3t", "Mia"});
    // Another account has come in through the last window, so the game of the first player ends
    // and the choice of logins is back.
    player.wait(1);
    player.closeNews();
    CHECK(player.sees("btn_launcher_login_MZ"));
}

TEST_CASE("whoever logs out in the store's own window is asked anew who plays") {
    StorePlayer player;
    player.tap("btn_launcher_login_MZ");
    player.logIn(0);
    player.tap("btn_luncher_startGame");
    player.tap("btn_createName_start");
    player.leaveLesson();
    // The store reports through the window of the login, long after that has done its work, while
    // the player is in the lobby.
    player.windows[0]->call("onLogout", {"4"});
    player.closeNews();
    player.shoot("store_left");
    REQUIRE(player.sees("btn_launcher_login_MZ"));
    CHECK_FALSE(player.sees("btn_mainui_cue"));
    // The store must not be asked again by itself: whoever has just left would be logged in anew
    // without having chosen it.
    CHECK(player.windows.size() == 1);
    player.tap("btn_launcher_login_MZ");
    player.logIn(1);
    player.tap("btn_luncher_startGame");
    REQUIRE(player.awaits("btn_mainui_cue", 20));

    // The same with a dialog open, and in the middle of a stroke.
    openDialog("Dialog_playerInfo");
    player.wait(1);
    // Each login has a window of its own, so the logout has to come through the latest: number 1
    // here, number 2 at the table.
    player.windows[1]->call("onLogout", {"4"});
    player.closeNews();
    player.tap("btn_launcher_login_MZ");
    player.logIn(2);
    player.tap("btn_luncher_startGame");
    REQUIRE(player.awaits("btn_mainui_cue", 20));
    leaveFor("masterKBall", {"10806001"});
    REQUIRE(player.awaits("cut_powerBar_cue"));
    player.wait(3);
    player.pull(0.8);
    // The balls are still rolling after 0.2 seconds, and the scene has to be left in the midst of
    // that.
    player.wait(0.2);
    player.windows[2]->call("onLogout", {"4"});
    player.closeNews();
    CHECK(player.sees("btn_launcher_login_MZ"));
}

TEST_CASE("the maker's own store begins before the game does; when it can't, the player is told") {
    Journey player("TOLVANI");
    config().platform = "Android";
    RecordingHost& host = player.program->bridge;
    host.sdks = {"TOLVANISDK"};
    host.subChannel = "2";
    // The arguments of init are kept, so that the test can answer through the fourth of them when
    // it likes.
    HostValues asked;
    host.answers["TOLVANISDK"]["init"] = [&](const HostValues& values) {
        asked = values;
        return HostValue();
    };
    constexpr const char* button = "btn_launcher_login_tolvani_account_4";
    player.start();
    player.wait(15);
    REQUIRE(asked.size() == 4);
    CHECK(asked[2].value() == "100291002");
    // Nothing may be on the display before the store has begun.
    CHECK(display().getStages().empty());
    asked[3].object()->call("onInitSuccess");
    player.closeNews();
    player.shoot("tolvani");
    CHECK(player.sees(button));

    // This start calls init again and replaces the listener in asked. As nobody answers it, the
    // phone gives up waiting and asks the player.
    player.start(); // and now it is silent
    player.wait(25);
    REQUIRE(player.wasAsked("${SDK_FAILED}"));
    // The question already stands, so an answer that comes now must not start the launcher behind
    // it.
    asked[3].object()->call("onInitSuccess"); // too late
    player.wait(5);
    CHECK_FALSE(player.sees(button));
    // The first choice, number 0, ends the game.
    player.phone.asked.back().answered(0);
    CHECK(player.phone.quits == 1);
}

TEST_CASE("the login of a store that this build is without is none") {
    StorePlayer player;
    // The record names a store that isn't among the phone's SDKs. The launcher must offer its
    // buttons instead of a start that can't succeed.
    cache::saveData("loginInfo", Value::of({{"loginType", "HUAWEI"}}));
    player.start();
    player.closeNews();
    CHECK(player.sees("btn_launcher_login_MZ"));
    CHECK_FALSE(player.sees("btn_luncher_startGame"));
}

TEST_CASE("WeChat is asked once; a lost line keeps its login, and only the server's refusal ends it") {
    Journey player("APPSTORE");
    ServerSettings settings;
    settings.trustStores = true;
    player.serve(settings);
    config().platform = "iOS";
    // The code is what WeChat answers next. -2 means called off and 0 granted, and the answer
    // reads the variable at each call, so the test changes it on the way.
    int asked = 0, code = -2;
    bool isInstalled = false;
    auto& wechat = player.program->bridge.answers["wxsdk"];
    wechat["isInstall"] = [&](const HostValues&) { return HostValue(isInstalled); };
    wechat["isSupport"] = [](const HostValues&) { return HostValue(true); };
    wechat["sendReq"] = [&](const HostValues& values) {
        ++asked;
        values.back().object()->call("onResp", {code, "s3cr3t", "0000"});
        return HostValue();
    };
    player.start();
    player.closeNews();
    const auto logIn = [&] {
        player.tap("btn_launcher_login_appStore_WECHAT");
        player.wait(5);
        return player.sees("btn_luncher_startGame");
    };
    // WeChat isn't installed, so the player is told, and sendReq isn't reached.
    CHECK_FALSE(logIn());
    CHECK(player.wasAsked("${WECHAT_MISSING}"));
    isInstalled = true;
    CHECK_FALSE(logIn()); // called off
    code = 0;
    CHECK(logIn());
    player.tap("btn_luncher_startGame");
    REQUIRE(player.awaits("btn_createName_start"));
    const std::string uid = userInfo().getUid();

    player.start();
    // A minute of silence during the start. The saved login has to outlast it, and to come in
    // without WeChat being asked.
    player.network->weather.silent = true;
    player.wait(60);
    player.network->weather.silent = false;
    player.enter();
    REQUIRE(player.awaits("btn_createName_start", 30));
    CHECK(userInfo().getUid() == uid);
    // One request was called off and one granted. The missing app and the second start have added
    // none.
    CHECK(asked == 2);

    // Without WeChat it waits on the phone.
    isInstalled = false;
    player.start();
    player.closeNews();
    CHECK(player.sees("btn_launcher_login_appStore_WECHAT"));
    // The record has stayed on the phone meanwhile, as it is read and altered just below.
    isInstalled = true;

    cache::setPath("");
    const Value record = cache::getData("loginInfo");
    // A token that the server doesn't know brings a true refusal. The buttons come back, and the
    // token is taken off the phone.
    record.set("refreshToken", "of somebody else");
    cache::saveData("loginInfo", record);
    player.start();
    player.closeNews();
    CHECK(player.sees("btn_launcher_login_appStore_WECHAT"));
    CHECK(cache::getData("loginInfo")["refreshToken"].isNothing());

    // A refusal that comes when the player has long chosen another way.
    loginType("WEIXIN")->check(record, [](const Value&, const Value&) {});
    // The check has been sent but not yet answered when the guest's record is saved. The refusal
    // must not delete a login that it wasn't about.
    cache::saveData("loginInfo", Value::of({{"loginType", "GUEST"}, {"token", "the only key"}}));
    player.wait(1);
    CHECK(cache::getData("loginInfo")["token"].text() == "the only key");

    // Who can't be read for a while isn't asked to log in anew.
    player.server->add({.commands = {{"user.checkWeixinToken",
                                      [](Request&) { return failed(errors::unreadable); }, Command::open}}});
    // This is the record that was refused before, but now the server answers that it can't read
    // the player. That is no refusal, so the token has to survive.
    cache::saveData("loginInfo", record);
    player.start();
    player.closeNews();
    CHECK(player.sees("btn_luncher_startGame"));
    CHECK(cache::getData("loginInfo")["refreshToken"] == record["refreshToken"]);
}

TEST_CASE("an iPhone says which one it is to a new guest's server, and who came in to those who count") {
    Journey player("APPSTORE");
    config().platform = "iOS";
    RecordingHost& host = player.program->bridge;
    host.answers["com.tarbello.dravikgame.DravikGameApplication"]["getOpenUDID"] = [](const HostValues&) {
        return HostValue("phone-1");
    };
    // These are static because a command is run through a plain function pointer: the lambda below
    // can't capture anything.
    static std::string phoneOfGuest;
    static Value (*guest)(Request& request) = nullptr;
    // The server's own command is looked up first, so that the one put in its place can note the
    // argument and then pass the request on.
    for (const Feature& feature : allFeatures())
        for (const Command& one : feature.commands)
            if (one.name == std::string("user.guest")) guest = one.run;
    player.server->add({.commands = {{"user.guest",
                                      [](Request& request) {
                                          phoneOfGuest = request.args["openUDID"].text();
                                          return guest(request);
                                      },
                                      Command::enters}}});
    player.start();
    player.closeNews();
    player.tap("btn_launcher_login_appStore_GUEST");
    player.tap("btn_luncher_startGame");
    REQUIRE(player.awaits("btn_createName_start"));
    player.wait(1);
    player.type("nod_createName_name", "Otto");
    player.tap("btn_createName_start");
    REQUIRE(player.awaits("nod_guide_finger"));
    CHECK(phoneOfGuest == "phone-1");
    std::string told;
    for (const RecordingHost::Call& call : host.calls)
        if (call.object == "installtracking") told += call.method + " " + call.arguments[0].value().text() + " ";
    // The whole text is compared, so the order counts, and so does that each was reported once and
    // nothing else was.
    CHECK(told == "reportLogin " + userInfo().getUid() + " reportCreateRole Otto ");
}

TEST_CASE("a phone's SDKs learn who is in") {
    Journey player;
    config().platform = "Android";
    RecordingHost& host = player.program->bridge;
    host.sdks = {"BUGLY", "JPUSH", "TALKINGDATA"};
    // The SDKs and the sub-channel have to be set before the start, in which they are read.
    host.subChannel = "3";
    player.start();
    player.enter();
    REQUIRE(player.awaits("btn_createName_start"));
    player.wait(2);
    // It gives the last argument of the first call that fits, or the word nothing, which can't
    // pass for a uid.
    const auto told = [&](const char* sdk, const char* method) {
        for (const RecordingHost::Call& call : host.calls)
            if (call.object == sdk && call.method == method) return call.arguments.back().value().text();
        return std::string("nothing");
    };
    CHECK(told("BUGLY", "setUserId") == userInfo().getUid());
    CHECK(told("BUGLY", "setUserSceneTag") == "firstLoading");
    CHECK(told("JPUSH", "setAlias") == userInfo().getUid());
    CHECK(told("TALKINGDATA", "initSDK") == "GUEST-易用汇");
}

TEST_CASE("a broken saved file costs a new login at worst") {
    Journey player;
    // The case brings this complaint about on purpose, so it is announced beforehand.
    player.complaints->announced = {"loginInfo.scr is kept aside"};
    player.enter();
    REQUIRE(player.awaits("btn_createName_start"));
    const std::string file = player.data.path + "/loginInfo.scr";
    std::stringstream whole;
    // The good file is read before the loop, since each login in the loop may write it anew.
    whole << std::ifstream(file).rdbuf();
    REQUIRE(whole.str().size() > 50);
    // The file is cut after 0, 19, 38 characters and so on. As 19 is odd, every second length is
    // odd and gets rubbish at its end: 19 and 57 do, 0 and 38 don't. So both a file that just
    // stops and one that is spoilt are tried.
    for (size_t length = 0; length <= whole.str().size(); length += 19) {
        CAPTURE(length);
        std::ofstream(file, std::ios::trunc) << whole.str().substr(0, length) << (length % 2 ? "\xFF}}" : "");
        player.start();
        player.enter();
        CHECK(player.awaits("btn_createName_start", 5));
    }
}

TEST_CASE("a guest is asked before the only key is given up, and the key is kept") {
    Journey player;
    player.enter();
    REQUIRE(player.awaits("btn_createName_start"));
    player.start();
    player.closeNews();
    player.tap("btn_luncher_startGame_logout");
    CHECK(player.wasAsked("${ACCOUNT_LOGOUT}"));
    // The question has not been agreed to, so the guest is still logged in.
    CHECK(player.sees("btn_luncher_startGame"));
    const std::string token = cache::getData("loginInfo")["token"].text();
    // From here on the phone answers this question by itself with its first choice, which gives
    // the account up.
    player.phone.answers[textkeys::replace("${ACCOUNT_LOGOUT}")] = 0;
    player.complaints->announced = {"Cannot write"};
    // There is no room to put the key aside, so the logout has to be refused with a tip: going on
    // would lose the guest.
    files::setSpace(0);
    player.tap("btn_luncher_startGame_logout");
    CHECK(player.textOf("txt_pushTips_content") == textkeys::replace("${ACCOUNT_LOGOUT_NO_ROOM}"));
    files::setSpace(-1);
    // With room again the same tap succeeds, and the token lies among the old guests.
    player.tap("btn_luncher_startGame_logout");
    CHECK(player.awaits("btn_launcher_login_GUEST"));
    CHECK(cache::getData("oldGuests")[1]["token"].text() == token);
}

TEST_CASE("with a full disk a new guest is told before the game begins, and saved when there is room") {
    Journey player;
    player.complaints->announced = {"Cannot write"};
    player.tap("btn_luncherNotice_confirm");
    // The disk is full before the guest is made, so the very first writing of the key fails.
    files::setSpace(0);
    player.tap("btn_launcher_login_GUEST");
    player.tap("btn_luncher_startGame");
    player.wait(1);
    REQUIRE(player.wasAsked("${ACCOUNT_UNSAVED}"));
    player.shootQuestion("unsaved");
    // The game must not begin behind the question, while the key isn't on the phone.
    CHECK(!player.sees("btn_createName_start"));
    // The room has to be there before the answer, since choice 0 tries to save again and then goes
    // on.
    files::setSpace(-1);
    player.phone.asked.back().answered(0);
    REQUIRE(player.awaits("btn_createName_start"));
    const std::string uid = userInfo().getUid();
    // Once with room and once without. A known guest has nothing new to save, so even the full
    // disk must raise no question.
    for (const int64_t room : {-1, 0}) { // the key that is kept leads to the same player
        player.phone.asked.clear();
        player.start();
        files::setSpace(room);
        player.enter();
        REQUIRE(player.awaits("btn_createName_start"));
        CHECK(userInfo().getUid() == uid);
        CHECK(player.phone.asked.empty());
    }
    files::setSpace(-1);
}

TEST_CASE("a guest who plays on with a full phone is remembered as soon as there is room") {
    Journey player;
    player.complaints->announced = {"Cannot write"};
    // Choice 1 plays on unsaved. The phone gives this answer by itself whenever the question
    // comes.
    player.phone.answers[textkeys::replace("${ACCOUNT_UNSAVED}")] = 1;
    player.tap("btn_luncherNotice_confirm");
    files::setSpace(0);
    player.tap("btn_launcher_login_GUEST");
    player.tap("btn_luncher_startGame");
    REQUIRE(player.awaits("btn_createName_start"));
    const std::string uid = userInfo().getUid();
    // Until there is room the key lives in the running game alone. The two subcases are the
    // occasions on which it has to be written after all.
    player.wait(90);
    files::setSpace(-1);
    SUBCASE("while it is played") {
        player.wait(70);
    }
    SUBCASE("as the game is put away") {
        player.sleep(5);
    }
    player.start();
    player.enter();
    REQUIRE(player.awaits("btn_createName_start"));
    CHECK(userInfo().getUid() == uid);
}

TEST_CASE("a phone that any write fills up plays on, and begins again") {
    int lost = 0, runs = 0;
    // Twelve runs, with room for 0, 250 and so on up to 2750. Depending on the room, another of
    // the writes is the first to fail.
    for (int64_t room = 0; room < 3000; room += 250) {
        CAPTURE(room);
        Journey player;
        player.complaints->announced = {"Cannot write", "the player's folder"};
        player.phone.answers[textkeys::replace("${ACCOUNT_UNSAVED}")] = 1;
        files::setSpace(room);
        player.server->settings.grown = true;
        player.enter();
        REQUIRE(player.awaits("btn_mainui_cue"));
        const std::string uid = userInfo().getUid();
        // This has to be read before the restart. That no question came means that the phone
        // claims to have saved the guest.
        const bool isKept = player.phone.asked.empty();
        // One more write, which may fail for want of room and must not harm what is already saved.
        cache::saveValueWithKey("option", "music", false);
        player.wait(2);
        files::setSpace(-1);
        player.start(); // killed at once
        player.enter();
        REQUIRE(player.awaits("btn_mainui_cue"));
        // A guest who was warned may be another one after the restart; who wasn't warned has to be
        // the same.
        if (isKept) CHECK(userInfo().getUid() == uid);
        lost += userInfo().getUid() != uid;
        ++runs;
    }
    MESSAGE(lost, " of ", runs, " guests lost, all told before");
}

TEST_CASE("a finger that taps on and on starts nothing behind the question whether to play on unsaved") {
    Journey player;
    player.complaints->announced = {"Cannot write"};
    int questions = 0;
    // The hook counts each question and then shows it as usual, so the game behaves as it would
    // without it.
    native::hooks().confirm = [&](const native::Question& question) {
        ++questions;
        host().confirms.show(question);
    };
    player.tap("btn_luncherNotice_confirm");
    files::setSpace(0);
    player.tap("btn_launcher_login_GUEST");
    REQUIRE(player.awaits("btn_luncher_startGame"));
    player.wait(0.7);
    // The place is worked out once, so the later taps hit the same spot whatever lies there by
    // then.
    const Point start = player.middle(*player.find("btn_luncher_startGame"));
    player.tapAt(start);
    // The taps that follow come either in the same frame as the first or after the game has had
    // one frame to react.
    SUBCASE("at once") {}
    SUBCASE("a frame later") {
        player.wait(1.0 / 60);
    }
    for (int i = 0; i < 60; ++i) player.tapAt(start);
    // The sixty further taps must neither ask again nor begin a second login behind the question.
    CHECK(questions == 1);
    files::setSpace(-1);
}
