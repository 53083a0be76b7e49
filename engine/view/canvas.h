// Immediate drawing inside a node: what is drawn is gathered, sorted by what it needs, and sent in few calls.
#pragma once

#include "engine/view/color.h"
#include "engine/view/effects.h"
#include "engine/view/geometry.h"
#include "engine/view/painter.h"
#include "engine/view/technique.h"
#include "engine/view/texture.h"

#include <vector>

// Presentations get one in `draw`, with the transform, colour and effects of their node in force. What it is
// handed must live until the frame ends.
class Canvas {
  public:
    Canvas();
    Canvas(const Canvas&) = delete;
    Canvas& operator=(const Canvas&) = delete;

    // Transform, colour, clip and effects; every push is paired with a pop.
    void push() { states_.push_back(state_); }
    void pop();

    // From here to pixels of the view.
    const Transform& transform() const { return state_.transform; }
    void setTransform(const Transform& transform) { state_.transform = transform; }
    void apply(const Transform& inner) { state_.transform = state_.transform * inner; }
    void translate(double x, double y) { apply({1, 0, 0, 1, x, y}); }
    // Pixels of the view for one design pixel, before any node's scale.
    double pixelScale() const { return pixelScale_; }

    const Color& color() const { return state_.color; }
    void setColor(const Color& color) { state_.color = color; }
    // The colour that the node got from its parents, without its own.
    const Color& inheritedColor() const { return state_.inherited; }

    void setBlend(const Blend& blend) { state_.blend = blend; }
    void setSampler(const Sampler& sampler) { state_.sampler = sampler; }
    // None: plain drawing.
    void setTechnique(Technique* technique, const Parameters* parameters = nullptr);
    // Cuts all that follows at this box of the present frame, turned as the frame is; clips add up.
    void clip(const Box& box);

    // A part of the texture, in its units, on a box. A box with its sides exchanged draws the mirror image.
    void textureRect(const TexturePtr& texture, const Box& to, const Box& from);
    // The whole texture.
    void textureRect(const TexturePtr& texture, const Box& to);
    // The corners of both go round.
    void textureQuad(const TexturePtr& texture, const Point (&to)[4], const Point (&from)[4]);
    void textureTriangle(const TexturePtr& texture, const Point (&to)[3], const Point (&from)[3]);
    // What one covers that fills the whole view isn't drawn: a page costs nothing of the screen behind it.
    void fillRect(const Box& box);
    // Lines are `width` design pixels wide; outlines lie inside the box.
    void drawRect(const Box& box, double width = 1);
    void drawLine(Point from, Point to, double width = 1);

    // Many quads of one texture at once, four vertices each, in pixels of the view.
    void quads(Texture& texture, const std::vector<Vertex>& vertices);
    // For areas without a picture.
    Texture& white() const { return *white_; }
    // A colour as vertices carry it: multiplied by its alpha.
    static uint32_t pack(const Color& color);

    // Sends what was gathered. Needed only before pixels change of a texture that this frame has drawn.
    void flush() { painter_.flush(); }

    struct Statistics {
        int calls = 0, quads = 0; // of drawing
        double layers = 0;        // how often it has painted a pixel, on an average
    };
    // Of the last frame that was drawn.
    const Statistics& statistics() const { return statistics_; }

    // One frame into the framebuffer that is bound.
    void begin(int width, int height, const Transform& toPixels);
    bool end(bool onlyNew = false); // as Display::render tells it
    void contextLost();

  private:
    friend class DisplayNode;

    struct State {
        Transform transform;
        Color color, inherited;
        Blend blend;
        Sampler sampler;
        Technique* technique = nullptr;
        const Parameters* parameters = nullptr;
        int clip = 0; // 0 is the whole view
    };
    // A turned clip is also cut at the lines a x + b y + c >= 0.
    struct Line {
        float a, b, c;
    };
    struct Clip {
        PixelBox box;
        std::vector<Line> lines;
    };

    struct Corner {
        float x, y, u, v;
        float alpha = 1; // share of the colour
    };

    bool coversAll(const Box& box) const;
    Corner corner(Point p, double u, double v, float alpha = 1) const;
    bool isLight() const;
    uint32_t alphas() const { return isLight() ? 0x00FFFFFF : 0xFFFFFFFF; } // what remains of a colour
    Look look(Texture& texture) const;
    void quad(Texture& texture, const Corner (&corners)[4]);
    void send(const Look& look, const Corner (&corners)[4], uint32_t color);
    void clipped(const Look& look, const Corner (&corners)[4], uint32_t color);
    void emit(const Look& look, const Corner (&corners)[4], uint32_t color);
    static Corner mix(const Corner& a, const Corner& b, float t);

    State state_;
    std::vector<State> states_;
    std::vector<Clip> clips_;
    Painter painter_;
    TexturePtr white_;
    double pixelScale_ = 1;
    Statistics statistics_;
};
