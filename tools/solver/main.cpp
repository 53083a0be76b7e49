#include "pool/ai_solver.h"

#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <iostream>
#include <random>
#include <sstream>

using namespace pool;

namespace {

constexpr const char* help = R"(solver [--strokes N] [--seed N] [FILE]

Finds aim, force and spin for what shall happen on a table. Reads a plain text, from FILE or standard input:

    ball 0 -216 0          ball 0, the cue ball, lies there: table pixels from the middle, x along the table,
    ball 3 250 60          y towards pocket 0. Balls without a line are off the table.

    shot 0-3 3>2 0|4       a shot in which, in this order, whatever happens between,
                               0-3  the cue ball meets ball 3
                               3>2  ball 3 falls into pocket 2
                               0|4  the cue ball meets cushion 4
                           A star stands for any: 3>* is any pocket. No other ball falls.
    rest 0 100 -50 60      ball 0 ends within 60 pixels of that spot (any ball, any number of lines)
    power 20 70            not softer nor harder, on the power bar's scale from 0 to 99
    spin 0.5               no more spin than this part of the most; 0: none

    shot 0-8 8>0           the next shot of the same level, from where the best stroke has left the balls

Pockets: 0 top middle, 1 bottom middle, 2 top right, 3 bottom right, 4 bottom left, 5 top left.
Cushions: 0 top left, 1 left, 2 bottom left, 3 bottom right, 4 right, 5 top right; 6 to 17 their jaws.
A # begins a comment.

For each shot it writes up to five strokes, the steadiest first:

    steady  how many in a hundred strokes of a careful hand, slightly off in aim and force, do it too
    power   on the power bar's scale, and force, which the physics and the level records take
    x y     the aim, and sx sy the spin, as the physics and the level records take them

and for the best of them what happens, and where the balls run, corner by corner, and end.

    --strokes N   how many strokes to look at: 20000 unless told, more for tricks
    --seed N      another chance; the same seed finds the same strokes

Ends with 1 when a shot has no solution (the nearest miss is shown), with 2 when the text can't be read.
)";

struct Level {
    std::vector<int> spots = std::vector<int>(2 * BALLS);
    unsigned off = 0xffff;
    std::vector<Wish> shots;
};

int places(double pixels) {
    return static_cast<int>(std::ceil(pixels / 480 * ONE));
}
double pixelsOf(double place) {
    return place * 480 / ONE;
}

bool readNumber(const std::string& text, int most, int& number) {
    char* end = nullptr;
    const long value = std::strtol(text.c_str(), &end, 10);
    number = static_cast<int>(value);
    return !text.empty() && *end == 0 && value >= 0 && value <= most;
}

bool readContact(const std::string& word, Contact& contact) {
    const size_t sign = word.find_first_of("-|>");
    if (sign == std::string::npos) return false;
    constexpr int most[] = {BALLS - 1, 17, POCKETS - 1};
    contact.kind = word[sign] == '-' ? Contact::ball : word[sign] == '|' ? Contact::cushion : Contact::pocket;
    const std::string other = word.substr(sign + 1);
    if (!readNumber(word.substr(0, sign), BALLS - 1, contact.a)) return false;
    contact.b = Wish::any;
    return other == "*" || readNumber(other, most[contact.kind], contact.b);
}

bool readBall(std::istream& words, int& ball, Spot& spot) {
    double x, y;
    if (!(words >> ball >> x >> y) || ball < 0 || ball >= BALLS || std::abs(x) > 480 || std::abs(y) > 480)
        return false;
    spot = {places(x), places(y)};
    return true;
}

bool readShot(std::istream& words, Wish& wish) {
    for (std::string word; words >> word;)
        if (!readContact(word, wish.course.emplace_back())) return false;
    words.clear();
    return true;
}

bool readCondition(const std::string& what, std::istream& words, Wish& wish) {
    if (what == "rest") {
        Wish::Rest rest{};
        double radius;
        if (!readBall(words, rest.ball, rest.middle) || !(words >> radius) || !(radius > 0 && radius < 1000))
            return false;
        rest.radius = places(radius);
        wish.rests.push_back(rest);
        return true;
    }
    if (what == "power") {
        double least, most;
        if (!(words >> least >> most) || !(least >= 0 && most >= least && most > 0 && most <= 99))
            return false;
        wish.leastForce = std::max(least, 0.1) / 99;
        wish.mostForce = most / 99;
        return true;
    }
    return what == "spin" && words >> wish.mostSpin && wish.mostSpin >= 0 && wish.mostSpin <= 1;
}

bool readLine(const std::string& what, std::istream& words, Level& level) {
    if (what == "ball") {
        int ball;
        Spot spot;
        if (!readBall(words, ball, spot)) return false;
        level.spots[2 * ball] = spot.x;
        level.spots[2 * ball + 1] = spot.y;
        level.off &= ~(1u << ball);
        return true;
    }
    if (what == "shot") return readShot(words, level.shots.emplace_back());
    return !level.shots.empty() && readCondition(what, words, level.shots.back());
}

bool read(std::istream& in, Level& level) {
    int number = 0;
    for (std::string line; std::getline(in, line);) {
        ++number;
        std::istringstream words(line.substr(0, line.find('#')));
        std::string what, more;
        if (!(words >> what)) continue;
        if (readLine(what, words, level) && !(words >> more)) continue;
        std::fprintf(stderr, "line %d can't be read: %s\n", number, line.c_str());
        return false;
    }
    return true;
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
    const unsigned before = table.getMapFlag();
    for (int ball = 0; ball < BALLS; ++ball) mark(ball);
    table.hit(hit);
    Contacts contacts;
    std::printf("  course");
    while (table.isMoving()) {
        table.run(contacts, 1);
        for (const Contact& c : contacts) {
            std::printf(" %d%c%d", c.a, "-|>"[c.kind], c.b);
            mark(c.a);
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

bool solveShot(Physics& table, const Wish& wish, int strokes, const Chance& chance) {
    constexpr size_t most = 5;
    const std::vector<Stroke> found = solve(table, wish, strokes, chance);
    const bool solved = found.front().miss == 0;
    if (!solved) std::printf("  no solution; the nearest miss:\n");
    std::printf("  %6s %6s %6s %7s %7s %7s %7s\n", "steady", "power", "force", "x", "y", "sx", "sy");
    for (size_t i = 0; i < found.size() && i < most; ++i) {
        const Hit& h = found[i].hit;
        std::printf("  %6.0f %6.1f %6d %7d %7d %7d %7d\n", 100 * found[i].steadiness,
                    99.0 * h.force / table.getConstants().HIT_MAX, h.force, h.ax, h.ay, h.sx, h.sy);
    }
    show(table, found.front().hit);
    return solved;
}

int run(std::istream& text, int strokes, uint64_t seed) {
    Level level;
    if (!read(text, level)) return 2;
    Physics table;
    if (level.off & 1 || !table.init(level.spots, level.off)) {
        std::fprintf(
            stderr, "the balls can't lie like that: is there a cue ball, on the bed, and none on another?\n");
        return 2;
    }
    std::mt19937_64 dice(seed);
    for (size_t i = 0; i < level.shots.size(); ++i) {
        std::printf("shot %zu\n", i + 1);
        if (!solveShot(table, level.shots[i], strokes, std::ref(dice))) return 1;
    }
    return 0;
}

} // namespace

int main(int count, char** words) {
    int strokes = 20000;
    uint64_t seed = 1;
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
        } else if (word[0] != '-' && !file) {
            file = words[i];
        } else {
            std::fputs(help, stderr);
            return 2;
        }
    }
    if (!file) return run(std::cin, strokes, seed);
    std::ifstream text(file);
    if (text) return run(text, strokes, seed);
    std::fprintf(stderr, "%s can't be opened\n", file);
    return 2;
}
