// The slot machine: levers, stakes, wins and losses.
#include "engine/core/app.h"
#include "game/frame/by_key.h"
#include "game/session/user_info.h"
#include "server/game/rewards.h"
#include "tests/journeys/journey.h"

namespace {
// Stands at the slot machine from the start. chips() is what the phone believes and keptChips()
// what the server has, and the two must agree once a spin is settled.
struct Gambler : Journey {
    Gambler() {
        open("main");
        wait(3);
        tap("btn_mainui_slot");
        REQUIRE(awaits("btn_slot_close"));
        wait(1);
    }
    double chips() { return userInfo().getCurNumByType("chip"); }
    double keptChips() { return kept().info()["chip"].number(); }
    // Pulls from the middle of the slider in six steps of 30 and lets go at 180, the point of the
    // last motion.
    void pullLever() {
        const Point top = middle(*find("slider_slot_machine"));
        touch(SDL_FINGERDOWN, top);
        for (int i = 1; i <= 6; ++i) touch(SDL_FINGERMOTION, {top.x, top.y + 30 * i});
        touch(SDL_FINGERUP, {top.x, top.y + 180});
    }
    // The next spins end like this.
    void script(const Value& data) {
        // Replaces whatever was scripted before, and holds for later spins until it is emptied.
        server->scripted = {{"newGames.slotNewGame", Value::of({{"data", data}})}};
    }
};
} // namespace

TEST_CASE("a spin costs its stake at once, and its win is seen when the reels stand") {
    Gambler player;
    player.shoot("slot");
    player.tap("btn_slot_price");
    player.wait(0.3);
    player.shoot("slot_stakes");
    player.tap("btn_slot_price_4");
    player.wait(0.3);
    CHECK(player.textOf("fnt_slot_price_number") == "5,000");
    const double before = player.chips();
    player.script(Value::of(
        {{"result", "win"}, {"type", Value::list({8, 8, 8})}, {"chipNum", 1000000}, {"multiple", 200}}));
    player.pullLever();
    player.wait(0.2);
    // The phone's purse has the result as soon as the answer is in: 5,000 staked and 200 times
    // that won, so 995,000 more. The title must still show only the stake gone, or it would give
    // the win away while the reels turn.
    CHECK(player.chips() == before - 5000 + 1000000);
    CHECK(player.textOf("fnt_titleGeneral_chip_num") == format("%'d", {before - 5000}));
    player.shoot("slot_spin");
    player.tap("btn_slot_close"); // not now
    player.wait(1.7);
    for (int i = 0; i < 6; ++i) player.wait(0.4), player.shoot("slot_win_" + std::to_string(i));
    CHECK(player.textOf("fnt_titleGeneral_chip_num") == format("%'d", {before - 5000 + 1000000}));
    player.wait(3);
    player.tap("btn_slot_close");
    player.wait(0.5);
    CHECK(!player.sees("btn_slot_close"));
}

TEST_CASE("the machine goes on by itself, over midnight too, until it is told to stop, or refuses") {
    Gambler player;
    player.program->app.setWallTime(1798070400 - 10); // ten seconds before
    player.tap("ckb_slot_auto");
    player.wait(20);
    CHECK(player.chips() == player.keptChips());
    player.tap("ckb_slot_auto");
    // Time for the spin that is under way to end; only then must the chips stay as they are.
    player.wait(6);
    const double chips = player.chips();
    player.wait(6);
    CHECK(player.chips() == chips);
    CHECK(player.textOf("fnt_slot_chips") == format("%'d", {player.chips()}));
    player.tap("ckb_slot_auto");
    player.wait(0.1);
    // The server now refuses, without taking a stake. The phone, which shows the stake gone at
    // once, has to give it back and match the server again.
    player.server->scripted = {{"newGames.slotNewGame", Value::of({{"err", errors::tooFewChips}})}};
    player.wait(10);
    player.shoot("slot_refused");
    player.server->scripted = {};
    CHECK(player.chips() == player.keptChips());

    player.pullLever();
    // Long enough for the spin to be asked for, too short for its answer. The phone cannot know
    // whether the server has counted the spin, so it has to take over the server's amount
    // afterwards.
    player.wait(0.015);
    player.network->cut(); // with the answer on its way
    player.wait(12);
    CHECK(player.chips() == player.keptChips());
    player.pullLever();
    player.wait(0.015);
    // Here the phone's memory is lost as well, and the amount has to come from the server at the
    // new login.
    player.start(); // killed
    player.enter();
    player.wait(5);
    CHECK(player.chips() == player.keptChips());
}
