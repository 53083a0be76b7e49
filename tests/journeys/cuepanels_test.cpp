// What players read about a cue.
#include "game/cueshow/dialog_cueinfo.h"
#include "game/cueshow/widget_generalstars.h"
#include "game/cueshow/widget_newcueproperty.h"
#include "tests/journeys/desk.h"

#include <optional>

namespace {
// Widgets below a node, by name. Rows repeat the names of their layout.
int count(const DisplayNode& node, const std::string& name, gameui::UIBase** found = nullptr) {
    // A hidden node ends the search for its whole branch, so a visible label in a hidden row
    // doesn't count.
    if (!node.isVisible()) return 0;
    auto* widget = static_cast<gameui::UIBase*>(node.uiObject);
    int sum = widget && widget->name() == name;
    // Here sum is still only this node's own 0 or 1. With several matches the last one visited
    // stays in found, because children are searched later and overwrite it.
    if (sum && found) *found = widget;
    for (const NodePtr& child : node.children()) sum += count(*child, name, found);
    return sum;
}

// The text of that name in a row of the panel; none while it isn't seen.
std::string textIn(const GameView& panel, const std::string& row, const std::string& name) {
    gameui::UIBase* label = nullptr;
    count(*panel.symbols()[row].getNode(), name, &label);
    return label ? dynamic_cast<gameui::Label&>(*label).getText() : "";
}
} // namespace

TEST_CASE("what has changed in a cue counts up, one property after the other") {
    Desk desk;
    Widget_newCueProperty panel(*desk.root);
    const auto number = [&](const char* row) {
        // The two kinds of rows name their number labels differently: "cont_cueProperty_1" leads
        // to "fnt_cueProperty_num", "cont_cuePropertySecond_1" to "fnt_cuePropertySecond_num".
        const bool tuned = std::string(row).find("Second") == std::string::npos;
        return textIn(panel, row, tuned ? "fnt_cueProperty_num" : "fnt_cuePropertySecond_num");
    };
    const auto change = [&](const char* row) { return textIn(panel, row, "fnt_addNum"); };
    const CuePtr cue = Config_newCue::getCueByID("10401099");
    panel.setCue(cue);
    CHECK(number("cont_cueProperty_1") == "5");
    CHECK(number("cont_cuePropertySecond_1") == "50");
    CHECK(number("cont_cuePropertySecond_4") == "0%");
    CHECK(textIn(panel, "cont_cueProperty_tec", "fnt_cueDebugTec_num") == "50/50");

    std::optional<bool> told;
    const auto tell = [&told](bool counted) {
        // A second call before the reset fails here, so the callback is held to one report for
        // each update.
        CHECK(!told);
        told = counted;
    };
    panel.updateCue(cue, tell);
    CHECK(told == true); // at once: nothing has changed

    told.reset();
    // The cue is changed directly, behind the panel's back. 20 and 10 of the 50 points are spent,
    // which leaves "20/50"; the rows have to go from 5 to 25, from 5 to 15, from 50 to 42 and from
    // 0% to 4%.
    cue->tecPortion[CueProperty::nPow] = 20;
    cue->tecPortion[CueProperty::nAccu] = 10;
    cue->advance[CueProperty::eChip] = 4;
    cue->advance[CueProperty::nPlus] = -8;
    // Without a cue the panel compares the one it already has with the numbers it shows.
    panel.updateCue(nullptr, tell);
    CHECK(textIn(panel, "cont_cueProperty_tec", "fnt_cueDebugTec_num") == "20/50");
    CHECK(change("cont_cueProperty_1") == "+20");
    desk.wait(0.25);
    // A quarter of a second in, the first number is on its way between 5 and 25, while the third
    // row still waits for its turn.
    CHECK(std::stoi(number("cont_cueProperty_1")) > 5);
    CHECK(std::stoi(number("cont_cueProperty_1")) < 25);
    CHECK(number("cont_cueProperty_3") == "5");
    desk.wait(0.5);
    CHECK(number("cont_cueProperty_1") == "25");
    CHECK(change("cont_cueProperty_3") == "+10");
    // The second group of rows keeps its old number until the first group has been counted.
    CHECK(number("cont_cuePropertySecond_1") == "50");
    desk.wait(0.5);
    CHECK(change("cont_cuePropertySecond_1") == "-8");
    desk.wait(0.5);
    CHECK(change("cont_cuePropertySecond_4") == "+4%");
    // The last row has only begun, so the end may not be reported yet.
    CHECK(!told);
    desk.wait(1);
    CHECK(told == true);
    CHECK(number("cont_cuePropertySecond_1") == "42");
    CHECK(number("cont_cuePropertySecond_4") == "4%");
    desk.wait(2.5); // in which it can be read
    CHECK(change("cont_cuePropertySecond_4") == "");

    // The base values leave out the 20 tuned points, so 25 falls back to 5, but the -8 from the
    // advance stays in the 42.
    panel.setMode(CueValue::base);
    panel.setCue();
    CHECK(number("cont_cueProperty_1") == "5");
    CHECK(number("cont_cuePropertySecond_1") == "42");
}

TEST_CASE(
    "a cue that gets better on every frame is counted to its last value, and each who waits is told once") {
    Desk desk;
    Widget_newCueProperty panel(*desk.root);
    const CuePtr cue = Config_newCue::getCueByID("10401099");
    panel.setCue(cue);
    int cut = 0, counted = 0;
    for (int i = 1; i <= 40; ++i) {
        cue->advance[CueProperty::nPow] = i;
        // Whole division: the first step adds 0 and the last one 20, which makes 50 + 20 = 70 at
        // the end; the other row ends at 5 + 40 = 45.
        cue->advance[CueProperty::gPlus] = i / 2;
        // The next update comes a sixtieth of a second later and cuts the count before it. Of 40
        // callbacks 39 therefore hear false, and only the last hears true.
        panel.updateCue(nullptr, [&](bool done) { ++(done ? counted : cut); });
        desk.wait(1.0 / 60);
    }
    desk.wait(2);
    CHECK(cut == 39);
    CHECK(counted == 1);
    CHECK(textIn(panel, "cont_cueProperty_1", "fnt_cueProperty_num") == "45");
    CHECK(textIn(panel, "cont_cuePropertySecond_2", "fnt_cuePropertySecond_num") == "70");

    cue->advance[CueProperty::nPow] = 0;
    panel.updateCue(nullptr, [&](bool done) { ++(done ? counted : cut); });
    // The panel goes while a count is still running; whoever waits for that one must hear false as
    // well, which makes 40.
    panel.remove();
    CHECK(cut == 40);
    CHECK(counted == 1);
}

TEST_CASE("stars light up, go out again, and come in one after the other") {
    Desk desk;
    Widget_generalStars stars(*desk.root);
    const auto lit = [&] { return count(*desk.root->getNode(), "cont_singleStar_star"); };
    const auto places = [&] { return count(*desk.root->getNode(), "spi_singleStar_bg"); };
    CHECK(lit() == 0);
    // 7 is more than there are places and lights 5; the 0 after it has to put them all out again.
    for (const int value : {3, 1, 7, 0}) {
        CAPTURE(value);
        stars.setValue(value);
        CHECK(lit() == std::min(value, 5));
        CHECK(places() == 5);
    }
    stars.setQuality(3);
    // The stars come in over time: one at once, the second within half a second, the third within
    // the next second.
    stars.setValue(3, true);
    CHECK(lit() == 1);
    desk.wait(0.5);
    CHECK(lit() == 2);
    desk.wait(1);
    CHECK(lit() == 3);
    CHECK(places() == 3);

    stars.setValue(4, true);
    desk.wait(0.4);
    // The row for 4 is still coming in. If it weren't stopped, its later stars would light up
    // after this call and lit() would be more than 1.
    stars.setValue(1); // in the middle of it
    desk.wait(2);
    CHECK(lit() == 1);
    CHECK(places() == 5);
    // With no places at all, a value that comes in star by star has nothing to light.
    stars.setLength(0);
    stars.setValue(2, true);
    CHECK(places() == 0);
    stars.remove();
}

TEST_CASE("the maker's story is as long as it is, and tells when it was closed") {
    Desk desk;
    const auto story = openDialog<Dialog_cueInfo>(*Config_newCue::getCueByID("10401099"));
    int closed = 0;
    const Handle handle = story->evClose.add([&] { ++closed; });
    desk.wait(1);
    desk.shoot("maker");
    const double text =
        dynamic_cast<gameui::Label*>(desk.find("txt_cueFirmDesc_cueDesc_cont"))->getSize().height;
    CHECK(text > 200);
    // The scrolled area has to be at least as high as its text, or the end of a long story
    // couldn't be reached.
    CHECK(desk.find("area_cueFirmDesc_cueDesc_cont")->getSize().height >= text);
    desk.tap("btn_pop_main_close");
    // Right after the tap the dialog is still on its way out; the event comes when it has gone,
    // and once.
    CHECK(closed == 0);
    desk.wait(1);
    CHECK(closed == 1);
    CHECK(!desk.sees("btn_pop_main_close"));
}
