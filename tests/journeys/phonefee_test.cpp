// The phone-fee contest, by touches.
#include "../server/game/bare_phone.h"
#include "game/session/user_info.h"
#include "journey.h"
#include "server/game/boards.h"

namespace {
constexpr double missed = 0.03; // the force of a stroke that reaches nothing: three in a row lose the match
constexpr double evening = (20000 + 0.8) * 86400; // 19:12, when all sessions are open
constexpr const char *booth = "13401001", *hill = "13401003";

struct Caller : Journey {
    Caller() { program->app.setWallTime(evening); }
    double chips() const { return userInfo().getCurNumByType("chip"); }
    double chipsOfServer() const {
        return server->players.find(userInfo().getUid())->info()["chip"].number();
    }
    // On the card in the light.
    void begin() {
        REQUIRE(awaits("btn_mainPhonefee_start"));
        wait(1.5);
        const gameui::UIBase& cards = *find("area_mainPhonefee");
        const Box box = cards.getLocalRect();
        tapAt(cards.getNode()->localToScreen({(box.left + box.right) / 2, (box.top + box.bottom) / 2 + 175}));
    }
    void flick(double by) {
        const Point from = middle(*find("area_mainPhonefee"));
        touch(SDL_FINGERDOWN, from);
        for (int i = 1; i <= 5; ++i) touch(SDL_FINGERMOTION, {from.x + by * i / 5, from.y});
        touch(SDL_FINGERUP, {from.x + by, from.y});
        wait(2);
    }
};
} // namespace

TEST_CASE("the phone-fee contest, from its lobby to the result and its board, with the line lost and the "
          "game killed "
          "on the way") {
    Caller player;
    player.open("phoneFeeReady");
    REQUIRE(player.awaits("btn_mainPhonefee_start"));
    player.wait(2);
    player.shoot("phone_ready");
    const double before = player.chips();
    player.begin();
    player.wait(2);
    player.shoot("phone_matching");
    player.network->cut(); // while somebody is looked for
    player.wait(3);
    player.tap("btn_matching_cancel");
    REQUIRE(player.awaits("btn_mainPhonefee_start"));
    player.begin();
    REQUIRE(player.awaits("btn_phonefee_data", 30));
    player.wait(8);
    player.shoot("phone_turn");
    player.network->cut();
    player.wait(6);
    player.start(); // killed, and found again
    player.enter();
    REQUIRE(player.awaits("btn_phonefee_data"));
    REQUIRE(player.playToTheEnd(missed));
    player.wait(6);
    player.shoot("phone_result");
    CHECK(player.chips() == before); // the first two are free
    player.tap("btn_grandPlayer_data");
    player.wait(1);
    player.shoot("phone_points");
    player.tap("btn_phonefee_data_close");
    player.tap("btn_resultBg_left");
    REQUIRE(player.awaits("btn_mainPhonefee_start"));
    player.wait(2);
    player.shoot("phone_ready_again");
    player.tap("btn_mainPhonefee_info_rank");
    player.wait(2);
    player.shoot("phone_rank");
    player.tap("btn_rankFrame_rule");
    player.wait(1);
    player.shoot("phone_rank_rules");
}
