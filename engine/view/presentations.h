// Presentations: nodes that draw something. Each is made as a child of the node that it shows something of:
//   auto bar = newProgressBar(node, 0.5);
//   bar->setPosition(0, 40);
#pragma once

#include "engine/view/node.h"
#include "engine/view/texture.h"

#include <memory>
#include <optional>
#include <string>

// A part of a texture, in its units.
struct TexturePart {
    double x = 0, y = 0;          // its corner in the texture
    double width = 0, height = 0; // as it is seen
    bool rotated = false;         // it lies in the texture turned clockwise, height x width
};

// Draws the part (none: the whole texture) on a box. A box with its sides exchanged shows the mirror image.
void drawPart(Canvas& canvas, const TexturePtr& texture, const std::optional<TexturePart>& part,
              const Box& to);

// A picture at its own size, or at the one that is set.
class Image : public DisplayNode {
  public:
    // The whole texture, or a part of it.
    explicit Image(TexturePtr texture, std::optional<TexturePart> part = {});

    // None: the texture's own size.
    void setSize(std::optional<Size> size) { size_ = size; }
    Size getSize() override;
    void setFlip(bool x, bool y) { flipX_ = x, flipY_ = y; }

  protected:
    void draw(Canvas& canvas) override;

  private:
    TexturePtr texture_;
    std::optional<TexturePart> part_;
    std::optional<Size> size_;
    bool flipX_ = false, flipY_ = false;
};

// A filled or outlined rectangle. Only its size counts; the anchor places it.
class Rect : public DisplayNode {
  public:
    Rect(double width, double height, bool solid = true) : size_{width, height}, solid_(solid) {}

    void resize(double width, double height) { size_ = {width, height}; }
    Size getSize() override { return size_; }

  protected:
    void draw(Canvas& canvas) override;

  private:
    Size size_;
    bool solid_;
};

// Fills from its left edge by value / length.
class ProgressBar : public DisplayNode {
  public:
    // Without a texture it is a plain bar. Of the source the same part is shown as of the bar.
    ProgressBar(double value, double length, double width, double height, TexturePtr texture = {},
                std::optional<Box> source = {});

    void setValue(double value = 0) { value_ = value; }
    double getValue() const { return value_; }
    // A length of 0 is refused and logged.
    void setLength(double length = 1);
    void setSize(double width, double height) { size_ = {width, height}; }
    Size getSize() override { return size_; }

  protected:
    void draw(Canvas& canvas) override;

  private:
    double value_, length_ = 1;
    Size size_;
    TexturePtr texture_;
    Box source_;
};

// A window into a texture that repeats, at the texture's own size.
class CycledScroll : public DisplayNode {
  public:
    CycledScroll(TexturePtr texture, double width, double height, double left = 0, double top = 0);

    void setTextureCoord(double left = 0, double top = 0) { offset_ = {left, top}; }
    Point getTextureCoord() const { return offset_; }
    Size getSize() override { return size_; }

  protected:
    void draw(Canvas& canvas) override;

  private:
    TexturePtr texture_;
    Size size_;
    Point offset_;
};

// A frame that stretches between four cut lines: its corners keep their size. The lines count from the
// source's corner, in its units; without them it is cut into thirds. Where there is no room for both corners
// they are squeezed.
class Scale9Sprite : public DisplayNode {
  public:
    // Without a source the whole texture. `density` is how many units of it make one design pixel.
    Scale9Sprite(TexturePtr texture, std::optional<TexturePart> source, double width, double height,
                 std::optional<Box> cut = {}, double density = 1);

    void setSize(double width, double height) { size_ = {width, height}; }
    Size getSize() override { return size_; }

  protected:
    void draw(Canvas& canvas) override;

  private:
    TexturePtr texture_;
    std::optional<TexturePart> source_;
    std::optional<Box> cut_;
    double density_;
    Size size_;
};

// A picture revealed clockwise from 12 o'clock. It covers -1..1 both ways: scale the node by half the size.
class WheelProgress : public DisplayNode {
  public:
    WheelProgress(TexturePtr texture, double textureSize, double value = 1)
        : texture_(std::move(texture)), r_(textureSize / 2), value_(value) {}

    // From 0 to 1; below 0 nothing is drawn.
    void setValue(double value) { value_ = value; }
    double getValue() const { return value_; }
    Size getSize() override { return {2, 2}; }

  protected:
    void draw(Canvas& canvas) override;

  private:
    TexturePtr texture_;
    double r_, value_;
};

// Draws by a function, in the node's frame.
class Drawing : public DisplayNode {
  public:
    explicit Drawing(std::function<void(Canvas&)> f) : f_(std::move(f)) {}

  protected:
    void draw(Canvas& canvas) override { f_(canvas); }

  private:
    std::function<void(Canvas&)> f_;
};

// Makers of children, by the URI of a picture (absolute).
std::shared_ptr<Image> newImage(const NodePtr& node, const std::string& uri);
// Covers the size w x h, whatever x and y are.
std::shared_ptr<Rect> newRect(const NodePtr& node, double x, double y, double w, double h, bool solid = true);
std::shared_ptr<Rect> newRectWithSize(const NodePtr& node, double w, double h, bool solid = true);
std::shared_ptr<ProgressBar> newProgressBar(const NodePtr& node, double value = 0, double length = 1,
                                            double w = 64, double h = 16, double ax = 0, double ay = 0);
// Without a source rectangle the texture's part from its corner at the size of the bar.
std::shared_ptr<ProgressBar> newProgressBarWithTexture(const NodePtr& node, const std::string& uri,
                                                       std::optional<Box> source = {}, double value = 0,
                                                       double length = 1, double w = 64, double h = 16,
                                                       double ax = 0, double ay = 0);
std::shared_ptr<CycledScroll> newCycledScroll(const NodePtr& node, const std::string& uri, double w, double h,
                                              double left = 0, double top = 0);
std::shared_ptr<Scale9Sprite> newScale9Sprite(const NodePtr& node, const std::string& uri,
                                              double textureWidth, double textureHeight, double width,
                                              double height, std::optional<Box> cut = {});
std::shared_ptr<Scale9Sprite> newScale9SpriteRect(const NodePtr& node, const std::string& uri,
                                                  const TexturePart& source, double width, double height,
                                                  std::optional<Box> cut = {});
std::shared_ptr<WheelProgress> newWheelProgress(const NodePtr& node, const std::string& uri,
                                                double textureSize, double value = 1);
