/*
 * Draws small scenes, reads the pixels back and compares them with colours worked out by hand or
 * by a simpler way of drawing. A case that draws builds nodes below a stage, calls frame() or
 * render(), and only then reads at(), a captured picture or the canvas's statistics, since those
 * tell of the last frame. Some cases count calls, quads or layers to show that batching, leaving
 * out hidden things and partial painting save work. Others pin down the tree's rules for order,
 * cutting, colour, coordinates and removal.
 */
#include "engine/view/node.h"

#include "engine/core/random.h"
#include "engine/view/presentations.h"
#include "engine/view/text.h"
#include "engine/view/ttffont.h"
#include "tests/support/screen.h"

#include <GLES2/gl2.h>
#include <doctest/doctest.h>

namespace {
constexpr int red = 0xFF0000, green = 0x00FF00, blue = 0x0000FF, black = 0;

// The square is centred on x and y, as the anchor keeps its default: at 50, 50 with side 20 it
// covers the pixels 40 to 59.
std::shared_ptr<Rect> plate(const NodePtr& node, double x, double y, double side, int color) {
    auto rect = newRectWithSize(node, side, side);
    rect->setPosition(x, y);
    rect->setMaskColor(Color::hex(static_cast<unsigned>(color)));
    return rect;
}
} // namespace

// The batch changes the order of drawing where it can; no pixel may show that.
TEST_CASE("whatever overlaps keeps its order") {
    Screen screen(200, 120);
    const std::string picture = screen.draw("white.png", {"ww", "ww"});
    // The seed makes each run repeat the same scenes; set outside the loop, it still lets the
    // rounds differ.
    Random random(7);
    for (int round = 0; round < 5; ++round) {
        screen.stage->clear();
        std::vector<int> expected(200 * 120, black);
        for (int i = 0; i < 150; ++i) {
            const int x = static_cast<int>(random.whole(-10, 190)),
                      y = static_cast<int>(random.whole(-10, 110));
            const int w = static_cast<int>(random.whole(1, 60)), h = static_cast<int>(random.whole(1, 40));
            // Starting at 1 keeps black out, so a missing piece can't pass for background.
            const int color = static_cast<int>(random.whole(1, 0xFFFFFF));
            NodePtr node;
            // Textured pieces, rectangles that replace what is below and ones with the default
            // blend take turns. All are opaque and the picture is white, so each one simply leaves
            // its own colour.
            if (i % 3 == 0) {
                const auto image = newImage(screen.stage, picture);
                image->setSize(Size{double(w), double(h)});
                node = image;
            } else {
                node = newRectWithSize(screen.stage, w, h);
            }
            if (i % 3 == 1) node->setBlend({BlendFactor::one, BlendFactor::zero});
            // Puts the top left corner on the position, so that the piece covers x to x + w - 1,
            // as the loops below assume.
            node->setAnchor(-0.5, -0.5);
            node->setPosition(x, y);
            node->setMaskColor(Color::hex(static_cast<unsigned>(color)));
            for (int py = std::max(y, 0); py < std::min(y + h, 120); ++py)
                for (int px = std::max(x, 0); px < std::min(x + w, 200); ++px)
                    expected[py * 200 + px] = color;
        }
        screen.frame();
        int wrong = 0;
        for (int y = 0; y < 120; ++y)
            for (int x = 0; x < 200; ++x) wrong += screen.at(x, y) != expected[y * 200 + x];
        CHECK(wrong == 0);
    }
}

TEST_CASE("rows that mix pictures take a few calls, not a few for each row") {
    Screen screen(200, 400);
    const std::string one = screen.draw("one.png", {"r"}), two = screen.draw("two.png", {"g"});
    // Each row stacks one, two, one on the same spot. Rows are 18 high at steps of 20, so they
    // don't touch, and a whole layer of all rows can go in one call. The third layer has the first
    // one's texture but can't join it, as it must cover the second: 3 calls.
    for (int i = 0; i < 20; ++i)
        for (const std::string& uri : {one, two, one}) {
            const auto image = newImage(screen.stage, uri);
            image->setSize(Size{150, 18});
            image->setSampler({.linear = false}); // else such small ones share a texture
            image->setPosition(100, 10 + i * 20);
        }
    screen.frame();
    CHECK(screen.display.canvas.statistics().quads == 60);
    CHECK(screen.display.canvas.statistics().calls == 3);
}

TEST_CASE("small pictures are drawn in one call, and each shows itself, however many come") {
    Screen screen(200, 100);
    const std::vector<std::pair<std::string, int>> looks = {{"r", red}, {"g", green}, {"b", blue}};
    for (int page = 0; page < 20; ++page) {
        screen.stage->clear();
        for (size_t i = 0; i < 3; ++i) {
            // The colours move on by one each page, red, green, blue and then green, blue, red, so
            // a picture left from the page before would be noticed.
            const auto& [look, color] = looks[(i + static_cast<size_t>(page)) % 3];
            const std::string name = std::to_string(page) + look + ".png";
            const auto image = newImage(screen.stage, screen.draw(name, {look + look, look + look}));
            image->setSize(Size{40, 40});
            image->setPosition(40 + 50 * static_cast<double>(i), 50);
        }
        screen.frame();
        CHECK(screen.display.canvas.statistics().calls == 1);
        // Besides the middle it looks close to the left and right edges, where a neighbour in the
        // shared texture would show first.
        for (size_t i = 0; i < 3; ++i)
            for (const int x : {-19, 0, 19})
                CHECK(screen.at(40 + 50 * static_cast<int>(i) + x, 50) ==
                      looks[(i + static_cast<size_t>(page)) % 3].second);
    }
}

TEST_CASE("a frame that looks like the last one isn't drawn, and no change is missed") {
    Screen screen(200, 100);
    const std::string file = screen.draw("one.png", {"rg", "br"}),
                      large = screen.draw("two.png", {"gb", "rb"});
    const auto image = newImage(screen.stage, file), other = newImage(screen.stage, large);
    image->setPosition(50, 50);
    other->setSampler({.linear = false}); // has a texture of its own
    other->setPosition(150, 50);
    const NodePtr shaded = plate(screen.stage, 100, 50, 20, red);
    shaded->setTechnique(std::make_shared<Technique>("uniform float u_light; void main() { gl_FragColor = "
                                                     "vec4(u_light, 0.0, 0.0, 1.0); }"));
    shaded->setParameter("u_light", 1.0f);
    const auto font = std::make_shared<ttffont::Font>(
        ttffont::FontArgs{.uri = "res://usr/share/fonts/truetype/lato/Lato-Bold.ttf", .pixelHeight = 30});
    const auto text = newText(screen.stage, font, "Qv");
    text->setPosition(100, 20);

    // Writes the new picture under another name and moves it over the one in use, so the change
    // comes only through the file.
    const auto replace = [&](const std::string& uri, const std::vector<std::string>& rows) {
        files::move(screen.draw("new.png", rows), uri);
    };
    // Applied in this order, and none is undone. The last one empties the stage, so whatever needs
    // its nodes has to stand before it.
    const std::pair<std::string, std::function<void()>> changes[] = {
        {"a place", [&] { image->setPosition(51, 50); }},
        {"a colour", [&] { image->setAlpha(0.5); }},
        {"a letter", [&] { text->setText("Qy"); }},
        {"a small picture",
         [&] {
             replace(file, {"bb", "bb"});
         }},
        {"a picture",
         [&] {
             replace(large, {"rr", "gg"});
         }},
        {"a shader's parameter", [&] { shaded->setParameter("u_light", 0.2f); }},
        {"the graphics context", [&] { screen.loseContext(); }},
        {"all", [&] { screen.stage->clear(); }},
    };
    // Shows the first state; otherwise the first round would find something new to draw before its
    // change.
    screen.frame();
    for (const auto& one : changes) {
        CAPTURE(one.first);
        CHECK_FALSE(screen.display.render(true));
        one.second();
        CHECK(screen.display.render(true));
        // What the conditional render left must equal what frame() gives next. That frame also
        // leaves nothing new behind, which the first check of the next round needs.
        const Picture seen = screen.display.capture();
        screen.frame();
        CHECK(screen.picture.pixels == seen.pixels);
    }
}

TEST_CASE("players can keep a picture of what they see, though phones forget a frame once it is shown") {
    Screen screen(40, 40);
    const auto image = plate(screen.stage, 20, 20, 40, red);
    screen.frame();
    const Picture shown = screen.picture;
    // Wipes the buffer with blue, as if the shown frame were lost, so photograph() can't just read
    // what is left there.
    glClearColor(0, 0, 1, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    CHECK(screen.display.photograph().pixels == shown.pixels);
    image->setPosition(25, 20);
    // Taking a photograph must not use up the move: the next render(true) still draws, and only
    // the one after finds nothing new.
    screen.display.photograph();
    CHECK(screen.display.render(true)); // nobody has seen that yet
    CHECK_FALSE(screen.display.render(true));
}

TEST_CASE("where little moves little is painted, and no pixel shows it") {
    Screen screen(320, 200);
    const std::string picture = screen.draw("one.png", {"rg", "b."});
    double layers = 0;
    // Plays the same 60 frames with whole or partial painting and returns a picture of each. The
    // seed is set inside, so both runs build the same scene; layers holds the sum of the latest
    // run only.
    const auto play = [&](bool onlyNew) {
        screen.stage->clear();
        Random random(11);
        const auto chance = [&](int first, int last) {
            return static_cast<double>(random.whole(first, last));
        };
        const auto wall = newRectWithSize(screen.stage, 320, 200);
        wall->setPosition(160, 100);
        wall->setMaskColor(Color::hex(0x203040));
        std::vector<std::shared_ptr<Image>> pieces;
        for (int i = 0; i < 150; ++i) {
            const auto image = newImage(screen.stage, picture);
            image->setSize(Size{chance(5, 90), chance(5, 90)});
            image->setPosition(chance(0, 320), chance(0, 200));
            image->setRotation(i % 3 == 0 ? chance(0, 3) : 0);
            image->setAlpha(chance(1, 10) / 10);
            if (i % 4 == 0) image->setBlend({BlendFactor::one, BlendFactor::one});
            pieces.push_back(image);
        }
        std::vector<Picture> seen;
        layers = 0;
        for (int i = 0; i < 60; ++i) {
            // The pieces 0 to 5 move one after another for ten frames each, by fractions, so edges
            // fall between pixels too.
            const auto& piece = pieces[static_cast<size_t>(i / 10)];
            piece->setPosition(piece->getPosition().x + 0.7, piece->getPosition().y + 0.4);
            // This and the next three lines change the whole picture amid small moves, where
            // painting only the moved spot would leave old pixels elsewhere.
            if (i == 25) screen.stage->setAlpha(0.5); // all of it, once
            if (i == 35) wall->setMaskColor(Color::hex(0x402030));
            if (i == 45) screen.loseContext();
            if (i == 52) screen.display.setViewSize(300, 190);
            screen.display.render(onlyNew);
            layers += screen.display.canvas.statistics().layers;
            seen.push_back(screen.display.capture());
        }
        screen.stage->setAlpha(1);
        screen.display.setViewSize(320, 200);
        return seen;
    };
    screen.frame();
    const std::vector<Picture> whole = play(false);
    const double all = layers;
    const std::vector<Picture> parts = play(true);
    CHECK(layers < all * 0.7);
    // Starts at -1, so a query that writes nothing can't pass for 0.
    GLint window = -1; // iPhones show the buffer that is bound
    glGetIntegerv(GL_RENDERBUFFER_BINDING, &window);
    CHECK(window == 0);
    // The picture is drawn from below: the last bit of a colour may be rounded another way, and the edge of a turned
    // or shrunken piece that passes through the middle of a pixel.
    for (size_t i = 0; i < whole.size(); ++i) {
        int others = 0;
        for (size_t k = 0; k < whole[i].pixels.size(); ++k)
            others += std::abs(whole[i].pixels[k] - parts[i].pixels[k]) > 1;
        CHECK_MESSAGE(others <= 30, i);
    }
}

TEST_CASE("light is drawn with what covers, and adds to it") {
    Screen screen(100, 100);
    plate(screen.stage, 50, 50, 80, red);
    // The light covers 40 to 59 and the blue plate 47 to 52, so the pixel at 43 shows light on red
    // and the one at 50 the plate above both.
    const auto light = plate(screen.stage, 50, 50, 20, green);
    light->setBlend({BlendFactor::one, BlendFactor::one});
    plate(screen.stage, 50, 50, 6, blue);
    screen.frame();
    CHECK(screen.at(43, 50) == (red | green));
    CHECK(screen.at(50, 50) == blue);
    CHECK(screen.display.canvas.statistics().calls == 1);
}

TEST_CASE("what lies behind a filled view isn't drawn, unless something of it can be seen") {
    Screen screen(200, 100);
    const auto image = newImage(screen.stage, screen.draw("one.png", {"r"}));
    image->setSize(Size{200, 100});
    image->setPosition(100, 50);
    const auto wall = newRectWithSize(screen.stage, 200, 100);
    wall->setPosition(100, 50);
    wall->setMaskColor(Color::hex(blue));
    const auto calls = [&] {
        screen.frame();
        return screen.display.canvas.statistics().calls;
    };
    // Not even the wall costs a call: it fills the view, so the picture is left out and the blue
    // comes without one.
    CHECK(calls() == 0);
    CHECK(screen.at(100, 50) == blue);
    wall->setAlpha(0.5);
    CHECK(calls() == 2);
    wall->setAlpha(1);
    wall->setPosition(101, 50);
    CHECK(calls() == 2);
    CHECK(screen.at(0, 50) == red);
}

TEST_CASE("a larger z lies further back, equal ones keep their order") {
    Screen screen;
    const NodePtr node = screen.stage->createNode();
    const auto first = plate(node, 50, 50, 20, red);
    const auto second = plate(node, 50, 50, 20, green);
    const auto top = [&] {
        screen.frame();
        return screen.at(50, 50);
    };
    CHECK(top() == green);
    // Sorted by falling z, the smallest is drawn last and lies on top. Both are still equal here,
    // so green, added later, stays above.
    node->setSortMode(DisplayNode::Sort::descending);
    CHECK(top() == green);
    first->setZ(-1);
    CHECK(top() == red);
    second->setZ(-2);
    CHECK(top() == green);
    second->remove();
    CHECK(top() == red);
    plate(node, 50, 50, 20, blue)->setZ(3);
    CHECK(top() == red);
}

TEST_CASE("a node cuts its children in its own frame") {
    Screen screen;
    const NodePtr outer = screen.stage->createNode();
    outer->setPosition(50, 50);
    outer->setScissor({-20, -20, 20, 20});
    const NodePtr inner = outer->createNode();
    inner->setPosition(10, 0);
    // On the screen the outer cut spans 30 to 70 both ways, and the inner one, around 60, 50,
    // spans 40 to 80 by 45 to 55. What lies in both is left: 40 to 70 by 45 to 55.
    inner->setScissor({-20, -5, 20, 5});
    plate(inner, 0, 0, 100, red);
    screen.frame();
    CHECK(screen.at(41, 46) == red);
    CHECK(screen.at(69, 54) == red);
    CHECK(screen.at(71, 50) == black); // the outer one's
    CHECK(screen.at(39, 50) == black); // the inner one's
    CHECK(screen.at(50, 44) == black);

    // Turned by an eighth the square stands on its corner.
    inner->remove();
    plate(outer, 0, 0, 100, green);
    // The corners now reach 20 * 1.414 = 28.3 from the centre, so 26 above it is inside. The point
    // 67, 67 lies in the unturned square, but 17 + 17 = 34 is beyond 28.3.
    outer->setRotation(3.14159265 / 4);
    screen.frame();
    CHECK(screen.at(50, 24) == green);
    CHECK(screen.at(74, 50) == green);
    CHECK(screen.at(67, 67) == black);
    outer->setScale(-1, 1);
    screen.frame();
    CHECK(screen.at(50, 24) == green);
    CHECK(screen.at(67, 67) == black);
}

TEST_CASE("colours multiply down the tree, and light is added") {
    Screen screen;
    screen.stage->setBrightness(0.2);
    screen.stage->setAlpha(0.5);
    CHECK(screen.stage->getMaskColor() == Color{0.2, 0.2, 0.2, 0.5});

    screen.stage->setMaskColor({1, 1, 1, 1});
    const NodePtr node = screen.stage->createNode();
    node->setAlpha(0.5);
    // Two alphas of 0.5 make 0.25 over black: 0xFF becomes 0x40 (63.75 rounded) and 0x80 becomes
    // 0x20.
    plate(node, 50, 50, 20, 0xFF8000)->setAlpha(0.5);
    screen.frame();
    CHECK(screen.at(50, 50) == 0x402000);

    screen.stage->clear();
    plate(screen.stage, 50, 50, 20, 0x402000);
    plate(screen.stage, 50, 50, 20, 0x104080)->setBlend(Blend::named("one", "one"));
    screen.frame();
    CHECK(screen.at(50, 50) == 0x506080);

    screen.stage->clear();
    plate(screen.stage, 50, 50, 20, 0x402000);
    // A brightness above 1 isn't cut off before it multiplies: 0x40 * 1.5 = 0x60 and 0x20 * 1.5 =
    // 0x30.
    screen.stage->setBrightness(1.5);
    screen.frame();
    CHECK(screen.at(50, 50) == 0x603000);
}

TEST_CASE("points go from frame to frame and back") {
    Screen screen(200, 100, 2); // two pixels for a design pixel
    const NodePtr parent = screen.stage->createNode(), child = parent->createNode();
    parent->setPosition(10, 20);
    parent->setScale(2, 3);
    child->setPosition(5, 5);
    child->setRotation(3.14159265358979 / 2);
    // From the child outwards: 1, 0 turns to 0, 1, moves to 5, 6, is scaled to 10, 18 and moves to
    // 20, 38. The screen doubles that to 40, 76.
    const Point world = child->localToWorld({1, 0}); // right becomes down
    CHECK(world.x == doctest::Approx(20));
    CHECK(world.y == doctest::Approx(38));
    const Point on = child->localToScreen({1, 0});
    CHECK(on.x == doctest::Approx(40));
    CHECK(on.y == doctest::Approx(76));
    const Point back = child->screenToLocal(on);
    CHECK(back.x == doctest::Approx(1));
    CHECK(back.y == doctest::Approx(0));

    // The design's frame stands in the middle of a view of another shape.
    screen.display.setViewSize(200, 200);
    CHECK(screen.stage->screenToLocal({0, 50}).y == doctest::Approx(0));
    CHECK(screen.display.viewBox().top == doctest::Approx(-25));
}

TEST_CASE("a removed node is gone for good, with its children") {
    Screen screen;
    const NodePtr parent = screen.stage->createNode(), child = parent->createNode();
    int told = 0;
    // Calls back into the removal that is just running, for the child and for its parent; neither
    // may start it over or tell again.
    child->evRemoved.add([&] {
        ++told;
        child->remove();
        parent->remove();
    });
    parent->remove();
    parent->remove();
    CHECK(told == 1);
    CHECK(child->isRemoved());
    CHECK(screen.stage->children().empty());
    // A removed node can't be brought back, and one created below it counts as removed from the
    // start.
    screen.stage->add(parent);
    CHECK(screen.stage->children().empty());
    CHECK(parent->createNode()->isRemoved());

    // Moving is no removing.
    const NodePtr a = screen.stage->createNode(), b = screen.stage->createNode(), moved = a->createNode();
    screen.stage->add(moved, b.get());
    CHECK(screen.stage->children() == std::vector{a, moved, b});
    CHECK(a->children().empty());
}

TEST_CASE("stages lie over each other in the order of the list") {
    Screen screen;
    const StagePtr a = screen.display.newStage2D(), b = screen.display.newStage2D();
    plate(a, 50, 50, 20, red);
    plate(b, 50, 50, 20, green);
    screen.frame();
    CHECK(screen.at(50, 50) == green);
    // Added again, a goes to the end of the list and so lies on top; a repeated add changes
    // nothing in that.
    screen.display.removeStage(a);
    screen.display.addStage(a);
    screen.display.addStage(a);
    screen.frame();
    CHECK(screen.at(50, 50) == red);
    a->remove();
    CHECK(screen.display.getStages().size() == 2);
    screen.display.newBgColorStage()->setMaskColor(Color::hex(blue));
    screen.frame();
    CHECK(screen.at(0, 0) == blue);
    screen.display.clearStages();
    screen.frame();
    CHECK(screen.at(50, 50) == black);

    // The event tells after each call whether b is locked. The flag goes from -1 straight to 1,
    // and two locks need two unlocks: the fourth call still tells true, the fifth false.
    std::vector<bool> locked;
    b->evLocked.add([&](bool off) { locked.push_back(off); });
    b->unlock();
    CHECK(b->lockFlag() == -1);
    b->lock();
    CHECK(b->lockFlag() == 1);
    b->lock();
    b->unlock();
    b->unlock();
    CHECK(locked == std::vector{false, true, true, true, false});
}
