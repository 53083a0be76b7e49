// The check-ins: the month's calendar and the first seven days.
#include "game/frame/by_key.h"
#include "game/session/user_info.h"
#include "journey.h"
#include "server/game/rewards.h"

namespace {
// Comes into the lobby as somebody who has not yet seen the calendar. The setting is put back to 0
// before arrive().
struct Visitor : Journey {
    Visitor() {
        config().debugcfg.set("signInSeen", 0);
        arrive();
        wait(1);
    }
    // The server's own record, found by the id of whoever is logged in, so it can be asked for
    // only after arriving.
    const Player& kept() { return *server->players.find(userInfo().getUid()); }
    int times() { return kept().part("monthSignIn")["times"].whole(); }
    void close(const char* button) {
        tap(button);
        wait(1);
    }
};
} // namespace

TEST_CASE("the first day: the calendar opens, and the first week over it") {
    Visitor player;
    REQUIRE(player.awaits("btn_signIn7_general_sign", 15));
    player.wait(1);
    player.shoot("week");
    player.tap("btn_signIn7_general_sign");
    player.wait(2);
    player.shoot("week_reward");
    player.tap("btn_frameTreasure");
    player.wait(2);
    player.shoot("week_taken");
    // The week lies over the month, so it has to be closed before the calendar's button can be
    // reached.
    player.close("btn_pop_7sign_close");
    player.shoot("month");
    player.tap("btn_signin_month_get");
    player.wait(3);
    player.tap("btn_frameTreasure");
    player.wait(2);
    player.shoot("month_taken");
    // Asked of the server: the month counts one check-in, although the week's reward was taken
    // too.
    CHECK(player.times() == 1);
    player.close("btn_signin_month_close");
    player.shoot("lobby_signed");
}
