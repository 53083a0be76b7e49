/*
 * Lets the player try a cue's power, aim and spin by dragging a finger. The panels share
 * CueTrial::follow, which hands them touches in the frame of the touched area; each turns these
 * into its own state and moves its picture. update takes new values from a cue and can be called
 * again while a panel is open. The power panel counts whole points of a pull, the aiming panel
 * asks a physics table with two balls what the shot would hit, and the spin panel feeds a shader
 * on every frame.
 */
#include "game/cue/cue_trials.h"

#include "engine/view/canvas.h"
#include "engine/view/presentations.h"
#include "framework/gameui/widgets.h"
#include "game/frame/define.h"

#include <algorithm>
#include <cmath>
#include <numbers>

// The area's own rectangle becomes its touch shape. down and moves are called without a test and
// must not be empty; up may be left out.
void CueTrial::follow(const char* area, std::function<void(Point)> down, std::function<void(Point)> moves,
                      std::function<void()> up) {
    ui::Node& node = get(area).uiNode();
    node.withShape(get(area).getLocalRect()).catchTouch();
    const auto in = [](ui::Node& touched, const ui::TouchEvent& touch) {
        return touched.fromScreen({touch.x, touch.y});
    };
    on(node.evTouchDown,
       [in, down = std::move(down)](ui::Node& touched, ui::TouchEvent& touch) { down(in(touched, touch)); });
    on(node.evTouching, [in, moves = std::move(moves)](ui::Node& touched, ui::TouchEvent& touch) {
        moves(in(touched, touch));
    });
    if (up) on(node.evTouchUp, [up = std::move(up)](ui::Node&, ui::TouchEvent&) { up(); });
}

Widget_cueDebugArrow::Widget_cueDebugArrow(gameui::UIBase& father, bool turnedOver)
    : GameWidget("unit_cueDebugArrow", father) {
    if (!turnedOver) return;
    get("spi_cueDebugArrow_icon").setScale(1, -1);
    get("fnt_cueDebugArrow_num").move(0, -60); // as far above it as it was below
}

void Widget_cueDebugArrow::setInfo(int value, Point at) {
    // The sign is always written, so zero reads "+0".
    get<gameui::Label>("fnt_cueDebugArrow_num").setText("+" + std::to_string(value));
    setPosition(at.x, at.y);
}

namespace {
constexpr double pullLength = 686; // for the whole force

// From the finest shot to the strongest, for each quarter of the power that most cues have.
constexpr double fullPower = 85;
// Five colours bound four quarters, so each quarter blends from one entry to the next.
constexpr Color powerColors[] = {Color::hex(0x0090FF), Color::hex(0x54FF00), Color::hex(0xFFE400),
                                 Color::hex(0xFF9000), Color::hex(0xFF0000)};

Color colorOfPower(double power) {
    // A power of 34 gives 34 / 85 * 4 = 1.6, which is 0.6 of the way from the second colour to the
    // third. Powers above 85 stay at the last colour.
    const double quarter = std::clamp(power / fullPower * 4, 0.0, 4.0);
    // At full power quarter is 4; stopping at 3 keeps below + 1 inside the table and gives a part
    // of 1, the last colour itself.
    const int below = std::min(3, static_cast<int>(quarter));
    const Color &a = powerColors[below], &b = powerColors[below + 1];
    const double part = quarter - below;
    return {a.r + part * (b.r - a.r), a.g + part * (b.g - a.g), a.b + part * (b.b - a.b)};
}
} // namespace

Widget_cueDebugPower::Widget_cueDebugPower(gameui::UIBase& father, const Cue& cue)
    : CueTrial("unit_cueDebugPower", father) {
    gameui::UIBase& bar = get("cont_cueDebugPower_slt_part");
    const Size size = get("area_cueDebugPower_gearBar").getSize();
    // The drawing reads power_ when it is painted, so update only has to change the number.
    bar.getNode()->create<Drawing>([this, size](Canvas& canvas) {
        constexpr int notch = 2; // points of power
        constexpr double gap = 2, margin = 7;
        const int count = power_ / notch;
        // At least one, so that a cue without power doesn't divide by zero; the loop then draws
        // nothing.
        const double width = size.width / std::max(1, count);
        // The colours are multiplied by the one the canvas came with, to keep its tint, and that
        // one is put back at the end.
        const Color whole = canvas.color();
        for (int i = 0; i < count; ++i) {
            // The strongest notch lies on the left: a power of 40 makes 20 notches, coloured for
            // 40, 38 and so on down to 2.
            canvas.setColor(whole * colorOfPower(power_ - notch * i));
            canvas.fillRect({i * width, margin, (i + 1) * width - gap, size.height - margin});
        }
        canvas.setColor(whole);
    });
    now_ = make<Widget_cueDebugArrow>(bar, true);
    initial_ = make<Widget_cueDebugArrow>(bar);
    zero_ = make<Widget_cueDebugArrow>(bar);

    gameui::UIBase& picture = get("cont_cueDebugPower_cue_spi");
    cue.createBattleCue(picture);
    // The place from the layout is the zero of each pull, and the cue goes back to it when the
    // finger is lifted.
    rest_ = picture.getPosition().x;
    follow(
        "area_cueDebugPower_slide", [this](Point at) { from_ = at.x; }, [this](Point at) { pull(at.x); },
        [this] { get("cont_cueDebugPower_cue_spi").setPosition(rest_); });
    update(cue);
}

void Widget_cueDebugPower::update(const Cue& cue) {
    power_ = cue.power();
    const Size size = get("area_cueDebugPower_gearBar").getSize();
    const double low = size.height + 18;
    // The bar falls from full power on the left to 0 on the right: with an initial power of 60 out
    // of 80 the arrow stands at 1 - 0.75, a quarter of the width from the left.
    const double initial = power_ > 0 ? 1 - 1.0 * cue.initialPower() / power_ : 0;
    now_->setInfo(power_, {0, 0});
    initial_->setInfo(cue.initialPower(), {size.width * initial, low});
    zero_->setInfo(0, {size.width, low});
}

void Widget_cueDebugPower::pull(double x) {
    // Without power there are no steps, and the lines below would divide by zero.
    if (power_ <= 0) return;
    // Only a pull to the left counts, rounded down to whole points. With a power of 49 a point is
    // 686 / 49 = 14 long, so a pull of 100 moves the cue by 7 points, which is 98.
    const double steps = std::floor(std::clamp(from_ - x, 0.0, pullLength) * power_ / pullLength);
    get("cont_cueDebugPower_cue_spi").setPosition(rest_ - steps / power_ * pullLength);
}

namespace {
constexpr double widestAim = 0.323; // radians to both sides
constexpr double turnRatio = 0.5;   // the aim turns finer than the finger
constexpr double lineScale = 2.76;  // these balls are so much larger than those of a match
constexpr double outLength = 40;
constexpr size_t sightSamples = 4; // of a finger's path, whose mean counts

pool::Constants largeBalls() {
    // A copy, so that the constants of real matches stay as they are.
    pool::Constants constants = pool::T_PHYSICS;
    constants.BALL_R = 4850;
    return constants;
}
} // namespace

Widget_cueDebugSight::Widget_cueDebugSight(gameui::UIBase& father, const Cue& cue)
    : CueTrial("unit_cueDebugSight", father), table_(largeBalls()) {
    // Comes first: onTable and onPanel measure from this point.
    middle_ = seen(rootNode(), true);
    std::vector<int> spots;
    for (const char* ball : {"spi_cueDebugSight_0", "spi_cueDebugSight_1"}) {
        const Point at = onTable(seen(get(ball), true));
        // x and y of both balls one after the other, the cue ball first, so that it is ball 0 on
        // the table.
        spots.insert(spots.end(), {static_cast<int>(at.x), static_cast<int>(at.y)});
    }
    table_.init(spots);
    cue.createBattleCue(get("cont_cueDebugSight_cue_spi"));
    follow(
        "area_cueDebugSight_slider",
        [this](Point at) {
            // A new touch forgets the path of the last one, so the aim doesn't jump to where the
            // finger comes down.
            samples_ = {at};
            last_ = at;
        },
        [this](Point at) { turn(at); });
    // Ends in show, so the table must have its balls by now.
    update(cue);
}

// Of a line or a mark the place that it hangs on, of a ball its middle; in the panel's frame.
Point Widget_cueDebugSight::seen(const gameui::UIBase& widget, bool middle) const {
    const Box box = widget.getLocalRect();
    const Point in = middle ? Point{(box.left + box.right) / 2, (box.top + box.bottom) / 2} : Point{};
    return rootNode().getNode()->worldToLocal(widget.getNode()->localToWorld(in));
}

void Widget_cueDebugSight::place(const char* widget, Point at, bool middle) {
    // Moves by the distance from where the widget is seen now, so its own starting place in the
    // layout doesn't matter.
    const Point now = seen(get(widget), middle);
    get(widget).move(at.x - now.x, at.y - now.y);
}

Point Widget_cueDebugSight::onTable(Point at) const {
    // The table's y goes up and the panel's down, hence the reversed difference. onPanel undoes
    // this, but for the rounding.
    return {std::round((at.x - middle_.x) / VSCALE * ONE), std::round((middle_.y - at.y) / VSCALE * ONE)};
}

Point Widget_cueDebugSight::onPanel(double x, double y) const {
    return {middle_.x + x * VSCALE / ONE, middle_.y - y * VSCALE / ONE};
}

void Widget_cueDebugSight::turn(Point finger) {
    samples_.push_back(finger);
    // The touch itself is the first sample, so the aim begins to turn with the third move. After
    // that the oldest sample makes room for each new one.
    if (samples_.size() < sightSamples) return;
    Point mean;
    for (const Point& one : samples_) mean.x += one.x / sightSamples, mean.y += one.y / sightSamples;
    samples_.erase(samples_.begin());
    const pool::Position ball = table_.getPosition(0);
    // The ball's middle in the frame of the touched area, where the finger's points are.
    const Point centre = get("area_cueDebugSight_slider")
                             .getNode()
                             ->worldToLocal(rootNode().getNode()->localToWorld(onPanel(ball.x, ball.y)));
    const Point from{last_.x - centre.x, last_.y - centre.y}, to{mean.x - centre.x, mean.y - centre.y};
    last_ = mean;
    // The signed angle between both directions, seen from the ball. From (100, 0) to (100, 10) it
    // is about 0.1, and turns the aim by 0.05. It has no jump where a single direction's angle
    // would change from pi to -pi.
    const double swept = std::atan2(from.x * to.y - from.y * to.x, from.x * to.x + from.y * to.y);
    rotation_ = std::clamp(rotation_ + swept * turnRatio, -widestAim, widestAim);
    show();
}

void Widget_cueDebugSight::update(const Cue& cue) {
    // The aim stays where the player has turned it; only the length of the line is the cue's.
    lineLength_ = cue.lineLength();
    show();
}

// The table of the physics is longer than the one that is seen.
Point Widget_cueDebugSight::atCushion(Point from) const {
    constexpr double frame = 60; // with the ball's radius
    const Size size = rootNode().getSize();
    const double ax = std::cos(rotation_), ay = std::sin(rotation_);
    const double across = size.height / 2 - frame, along = size.width / 2 - frame;
    // The aim stays within 0.323 to both sides, so ax is positive: the shot goes right, and the
    // left cushion needs no test.
    double way = (middle_.x + along - from.x) / ax;
    // The nearer cushion ends the line. From the middle of a panel of 800 by 400, an aim of 0.3
    // meets the right one after about 356 and the lower one after about 474. A level aim meets no
    // long side, and would divide by zero.
    if (ay != 0) way = std::min(way, (middle_.y + std::copysign(across, ay) - from.y) / ay);
    return {from.x + way * ax, from.y + way * ay};
}

void Widget_cueDebugSight::show() {
    // Turned over in y for the table, and scaled by ONE, since sight takes whole numbers.
    const double ax = std::cos(rotation_) * ONE, ay = -std::sin(rotation_) * ONE;
    const pool::Sight sight = table_.sight(static_cast<int>(ax), static_cast<int>(ay));
    const pool::Position ball = table_.getPosition(0);
    // Ball 0 is the one that is shot, so only a higher number is a hit.
    const bool hits = sight.id > 0;
    const Point from = onPanel(ball.x, ball.y);
    const Point contact = hits ? onPanel(sight.cx, sight.cy) : atCushion(from);
    get("cont_cueDebugSight_cue_slide").setRotation(rotation_);
    get("s9_cueDebugSight_mainBallIn_line").setSize(std::hypot(contact.x - from.x, contact.y - from.y));
    for (const char* mark :
         {"spi_cueDebugSight_circleBg", "spi_cueDebugSight_circleMark", "spi_cueDebugSight_aiming_redpoint"})
        place(mark, contact, true);

    // The angle between the aim and the way the target ball goes, without its side.
    const double cut = std::abs(std::atan2(ax * sight.tvy - ay * sight.tvx, ax * sight.tvx + ay * sight.tvy));
    // Shares the length between both balls: at 45 degrees part is 0.5 and each line has half of
    // its own full length. A full hit leaves the cue ball's line at 0.
    const double part = std::min(1.0, cut / (std::numbers::pi / 2)); // 0 for a full hit
    get("spi_cueDebugSight_aiming_redpoint").setVisible(hits && cut < std::numbers::pi / 180);
    const auto line = [&](const char* name, Point at, double length, int vx, int vy) {
        get(name).setVisible(hits);
        place(name, at, false);
        get(name).setSize(length);
        get(name).setRotation(-std::atan2(vy, vx));
    };
    line("s9_cueDebugSight_mainBallOut_line", contact, part * outLength * lineScale, sight.cvx, sight.cvy);
    if (!hits) return get("s9_cueDebugSight_targetBall_line").hide();
    // Only reached with a hit, since sight.id names no target ball otherwise.
    const pool::Position target = table_.getPosition(sight.id);
    line("s9_cueDebugSight_targetBall_line", onPanel(target.x, target.y),
         (1 - part) * lineLength_ * lineScale, sight.tvx, sight.tvy);
}

namespace {
constexpr double rimSpeed = 7; // arrows a second, with the knob at the rim

// A row of arrows round the ball's middle, as if they were painted on it.
constexpr char rollingArrows[] = R"(
uniform float u_phase;
uniform float u_gap;
const float radius = 2.1875; // in widths of the arrow's picture
void main() {
    vec2 p = (2.0 * v_texcoord - 1.0) * radius;
    float away = length(p);
    if (away >= radius) {
        gl_FragColor = vec4(0.0);
        return;
    }
    float across = sqrt(radius * radius - p.y * p.y), down = sqrt(radius * radius - p.x * p.x);
    float u = fract(asin(clamp(p.x / across, -1.0, 1.0)) * across + u_phase) * u_gap;
    float v = radius / 4.0 + (asin(clamp(p.y / down, -1.0, 1.0)) - 0.03) * down;
    float inside = step(u, 1.0) * step(0.0, v) * step(v, 1.0);
    gl_FragColor = texture2D(u_texture0, vec2(u, v)) * v_color * inside * min(1.0, 1.1 - away / radius);
}
)";
} // namespace

Widget_cueDebugSpin::Widget_cueDebugSpin(gameui::UIBase& father, const Cue& cue)
    : CueTrial("unit_cueDebugSpin", father), radius_(get("spi_cueDebugSpin_ball").getSize().width / 2) {
    // Made with the first panel and shared by all later ones.
    static const auto technique = std::make_shared<Technique>(rollingArrows);
    arrows_ = newImage(get("cont_cueDebugSpin_arrow").getNode(),
                       "res://ani/asset/system/cue/img/img_cueDebug_spinArrow.png");
    arrows_->setSize(Size{2 * radius_, 2 * radius_});
    arrows_->setTechnique(technique);
    follow(
        "area_cueDebugSpin_slider", [](Point) {}, [this](Point at) { move(at); });
    update(cue);
    // Gives the shader both of its values before the first frame comes.
    roll(0);
    rtAgent->onFrame([this](double, double seconds) { roll(seconds); });
}

void Widget_cueDebugSpin::move(Point at) {
    const Box area = get("area_cueDebugSpin_slider").getLocalRect();
    Point knob{at.x - (area.left + area.right) / 2, at.y - (area.top + area.bottom) / 2};
    // Beyond the rim the knob stays on it: with a radius of 100 and a finger 250 away, inside is
    // 0.4. The lower bound of 1 avoids a division by zero in the middle.
    const double away = std::hypot(knob.x, knob.y), inside = std::min(1.0, radius_ / std::max(away, 1.0));
    knob = {knob.x * inside, knob.y * inside};
    // Grows evenly up to the rim: half way out gives 3.5 arrows a second, and anything outside
    // gives 7.
    speed_ = rimSpeed * std::min(1.0, away / radius_);

    gameui::UIBase& slide = get("spi_cueDebugSpin_slide");
    const Box box = slide.getLocalRect();
    // The knob's middle in the frame of the arrows, which is turned.
    const Point now = get("cont_cueDebugSpin_arrow")
                          .getNode()
                          ->parentToLocal(slide.getNode()->localToParent(
                              {(box.left + box.right) / 2, (box.top + box.bottom) / 2}));
    const double turned = get("cont_cueDebugSpin_arrow").getNode()->getRotation();
    // Turning now back by that angle gives the knob's offset in straight axes, and the knob moves
    // by what is missing.
    slide.move(knob.x - (now.x * std::cos(turned) - now.y * std::sin(turned)),
               knob.y - (now.x * std::sin(turned) + now.y * std::cos(turned)));
    for (const char* turning : {"cont_cueDebugSpin_arrow", "spi_cueDebugSpin_arrow_mask"})
        get(turning).setRotation(std::atan2(knob.y, knob.x));
}

// The phase stays small: floats are coarse for large numbers.
void Widget_cueDebugSpin::roll(double seconds) {
    // fmod keeps the sign, so adding 1 makes the phase positive: 1 - 1.4 gives -0.4 and then 0.6.
    // The shader uses only the fraction, so the added 1 isn't seen.
    phase_ = std::fmod(phase_ - speed_ * seconds * spinCoefficient_, 1) + 1;
    arrows_->setParameter("u_phase", static_cast<float>(phase_));
    // The distance between arrows in widths of one: 2 at rest leaves a gap as wide as an arrow,
    // and at the rim with a coefficient of 1 they touch.
    arrows_->setParameter("u_gap", static_cast<float>(2 - speed_ / rimSpeed * spinCoefficient_));
}
