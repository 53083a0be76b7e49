/*
 * Lays out stars in a row or column and lights the first of them. Length, anchor, quality and
 * value are kept in members; when one of the first three is changed, create() builds the stars
 * anew and then sets the kept value without animation. An animated value first puts out all stars,
 * then comeIn passes from place to place, the end of one star's clip starting the next.
 */
#include "game/cueshow/widget_generalstars.h"

#include "game/frame/action.h"
#include "game/frame/game_view.h"
#include "game/frame/pictures.h"
#include "game/general/effects.h"

#include <algorithm>

namespace {
constexpr const char* sheet = "res://ani/asset/general/spi/general_01.plist";

struct StarLook {
    const char *star, *glitter;
};
constexpr StarLook looks[] = {{"img_general_star.png", nullptr},
                              {"img_general_purplestar.png", "ani_purplestar_fx"},
                              {"img_general_redstar.png", "ani_redstar_fx"}};
} // namespace

class Widget_generalStars::Star : public GameWidget {
  public:
    Star(gameui::UIBase& father, const StarLook& look)
        : GameWidget("slt_singleStar", father), action_(make<GameAction>("slt_singleStar", symbols())) {
        showFrame(get("cont_singleStar_star"), sheet, look.star);
        // The first look has no glitter, so the holder for it stays empty.
        if (!look.glitter) return;
        const auto glitter = make<FrameAction>(get("cont_singleStar_act"), look.glitter, "flashing");
        glitter->setBlendMode();
        glitter->node().setScale(2);
    }

    void light(bool lit) {
        action_->playAction("act_singleStar_stay");
        setLit(lit, lit);
        get("spi_singleStar_bg").show();
    }
    void comeIn(std::function<void()> done) {
        // The glitter waits for the end of the clip. done() comes after it, because it sets off
        // the next star.
        setLit(true, false);
        action_->playAction("act_singleStar_in", [this, done = std::move(done)] {
            setLit(true, true);
            done();
        });
    }
    void hidePlace() { get("spi_singleStar_bg").hide(); }

  private:
    void setLit(bool star, bool glitter) {
        get("cont_singleStar_star").setVisible(star);
        get("cont_singleStar_act").setVisible(glitter);
    }

    const std::shared_ptr<GameAction> action_;
};

Widget_generalStars::Widget_generalStars(gameui::UIBase& father, int length, Direction direction)
    : GameObject(father.getRtAgent()), father_(father), direction_(direction), length_(length) {
    create();
}

void Widget_generalStars::create() {
    for (const auto& star : stars_) star->remove();
    stars_.clear();
    // Qualities outside 1 to 3 take the nearest look.
    const StarLook& look = looks[std::clamp(quality_, 1, 3) - 1];
    const bool across = direction_ == Direction::right;
    for (int i = 0; i < length_; ++i) {
        stars_.push_back(make<Star>(father_, look));
        const Size one = stars_.back()->getSize();
        const Size all{one.width * (across ? length_ : 1), one.height * (across ? 1 : length_)};
        const Point way =
            across ? Point{one.width, 0} : Point{0, direction_ == Direction::top ? -one.height : one.height};
        // Five stars 20 wide in a row, with an anchor of 0, are placed at x = -50, -30, -10, 10
        // and 30. An anchor of 0.5 moves them by half the row, to 0, 20, 40, 60 and 80.
        stars_.back()->setPosition(way.x * i + all.width * (anchor_.x - 0.5),
                                   way.y * i + all.height * (anchor_.y - 0.5));
    }
    setValue(value_);
}

void Widget_generalStars::setLength(int length) {
    length_ = length;
    create();
}

void Widget_generalStars::setAnchor(double x, double y) {
    anchor_ = {x, y};
    create();
}

void Widget_generalStars::setQuality(int quality) {
    // The new quality is stored before the comparison with the old one, so create() already finds
    // it; the same quality again builds nothing.
    if (std::exchange(quality_, quality) != quality) create();
}

void Widget_generalStars::setValue(int value, bool animate) {
    value_ = value;
    // Animated, even the stars that will be lit start dark. light() also brings back the
    // backgrounds that an earlier comeIn has hidden.
    for (int i = 0; i < length_; ++i) stars_[i]->light(!animate && i < value);
    if (animate) comeIn(0);
}

void Widget_generalStars::comeIn(int place) {
    // With value 3 and length 5, places 0, 1 and 2 come in by turns; the call for place 3 then
    // hides the backgrounds of 3 and 4. A value above the length ends at the last star.
    if (place < std::min(value_, length_)) return stars_[place]->comeIn([this, place] { comeIn(place + 1); });
    for (int i = place; i < length_; ++i) stars_[i]->hidePlace();
}
