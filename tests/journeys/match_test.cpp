// The match's screen and its controls, by touches.
#include "game/frame/director.h"
#include "game/general/config_talk.h"
#include "game/match/logic_gamemenu.h"
#include "game/match/logic_poolgeneral.h"
#include "game/match/net_praise.h"
#include "game/match/results/logic_gameresult.h"
#include "game/match/scene_game.h"
#include "game/match/table/action_cue.h"
#include "game/match/table/bezier.h"
#include "game/match/table/logic_gameaim.h"
#include "game/match/table/logic_gameball.h"
#include "game/match/table/logic_gametable.h"
#include "game/match/table/logic_gameturning.h"
#include "game/match/table/widget_gearbar.h"
#include "game/match/table/widget_powerbar.h"
#include "game/match/titles/logic_gamecountdown.h"
#include "game/match/titles/title_ballrow.h"
#include "game/match/titles/title_card.h"
#include "game/match/titles/title_signs.h"
#include "game/match/titles/widget_msgtips.h"
#include "game/match/titles/widget_titlebg.h"
#include "game/session/net_newcue.h"
#include "game/session/user_info.h"
#include "tests/journeys/journey.h"

#include <cmath>
#include <numbers>
#include <random>
#include <vector>

namespace {
// A match's scene without a match: the constructor dresses it by hand, and a test then switches on
// the control it is about and listens to its events. What the match would do with an event, such
// as redrawing the control, the test's listeners do themselves.
struct Parlour : Journey {
    std::shared_ptr<Scene_game> scene;
    // Turns lengths of the design into lengths of a touch: at a content scale of 2, 100 of the
    // design are 50 here. It is read once, so it doesn't follow a window that changes its size
    // later.
    const double pixel = 1 / display().getContentScale(); // of the design

    Parlour() {
        arrive();
        GDirector().refreshStage();
        scene = std::make_shared<Scene_game>();
        scene->tableLogic->setTableByID("10601001");
        Widget_titleBg& title = *scene->titleBgWidget;
        // The parts are added before the lines below fill them through playerInfo, enemyInfo, the
        // two ball rows and pingInfo.
        title.addPlayerInfo(), title.addEnemyInfo(), title.addLeftBallHoles(), title.addRightBallHoles();
        title.addPingInfo(), title.setLeftBtn("club", false);
        title.playerInfo->setInfo(Value::of({{"nickname", "Otto"}, {"head", "12601003"}, {"vipLv", 2}}));
        title.enemyInfo->setInfo(Value::of({{"nickname", "Wilhelmina"}, {"head", "12601008"}, {"vipLv", 0}}));
        title.playerInfo->setRingByID("12501001"), title.enemyInfo->setRingByID("");
        title.leftBallBg->initTargetBalls(pool::Group::solids),
            title.rightBallBg->initTargetBalls(pool::Group::stripes);
        title.pingInfo->setPingState(24);
        scene->menuLogic->setBtIcon("club");
        scene->powerBarWidget->setVipShow(false), scene->gearBarWidget->setVipShow(false);
        scene->setTurner(0);
        wait(0.5);
    }
    // This runs before the members and the Journey beneath are destroyed, so the scene still has
    // its program while it is taken down.
    ~Parlour() { scene->remove(); }

    // The control must be there: what find returns is used unchecked.
    Point at(const std::string& name) { return middle(*find(name)); }
    void press(Point point) { touch(SDL_FINGERDOWN, point); }
    void release(Point point) { touch(SDL_FINGERUP, point); }
    // Pictures of so many frames, every so many.
    void film(const std::string& name, int frames, int every) {
        // A frame whose number divides by every is shot, and the others just pass. With 60 and 6
        // that makes ten pictures, from _100 to _154; starting at 100 keeps the names in order
        // when sorted.
        for (int i = 0; i < frames; ++i)
            i % every == 0 ? shoot(name + "_" + std::to_string(100 + i)) : wait(1 / 60.0);
    }
    // A finger's way on the glass, in so many frames.
    void slide(Point from, Point to, int frames = 12) {
        // It begins with the first step, not with from, because a press has already put the finger
        // there, and it ends exactly on to. Pressing and releasing are left to the caller.
        for (int i = 1; i <= frames; ++i)
            touch(SDL_FINGERMOTION,
                  {from.x + (to.x - from.x) * i / frames, from.y + (to.y - from.y) * i / frames});
    }
};
} // namespace

TEST_CASE("whose balls have all gone is shown the eight") {
    Parlour player;
    // Counts the nodes of the left row, its root included. The number stands for how many balls
    // are drawn, without knowing how one is built.
    const auto drawn = [&] {
        int nodes = 0;
        // A lambda can't name itself, so it is handed to itself as self in order to recurse.
        const auto count = [&](const auto& self, const DisplayNode& node) -> void {
            ++nodes;
            for (const auto& child : node.children()) self(self, *child);
        };
        count(count, *player.find("cont_titleBg_unit_titleBallBg_l")->getNode());
        return nodes;
    };
    BallRow& row = *player.scene->titleBgWidget->leftBallBg;
    const auto lose = [&](int ball) {
        row.targetBallsInBagAni(ball);
        // Three seconds let the ball's way into the bag end, or its moving nodes would be counted
        // too.
        player.wait(3);
        return drawn();
    };
    const int all = drawn();
    for (int ball = 1; ball < 6; ++ball) lose(ball);
    // The row holds the solids, 1 to 7, so after six losses the 7 alone is left. When that goes
    // too the count stays the same, because the eight takes its place; an empty row would count
    // fewer.
    const int one = lose(6);
    CHECK(one < all);
    CHECK(lose(7) == one);
    player.shoot("match_row_eight");
}

TEST_CASE("lives that are set for later give way to whatever the row is told meanwhile") {
    Parlour player;
    BallRow& row = *player.scene->titleBgWidget->leftBallBg;
    const auto lives = [&] {
        int seen = 0;
        const auto count = [&](const auto& self, const DisplayNode& node) -> void {
            const auto* widget = static_cast<const gameui::UIBase*>(node.uiObject);
            // A place for a life counts when something hangs below it. Nodes without a widget have
            // no uiObject, hence the test for null.
            if (widget && widget->name() == "ani_titleBall") seen += !node.children().empty();
            for (const auto& child : node.children()) self(self, *child);
        };
        count(count, *player.find("cont_titleBg_unit_titleBallBg_l")->getNode());
        return seen;
    };
    row.initLifeBalls(3);
    row.asyncLifeBalls(4);
    // The two waits close in on the delay: at 0.9 seconds the old three are still there, at 1.1
    // the four have come.
    player.wait(0.9);
    CHECK(lives() == 3);
    player.wait(0.2);
    CHECK(lives() == 4);
    // Two delayed settings in a row: the later one wins, and the two must not come up after it.
    row.asyncLifeBalls(2), row.asyncLifeBalls(4);
    player.wait(1.1);
    CHECK(lives() == 4);
    // Setting lives at once also drops the delayed three, which would otherwise overwrite the two
    // a second later.
    row.asyncLifeBalls(3), row.initLifeBalls(2);
    player.wait(1.1);
    CHECK(lives() == 2);
}

TEST_CASE("a way that fades is gone after a second, and at once for whoever plays on it") {
    Parlour player;
    const NodePtr layer = player.scene->symbols()["cont_tableGame_bezier"].getNode();
    const auto way =
        std::make_shared<Bezier>(player.scene->rtAgent, layer, Value::list({Value::list({0, 0, 400, 0})}));
    const auto arrows = [&] { return layer->children().size(); };
    way->play("arrowblue", 10, 100, 20);
    player.wait(1.1);
    // Makes sure that there are arrows to fade, or the checks for none below would prove nothing.
    REQUIRE(arrows() == 5);
    way->pathSlowHide();
    player.wait(0.5);
    // Half of the second has gone, so half of the opacity should be left, give or take what a
    // frame adds.
    for (const NodePtr& arrow : layer->children())
        CHECK(arrow->getAlpha() == doctest::Approx(0.5).epsilon(0.1));
    SUBCASE("nobody plays") {
        // The second call must not start the second anew. 1.1 seconds after the first call the
        // arrows are gone; counted from this one it would be just 0.6, and they would still be
        // seen.
        way->pathSlowHide(); // as it does already
        player.wait(0.6);
        CHECK(arrows() == 0);
    }
    SUBCASE("somebody does") {
        // Playing clears the fading arrows in the same call. A second later the new ones must be
        // at full opacity, which shows that the old fade doesn't go on working on them.
        way->play("arrowblue", 3, 100, 20);
        CHECK(arrows() == 0);
        player.wait(1);
        CHECK(arrows() == 3);
        CHECK(layer->children().front()->getAlpha() == 1);
    }
    way->remove();
}

TEST_CASE("a finger that is held ends with its control") {
    Parlour player;
    Widget_powerBar& bar = *player.scene->powerBarWidget;
    bar.setIsCanForce(true), bar.show();
    std::vector<int> struck;
    // The bar reports the force and leaves the drawing to its listener, so the force is handed
    // back to it here. Releases go to struck, which tells a shot called off (a 0) from no report
    // at all (empty).
    bar.evTouching.add([&](int force) { bar.updateView(force); });
    bar.evTouchUp.add([&](int force) { struck.push_back(force); });
    player.wait(0.5);
    const Point top = player.at("cut_powerBar_cue"), low{top.x, top.y + 150};

    SUBCASE("released, it strikes") {
        player.press(top), player.slide(top, low), player.release(low);
        REQUIRE(struck.size() == 1);
        CHECK(struck[0] > 20000);
    }
    SUBCASE("slid back, the shot is called off") {
        // Calling off is reported as a release with force 0, so a listener must not take every
        // evTouchUp for a stroke.
        player.press(top), player.slide(top, low), player.slide(low, top), player.release(top);
        CHECK(struck == std::vector{0});
    }
    SUBCASE("put away with the phone, it calls the shot off") {
        // No release is sent here: going to sleep has to end the touch by itself, with the same 0.
        player.press(top), player.slide(top, low), player.sleep(1);
        CHECK(struck == std::vector{0});
    }
    SUBCASE("switched off, its release means nothing, also in the next turn") {
        player.press(top), player.slide(top, low);
        // Switching off lets go of the finger for good. Though the bar is on again at once, the
        // moves and the release of that old touch must not reach it, while a new press works as
        // usual.
        bar.setIsCanForce(false);
        bar.setIsCanForce(true);
        player.slide(low, top), player.release(low);
        CHECK(struck.empty());
        player.press(top), player.slide(top, low), player.release(low);
        CHECK(struck.size() == 1);
    }
}

TEST_CASE("the aim turns with a finger, finer from afar, and goes where one taps") {
    Parlour player;
    Logic_gameAim& aim = *player.scene->aimLogic;
    // The aim is reported and shown separately, so this serves both as the first drawing and as
    // the listener that turns the cue after the finger.
    const auto show = [&](Aim to) { aim.setAim({480, -266}, rotationOf(to), 200); };
    show(aim.getAim()), aim.show(), aim.setIsCanAiming(true);
    aim.evTouching.add(show), aim.evTouchUp.add(show);
    const Point ball = player.find("nod_contentGame_cueBall")->getNode()->localToScreen({0, 0});
    // A point around the cue ball, at a distance in units of the design. The screen's y grows
    // downwards, so positive degrees go clockwise and -90 is straight up.
    const auto around = [&](double distance, double degrees) {
        const double angle = degrees / 180 * std::numbers::pi;
        distance *= player.pixel;
        return Point{ball.x + distance * std::cos(angle), ball.y + distance * std::sin(angle)};
    };
    const auto degrees = [&] { return rotationOf(aim.getAim()) / std::numbers::pi * 180; };

    SUBCASE("dragged") {
        // The ratio is how far the aim turns for each degree of the finger. 0.475 at 200 lies
        // midway between 0.7 and 0.25, and beyond 300 it falls no further. Twenty degrees of the
        // finger thus give 14, 9.5, 5 and 5.
        struct {
            double distance, ratio;
        } const rows[] = {{90, 0.7}, {200, 0.475}, {300, 0.25}, {380, 0.25}};
        for (const auto& row : rows) {
            CAPTURE(row.distance);
            // Read anew in each row, since a drag turns the aim on from where the last one left
            // it.
            const double before = degrees();
            player.press(around(row.distance, 0));
            for (int step = 1; step <= 20; ++step) player.touch(SDL_FINGERMOTION, around(row.distance, step));
            player.wait(0.1);
            player.release(around(row.distance, 20));
            CHECK(degrees() - before == doctest::Approx(20 * row.ratio).epsilon(0.03));
        }
    }
    SUBCASE("tapped") {
        // Without a move between press and release the ratio plays no part: the aim goes to the
        // very angle that was touched, here up and a little to the left.
        player.press(around(250, -100)), player.release(around(250, -100));
        CHECK(degrees() == doctest::Approx(-100).epsilon(0.001));
    }
    SUBCASE("switched off under the finger") {
        player.press(around(200, 0));
        // As with the power bar, a touch from before the switch stays dead after it, so sixty
        // degrees of sliding turn nothing.
        aim.setIsCanAiming(false), aim.setIsCanAiming(true);
        player.slide(around(200, 0), around(200, 60)), player.release(around(200, 60));
        CHECK(degrees() == 0);
    }
}

TEST_CASE("the spin is where the finger touches the large ball") {
    Parlour player;
    Logic_gameTurning& spin = *player.scene->turningLogic;
    spin.setIsCanTurning(true);
    spin.evTouching.add([&](Spin to) { spin.updateView(to); });
    // Gives the centre of the large ball on the screen, once a second has let the panel arrive.
    // Read earlier, it would be a point on the panel's way.
    const auto open = [&] {
        spin.show();
        player.wait(1);
        return player.find("nod_tunning")->getNode()->localToScreen({0, 0});
    };
    const Point middle = open();
    const auto beside = [&](double x, double y) {
        return Point{middle.x + x * player.pixel, middle.y + y * player.pixel};
    };
    // A single touch sets the spin and closes the panel, so each further touch needs an open()
    // before it.
    const auto touched = [&](double x, double y) {
        player.press(beside(x, y)), player.release(beside(x, y));
        player.wait(1);
        CHECK_FALSE(spin.isOpen());
        return spin.getSpin();
    };

    SUBCASE("on the ball, and beyond its rim") {
        // Half of ONE at 77.5 makes the ball's radius 155 in the design. 170 is therefore outside
        // and is held to exactly ONE.
        CHECK(touched(0, -77.5).y == doctest::Approx(-ONE / 2).epsilon(0.01));
        open();
        CHECK(touched(170, 0).x == ONE);
        open();
        CHECK(touched(-300, 0).x == ONE); // beside it a touch only closes
    }
    SUBCASE("from beside the ball the point is pulled along") {
        // The point moves by as much as the finger does, not to where the finger is: 62 of 155 is
        // 0.4, and x stays 0 though the finger is far to the left.
        player.press(beside(-300, 0)), player.slide(beside(-300, 0), beside(-300, 62));
        CHECK(spin.getSpin().y == doctest::Approx(0.4 * ONE).epsilon(0.01));
        CHECK(spin.getSpin().x == 0);
    }
    SUBCASE("a lesson takes only what it asks for") {
        // A touch 12 beside the middle is refused whole and leaves no spin, one 5 beside it is
        // taken. Taking it also lifts the limit, so a lesson must set the area again for its next
        // step.
        spin.setValidArea(Logic_gameTurning::Area::top);
        CHECK(touched(12, -50) == Spin{});
        open();
        CHECK(touched(5, -50).y < 0);
        CHECK(spin.getValidArea() == Logic_gameTurning::Area::any);
    }
    SUBCASE("closed while it comes, it comes to the same place the next time") {
        // Three moments of the opening. If hiding took the place reached so far for the resting
        // place, the panel would end elsewhere at the next opening.
        for (const double halfway : {0.05, 0.2, 0.35}) {
            CAPTURE(halfway);
            spin.hide(), player.wait(1), spin.show();
            player.watch(halfway);
            spin.hide(), player.wait(1.5);
            const Point now = open();
            CHECK(std::hypot(now.x - middle.x, now.y - middle.y) < 0.01);
        }
    }
    SUBCASE("a panel that goes while it opens leaves nothing locked") {
        spin.hide(), player.wait(1), spin.show();
        // The fixture's destructor removes the scene once more, so remove() has to bear a second
        // call.
        player.scene->remove();
        CHECK_FALSE(ui::touches().isLocked());
    }
}

TEST_CASE("the time of a turn runs out once, and begins anew where the server says") {
    Parlour player;
    Logic_gameCountDown& time = *player.scene->countDownLogic;
    int over = 0;
    time.evTimeOver.add([&] { ++over; });
    time.start(35);
    player.wait(30);
    CHECK(time.getLostTime() == doctest::Approx(5).epsilon(0.01));
    player.wait(2.5);
    // 2.5 seconds are left and 2 is shown: the number is rounded down.
    CHECK(player.textOf("fnt_ingame_time_hint_number") == "2");
    player.shoot("match_time");
    // The five seconds after this are longer than what was left, so a clock that ran on would be
    // noticed.
    time.cancel();
    player.wait(5);
    CHECK(over == 0);
    const auto green = [&] {
        return player.find("cont_menuGame_timebar_3")->getNode()->children().front()->getMaskColor().g;
    };
    CHECK(green() > 0.3); // it had just blinked
    // Going on takes the blink's colour off at once, without waiting for the next tick.
    time.continueCD();
    CHECK(green() == doctest::Approx(30 / 255.0));
    time.resetCD(20);
    player.wait(20.1);
    CHECK(over == 1);
    // No time at all still counts as running out, and is reported once, not in each frame that
    // follows.
    time.resetCD(0);
    player.wait(1);
    CHECK(over == 2);

    // Somebody looks up after 40 seconds, and in that one frame is told whose turn it is.
    time.resetCD(1);
    // The 40 seconds belong to the old turn. If they were also taken from the new 30, the player's
    // turn would be over as it begins.
    player.program->app.root()->nextTick([&] { time.resetCD(30); });
    player.program->app.frame(40);
    CHECK(time.getLostTime() == doctest::Approx(30));
}

TEST_CASE("a player aims, spins, pulls, and breaks") {
    Parlour player;
    Scene_game& scene = *player.scene;
    // A fixed seed gives the same rack, and so the same break, in each run.
    std::mt19937_64 chance(3);
    TableState rack;
    rack.map = pool::rack(std::ref(chance));
    const auto table = std::make_shared<Logic_poolGeneral>(scene, rack);
    table->setCue(net<Net_newCue>().getCueByID(userInfo().getCurCue()), true);
    scene.handBall();
    player.film("opening", 60, 6);
    player.wait(2);
    table->startGame();
    scene.countDownLogic->start(35);
    player.wait(0.5);
    player.shoot("own_turn");

    const Point ball = player.find("nod_contentGame_cueBall")->getNode()->localToScreen({0, 0});
    player.press({ball.x + 300, ball.y + 40});
    const Aim before = table->aim();
    player.slide({ball.x + 300, ball.y + 40}, {ball.x + 300, ball.y - 40});
    // The table's y points upwards and the screen's downwards, so a finger that rises makes the
    // aim's y grow.
    CHECK(table->aim().y > before.y); // up the screen, in the same frame
    player.release({ball.x + 300, ball.y - 40});
    // Straight along the table again, whatever the drag has left, so that the break doesn't hang
    // on it.
    table->updateAimView({ONE, 0});

    player.tap("btn_titleBg_tunning");
    player.wait(1);
    const Point middle = player.find("nod_tunning")->getNode()->localToScreen({0, 0});
    player.press({middle.x, middle.y - 40}),
        player.slide({middle.x, middle.y - 40}, {middle.x, middle.y - 80});
    player.shoot("spin");
    player.release({middle.x, middle.y - 80});
    // Above the middle is negative for the spin, the reverse of the aim's y.
    CHECK(table->spin().y < 0);
    player.wait(1);

    const Point top = player.at("cut_powerBar_cue"), low{top.x, top.y + 250};
    player.press(top), player.slide(top, low), player.shoot("pull"), player.release(low);
    player.film("strike", 70, 2);
    // Waits up to twenty seconds more and stops as soon as the balls rest; the check after it
    // tells which of the two it was.
    for (int i = 0; i < 20 && table->isMoving(); ++i) player.wait(1);
    CHECK_FALSE(table->isMoving());
    CHECK_FALSE(table->chekIsOpenBall());
    player.shoot("after_break");
    // The table was built upon the scene, so it goes first; the scene goes with the fixture.
    table->remove();
}

TEST_CASE("the next banner waits until praise has gone") {
    Parlour player;
    pool::Physics balls;
    // Pairs of x and y: three balls on the line x = 0, at 1/24, 4/24 and 7/24 of ONE, an eighth
    // apart.
    REQUIRE(balls.init(std::vector{0, -pool::ONE / 24, 0, -pool::ONE / 6, 0, -pool::ONE * 7 / 24}));
    const auto table = std::make_shared<Logic_poolGeneral>(*player.scene, TableState::of(balls), "clubGame");
    table->setCue(net<Net_newCue>().getCueByID(userInfo().getCurCue()), true);
    table->startGame();
    int praises = 0, banners = 0;
    table->evPraise.add([&](int, int) { ++praises; });
    player.strike({60 * 524, 0, -pool::ONE, 0, 0});
    // Short steps, so that the praise has only just begun when the banner is asked for. A longer
    // wait might outlast it, and nothing would be put off.
    for (int i = 0; i < 200 && praises == 0; ++i) player.wait(0.1);
    REQUIRE(praises == 1);
    table->praiseLogic->afterBanner([&] { ++banners; });
    CHECK(banners == 0);
    player.wait(5);
    CHECK(banners == 1);
    // With no praise showing, the callback runs within the call itself, so callers must be ready
    // for both ways.
    table->praiseLogic->afterBanner([&] { ++banners; });
    CHECK(banners == 2);
    table->remove();
}

TEST_CASE("praise that the server can't count is no trouble of the player's") {
    Parlour player;
    net<Net_praise>().praiseCount(0, 3);
    // The tip has to stay away for the whole two seconds; awaits gives up with false after them.
    CHECK_FALSE(player.awaits("txt_pushTips_content", 2));
}

TEST_CASE("who tries what is praised lays out any ball by hand") {
    Parlour player;
    pool::Physics balls;
    REQUIRE(balls.init(std::vector{0, -pool::ONE / 4, 0, 0, pool::ONE / 4, pool::ONE / 4}));
    const auto table = std::make_shared<Logic_poolGeneral>(*player.scene, TableState::of(balls));
    table->setCue(net<Net_newCue>().getCueByID(userInfo().getCurCue()), true);
    config().debugcfg.set("DEBUG_PRAISE", true);
    table->startGame();
    player.strike({60 * 524, 60 * -524, -pool::ONE, 0, 0});
    player.wait(10);
    // A ball still rolling would change its place without a finger, and the checks below would
    // prove nothing.
    REQUIRE_FALSE(table->isMoving());
    for (const int ball : {1, 2}) {
        const pool::Position before = table->physics().getPosition(ball);
        const Point at = player.scene->getBalls()[static_cast<size_t>(ball)]->node()->localToScreen({0, 0});
        player.press(at), player.slide(at, {at.x + 40, at.y + 90}), player.release({at.x + 40, at.y + 90});
        const pool::Position after = table->physics().getPosition(ball);
        CHECK(std::hypot(after.x - before.x, after.y - before.y) > 0);
    }
    table->remove();
}

TEST_CASE("a phone that is unfolded in a match shows all of it, and the next screen in its new shape") {
    Journey player("GUEST", 1600, 720);
    player.open("masterNormal", {"10806001"});
    SDL_SetWindowSize(SDL_GL_GetCurrentWindow(), 960, 720);
    // One step of the host lets the program learn of the window's new size before it is touched.
    player.program->host.step(Journey::aFrame());
    player.tap("btn_titleBg_tunning");
    player.wait(1);
    // The middle shifted by half a width is the menu's left edge, which must lie within the
    // window.
    CHECK(player.middle(*player.find("cont_menuGame_l"), -0.5).x > 0);
    player.shoot("match_unfolded");
    player.tapAt({480, 715}); // beside the spin, where nothing was before
    player.wait(1);
    CHECK_FALSE(player.sees("area_tunning"));
    leaveFor("main");
    // The new width is looked for after the match has been left: the running match is fitted into
    // the window, and the next screen is laid out for it.
    CHECK(display().getContentSize().width == 960);
}
