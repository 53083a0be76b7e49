// What the build has made of assets/, shown as the game shows it.
#include "engine/core/tabletext.h"
#include "framework/gameui/button.h"
#include "framework/gameui/plain_widgets.h"
#include "framework/gameui/switch.h"
#include "framework/touch/tree.h"
#include "tests/support/screen.h"
#include "tools/viewer/viewer.h"

#include <doctest/doctest.h>

#include <fstream>
#include <sstream>

namespace {
std::vector<std::string> layouts() {
    std::ifstream file("build/package/data/programData/general/CCSList.scr");
    std::ostringstream text;
    text << file.rdbuf();
    std::string error;
    const Value list = evalTable(text.str(), error);
    REQUIRE(error.empty());
    std::vector<std::string> keys;
    for (const auto& [key, uri] : list.table()->fields()) keys.push_back(key.text());
    return keys;
}

std::string sampleOf(const std::string& key) {
    for (const auto& entry : std::filesystem::recursive_directory_iterator("assets/screens"))
        if (entry.path().filename() == key + ".sample") return entry.path();
    return {};
}
// A finger needs 64 design pixels each way.
bool canBeHit(const gameui::UIBase& widget) {
    if (!dynamic_cast<const gameui::Button*>(&widget) && !dynamic_cast<const gameui::Switch*>(&widget))
        return true;
    double width = widget.getSize().width, height = widget.getSize().height;
    for (const gameui::UIBase* one = &widget; one; one = one->father())
        width *= std::abs(one->getScale().x), height *= std::abs(one->getScale().y);
    return width >= 63.9 && height >= 63.9;
}
} // namespace

TEST_CASE("every layout opens on every phone, in both languages, and costs few drawing calls") {
    struct {
        int width, height;
        const char* language;
    } const phones[] = {{960, 720, "en-US"}, {1386, 640, "zh-CN"}};
    const std::vector<std::string> keys = layouts();
    CHECK(keys.size() > 30);
    for (const auto& phone : phones) {
        Screen screen(phone.width, phone.height);
        files::setRoots({"build/package/", files::roots().data});
        ui::TouchTree touches(screen.app.root());
        for (const std::string& key : keys) {
            const std::string shown = key + "_" + std::to_string(phone.width) + "x" +
                                      std::to_string(phone.height) + "_" + phone.language;
            CAPTURE(shown);
            Viewer viewer(key, phone.language, sampleOf(key));
            CHECK(viewer.open() == "");
            screen.frame();
            CHECK(screen.display.canvas.statistics().calls <= 40);
            for (const auto& one : viewer.tables().symbols.all())
                CHECK_MESSAGE(canBeHit(*one.second), one.first);
            for (const std::string& line : screen.warnings) FAIL_CHECK(line);
            screen.warnings.clear();
            screen.save(shown);
        }
    }
}
