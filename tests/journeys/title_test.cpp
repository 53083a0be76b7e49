// The title bar and what stands there with it.
#include "engine/io/files.h"
#include "game/general/actions.h"
#include "game/player/logic_generaltitle.h"
#include "game/player/widget_chatfriendbtn.h"
#include "game/player/widget_clubhead.h"
#include "game/session/badges.h"
#include "game/session/user_info.h"
#include "tests/journeys/journey.h"

namespace {
// GameScene is handed its layout's name before the body runs, since symbols() and get() look up
// the parts there.
struct Titled : GameScene {
    Titled() : GameScene("layer_titleGeneral") {
        title = make<Logic_generalTitle>(symbols());
        make<Widget_chatFriendBtn>(get("cont_titleGeneral_friendbtn"));
    }
    std::shared_ptr<Logic_generalTitle> title;
};

struct Matching : GameScene {
    Matching() : GameScene("layer_matching") {
        left = make<Widget_clubHead>(get("cont_matching_unit_matchingClub_player"));
        right = make<Widget_clubHead>(get("cont_matching_unit_matchingClub_enemy"));
        found = make<Action_matchingFx>(get("cont_matching_act_matchingFX_enemy"));
        get("area_matching_club").show();
        make<Action_general>(generalMatch, symbols())->up();
    }
    std::shared_ptr<Widget_clubHead> left, right;
    std::shared_ptr<Action_matchingFx> found;
};
} // namespace

// Two title bars live at once, below made first and scene second. The gems are booked after scene
// is gone, so the text proves that removing one bar leaves the other's listening intact.
TEST_CASE("the title bar shows each booking at once, and who ends a screen silences no other") {
    Journey player;
    player.arrive();
    const auto below = std::make_shared<Titled>(), scene = std::make_shared<Titled>();
    userInfo().set("chip", 1284500);
    CHECK(player.textOf("fnt_titleGeneral_chip_num") == "1,284,500");
    // A name that looks like a text key and a tag must come out letter for letter, neither
    // replaced nor taken for markup.
    userInfo().set("nickname", "${CHIP} <b>");
    CHECK(player.textOf("txt_titleGeneral_player_name") == "${CHIP} <b>");
    badges().set("friend", true);
    userInfo().set("vipLv", 6);
    player.wait(0.5);
    player.shoot("title");
    int backs = 0;
    // Only the upper bar's event is counted, so one tap must reach that bar, and once.
    scene->title->evBack.add([&] { ++backs; });
    player.tap("btn_titleGeneral_back");
    CHECK(backs == 1);

    scene->remove();
    userInfo().set("gem", 77);
    CHECK(player.textOf("fnt_titleGeneral_gem_num") == "77");
    below->remove();
}

TEST_CASE("two players meet, and their stakes fly off") {
    Journey player;
    player.arrive();
    const auto scene = std::make_shared<Matching>();
    for (const auto& one : {scene->left, scene->right}) {
        one->setCost(200);
        one->setInfo(userInfo().getBaseInfo());
    }
    scene->found->fxShow();
    player.wait(0.3);
    player.shoot("matching_found");
    player.wait(3);
    player.shoot("matching");
    std::string told;
    // Both callbacks write to one string, so "half over" proves that each ran once and in this
    // order. The right side gets none, as they may be left out.
    scene->left->showChips([&] { told += "half "; }, [&] { told += "over"; });
    scene->right->showChips();
    player.wait(0.7);
    player.shoot("matching_chips");
    player.wait(10);
    CHECK(told == "half over");
    CHECK(player.textOf("fnt_matchingClub_chip_num") == "0");
    scene->remove();
}

TEST_CASE("a portrait that players bring is cut round") {
    Journey player;
    player.arrive();
    player.wait(1);
    const Picture white{100, 100, Picture::Pixels(100 * 100 * 4, 255)};
    REQUIRE(files::makeFolder(cache::getPath() + "/head") == "");
    // The picture has to lie in the cache before headImgUrl is set. Its bytes are PNG, whatever
    // the name says.
    REQUIRE(files::write(cache::getPath() + "/head/otto.jpg", encodePng(white)) == "");
    userInfo().set("headImgUrl", "http://wx.qlogo.cn/otto/0");
    userInfo().set("head", "12601001");
    player.wait(0.2);
    player.shoot("title_portrait");
    player.program->host.step(Journey::aFrame());
    const Picture seen = display().capture();
    const DisplayNode& head = *player.find("cont_titleGeneral_player_head")->getNode();
    // Takes a point relative to the head's node and looks at the first and third of its pixel's
    // four bytes. On a screen 1000 wide, (10, 2) is pixel 2010, whose bytes begin at 8040.
    const auto isWhite = [&](double x, double y) {
        const Point at = head.localToScreen({x, y});
        const size_t pixel =
            static_cast<size_t>(at.y) * static_cast<size_t>(seen.width) + static_cast<size_t>(at.x);
        return seen.pixels[4 * pixel] == 255 && seen.pixels[4 * pixel + 2] == 255;
    };
    // The centre and a point 28 to the right are inside. (28, 28) lies about 39.6 from the centre,
    // so a square would show white there and a circle doesn't.
    CHECK(isWhite(0, 0));
    CHECK(isWhite(28, 0));
    CHECK(!isWhite(28, 28)); // a corner of the square
    CHECK(!isWhite(-28, 28));
}
