/*
 * These tests cover small helpers that run on the App's frames or on file names: task chains, the
 * countdown timer and the resource filters. Time passes only through a.frame() and a.run(), so a
 * test decides exactly how far a chain or a countdown has come. Callbacks append to a string or a
 * counter, which shows both their order and how often they were called. The filters turn one name
 * into a list of candidates, of which resolve() takes one.
 */
#include "engine/core/app.h"
#include "framework/base/async.h"
#include "framework/base/resource_filter.h"
#include "framework/base/timer.h"
#include "tests/support/folder.h"

#include <doctest/doctest.h>

using async::Done;

TEST_CASE("a series runs one task a frame and stops at the first error") {
    App a;
    std::string seen;
    // Makes a task that notes its name and finishes at once, so any delay between tasks comes from
    // the series.
    const auto task = [&](const char* name, Value error) {
        return [&seen, name, error](const Done& done) {
            seen += name;
            done(error, name);
        };
    };
    Value error, results;
    const Done end = [&](const Value& e, const Value& r) { seen += '!', error = e, results = r; };
    async::series({task("a", {}), task("b", {}), task("c", {})}, end);
    // The first task runs within the call itself, each further one in a frame of its own. The end
    // is told in the same frame as the last task.
    CHECK(seen == "a");
    a.frame(0);
    CHECK(seen == "ab");
    a.frame(0);
    CHECK(seen == "abc!");
    CHECK(results.same(Value::list({"a", "b", "c"})));

    seen.clear();
    async::series({task("a", {}), task("b", 7), task("c", {})}, end);
    a.run(1);
    CHECK(seen == "ab!");
    CHECK(error == Value(7));
    // The task that failed still has its result in the list; the one after it never ran.
    CHECK(results.same(Value::list({"a", "b"})));

    seen.clear();
    // With nothing to do the end is told at once, without waiting for a frame.
    async::series({}, end);
    CHECK(seen == "!");
}

TEST_CASE("in a waterfall each task gets what the one before has given") {
    App a;
    Value seen = Value::of(), error, result;
    int told = 0;
    // Passes on the number it was given plus its own. The first task is given nothing, which
    // whole() counts as 0, so the chain makes 1 + 20 + 300 = 321.
    const auto adds = [&](int number, Value fault = {}) {
        return [&seen, number, fault](const Done& done, const Value& before) {
            seen.add(number);
            done(fault, before.whole() + number);
        };
    };
    const Done end = [&](const Value& e, const Value& r) { ++told, error = e, result = r; };
    async::waterfall({adds(1), adds(20), adds(300)}, end);
    CHECK(seen.size() == 1);
    a.frame(0);
    CHECK(seen.size() == 2);
    a.frame(0);
    CHECK(told == 1);
    CHECK(!error.truth());
    CHECK(result == Value(321));

    async::waterfall({adds(1), adds(20, "broken"), adds(300)}, end);
    a.run(1);
    CHECK(told == 2);
    CHECK(seen.size() == 5);
    CHECK(error == Value("broken"));
    // What the failing task handed over, 1 + 20, reaches the end together with the error.
    CHECK(result == Value(21));

    async::waterfall({}, end);
    CHECK(told == 3);
    CHECK((error.isNothing() && result.isNothing()));
}

TEST_CASE("a chain's callback runs to its end, though it throws away whoever has kept the task's") {
    App a;
    auto keeper = std::make_unique<Done>();
    bool isWhole = false;
    // The task only stores its done function, so that keeper may be the last to hold the chain and
    // with it the final callback.
    async::waterfall({[&](const Done& done, const Value&) { *keeper = done; }},
                     [&, own = std::make_shared<int>()](const Value&, const Value&) {
                         const std::weak_ptr<int> seen = own;
                         // Taken before the reset: if the callback were destroyed there, its
                         // captures could no longer be used, while these two locals could.
                         bool& told = isWhole;
                         keeper.reset();
                         // The callback owns the pointer, so while that lives the callback does,
                         // too.
                         told = !seen.expired();
                     });
    (*keeper)({}, 1);
    CHECK(isWhole);
}

TEST_CASE("parallel tasks start together; the first error is told at once and once") {
    App a;
    int told = 0;
    Value error, results;
    Done late;
    // The first task leaves its done function for later, the second fails at once. The end must
    // not wait for the first.
    async::parallel({[&](const Done& done) { late = done; }, [](const Done& done) { done("broken", {}); }},
                    [&](const Value& e, const Value& r) { ++told, error = e, results = r; });
    CHECK(told == 1);
    CHECK(error.text() == "broken");
    late({}, "late");
    CHECK(told == 1);
    // The list handed over with the error is shared, so the late result still appears in it.
    // Entries count from 1: this is the first task's.
    CHECK(results[1].text() == "late");
}

TEST_CASE("a countdown ticks each second, and its end may start the next") {
    App a;
    Timer timer(a.root());
    std::string seen;
    timer.evTick.add([&](int left) { seen += std::to_string(left); });
    timer.evFinish.add([&] {
        seen += 'f';
        // The text has four characters after the first end and more after any later one, so only
        // one new countdown is started here.
        if (seen.size() < 5) timer.startCountDown(2);
    });
    timer.evCountDownCanceled.add([&] { seen += 'c'; });
    timer.startCountDown(3);
    a.run(3.5);
    CHECK(seen == "210f");
    // Half a second of the new countdown has passed, and the remaining 1.5 seconds are shown
    // rounded up.
    CHECK(timer.getCountDownRemainMMSS() == "00:02");
    timer.pause();
    a.run(10);
    timer.resume();
    // The ten paused seconds do not count. Together with the half second from before, this one
    // brings the tick to 1.
    a.run(1);
    // Starting anew while a countdown runs cancels the old one, which gives the c.
    timer.startCountDown(5);
    CHECK(seen == "210f1c");
    // Minutes go on past 59, as 3725 seconds are 62 minutes and 5 seconds, and the fraction is
    // dropped.
    CHECK(getMMSS(3725.9) == "62:05");
    CHECK(getHHMMSS(3725) == "01:02:05");
}

TEST_CASE("a countdown may be destroyed by whoever hears of it") {
    App a;
    for (const bool atTick : {false, true}) {
        // The handler destroys the timer that is just calling it, so the timer may not touch its
        // own members after telling an event. At the tick this happens before the end has been
        // told.
        auto timer = std::make_unique<Timer>(a.root());
        (atTick ? timer->evTick.add([&](int) { timer.reset(); })
                : timer->evFinish.add([&] { timer.reset(); }));
        timer->startCountDown(1);
        a.run(2);
        CHECK_FALSE(timer);
    }
}

TEST_CASE("variants come before the plain file, updated copies before packaged ones") {
    const TestFolder folder;
    ResourceFilter filter;
    // The filter added first decides most: all names with LOGIN come before those without. The
    // overlay, added last, varies fastest. Three filters with two choices each make eight
    // candidates.
    filter.addFilter(ResourceFilter::variant("LOGIN"));
    filter.addFilter(ResourceFilter::variant("en-US"));
    filter.addFilter(ResourceFilter::overlay());
    std::string order;
    for (const Candidate& one : filter.filter("res://ui/btn.png")) order += one.uri + "\n";
    CHECK(order == "data://cache/ui/btn@(LOGIN)@(en-US).png\nres://ui/btn@(LOGIN)@(en-US).png\n"
                   "data://cache/ui/btn@(LOGIN).png\nres://ui/btn@(LOGIN).png\n"
                   "data://cache/ui/btn@(en-US).png\nres://ui/btn@(en-US).png\n"
                   "data://cache/ui/btn.png\nres://ui/btn.png\n");
    // The list holds names whether or not such files exist; here only the last one is left to
    // resolve to.
    CHECK(filter.resolve("res://ui/btn.png").uri == "res://ui/btn.png");
    files::makeFolder("data://cache/ui");
    files::write("data://cache/ui/btn.png", "x");
    // Answers are remembered, so a file written later is considered only after this.
    filter.forget();
    CHECK(filter.resolve("res://ui/btn.png").uri == "data://cache/ui/btn.png");
    // A leading @ passes by the filters and names exactly this file.
    CHECK(filter.resolve("@res://ui/btn.png").uri == "res://ui/btn.png");
}

TEST_CASE("the scale nearest to the screen's comes first, a language's folder before the plain one") {
    ResourceFilter filter;
    const auto order = [&] {
        std::string all;
        for (const Candidate& one : filter.filter("res://img/a.png"))
            all += one.uri.substr(6) + "*" + std::to_string(static_cast<int>(one.scale)) + " ";
        return all;
    };
    double screen = 2;
    // The scale is asked for through the function each time, so changing the variable is enough.
    // The second call below replaces this filter, as no @4x name appears, yet keeps its place
    // before the language.
    filter.setContentScaleSuffixFilter({{"@4x", 4}}, [&] { return screen; });
    filter.setLocaleSubdirFilter("zh-CN");
    filter.setContentScaleSuffixFilter({{"@2x", 2}}, [&] { return screen; });
    CHECK(order() == "img/zh-CN/a@2x.png*2 img/a@2x.png*2 img/zh-CN/a.png*1 img/a.png*1 ");
    screen = 1;
    filter.removeLocaleFilter();
    // The plain file has scale 1 and now matches the screen, so it changes places with the @2x
    // one.
    CHECK(order() == "img/a.png*1 img/a@2x.png*2 ");
}
