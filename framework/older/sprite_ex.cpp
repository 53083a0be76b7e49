/*
 * Provides a sprite that can play one action over another, and a picture stretched across the
 * screen around a point. `DSprite` keeps the action to return to in `covered_` and the callback in
 * `over_`; its handler for the end of an animation goes back to the first and then calls the
 * second.
 */
#include "framework/older/sprite_ex.h"

#include "engine/view/display.h"

namespace older {
// With no action given, the sheet's first one is what the sprite returns to.
DSprite::DSprite(Agent agent, AnimationPtr animation, const std::string& action)
    : Sprite(std::move(agent), animation, action),
      covered_(action.empty() && !animation->actions().empty() ? animation->actions()[0].name : action) {
    evAnimationOver.add([this] {
        // Taken out beforehand and called last, so the callback can start another `playAction`
        // without its action or callback being overwritten here.
        const auto over = std::exchange(over_, nullptr);
        Sprite::changeAction(covered_);
        if (over) over();
    });
}

void DSprite::changeAction(const std::string& action) {
    // The callback of an interrupted `playAction` is dropped uncalled.
    over_ = nullptr;
    covered_ = action;
    Sprite::changeAction(action);
}

// `covered_` stays untouched, so several of these in a row still return to the same action.
void DSprite::playAction(const std::string& action, std::function<void()> onover) {
    over_ = std::move(onover);
    playOnce(action);
}

std::shared_ptr<DSprite> newDSprite(const NodePtr& node, const Agent& agent, AnimationPtr animation,
                                    const std::string& action) {
    return node->create<DSprite>(agent, std::move(animation), action);
}

SpotLight::SpotLight(TexturePtr texture, Point at) : texture_(std::move(texture)), at_(at) {}

// Works back from screen to picture. With a width of 200, the point at 300, scale 1 and anchor 0,
// screen 300 falls on 100 in the picture and screen 0 on -200, beyond its edge. Scale 2 halves the
// distances, so the picture looks twice as large.
void SpotLight::draw(Canvas& canvas) {
    const Size screen = display().getContentSize(), image = texture_->getSize();
    const Point anchor = getAnchor();
    const auto u = [&](double x) { return (x - at_.x) / scale_.x + image.width * (0.5 + anchor.x); };
    const auto v = [&](double y) { return (y - at_.y) / scale_.y + image.height * (0.5 + anchor.y); };
    canvas.textureRect(texture_, {0, 0, screen.width, screen.height},
                       {u(0), v(0), u(screen.width), v(screen.height)});
}

std::shared_ptr<SpotLight> newSpotLightImage(const NodePtr& node, const std::string& uri, double x,
                                             double y) {
    return node->create<SpotLight>(display().textures.get(uri), Point{x, y});
}
} // namespace older
