// The daily practice: five small games, each played with one finger.
#include "game/frame/by_key.h"
#include "game/session/user_info.h"
#include "server/game/rewards.h"
#include "tests/journeys/journey.h"

#include <cmath>
#include <numbers>

namespace {
// Commands whose answers the last case scripts: the one that opens a practice and the one that
// books its result.
constexpr const char* info = "userProfile.getCheckinInfo";
constexpr const char* result = "userProfile.getCheckinResult";

// begin() sets the server's record so that the wanted day comes next, the case plays the game by
// touches, and collect() takes the prizes and returns to the lobby. starsOf() then reads from the
// server what was earned.
struct Learner : Journey {
    Learner() { app().setWallTime(app().wallTime()); } // a game takes its time
    Value practice() { return kept().part("practice"); }
    int starsOf(int day) { return practice()["stars"][day].whole(); }

    // That day's practice, from the lobby or from the start of the game, until its game is there.
    void begin(int day, const char* game) {
        if (!sees("btn_mainui_cue")) open("main");
        // The record is changed on the server: for day 3 it says that two practices are done.
        // Clearing "day" opens the way in again, so a case can play several on the same date.
        practice().set("times", day - 1);
        practice().set("day", 0);
        leaveFor("signIn");
        REQUIRE(awaits(game, 30));
        wait(1);
    }
    // The finger moves in even steps and its last motion lies exactly on the goal: from x = 0 to
    // 60 in 6 steps it passes 10, 20 and so on to 60.
    void drag(Point from, Point to, int steps = 6) {
        touch(SDL_FINGERDOWN, from);
        for (int i = 1; i <= steps; ++i)
            touch(SDL_FINGERMOTION,
                  {from.x + (to.x - from.x) * i / steps, from.y + (to.y - from.y) * i / steps});
        touch(SDL_FINGERUP, to);
    }
    Point origin(const std::string& name) const { return find(name)->getNode()->localToScreen({}); }
    // From the game's end to the lobby. The prizes are booked, and shown.
    void collect() {
        // On failure the names on the screen are printed, which tells where the game got stuck.
        REQUIRE_MESSAGE(awaits("btn_signIn_reward", 20), names());
        wait(1);
        shoot("practice_prizes");
        tap("btn_signIn_reward");
        REQUIRE(awaits("btn_mainui_cue", 30));
        wait(1);
        CHECK(isPaid());
    }
    // The game's own numbers must equal the server's in all three currencies, so a prize shown but
    // not booked is found, and one booked but not shown.
    bool isPaid() {
        for (const char* key : {"chip", "gem", "piece"})
            if (userInfo().getCurNumByType(key) != kept().info()[key].number()) return false;
        return true;
    }
};
} // namespace

TEST_CASE("bridge school: two hands are chosen") {
    Learner player;
    player.open("signIn");
    REQUIRE(player.awaits("txt_signIn_s"));
    player.wait(1.5);
    player.shoot("practice_cards");
    REQUIRE(player.awaits("btn_miniGame_hand_1", 30));
    player.wait(1);
    player.shoot("practice_hand");
    player.tap("btn_miniGame_hand_1");
    player.tap("btn_miniGame_hand_1"); // chosen already
    // No mark may appear after a single choice: the second tap on the same hand must not count as
    // the second hand.
    CHECK(!player.sees("spi_miniGame_hand_1_right"));
    player.tap("btn_miniGame_hand_3");
    // The case doesn't know which hands are right. It counts the marks shown and expects one star
    // for playing and one more for each right hand.
    int right = 0;
    for (const char* mark : {"spi_miniGame_hand_1_right", "spi_miniGame_hand_3_right"})
        right += player.sees(mark);
    player.wait(0.5);
    player.shoot("practice_hand_done");
    player.collect();
    CHECK(player.starsOf(1) == 1 + right);
}

TEST_CASE("chalk: rubbed all over, fast or late") {
    Learner player;
    // To and fro, and slowly down.
    const auto rub = [&] {
        const DisplayNode& tip = *player.find("cont_miniGame_chalk_center")->getNode();
        player.touch(SDL_FINGERDOWN, tip.localToScreen({0, -95}));
        // begin() left "day" at 0, so another value means that the server has booked the practice,
        // and the rubbing stops. The 300 strokes are the limit if that never happens.
        for (int i = 0; i < 300 && player.practice()["day"].whole() == 0; ++i) {
            const int turn = i % 12;
            // Across, a wave of 12 steps: turn 0 gives -95, turn 3 gives 0, turn 6 gives 95, turn
            // 9 is back at 0. Each step also goes 0.9 down from -95, so the lower edge at 95 is
            // reached after some 211 steps.
            player.touch(SDL_FINGERMOTION,
                         tip.localToScreen({95.0 * (turn < 6 ? turn - 3 : 9 - turn) / 3, i * 0.9 - 95}));
            if (i == 120) player.shoot("practice_chalk");
        }
        player.touch(SDL_FINGERUP, tip.localToScreen({0, 95}));
    };
    player.begin(2, "area_miniGame_chalk");
    rub();
    player.collect();
    CHECK(player.starsOf(2) == 3);

    player.begin(2, "area_miniGame_chalk");
    // The same rubbing, only begun 12 seconds later, must bring one star and not three.
    player.wait(12);
    player.shoot("practice_chalk_late");
    rub();
    player.collect();
    CHECK(player.starsOf(2) == 1);
}

TEST_CASE("the rack: missing balls find their places, those beside it go back") {
    Learner player;
    player.begin(3, "cont_miniGame_target_ball_01");
    player.wait(1);
    player.shoot("practice_rack");
    const Point rack = player.origin("cont_miniGame_triangle_ball_05");
    // Reads the ball's place at each call, so it also serves after a ball has moved back.
    const auto ball = [&](int place) {
        return player.origin("cont_miniGame_target_ball_0" + std::to_string(place));
    };
    // Dropped 60 beside its place, the ball has to return. The half second lets it, before it is
    // taken up again.
    player.drag(ball(1), {ball(1).x, ball(1).y + 60});
    player.wait(0.5);
    // Done by single touches and not by drag(), so that a picture can be taken while the ball is
    // held.
    player.touch(SDL_FINGERDOWN, ball(1));
    player.touch(SDL_FINGERMOTION, rack);
    player.wait(0.5);
    player.shoot("practice_rack_drag");
    player.touch(SDL_FINGERUP, rack);
    // All are dropped on the same point of the rack; the game has to bring each to its own gap.
    // The first miss must not cost a star.
    for (int place = 2; place <= 6; ++place) player.drag(ball(place), rack);
    player.wait(1);
    player.shoot("practice_rack_done");
    player.collect();
    CHECK(player.starsOf(3) == 3);
}

TEST_CASE("the eye: balls are turned until the right number is found") {
    Learner player;
    player.begin(4, "area_minigame_eye_ball_1");
    player.shoot("practice_eye");
    int turned = 0;
    const auto isFound = [&] {
        for (int ball = 1; ball <= 4; ++ball)
            if (player.sees("spi_minigame_eye_rihgt_" + std::to_string(ball))) return true;
        return false;
    };
    // Stops as soon as a mark shows, so afterwards turned is the number of balls it took, at most
    // 4.
    for (; turned < 4 && !isFound(); ++turned) {
        const DisplayNode& ball =
            *player.find("cont_minigame_eye_ball_" + std::to_string(turned + 1))->getNode();
        player.drag(ball.localToScreen({-110, 0}), ball.localToScreen({150, 0}), 12);
        if (turned == 0) player.wait(0.5), player.shoot("practice_eye_first");
    }
    player.wait(0.5);
    player.shoot("practice_eye_done");
    player.collect();
    // Found with the first ball brings 3 stars, with the second or third 2, and with the fourth 1.
    CHECK(player.starsOf(4) == (turned == 1 ? 3 : turned == 4 ? 1 : 2));
}

TEST_CASE("the cue: parts on wrong names go back, and the game waits for the last one") {
    Learner player;
    player.begin(5, "cont_miniGame_cueEquip_1");
    player.wait(1);
    player.shoot("practice_cue");
    const auto at = [&](const char* name, int place) { return player.origin(name + std::to_string(place)); };
    // Which name belongs to which part isn't known here, so each part is tried on all six until
    // the reward button shows that the last one has found its place.
    for (int part = 1; part <= 6; ++part)
        for (int name = 1; name <= 6 && !player.sees("btn_signIn_reward"); ++name) {
            player.drag(at("cont_miniGame_cueEquip_", part), at("cont_miniGame_cueEquip_top_", name), 2);
            player.wait(0.3);
            if (part == 3 && name == 2) player.shoot("practice_cue_wrong");
            // With the 0.3 before it, this gives a part on a wrong name time to go back, since the
            // next drag starts from where the part is then.
            player.wait(0.5);
        }
    player.collect();
    CHECK(player.starsOf(5) == 1);
}

TEST_CASE("each request of the practice refused, unanswered, and cut by the game's end") {
    Learner player;
    player.open("main");
    // First a refusal, then an empty value, which stands for no answer at all. Both must lead back
    // to the lobby without the practice being shown.
    for (const Value& answer : {failed(9999), Value()}) {
        player.server->scripted = {{info, answer}};
        leaveFor("signIn");
        player.wait(1);
        CHECK(!player.sees("txt_signIn_s"));
        REQUIRE(player.awaits("btn_mainui_cue", 60));
        player.server->scripted.clear();
    }
    const auto play = [&] {
        player.tap("btn_miniGame_hand_1");
        player.tap("btn_miniGame_hand_2");
    };
    player.begin(1, "btn_miniGame_hand_1");
    player.server->scripted = {{result, failed(9999)}};
    play();
    REQUIRE(player.awaits("btn_frameIcon_confirm"));
    player.wait(1);
    player.shoot("practice_refused");
    // Changed before the tap, because confirming sends the result again, and this second attempt
    // is the one to stay unanswered.
    player.server->scripted = {{result, Value()}};
    player.tap("btn_frameIcon_confirm");
    // Lets the first window go, so that the wait below can't take it for the one that follows the
    // silence.
    player.wait(2);
    REQUIRE(player.awaits("btn_frameIcon_confirm", 60));
    // Two failed attempts have booked nothing; the third, answered by the server itself, brings
    // the count to 1.
    CHECK(player.practice()["times"].whole() == 0);
    player.server->scripted.clear();
    player.tap("btn_frameIcon_confirm");
    player.collect();
    CHECK(player.practice()["times"].whole() == 1);

    // Today's was played: the way in is closed, and says so.
    leaveFor("signIn");
    player.wait(2);
    CHECK(player.awaits("btn_mainui_cue"));

    player.begin(1, "btn_miniGame_hand_1");
    const double chips = player.kept().info()["chip"].number();
    play();
    player.wait(0.015); // it is on its way when the game ends
    player.start();
    player.enter();
    REQUIRE(player.awaits("btn_mainui_cue", 30));
    CHECK(player.isPaid());
    // Whether the result arrived before the game ended is left open. Either is right, as long as
    // the chips grew exactly when the practice was booked.
    const bool wasBooked = player.practice()["times"].whole() == 1;
    CHECK((player.kept().info()["chip"].number() > chips) == wasBooked);
}
