/*
 * Builds buttons, check boxes, sliders and loading bars from layout text or a hand-made
 * description, and drives the touchable ones with a simulated finger. What a widget looks like is
 * read as a string of the picture roles that are visible, and what it reports is gathered by
 * listeners in another string or a counter. The tests compare both after each touch or call, so
 * they pin down the order of events as well as their number. Time matters only where a button is
 * held or a finger moves slowly.
 */
#include "framework/gameui/button.h"
#include "framework/gameui/plain_widgets.h"
#include "framework/gameui/slider.h"
#include "framework/gameui/switch.h"
#include "tests/support/layout_screen.h"

#include <doctest/doctest.h>

#include <initializer_list>

using namespace gameui;

namespace {
// Which of these roles are to be seen.
std::string shown(const UIBase& widget, std::initializer_list<const char*> roles) {
    // The names come out in the order of the list passed in, each followed by a blank, so expected
    // strings need that order and the blank at the end. A role the widget does not have is left
    // out just like a hidden one.
    std::string all;
    for (const char* role : roles)
        if (const NodePtr node = widget.getPss(role); node && node->isVisible())
            all += std::string(role) + " ";
    return all;
}

// Each entry ends in a comma, so entries can be chained and followed by more keys or by the
// closing brace.
std::string picture(const char* key, const char* file) {
    return std::string(key) + " = {Type = \"Normal\", Path = \"" + file + "\"}, ";
}

constexpr auto faces = {"normal", "pressed", "disabled"};
constexpr auto marks = {"normalBack", "pressBack", "disableBack", "nodeNormal", "nodeDisable"};
// The finger's 50, 50 lies within this box and 150, 50 beside it, as it is 100 wide. Changing
// place or size breaks the touches of the tests that share it.
constexpr const char* place = "TouchEnable = true, Position = {X = 0, Y = 540}, Size = {X = 100, Y = 100}";

struct ButtonScreen : LayoutScreen {
    Built built = layer("{ctype = \"ButtonObjectData\", Name = \"btn\", ButtonText = \"OK\", Sink = 4, " +
                        picture("NormalFileData", "a.png") + picture("PressedFileData", "b.png") +
                        picture("DisabledFileData", "c.png") + place + "}");
    // This refers to a widget of the layout above, so it has to be declared after it.
    Button& button = built.symbols.get<Button>("btn");
    std::string seen;

    ButtonScreen() {
        // Listeners from the layout are found by the widget's name, an underscore and the event's
        // name; the events below are reached through the widget itself.
        addListeners(built.selectors, {{"btn_evTapped", [this] { seen += "tap "; }}});
        button.evDisabledTouch.add([this] { seen += "refused "; });
        button.evHoldBegin.add([this] { seen += "hold "; });
    }
};
} // namespace

TEST_CASE("a button looks pressed in the frame of the touch, and a press that slides off does nothing") {
    ButtonScreen s;
    CHECK(shown(s.button, faces) == "normal ");
    const double title = s.button.getPss("text")->getPosition().y;
    s.finger.down(50, 50);
    CHECK(shown(s.button, faces) == "pressed ");
    // The title goes down by the layout's Sink of 4 while the button is pressed, and must return
    // exactly afterwards.
    CHECK(s.button.getPss("text")->getPosition().y == title + 4);
    // The finger leaves the button before it is lifted, so the look is restored but no tap is
    // told.
    s.finger.move(150, 50);
    s.finger.up();
    CHECK(shown(s.button, faces) == "normal ");
    CHECK(s.button.getPss("text")->getPosition().y == title);
    CHECK(s.seen == "");
    s.finger.tap(50, 50);
    CHECK(s.seen == "tap ");
}

TEST_CASE("a disabled button refuses taps, one that only looks so takes them") {
    ButtonScreen s;
    // This listener joins the screen's own one, so the first tap is still noted while it disables
    // the button, and the second is refused.
    addListeners(s.built.selectors, {{"btn_evTapped", [&] { s.button.setEnabled(false); }}});
    s.finger.tap(50, 50);
    CHECK(shown(s.button, faces) == "disabled ");
    s.finger.tap(50, 50);
    CHECK(s.seen == "tap refused ");
    // Called on a disabled button, this lets taps through again.
    s.button.lookDisabled();
    s.finger.tap(50, 50);
    CHECK(s.seen == "tap refused tap ");
    s.button.setEnabled(true);
    CHECK(shown(s.button, faces) == "normal ");
}

TEST_CASE(
    "a button's record may say how small it gets under the finger, and its colour while it is disabled") {
    LayoutScreen s;
    Description d;
    d.type = "gameui.Button";
    d.width = d.height = 100;
    d.anchorx = d.anchory = d.relateAnchory = -0.5;
    d.scalex = 2;
    d.touchEnable = true;
    d.own = Value::of({{"downScale", 0.5}, {"color_disabled", Value::list({1, 0, 0.5})}});
    Tables tables;
    const UIPtr root = newRoot(s.display.newStage2D(), s.agent);
    // The cast is not checked at run time, so the description's type must name a Button.
    const auto button = std::static_pointer_cast<Button>(createNode(std::make_shared<const Description>(d)));
    root->add(button, tables, s.agent);
    button->setAlpha(0.5);
    s.finger.down(20, 20);
    // The shrinking multiplies the button's own scale instead of replacing it: 2 times 0.5 is 1
    // across, 1 times 0.5 is 0.5 down. Lifting the finger brings back the 2.
    CHECK(button->getScale().x == 1);
    CHECK(button->getScale().y == 0.5);
    s.finger.up();
    CHECK(button->getScale().x == 2);
    button->setEnabled(false);
    // The record's three colour parts are joined by the alpha of 0.5 set earlier, which neither
    // disabling nor enabling may change.
    CHECK(button->getNode()->getMaskColor() == Color{1, 0, 0.5, 0.5});
    button->setEnabled(true);
    CHECK(button->getNode()->getMaskColor() == Color{1, 1, 1, 0.5});
}

TEST_CASE("a held button tells its hold, its ticks and its end") {
    ButtonScreen s;
    int ticks = 0;
    // The hold starts after 0.5 seconds and ticks every 0.1. The finger is down for 1.55 seconds
    // in all, which leaves about 1.05 for ticks, hence the range of 8 to 10 below.
    s.button.setHoldingOn(0.5, 0.1);
    s.button.evHoldBegin.add([&] { s.seen += "begin "; });
    s.button.evHolding.add([&](double, double step) {
        CHECK(step == 0.1);
        ++ticks;
    });
    s.button.evHoldEnd.add([&] { s.seen += "end "; });
    s.finger.down(50, 50);
    s.app.run(0.45);
    CHECK(s.seen == "");
    s.app.run(1.1);
    s.finger.up();
    CHECK(s.seen == "begin tap end ");
    CHECK(ticks >= 8);
    CHECK(ticks <= 10);
    s.finger.tap(50, 50);
    CHECK(s.seen == "begin tap end tap ");
    // It ends with its button.
    s.finger.down(50, 50);
    s.built.remove();
    // A second is long enough for a new hold to begin, had the button's removal not stopped it.
    s.app.run(1);
    CHECK(s.seen == "begin tap end tap ");
}

TEST_CASE("check boxes and two-state buttons turn on a tap, and only then") {
    // Both kinds get the same five pictures but use them differently. A check box lays its mark
    // over a back, while the two-state button shows one picture for each state.
    const struct {
        const char *type, *on, *onPressed, *off, *offPressed, *refused;
    } cases[] = {
        {"", "normalBack nodeNormal ", "pressBack nodeNormal ", "normalBack ", "pressBack ", "disableBack "},
        {"x = ButtonSwitch", "nodeNormal ", "normalBack ", "nodeDisable ", "pressBack ", "disableBack "},
    };
    for (const auto& c : cases) {
        CAPTURE(c.type);
        LayoutScreen s;
        const Built built =
            s.layer("{ctype = \"CheckBoxObjectData\", Name = \"ckb\", UserData = \"" + std::string(c.type) +
                    "\", " + picture("NormalBackFileData", "1") + picture("PressedBackFileData", "2") +
                    picture("DisableBackFileData", "3") + picture("NodeNormalFileData", "4") +
                    picture("NodeDisableFileData", "5") + place + "}");
        Switch& box = built.symbols.get<Switch>("ckb");
        std::string seen;
        // The dot tells a change made by code from one made by the finger.
        addListeners(built.selectors,
                     {{"ckb_evOn", [&](const Press& p) { seen += p.tap ? "on " : "on. "; }},
                      {"ckb_evOff", [&](const Press& p) { seen += p.tap ? "off " : "off. "; }}});
        CHECK(shown(box, marks) == c.on);
        s.finger.down(50, 50);
        CHECK(shown(box, marks) == c.onPressed);
        s.finger.move(150, 50);
        s.finger.up();
        CHECK(shown(box, marks) == c.on);
        s.finger.tap(50, 50);
        CHECK(shown(box, marks) == c.off);
        CHECK(seen == "off ");
        s.finger.down(50, 50);
        CHECK(shown(box, marks) == c.offPressed);
        s.finger.up();
        CHECK(shown(box, marks) == c.on);
        CHECK(seen == "off on ");

        // The box is already on, so this first call tells nothing. The second turns it off and
        // tells it, and setState changes the state in silence.
        box.changeState(true);
        box.changeState(false);
        box.setState(true);
        CHECK(seen == "off on off. ");
        box.setState(false);
        box.setDisable();
        s.finger.tap(50, 50);
        CHECK(shown(box, marks) == c.refused);
        CHECK(seen == "off on off. ");
    }
}

TEST_CASE("the chosen one of a group stays chosen when its listener turns it back on") {
    LayoutScreen s;
    const Built built = s.layer("{ctype = \"CheckBoxObjectData\", Name = \"ckb\", " +
                                picture("NodeNormalFileData", "4") + place + "}");
    Switch& box = built.symbols.get<Switch>("ckb");
    // The listener changes the state back while the tap that turned it off is still being told,
    // and that later change must be the one that lasts.
    addListeners(built.selectors, {{"ckb_evOff", [&] { box.changeState(true); }}});
    s.finger.tap(50, 50);
    CHECK(box.isChecked());
    CHECK(shown(box, marks) == "nodeNormal ");
}

TEST_CASE("a slider follows the finger between its ends") {
    LayoutScreen s;
    const Built built =
        s.layer("{ctype = \"SliderObjectData\", Name = \"sld\", TouchEnable = true, PercentInfo = 30, "
                "Position = {X = 100, Y = 300}, Size = {X = 200, Y = 40}, " +
                picture("ProgressBarData", "bar") + picture("BallNormalData", "ball") +
                picture("BallPressedData", "held") + "}");
    Slider& slider = built.symbols.get<Slider>("sld");
    int told = 0;
    slider.evChanged.add([&](Slider&) { ++told; });
    // The value counts in units of length: 30 percent of 200 is 60. That puts the ball at 100 + 60
    // = 160, where the finger takes hold of it below.
    CHECK(slider.getValue() == 60);
    s.finger.tap(280, 320); // the track itself does nothing
    CHECK(slider.getValue() == 60);
    s.finger.down(160, 320);
    CHECK(shown(slider, {"ballNormal", "ballPressed"}) == "ballPressed ");
    s.finger.move(200, 320, 0.1);
    CHECK(shown(slider, {"ballNormal", "ballPressed"}) == "ballPressed ");
    CHECK(slider.getPercent() == doctest::Approx(0.5));
    CHECK(slider.getPss("ballPressed")->localToWorld({}).x == doctest::Approx(200));
    s.finger.move(900, 320, 0.1);
    CHECK(slider.getPercent() == 1);
    // Only x counts once the ball is held: 250 is 150 along the track of 200, so 0.75, although
    // the finger is far above it.
    s.finger.move(250, 100, 0.1);
    s.finger.up();
    CHECK(slider.getPercent() == doctest::Approx(0.75));
    CHECK(shown(slider, {"ballNormal", "ballPressed"}) == "ballNormal ");
    CHECK(told > 3);

    // A new length keeps the value of 150 and lets the share change. A length of 100 is too short
    // for it, so the value is cut to the end.
    slider.setLength(1000);
    CHECK(slider.getValue() == doctest::Approx(150));
    slider.setLength(100);
    CHECK(slider.getPercent() == 1);
    slider.setDisable();
    s.finger.down(160, 320);
    s.finger.move(200, 320, 0.1);
    s.finger.up();
    CHECK(slider.getPercent() == 1);
}

TEST_CASE("a loading bar counts in shares of its length") {
    LayoutScreen s;
    const Built built = s.layer("{ctype = \"LoadingBarObjectData\", Name = \"bar\", ProgressInfo = 0.25, "
                                "Size = {X = 200, Y = 20}, " +
                                picture("ImageFileData", "bar") + "}");
    LoadingBar& bar = built.symbols.get<LoadingBar>("bar");
    CHECK(bar.getValue() == 50);
    bar.setPercent(0.5);
    // Half of 200 is 100, and the value stays 100 when the length doubles, so the share falls to
    // 0.25.
    bar.setLength(400);
    CHECK(bar.getPercent() == 0.25);
}
