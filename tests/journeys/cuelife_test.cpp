// The life of a cue: given, bought, levelled, refitted and played with, over a line that breaks at each request.
#include "game/frame/by_key.h"
#include "game/session/net_newcue.h"
#include "game/session/net_newequip.h"
#include "game/session/user_info.h"
#include "tests/journeys/journey.h"

#include <cmath>

TEST_CASE("a cue is given, bought, levelled, refitted and chosen, with the line dropped at each request") {
    Journey player;
    player.open("cueList");
    Net_newCue& cues = net<Net_newCue>();
    // Called right after an action, while its request is under way. The 4 seconds leave time to
    // connect again and finish the request.
    const auto drop = [&] {
        player.network->cut();
        player.wait(4);
    };

    // Only who has come to the road's end is given this one.
    const Value road = Value::of();
    // Gives a star to 7 times 21 levels, 147 in all. A city is added before its levels, which are
    // then put into it.
    for (int city = 1; city <= 7; ++city) {
        road.add(Value::of());
        for (int level = 1; level <= 21; ++level) road[city].add(Value::of({{"star", 1}}));
    }
    player.kept().part("master").set("masterLevelProgress", road);

    // Stays empty until the dialog reports, which tells a missing answer from a negative one.
    std::optional<Value> answer;
    openDialog("Dialog_getCueFX", {"10402004", "master"}, [&](const Value& told) { answer = told; });
    player.film("cue_gift", 40, 0.05);
    player.shoot("cue_gift");
    player.tapAt({300, 500});
    drop();
    REQUIRE(answer);
    CHECK(*answer == true);
    CHECK(cues.getCueByID("10402004")->isOwned);

    const gameui::UIBase& shelf = *player.find("cont_cueList_slt_cueBox");
    // Boxes are 150 wide, so 150 * 3 + 60 = 510 lies in the fourth one.
    player.tapAt(shelf.getNode()->localToScreen({150.0 * 3 + 60, 200})); // the first that isn't the player's
    player.wait(2);
    const double gems = userInfo().getCurNumByType("gem");
    player.tap("btn_cueDescBtn_2");
    player.tap("btn_frameIcon_confirm");
    drop();
    player.shoot("cue_bought");
    const CuePtr cue = cues.getCueByID("10401003");
    REQUIRE(cue->isOwned);
    // Paid once although the line dropped; a purchase carried out twice would have cost 998.
    CHECK(userInfo().getCurNumByType("gem") == gems - 499);

    player.wait(2);
    const Point level = Journey::middle(*player.find("btn_cueDescBtn_LevelUp"));
    player.touch(SDL_FINGERDOWN, level);
    player.wait(3);
    player.touch(SDL_FINGERUP, level);
    drop();
    CHECK(cue->lv > 1);

    // The mark of the chosen cue is golden when it is the one to play with.
    const auto isGolden = [&] {
        // Draws a frame first, so that the picture shows the present state.
        player.program->host.step(Journey::aFrame());
        const Picture seen = display().capture();
        const DisplayNode& boxes = *shelf.getNode();
        const Point any = boxes.screenToLocal(Journey::middle(*player.find("cont_cueBox_list_state")));
        // The mark found may belong to any box. Its place within the box is the remainder by 150,
        // which is then moved to the fourth: 320 leaves 20 and becomes 470.
        const Point at = boxes.localToScreen({150 * 3 + std::fmod(any.x, 150), any.y});
        int warmth = 0;
        // Adds up red minus blue over 21 by 21 pixels. Grey adds nothing, gold makes the sum
        // positive.
        for (int y = -10; y <= 10; ++y)
            for (int x = -10; x <= 10; ++x) {
                // Four bytes a pixel, row by row: with a width of 960, the point 470, 100 begins
                // at (100 * 960 + 470) * 4 = 385880.
                const uint8_t* pixel = &seen.pixels[static_cast<size_t>(
                    ((static_cast<int>(at.y) + y) * seen.width + static_cast<int>(at.x) + x) * 4)];
                warmth += pixel[0] - pixel[2];
            }
        return warmth > 0;
    };
    // Has to fail before the cue is chosen, or the golden mark afterwards would show nothing.
    CHECK_FALSE(isGolden());
    player.tap("btn_cueList_game_equip");
    drop();
    CHECK(isGolden());
    CHECK(userInfo().getCurCue() == cue->id);
    CHECK(!dynamic_cast<gameui::Button&>(*player.find("btn_cueList_game_equip")).isEnabled());

    player.tap("btn_cueDescBtn_develop");
    player.tap("btn_cueSystem_equip_change");
    player.wait(1);
    const Point list = Journey::middle(*player.find("ver_cueBag_in"), -0.3);
    player.tapAt({list.x, list.y - 150});
    player.tap("btn_cueBag_confim");
    drop();
    CHECK(cue->getEquipByPos(1));

    player.tap("btn_cueDescBtn_debug");
    player.tap("btn_cueDebug_Slide_add");
    player.tap("btn_titleGeneral_back");
    player.tap("btn_frameIcon_confirm");
    drop();
    // One tap makes one point, also when the saving was cut off and had to be finished later.
    CHECK(cue->tecPortion[CueProperty::nPow] == 1);

    const int levelBefore = cue->lv;
    const double force = cue->pscForce();
    // Cues and parts are fetched anew. Level and force must stay as they were, so the game's own
    // reckoning agrees with what the server kept.
    cues.updateMyCues(nullptr);
    net<Net_newEquip>().updateMyEquip(nullptr);
    player.wait(1);
    CHECK(cue->lv == levelBefore);
    CHECK(cue->pscForce() == force);

    // At the table a full pull has the cue's own power, and the referee takes the stroke.
    const auto refusals = std::make_shared<Complaints>();
    player.program->log.getLogger(Category::NET).addAppender("refusals", refusals);
    leaveFor("clubReady");
    player.tap("btn_readyStart_start");
    REQUIRE(player.awaits("txt_titleEnemy_name", 30));
    std::string pulled; // nothing on the other one's turn
    Point low;
    // Tries once a second for up to two minutes. Each round first lifts the finger of the last
    // one, and without a power bar it goes on waiting.
    for (int second = 0; second < 120 && pulled.empty(); ++second) {
        player.touch(SDL_FINGERUP, low);
        player.wait(1);
        if (!player.sees("cut_powerBar_cue")) continue;
        const Point top = Journey::middle(*player.find("cut_powerBar_cue"));
        low = {top.x, top.y + 340};
        player.touch(SDL_FINGERDOWN, top);
        player.touch(SDL_FINGERMOTION, low);
        // Read with the finger still down at full pull; a text that is still empty makes the loop
        // try again.
        pulled = player.textOf("fnt_powerBar_num");
    }
    CHECK(pulled == std::to_string(cue->power()));
    player.shoot("cue_in_hand");
    player.touch(SDL_FINGERUP, low);
    player.wait(3);
    // The finger was lifted above, which plays the stroke. Three seconds later the log must hold
    // no complaint about it.
    CHECK(!refusals->tell("play.hit"));
}

TEST_CASE("strange cues from the server show placeholders, and the rest works") {
    Journey player;
    // These complaints are expected, as the odd records below are bound to cause them.
    player.complaints->announced = {"without a template", "no record", "icon_total_t",
                                    "img_cue_t",          "12109",     "quality"};
    const auto cue = [](const Value& id, const Value& quality) {
        return Value::of({{"id", id}, {"lv", 3}, {"quality", quality}});
    };
    // Six records: five with an odd id, an odd quality, no id, no record at all or missing fields,
    // and all of them in one reply, so one bad entry must not spoil the list.
    player.server->scripted["cue.getOwnedCues"] = Value::of(
        {{"data",
          Value::of({{"ownedCues", Value::list({cue("10401099", 9), cue("10401001", 0), cue("99999999", 1),
                                                cue(Value(), 1), "?", Value::of({{"id", "10401002"}})})}})}});
    player.open("cueList");
    player.wait(2);
    player.shoot("cue_strange");
    CHECK(player.sees("btn_cueList_game_equip"));
    player.tap("btn_cueDescBtn_develop");
    // Not just the list but also the refit has to open with such cues around.
    CHECK(player.awaits("btn_cueSystem_equip_change"));
    player.wait(3);
    player.shoot("cue_strange_refit");
}
