/*
 * Draws the balls under one node, with their shadows, as a single batch of quads. draw() gathers
 * the visible children, writes the turn and look of each into two uniform arrays, and has add()
 * build the quads. A ball's index in that gathered list ties everything together: it picks the
 * array entries and is packed into the texture coordinates, from which the vertex program reads it
 * back.
 */
#include "game/match/table/ball_layer.h"

#include "engine/view/display.h"
#include "game/frame/define.h"
#include "game/frame/formula.h"
#include "game/match/table/ball_light.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr char skins[] = "res://ani/asset/game/img/balls.png"; // 4 x 4 of them, each 256 x 128 texels

// The lamp hangs over the table's middle, so many table units above the cloth.
constexpr double lampHeight = 620;

// A vertex's texture coordinates are its place on the ball, in radii. Its ball's number among those drawn and
// whether it belongs to a shadow ride on them in eights.
constexpr double ride = 8;

// For each ball: how it is turned; and where its light comes from, how much of it there is, which skin it has.
constexpr char vertexProgram[] = R"(
uniform vec4 u_turn[32];
uniform vec4 u_look[32];
varying vec4 v_turn;
varying vec4 v_look;
void main() {
    place();
    float ball = floor((v_texcoord.y + 4.0) / 8.0);
    v_texcoord.y -= ball * 8.0;
    int i = int(ball + 0.5);
    v_turn = u_turn[i];
    v_look = u_look[i];
}
)";

// Skins are laid out in rows of four, so number 9 is taken from column 1, row 2. Places with x
// above 4 belong to a shadow, which fades out at 1.42 radii, within its quad of 1.5. A ball's edge
// is softened over one pixel, and fragments wholly outside it are discarded.
constexpr char fragmentProgram[] = R"(
uniform float u_pixel; // of the view, in radii
varying vec4 v_turn;
varying vec4 v_look;

vec3 skin(vec2 p) {
    vec2 at = (onSkin(turned(v_turn, placeOn(p))) * vec2(255.0, 127.0) + 0.5) / vec2(256.0, 128.0); // off the neighbours
    float number = floor(v_look.w + 0.5);
    vec2 cell = vec2(mod(number, 4.0), floor(number / 4.0));
    return texture2D(u_texture0, (cell + at) / 4.0).rgb;
}

void main() {
    vec2 p = vec2(v_texcoord.x, -v_texcoord.y); // upwards, as the table counts
    if (p.x > 4.0) {
        p.x -= 8.0;
        float shade = 1.0 - smoothstep(0.62, 1.42, length(p));
        gl_FragColor = vec4(0.004, 0.03, 0.06, 1.0) * (0.62 * shade * v_color.a);
        return;
    }
    float inside = clamp((1.0 - length(p)) / u_pixel + 0.5, 0.0, 1.0);
    if (inside <= 0.0) discard;
    // Four samples: a ball is small, and its number has to be read.
    float o = 0.25 * u_pixel;
    vec3 colour = 0.25 * (skin(p + vec2(o, 0.5 * o)) + skin(p + vec2(-0.5 * o, o)) +
                          skin(p + vec2(-o, -0.5 * o)) + skin(p + vec2(0.5 * o, -o)));
    gl_FragColor = vec4(underLamp(colour, p, v_look.xy) * v_look.z, 1.0) * v_color * inside;
}
)";

TechniquePtr technique() {
    // Made at the first call and shared by all layers from then on.
    static const auto made =
        std::make_shared<Technique>(std::string(ballLight) + fragmentProgram, Blend{}, vertexProgram);
    return made;
}
} // namespace

// Looks for a layer among the father's children before it makes one, so balls of the same father
// end up in the same batch.
BallLayer& BallLayer::in(DisplayNode& father) {
    for (const NodePtr& child : father.children())
        if (auto* layer = dynamic_cast<BallLayer*>(child.get())) return *layer;
    return *father.create<BallLayer>();
}

void BallLayer::add(const Canvas& canvas, const BallNode& ball, int place, Quad quad) {
    const Point at = ball.getPosition(), scale = ball.getScale();
    // A shadow lies on the cloth, away from the lamp.
    const Point lamp = formula::table2ccs(0, 0);
    const bool isShadow = quad == Quad::shadow;
    // The shift grows with the distance from the lamp: at 310 units it is half a ball's radius,
    // straight below the lamp it is none. The quads are larger than the ball to leave room for the
    // shadow's fade and the softened edge.
    const double away = isShadow ? BALLR / lampHeight : 0, reach = isShadow ? 1.5 : 1.1;
    const Point middle{at.x + (at.x - lamp.x) * away, at.y + (at.y - lamp.y) * away + (isShadow ? 1.5 : 0)};
    const uint32_t color = Canvas::pack(canvas.color() * ball.getMaskColor());
    for (const Point corner : {Point{-1, -1}, Point{1, -1}, Point{1, 1}, Point{-1, 1}}) {
        const Point p = canvas.transform() * Point{middle.x + corner.x * reach * BALLR * scale.x,
                                                   middle.y + corner.y * reach * BALLR * scale.y};
        // With place 3, a corner at y 1.1 is stored as 25.1; adding 4 and dividing by 8 gives 3
        // again, and taking off 24 restores 1.1. This works while the reach stays below 4, and the
        // same holds for the 8 that marks a shadow in x.
        vertices_.push_back({static_cast<float>(p.x), static_cast<float>(p.y),
                             static_cast<float>(corner.x * reach + (isShadow ? ride : 0)),
                             static_cast<float>(corner.y * reach + place * ride), color});
    }
}

void BallLayer::draw(Canvas& canvas) {
    std::vector<std::array<float, 4>> turns, looks;
    std::vector<const BallNode*> shown;
    // Children must be BallNodes, since the cast isn't checked. Balls beyond `most` aren't drawn,
    // and that limit mustn't exceed the 32 entries of the shader's arrays.
    for (const NodePtr& child : children())
        if (const auto& ball = static_cast<const BallNode&>(*child); ball.isVisible() && shown.size() < most)
            shown.push_back(&ball);
    if (shown.empty()) return;

    vertices_.clear();
    const Point lamp = formula::table2ccs(0, 0);
    for (const BallNode* ball : shown) {
        const Point at = ball->getPosition();
        const auto f = [](double v) { return static_cast<float>(v); };
        turns.push_back({f(ball->turn[0]), f(ball->turn[1]), f(ball->turn[2]), f(ball->turn[3])});
        // The y difference is taken the other way round than the x, because the shader counts
        // upwards. Below the lamp the pair is (0, 0.35).
        looks.push_back({f((lamp.x - at.x) / lampHeight), f((at.y - lamp.y) / lampHeight + 0.35),
                         f(std::clamp(ball->light, 0.0, 1.0)), f(ball->number)});
    }
    // Shadows go first, for all balls, so that none is painted over a neighbouring ball.
    for (size_t i = 0; i < shown.size(); ++i)
        if (shown[i]->isOnCloth) add(canvas, *shown[i], static_cast<int>(i), Quad::shadow);
    for (size_t i = 0; i < shown.size(); ++i) add(canvas, *shown[i], static_cast<int>(i), Quad::ball);

    const Transform& t = canvas.transform();
    // The radius in pixels of the view. At 20 pixels, one pixel is 0.05 radii; the lower bound of
    // 1 below keeps a layer scaled to nothing from dividing by zero.
    const double pixels = std::hypot(t.a, t.b) * BALLR;
    parameters_ = {{"u_turn", std::move(turns)},
                   {"u_look", std::move(looks)},
                   {"u_pixel", static_cast<float>(1 / std::max(pixels, 1.0))}};
    canvas.push();
    canvas.setTechnique(technique().get(), &parameters_);
    canvas.quads(*display().textures.get(skins), vertices_);
    canvas.pop();
}
