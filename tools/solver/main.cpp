/*
 * Reads a level, sets up one table and looks for strokes shot by shot. A stroke already given is
 * tried first, and a search follows when it doesn't do; the best stroke is measured for its room
 * and then played on the table itself. That leaves the balls where the next shot begins, so the
 * shots have to be solved in their order, and the first without a solution ends the run with 1.
 */
#include "tools/solver/level.h"

#include <array>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <functional>
#include <iostream>
#include <numbers>
#include <random>
#include <string>

using namespace pool;

namespace {

constexpr const char* help = R"(solver [--strokes N] [--seed N] [--hand N] [FILE]

Finds aim, force and spin for what shall happen on a table. Reads a plain text, from FILE or standard input:

    ball 0 -216 0          ball 0, the cue ball, lies there: table pixels from the middle, x along the table,
    ball 3 250 60          y towards pocket 0. Balls without a line are off the table.

    shot 0-3 3>2 0|4       a shot in which, in this order, whatever happens between,
                               0-3  the cue ball meets ball 3
                               3>2  ball 3 falls into pocket 2
                               0|4  the cue ball meets cushion 4
                           A star stands for any: 3>* is any pocket. No other ball falls.
    also 4>0 5>*           this too, at any time and in any order
    rest 0 100 -50 60      ball 0 ends within 60 pixels of that spot (any ball, any number of lines)
    leave 2 -40 10 71      ball 2 ends further than that from that spot
    power 20 70            not softer nor harder, on the power bar's scale from 0 to 99
    spin 0.5               no more spin than this part of the most; 0: none
    spin back 0.8          the same, with some spin of that side: top, back, left or right
    stroke 10592 52999 38549 0 0
                           force, aim and spin as the records have them: if that does it, nothing else is looked for

    shot 0-8 8>0           the next shot of the same level, from where the best stroke has left the balls

Pockets: 0 top middle, 1 bottom middle, 2 top right, 3 bottom right, 4 bottom left, 5 top left.
Cushions: 0 top left, 1 left, 2 bottom left, 3 bottom right, 4 right, 5 top right; 6 to 17 their jaws.
A # begins a comment.

For each shot it writes up to five strokes, the steadiest first:

    steady  how many in a hundred strokes of a careful hand, slightly off in aim and force, do it too
    power   on the power bar's scale, and force, which the physics and the level records take
    x y     the aim, and sx sy the spin, as the physics and the level records take them

and for the best of them by how many degrees its aim, and by how many points its power may be off; what happens; and
where the balls run, corner by corner, and end. tools/solver/levels.py does this for the master road's levels.

    --strokes N   how many strokes to look at: 20000 unless told, more for tricks
    --seed N      another chance; the same seed finds the same strokes
    --hand N      a hand that is so many times less careful: what is steady for it forgives more

Ends with 1 when a shot has no solution (the nearest miss is shown), with 2 when the text can't be read.
)";

double pixelsOf(double place) {
    return place * 480 / ONE;
}

// By how much a stroke may be off and still do it: the middle of both ways.
double roomOf(const Physics& table, const Wish& wish, double step, double most,
              const std::function<Hit(double)>& off) {
    double sum = 0;
    // Counts whole steps up to the first miss, so a good stretch beyond a gap doesn't count. With
    // a step of 0.02, 10 good steps one way and 30 the other give 0.2 and 0.6, and 0.4 comes back.
    // The stroke itself isn't tried here.
    for (const double way : {-step, step}) {
        int steps = 0;
        while (steps * step < most && missOf(table, wish, off((steps + 1) * way)) == 0) ++steps;
        sum += steps * step;
    }
    return sum / 2;
}

// An aim has to make the same balls meet and fall; a power has to bring them near their rests, too.
void showRoom(const Physics& table, const Wish& wish, const Hit& hit) {
    const double aim = std::atan2(hit.ay, hit.ax);
    // The aim is made anew from the angle, so it gets the length ONE, whatever length the old one
    // had.
    const auto turned = [&](double degrees) {
        Hit other = hit;
        const double to = aim + degrees * std::numbers::pi / 180;
        other.ax = static_cast<int>(std::lround(std::cos(to) * ONE));
        other.ay = static_cast<int>(std::lround(std::sin(to) * ONE));
        return other;
    };
    const auto harder = [&](double points) {
        Hit other = hit;
        other.force += static_cast<int>(points * table.getConstants().HIT_MAX / 99);
        return other;
    };
    // Starts from a fresh wish: the order, the cushions and the shot's own limits on power and
    // spin aren't carried over. What has to meet and what has to fall is gathered in `also`.
    Wish same;
    for (const Contacts* wanted : {&wish.course, &wish.also})
        for (const Contact& contact : *wanted)
            if (contact.kind != Contact::cushion) same.also.push_back(contact);
    Wish near = same;
    near.rests = wish.rests;
    // Twice the radius for a ball that shall come near: 60 becomes 120. For one that shall stay
    // away a greater radius would ask for more, so it is kept.
    for (Wish::Rest& rest : near.rests) rest.radius *= rest.isOutside ? 1 : 2;
    std::printf("  room   aim %.2f power %.0f\n", roomOf(table, same, 0.02, 3, turned),
                roomOf(table, near, 1, 45, harder));
}

// Plays the stroke on the table and tells what came of it.
void show(Physics& table, const Hit& hit) {
    std::array<std::string, BALLS> ways;
    const auto mark = [&](int ball) {
        const Position p = table.getPosition(ball);
        char text[40];
        std::snprintf(text, sizeof text, " %.0f,%.0f", pixelsOf(p.x), pixelsOf(p.y));
        ways[ball] += text;
    };
    // Taken before the stroke, so that a ball which falls during it is still listed, while those
    // off the table from the start are not.
    const unsigned before = table.getMapFlag();
    for (int ball = 0; ball < BALLS; ++ball) mark(ball);
    table.hit(hit);
    Contacts contacts;
    std::printf("  course");
    while (table.isMoving()) {
        // Runs piece by piece, because the positions are read between the runs: a corner is where
        // the ball lies after the piece in which it met something.
        table.run(contacts, 1);
        for (const Contact& c : contacts) {
            // The signs stand in the order of the kinds, the same that readContact relies on.
            std::printf(" %d%c%d", c.a, "-|>"[c.kind], c.b);
            mark(c.a);
            // For a cushion or a pocket, b is no ball number and must not index `ways`.
            if (c.kind == Contact::ball) mark(c.b);
        }
    }
    std::printf("\n");
    for (int ball = 0; ball < BALLS; ++ball) {
        if (before >> ball & 1) continue;
        if (table.isOnTable(ball)) mark(ball);
        std::printf("  ball %-2d%s\n", ball, ways[ball].c_str());
    }
}

bool solveShot(Physics& table, const Level::Shot& shot, int strokes, const Chance& chance) {
    constexpr size_t most = 5;
    const Wish& wish = shot.wish;
    // A given stroke that does it becomes the whole list, so its steadiness is set, not measured.
    const bool isKnown = shot.stroke && missOf(table, wish, *shot.stroke) == 0;
    if (isKnown) std::printf("  known\n");
    const std::vector<Stroke> found =
        isKnown ? std::vector<Stroke>{{*shot.stroke, 1, 0}} : solve(table, wish, strokes, chance);
    // Counts on solve giving at least one stroke, even when none does it.
    const bool solved = found.front().miss == 0;
    if (!solved) std::printf("  no solution; the nearest miss:\n");
    std::printf("  %6s %6s %6s %7s %7s %7s %7s\n", "steady", "power", "force", "x", "y", "sx", "sy");
    for (size_t i = 0; i < found.size() && i < most; ++i) {
        const Hit& h = found[i].hit;
        std::printf("  %6.0f %6.1f %6d %7d %7d %7d %7d\n", 100 * found[i].steadiness,
                    99.0 * h.force / table.getConstants().HIT_MAX, h.force, h.ax, h.ay, h.sx, h.sy);
    }
    // First the room, then the play: show moves the balls, and the room has to be measured from
    // where they lay before.
    showRoom(table, wish, found.front().hit);
    show(table, found.front().hit);
    return solved;
}

int run(std::istream& text, int strokes, uint64_t seed, double hand) {
    Level level;
    if (!read(text, level)) return 2;
    Physics table;
    // Bit 0 is the cue ball; without it the table isn't even set up.
    if (level.off & 1 || !table.init(level.spots, level.off)) {
        std::fprintf(
            stderr, "the balls can't lie like that: is there a cue ball, on the bed, and none on another?\n");
        return 2;
    }
    // One generator goes through all shots, handed on by reference so that its state moves on.
    // What a shot finds thus depends on the searches before it as well as on the seed.
    std::mt19937_64 dice(seed);
    for (size_t i = 0; i < level.shots.size(); ++i) {
        std::printf("shot %zu\n", i + 1);
        level.shots[i].wish.hand = hand;
        if (!solveShot(table, level.shots[i], strokes, std::ref(dice))) return 1;
    }
    return 0;
}

} // namespace

int main(int count, char** words) {
    int strokes = 20000;
    uint64_t seed = 1;
    double hand = 1;
    const char* file = nullptr;
    for (int i = 1; i < count; ++i) {
        const std::string_view word = words[i];
        if (word == "--help" || word == "-h") {
            std::fputs(help, stdout);
            return 0;
        }
        if (word == "--strokes" && i + 1 < count) {
            strokes = std::atoi(words[++i]);
        } else if (word == "--seed" && i + 1 < count) {
            seed = std::strtoull(words[++i], nullptr, 10);
        } else if (word == "--hand" && i + 1 < count) {
            hand = std::atof(words[++i]);
        } else if (word[0] != '-' && !file) {
            file = words[i];
        } else {
            // Reached by an unknown option, a second file name, or an option that is the last word
            // and so lacks its value.
            std::fputs(help, stderr);
            return 2;
        }
    }
    if (!file) return run(std::cin, strokes, seed, hand);
    std::ifstream text(file);
    if (text) return run(text, strokes, seed, hand);
    std::fprintf(stderr, "%s can't be opened\n", file);
    return 2;
}
