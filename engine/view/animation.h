// Sprite sheets: one texture and a property list that names its frames.
#pragma once

#include "engine/core/agent.h"
#include "engine/view/presentations.h"

#include <functional>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

// A frame of a sheet, in design pixels.
struct SheetFrame {
    std::string name;   // in full, with its extension
    TexturePart source; // in the texture
    Box box;            // what it covers, from the centre of the untrimmed frame
    Size size;          // untrimmed
};

// Frames played one after the other.
struct SheetAction {
    std::string name;
    std::vector<int> frames; // indices into the sheet's frames
    double seconds = 0.1;    // for each frame
};

struct Sheet {
    TexturePtr texture;
    std::vector<SheetFrame> frames; // sorted by name
    std::unordered_map<std::string, int> framemap;
};

// Which variant of an action shows a direction: "walk" to the left is "walk_left".
struct SpriteDirection {
    double x = 0, y = 0;
    std::string suffix;
    bool flipx = false, flipy = false;
};

// How fast grouped actions play: one rate, or one by name (24 for a name it lacks).
struct FrameRate {
    double framesPerSecond = 10;
    std::unordered_map<std::string, double> byAction;
};

// A sheet with its actions. Copies share both.
class Animation {
  public:
    // `grouped` makes one action of walk_01, walk_02 ...; `single` one of each frame, by its full name.
    enum class Actions { single = 0, grouped = 1 };

    // Read once for each URI and kind; a later rate plays no part. A sheet that is missing or broken is
    // logged and has no frames.
    static std::shared_ptr<Animation> newWithPlist(const std::string& uri, const FrameRate& rate = {},
                                                   Actions actions = Actions::grouped);
    // With actions of our own, from full frame names, at 24 frames a second.
    static std::shared_ptr<Animation>
    newWithArray(const std::string& uri,
                 const std::vector<std::pair<std::string, std::vector<std::string>>>& array);

    Animation(std::shared_ptr<const Sheet> sheet, std::shared_ptr<const std::vector<SheetAction>> actions)
        : sheet_(std::move(sheet)), actions_(std::move(actions)) {}

    const Sheet& sheet() const { return *sheet_; }
    const std::vector<SheetAction>& actions() const { return *actions_; }
    std::vector<std::string> getActionsList() const;
    bool checkAction(const std::string& name) const { return action(name) != nullptr; }
    const SheetAction* action(const std::string& name) const;
    const SheetFrame* frame(const std::string& name) const; // none when the sheet lacks it
    // Untrimmed, of the frame of that name, or else of the first frame.
    Size getSize(const std::string& frame) const;

    std::vector<SpriteDirection> directions; // empty: a plain sprite

  private:
    std::shared_ptr<const Sheet> sheet_;
    std::shared_ptr<const std::vector<SheetAction>> actions_;
};
using AnimationPtr = std::shared_ptr<Animation>;

// Plays an action of a sheet, over and over. An action that the sheet lacks is logged and shows a
// placeholder.
class Sprite : public DisplayNode {
  public:
    Sprite(const Agent& agent, AnimationPtr animation, const std::string& action = {});
    ~Sprite() override;

    // From its first frame.
    void changeAction(const std::string& name);
    const std::string& getAction() const { return name_; }
    void restart();
    // Plays the action once, stays on its last frame, and then tells evAnimationOver.
    void playOnce(const std::string& name);
    Event<> evAnimationOver;
    void stop();

    void setFlip(bool x, bool y) { flipX_ = x, flipY_ = y; }
    // Chooses among the variants of a directional animation.
    void setDirection(double x, double y);
    Size getSize() override;

  protected:
    void draw(Canvas& canvas) override;

  private:
    void choose();
    void step(double delta);

    AnimationPtr animation_;
    Agent agent_;
    Handle frames_;
    std::string name_;
    const SheetAction* action_ = nullptr;
    Point direction_{1, 0};
    double time_ = 0;
    bool once_ = false, playing_ = true, flipX_ = false, flipY_ = false, turnX_ = false, turnY_ = false;
};

// One frame of a sheet as a still picture.
class SheetImage : public DisplayNode {
  public:
    SheetImage(AnimationPtr animation, const std::string& frame);

    // Another frame of the same sheet. A missing one is logged and shows a placeholder.
    void changeAction(const std::string& frame);
    void setFlip(bool x, bool y) { flipX_ = x, flipY_ = y; }
    // Of what is drawn, without the trimmed edges.
    Size getSize() override;

  protected:
    void draw(Canvas& canvas) override;

  private:
    AnimationPtr animation_;
    const SheetFrame* frame_ = nullptr;
    bool flipX_ = false, flipY_ = false;
};

std::shared_ptr<Sprite> newSpriteWith(const NodePtr& node, const Agent& agent, AnimationPtr animation,
                                      const std::string& action = {});
std::shared_ptr<SheetImage> newImageRectWithAni(const NodePtr& node, AnimationPtr animation,
                                                const std::string& frame);
