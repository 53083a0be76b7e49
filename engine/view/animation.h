// Sprite sheets: one texture and a property list that names its frames.
#pragma once

#include "engine/core/agent.h"
#include "engine/view/presentations.h"

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

class Value;

// A frame of a sheet, in design pixels.
struct SheetFrame {
    std::string name;   // in full, with its extension
    TexturePart source; // in the texture
    Box box;            // what it covers, from the centre of the untrimmed frame
    Size size;          // untrimmed
};

struct Sheet {
    std::string uri;
    TexturePtr texture;
    std::vector<SheetFrame> frames; // sorted by name
    std::unordered_map<std::string, int> framemap;

    // From the property list at this URI. What is broken is left out.
    static Sheet read(const Value& list, const std::string& uri);
};

// Read once for each URI. One that is missing or broken is logged and has no frames.
std::shared_ptr<const Sheet> loadPlistSheet(const std::string& uri);

// Frames played one after the other.
struct SheetAction {
    std::string name;
    std::vector<int> frames; // of the sheet
    double seconds = 0.1;    // for each frame
};

// How fast grouped actions play: one rate, or one by name (24 for a name it lacks).
struct FrameRate {
    double framesPerSecond = 10;
    std::unordered_map<std::string, double> byAction;
};

// Which variant of an action shows a direction: "walk" to the left is "walk_left".
struct SpriteDirection {
    double x = 0, y = 0;
    std::string suffix;
    bool flipx = false, flipy = false;
};

// A sheet with its actions.
class Animation {
  public:
    // `grouped` makes one action of walk_01, walk_02 ...; `single` one of each frame, by its full name.
    enum class Actions { single = 0, grouped = 1 };
    using Array = std::vector<std::pair<std::string, std::vector<std::string>>>;

    // Made once for each URI and kind: a later rate plays no part.
    static std::shared_ptr<Animation> newWithPlist(const std::string& uri, const FrameRate& rate = {},
                                                   Actions actions = Actions::grouped);
    // With actions of our own at 24 frames a second, from the full names of their frames. Read once for each
    // URI.
    static std::shared_ptr<Animation> newWithArray(const std::string& uri, const Array& array);

    Animation(std::shared_ptr<const Sheet> sheet, std::shared_ptr<const std::vector<SheetAction>> actions)
        : sheet_(std::move(sheet)), actions_(std::move(actions)) {}

    const Sheet& sheet() const { return *sheet_; }
    const std::vector<SheetAction>& actions() const { return *actions_; }
    std::vector<std::string> getActionsList() const;
    bool checkAction(const std::string& name) const { return action(name) != nullptr; }
    const SheetAction* action(const std::string& name) const;
    // None when the sheet lacks it.
    const SheetFrame* frame(const std::string& name) const;
    // Untrimmed, of the frame of that name, or else of the first frame.
    Size getSize(const std::string& frame) const;

    // Makes its sprites choose among variants of their action.
    std::shared_ptr<Animation> WithDirections(std::vector<SpriteDirection> directions) const;
    const std::vector<SpriteDirection>& directions() const { return directions_; }

  private:
    std::shared_ptr<const Sheet> sheet_;
    std::shared_ptr<const std::vector<SheetAction>> actions_;
    std::vector<SpriteDirection> directions_;
};
using AnimationPtr = std::shared_ptr<Animation>;

// Plays an action over and over, on the time of its agent. Without a name it is the first one. An action that
// the sheet lacks is logged and shows a placeholder.
class Sprite : public DisplayNode {
  public:
    Sprite(Agent agent, AnimationPtr animation, const std::string& action = {});
    ~Sprite() override { over_.cancel(); }

    // From its first frame.
    void changeAction(const std::string& name);
    void restart();
    // Once; then it stays on the last frame and tells evAnimationOver. Another action cuts it short,
    // silently.
    void playOnce(const std::string& name);
    Event<> evAnimationOver;

    void setFlip(bool x, bool y) { flipX_ = x, flipY_ = y; }
    // For directional animations; to the right at first. The action goes on in the variant that shows it.
    void setDirection(double x, double y);
    Size getSize() override { return animation_->getSize(name_); }

  protected:
    void draw(Canvas& canvas) override;

  private:
    void choose();

    Agent agent_;
    AnimationPtr animation_;
    std::string name_;
    const SheetAction* action_ = nullptr;
    Point direction_{1, 0};
    double begun_ = 0;
    bool once_ = false, flipX_ = false, flipY_ = false, turnX_ = false, turnY_ = false;
    Handle over_;
};

// One frame of a sheet as a still picture. One that the sheet lacks is logged and shows a placeholder.
class SheetImage : public DisplayNode {
  public:
    SheetImage(AnimationPtr animation, const std::string& frame);

    void changeAction(const std::string& frame);
    void setFlip(bool x, bool y) { flipX_ = x, flipY_ = y; }
    // Of what is drawn, without trimmed edges.
    Size getSize() override;

  protected:
    void draw(Canvas& canvas) override;

  private:
    AnimationPtr animation_;
    const SheetFrame* frame_ = nullptr;
    TexturePtr placeholder_;
    bool flipX_ = false, flipY_ = false;
};

std::shared_ptr<Sprite> newSpriteWith(const NodePtr& node, const Agent& agent, AnimationPtr animation,
                                      const std::string& action = {});
// A frame of a sheet that stretches between cut lines, which count in design pixels from its corner.
std::shared_ptr<Scale9Sprite> newScale9SpriteWithAni(const NodePtr& node, const AnimationPtr& animation,
                                                     const std::string& frame, double width, double height,
                                                     std::optional<Box> cut = {});
std::shared_ptr<SheetImage> newImageRectWithAni(const NodePtr& node, AnimationPtr animation,
                                                const std::string& frame);
