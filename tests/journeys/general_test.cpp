// What many features show.
#include "game/frame/by_key.h"
#include "game/general/effects.h"
#include "game/general/rewards.h"
#include "game/general/widgets.h"
#include "tests/journeys/journey.h"

namespace {
struct Ready : GameScene {
    Ready() : GameScene("scene_loading") {
        panel = make<Widget_readyStart>(rootNode());
        panel->setPosition(248, 470);
    }
    std::shared_ptr<Widget_readyStart> panel;
};
} // namespace

TEST_CASE("the host says her line on a ready screen, and leaves") {
    Journey player;
    player.arrive();
    const auto scene = std::make_shared<Ready>();
    const Value guide = Value::of(
        {{"basicData", Value::of({{"sound", "sound_guide_basic_02.ogg"},
                                  {"tips", Value::list({"Tap start, and I find you somebody to play with.",
                                                        320, 90})}})}});
    int heard = 0, gone = 0;
    // Nothing is shown yet at this point. Two hides are asked for in this test, but gone has to
    // end at 1.
    scene->panel->hideMasterTips([&] { ++gone; });
    scene->panel->setClubCountOL(12);
    // A second count replaces the first, so the text has to name 30 and not 12.
    scene->panel->setClubCountOL(30);
    scene->panel->showMasterTips(guide, [&] { ++heard; });
    player.wait(1);
    CHECK(player.sees("txt_gameGuide_npcTalk_2"));
    CHECK(player.textOf("txt_readyStart_ol_num_text") == format("${READY_ONLINE}", {30}));
    player.shoot("ready");
    player.wait(5);
    // The callback comes when the line is over, within the six seconds waited in all, and comes
    // once.
    CHECK(heard == 1);
    scene->panel->hideMasterTips([&] { ++gone; });
    player.wait(1);
    CHECK(gone == 1);
    CHECK(!player.sees("txt_gameGuide_npcTalk_2"));
    scene->remove();
}

TEST_CASE("effects are heard and over") {
    Journey player;
    player.arrive();
    struct Effects : GameScene {
        Effects() : GameScene("scene_loading") {
            frames = make<FrameAction>(rootNode(), "ani_famous_target", "target_done");
            chips = make<Logic_chipParticleFly>(rootNode());
        }
        std::shared_ptr<FrameAction> frames;
        std::shared_ptr<Logic_chipParticleFly> chips;
    };
    const auto scene = std::make_shared<Effects>();
    int over = 0;
    scene->frames->playAction("piece_done", [&] { ++over; });
    player.wait(2);
    CHECK(over == 1);
    scene->chips->setDensity(2);
    scene->chips->stop();
    // No check follows: the scene just has to get through this second and its removal after the
    // stop.
    player.wait(1);
    scene->remove();
}

namespace {
// Builds a reward in the three parts that the panel reads: name and tip, the two pictures, and
// what the server granted. The tip may have a slot for the number; the two values behind it belong
// to the same list.
Value reward(const char* icon, const char* slot, const char* tip, const Value& granted) {
    const auto picture = [](const char* sheet, const char* name) {
        return Value::of({{"path", std::string("res://ani/asset/general/spi/") + sheet + ".plist"},
                          {"sprite", Value::list({name})}});
    };
    return Value::of({{"basicData", Value::of({{"name", "Walnut"}, {"tips", Value::list({tip, 240, 70})}})},
                      {"textureData", Value::of({{"iconBg", picture("frames_01", slot)},
                                                 {"icon", picture("general_01", icon)}})},
                      {"serverData", granted}});
}
} // namespace

TEST_CASE("a result shows its rewards, and what each is while a finger rests on it") {
    Journey player;
    player.arrive();
    struct Result : GameScene {
        explicit Result(const Value& rewards) : GameScene("scene_loading") {
            panel = make<Widget_resultPlus>(rootNode(), rewards);
            panel->setPosition(308, 210);
        }
        std::shared_ptr<Widget_resultPlus> panel;
    };
    const Value chips = Value::of({{"isCurrency", true}, {"num", 800}}), cue = Value::of({{"num", 1}});
    const auto scene = std::make_shared<Result>(
        Value::list({reward("ic_chip.png", "slot_q2_104.png", "%d chips for the next match", chips),
                     reward("ic_cue.png", "slot_q4_104.png", "A cue", cue),
                     reward("ic_gem.png", "slot_q3_104.png", "%d gems", chips)}));
    player.wait(0.5);
    CHECK(player.sees("txt_resultReward_reward_txt"));

    // Presses at a place given in the panel's own coordinates and returns the tip that shows, or a
    // blank text if none does. It also checks that the tip goes when the finger is lifted, so a
    // later call can't read an old one.
    const auto textAt = [&](double x) {
        const Point at = scene->panel->rootNode().getNode()->localToScreen({x, 134});
        player.touch(SDL_FINGERDOWN, at);
        player.wait(0.2);
        auto* const text = static_cast<gameui::Label*>(player.find("txt_itemTips_content"));
        const std::string shown = text ? text->getText() : "";
        if (x < 200) player.shoot("reward_pressed");
        player.touch(SDL_FINGERUP, at);
        player.wait(0.2);
        CHECK(!player.sees("txt_itemTips_content"));
        return shown;
    };
    // A currency shows its tip with the granted number in the slot: "%d chips" and 800 give "800
    // chips".
    CHECK(textAt(144) == "800 chips for the next match");
    // The cue isn't marked as a currency, so its name is shown and "A cue" is not.
    CHECK(textAt(260) == "Walnut");
    scene->remove();
}

TEST_CASE("lessons that were finished can be read again from their list") {
    Journey player;
    player.open("main");
    // The marks of finished lessons are handed in here, so the test doesn't depend on what the
    // player has done.
    openDialog("Dialog_guide", {Value::of({{"17002001", true}})});
    player.wait(2);
    player.shoot("lessons");
    player.tapIn("hor_mainFrame", {406, 376}); // the second row's button
    REQUIRE(player.awaits("btn_systemGuide_next"));
    player.wait(1);
    player.shoot("lesson_again");
    // Two taps lead from the first page to the third, where the lesson can be closed.
    for (int page = 1; page < 3; ++page) player.tap("btn_systemGuide_next");
    player.tap("btn_systemGuide_close");
    CHECK(player.awaits("hor_mainFrame")); // the list comes back
    openDialog("Dialog_guide");            // with the player's own marks
    player.wait(2);
    player.shoot("lessons_done");
    CHECK(player.sees("area_guide_done"));
}

TEST_CASE("a way that was shut opens in front of the player, and can be gone") {
    Journey player;
    player.open("main");
    for (const char* hint : {"17301006", "17301001"}) {
        CAPTURE(hint);
        int chosen = 0;
        // The callback writes to a local of this pass, so the way has to be chosen before the pass
        // ends.
        openDialog("Dialog_skipHint", {hint}, [&chosen](const Value& way) { chosen = way.whole(); });
        player.film(std::string("hint_") + hint, 100, 0.05);
        player.shoot(std::string("hint_") + hint);
        // The effect of the opening gate has something in it for one of the two hints only. The
        // other has to show an empty container, and both can still be left by their button.
        const bool opens = !player.find("cont_master_act_opengateFX")->getNode()->children().empty();
        CHECK(opens == (hint == std::string("17301001")));
        player.tap("btn_skipHInt_01");
        player.wait(1);
        CHECK(chosen == 1);
    }
}

namespace {
// Whether or not it is seen.
gameui::UIBase* named(const std::string& name, gameui::UIBase& in) {
    // Goes depth first and returns the first match, or null if the name is nowhere below.
    if (in.name() == name) return &in;
    for (const gameui::UIPtr& child : in.getChilds())
        if (gameui::UIBase* const found = named(name, *child)) return found;
    return nullptr;
}
} // namespace

TEST_CASE("how many play there is kept beside the start, where a screen may show it") {
    Journey player;
    for (const char* room : {"clubReady", "ladderReady"}) {
        CAPTURE(room);
        // Set before the room opens, so that the count is already there when the room asks for it.
        player.server->scripted["play.getGamePvpCount"] = Value::of({{"data", Value::of({{"count", 7}})}});
        player.open(room);
        REQUIRE(player.awaits("btn_readyStart_start"));
        player.wait(1);
        // The climb ends at the widget without a father, so the search below covers the whole
        // screen that the button belongs to.
        gameui::UIBase* screen = player.find("btn_readyStart_start");
        while (screen->father()) screen = screen->father();
        gameui::UIBase* const count = named("txt_readyStart_ol_num_text", *screen);
        REQUIRE(count);
        // The count is hidden in these rooms, yet its text is kept up to date: the 7 from the
        // server has to be in it.
        CHECK_FALSE(count->isVisible());
        CHECK(dynamic_cast<gameui::Label&>(*count).getText() == format("${READY_ONLINE}", {7}));
    }
}
