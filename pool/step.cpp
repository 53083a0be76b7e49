#include "pool/bed.h"
#include "pool/cluster.h"
#include "pool/physics.h"

#include <algorithm>
#include <bit>
#include <cstdlib>

namespace pool {

namespace {

// Parts of a step in which something may meet: so fine that friction within one changes no contact visibly.
constexpr int PARTS = 8;
// Contacts in one part that a table of balls can't reach; the rest of the part stands still.
constexpr int MOST_CONTACTS = 4000;
constexpr int32_t CLEAR = pixels(1); // a contact has ended when there is such a gap

// Where a ball may be in a stretch of time.
struct Box {
    int32_t left, right, bottom, top;

    Box(const Ball& ball, int32_t dx, int32_t dy, int32_t margin)
        : left(ball.x + std::min(dx, 0) - margin), right(ball.x + std::max(dx, 0) + margin),
          bottom(ball.y + std::min(dy, 0) - margin), top(ball.y + std::max(dy, 0) + margin) {}
    Box() : left(NEVER), right(-NEVER), bottom(NEVER), top(-NEVER) {}

    bool meets(const Box& o) const {
        return left <= o.right && o.left <= right && bottom <= o.top && o.bottom <= top;
    }
    // All of the ball stays between the rails.
    bool inside() const {
        return left >= -HALF_LENGTH && right <= HALF_LENGTH && bottom >= -HALF_WIDTH && top <= HALF_WIDTH;
    }
};

bool nearer(const Ball& a, const Ball& b) {
    return int64_t{b.x - a.x} * (a.vx - b.vx) + int64_t{b.y - a.y} * (a.vy - b.vy) > 0;
}

int speedOf(int32_t vx, int32_t vy) {
    return static_cast<int>(int64_t{headingOf(vx, vy).length} * STEPS_PER_SECOND >> 14);
}

// A fast ball flies on over the edge before it falls, and may meet the far jaw and come out again.
int32_t mouthOf(const Pocket& pocket, int32_t speed) {
    return pocket.radius - std::min(pixels(8), speed >> 8);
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
// several at once that of the lowest ball.
class Physics::Stretch {
  public:
    Stretch(Physics& physics, Contacts& out, int32_t length) : table(physics), contacts(out), end(length) {}

    void run() {
        eachOf(table.moving, [this](int i) { rub(table.balls[i], table.cloth, end / 2); });
        eachOf(~table.off & 0xffff, [this](int i) { boxes[i] = boxOf(i); });
        eachOf(table.moving, [this](int i) { look(i); });
        for (int count = 0; count < MOST_CONTACTS; ++count) {
            const int first = earliest();
            if (next[first].kind == Meeting::none) break;
            moveTo(next[first].time);
            meet(first, next[first]);
        }
        moveTo(end);
        eachOf(table.moving, [this](int i) {
            rub(table.balls[i], table.cloth, changed >> i & 1 ? end - since[i] : end / 2);
        });
    }

  private:
    Box boxOf(int i) const {
        const Ball& b = table.balls[i];
        return {b, way(b.vx, end - now), way(b.vy, end - now), table.cloth.radius + 2};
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

    void note(int i, int32_t distance, int32_t speed, const Meeting& meeting) {
        if (distance == NEVER || distance > way(speed, end - now)) return;
        const int32_t time = std::min<int64_t>(end, now + (int64_t{distance} << 26) / speed);
        if (time >= next[i].time) return;
        next[i] = meeting;
        next[i].time = time;
    }

    // Finds the next contact of a ball, and tells the other ball.
    void look(int i) {
        next[i] = {};
        const Ball& ball = table.balls[i];
        eachOf(~table.off & 0xffff & ~(1u << i), [&](int j) {
            const Ball& other = table.balls[j];
            if (!boxes[i].meets(boxes[j]) || !nearer(ball, other)) return;
            const Heading h = headingOf(ball.vx - other.vx, ball.vy - other.vy);
            const int32_t distance =
                wayToPoint({ball.x, ball.y, h.x, h.y}, other.x, other.y, 2 * table.cloth.radius);
            note(i, distance, h.length, {0, Meeting::ball, static_cast<int8_t>(j)});
            note(j, distance, h.length, {0, Meeting::ball, static_cast<int8_t>(i)});
        });
        if (!boxes[i].inside() && (table.moving >> i & 1)) lookAtBorder(i);
    }

    void lookAtBorder(int i) {
        const Ball& ball = table.balls[i];
        const Heading h = headingOf(ball.vx, ball.vy);
        const Way path{ball.x, ball.y, h.x, h.y};
        const int32_t radius = table.cloth.radius;
        for (int8_t k = 0; k < static_cast<int8_t>(EDGES.size()); ++k) {
            const Edge& e = EDGES[k];
            if (std::max(e.x1, e.x2) < boxes[i].left || std::min(e.x1, e.x2) > boxes[i].right ||
                std::max(e.y1, e.y2) < boxes[i].bottom || std::min(e.y1, e.y2) > boxes[i].top)
                continue;
            note(i, wayToEdge(path, e, radius), h.length, {0, Meeting::edge, k});
            if (e.rail == 0) continue;
            note(i, wayToPoint(path, e.x1, e.y1, radius), h.length, {0, Meeting::edge, k});
            note(i, wayToPoint(path, e.x2, e.y2, radius), h.length, {0, Meeting::edge, k});
        }
        for (int8_t k = 0; k < POCKETS; ++k) {
            const Pocket& p = HOLES[k];
            const int64_t dx = p.x - ball.x, dy = p.y - ball.y, mouth = mouthOf(p, h.length);
            const bool in = dx * dx + dy * dy <= mouth * mouth;
            if (in)
                next[i] = {now, Meeting::pocket, k};
            else
                note(i, wayToPoint(path, p.x, p.y, static_cast<int32_t>(mouth)), h.length,
                     {0, Meeting::pocket, k});
        }
    }

    void meet(int i, const Meeting meeting) {
        Ball& ball = table.balls[i];
        uint32_t touched = 1u << i;
        const int speed = speedOf(ball.vx, ball.vy);
        if (meeting.kind == Meeting::ball) {
            touched = meetBall(i, meeting.with);
        } else if (meeting.kind == Meeting::edge) {
            const Heading n = faceOf(EDGES[meeting.with], ball.x, ball.y, ball.vx, ball.vy);
            bounce(ball, table.cloth, n.x, n.y);
            if (table.leaning[i] != meeting.with + 1)
                contacts.push_back({Contact::cushion, i, EDGES[meeting.with].cushion, speed});
            table.leaning[i] = static_cast<int8_t>(meeting.with + 1);
        } else {
            contacts.push_back({Contact::pocket, i, meeting.with, speed});
            table.off |= 1u << i;
            table.moving &= ~(1u << i);
            boxes[i] = {};
            next[i] = {};
            ball.vx = ball.vy = 0;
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
        for (const Cluster::Touch& t : cluster)
            if (t.push > 0) tell(t, before[t.a], before[t.b]);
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

    // Balls that push each other on and on have met once. One that lay in between strikes as hard as it
    // pushed.
    void tell(const Cluster::Touch& t, const Ball& a, const Ball& b) {
        if (table.touching[t.a] >> t.b & 1) return;
        table.touching[t.a] |= 1u << t.b;
        table.touching[t.b] |= 1u << t.a;
        const bool strikes = dot(a.vx + b.vx, a.vy + b.vy, t.nx, t.ny) >= 0;
        const int speed = strikes ? speedOf(a.vx, a.vy) : speedOf(b.vx, b.vy);
        contacts.push_back(
            {Contact::ball, strikes ? t.a : t.b, strikes ? t.b : t.a, speed ? speed : speedOf(t.push, 0)});
    }

    // After a contact: the balls in it, and those that were to meet them.
    void lookAgain(uint32_t touched) {
        uint32_t stale = 0;
        for (int i = 0; i < BALLS; ++i)
            if (next[i].kind == Meeting::ball && (touched >> next[i].with & 1)) stale |= 1u << i;
        eachOf(touched & ~table.off, [this](int i) {
            table.moving |= 1u << i;
            changed |= 1u << i;
            since[i] = now;
            boxes[i] = boxOf(i);
        });
        eachOf((touched | stale) & ~table.off, [this](int i) { next[i] = {}; });
        eachOf((touched | stale) & ~table.off, [this](int i) { look(i); });
    }

    Physics& table;
    Contacts& contacts;
    const int32_t end;
    int32_t now = 0;
    uint32_t changed = 0; // balls whose motion began anew, at `since`
    std::array<int32_t, BALLS> since{};
    std::array<Meeting, BALLS> next{};
    std::array<Box, BALLS> boxes{};
};

// Whether no ball can meet anything in the whole step.
bool Physics::isCalm() const {
    std::array<Box, BALLS> boxes;
    eachOf(~off & 0xffff, [&](int i) {
        const Ball& b = balls[i];
        // Friction may add to a speed what it takes from a spin.
        const int32_t margin = moving >> i & 1 ? cloth.radius + cloth.slide / 64 : cloth.radius;
        boxes[i] = {b, way(b.vx, STEP), way(b.vy, STEP), margin};
    });
    for (uint32_t left = moving; left; left &= left - 1) {
        const int i = std::countr_zero(left);
        if (!boxes[i].inside()) return false;
        for (int j = 0; j < BALLS; ++j)
            if (j != i && boxes[i].meets(boxes[j])) return false;
    }
    return true;
}

bool Physics::step(Contacts& contacts) {
    if (isCalm()) {
        eachOf(moving, [this](int i) {
            Ball& b = balls[i];
            rub(b, cloth, STEP / 2);
            b.x += way(b.vx, STEP);
            b.y += way(b.vy, STEP);
            rub(b, cloth, STEP / 2);
        });
    } else {
        for (int i = 0; i < PARTS; ++i) Stretch(*this, contacts, STEP / PARTS).run();
    }
    eachOf(moving, [this](int i) {
        if (!balls[i].moves()) moving &= ~(1u << i);
        eachOf(touching[i], [&](int j) {
            const int64_t dx = balls[i].x - balls[j].x, dy = balls[i].y - balls[j].y,
                          gap = 2 * cloth.radius + CLEAR;
            if (dx * dx + dy * dy <= gap * gap) return;
            touching[i] &= ~(1u << j);
            touching[j] &= ~(1u << i);
        });
        if (leaning[i] == 0) return;
        const Edge& e = EDGES[leaning[i] - 1];
        if (dot(balls[i].x - e.x1, balls[i].y - e.y1, e.nx(), e.ny()) > cloth.radius + CLEAR) leaning[i] = 0;
    });
    if (moving == 0) settle();
    return moving != 0;
}

Sight Physics::sight(int ax, int ay) const {
    const Ball& cue = balls[0];
    const auto places = [](int32_t v) { return (v + 128) >> 8; };
    const auto directions = [](int32_t v) { return (v + (1 << 13)) >> 14; };
    const Heading aim = headingOf(ax, ay);
    Sight seen{places(cue.x), places(cue.y), 0, 0, -1, 0, 0};
    if (aim.length == 0) return seen;

    const Way path{cue.x, cue.y, aim.x, aim.y};
    int32_t nearest = NEVER, nx = 0, ny = 0;
    const auto meets = [&](int32_t distance, int ball) {
        if (distance >= nearest) return false;
        nearest = distance;
        seen.id = ball;
        return true;
    };
    eachOf(~off & 0xfffe,
           [&](int i) { meets(wayToPoint(path, balls[i].x, balls[i].y, 2 * cloth.radius), i); });
    for (const Edge& e : EDGES) {
        if (meets(wayToEdge(path, e, cloth.radius), -1)) nx = e.nx(), ny = e.ny();
        for (const auto& [x, y] : {std::pair{e.x1, e.y1}, std::pair{e.x2, e.y2}}) {
            const int32_t distance = wayToPoint(path, x, y, cloth.radius);
            if (!meets(distance, -1)) continue;
            const Heading n = headingOf(cue.x + part(distance, aim.x) - x, cue.y + part(distance, aim.y) - y);
            nx = n.x, ny = n.y;
        }
    }
    for (const Pocket& p : HOLES)
        if (meets(wayToPoint(path, p.x, p.y, p.radius), -1)) nx = ny = 0;
    if (nearest == NEVER) return seen;

    const int32_t x = cue.x + part(nearest, aim.x), y = cue.y + part(nearest, aim.y);
    seen.cx = places(x);
    seen.cy = places(y);
    if (seen.id >= 0) {
        const Heading line = headingOf(balls[seen.id].x - x, balls[seen.id].y - y);
        seen.tvx = directions(line.x);
        seen.tvy = directions(line.y);
        nx = line.x, ny = line.y;
    }
    // A ball gives away all of its speed along the line to the other; a cushion turns it round.
    const int32_t across = dot(aim.x, aim.y, nx, ny);
    const int32_t lost = seen.id >= 0 ? across : across + part(across, cloth.cushion);
    const Heading after = headingOf(aim.x - part(lost, nx), aim.y - part(lost, ny));
    if (after.length > UNIT / 1000) {
        seen.cvx = directions(after.x);
        seen.cvy = directions(after.y);
    }
    return seen;
}

} // namespace pool
