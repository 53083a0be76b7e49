// What the build has made of assets/, shown as the game shows it.
#include "engine/core/tabletext.h"
#include "engine/view/animation.h"
#include "framework/gameui/button.h"
#include "framework/gameui/plain_widgets.h"
#include "framework/gameui/switch.h"
#include "framework/touch/tree.h"
#include "tests/support/screen.h"
#include "tools/viewer/viewer.h"

#include <doctest/doctest.h>

#include <fstream>
#include <map>
#include <sstream>

namespace {
// A file that can't be opened reads as empty text, for which evalTable reports an error, so a
// wrong path ends the test case here instead of giving an empty table.
Value tableIn(const std::filesystem::path& name) {
    std::ifstream file(name);
    std::ostringstream text;
    text << file.rdbuf();
    std::string error;
    const Value list = evalTable(text.str(), error);
    REQUIRE(error.empty());
    return list;
}

Value programData(const std::string& name) {
    return tableIn("build/package/data/programData/" + name + ".scr");
}

// The keys come from the fields of the table, the part beside its list, so an entry with a plain
// list index would not show up here.
std::vector<std::string> layouts() {
    const Value list = programData("general/CCSList");
    std::vector<std::string> keys;
    for (const auto& [key, uri] : list.table()->fields()) keys.push_back(key.text());
    return keys;
}

// The search goes through the subfolders and stops at the first file with the fitting name. A
// layout without a sample gives an empty string, which openAll hands to the viewer as it is.
std::string sampleOf(const std::string& key) {
    for (const auto& entry : std::filesystem::recursive_directory_iterator("assets/screens"))
        if (entry.path().filename() == key + ".sample") return entry.path();
    return {};
}
// A finger needs 64 design pixels each way.
bool canBeHit(const gameui::UIBase& widget) {
    // Other widgets pass unmeasured, for the limit concerns just what is pressed.
    if (!dynamic_cast<const gameui::Button*>(&widget) && !dynamic_cast<const gameui::Switch*>(&widget))
        return true;
    double width = widget.getSize().width, height = widget.getSize().height;
    // The size is in the widget's own units, so its scale and those of its fathers are multiplied
    // in. A button 80 wide at scale 0.5 in a father at 1.5 comes to 60 and fails. Mirrored widgets
    // have negative scales, hence the absolute values.
    for (const gameui::UIBase* one = &widget; one; one = one->father())
        width *= std::abs(one->getScale().x), height *= std::abs(one->getScale().y);
    // The missing tenth leaves room for rounding in the product of the scales.
    return width >= 63.9 && height >= 63.9;
}

void openAll(int width, int height, const char* language) {
    const std::vector<std::string> keys = layouts();
    // With an empty list the loop below would check nothing and still pass.
    CHECK(keys.size() > 30);
    Screen screen(width, height);
    // The first root is turned to the built package while the data root stays as it was. The path
    // is relative, so the tests have to start in the project's root folder.
    files::setRoots({"build/package/", files::roots().data});
    ui::TouchTree touches(screen.app.root());
    for (const std::string& key : keys) {
        const std::string shown =
            key + "_" + std::to_string(width) + "x" + std::to_string(height) + "_" + language;
        CAPTURE(shown);
        Viewer viewer(key, language, sampleOf(key));
        CHECK(viewer.open() == "");
        screen.frame();
        // The count belongs to the frame just drawn, so this has to follow screen.frame().
        CHECK(screen.display.canvas.statistics().calls <= 40);
        for (const auto& one : viewer.tables().symbols.all()) CHECK_MESSAGE(canBeHit(*one.second), one.first);
        for (const std::string& line : screen.warnings) FAIL_CHECK(line);
        // One screen serves the whole loop. Without this, a warning would be reported again under
        // the names of the layouts that follow.
        screen.warnings.clear();
        // Size and language are part of the name, as in key_960x720_en-US, so that the three test
        // cases don't overwrite each other's pictures.
        screen.save(shown);
    }
}
} // namespace

// Each phone by itself, since they take long.
TEST_CASE("every layout opens on the tallest phones, and costs few drawing calls") {
    openAll(960, 720, "en-US");
}

TEST_CASE("on usual ones, too") {
    openAll(1136, 640, "en-US");
}

TEST_CASE("and on long ones, in Chinese") {
    // 1386 by 640 is the content that fitContent gives for a view of 2436 by 1125.
    openAll(1386, 640, "zh-CN");
}

TEST_CASE("short animations have the motions that the game plays") {
    // A sheet that the package lists but this map lacks stops the test at the REQUIRE below. The
    // reverse goes unnoticed: an entry here that the package doesn't list is simply not looked up.
    const std::map<std::string, std::vector<std::string>> played = {
        {"ani_matching_head", {"matching"}},
        {"ani_matching_chips", {"matching"}},
        {"ani_chestBox_open", {"stay", "star"}},
        {"ani_chestBox_item", {"particle"}},
        {"ani_famous_target",
         {"target_undone", "target_done", "target_wait", "target_deduction", "piece_undone", "piece_done",
          "piece_wait", "piece_deduction", "chip_undone", "chip_done", "chip_wait", "chip_deduction"}},
        {"ani_famous_life", {"wait_all", "get_all", "loss_all"}},
        {"ani_score_effect", {"waitP", "waitM", "done", "mine", "MtoP", "PtoM"}},
        {"ani_club_object_ball", {"ball01_wait", "ball01_lost", "ball15_wait", "ball15_lost"}},
        {"ani_master_target", {"undone", "done", "wait"}},
        {"ani_deblockingMasterRing_smoke", {"fly"}},
        {"ani_purplestar_fx", {"flashing"}},
        {"ani_redstar_fx", {"flashing"}},
        {"ani_firstPay", {"in", "stay", "out"}},
        {"ani_guide_tableline", {"line"}},
        {"drundle", {"scroll"}},
    };
    Screen screen(1136, 640);
    files::setRoots({"build/package/", files::roots().data});
    const Value list = programData("general/plistList");
    double x = 0, y = 66;
    for (const Value::Field& field : list.table()->fields()) {
        const std::string& name = field.key.text();
        CAPTURE(name);
        REQUIRE(played.contains(name));
        const AnimationPtr sheet = Animation::newWithPlist(field.value.text(), {24, {}});
        for (const std::string& motion : played.at(name)) {
            CHECK_MESSAGE(sheet->checkAction(motion), motion);
            const double width = sheet->getSize("").width;
            // x is the left edge of the next sprite. At x = 1100 a sprite 100 wide would end at
            // 1200, beyond 1136, so it starts a new row: x = 0, y goes from 66 to 194, and its
            // position becomes 50, 194.
            if (x + width > 1136) x = 0, y += 128;
            newSpriteWith(screen.stage, screen.app.root(), sheet, motion)->setPosition(x + width / 2, y);
            x += width;
        }
    }
    // The motions get some time to run before the picture is taken, so warnings raised while they
    // play are caught as well.
    screen.app.run(0.3);
    screen.frame();
    for (const std::string& line : screen.warnings) FAIL_CHECK(line);
    screen.save("short_animations");
}

TEST_CASE("loading screens load what is there") {
    int count = 0;
    // The first six characters of the address are cut off and the rest is looked up in the
    // package. An address shorter than that makes substr throw.
    const auto mustExist = [&](const Value& uri) {
        CHECK_MESSAGE(std::filesystem::exists("build/package/" + uri.text().substr(6)), uri.text());
        ++count;
    };
    for (const auto& file : std::filesystem::directory_iterator("build/package/data/templateData/loading")) {
        const Value group = tableIn(file.path());
        for (const char* list : {"resList", "ccsList"})
            for (const Value& uri : group[list].table()->list()) mustExist(uri);
        // An entry of aniList is a table itself, with the address in its first place, while the
        // two lists above hold addresses directly.
        for (const Value& sheet : group["aniList"].table()->list()) mustExist(sheet[1]);
    }
    CHECK(count > 100);
}
