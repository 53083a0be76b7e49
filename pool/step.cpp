#include "pool/bed.h"
#include "pool/cluster.h"
#include "pool/physics.h"

#include <algorithm>
#include <bit>
#include <cstdlib>

namespace pool {

namespace {

// The parts of a step in which something may meet: so fine that friction within one changes no contact.
constexpr int PARTS = 8;
constexpr int32_t PART = STEP / PARTS;
// More contacts in one part than balls can have. Only a bound, so that no table can hang a game.
constexpr int MOST_CONTACTS = 4000;
constexpr int32_t CLEAR = pixels(1); // a contact has ended when there is such a gap

// Where a ball may be in a stretch of time.
struct Box {
    int32_t left = NEVER, right = -NEVER, bottom = NEVER, top = -NEVER;

    Box() = default;
    Box(const Ball& ball, int32_t time, int32_t margin) {
        const int32_t dx = way(ball.vx, time), dy = way(ball.vy, time);
        left = ball.x + std::min(dx, 0) - margin;
        right = ball.x + std::max(dx, 0) + margin;
        bottom = ball.y + std::min(dy, 0) - margin;
        top = ball.y + std::max(dy, 0) + margin;
    }
    bool meets(const Box& o) const {
        return (left <= o.right) & (o.left <= right) & (bottom <= o.top) & (o.bottom <= top);
    }
    bool meets(const Edge& e) const {
        return std::min(e.x1, e.x2) <= right && std::max(e.x1, e.x2) >= left && std::min(e.y1, e.y2) <= top &&
               std::max(e.y1, e.y2) >= bottom;
    }
    // All of the ball stays between the rails.
    bool inside() const {
        return left >= -HALF_LENGTH && right <= HALF_LENGTH && bottom >= -HALF_WIDTH && top <= HALF_WIDTH;
    }
};

// A fast ball flies on over the edge before it falls, and may meet the far jaw and come out again. One that
// could stop there falls at the edge.
int32_t mouthOf(const Pocket& pocket, int32_t speed) {
    constexpr int32_t slow = 1 << 23; // half a length a second
    return pocket.radius - std::clamp((speed - slow) >> 8, 0, pixels(8));
}

template <class F> void eachOf(uint32_t set, F&& f) {
    for (; set; set &= set - 1) f(std::countr_zero(set));
}

} // namespace

struct Physics::Meeting {
    enum Kind : int8_t { none, ball, edge, pocket };
    int32_t time = NEVER;
    Kind kind = none;
    int8_t with = 0;
};

// Balls run straight on between contacts; each contact is dealt with at its moment, the earliest first, of
// several at once that of the lowest ball. Friction acts between the parts of a step, half before and half
// after each.
class Physics::Step {
  public:
    Step(Physics& physics, Contacts& out) : table(physics), contacts(out) {}

    void run() {
        if (!foresee()) return table.glide();
        for (int i = 0; i < PARTS; ++i) runPart();
        eachOf(table.moving, [this](int i) { rub(table.balls[i], table.cloth, owed[i]); });
    }

  private:
    // Finds the balls that may meet in this step, as most can't. False when none can.
    bool foresee() {
        std::array<Box, BALLS> boxes;
        const uint32_t lying = ~table.off & 0xffff;
        eachOf(lying, [&](int i) {
            // Friction may add to a speed what it takes from a spin.
            const int32_t margin = table.cloth.radius + (table.moving >> i & 1 ? table.cloth.slide / 64 : 0);
            boxes[i] = Box(table.balls[i], STEP, margin);
        });
        eachOf(table.moving, [&](int i) {
            if (!boxes[i].inside()) border |= 1u << i;
            uint32_t close = 0;
            for (int j = 0; j < BALLS; ++j) close |= static_cast<uint32_t>(boxes[i].meets(boxes[j])) << j;
            eachOf(close & ~(1u << i), [&](int j) {
                if (!passes(i, j)) near[i] |= 1u << j;
            });
            if (near[i]) busy |= 1u << i;
        });
        busy |= border;
        return busy != 0;
    }

    // Whether two balls miss each other so clearly that friction can't change it within a step.
    bool passes(int i, int j) const {
        const Ball &a = table.balls[i], &b = table.balls[j];
        const Heading h = headingOf(a.vx - b.vx, a.vy - b.vy);
        const int32_t dx = b.x - a.x, dy = b.y - a.y, room = 2 * table.cloth.radius + CLEAR / 2;
        const int64_t aside = dot(dx, dy, h.y, -h.x), along = dot(dx, dy, h.x, h.y);
        return std::abs(aside) > room || (along < 0 && aside * aside + along * along > int64_t{room} * room);
    }

    void runPart() {
        now = 0;
        eachOf(table.moving, [this](int i) {
            rub(table.balls[i], table.cloth, owed[i] + PART / 2);
            owed[i] = PART / 2;
        });
        next = {};
        eachOf(busy & table.moving, [this](int i) { look(i); });
        for (int count = 0; count < MOST_CONTACTS; ++count) {
            const int first = earliest();
            if (next[first].kind == Meeting::none) break;
            moveTo(next[first].time);
            meet(first, next[first]);
        }
        moveTo(PART);
    }

    int earliest() const {
        int first = 0;
        for (int i = 1; i < BALLS; ++i)
            if (next[i].time < next[first].time) first = i;
        return first;
    }

    void moveTo(int32_t time) {
        if (time == now) return;
        eachOf(table.moving, [&](int i) {
            Ball& b = table.balls[i];
            b.x += way(b.vx, time - now);
            b.y += way(b.vy, time - now);
        });
        now = time;
    }

    void note(int i, int32_t distance, int32_t speed, Meeting::Kind kind, int with) {
        if (distance == NEVER || distance > way(speed, PART - now)) return;
        const auto time =
            static_cast<int32_t>(std::min<int64_t>(PART, now + (int64_t{distance} << 26) / speed));
        if (time < next[i].time) next[i] = {time, kind, static_cast<int8_t>(with)};
    }

    // Finds the next contact of a ball, and tells the other ball.
    void look(int i) {
        const Ball& ball = table.balls[i];
        const int32_t both = 2 * table.cloth.radius;
        eachOf(near[i] & ~table.off, [&](int j) {
            const Ball& other = table.balls[j];
            const int32_t vx = ball.vx - other.vx, vy = ball.vy - other.vy;
            const int64_t dx = other.x - ball.x, dy = other.y - ball.y;
            const int64_t reach = both + std::abs(way(vx, PART - now)) + std::abs(way(vy, PART - now)) + 2;
            if (dx * vx + dy * vy <= 0 || dx * dx + dy * dy > reach * reach) return;
            const Heading h = headingOf(vx, vy);
            const int32_t distance = wayToPoint({ball.x, ball.y, h.x, h.y}, other.x, other.y, both);
            note(i, distance, h.length, Meeting::ball, j);
            note(j, distance, h.length, Meeting::ball, i);
        });
        if (border >> i & 1) lookAtBorder(i);
    }

    void lookAtBorder(int i) {
        const Ball& ball = table.balls[i];
        const int32_t radius = table.cloth.radius;
        const Box box(ball, PART - now, radius + 2);
        if (box.inside()) return;
        const Heading h = headingOf(ball.vx, ball.vy);
        const Way path{ball.x, ball.y, h.x, h.y};
        for (int k = 0; k < static_cast<int>(EDGES.size()); ++k) {
            const Edge& e = EDGES[k];
            if (!box.meets(e)) continue;
            note(i, wayToEdge(path, e, radius), h.length, Meeting::edge, k);
            if (e.rail == 0) continue; // its ends are its jaws' too
            note(i, wayToPoint(path, e.x1, e.y1, radius), h.length, Meeting::edge, k);
            note(i, wayToPoint(path, e.x2, e.y2, radius), h.length, Meeting::edge, k);
        }
        for (int k = 0; k < POCKETS; ++k) {
            const Pocket& p = HOLES[k];
            const int32_t mouth = mouthOf(p, h.length);
            const int64_t dx = p.x - ball.x, dy = p.y - ball.y;
            if (dx * dx + dy * dy <= int64_t{mouth} * mouth)
                next[i] = {now, Meeting::pocket, static_cast<int8_t>(k)};
            else
                note(i, wayToPoint(path, p.x, p.y, mouth), h.length, Meeting::pocket, k);
        }
    }

    void meet(int i, const Meeting meeting) {
        Ball& ball = table.balls[i];
        uint32_t touched = 1u << i;
        if (meeting.kind == Meeting::ball) {
            touched = meetBall(i, meeting.with);
        } else if (meeting.kind == Meeting::edge) {
            const Heading n = faceOf(EDGES[meeting.with], ball.x, ball.y, ball.vx, ball.vy);
            const int32_t into = bounce(ball, table.cloth, n.x, n.y);
            if (table.leaning[i] != meeting.with + 1)
                contacts.push_back({.kind = Contact::cushion,
                                    .a = i,
                                    .b = EDGES[meeting.with].cushion,
                                    .speed = speedOf(into, 0),
                                    .pressed = (table.frozen[i] >> meeting.with & 1) != 0});
            table.leaning[i] = static_cast<int8_t>(meeting.with + 1);
        } else {
            contacts.push_back({Contact::pocket, i, meeting.with, speedOf(ball.vx, ball.vy)});
            table.off |= 1u << i;
            table.moving &= ~(1u << i);
            const int32_t rollX = ball.rollX(), rollY = ball.rollY();
            ball.vx = ball.vy = 0;
            ball.spin(rollX, rollY); // whoever shows it falling sees it turn on
        }
        lookAgain(touched);
    }

    // Two balls meet; returns all whose motion it changes.
    uint32_t meetBall(int i, int j) {
        Cluster cluster;
        cluster.add(i, j, normalOf(i, j));
        uint32_t touched = 0;
        for (uint32_t more = 1u << i | 1u << j; more; more &= ~touched) {
            const int k = std::countr_zero(more);
            touched |= 1u << k;
            cluster.add(k);
            eachOf(~table.off & 0xffff & ~touched, [&](int other) {
                if (!isNear(k, other, Cluster::CLING)) return;
                if ((1u << k | 1u << other) != (1u << i | 1u << j)) cluster.add(k, other, normalOf(k, other));
                more |= 1u << other;
            });
        }
        const auto before = table.balls;
        cluster.part(table.balls.data(), table.cloth);
        int instant = -1;
        for (const Cluster::Touch& t : cluster) {
            if (t.push <= 0 || !tell(t, before[t.a], before[t.b])) continue;
            contacts.back().together = cluster.instantOf(t) == instant;
            instant = cluster.instantOf(t);
        }
        return touched;
    }

    bool isNear(int i, int j, int32_t gap) const {
        const int64_t dx = table.balls[j].x - table.balls[i].x, dy = table.balls[j].y - table.balls[i].y;
        const int64_t reach = 2 * table.cloth.radius + gap;
        return dx * dx + dy * dy < reach * reach;
    }

    Heading normalOf(int i, int j) const {
        return headingOf(table.balls[j].x - table.balls[i].x, table.balls[j].y - table.balls[i].y);
    }

    // Balls that push each other on and on have met once. False when it was told before.
    bool tell(const Cluster::Touch& t, const Ball& a, const Ball& b) {
        if (table.touching[t.a] >> t.b & 1) return false;
        table.touching[t.a] |= 1u << t.b;
        table.touching[t.b] |= 1u << t.a;
        const bool strikes = dot(a.vx + b.vx, a.vy + b.vy, t.nx, t.ny) >= 0;
        const int speed = strikes ? speedOf(a.vx, a.vy) : speedOf(b.vx, b.vy);
        contacts.push_back(
            {Contact::ball, strikes ? t.a : t.b, strikes ? t.b : t.a, speed ? speed : speedOf(t.push, 0)});
        return true;
    }

    // After a contact: the balls in it, which may now meet any other, and those that were to meet them.
    void lookAgain(uint32_t touched) {
        uint32_t again = touched;
        for (int i = 0; i < BALLS; ++i)
            if (next[i].kind == Meeting::ball && (touched >> next[i].with & 1)) again |= 1u << i;
        eachOf(touched & ~table.off, [this](int i) {
            table.moving |= 1u << i;
            owed[i] = PART - now;
            near[i] = 0xffff & ~(1u << i);
        });
        for (int i = 0; i < BALLS; ++i) near[i] |= touched & ~(1u << i);
        border |= touched;
        busy = 0xffff;
        eachOf(again, [this](int i) { next[i] = {}; });
        eachOf(again & ~table.off, [this](int i) { look(i); });
    }

    Physics& table;
    Contacts& contacts;
    int32_t now = 0;                    // within the part
    std::array<int32_t, BALLS> owed{};  // time for which friction hasn't acted yet
    std::array<uint32_t, BALLS> near{}; // balls that each may meet
    uint32_t border = 0;                // balls that may meet a cushion or a pocket
    uint32_t busy = 0;                  // balls that may meet anything
    std::array<Meeting, BALLS> next{};
};

// For how many steps surely no ball meets anything: a rough guess, and a quick one.
int Physics::foreseeCalm() const {
    constexpr int crowd = 5; // among so many balls there is no calm
    if (std::popcount(moving) > crowd) return 0;
    int32_t fastest = 0, second = 0;
    std::array<int32_t, BALLS> speeds{};
    eachOf(moving, [&](int i) {
        // What a ball slides off its spin can only bring it from its present velocity to that of its roll.
        const Ball& b = balls[i];
        speeds[i] = std::max({std::abs(b.vx), std::abs(b.vy), std::abs(b.rollX()), std::abs(b.rollY())});
        second = std::max(second, std::min(fastest, speeds[i]));
        fastest = std::max(fastest, speeds[i]);
    });
    int64_t steps = 100;
    eachOf(moving, [&](int i) {
        const Ball& b = balls[i];
        int32_t gap = NEVER;
        eachOf(~off & 0xffff & ~(1u << i), [&](int j) {
            gap = std::min(gap, std::max(std::abs(balls[j].x - b.x), std::abs(balls[j].y - b.y)));
        });
        const auto stepsFor = [](int32_t way, int32_t speed) { return (int64_t{way} << 6) / (speed + 64); };
        const int32_t other = speeds[i] == fastest ? second : fastest;
        const int32_t border = std::min(HALF_LENGTH - std::abs(b.x), HALF_WIDTH - std::abs(b.y));
        steps = std::min({steps, stepsFor(gap - 2 * cloth.radius - CLEAR, speeds[i] + other),
                          stepsFor(border - cloth.radius - CLEAR, speeds[i])});
    });
    return static_cast<int>(std::max<int64_t>(steps, 0));
}

void Physics::glide() {
    eachOf(moving, [this](int i) {
        Ball& b = balls[i];
        rub(b, cloth, STEP / 2);
        b.x += way(b.vx, STEP);
        b.y += way(b.vy, STEP);
        rub(b, cloth, STEP / 2);
    });
}

void Physics::step(Contacts& contacts) {
    if (calm == 0) calm = foreseeCalm();
    if (calm > 0) {
        --calm;
        glide();
    } else {
        Step(*this, contacts).run();
    }
    eachOf(moving, [this](int i) {
        if (!balls[i].moves()) moving &= ~(1u << i);
        if (touching[i] || leaning[i] || frozen[i]) forgetContacts(i);
    });
    if (moving == 0) stop();
}

// A contact that has ended can be told again.
void Physics::forgetContacts(int i) {
    const Ball& ball = balls[i];
    eachOf(touching[i], [&](int j) {
        const int64_t dx = ball.x - balls[j].x, dy = ball.y - balls[j].y, gap = 2 * cloth.radius + CLEAR;
        if (dx * dx + dy * dy <= gap * gap) return;
        touching[i] &= ~(1u << j);
        touching[j] &= ~(1u << i);
    });
    if (frozen[i]) frozen[i] &= edgesWithin(ball.x, ball.y, cloth.radius + CLEAR);
    if (leaning[i] == 0) return;
    const Edge& e = EDGES[leaning[i] - 1];
    if (dot(ball.x - e.x1, ball.y - e.y1, e.nx(), e.ny()) > cloth.radius + CLEAR) leaning[i] = 0;
}

} // namespace pool
