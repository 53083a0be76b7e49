// The whole cue on the screen, as all screens use it.
#include "game/cueshow/action_newcueshow.h"
#include "tests/journeys/desk.h"

#include <algorithm>
#include <vector>

namespace {
// The whole cue is put on an empty desk and its operations are run one by one. Bench creates the
// show on the desk's root; ends() measures where a picture lies across the screen, and told()
// starts an operation and lets time pass until its callback speaks. Positions are measured after
// an operation has reported its end, because the pictures move until then.
struct Bench : Desk {
    std::shared_ptr<Action_newCueShow> show;
    CuePtr cue = Config_newCue::getCueByID("10401099");

    Bench() {
        show = std::make_shared<Action_newCueShow>(*root);
        show->create(cue);
    }
    // This runs before the destructor of Desk, so the show is taken off the root while the root is
    // still there.
    ~Bench() { show->remove(); }

    // What a container shows: its ends across the screen.
    std::pair<double, double> ends(const std::string& name) const {
        const NodePtr container = show->symbols()["cont_cueShow_" + name].getNode();
        REQUIRE_MESSAGE(container->children().size() == 1, name);
        DisplayNode& picture = *container->children()[0];
        // A picture's own zero point is its middle: one 200 wide reaches from -100 to 100 before
        // it is turned into screen coordinates.
        const double half = picture.getSize().width / 2;
        return {picture.localToScreen({-half, 0}).x, picture.localToScreen({half, 0}).x};
    }

    // 1 when the operation said that it was done, -1 when it said that it was cut; 0 while it says nothing.
    template <class Operation> int told(Operation operation, double seconds = 5) {
        int said = 0;
        // Adding instead of setting lets a double report show: two calls with true in one step
        // give 2, and the checks for 1 fail.
        operation([&said](bool done) { said += done ? 1 : -1; });
        for (double t = 0; t < seconds && !said; t += 0.1) wait(0.1);
        return said;
    }
};
} // namespace

TEST_CASE("a cue's pictures make one cue without a gap, whatever cue it is") {
    Bench bench;
    const char* const order[] = {
        "equip_dalun_01",  "equip_dalun_02",   "skin_dalun_01",    "equip_dalun_03",    "equip_houba_01",
        "equip_houba_02",  "skin_houba_01",    "skin_houba_02",    "skin_houba_03",     "skin_houba_04",
        "equip_jieya_01",  "equip_jieya_02",   "skin_qianjie_01",  "skin_qianjie_02",   "skin_qianjie_03",
        "skin_qianjie_04", "equip_qianjie_01", "equip_qianjie_02", "equip_xianjiao_01", "equip_pitou_01"};
    const Value& ids = Config_newCue::getInitialCueIDList();
    // The list counts from 1, so its size is itself a valid place.
    for (int i = 1; i <= ids.size(); ++i) {
        CAPTURE(ids[i][1].text());
        REQUIRE(bench.told([&](auto ended) {
            bench.show->changeCue(Config_newCue::getCueByID(ids[i][1].text()), ended);
        }) == 1);
        bench.show->setCurrentFrame(0);
        // This begins with the first picture's own far end, so the first turn passes by itself and
        // the comparison starts with the second picture.
        double before = bench.ends(order[0]).second;
        for (const char* name : order) {
            CAPTURE(name);
            const auto [butt, tip] = bench.ends(name);
            // A picture must begin at or before the end of the last one and reach at least as far.
            // After an end at 300, one from 290 to 340 fits; one from 305 to 340 would leave a gap
            // of 5.
            CHECK(butt <= before);
            CHECK(tip >= before);
            before = tip;
        }
    }
}

TEST_CASE(
    "every part is reached from every other one, opens in the middle of the screen, and is put away again") {
    Bench bench;
    const char* const words[] = {"dalun_02", "houba_01", "jieya_02", "qianjie_01", "xianjiao_01", "pitou_01"};
    for (int from = 1; from <= 6; ++from) {
        CHECK(bench.told([&](auto ended) { bench.show->unfoldCue(from, ended); }) == 1);
        // The pair of a part with itself is tried as well; even then the operation has to report
        // its end.
        for (int to = 1; to <= 6; ++to) {
            CAPTURE(from);
            CAPTURE(to);
            CHECK(bench.told([&](auto ended) { bench.show->selectCuePart(from, to, ended); }) == 1);
            // Parts count from 1 and the words from 0, so part 3 is looked up as "equip_jieya_02".
            const auto [butt, tip] = bench.ends(std::string("equip_") + words[to - 1]);
            CHECK(butt > 0);
            CHECK(tip < display().getViewSize().width);
            // The way back is a check of its own, and it also brings the cue to where the next
            // pair starts.
            CHECK(bench.told([&](auto ended) { bench.show->selectCuePart(to, from, ended); }) == 1);
        }
        CHECK(bench.told([&](auto ended) { bench.show->changeEquip(from, ended); }) == 1);
        CHECK(bench.told([&](auto ended) { bench.show->packupCue(from, ended); }) == 1);
    }
    CHECK(bench.told([&](auto ended) { bench.show->cueRIn(ended); }) == 1);
    CHECK(bench.told([&](auto ended) { bench.show->cueWait(ended); }, 10) == 1);
    CHECK(bench.told([&](auto ended) { bench.show->cueROut(ended); }) == 1);
}

TEST_CASE("who is cut short is told so, and what was asked for is seen all the same") {
    Bench bench;
    int first = 0;
    bench.show->selectCuePart(1, 6, [&](bool done) { first += done ? 1 : -1; });
    bench.wait(0.5);
    CHECK(bench.told([&](auto ended) { bench.show->openCuePart(2, ended); }) == 1);
    // Exactly -1 means cut and told once; a second report would have changed the sum.
    CHECK(first == -1);

    // Another cue, and before it has come, a closer look.
    const auto isLoaded = [](const char* number) {
        return display()
            .textures.get(std::string("res://ani/asset/dynamic/spi/cue_show/cue_") + number + ".png")
            ->isLoaded();
    };
    int second = 0;
    bench.show->changeCue(Config_newCue::getCueByID("10401001"), [&](bool done) { second += done ? 1 : -1; });
    // There is no wait since changeCue, so this cuts the change. The new cue's picture must be
    // loaded all the same and the old one's let go.
    CHECK(bench.told([&](auto ended) { bench.show->cueROut(ended); }) == 1);
    CHECK(second == -1);
    CHECK(isLoaded("01"));
    CHECK(!isLoaded("99"));
    // The destructor of Bench calls remove() again, so a second call has to be possible.
    bench.show->remove();
    CHECK(!isLoaded("01"));
}
