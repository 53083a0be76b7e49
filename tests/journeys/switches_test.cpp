#include "game/general/message_dialogs.h"
#include "game/session/net_friend.h"
#include "game/session/user_info.h"
#include "tests/journeys/allocations.h"
#include "tests/journeys/journey.h"

namespace {
size_t nodesBelow(const DisplayNode& node) {
    size_t sum = 1;
    for (const NodePtr& child : node.children()) sum += nodesBelow(*child);
    return sum;
}

struct Left {
    size_t agents, stages, nodes = 0;

    explicit Left(Journey& player)
        : agents(player.program->app.root()->count()), stages(display().getStages().size()) {
        for (const StagePtr& stage : display().getStages()) nodes += nodesBelow(*stage);
    }
};

// 100 switches, between three fifths of the screens: all five players together go from any one to any other.
void wanderAbout(size_t who) {
    Journey player;
    player.enter();
    REQUIRE(player.awaits("btn_createName_start"));
    Random chance(who);
    // Every screen there is, also without what it should be given, and through the loading screen.
    std::vector<std::vector<Value>> ways = {{"firstLoading", "main"},
                                            {"generalLoading", "friendGame", "10709001"}};
    size_t number = who;
    for (const std::string& key : GDirector().modules().keys()) {
        if (key == "login" || ++number % 5 > 2) continue; // that one ends the game
        ways.push_back({key});
        if (key != "generalLoading") ways.push_back({"generalLoading", key});
    }
    std::shared_ptr<Dialog_frameIcon> held; // as by a screen that forgets to let go
    const auto ask = [&] {
        held = openDialog<Dialog_frameIcon>(Config_dialog::getFrameDialogData("301007"));
    };
    const std::vector<std::function<void()>> deeds = {
        [] { openDialog<Dialog_pushTips>(Config_dialog::getPushTipsData("102031")); },
        ask,
        [] { openDialog<Dialog_singleFrame>(Config_dialog::getSingleDialogData("401001"))->countDown(2); },
        [] { openDialog<Dialog_frameInput>(Config_dialog::getInputDialogData("302002")); },
        [] { openDialog<Dialog_rule>("${LAUNCHER_AGREEMENT_TEXT}"); },
        [] { userInfo().getInfo([](const Value&, const Value&) {}); },
        [&] {
            const Size view = display().getViewSize();
            const Point at = {chance.randomf(0, view.width), chance.randomf(0, view.height)};
            player.touch(SDL_FINGERDOWN, at);
            if (chance.unit() < 0.8) player.touch(SDL_FINGERUP, at);
        },
        [&] {
            player.server->push(userInfo().getUid(), "friend.pushApplyFriendBattle",
                                Value::of({{"data", Value::of({{"uid", "1"}})}}));
        },
        [] { dialogManager().clearDialogs(); },
        [&] { player.network->cut(); },
        [] {},
    };
    const auto go = [](const std::vector<Value>& way) {
        GDirector().refreshStage();
        GDirector().moudle(way[0].text(), {way.begin() + 1, way.end()});
    };
    const auto wander = [&](const std::vector<Value>& home) {
        for (int i = 0; i < 50; ++i) {
            go(ways[static_cast<size_t>(chance.whole(0, static_cast<int64_t>(ways.size()) - 1))]);
            for (int64_t n = chance.whole(0, 3); n > 0; --n) {
                deeds[static_cast<size_t>(chance.whole(0, static_cast<int64_t>(deeds.size()) - 1))]();
                player.wait(chance.randomf(0, 0.6));
            }
        }
        player.touch(SDL_FINGERUP, {0, 0});
        ask();
        go(home);
        player.wait(15);
        CHECK(player.sees("btn_mainui_cue"));
        // What the lobby shows depends on what the player has done meanwhile.
        GDirector().refreshStage();
        player.wait(1);
    };
    // There is much to be seen for the first time, and a tap may lead to any screen.
    for (const std::string& key : GDirector().modules().keys())
        if (key != "login") go({key}), player.wait(1);
    for (const auto& way : ways) go(way), player.wait(1);
    for (int i = 0; i < 2; ++i) wander({"main"});
    held = nullptr;
    const Left before(player);
    const auto compare = [&] {
        const Left after(player);
        CHECK(after.agents == before.agents);
        CHECK(after.stages == before.stages);
        CHECK(after.nodes == before.nodes);
    };
    // Glyphs and records that are seen for the first time are kept, so it grows a little, and once perhaps more.
    auto grown = std::numeric_limits<double>::max();
    for (const char* loading : {"generalLoading", "firstLoading"}) {
        const auto blocks = static_cast<double>(allocations());
        wander({loading, "main"});
        compare();
        auto forgotten = held;
        ask();
        bool answered = false;
        held->evClose.add([&](bool) { answered = true; });
        player.tap("btn_frameIcon_confirm");
        player.wait(1);
        CHECK(answered);
        forgotten = nullptr;
        compare();
        grown = std::min(grown, static_cast<double>(allocations()) - blocks);
    }
    CHECK(grown < 1000);
}
} // namespace

// Each by itself, since they take long.
TEST_CASE("500 switches at any moment leave nothing behind and nothing locked: the first hundred") {
    wanderAbout(1);
}

TEST_CASE("the second hundred") {
    wanderAbout(2);
}

TEST_CASE("the third hundred") {
    wanderAbout(3);
}

TEST_CASE("the fourth hundred") {
    wanderAbout(4);
}

TEST_CASE("the last hundred") {
    wanderAbout(5);
}
