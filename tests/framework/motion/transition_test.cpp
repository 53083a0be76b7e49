/*
 * Steps an App by hand and checks the values that tweens and easing curves give at known moments.
 * A tween hangs on an agent, moves on with the frames, and stops when its handle is cancelled or
 * its agent removed. Frame times such as 0.5 and 0.25 are exact in binary, which is why tweened
 * values can be compared with == while the curves need a tolerance.
 */
#include "engine/core/app.h"
#include "framework/motion/easing.h"
#include "framework/motion/node_transition.h"
#include "framework/motion/transition.h"

#include <doctest/doctest.h>

#include <vector>

TEST_CASE("a period counts from 0 at once to exactly 1 once, and only then is done") {
    App a;
    std::vector<double> seen;
    int done = 0;
    const Agent agent = a.root()->createAgent();
    transition::timePeriod(
        agent, 1, [&](double u) { seen.push_back(u); },
        [&] {
            CHECK(seen.back() == 1);
            ++done;
            // The finished one has left: the next may start from its callback.
            transition::timePeriod(
                agent, 0, [&](double u) { seen.push_back(10 + u); }, [&] { ++done; });
        });
    CHECK(seen == std::vector<double>{0});
    for (int i = 0; i < 4; ++i) a.frame(0.4);
    // The third frame would reach 1.2 and is cut to exactly 1; the fourth adds nothing to the
    // first period. The second one lasts 0 s and still gives both ends, 10 + 0 and 10 + 1.
    CHECK(seen == std::vector<double>{0, 0.4, 0.8, 1, 10, 11});
    CHECK(done == 2);
}

TEST_CASE("a tween that is called off stays where it is") {
    App a;
    double x = 5;
    bool done = false;
    const Agent agent = a.root()->createAgent();
    Handle tween = transition::change(
        agent, 1, 0, 8, [&](double v) { x = v; }, [&] { done = true; });
    // The start value 0 replaces the 5 before any frame has run.
    CHECK(x == 0);
    a.frame(0.25);
    tween.cancel();
    a.frame(2);
    // A quarter of the way from 0 to 8; the 2 s after the cancel change nothing.
    CHECK(x == 2);

    transition::change(
        agent, 1, 0, 8, [&](double v) { x = v; }, [&] { done = true; });
    a.frame(0.5);
    agent->remove();
    a.frame(2);
    CHECK(x == 4);
    // Neither cancel nor the removal of the agent counts as being done.
    CHECK(!done);
}

TEST_CASE("several values change together by one curve") {
    App a;
    double x = 0, y = 0;
    transition::interpolationTransition(
        a.root(), 1, [&](const transition::Mix& mix) { x = mix(0, 10), y = mix(100, 0); }, {},
        transition::interManager([](double u) { return u * u; }));
    a.frame(0.5);
    // u is 0.5 and the curve makes it 0.25, so mix(0, 10) gives 2.5 and mix(100, 0) gives 100 - 25
    // = 75.
    CHECK(x == 2.5);
    CHECK(y == 75);
}

TEST_CASE("easing curves") {
    // The codes 9, -1 and 99 leave u as it is, like linear. Several rows pair an In curve with its
    // Out curve turned round, 1 - in(1 - u): backIn gives -0.154 at 0.25 and backOut 1.154 at
    // 0.75, so values may leave the range 0 to 1. quadInOut isn't the common 2 * u * u, which
    // would give 0.2048 at 0.32 where 0.2 is wanted.
    const struct {
        int code;
        double u, wanted;
    } cases[] = {
        {easing::linear, 0.3, 0.3},
        {9, 0.3, 0.3},
        {-1, 0.3, 0.3},
        {99, 0.3, 0.3},
        {easing::sineIn, 0.5, 0.292893},
        {easing::sineOut, 0.5, 0.707107},
        {easing::sineInOut, 0.25, 0.146447},
        {easing::quadIn, 0.5, 0.25},
        {easing::quadOut, 0.5, 0.75},
        {easing::quadInOut, 0.5, 0.5},
        {easing::quadInOut, 0.32, 0.2},
        {easing::quadInOut, 0.68, 0.8},
        {easing::cubicIn, 0.5, 0.125},
        {easing::cubicOut, 0.5, 0.875},
        {easing::backIn, 0.25, -0.154},
        {easing::backOut, 0.75, 1.154},
        {easing::backOut, 0.5, 0.999393},
        {easing::backInOut, 0.125, -0.077},
        {easing::bounceIn, 0.1, 0.04},
        {easing::bounceIn, 0.35, 0.225},
        {easing::bounceIn, 0.75, 0.75},
        {easing::bounceOut, 0.25, 0.25},
        {easing::bounceOut, 0.65, 0.775},
        {easing::bounceOut, 0.9, 0.96},
    };
    for (const auto& c : cases) {
        CAPTURE(c.code);
        CAPTURE(c.u);
        CHECK(easing::ease(c.code, c.u) == doctest::Approx(c.wanted).epsilon(1e-4));
    }
}

TEST_CASE("a node comes from afar to where it stood") {
    App a;
    const NodePtr node = std::make_shared<DisplayNode>();
    node->setPosition(10, 20);
    transition::moveFromDelta(a.root(), node, 1, -100, 0);
    transition::fadeIn(a.root(), node, 1);
    // The node jumps by the delta at once, 10 - 100, and then travels back to where it stood when
    // the call was made.
    CHECK(node->getPosition().x == -90);
    a.frame(0.5);
    CHECK(node->getPosition().x == -40);
    CHECK(node->getAlpha() == 0.5);
    a.frame(0.5);
    CHECK(node->getPosition().x == 10);
    CHECK(node->getPosition().y == 20);
}

TEST_CASE("what a tween changes of a node, halfway and at the end") {
    using Start = Handle (*)(const Agent&, const NodePtr&);
    struct Look {
        double alpha, x, y, scalex, scaley, angle;
        // Compares all six fields, so a tween that also changes something it should leave alone
        // fails.
        bool operator==(const Look&) const = default;
    };
    const struct {
        const char* name;
        Start start;
        // The end needn't carry on from halfway: appearOut fades to 0.5 but ends with alpha 1,
        // while appearalphaOut ends with 0.
        Look halfway, end;
    } cases[] = {
        {"appearIn",
         [](const Agent& a, const NodePtr& n) { return transition::appearIn(a, n, 1, 4, 0); },
         {0.5, 10, 20, 3, 1, 0},
         {1, 10, 20, 2, 2, 0}},
        {"appearOut",
         [](const Agent& a, const NodePtr& n) { return transition::appearOut(a, n, 1, 4, 0); },
         {0.5, 10, 20, 3, 1, 0},
         {1, 10, 20, 4, 0, 0}},
        {"appearalphaOut",
         [](const Agent& a, const NodePtr& n) { return transition::appearalphaOut(a, n, 1, 4, 0); },
         {0.5, 10, 20, 3, 1, 0},
         {0, 10, 20, 4, 0, 0}},
        {"appearMoveIn",
         [](const Agent& a, const NodePtr& n) { return transition::appearMoveIn(a, n, 1, 0, 0); },
         {0.5, 5, 10, 2, 2, 0},
         {1, 10, 20, 2, 2, 0}},
        {"appearMoveOutFromDistance",
         [](const Agent& a, const NodePtr& n) {
             // This distance is taken away, not added: from (10, 20) with 4 and -4 the node goes
             // to (6, 24), where moveDistance goes to (14, 16).
             return transition::appearMoveOutFromDistance(a, n, 1, 4, -4);
         },
         {0.5, 8, 22, 2, 2, 0},
         {0, 6, 24, 2, 2, 0}},
        {"moveDistance",
         [](const Agent& a, const NodePtr& n) { return transition::moveDistance(a, n, 1, 4, -4); },
         {1, 12, 18, 2, 2, 0},
         {1, 14, 16, 2, 2, 0}},
        {"rotation",
         [](const Agent& a, const NodePtr& n) { return transition::rotation(a, n, 1, 3); },
         {1, 10, 20, 2, 2, 1.5},
         {1, 10, 20, 2, 2, 3}},
        {"scale",
         [](const Agent& a, const NodePtr& n) { return transition::scale(a, n, 1, 1, 2, 3, 4); },
         {1, 10, 20, 2, 3, 0},
         {1, 10, 20, 3, 4, 0}},
        {"scaleIn",
         [](const Agent& a, const NodePtr& n) { return transition::scaleIn(a, n, 1); },
         {1, 10, 20, 1, 1, 0},
         {1, 10, 20, 2, 2, 0}},
        {"scaleOut",
         [](const Agent& a, const NodePtr& n) { return transition::scaleOut(a, n, 1, 3); },
         {1, 10, 20, 2.5, 2.5, 0},
         {1, 10, 20, 3, 3, 0}},
    };
    for (const auto& one : cases) {
        CAPTURE(one.name);
        App a;
        const NodePtr node = std::make_shared<DisplayNode>();
        node->setPosition(10, 20);
        // Not 1, so that a tween which ends at the node's own scale can be told from one that ends
        // at 1.
        node->setScale(2);
        const auto look = [&] {
            return Look{node->getAlpha(),   node->getPosition().x, node->getPosition().y,
                        node->getScale().x, node->getScale().y,    node->getRotation()};
        };
        one.start(a.root(), node);
        a.frame(0.5);
        CHECK(look() == one.halfway);
        a.frame(0.5);
        CHECK(look() == one.end);
    }
}
