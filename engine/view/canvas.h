// Immediate drawing inside a node: whatever is drawn is gathered, sorted by what it needs, and sent in few
// calls.
#pragma once

#include "engine/view/color.h"
#include "engine/view/effects.h"
#include "engine/view/geometry.h"
#include "engine/view/technique.h"
#include "engine/view/texture.h"

#include <memory>
#include <vector>

class Painter;

// Presentations get one in `draw`, with the transform, colour and effects of their node in force.
class Canvas {
  public:
    Canvas();
    ~Canvas();
    Canvas(const Canvas&) = delete;
    Canvas& operator=(const Canvas&) = delete;

    // Transform, colour, clip and effects; every push is paired with a pop.
    void push();
    void pop();

    const Transform& transform() const { return state_.transform; }
    void apply(const Transform& inner) { state_.transform = state_.transform * inner; }
    void translate(double x, double y) { apply({1, 0, 0, 1, x, y}); }

    const Color& color() const { return state_.color; }
    void setColor(const Color& color) { state_.color = color; }
    // Multiplies the colour in force.
    void tint(const Color& color) { state_.color = state_.color * color; }
    // The colour that the node inherits, without its own.
    const Color& inheritedColor() const { return state_.inherited; }

    void setBlend(const Blend& blend) { state_.blend = blend; }
    void setSampler(const Sampler& sampler) { state_.sampler = sampler; }
    // None: plain drawing. The parameters must live until the drawing ends.
    void setTechnique(const TechniquePtr& technique, const Parameters* parameters = nullptr);
    // Cuts all that follows at this box of the present frame, turned as the frame is; clips add up.
    void clip(const Box& box);

    // A part of the texture, in its units, on a box. A box with its sides exchanged draws the mirror image.
    void textureRect(const TexturePtr& texture, const Box& to, const Box& from);
    // The whole texture.
    void textureRect(const TexturePtr& texture, const Box& to);
    void textureTriangle(const TexturePtr& texture, const Point to[3], const Point from[3]);
    void fillRect(const Box& box);
    // Lines are `width` design pixels wide; outlines lie inside the box.
    void drawRect(const Box& box, double width = 1);
    void drawLine(Point from, Point to, double width = 1);
    void fillCircle(Point centre, double radius);
    void fillTriangle(Point a, Point b, Point c);

    // Sends what was gathered. Needed only before a texture's pixels change that were drawn in this frame.
    void flush();

    struct Statistics {
        int calls = 0; // of OpenGL that draw
        int quads = 0;
    };
    // Of the last whole frame.
    const Statistics& statistics() const { return last_; }

  private:
    friend class Display;
    friend class DisplayNode;

    struct State {
        Transform transform;
        Color color, inherited;
        Blend blend;
        Sampler sampler;
        TechniquePtr technique;
        const Parameters* parameters = nullptr;
        int clip = 0; // index into the painter's clips; 0 is the whole view
    };

    // One frame on the bound framebuffer.
    void begin(int width, int height, const Transform& toPixels);
    void end();

    State state_;
    std::vector<State> states_;
    std::unique_ptr<Painter> painter_;
    Statistics last_;
};
