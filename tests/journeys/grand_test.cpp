// The grand prix, by touches, from the lobby to the result and back.
#include "game/session/user_info.h"
#include "journey.h"

namespace {
struct Contestant : Journey {
    double chips() const { return userInfo().getCurNumByType("chip"); }
    double chipsOfServer() const {
        return server->players.find(userInfo().getUid())->info()["chip"].number();
    }
    // On the card in the light.
    void begin() {
        REQUIRE(awaits("btn_mainGrand_start"));
        wait(1.5);
        const Size view = display().getViewSize();
        tapAt({view.width / 2, view.height * 0.78});
    }
    // A finger that throws the cards aside.
    void flick(double by) {
        const Point from = middle(*find("area_mainGrand"));
        touch(SDL_FINGERDOWN, from);
        for (int i = 1; i <= 5; ++i) touch(SDL_FINGERMOTION, {from.x + by * i / 5, from.y});
        touch(SDL_FINGERUP, {from.x + by, from.y});
        wait(2);
    }
};
} // namespace

TEST_CASE("a grand prix, from the lobby to the result and back, with the line lost on the way") {
    Contestant player;
    player.open("main");
    player.tap("btn_mainui_ball_02");
    REQUIRE(player.awaits("btn_mainGrand_start"));
    player.wait(1.5);
    player.flick(-200);
    player.flick(-200);
    player.shoot("grand_ready");
    player.begin();
    player.wait(1.5);
    player.shoot("grand_matching");
    player.tap("btn_matching_cancel");
    player.wait(2);
    player.shoot("grand_cancelled");

    const double before = player.chips();
    player.begin();
    REQUIRE(player.awaits("txt_titleEnemy_name", 30));
    player.wait(10);
    player.shoot("grand_turn");
    player.network->cut();
    REQUIRE(player.playToTheEnd());
    player.wait(8);
    player.shoot("grand_result");
    CHECK(player.chips() != before);
    CHECK(player.chips() == player.chipsOfServer());
    player.tap("btn_grandPlayer_data");
    player.wait(1);
    player.shoot("grand_factors");
    player.tap("btn_grandData_close");
    player.tap("btn_resultBg_left");
    REQUIRE(player.awaits("btn_mainGrand_start"));
    player.wait(1);
    player.tap("btn_mainGrand_rank");
    player.wait(2);
    player.shoot("grand_rank");
}
