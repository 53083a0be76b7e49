// What the frame does beside its screens.
#include "framework/gameui/item_list.h"
#include "framework/media/audio_manager.h"
#include "game/frame/audio.h"
#include "game/frame/functions.h"
#include "game/frame/pictures.h"
#include "game/general/circle_list.h"
#include "game/general/citys.h"
#include "game/general/effects.h"
#include "game/general/rewards.h"
#include "game/general/widgets.h"
#include "game/session/auto_msg.h"
#include "game/session/net_friend.h"
#include "game/session/role_report.h"
#include "game/session/user_info.h"
#include "journey.h"

namespace {
// Tries the things that work beside or across the game's screens: invitations, red points, sound,
// rewards, selectors and lists. All but the last test case build a Journey, which holds a player's
// program together with the server it talks to. A test then pushes server messages, or puts up a
// small scene around one widget, lets time pass with wait, and checks what is seen, heard or told
// to listeners. Counters and strings collect the callbacks, so that their order and number can be
// compared. The small scenes are taken away with remove at the end.
Value failure(int code) {
    return Value::of({{"err", code}});
}

// Calls, withdrawals and status changes are all pushed in this one shape, so the uid alone tells
// which friend is meant.
Value withUid(const char* uid) {
    return Value::of({{"data", Value::of({{"uid", uid}, {"number", 0}})}});
}

// Waits a second after the push, so that the message has come and the screen has changed before
// the caller looks. With a slower network the caller has to wait longer itself.
void push(Journey& player, const char* cmd, const char* uid) {
    player.server->push(userInfo().getUid(), cmd, withUid(uid));
    player.wait(1);
}
} // namespace

// Each SUBCASE runs the whole test case anew, with its own Journey, so no invitation is left over
// from the one before.
TEST_CASE("a friend's invitation is answered once, wherever the player is") {
    Journey player;
    player.arrive();
    const char* const call = "friend.pushApplyFriendBattle";

    SUBCASE("taken back while it is read") {
        push(player, call, "7");
        CHECK(player.sees("btn_frameIcon_confirm"));
        push(player, "friend.pushCancelFriendBattle", "7");
        CHECK(!player.sees("btn_frameIcon_confirm"));
        // A question that was hidden but still counted as open would keep this second friend from
        // being heard.
        push(player, call, "8"); // and another one is heard
        CHECK(player.sees("btn_frameIcon_confirm"));
    }
    SUBCASE("the friend goes away") {
        push(player, call, "7");
        push(player, "friend.pushStatusFriend", "7");
        CHECK(!player.sees("btn_frameIcon_confirm"));
    }
    SUBCASE("refused") {
        push(player, call, "7");
        player.tap("btn_frameIcon_exit");
        player.wait(1);
        // Refusing has to leave the player's presence on the server at main, and not at some state
        // of being asked.
        CHECK(player.server->session(userInfo().getUid()).presence["type"].text() == "main");
        push(player, call, "8");
        CHECK(player.sees("btn_frameIcon_confirm"));
    }
    SUBCASE("taken back while it is being accepted") {
        player.server->scripted["friend.agreeFriendBattle"] = failure(1007);
        // Set before the invitation comes, so that messages take a second and the withdrawal can
        // cross the answer to the tap.
        player.network->weather.delay = 1;
        push(player, call, "7");
        player.wait(2); // for the status to be told
        player.tap("btn_frameIcon_confirm");
        // Sent right behind the tap, without a wait between them. The phone gets both a refusal
        // with code 1007 and the withdrawal, and must end up without the question.
        player.server->push(userInfo().getUid(), "friend.pushCancelFriendBattle", withUid("7"));
        player.wait(5);
        CHECK(!player.sees("btn_frameIcon_confirm"));
    }
    SUBCASE("accepted, at the second try") {
        player.server->scripted["friend.agreeFriendBattle"] = failure(1007);
        push(player, call, "7");
        player.tap("btn_frameIcon_confirm");
        player.wait(1);
        // A failed acceptance leaves the question standing. REQUIRE, because the second try needs
        // the button.
        REQUIRE(player.sees("btn_frameIcon_confirm"));
        player.shoot("invitation_failed");
        // The scripted answers are swapped between the two taps: agreeing now succeeds, and the
        // request to play that follows gets a server to go to.
        player.server->scripted["friend.agreeFriendBattle"] = Value::of();
        player.server->scripted["play.friendApply"] = Value::of({{"serverid", "m1"}});
        player.tap("btn_frameIcon_confirm");
        player.wait(2);
        CHECK(!player.sees("btn_frameIcon_confirm"));
        // The player is still on the main screen here, and a further friend can be heard.
        CHECK(player.sees("txt_arrived_name"));
        push(player, call, "8");
        CHECK(player.sees("btn_frameIcon_confirm"));
    }
}

TEST_CASE("red points follow the server's counts and the player's own doing") {
    Journey player;
    player.arrive();
    Logic_autoMsg& points = net<Logic_autoMsg>();
    // One string for all four events, with a capital for on and a small letter for off, so that a
    // single comparison checks order, value and number of the calls.
    std::string told;
    points.evMail.add([&](bool on) { told += on ? 'M' : 'm'; });
    points.evMTask.add([&](bool on) { told += on ? 'T' : 't'; });
    points.evDTask.add([&](bool on) { told += on ? 'D' : 'd'; });
    points.evTask.add([&](bool on) { told += on ? 'A' : 'a'; });
    player.server->push(userInfo().getUid(), "push.push",
                        Value::of({{"head", Value::of({{"finishDailyTaskNum", 1}})}}));
    player.wait(0.5);
    // The push names daily tasks alone: mail and main tasks are told as off, daily tasks as on,
    // and then the point for tasks as a whole.
    CHECK(told == "mtDA");
    points.decreaseAmt("DTask", 1);
    CHECK(told == "mtDAd");
    points.decreaseAmt("DTask", 1);
    // The count was already down to 0, so taking one more away tells nobody anything.
    CHECK(told == "mtDAd");
}

TEST_CASE("each player's switches hold from the login on") {
    Journey player;
    player.arrive();
    CHECK(audioManager().isMusicOn());
    // Written to the saved options alone, while the player is logged in; the running audio manager
    // isn't touched. The switch can take effect only when the options are read again, after the
    // next login.
    cache::saveValueWithKey("option", "music", false);
    player.start();
    CHECK(audioManager().isMusicOn()); // nobody knows yet who comes
    player.enter();
    REQUIRE(player.awaits("txt_arrived_name"));
    CHECK(!audioManager().isMusicOn());
}

TEST_CASE("music goes on where it was left, and stops with the game") {
    Journey player;
    player.wait(6);
    // Remembered as the mark for all that follows: the later checks are sums of this place and the
    // seconds waited since.
    const double left = audioManager().getMusicTell();
    CHECK(left > 5);
    const std::string other = "../sound/sound_guide_basic_01.ogg";
    GameAudio::playBgMusic(other);
    player.wait(5); // faded out, and in again
    // The other piece has to begin at its own start. Had it taken over the place of the first, it
    // would be past 5 by now.
    CHECK(audioManager().getMusicTell() < 4);
    GameAudio::playBgMusic("music_lobby.ogg", 65);
    player.wait(2.5);
    // Two and a half seconds after the return the piece is that much beyond where it was left, so
    // it was neither restarted nor counted on while the other one played.
    CHECK(audioManager().getMusicTell() == doctest::Approx(left + 2.5).epsilon(0.05));
    // Back before the other one has begun: it has never stopped.
    GameAudio::playBgMusic(other);
    player.wait(1);
    GameAudio::playBgMusic("music_lobby.ogg", 65);
    player.wait(3);
    // 2.5 seconds from before, 1 while the other piece was asked for and 3 since the return make
    // 6.5.
    CHECK(audioManager().getMusicTell() == doctest::Approx(left + 6.5).epsilon(0.05));

    int over = 0;
    OnceSound voice;
    const auto heard = [&] { ++over; };
    const double length = voice.playMusicOnce("sound_guide_basic_01.ogg", heard);
    player.wait(length / 2);
    // Started again at half its length. The first call's end must then be dropped, or heard would
    // run twice.
    voice.playMusicOnce("sound_guide_basic_01.ogg", heard);
    player.wait(length * 0.75);
    // One and a quarter lengths after the first start, but three quarters after the second: the
    // first would be over by now, the second isn't.
    CHECK(over == 0);
    player.wait(length / 2);
    // Now the second start is one and a quarter lengths back, and its end has been told once.
    CHECK(over == 1);
}

TEST_CASE("what the package lacks shows a placeholder and a log line") {
    // Gathers the log in memory, so that a test can ask whether some line speaks of the missing
    // thing.
    struct Lines : Appender {
        std::vector<std::string> all;
        void append(const std::string& line) override { all.push_back(line); }
        bool tell(const std::string& part) const {
            return std::any_of(all.begin(), all.end(),
                               [&](const auto& one) { return one.find(part) != one.npos; });
        }
    };
    Journey player;
    player.arrive();
    const auto lines = std::make_shared<Lines>();
    logManager()->addAppender(lines, "test", false);

    // An unknown number still gives a record that can be read, and the scene below takes its tip
    // and icon from it as from a real one.
    const Value& thing = GameConfig::readDataByID("12601999");
    CHECK(lines->tell("12601999"));
    struct Tips : GameScene {
        explicit Tips(const Value& record) : GameScene("scene_arrived") {
            make<Widget_itemTips>(rootNode(), Tip::of(record["basicData"]["tips"]))->setPosition(100, 300);
            showPicture(get("txt_arrived_level"), record["textureData"]["icon"]);
            // A second kind of lack: the sheet is named, but the picture asked of it is unheard
            // of.
            showFrame(get("txt_arrived_chip"), "res://ani/asset/general/spi/general_01.plist",
                      "ic_unheard.png");
            get<gameui::Label>("txt_arrived_gem").setText("${UNHEARD_OF}");
        }
    };
    const auto scene = std::make_shared<Tips>(thing);
    player.wait(0.5);
    CHECK(lines->tell("ic_unheard"));
    CHECK(lines->tell("UNHEARD_OF"));
    player.shoot("missing");
    scene->remove();
}

namespace {
// Puts the panel on the layout of the main screen and keeps a pointer to it, so that the test can
// call it directly.
struct Ready : GameScene {
    Ready() : GameScene("scene_arrived") {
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
    // Asked before the host has come. Together with the later call gone may count just 1, so one
    // of the two requests mustn't call back.
    scene->panel->hideMasterTips([&] { ++gone; });
    scene->panel->setClubCountOL(12);
    // The later number replaces the first, and the text below must be made with 30.
    scene->panel->setClubCountOL(30);
    scene->panel->showMasterTips(guide, [&] { ++heard; });
    player.wait(1);
    CHECK(player.sees("txt_gameGuide_npcTalk_2"));
    CHECK(player.textOf("txt_readyStart_ol_num_text") == format("${READY_ONLINE}", {30}));
    player.shoot("ready");
    // Her line has to end by itself in this time; heard is counted at its end and must be 1, not
    // once for each frame or request.
    player.wait(5);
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
        Effects() : GameScene("scene_arrived") {
            frames = make<FrameAction>(rootNode(), "ani_famous_target", "target_done");
            // Nothing is checked about the chips. They are stopped, and a second of frames then
            // runs with them still in the scene.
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
    player.wait(1);
    scene->remove();
}

namespace {
// Builds a record as the result panel reads it: name and tip, two pictures from their sheets, and
// under serverData what the server has granted. The name is the same for all, which tells it apart
// from the tip in the checks.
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
        explicit Result(const Value& rewards) : GameScene("scene_arrived") {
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

    // Presses at x, reads the tip while the finger is down, lifts it and makes sure that the tip
    // goes. The text is copied before the release, as the label doesn't outlast it. Without a tip
    // the result is an empty string, so the caller's comparison fails instead of the program.
    const auto textAt = [&](double x) {
        player.touch(SDL_FINGERDOWN, {x, 344});
        player.wait(0.2);
        auto* const text = static_cast<gameui::Label*>(player.find("txt_itemTips_content"));
        const std::string shown = text ? text->getText() : "";
        if (x < 500) player.shoot("rewards");
        player.touch(SDL_FINGERUP, {x, 344});
        player.wait(0.2);
        CHECK(!player.sees("txt_itemTips_content"));
        return shown;
    };
    // A currency shows its tip with the amount filled in: %d becomes the 800 of num.
    CHECK(textAt(452) == "800 chips for the next match");
    // The cue isn't marked as currency, so its name is shown and not its tip "A cue".
    CHECK(textAt(568) == "Walnut");
    scene->remove();
}

TEST_CASE("stores are told who plays, each in its own words") {
    Journey player;
    player.arrive();
    // The configuration is shared by the whole program, so the platform is changed just around the
    // report and put back before anything else runs.
    config().platform = "Android";
    player.program->bridge.sdks = {"QIHU", "UC", "U8"};
    // Arriving may have called the bridge already; the count below is of this report alone.
    player.program->bridge.calls.clear();
    reportRole(RoleMoment::entered);
    config().platform = "win32";
    const auto& calls = player.program->bridge.calls;
    // The lines below index into calls, so the test has to stop here if the number is wrong.
    REQUIRE(calls.size() == 2); // U8 only in its own build
    CHECK(calls[0].method == "updateUserInfo");
    CHECK(calls[0].arguments[0].value() == "enterServer");
    // The places of the arguments differ from store to store: the uid is the fourth for the first
    // one, the nickname the second for the other.
    CHECK(calls[0].arguments[3].value() == userInfo().getUid());
    CHECK(calls[1].arguments[1].value() == userInfo().getNickname());
}

namespace {
struct Cities : GameScene {
    Cities() : GameScene("layer_citySelect") { citys = make<Logic_generalCitys>(symbols()); }
    std::shared_ptr<Logic_generalCitys> citys;
};

// Five things on the strip of the first cues.
struct Row : GameScene {
    // Fills the carousel with five empty nodes, since the test is about places and not pictures.
    // Each end of a movement is noted in chosen, which lets a test count them as well as read
    // them.
    Row() : GameScene("layer_create") {
        gameui::UIBase& father = get("cont_create_act_cue_show");
        list = make<TestCircleList>(
            father, get("slide_create_slt_cue"), 5, [&](int) { return father.getNode()->createNode(); },
            TestCircleList::Settings{70});
        on(list->evMoveEnd, [this](int place) { chosen.push_back(place); });
    }
    std::shared_ptr<TestCircleList> list;
    std::vector<int> chosen;
};
} // namespace

TEST_CASE("the city selector stops where the player's road ends") {
    Journey player;
    player.arrive();
    const auto scene = std::make_shared<Cities>();
    std::string told;
    // The three listeners write a letter and the city into one string, so the order among them is
    // checked too.
    scene->citys->evRight.add([&](int city) { told += "r" + std::to_string(city); });
    scene->citys->evLeft.add([&](int city) { told += "l" + std::to_string(city); });
    scene->citys->evLocked.add([&](int city) { told += "x" + std::to_string(city); });
    scene->citys->lockCityRange(3);
    scene->citys->initInfo(1);
    player.wait(1);
    CHECK(!player.sees("btn_citySelect_left"));
    for (int i = 0; i < 3; ++i) player.tap("btn_citySelect_right");
    player.tap("btn_citySelect_left");
    // From city 1 two taps lead to 2 and 3. The third runs into the lock, is told as locked with 3
    // and moves nothing, for the step back then arrives at 2.
    CHECK(told == "r2r3x3l2");
    player.wait(1);
    player.shoot("cities");
    scene->remove();
}

TEST_CASE("a carousel always comes to rest, on the thing that is nearest") {
    Journey player;
    player.arrive();
    const auto scene = std::make_shared<Row>();
    player.wait(1);
    const Point middle = player.find("slide_create_slt_cue")->getNode()->localToScreen({0, 0});
    // Draws the strip by way in steps of a sixtieth of the given seconds: 0.2 makes 12 moves. A
    // rest before the finger lifts takes the speed out of the drag; with a rest of 0 it is a
    // throw.
    const auto drag = [&](double way, double seconds, double rest) {
        player.touch(SDL_FINGERDOWN, middle);
        const int steps = static_cast<int>(seconds * 60);
        for (int i = 1; i <= steps; ++i)
            player.touch(SDL_FINGERMOTION, {middle.x + way * i / steps, middle.y});
        player.wait(rest);
        // Cleared before the release, so that exactly one end of movement must follow from it,
        // even if the strip hasn't moved at all.
        scene->chosen.clear();
        player.touch(SDL_FINGERUP, {middle.x + way, middle.y});
        player.wait(2);
        REQUIRE(scene->chosen.size() == 1);
        return scene->chosen[0];
    };
    CHECK(drag(0, 0.1, 0) == 1);
    CHECK(drag(20, 0.2, 0.5) == 1);  // back to where it was
    CHECK(drag(-20, 0.2, 0.5) == 1); // on both sides
    CHECK(drag(30, 0.2, 0.5) == 5);  // the one that was to the left
    // The five lie in a ring: three places on from 5 come 1, 2 and 3.
    CHECK(drag(-210, 0.5, 0.5) == 3);
    // Measured by the drag before, 70 to a place, 150 would bring the strip two places on from 3,
    // to 5. The speed has to carry it beyond that.
    const int thrown = drag(-150, 0.1, 0); // goes on by itself
    CHECK(thrown != 5);
    scene->list->setStartPosition(2);
    // The start position counts from 0 and the selected place from 1, so 2 becomes 3.
    CHECK(scene->list->getSelected() == 3);
    scene->remove();
}

namespace {
struct Boxes : GameScene {
    Boxes() : GameScene("scene_gallery") {}
    // Set up after the base class has loaded the layout, which is why get can find the two boxes
    // here. Their order gives their places, from 1.
    publicFuncs::addSwitch group{
        {&get<gameui::Switch>("ckb_gallery_on"), &get<gameui::Switch>("ckb_gallery_off")}};
};
} // namespace

TEST_CASE("of a group of check boxes one is on") {
    Journey player;
    player.arrive();
    const auto scene = std::make_shared<Boxes>();
    std::string told;
    scene->group.evSelected.add([&](int place) { told += std::to_string(place); });
    // setState changes the boxes silently, while a tap or select also tells the listeners.
    scene->group.setState(2);
    CHECK(told.empty());
    player.tap("ckb_gallery_on");
    CHECK(told == "1");
    // A tap on the box that is on mustn't switch it off, or the group would have none.
    player.tap("ckb_gallery_on"); // chooses it again
    CHECK(told == "11");
    scene->group.select(2);
    CHECK(told == "112");
    CHECK(player.find("ckb_gallery_off") != nullptr);
    CHECK(static_cast<gameui::Switch*>(player.find("ckb_gallery_off"))->isChecked());
    CHECK(!static_cast<gameui::Switch*>(player.find("ckb_gallery_on"))->isChecked());
    scene->remove();
}

TEST_CASE("a list is filled with widgets, and takes them with it") {
    Journey player;
    player.arrive();
    // Weak, so that the test itself doesn't keep the row alive and expired can show whether
    // anybody else does.
    std::weak_ptr<Widget_itemTips> last;
    struct List : GameScene {
        explicit List(std::weak_ptr<Widget_itemTips>& last) : GameScene("pop_mainFrame") {
            get<gameui::ListViewPanel2>("ver_mainFrame")
                .createList(
                    [&](gameui::UIBase& father, int place) {
                        const auto row =
                            make<Widget_itemTips>(father, Tip{"Row " + std::to_string(place), 300, 90});
                        // Overwritten by each row as it is made, so it ends with the one made
                        // last.
                        last = row;
                        return row;
                    },
                    20);
        }
    };
    auto scene = std::make_shared<List>(last);
    player.wait(0.5);
    player.shoot("list");
    // Far down the list, so the rows are stacked, and those out of view exist too.
    CHECK(last.lock()->getPosition().y > 1500);
    scene->remove();
    // Both are needed: remove takes the scene out of the program, and this lets go of the test's
    // own share in it. The wait then gives the program a frame to finish.
    scene = nullptr;
    player.wait(0.1);
    CHECK(last.expired());
}

TEST_CASE("rows of things are centred, and a day lies between its midnights") {
    const auto at = publicFuncs::itemPosFactory(5, 3);
    // Five things, three to a row, 10 apart and 20 down: the first row stands at -10, 0 and 10,
    // and the two that are left are centred by themselves at -5 and 5.
    const double xs[] = {-10, 0, 10, -5, 5}, ys[] = {0, 0, 0, 20, 20};
    for (int i = 0; i < 5; ++i) {
        CHECK(at(i + 1, 10, 20).x == xs[i]);
        CHECK(at(i + 1, 10, 20).y == ys[i]);
    }
    const double start = publicFuncs::getCurDayStartSecs(1.7e9);
    CHECK(start <= 1.7e9);
    // A midnight belongs to the day that it begins, so asking again from there must give the same
    // moment and not the day before.
    CHECK(publicFuncs::getCurDayStartSecs(start) == start);
    // Five seconds into the day, its end lies 24 times 3600 seconds after its start, not after the
    // moment asked about.
    CHECK(publicFuncs::getCurDayEndSecs(start + 5) == start + 86400);
}
