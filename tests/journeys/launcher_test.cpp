#include "framework/gameui/plain_widgets.h"
#include "framework/touch/tree.h"
#include "game/base/net_manager.h"
#include "game/session/user_info.h"
#include "journey.h"

namespace {
std::string textOf(const Journey& player, const std::string& name) {
    auto* label = dynamic_cast<gameui::Label*>(player.find(name));
    return label ? label->getText() : "";
}

Value news(const char* title, const std::string& content) {
    return Value::list({Value::of({{"notice", Value::of({{"title", title}, {"content", content}})},
                                   {"postedBy", "The house"},
                                   {"time", "22.12."}})});
}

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
    CHECK(textOf(player, "txt_luncherNotice_notice_title") == "Open tonight");
    player.tap("btn_luncherNotice_confirm");
    logIn(player, "otto", "sesame");
    player.tap("btn_luncher_startGame");
    REQUIRE(player.awaits("btn_createName_start"));

    // The digest is kept, never the password; nothing but the uid in the player's own folder.
    CHECK(cache::getData("user")["sid"].isNothing());
    cache::setPath("");
    const Value record = cache::getData("loginInfo");
    CHECK(record["userName"].text() == "otto");
    CHECK(record["password"].text().size() == 40);

    player.start();
    player.tap("btn_luncherNotice_confirm");
    REQUIRE(player.awaits("btn_luncher_startGame"));
    player.wait(1);
    player.shoot("known");
    player.tap("btn_luncher_startGame_logout");
    logIn(player, "otto", "wrong");
    player.tap("btn_luncher_startGame");
    CHECK(player.awaits("btn_launcher_login_COOLPAD_2_2"));
    player.wait(0.5);
    player.shoot("wrong_password");
    player.wait(4);
    logIn(player, "otto", "sesame");
    player.tap("btn_luncher_startGame");
    CHECK(player.awaits("btn_createName_start"));
}

TEST_CASE("the agreement is read, scrolled and accepted") {
    Journey player;
    player.tap("btn_luncherNotice_confirm");
    player.tap("btn_launcher_login_GUEST");
    player.tap("btn_luncher_startGame_agreement");
    player.wait(1);
    player.shoot("agreement");
    const Point middle = display().contentToScreen({display().getContentSize().width / 2, 320});
    player.touch(SDL_FINGERDOWN, middle);
    for (int i = 1; i <= 10; ++i) player.touch(SDL_FINGERMOTION, {middle.x, middle.y - 12.0 * i});
    player.touch(SDL_FINGERUP, {middle.x, middle.y - 120});
    player.wait(1);
    player.shoot("agreement_scrolled");
    player.tap("btn_luncherAgreement_confirm");
    player.wait(1);
    CHECK(!player.sees("btn_luncherAgreement_confirm"));

    player.tap("ckb_luncher_startGame");
    player.tap("btn_luncher_startGame");
    player.wait(1);
    player.shoot("not_accepted");
    CHECK(player.sees("txt_luncher_startGame_notice"));
    player.tap("ckb_luncher_startGame");
    player.tap("btn_luncher_startGame");
    CHECK(player.awaits("btn_createName_start"));
}

TEST_CASE("who can't come in is told why, and comes in when the server opens") {
    Journey player;
    player.server->status = "closed";
    player.start();
    REQUIRE(player.awaits("btn_luncherNotice_confirm"));
    player.wait(1);
    player.shoot("closed");
    player.tap("btn_luncherNotice_confirm");
    CHECK(player.phone.quits == 1);

    player.server->status = "online";
    player.network->cut();
    player.wait(2);
    player.enter();
    CHECK(player.awaits("btn_createName_start"));
}

TEST_CASE("another device takes the player's place") {
    Journey player;
    player.enter();
    REQUIRE(player.awaits("btn_createName_start"));
    player.server->push(userInfo().getUid(), "kick", {});
    player.wait(5);
    REQUIRE(player.phone.asked.size() == 1);
    CHECK(player.phone.asked[0].message ==
          "Your account has been logged in elsewhere, Click 'confirm' to quit the game.");
    CHECK(!netManager().isConnected());
}

TEST_CASE("a tunnel is shown while it lasts, and forgotten behind it") {
    Journey player;
    player.enter();
    REQUIRE(player.awaits("btn_createName_start"));
    player.wait(1);
    player.network->weather.silent = true;
    player.type("nod_createName_name", "Otto");
    player.tap("btn_createName_start");
    player.wait(8);
    player.shoot("tunnel");
    CHECK(ui::touches().isLocked());
    player.wait(20);
    player.network->weather.silent = false;
    CHECK(player.awaits("txt_arrived_name", 60));
    CHECK(player.phone.asked.empty());
}

TEST_CASE("a phone with an old package is sent to its store") {
    Journey player;
    config().platform = "Android";
    const Value newer = Value::of({{"major", 2}, {"minor", 0}, {"patch", 0}, {"build", 1}});
    player.server->scripted = {
        {"conn.getClientVersion", Value::of({{"data", newer}})},
        {"conn.getDownloadUrl", Value::of({{"downloadUrl", "https://store.example/quorvel"}})}};
    player.start();
    REQUIRE(player.awaits("btn_update_go"));
    player.wait(1);
    player.shoot("update");
    player.tap("btn_update_go");
    player.wait(0.5);
    CHECK(player.phone.opened == std::vector<std::string>{"https://store.example/quorvel"});
    // Only web pages are opened, whatever the server says.
    player.server->scripted["conn.getDownloadUrl"] = Value::of({{"downloadUrl", "file:///etc/passwd"}});
    player.tap("btn_update_go");
    player.wait(0.5);
    CHECK(player.phone.opened.size() == 1);
    player.tap("btn_update_exit");
    CHECK(player.phone.quits == 1);
}
