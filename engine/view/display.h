// The display: the list of stages, the size of the view, and what all drawing shares.
#pragma once

#include "engine/core/event.h"
#include "engine/view/canvas.h"
#include "engine/view/geometry.h"
#include "engine/view/stage.h"
#include "engine/view/texture.h"

#include <memory>
#include <typeindex>
#include <unordered_map>
#include <vector>

class GlyphAtlas;

// The program has one. Whoever owns the window makes the graphics context current, tells the view's size, and
// calls `render` once a frame; nothing here knows the window.
class Display {
  public:
    Display();
    ~Display();
    Display(const Display&) = delete;
    Display& operator=(const Display&) = delete;

    // The view in pixels, and the design's frame that is fitted into its middle, whole ("fit").
    void setViewSize(int width, int height);
    void setContentSize(double width, double height);
    Size getViewSize() const { return view_; }
    Size getContentSize() const { return content_; }
    // Design pixels for one pixel of the view.
    double getContentScale() const { return 1 / pixels_.a; }
    Point screenToContent(Point p) const { return pixels_.inverse() * p; }
    Point contentToScreen(Point p) const { return pixels_ * p; }
    // The whole view in design pixels; larger than the content when the view has another shape.
    Box viewBox() const;
    Event<> evResized; // after a change of either size

    // The list of stages, drawn in the order in which they were added. It keeps a stage until it is taken out
    // or removed.
    StagePtr newStage2D();
    std::shared_ptr<BgColorStage> newBgColorStage();
    void addStage(const StagePtr& stage); // one that is in the list stays where it is
    void removeStage(const StagePtr& stage);
    void raiseStage(const StagePtr& stage); // above all others: drawn last, touched first
    const std::vector<StagePtr>& getStages();
    void clearStages() { stages_.clear(); }
    // Draws over all stages, for aids of debugging.
    Event<Canvas&> evRender;

    // One frame into the framebuffer that is bound. With `onlyNew` nothing is drawn when it looks like the last one,
    // which must still be there: false then.
    bool render(bool onlyNew = false);
    // What the last frame left there.
    Picture capture() const;
    // What the player sees, at any time: once a window has shown a frame, phones have nothing there any more.
    Picture photograph();

    // The graphics context is gone, with all that was on the card; each thing is made again when it is
    // needed.
    void contextLost();
    Event<> evContextLost; // for whoever holds a texture of its own

    Textures textures;
    Canvas canvas;
    const std::unique_ptr<GlyphAtlas> glyphs;

    // The display's one object of a class, made when it is first asked for: caches that end with the display.
    template <class T> T& shared() {
        std::shared_ptr<void>& object = shared_[typeid(T)];
        if (!object) object = std::make_shared<T>();
        return *static_cast<T*>(object.get());
    }

  private:
    void fit();

    std::unordered_map<std::type_index, std::shared_ptr<void>> shared_;
    std::vector<StagePtr> stages_;
    Size view_{960, 640}, content_{960, 640};
    Transform pixels_;      // from design pixels to pixels of the view
    bool isUnseen_ = false; // the last frame: it was drawn for a photograph
    Display* previous_;
};

// The display that draws. There is none before the program or the test has made it.
Display& display();
