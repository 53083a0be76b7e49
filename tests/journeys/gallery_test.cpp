/*
 * Drags and taps its way through one scene of widgets at three screen widths, with raw finger
 * events instead of finished taps. Gallery counts the taps that its button accepts, and slide
 * leaves the finger down, so that a test can look at a widget before it sends the matching
 * SDL_FINGERUP. Each width has a journey and a scene of its own.
 */
#include "framework/gameui/scroll_panel.h"
#include "framework/gameui/slider.h"
#include "game/frame/game_view.h"
#include "game/general/message_dialogs.h"
#include "tests/journeys/journey.h"

namespace {
struct Gallery : GameScene {
    Gallery() : GameScene("scene_gallery") {
        listen({{"btn_gallery_collect_evTapped", [this] { ++collected; }}});
    }
    using GameScene::get;
    int collected = 0;
};

// Ten movements, one a frame. The finger stays down there.
Point slide(Journey& player, Point from, double dx, double dy) {
    player.touch(SDL_FINGERDOWN, from);
    for (int i = 1; i <= 10; ++i)
        player.touch(SDL_FINGERMOTION, {from.x + dx * i / 10, from.y + dy * i / 10});
    return {from.x + dx, from.y + dy};
}
} // namespace

TEST_CASE("a finger plays through the gallery, on narrow and wide phones") {
    for (const int width : {960, 1136, 1386}) {
        CAPTURE(width);
        Journey player("GUEST", width);
        player.arrive();
        const auto scene = std::make_shared<Gallery>();
        player.wait(1);

        auto& list = scene->get<gameui::ScrollPanel>("ver_gallery_friends");
        const Point pulled = slide(player, player.middle(list), 0, 150);
        // Pulled beyond its start, the list gives way and shows a negative position; let go, it
        // returns to 0.
        CHECK(list.getScrollPosition() < -50);
        player.shoot("gallery_pulled_" + std::to_string(width));
        player.touch(SDL_FINGERUP, pulled);
        player.wait(1);
        CHECK(list.getScrollPosition() == 0);
        player.touch(SDL_FINGERUP, slide(player, player.middle(list), 0, -100));
        player.wait(1);
        CHECK(list.getScrollPosition() == list.getScrollLength());

        auto& music = scene->get<gameui::Slider>("slider_gallery_music");
        // The second value of middle is a share of the length from the centre: at 0.8 the ball
        // lies 0.3 to the right.
        player.touch(SDL_FINGERUP, slide(player, player.middle(music, music.getPercent() - 0.5), -400, 0));
        CHECK(music.getPercent() == 0);
        // By the half of the ball that stands out.
        player.touch(SDL_FINGERUP, slide(player, player.middle(music, -0.55), 0.55 * music.getLength(), 5));
        // Down at -0.55 and moved by 0.55, the finger ends at the centre, which is 0.5.
        CHECK(music.getPercent() == doctest::Approx(0.5).epsilon(0.05));

        const auto& collect = scene->get("btn_gallery_collect");
        player.touch(SDL_FINGERUP, slide(player, player.middle(collect), -300, 0));
        CHECK(scene->collected == 0);

        // A question comes while the finger is down.
        player.touch(SDL_FINGERDOWN, player.middle(collect));
        const auto question = openDialog<Dialog_frameIcon>(Config_dialog::getFrameDialogData("301007"));
        player.wait(1);
        player.touch(SDL_FINGERUP, player.middle(collect));
        CHECK(!question->isRemoved());
        // Whether the interrupted touch counted is left open; just the next whole tap has to add
        // one.
        const int collected = scene->collected;
        player.tap("btn_frameIcon_confirm");
        player.wait(1);
        CHECK(question->isRemoved());
        player.tap("btn_gallery_collect");
        CHECK(scene->collected == collected + 1);
        scene->remove();
    }
}
