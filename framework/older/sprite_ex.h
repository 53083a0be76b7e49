// Sprites that face a direction, and a picture that lights the whole screen.
#pragma once

#include "engine/view/animation.h"
#include "engine/view/stage.h"

#include <functional>
#include <string>

namespace older {
// Its animation knows the directions (`WithDirections`), and chooses among its variants by itself.
class DSprite : public Sprite {
  public:
    DSprite(Agent agent, AnimationPtr animation, const std::string& action = {});

    void changeAction(const std::string& action);
    void restartAction(const std::string& action) { changeAction(action); }
    // Once, then on with what was shown before.
    void playAction(const std::string& action, std::function<void()> onover = {});

  private:
    std::string covered_;
    std::function<void()> over_;
};
std::shared_ptr<DSprite> newDSprite(const NodePtr& node, const Agent& agent, AnimationPtr animation,
                                    const std::string& action = {});

// A picture with its anchor at a point of the screen; its edges fill the rest.
class SpotLight : public DisplayNode {
  public:
    SpotLight(TexturePtr texture, Point at);

    // It grows around its point.
    void setLightScale(double x, double y) { scale_ = {x, y}; }

  protected:
    void draw(Canvas& canvas) override;

  private:
    TexturePtr texture_;
    Point at_, scale_{1, 1};
};
std::shared_ptr<SpotLight> newSpotLightImage(const NodePtr& node, const std::string& uri, double x, double y);
} // namespace older
