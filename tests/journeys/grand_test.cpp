// The grand prix, by touches, from the lobby to the result and back.
#include "game/session/user_info.h"
#include "tests/journeys/journey.h"
#include "tests/server/game/bare_phone.h"

namespace {
constexpr double foul = 0.03; // the force of a stroke that reaches nothing: three in a row lose the match
constexpr const char *bridge = "13301002", *oasis = "13301003"; // antes of 500 and 2,500

// Sets the chips that the game shows beside those in the server's record, so that a test can
// compare the two, and adds the touches for the row of cards. flick() uses area_mainGrand at once,
// so the cards must be in sight before it is called.
struct Contestant : Journey {
    double chips() const { return userInfo().getCurNumByType("chip"); }
    double chipsOfServer() const {
        return kept().info()["chip"].number();
    }
    // On the card in the light.
    void begin() {
        REQUIRE(awaits("btn_mainGrand_start"));
        wait(1.5);
        const gameui::UIBase& cards = *find("area_mainGrand");
        const Box box = cards.getLocalRect();
        // The point is chosen in the widget's own units, 175 below its middle, and only then
        // turned into pixels, so it hits the same spot of the card on a screen of another size.
        tapAt(cards.getNode()->localToScreen({(box.left + box.right) / 2, (box.top + box.bottom) / 2 + 175}));
    }
    // A finger that throws the cards aside.
    void flick(double by) {
        const Point from = middle(*find("area_mainGrand"));
        touch(SDL_FINGERDOWN, from);
        // Five moves of a fifth each: for 200 the finger passes 40, 80, 120, 160 and 200 pixels.
        // touch() lets about a sixtieth of a second go by for each, so this is a swipe and not a
        // jump.
        for (int i = 1; i <= 5; ++i) touch(SDL_FINGERMOTION, {from.x + by * i / 5, from.y});
        touch(SDL_FINGERUP, {from.x + by, from.y});
        wait(2);
    }
};
} // namespace

TEST_CASE("a grand prix, from the lobby to the result and back, with the line lost and the game killed on "
          "the way") {
    Contestant player;
    player.open("main");
    player.tap("btn_mainui_ball_02");
    REQUIRE(player.awaits("btn_mainGrand_start"));
    player.film("grand_in", 12, 0.1);
    const double before = player.chips();
    player.begin(); // it opens on a place that lets so rich a player in
    player.tap("btn_matching_cancel");
    player.wait(2);
    for (int card = 1; card < 6; ++card) player.flick(200);
    player.begin(); // the first one doesn't
    CHECK(player.awaits("txt_pushTips_content"));
    player.wait(1);
    player.shoot("grand_refused");
    player.flick(-200);
    player.flick(-200);
    player.shoot("grand_ready");
    player.begin();
    player.film("grand_search", 12, 0.1);
    player.shoot("grand_matching");
    player.tap("btn_matching_cancel");
    player.film("grand_cancel", 12, 0.1);
    player.wait(1);
    CHECK(player.chips() == before);

    player.begin();
    REQUIRE(player.awaits("btn_grandData", 30));
    player.film("grand_opening", 12, 0.6);
    player.shoot("grand_turn");
    player.network->cut();
    player.wait(6);
    // start() replaces only the Game; the server stays, and the match with it. The new game has to
    // log in again and come back to that table.
    player.start();
    player.enter();
    REQUIRE(player.awaits("btn_grandData"));
    player.wait(2);
    player.shoot("grand_resumed");
    // playToTheEnd() pulls the cue whenever it finds the player on turn; 0.03 of a groove of 288
    // units is under 9, too little for a stroke that counts.
    REQUIRE(player.playToTheEnd(foul));
    player.film("grand_end", 16, 0.3);
    player.wait(3);
    player.shoot("grand_result");
    CHECK(player.chips() < before);
    CHECK(player.chips() == player.chipsOfServer());
    player.tap("btn_grandPlayer_data");
    player.wait(1);
    player.shoot("grand_factors");
    player.tap("btn_grandData_close");

    // On, with the same place; and back from there.
    player.tap("btn_resultBg_right");
    player.tap("btn_matching_cancel");
    REQUIRE(player.awaits("btn_mainGrand_start"));
    player.wait(1);
    player.tap("btn_mainGrand_rank");
    player.wait(2);
    player.shoot("grand_rank");
    CHECK(player.textOf("txt_rank_playerName") == userInfo().getNickname());
    // Five and a half rows of 80 are 440 units below the list's upper edge, which is the middle of
    // the sixth row.
    player.tapIn("ver_rankFrame_l", {90, 5.5 * 80});
    CHECK(player.awaits("txt_rankFrame_rule"));
    player.wait(0.5);
    player.shoot("grand_rank_rules");
    player.tap("btn_pop_main_close");
    player.wait(1);
    player.tap("btn_titleGeneral_back");
    CHECK(player.awaits("btn_mainui_cue"));
}

TEST_CASE("who sleeps through a grand prix is told that the house has played") {
    Contestant player;
    player.open("grandReady");
    player.begin();
    REQUIRE(player.awaits("btn_resultBg_left", 3000));
    player.wait(3);
    player.shoot("grand_slept");
    CHECK(player.sees("s9_resultBg_house"));
    CHECK(player.textOf("fnt_result_grand_num_2_4") == "0");
}

TEST_CASE("who is left alone at the table wins, and is told why") {
    Contestant player;
    player.open("grandReady");
    BarePhone other;
    player.wait(1);
    const double before = player.chips();
    // The other applies first and is already waiting when the player's search starts, so that the
    // two are seated together.
    other.play("play.applyGrand", Value::of({{"id", bridge}}));
    player.wait(1);
    player.loadAhead();
    player.begin();
    // Clips aside, nobody waits for a second; where frames are few, loading takes longer.
    double waited = 0;
    // A frame counts against the limit only while the other isn't playing yet or the loading ball
    // is seen; the rest, in which clips run, are free. The limit of 1 allows about sixty counted
    // frames, that of 3 about 180.
    for (; !player.sees("btn_grandData") && waited < (nextFrame ? 3 : 1); player.wait(1.0 / 60))
        if (!other.isPlaying() || player.sees("cont_loading_ball")) waited += 1.0 / 60;
    REQUIRE(player.sees("btn_grandData"));
    player.wait(10);
    other.ask("play.give_up");
    REQUIRE(player.awaits("btn_resultBg_left", 20));
    player.wait(6);
    player.shoot("grand_won");
    CHECK(player.sees("btn_result_grand_quitout"));
    // The gain is the other's ante at this place: a purse of 3,000 has to end at 3,500.
    CHECK(player.chips() == before + 500);
    CHECK(player.chips() == player.chipsOfServer());
}

TEST_CASE("a store's game service counts each contest, and who has won it") {
    Contestant player;
    RecordingHost& host = player.program->bridge;
    config().platform = "Android";
    config().chipLeaderboard = "richest";
    host.sdks = {"GOOGLEPLAY"};
    constexpr const char* achievements[] = {"13201001", "13202001", "13203001"};
    // Each record gets its own number as the store's id, so the calls themselves tell which
    // records they came from.
    for (const char* id : achievements) records::byID(id)["basicData"].set("gmsAchievementId", id);
    // Joins the arguments of all calls of one method in their order, with a space after each. Two
    // calls with an id and a 1 read "13201001 1 13202001 1 ", so one comparison checks their
    // number, order and contents.
    const auto told = [&](const std::string& method) {
        std::string all;
        for (const RecordingHost::Call& call : host.calls)
            if (call.object == "GOOGLEPLAY" && call.method == method)
                for (const HostValue& value : call.arguments) all += value.value().text() + " ";
        return all;
    };
    player.open("grandReady");
    player.wait(1);
    CHECK(told("submitScore") == "richest " + std::to_string(static_cast<int>(player.chips())) + " ");
    player.begin();
    REQUIRE(player.awaits("btn_grandData", 30));
    REQUIRE(player.playToTheEnd(foul));
    // Fouls alone don't settle who loses first, so the result is taken from the server's record.
    // The first id is expected either way, the second after a win and the third otherwise.
    const bool isWon = player.kept().part("lastMatch")["result"].text() == "win";
    CHECK(told("incrementAchievement") == (isWon ? "13201001 1 13202001 1 " : "13201001 1 13203001 1 "));
    // The records outlive this player; with the ids left in, later tests would find them too.
    for (const char* id : achievements) records::byID(id)["basicData"].set("gmsAchievementId", "");
}

TEST_CASE("the first match begins by itself, can't be called off, and leads to the lobby") {
    Contestant player;
    player.open("grandReady", {true});
    // The second that goes by here, filmed or not, gives a cancel button time to appear before its
    // absence is checked.
    player.film("grand_first", 10, 0.1);
    CHECK_FALSE(player.sees("btn_matching_cancel"));
    CHECK_FALSE(player.sees("btn_mainGrand_start"));
    REQUIRE(player.awaits("btn_grandData", 15));
    REQUIRE(player.playToTheEnd(foul));
    player.wait(6);
    player.shoot("grand_first_result");
    CHECK_FALSE(player.sees("btn_resultBg_right"));
    player.tap("btn_resultBg_left");
    CHECK(player.awaits("btn_mainui_cue"));
}

TEST_CASE("a match that isn't there leads to the lobby, with a word about it") {
    Contestant player;
    Value record;
    {
        player.server->settings.grown = true;
        BarePhone other;
        player.wait(1);
        other.play("play.applyGrand", Value::of({{"id", oasis}}));
        player.wait(12);
        record = other.match;
        REQUIRE(other.isPlaying());
    }
    // As open() does, which would wait until the word is gone.
    const auto isRefused = [&](const std::vector<Value>& arguments) {
        player.start();
        config().debugcfg.set("mode", "grandGame");
        config().debugcfg.set("arguments", Value::of());
        for (const Value& one : arguments) config().debugcfg["arguments"].add(one);
        config().debugcfg.set("isLoading", false);
        player.enter();
        return player.awaits("txt_pushTips_content");
    };
    SUBCASE("a session that this game doesn't know") {
        CHECK(isRefused({record, "13301099"}));
    }
    SUBCASE("a match of no kind that this game knows, found at its start") {
        player.server->scripted["play.getIsGamingStatus"] =
            withData(Value::of({{"isGaming", true}, {"info", record}}));
        player.start();
        player.enter();
        CHECK(player.awaits("txt_pushTips_content"));
    }
    SUBCASE("no table") {
        CHECK(isRefused({Value::of({{"pvpTypeId", oasis}})}));
    }
    SUBCASE("a match that the server doesn't settle: asked again, or left") {
        // Scripted before open(), so that both fail from the first request on and still do when
        // confirm asks again: the box has to be there once more for exit to be tapped.
        player.server->scripted["play.ready"] = failed(1005);
        player.server->scripted["grand.settle"] = failed(1008);
        player.open("grandGame", {record, oasis});
        player.wait(2);
        player.shoot("grand_unsettled");
        player.tap("btn_frameIcon_confirm");
        player.wait(2);
        player.tap("btn_frameIcon_exit");
        player.tap("btn_titleGeneral_back");
    }
    CHECK(player.awaits("btn_mainui_cue"));
}
