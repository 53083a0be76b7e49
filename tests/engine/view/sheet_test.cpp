/*
 * Writes small sprite sheets and pictures as files, loads them as animations and checks the frames
 * both as data and as pixels; the last case tests particles. A sheet holds numbered frames, an
 * animation groups them into actions, and a sprite plays these on the time of its agent, so a test
 * has to run the app before a later frame can show. Broken sheets must still put something on the
 * screen and log warnings.
 */
#include "engine/view/animation.h"

#include "engine/core/value.h"
#include "engine/view/particle.h"
#include "tests/support/screen.h"

#include <doctest/doctest.h>

namespace {
constexpr int red = 0xFF0000, green = 0x00FF00, blue = 0x0000FF, white = 0xFFFFFF;

// One frame in the text form of the sheet: frame is its place in the texture, size the whole
// picture before trimming, and trimmed the part of that which was kept. The defaults fit an
// untrimmed frame of 2 by 1.
struct FrameRow {
    std::string name, frame;
    bool rotated = false;
    std::string trimmed = "{{0,0},{2,1}}", size = "{2,1}";
};

// Returns the URI of the sheet it has written. The metadata is empty and names no texture, so the
// picture has to be found through the sheet's own name: turn.plist goes with turn.png. Names enter
// the XML as they are and must not contain its special characters.
std::string writeSheet(const std::string& name, const std::vector<FrameRow>& frames) {
    std::string list =
        "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n<!DOCTYPE plist PUBLIC \"-//Apple//DTD PLIST "
        "1.0//EN\" \"http://www.apple.com/DTDs/PropertyList-1.0.dtd\">\n<plist version=\"1.0\"><dict>"
        "<key>frames</key><dict>";
    for (const FrameRow& f : frames)
        list += "<key>" + f.name + "</key><dict><key>frame</key><string>" + f.frame +
                "</string><key>offset</key><string>{0,0}</string><key>rotated</key><" +
                (f.rotated ? "true" : "false") + "/><key>sourceColorRect</key><string>" + f.trimmed +
                "</string><key>sourceSize</key><string>" + f.size + "</string></dict>";
    files::write("data://" + name, list + "</dict><key>metadata</key><dict/></dict></plist>");
    return "data://" + name;
}
} // namespace

TEST_CASE("frames form actions by their names") {
    Screen screen;
    const std::string uri =
        writeSheet("hero.plist", {{"hero_walk_left_01.png", "{{0,0},{2,1}}"},
                                  {"hero_walk_left_02.png", "{{0,0},{2,1}}"},
                                  {"run_1.png", "{{0,0},{2,1}}"},
                                  {"run_10.png", "{{0,0},{2,1}}"},
                                  {"run_2.png", "{{0,0},{2,1}}"},
                                  {"icon.png", "{{0,0},{2,1}}", false, "{{0,0},{2,1}}", "{8,6}"}});
    const auto grouped = Animation::newWithPlist(uri, {10, {{"run", 5}}});
    // Without the number and the leading hero the names give the actions. They come in the order
    // of the sorted frames, not in that of the sheet, where icon stands last.
    CHECK(grouped->getActionsList() == std::vector<std::string>{"walk_left", "icon", "run"});
    // Frames are numbered by their names sorted as text: the two of hero are 0 and 1, icon is 2,
    // and run_1, run_10 and run_2 are 3, 4 and 5.
    CHECK(grouped->action("run")->frames == std::vector{3, 4, 5}); // 1, 10, 2
    CHECK(grouped->action("run")->seconds == doctest::Approx(0.2));
    CHECK(grouped->action("icon")->seconds == doctest::Approx(1.0 / 24));
    // The untrimmed size counts, not the 2 by 1 in the texture; the name of an action serves as
    // well as that of a frame.
    CHECK(grouped->getSize("icon.png").width == 8);
    CHECK(grouped->getSize("run").width == 2);

    const auto single = Animation::newWithPlist(uri, {}, Animation::Actions::single);
    CHECK(single->checkAction("run_10.png"));
    CHECK_FALSE(single->checkAction("run"));
    CHECK(&single->sheet() == &grouped->sheet());

    // Lists keep the order given. A frame the sheet lacks is left out with a warning, and an
    // action without frames isn't made at all.
    const auto own =
        Animation::newWithArray(uri, {{"all", {"run_2.png", "lacks.png", "run_1.png"}}, {"none", {}}});
    CHECK(own->getActionsList() == std::vector<std::string>{"all"});
    CHECK(own->action("all")->frames == std::vector{5, 3});
    CHECK(screen.warnings.size() == 1);
}

TEST_CASE("frames are drawn where they were cut out, also when they lie turned") {
    Screen screen;
    // The upright picture is r g over b w; turned clockwise it is b r over w g.
    screen.draw("turn.png", {"rgbr", "bwwg"});
    const std::string uri =
        writeSheet("turn.plist", {{"upright.png", "{{0,0},{2,2}}", false, "{{1,2},{2,2}}", "{10,10}"},
                                  {"turned.png", "{{2,0},{2,2}}", true, "{{1,2},{2,2}}", "{10,10}"}});
    const auto sheet = Animation::newWithPlist(uri, {}, Animation::Actions::single);
    for (const char* name : {"upright.png", "turned.png"}) {
        CAPTURE(name);
        screen.stage->clear();
        const auto sprite = newSpriteWith(screen.stage, screen.app.root(), sheet, name);
        sprite->setSampler({.linear = false});
        // The full frame of 10 by 10 begins at 45, 45, so the cut at 1, 2 inside it lands on 46,
        // 47.
        sprite->setPosition(50, 50);
        screen.frame();
        CHECK(screen.at(46, 47) == red);
        CHECK(screen.at(47, 47) == green);
        CHECK(screen.at(46, 48) == blue);
        CHECK(screen.at(47, 48) == white);
        // Mirrors the whole frame of 10, not just the cut: column 46 goes to 45 + 54 - 46 = 53.
        sprite->setFlip(true, false);
        screen.frame();
        CHECK(screen.at(53, 47) == red);
        CHECK(screen.at(52, 48) == white);

        // This one shows the cut alone without its margin, so its width is 2 and a flip stays
        // within the two pixels.
        const auto still = newImageRectWithAni(screen.stage, sheet, name);
        CHECK(still->getSize().width == 2);
        still->setSampler({.linear = false});
        still->setAnchor(-0.5, -0.5);
        screen.frame();
        CHECK(screen.at(0, 0) == red);
        CHECK(screen.at(1, 1) == white);
        still->setFlip(true, false);
        screen.frame();
        CHECK(screen.at(0, 0) == green);
        CHECK(screen.at(0, 1) == white);
        still->setFlip(false, true);
        screen.frame();
        CHECK(screen.at(0, 0) == blue);
        CHECK(screen.at(1, 0) == white);
    }
}

TEST_CASE("a sprite plays on its agent's time and tells once when it is over") {
    Screen screen;
    screen.draw("play.png", {"rgb"});
    const auto sheet = Animation::newWithPlist(writeSheet("play.plist", {{"a_1.png", "{{0,0},{1,1}}"},
                                                                         {"a_2.png", "{{1,0},{1,1}}"},
                                                                         {"a_3.png", "{{2,0},{1,1}}"},
                                                                         {"b_left_1.png", "{{0,0},{1,1}}"},
                                                                         {"b_up_1.png", "{{1,0},{1,1}}"}}));
    const Agent agent = screen.app.root()->createAgent();
    const auto sprite = newSpriteWith(screen.stage, agent, sheet, "a");
    sprite->setPosition(50, 50);
    sprite->setScale(10);
    screen.stage->setSampler({.linear = false});
    const auto shown = [&](double after) {
        screen.app.run(after);
        screen.frame();
        return screen.at(50, 50);
    };
    // A frame lasts 0.1 seconds: red, green, blue. The pause swallows 0.1, and the 0.2 after it
    // make 0.3 in all, which is the start again.
    CHECK(shown(0) == red);
    CHECK(shown(0.1) == green);
    agent->pause();
    CHECK(shown(0.1) == green);
    agent->resume();
    CHECK(shown(0.2) == red);

    int over = 0;
    sprite->evAnimationOver.add([&] { ++over; });
    sprite->playOnce("a");
    CHECK(shown(1) == blue);
    CHECK(over == 1);
    sprite->playOnce("a");
    sprite->changeAction("a");
    screen.app.run(1);
    CHECK(over == 1);

    const auto turning =
        newSpriteWith(screen.stage, agent,
                      sheet->WithDirections({{0, -1, "up"}, {-1, 0, "left"}, {1, 0, "left", true}}), "b");
    turning->setScale(10);
    turning->setPosition(20, 20);
    screen.frame();
    CHECK(screen.at(20, 20) == red);
    // Of the directions given, 0, -1 is the nearest to 0.1, -1, so the frame of b_up is taken;
    // until then b showed that of b_left.
    turning->setDirection(0.1, -1);
    screen.frame();
    CHECK(screen.at(20, 20) == green);
}

TEST_CASE("a sheet, an action or a frame that isn't there is seen and logged") {
    Screen screen;
    files::write("data://torn.plist", "<?xml version=\"1.0\" encoding=\"UTF-8\"?><plist><dict><key>fra");
    screen.draw("few.png", {"r"});
    // A missing file, one that breaks off inside a key, and a whole one whose frame has an
    // impossible size.
    for (const std::string& uri : {std::string("data://no.plist"), std::string("data://torn.plist"),
                                   writeSheet("few.plist", {{"a.png", "{{0,0},{1e30,-5}}"}})}) {
        CAPTURE(uri);
        screen.warnings.clear();
        screen.stage->clear();
        const auto sheet = Animation::newWithPlist(uri);
        newSpriteWith(screen.stage, screen.app.root(), sheet, "nothing")->setPosition(20, 50);
        newImageRectWithAni(screen.stage, sheet, "no.png")->setPosition(80, 50);
        screen.frame();
        CHECK(screen.at(20, 50) != 0);
        CHECK(screen.at(80, 50) != 0);
        CHECK(screen.warnings.size() >= 2);
    }
}

// For each subcase doctest runs this case from the top, so they all have a new screen and
// definition. 60 particles with a life of 3 seconds make 20 a second. They fly to the right at 40
// a second from 10, 50; gravityy counts upwards, so -10 pulls them down the screen.
TEST_CASE("particles") {
    Screen screen;
    const auto definition = std::make_shared<ParticleDefinition>(
        ParticleDefinition::of(Value::of({{"maxParticles", 60},
                                          {"particleLifespan", 3},
                                          {"speed", "40"},
                                          {"gravityy", -10},
                                          {"startParticleSize", 4},
                                          {"startParticleSizeVariance", 0},
                                          {"finishParticleSize", -1},
                                          {"blendFuncSource", 770},
                                          {"blendFuncDestination", 771},
                                          {"finishColorAlpha", 1},
                                          {"finishColorRed", 1}})));
    CHECK(screen.warnings.empty());
    const auto make = [&](double preHeat) {
        const auto emitter = newParticleEmit(screen.stage, definition, screen.app.root(), nullptr, preHeat);
        emitter->setPosition(10, 50);
        return emitter;
    };

    SUBCASE("a heated emitter begins with its particles on their way") {
        const auto emitter = make(1);
        screen.frame();
        CHECK(emitter->count() == 19);
        CHECK(screen.at(30, 51) != 0); // after half a second, and 1.25 further down
        CHECK(screen.at(80, 50) == 0);
    }
    SUBCASE("those drawn in their emitter's frame go where it goes") {
        const NodePtr father = screen.stage->createNode();
        father->setPosition(10, 50);
        const auto emitter = father->create<ParticleEmit>(screen.app.root(), definition, nullptr, 1);
        // Keeps the particles in the emitter's own frame, so the father's step of 40 carries those
        // already flying from 30 to 70.
        emitter->drawOn(emitter);
        screen.frame();
        CHECK(screen.at(30, 51) != 0);
        father->setPosition(50, 50);
        screen.frame();
        CHECK(screen.at(30, 51) == 0);
        CHECK(screen.at(70, 51) != 0);
    }
    SUBCASE("each may be a node of its own, which goes the same way and ends with it") {
        const auto emitter = make(1);
        int made = 0;
        emitter->setPresentation(
            [&] {
                ++made;
                return std::make_shared<Rect>(4, 4);
            },
            3); // counts as 4: a particle of size 4 is drawn as it is
        screen.frame();
        CHECK(made == 19);
        CHECK(screen.at(30, 51) != 0);
        // The node's middle is at about 51.25 and it is 4 high, so it ends near 53; scaled up it
        // could reach 55.
        CHECK(screen.at(30, 55) == 0);
        emitter->hide();
        screen.frame();
        CHECK(screen.at(30, 51) == 0);
        emitter->show();
        emitter->stop();
        // After stop() nothing new comes, and within one life of 3 seconds the last particle and
        // its node are gone.
        screen.app.run(3);
        CHECK(emitter->count() == 0);
        CHECK(screen.stage->children().back()->children().empty());
        emitter->setPresentation([] { return NodePtr(); }, 3); // nothing to see
        emitter->start();
        screen.app.run(1);
        screen.frame();
        CHECK(emitter->count() > 0);
        CHECK(screen.at(30, 51) == 0);
        emitter->remove();
        CHECK(screen.stage->children().empty());
    }
    SUBCASE("density has its limits") {
        const auto emitter = make(0);
        CHECK_FALSE(emitter->setDensity(0.1));
        CHECK_FALSE(emitter->setDensity(100));
        CHECK(emitter->setDensity(2));
        screen.app.run(1);
        CHECK(emitter->count() == doctest::Approx(40).epsilon(0.1));
    }
    SUBCASE("they go with their emitter, or run out when it is let go") {
        const auto emitter = make(1);
        screen.frame();
        emitter->hide();
        screen.frame();
        CHECK(screen.at(30, 51) == 0);
        emitter->show();
        emitter->setAlpha(0);
        screen.frame();
        CHECK(screen.at(30, 51) == 0);
        emitter->setAlpha(1);
        // Only ends the flow: the youngest particles live almost 3 seconds more, so after 2.9 the
        // emitter still stands, and after 3.1 it has removed itself.
        removeEmit(emitter);
        screen.app.run(2.9);
        CHECK(emitter->count() > 0);
        CHECK_FALSE(emitter->isRemoved());
        screen.app.run(0.2);
        CHECK(emitter->isRemoved());
        CHECK(screen.stage->children().empty());
    }
    SUBCASE("a stall brings no flood, and a life of no length no particles") {
        const auto emitter = make(0);
        // At 20 a second one step of 1000 would owe 20000 particles; the limit of 60 has to hold,
        // with room for one more.
        screen.app.frame(1000);
        CHECK(emitter->count() <= 61);
        const auto none = std::make_shared<ParticleDefinition>(ParticleDefinition::of({}));
        const auto still = newParticleEmit(screen.stage, none, screen.app.root());
        screen.app.run(1);
        CHECK(still->count() == 0);
        CHECK(screen.warnings.size() == 2); // it names no blend factors
    }
}
