/*
 * Checks that the rules' structs can be filled from the records, what is reported when they can't,
 * and from when changed files count. The Packaged fixture gathers the reports in a list that the
 * first two tests read after loading; a struct asks for its fields by name and keeps its default
 * for one that is missing. The last test writes small files of its own and compares what was read
 * before and after them.
 */
#include "game/rules/cue_records.h"
#include "game/rules/famous_box.h"
#include "game/rules/league.h"
#include "game/rules/prices.h"
#include "game/rules/recharge.h"
#include "game/rules/rewards.h"
#include "game/rules/stages.h"
#include "game/rules/vip.h"

#include "tests/game/rules/packaged.h"
#include "tests/support/folder.h"

#include <doctest/doctest.h>

namespace {
// The family must agree with the name that the last test writes into its index of ids and uses for
// the record's folder.
struct Ring {
    static constexpr const char* family = "ring";
    int price = 0;
    void read(const Fields& field) { field("price", price); }
};
} // namespace

// Every struct that reads records stands here: a mistyped field, or a record that lacks one, is named.
TEST_CASE_FIXTURE(Packaged, "all records have the fields that the rules read") {
    // The types travel as empty type_identity values, so no record has to be built to name one.
    // The records themselves are loaded for their complaints alone, and the results are dropped.
    const auto readAll = []<class... T>(std::type_identity<T>...) {
        const auto read = []<class One>(std::type_identity<One>) {
            const auto& ids = records::idsOf(One::family);
            CAPTURE(One::family);
            CHECK(!ids.empty());
            for (const std::string& id : ids) record<One>(id);
        };
        (read(std::type_identity<T>()), ...);
    };
    readAll(std::type_identity<CueRecord>(), std::type_identity<CueUnitRecord>(), std::type_identity<Drop>(),
            std::type_identity<RewardRecord>(), std::type_identity<StageRecord>(),
            std::type_identity<MapRecord>(), std::type_identity<VipRecord>(),
            std::type_identity<LeagueMode>(), std::type_identity<RechargeRecord>(),
            std::type_identity<FamousBox>());
    for (const char* service : {services::lives, services::clubTask, services::newName, services::shopOffers})
        CHECK(!servicePrice(service).rows.empty());
    // FAIL_CHECK goes on after a failure, so one run names every problem.
    for (const std::string& problem : problems) FAIL_CHECK(problem);
}

TEST_CASE_FIXTURE(Packaged, "what is missing or of another kind is told by its name, once") {
    struct Odd {
        int count = 3;
        std::string name = "none";
        std::vector<std::pair<std::string, int>> rows;

        void read(const Fields& field) {
            field("a.count", count);
            field("a.name", name);
            field("rows", rows);
            field.maybe("a.gone", name);
        }
    } odd;
    // 1.5 is no whole number, the name is absent, and "z" stands where a number belongs: one
    // complaint each. The absent a.gone brings none, as it is read with maybe.
    const Value data = Value::of({{"a", Value::of({{"count", 1.5}})},
                                  {"rows", Value::list({Value::list({"x", 2}), Value::list({"y", "z"})})}});
    odd.read(Fields(data, "odd_1"));
    CHECK(problems == std::vector<std::string>{"odd_1: a.count is of another kind",
                                               "odd_1: a.name is missing", "odd_1: rows is of another kind"});
    CHECK(odd.name == "none");
    CHECK(odd.rows[0].second == 2);

    problems.clear();
    // An unknown id still gives a usable record, filled with defaults.
    CHECK(record<Drop>("../../x").least == 1);
    CHECK(records::byID("99999998")["basicData"].isTable()); // the surprise
    // Both are asked for a second time, yet the list below holds two complaints and not four.
    record<Drop>("../../x"), records::byID("99999998");
    CHECK(problems == std::vector<std::string>{"no record ../../x", "no record 99999998"});
}

TEST_CASE("newer files count for whoever asks from then on") {
    const TestFolder folder;
    const auto write = [](int price) {
        const std::string root = "data://cache/data/templateData/";
        for (const auto& [file, text] : {std::pair{"global/idPath/idPath", "[\"12509999\"]=\"ring\""},
                                         {"global/shop", "x={price={{\"gem\",PRICE}}}"},
                                         {"ring/ring_12509999", "price=PRICE"}}) {
            std::string bytes = "return {" + std::string(text) + "}";
            // The index of ids holds no PRICE, so a missing mark is no error here.
            if (const size_t at = bytes.find("PRICE"); at != bytes.npos)
                bytes.replace(at, 5, std::to_string(price));
            REQUIRE(files::makeFolderOf(root + file + ".scr") == "");
            REQUIRE(files::write(root + file + ".scr", bytes) == "");
        }
        // What was read before must be dropped after each writing, or the second round would still
        // be answered with 5.
        records::forget();
    };
    write(5);
    // This reference is held across the second forget and still reads 5 at the end. Records that
    // were handed out must therefore stay alive and unchanged when newer ones are loaded.
    const Ring& before = record<Ring>("12509999");
    CHECK(before.price == 5);
    CHECK(servicePrice("x").at(1).second == 5);
    write(7);
    CHECK(record<Ring>("12509999").price == 7);
    CHECK(servicePrice("x").at(1).second == 7);
    CHECK(before.price == 5);
    // The test's own records are dropped, so that later tests don't meet them.
    records::forget();
}
