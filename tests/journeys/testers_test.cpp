// The tools of those who build the game.
#include "engine/core/number.h"
#include "game/base/net_manager.h"
#include "game/testers/frames.h"
#include "game/testers/key_node.h"
#include "game/testers/net_base.h"
#include "game/testers/test_net.h"
#include "tests/journeys/striker.h"
#include "tests/support/log_text.h"

#include <bit>

namespace {
// What the game tells of one matter from now on.
std::shared_ptr<LogText> readLog(Program& program, Category about) {
    // Returns a text that goes on growing while the test runs. The level is set for the whole log,
    // but only lines of the given category get into this text, so two categories can be read side
    // by side.
    const auto log = std::make_shared<LogText>();
    program.log.setLogLevel(Level::DEBUG);
    program.log.getLogger(about).addAppender("test", log);
    return log;
}

struct Tester : Journey {
    Tester() {
        // Set before enter(), so that the server has it when the player comes in; the switches for
        // the tools are set once the game runs.
        server->settings.grown = true;
        complaints->announced = {"[MARK]"};
        enter();
        for (const char* tool : {"isUIGM", "isOpenFpsShow"}) config().debugcfg.set(tool, true);
    }

    // Sends one half of a key press and steps one frame so that the game takes it in. Without the
    // other half the key stays down, which is how tests hold a key or combine two. The event names
    // only the key and carries no modifier bits.
    void turn(SDL_Keycode key, Uint32 type) {
        SDL_Event event{};
        event.type = type;
        event.key.keysym.sym = key;
        SDL_PushEvent(&event);
        program->host.step(Journey::aFrame());
    }
    void press(SDL_Keycode key) {
        turn(key, SDL_KEYDOWN), turn(key, SDL_KEYUP);
        wait(0.1);
    }
    // A button of the panel, by its place there.
    void tapButton(int place) {
        // The panel fills columns of 15 buttons from top to bottom, 162 apart and with rows 42
        // apart. Place 19 is column 1, row 4: x = 162 * 2 - 80 = 244 and y = 38 + 168 - 20 = 186.
        // The division of place by 15 has to stay one of whole numbers.
        tapAt(display().contentToScreen({162.0 * (place / 15 + 1) - 80, 38 + 42.0 * (place % 15) - 20}));
        wait(5); // a refusal shows its tip
    }
    double chips() { return kept().info()["chip"].number(); }
};

// One of several fingers, at a place of the design.
void put(int finger, ui::TouchEvent::Type type, Point at) {
    // Goes to the touches directly and not through an SDL event, with a finger number of its own,
    // so several fingers can be down at once.
    ui::touches().touch(finger, type, display().contentToScreen(at), app().time());
}
// Puts the finger down and moves it in ten even steps, a sixtieth of a second before each. It does
// not lift the finger: the caller looks at what is held and then has to send up for the same
// finger.
void slide(Tester& player, int finger, Point from, Point to) {
    put(finger, ui::TouchEvent::Type::down, from);
    for (int i = 1; i <= 10; ++i) {
        player.watch(1 / 60.0);
        put(finger, ui::TouchEvent::Type::move,
            {from.x + (to.x - from.x) * i / 10, from.y + (to.y - from.y) * i / 10});
    }
}

void useSamples(Tester& player) {
    CHECK(player.textOf("olderTold") == "Filled");
    for (int i = 0; i < 4; ++i) player.tap("olderPress"); // to the full star
    player.shoot("room_olderWidgets3_full");
    player.tap("olderSecond");
    for (const Point cell : {Point{300, 460}, {560, 120}}) player.tapAt(display().contentToScreen(cell));
    player.tapAt(display().contentToScreen({720, 120}));
    // The first place in this column leaves the told text as it was; only the second changes it.
    CHECK(player.textOf("olderTold") == "Filled");
    player.tapAt(display().contentToScreen({720, 165}));
    CHECK(player.textOf("olderTold") == "Around the clock");
    using enum ui::TouchEvent::Type;
    slide(player, 1, {500, 550}, {420, 550});
    // Checked while the finger is still down, so the picture has to change during the slide and
    // not on release.
    CHECK(player.textOf("olderTold") == "Picture 2");
    put(1, up, {420, 550});
    slide(player, 1, {560, 400}, {560, 250});
    put(1, up, {560, 250});

    // The first finger stays down while the second slides, so the picture shows both held. Nothing
    // is dropped before the two are lifted.
    slide(player, 1, {110, 250}, {60, 400});
    slide(player, 2, {740, 390}, {820, 300});
    player.shoot("room_olderWidgets3_held");
    put(1, up, {60, 400}), put(2, up, {820, 300});
    CHECK(player.textOf("olderTold") == "Dropped");
}
} // namespace

TEST_CASE("the panel sends what is tapped, and the server does it for testers alone") {
    Tester player;
    REQUIRE(player.awaits("btn_mainui_cue"));
    player.wait(2);
    // The number of stages tells whether the panel is open: it adds one, and a tap on a button
    // takes it away again.
    const size_t stages = display().getStages().size();
    const double before = player.chips();
    constexpr int currency = 19, toAll = 44;
    player.press(SDLK_g);
    player.shoot("gm_panel");
    CHECK(display().getStages().size() == stages + 1);
    player.tapButton(currency);
    CHECK(display().getStages().size() == stages);
    // The server doesn't know this player as a tester yet, so the same button that gives 100,000
    // further down must leave the chips as they are.
    CHECK(player.chips() == before);
    player.server->settings.testers = {userInfo().getUid()};
    player.press(SDLK_g);
    player.tapButton(currency);
    CHECK(player.chips() == before + 100'000);
    // What everybody hears of asks first.
    player.press(SDLK_g);
    player.tapButton(toAll);
    // The tap has only led to a question on the phone so far.
    CHECK(player.phone.asked.size() == 1);
    // The same key opens the panel and closes it, so two presses leave the number of stages
    // unchanged.
    player.press(SDLK_g), player.press(SDLK_g);
    CHECK(display().getStages().size() == stages);
}

TEST_CASE("the server answers every request of testers") {
    Tester player;
    REQUIRE(player.awaits("btn_mainui_cue"));
    player.wait(2);
    player.server->settings.testers = {userInfo().getUid()};
    std::string refused;
    for (const TestOrder& order : TestNet::orders()) {
        CAPTURE(order.name);
        bool isAnswered = false;
        // Each order goes out without arguments, so many may well be refused. A refusal counts as
        // an answer; only an unknown command fails here. The names of the refused are gathered for
        // the check at the end.
        net<TestNet>().send(order.name, {}, [&](const Value& error, const Value&) {
            isAnswered = true;
            CHECK(error != Value(errors::unknownCommand));
            if (error.truth()) refused += std::string(order.name) + " ";
        });
        // The reply has to come within this wait, since its callback writes to the isAnswered of
        // this round.
        player.wait(20); // to the end of its tip
        CHECK(isAnswered);
    }
    // Of those that need nobody and nothing else, none is.
    for (const char* name : {"exchange ", "testMaster ", "addCrad "})
        CHECK_MESSAGE(refused.find(name) == refused.npos, refused);
}

TEST_CASE("the clock, the trees and what the game takes can be looked at by keys") {
    Tester player;
    REQUIRE(player.awaits("btn_mainui_cue"));
    config().debugcfg.set("isUIGM", false);
    // With isUIGM off, the key must do nothing and the clock keep its speed of 1.
    player.press(SDLK_SPACE);
    CHECK(player.program->host.speed == 1); // whoever only plays halts nothing
    config().debugcfg.set("isUIGM", true);
    player.press(SDLK_2), player.press(SDLK_MINUS);
    CHECK(player.program->host.speed == doctest::Approx(1.6));
    player.press(SDLK_1);
    // Two logs at once, of different categories: one for what the keys print about the scene, the
    // other for the frame rate.
    const auto clips = readLog(*player.program, Category::ACTION),
               rate = readLog(*player.program, Category::DEFAULT);
    for (const SDL_Keycode key : {SDLK_d, SDLK_a, SDLK_s, SDLK_f, SDLK_m}) player.press(key);
    CHECK(clips->text.find("scene_main") != clips->text.npos);
    // The frame rate is written only now and then, so the test waits for its line.
    player.wait(6);
    CHECK(rate->text.find("FPS:") != rate->text.npos);
    player.shoot("memory");
    player.press(SDLK_m);
    leaveFor("main");
    player.wait(1);
    player.press(SDLK_m);
    // The memory stage has to stand last, above those of the screen that was just entered.
    CHECK(display().getStages().back()->name == "memoryTest"); // screens may have brought stages of their own
    player.press(SDLK_w);
    player.shoot("names");
    player.tap("btn_mainui_friend");
    player.wait(1);
    player.shoot("names_dialog");
}

TEST_CASE("arrow keys show what a screen is made of, one by one, and ctrl+R enters it anew") {
    Tester player;
    REQUIRE(player.awaits("btn_mainui_cue"));
    player.wait(1);
    const auto log = readLog(*player.program, Category::RES);
    // From the last "frame " to the end of the text. It may only be called once a frame has been
    // logged, since substr() throws when rfind() has found nothing.
    const auto last = [&log] { return log->text.substr(log->text.rfind("frame ")); };
    const auto lobby = [&player] {
        return player.sees("btn_mainui_cue") && player.sees("btn_mainui_friend");
    };
    for (const SDL_Keycode key : {SDLK_LEFT, SDLK_RIGHT}) player.press(key);
    CHECK(last().starts_with("frame 2: "));
    player.shoot("frame_2");
    // From frame 2 the first press leads to frame 1, and the other two must stay there.
    for (int i = 0; i < 3; ++i) player.press(SDLK_LEFT);
    CHECK(last().starts_with("frame 1: "));
    // Only one frame is shown at a time, so the two buttons of the lobby can't both be visible.
    CHECK_FALSE(lobby());
    player.press(SDLK_d);
    CHECK(log->text.find("】[hide]") != log->text.npos);

    // Ctrl goes down and stays down while R is pressed, and comes up after it. As the events carry
    // no modifier bits, the game can only know of ctrl from its own key event, so this order
    // matters.
    const auto enterAnew = [&player] {
        player.turn(SDLK_LCTRL, SDL_KEYDOWN);
        player.press(SDLK_r);
        player.turn(SDLK_LCTRL, SDL_KEYUP);
        player.wait(2);
    };
    enterAnew();
    CHECK(lobby());
    leaveFor("peakGame", {3});
    player.wait(1);
    // Read only after the level has been entered once, so the line found below must come from the
    // second entry. It shows that the screen is entered anew with the argument 3 it was first
    // given.
    const auto levels = readLog(*player.program, Category::LOGIC);
    enterAnew();
    CHECK(levels->text.find("peak level 3") != levels->text.npos);
    player.press(SDLK_w);
    player.shoot("names_table");
    player.press(SDLK_w);

    // Widgets of one's own.
    const std::vector<gameui::UIPtr> own = {player.find("btn_menuGame_l")->shared_from_this(),
                                            player.find("btn_menuGame_r")->shared_from_this()};
    showFrames(own);
    // Three steps over two widgets: the last must stay at frame 2, with the first widget hidden.
    for (int i = 0; i < 3; ++i) player.press(SDLK_RIGHT);
    CHECK(last() == "frame 2: btn_menuGame_r\n");
    CHECK_FALSE(own[0]->isVisible());

    // The login can't be entered by a key, and stays.
    player.start();
    // Set once more, because the constructor did so before this start. With the keys switched off,
    // the check below would prove nothing.
    config().debugcfg.set("isUIGM", true);
    player.closeNews();
    enterAnew();
    CHECK(player.sees("btn_luncher_startGame"));
}

TEST_CASE("a key tells of itself as long as its agent lives") {
    Tester player;
    REQUIRE(player.awaits("btn_mainui_cue"));
    // The key node hangs on this agent alone, so the test can end its life without leaving the
    // screen.
    const Agent agent = app().root()->createAgent();
    KeyNode key(agent, "P");
    std::string told;
    double held = 0;
    key.evKeyDown.add([&] { told += "down "; });
    key.evKeyUp.add([&] { told += "up "; });
    key.evStopHolding.add([&] { told += "over "; });
    key.evKeyHolding.add([&](double seconds, double) { held = seconds; });
    player.turn(SDLK_p, SDL_KEYDOWN);
    player.wait(1);
    CHECK(held == doctest::Approx(1).epsilon(0.1));
    // Another key is let go while P is held. It must not count as P's release, which the single
    // "up" in told shows.
    player.turn(SDLK_o, SDL_KEYUP);
    player.turn(SDLK_p, SDL_KEYUP);
    player.wait(1);
    // A second has passed since the release. Had the holding gone on, held would be near 2 by now.
    CHECK(held < 1.2);
    CHECK(told == "down up over ");
    agent->remove();
    player.press(SDLK_p);
    CHECK(told == "down up over ");
}

TEST_CASE("rooms of testers open by their names, and are left again") {
    Tester player;
    REQUIRE(player.awaits("btn_mainui_cue"));
    player.wait(2);
    player.complaints->announced.push_back("olderWidgets");
    for (const char* room :
         {"connTest", "famousReadyTest", "olderWidgets", "olderWidgets3", "olderWidgets5"}) {
        CAPTURE(room);
        // Taken anew for each room, and compared after the way back: a room must not leave a stage
        // behind.
        const size_t stages = display().getStages().size();
        CHECK(leaveFor(room));
        player.wait(1);
        // The name is turned into a string because == between two char pointers would compare
        // addresses and not letters.
        if (room == std::string("connTest")) {
            player.tapAt(display().contentToScreen({350, 50}));
            player.wait(4);
            player.shoot("room_connTest_on");
        }
        if (room == std::string("famousReadyTest")) CHECK(player.sees("btn_mainFamous_treasure"));
        if (room == std::string("olderWidgets")) {
            player.tap("olderHome");
            player.tapAt(display().contentToScreen({495, 422})); // pop up
            player.tapAt(display().contentToScreen({600, 300})); // beside all: the light
            player.wait(1);
            player.shoot("room_olderWidgets_lit");
            player.tapAt(display().contentToScreen({635, 422})); // the dialog
            player.wait(1);
            player.shoot("room_olderWidgets_dialog");
            player.tap("btn_singleFrame_confirm");
            player.wait(0.5);
            CHECK_FALSE(player.sees("btn_singleFrame_confirm"));
        }
        if (room == std::string("olderWidgets3")) useSamples(player);
        if (room == std::string("olderWidgets5")) {
            player.tapAt(display().contentToScreen({105, 582})); // a headline
            player.tapAt(display().contentToScreen({255, 582})); // the coach
            player.wait(1);
            CHECK(player.sees("txt_guide_1"));
            CHECK(player.sees("text_01"));
            const Point button = Journey::middle(*player.find("btn_cueDescBtn_1"));
            player.touch(SDL_FINGERDOWN, button);
            // The finger rests on the button for 1.2 seconds, so the picture shows what a long
            // press brings up; it is lifted only after that.
            player.watch(1.2);
            player.shoot("room_olderWidgets5_held");
            player.touch(SDL_FINGERUP, button);
        }
        player.shoot(std::string("room_") + room);
        CHECK(leaveFor("main"));
        player.wait(2);
        CHECK(display().getStages().size() == stages);
    }
}

TEST_CASE("the log file tells of a login, but not the keys to the player") {
    Journey player;
    player.program->log.addAppender(std::make_shared<FileAppender>(), "file", true);
    player.come();
    player.wait(10);
    std::string text;
    for (const std::string& file : files::list("data://"))
        if (file.starts_with("myLog")) files::read("data://" + file, text);
    // Finding the masked token proves two things: the login did get into the file, and its value
    // was replaced on the way.
    CHECK(text.find(R"("token":"***")") != text.npos);
    // Without a session id the next check would have nothing to look for.
    REQUIRE(!netManager().sid.empty());
    CHECK(text.find(netManager().sid) == text.npos);
}

TEST_CASE("the older widgets' second page shows each tween") {
    Tester player;
    REQUIRE(player.awaits("btn_mainui_cue"));
    player.wait(2);
    const size_t stages = display().getStages().size();
    CHECK(leaveFor("olderWidgets2"));
    player.film("motions_scroll", 20, 0.1);
    constexpr int cells = 13; // and one that leads on
    for (int cell = 0; cell < cells; ++cell) {
        // Six cells to a row, 140 apart, and rows 54 apart. Cell 7 is column 1, row 1, so the tap
        // goes to x = 135 + 140 = 275 and y = 46 + 54 = 100.
        player.tapAt(display().contentToScreen({135.0 + 140 * (cell % 6), 46.0 + 54 * (cell / 6)}));
        // Two pictures for each tween, 0.6 and 1.2 seconds after the tap. The wait of a second
        // behind them lets it come to its end before the next cell is tapped.
        for (const char* moment : {"_early", "_late"}) {
            player.wait(0.6);
            player.shoot("motion_" + std::to_string(cell + 1) + moment);
        }
        player.wait(1);
    }
    CHECK(leaveFor("main"));
    player.wait(2);
    CHECK(display().getStages().size() == stages);
}

TEST_CASE("a connection made by hand tells how it is: there, slow, lost, or none") {
    Tester player;
    REQUIRE(player.awaits("btn_mainui_cue"));
    NetBase net;
    std::string told;
    net.evHeartBeat.add([&](const Value& error, const std::string&) {
        // Notes only changes, since heartbeats repeat themselves. No error is written as nothing
        // and so adds a lone space. Every entry ends with a space, so this one can only be added
        // while told is empty: a return to no error after 1002 leaves no mark.
        if (const std::string now = written(error) + " "; !told.ends_with(now)) told += now;
    });
    const auto connect = [&] {
        net.testConnect([](const std::shared_ptr<Connection>&, const std::string&) {});
        player.wait(5);
    };
    connect();
    // Silence for 3 seconds, with the connection still there, brings 1002. Closing it then brings
    // 1001, and connecting without a server 1003, in the order of the string below.
    player.network->weather.silent = true;
    player.wait(3);
    player.network->weather.silent = false;
    net.closeConnection();
    player.server = nullptr;
    connect();
    CHECK(told == " 1002 1001 1003 ");
}

TEST_CASE("a request that the panel hasn't is sent from the start, by its name") {
    Tester player;
    REQUIRE(player.awaits("btn_mainui_cue"));
    // The order is done for testers alone, so the player has to be one before the screen sends it.
    player.server->settings.testers = {userInfo().getUid()};
    CHECK(leaveFor("testRequest", {"finishGuide", Value::of({{"guideId", "17203001"}})}));
    REQUIRE(player.awaits("btn_mainui_cue"));
    player.wait(1);
    // Looks at what is kept of the player, not at the screen, to see that the order was carried
    // out.
    CHECK(player.kept().info()["guide"]["17203001"].truth());
}

TEST_CASE("a run of the peak challenge goes on as long as the lives last") {
    Striker player;
    // In this mode the force is given as it is and not divided by what the cue adds, or the
    // strokes would differ from those that were worked out.
    player.isCueFelt = false;
    player.come();
    CHECK(leaveFor("peakReady"));
    player.wait(2);
    player.shoot("peak_ready");
    player.tap("btn_readyStart_start");
    REQUIRE(player.awaits("btn_menuGame_r"));
    player.wait(2);
    player.shoot("peak_game");
    // A set bit stands for a ball that is not on the table, so 16 less the set bits is the number
    // of balls, the cue ball included.
    const auto balls = [&player] { return 16 - std::popcount(player.table().getMapFlag()); };

    // The cue ball comes back out of a pocket.
    const auto log = readLog(*player.program, Category::LOGIC);
    player.scratch();
    player.wait(6);
    // Both searches give the first place in the text, so the freeball entry has to come before the
    // hit. If it were missing, find() would give npos, the largest value, and the check would
    // fail.
    CHECK(log->text.find(R"("type":"freeball")") < log->text.find(R"("type":"hit")"));
    CHECK(log->text.find(R"("times":1)") != log->text.npos);
    REQUIRE(player.table().isOnTable(0));
    player.shoot("peak_scratch");

    // Good play finds the ball that opens the next level, with more balls than there were.
    const int before = balls();
    int shots = 0;
    // Before each shot last takes the current number, so the loop ends when a shot leaves more
    // balls than it found. With 4 balls, one potted gives 3, and 3 <= 4 goes on; if the next shot
    // opens a level with 5, 5 <= 3 ends it. The limit of 30 stops a run that never gets there.
    for (int last = before; balls() <= last && shots < 30; ++shots) {
        last = balls();
        player.playOn();
        player.wait(12);
    }
    CHECK(shots < 30);
    player.shoot("peak_next");
    player.tap("btn_menuGame_l");
    player.wait(1);
    player.shoot("peak_score");
    player.tap("btn_pop_main_close");
    player.wait(1);
    for (int shot = 0; shot < 8; ++shot) {
        player.pull(0.03);
        player.wait(8);
    }
    player.shoot("peak_over");
    player.tap("btn_menuGame_r");
    player.wait(1);
    // Its tips come in the first two runs only.
    for (const bool isTold : {true, false}) {
        // The run above was the first, so these two are the second and the third: tips once more,
        // then none.
        CHECK(leaveFor("peakGame"));
        player.wait(3);
        CHECK(player.sees("img_guide_01_01") == isTold);
    }
    CHECK(leaveFor("main"));
    player.wait(2);
}

TEST_CASE("a run of the peak challenge begins at any level of its map that there is") {
    Striker player;
    player.come();
    CHECK(leaveFor("peakLevels"));
    player.wait(1);
    player.shoot("peak_levels");
    // There is no level to play here: the button brings a tip, and no table opens.
    CHECK(leaveFor("peakLevels", {21}));
    player.wait(1);
    player.shoot("peak_levels_last");
    player.tap("btn_masterBig_exam");
    CHECK(player.awaits("txt_pushTips_content"));
    CHECK_FALSE(player.sees("btn_menuGame_r"));
    CHECK(leaveFor("peakLevels"));
    player.wait(1);
    // Half a cell past the second: with cells 146 wide, 2.5 * 146 = 365 is the middle of the
    // third.
    player.tapIn("hor_peakLevels", {2.5 * 146, 80});
    REQUIRE(player.awaits("btn_menuGame_r"));
    player.wait(1);
    CHECK(std::popcount(player.table().getMapFlag()) == 16 - 9); // the third has eight balls
}

TEST_CASE("turns and the end of a served table come as pushes, and never while balls roll") {
    Striker player;
    player.come();
    CHECK(leaveFor("servedTable"));
    const auto push = [](const char* event, std::initializer_list<Value::Field> fields = {}) {
        const Value message = Value::of(fields);
        message.set("cmd", event);
        netManager().base_pool.evOnRequest(message);
    };
    const auto cueBall = [&player] { return player.seen().map[0]; };
    const int spot = cueBall();
    // A number written as text counts like a number. The message after it has no usable place and
    // must not replace this one.
    push("play.free_ball", {{"x", "-40000"}, {"y", 0}});
    push("play.free_ball", {{"x", "far away"}, {"y", 1e9}});
    // The push is held back at first: after 2.8 seconds the cue ball still lies on its spot, and
    // 0.6 seconds later it has been moved.
    player.wait(2.8);
    CHECK(cueBall() == spot);
    player.wait(0.6);
    // Read back from where the ball is drawn, so it is compared with a tolerance, here about 40
    // units.
    CHECK(cueBall() == doctest::Approx(-40000).epsilon(0.001));
    player.wait(1);

    player.strike({20000, -pool::ONE, 0, 0, 0});
    // Sent while the cue ball rolls towards negative x. It is still out beyond -40000 after 0.6
    // seconds, and goes to 0 only once the balls lie.
    push("play.free_ball", {{"x", 0}, {"y", 0}});
    player.wait(0.6);
    CHECK(cueBall() < -40000);
    player.wait(10);
    CHECK(cueBall() == 0);

    // The first end holds: neither the move of the cue ball nor the win that follows may change
    // anything, so it still lies at 0 when the result is shown.
    push("play.lose"), push("play.free_ball", {{"x", -20000}, {"y", 0}}), push("play.win");
    REQUIRE(player.awaits("btn_resultBg_right"));
    player.wait(2);
    player.shoot("served_lost");
    CHECK(cueBall() == 0);
}

TEST_CASE("testers play on the older tables to their end, and again") {
    Striker player;
    player.come();
    for (const std::string room : {"servedTable", "olderTable"}) {
        CAPTURE(room);
        // The two tables differ in whether the cue changes the force, and play() has to reckon
        // with that so that a stroke comes out as it was worked out.
        player.isCueFelt = room == "servedTable";
        CHECK(leaveFor(room));
        player.wait(3);
        // The way back from seen(): from table units to the place in the ball layer and from there
        // to the screen. It looks anew on each call, since the balls move in between.
        const auto glassOf = [&player](size_t ball) {
            const TableState balls = player.seen();
            return player.find("cont_contentGame_ball")
                ->getNode()
                ->localToScreen(formula::physics2ccs(balls.map[2 * ball], balls.map[2 * ball + 1]));
        };
        player.tapAt(glassOf(1));
        player.wait(0.5);
        player.shoot(room);
        if (room == "olderTable")
            CHECK(player.find("s9_contentGame_line_3")->getSize().width == doctest::Approx(40).epsilon(0.05));
        player.scratch();
        player.film(room + "_scratch", 30, 0.1);
        player.wait(6);
        CHECK(player.table().isOnTable(0));
        player.shoot(room + "_foul");
        if (room == "servedTable") {
            // Level with the cue ball and 100 pixels beyond ball 1. After a foul here the ball may
            // lie past the line, so its x must come out above 0.
            const Point from = glassOf(0), to{glassOf(1).x + 100, from.y};
            player.touch(SDL_FINGERDOWN, from);
            for (const Point& at : {from, to}) player.touch(SDL_FINGERMOTION, at);
            player.touch(SDL_FINGERUP, to);
            CHECK(player.seen().map[0] > 0); // anywhere
        }
        // Ends with the result or after 30 shots; in the latter case the REQUIRE below fails
        // instead of the loop running on.
        for (int shots = 0; shots < 30 && !player.sees("btn_resultBg_right"); ++shots) {
            player.playOn();
            player.wait(12);
        }
        REQUIRE(player.awaits("btn_resultBg_right"));
        player.wait(3);
        player.shoot(room + "_result");
        player.tap("btn_resultBg_right");
        player.wait(3);
        CHECK_FALSE(player.sees("btn_resultBg_right"));
        // A new table has begun with four balls, the cue ball among them: 16 - 12 = 4.
        CHECK(std::popcount(player.table().getMapFlag()) == 12);
    }
    CHECK(leaveFor("main"));
    player.wait(1);
}
