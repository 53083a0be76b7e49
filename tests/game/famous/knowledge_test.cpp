/*
 * The tests draw tips from Config_knowledge with the packaged game data and look at their ids. The
 * first goes once through all tips, then puts damaged states into the cache and expects a known
 * tip all the same. The second looks up the campaign's guides.
 */
#include "game/base/cache.h"
#include "game/famous/knowledge.h"
#include "game/rules/records.h"
#include "tests/game/session/packaged.h"

#include <doctest/doctest.h>

#include <set>

TEST_CASE_FIXTURE(Packaged, "every tip comes once before one comes again, whatever the phone has kept") {
    const auto idOf = [](const Value& tip) { return tip["basicData"]["id"].text(); };
    const int count = GameConfig::readData("global.idIndex.intro").size();
    std::set<std::string> seen;
    // As many draws as there are tips: a single repeat would leave the set smaller than count.
    for (int i = 0; i < count; ++i) {
        seen.insert(idOf(Config_knowledge::getOneRdmData()));
        CHECK(seen.count(idOf(Config_knowledge::getCurData()))); // the questions ask about it
    }
    CHECK(seen.size() == static_cast<size_t>(count));

    // The clone keeps the change below out of order, which two of the damaged states use as it is.
    const Value order = cache::getData("knowledge")["rdmList"], gone = order.clone();
    gone.set(2, "18009099"); // an update has taken it away
    const Value kept[] = {
        Value::of({{"rdmList", order}, {"curIndex", 900}}), Value::of({{"rdmList", order}, {"curIndex", -3}}),
        Value::of({{"rdmList", gone}, {"curIndex", 1}}), Value::of({{"rdmList", "?"}, {"curIndex", "?"}})};
    for (const Value& damaged : kept) {
        cache::saveData("knowledge", damaged);
        // Which tip comes is left open; it only has to be one of those seen above.
        CHECK(seen.count(idOf(Config_knowledge::getCurData())));
        CHECK(seen.count(idOf(Config_knowledge::getOneRdmData())));
    }
}

TEST_CASE_FIXTURE(Packaged, "somebody has a word for each place of the campaign") {
    const Value& guides = GameConfig::readData("global.idIndex.famousGuide")["firstStage"];
    for (int scene = 1; scene <= 8; ++scene)
        CHECK_MESSAGE(records::byID(guides[scene].text(""))["basicData"]["tips"].isTable(), scene);
}
