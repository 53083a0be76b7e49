/*
 * Plays the clips of a small layout against a simulated clock and checks both where the widget
 * ends up and what the waiting callbacks hear. A screen builds one box with its clips from layout
 * text, hands the resulting action data and symbols to a player, and gathers the callbacks' words
 * in one string. The tests start, jump or stop a clip, move the app's time on by hand, and then
 * compare that string and the box's state. The last two tests drive free functions for fading,
 * moving and counting in the same manner.
 */
#include "framework/gameui/action.h"
#include "framework/gameui/trailer.h"
#include "tests/support/layout_screen.h"

#include <doctest/doctest.h>

using namespace gameui;

namespace {
// A box that slides up by 100 in frames 0 to 60 and fades in frames 60 to 90.
struct ClipScreen : LayoutScreen {
    Built built = layer(
        "{Name = \"box\", ActionTag = 1, Position = {X = 10, Y = 20}}",
        R"({ActionTag = 1, Property = "Position", Frames = {
                               {FrameIndex = 0, X = 10, Y = 20, EasingData = {Type = 0}}, {FrameIndex = 60, X = 10, Y = 120}}},
                           {ActionTag = 1, Property = "Alpha", Frames = {
                               {FrameIndex = 60, Value = 255, Tween = false}, {FrameIndex = 90, Value = 51}}})",
        R"({Name = "up", StartIndex = 0, EndIndex = 60}, {Name = "fade", StartIndex = 60, EndIndex = 90},
                           {Name = "still", StartIndex = 30, EndIndex = 30})");
    // Members are initialised in the order they are declared, so this and the box below must stay
    // after the layout they read from.
    Action action{agent, built.actionData, built.symbols};
    UIBase& box = built.symbols["box"];
    std::string seen;

    // The mark after the word tells the outcome: "up! " for a clip that was played, "up? " for one
    // that was not. The callback keeps a pointer to the screen, so it must not outlive it.
    auto say(const char* word) {
        return [this, word](bool played) { seen += word + std::string(played ? "! " : "? "); };
    }
};
} // namespace

TEST_CASE("a clip moves its widgets, shows its first frame at once and its last one exactly") {
    ClipScreen s;
    s.action.setCurrentFrame(30);
    // Frame 30 is halfway from 20 to 120, which is 70, and the sign turns because the layout
    // counts y upwards.
    CHECK(s.box.getPosition().y == -70);
    s.action.playAction("up", s.say("up"));
    CHECK(s.box.getPosition().y == -20);
    s.app.run(0.5);
    CHECK(s.box.getPosition().y == doctest::Approx(-70).epsilon(0.001));
    s.app.run(0.55);
    CHECK(s.box.getPosition().y == -120);
    CHECK(s.seen == "up! ");
    s.action.playAction("fade");
    // The clip's 30 frames last half a second, so 0.45 seconds stop just short of the jump and the
    // next 0.1 pass it. The end value 51 of 255 gives 0.2.
    s.app.run(0.45);
    CHECK(s.box.getNode()->getAlpha() == 1); // without a tween it holds, then jumps
    s.app.run(0.1);
    CHECK(s.box.getNode()->getAlpha() == doctest::Approx(0.2));
}

TEST_CASE("who waits for a clip is told once, and whether it was played") {
    ClipScreen s;
    int went = 0;
    s.action.playAction("up", s.say("a"));
    s.app.run(0.1);
    // A clip that is pushed out by another tells its waiter at once, before any time passes.
    s.action.playAction("fade", s.say("b"));
    CHECK(s.seen == "a? ");
    // Finishing puts the box in the clip's end state, yet the waiter hears that it was not played.
    s.action.finish();
    CHECK(s.seen == "a? b? ");
    CHECK(s.box.getNode()->getAlpha() == doctest::Approx(0.2));
    s.action.playAction("nowhere", s.say("c"));
    s.app.run(0.1);
    CHECK(s.seen == "a? b? c? ");
    CHECK(s.warnings == "no clip nowhere\n");
    s.action.playAction("up", [&] { ++went; });
    // Cancelling drops the waiting callback without a word, so only the second start adds to the
    // count.
    s.action.cancel();
    s.action.playAction("up", [&] { ++went; });
    s.app.run(2);
    CHECK(went == 1);
    s.action.playAction("up", s.say("d"));
    s.agent->remove();
    CHECK(s.seen == "a? b? c? d? ");
}

TEST_CASE("every frame is told once, through stalls and repeats") {
    ClipScreen s;
    std::string frames;
    s.action.evFrame.add([&](int frame) { frames += frame % 10 ? "" : std::to_string(frame) + " "; });
    s.action.repeatAction("fade", 2, s.say("twice"),
                          [&](int n) { frames += "run" + std::to_string(n) + " "; });
    // One step of 0.3 seconds covers 18 frames, from 60 to 78, so frame 70 is heard only if the
    // skipped frames are told too.
    s.app.frame(0.3);
    s.app.run(1);
    CHECK(frames == "run1 60 70 80 90 run2 60 70 80 90 run3 ");
    CHECK(s.seen == "twice! ");
    frames.clear();
    // Start and end are both frame 30, which the listener would have noted, so the empty string
    // proves that no frame was told.
    s.action.playAction("still", s.say("still"));
    s.app.run(0.1);
    CHECK(frames == "");
    CHECK(s.seen == "twice! still! ");
    s.action.repeatAction("up", 0, s.say("none"));
    CHECK(s.seen == "twice! still! none! ");
}

TEST_CASE("a repeat goes on until something stops it, and can be waited for") {
    ClipScreen s;
    int runs = 0;
    s.action.repeatAction("fade", {}, s.say("ever"), [&](int n) { runs = n; });
    s.app.run(0.2);
    // This waits for the end of the run under way, not of the whole repeat, whose own callback
    // stays silent until another clip replaces it.
    s.action.waitFinish([&] { s.seen += "pass "; });
    s.app.run(10);
    CHECK(s.seen == "pass ");
    CHECK(runs == 21); // half a second each
    s.action.playAction("up");
    CHECK(s.seen == "pass ever? ");

    // A clip that moves nothing.
    Action empty(s.agent, s.built.actionData, Symbols());
    empty.playAction("up", s.say("empty"));
    CHECK(s.seen == "pass ever? empty! ");
    // Each run here is over as soon as it starts, so an endless repeat must not spin within one
    // call. The bounds below allow 31 to 69 runs in a second.
    empty.repeatAction("up", {}, {}, [&](int n) { runs = n; });
    s.app.run(1);
    CHECK(runs > 30);
    CHECK(runs < 70);
}

TEST_CASE("what runs can be hurried to its end; the next clip has its own time") {
    ClipScreen s;
    s.action.repeatAction("fade"); // half a second
    s.app.run(0.1);
    // The 0.4 seconds left take 0.1 at four times the speed. The next clip then needs its full
    // 0.5, ending 0.6 after this call: not yet at 0.5, but before 0.65. Had it kept the haste, it
    // would have been done by 0.5.
    s.action.hurry(4);
    s.action.waitFinish([&] { s.action.playAction("fade", s.say("next")); });
    s.app.run(0.5);
    CHECK(s.seen == "");
    s.app.run(0.15);
    CHECK(s.seen == "next! ");
}

TEST_CASE("who waits for a clip that was removed is told that it wasn't played") {
    ClipScreen s;
    s.action.playAction("fade");
    s.action.waitFinish(s.say("before"));
    s.action.remove();
    s.action.waitFinish(s.say("after"));
    CHECK(s.seen == "before? after? ");
}

TEST_CASE("a jump to a frame holds up nobody who waits, and the clip's other frames are never told") {
    ClipScreen s;
    int frames = 0;
    s.action.evFrame.add([&](int) { ++frames; });
    s.action.playAction("fade");
    s.action.waitFinish(s.say("before"));
    // The jump comes before any time has passed, so no frame of the clip has been told by then.
    s.action.setCurrentFrame(0);
    s.app.run(0.1);
    CHECK(s.seen == "before! ");
    s.app.run(1);
    s.action.waitFinish(s.say("after"));
    s.app.run(0.1);
    CHECK(s.seen == "before! after! ");
    CHECK(frames == 0);
}

TEST_CASE("a new fade takes the place of the one under way") {
    ClipScreen s;
    trailer::uiNodeFadeOut(s.agent, s.box, 1, [&] { s.seen += "out "; });
    s.app.run(0.5);
    CHECK(s.box.getNode()->getAlpha() == doctest::Approx(0.5).epsilon(0.05));
    trailer::uiNodeFadeIn(s.agent, s.box, 0.2, [&] { s.seen += "in "; });
    s.app.run(2);
    CHECK(s.seen == "in ");
    CHECK(s.box.isVisible());
    // Once faded out, the box is hidden and its alpha is back at 1, so showing it again needs no
    // repair of the alpha.
    trailer::uiNodeFadeOut(s.agent, s.box, 0.2);
    s.app.run(0.3);
    CHECK(!s.box.isVisible());
    CHECK(s.box.getNode()->getAlpha() == 1);

    trailer::uiNodeMoveToDistance(s.agent, s.box, 1, 10, 0, [&] { s.seen += "moved "; });
    s.app.run(0.5);
    // Removing the layout halfway through the move ends it, and its callback is not called.
    s.built.remove();
    s.app.run(1);
    CHECK(s.seen == "in ");
}

TEST_CASE("numbers count up in whole steps") {
    LayoutScreen s;
    const Built built = s.layer(R"({Name = "txt", ctype = "TextObjectData", LabelText = "-"})");
    Label& text = built.symbols.get<Label>("txt");
    trailer::changeTextNumber(s.agent, text, 1, 0, 10);
    CHECK(text.getText() == "0");
    // Half of the way plus a bit is 5.5, which has to show as a whole number.
    s.app.frame(0.55);
    CHECK(text.getText() == "6");
    s.app.run(1);
    CHECK(text.getText() == "10");
}
