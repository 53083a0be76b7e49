// Draws a shot: where each ball ran, and what it met.
//
//   shot break 100 0.5 7               a racked table: hundredths of a full power bar, aim in degrees, rack
//   shot 60 30 0 -0.5 -216,0 120,80    power, aim, side, back spin, then balls 0, 1 ... in table pixels
//
// writes an SVG to standard output and the contacts to standard error.
#include "pool/bed.h"
#include "pool/physics.h"
#include "pool/rules.h"

#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <random>
#include <string>

using namespace pool;

namespace {

constexpr const char* colours[BALLS] = {"#fff",    "#f5c518", "#2a62c9", "#d8322f", "#6b3fa0", "#f07c1f",
                                        "#1f8f4e", "#8c2f2b", "#111",    "#f5c518", "#2a62c9", "#d8322f",
                                        "#6b3fa0", "#f07c1f", "#1f8f4e", "#8c2f2b"};

int places(double pixels) {
    return static_cast<int>(std::ceil(pixels / 480 * ONE));
}

double pixelsOf(double place) {
    return place * 480 / ONE;
}

void drawTable() {
    std::printf(
        "<svg xmlns='http://www.w3.org/2000/svg' width='1440' height='780' viewBox='-480 -260 960 520'>\n"
        "<rect x='-480' y='-260' width='960' height='520' fill='#5b3a21'/>\n"
        "<g transform='scale(1,-1)'><rect x='-432' y='-216' width='864' height='432' fill='#1d7f74'/>\n");
    const auto inner = [](int32_t v) { return v * 480.0 / (1 << 24); };
    for (const Pocket& p : HOLES)
        std::printf("<circle cx='%.1f' cy='%.1f' r='%.1f'/>\n", inner(p.x), inner(p.y), inner(p.radius));
    for (const Edge& e : EDGES)
        std::printf("<line x1='%.1f' y1='%.1f' x2='%.1f' y2='%.1f' stroke='#0c3f3a' stroke-width='2'/>\n",
                    inner(e.x1), inner(e.y1), inner(e.x2), inner(e.y2));
}

void drawBall(int ball, const Position& at, double opacity) {
    std::printf(
        "<circle cx='%.2f' cy='%.2f' r='13' fill='%s' stroke='#000' stroke-width='.5' opacity='%.2f'/>\n",
        pixelsOf(at.x), pixelsOf(at.y), colours[ball], opacity);
}

void play(Physics& table) {
    drawTable();
    std::array<std::string, BALLS> paths;
    const auto mark = [&](int ball) {
        const Position at = table.getPosition(ball);
        char text[40];
        std::snprintf(text, sizeof text, "%.2f,%.2f ", pixelsOf(at.x), pixelsOf(at.y));
        paths[ball] += text;
    };
    for (int i = 0; i < BALLS; ++i)
        if (table.isOnTable(i)) drawBall(i, table.getPosition(i), 0.35), mark(i);
    Contacts contacts;
    int steps = 0;
    for (; table.update(contacts); ++steps) {
        for (int i = 0; i < BALLS; ++i)
            if (!paths[i].empty()) mark(i);
        constexpr const char* kinds[] = {"ball", "cushion", "pocket"};
        for (const Contact& c : contacts)
            std::fprintf(stderr, "%5.2f s  ball %2d  %-7s %2d  %4.0f px/s\n", steps / 60.0, c.a,
                         kinds[c.kind], c.b, pixelsOf(c.speed));
    }
    for (int i = 0; i < BALLS; ++i)
        if (!paths[i].empty())
            std::printf("<polyline points='%s' fill='none' stroke='%s' stroke-width='1.5'/>\n",
                        paths[i].c_str(), colours[i]);
    for (int i = 0; i < BALLS; ++i)
        if (table.isOnTable(i)) drawBall(i, table.getPosition(i), 1);
    std::printf("</g></svg>\n");
    std::fprintf(stderr, "%5.2f s  at rest\n", steps / 60.0);
}

} // namespace

int main(int count, char** words) {
    const bool breaks = count > 2 && std::strcmp(words[1], "break") == 0;
    if (!breaks && count < 6) return std::fprintf(stderr, "see tools/shot/main.cpp\n"), 2;
    const auto number = [&](int i) { return i < count ? std::atof(words[i]) : 0.0; };
    std::vector<int> spots;
    if (breaks)
        for (const int place : rack(std::mt19937_64(static_cast<unsigned>(number(4)))))
            spots.push_back(place);
    for (int i = 5; i < count && !breaks; ++i) {
        char* comma = nullptr;
        spots.push_back(places(std::strtod(words[i], &comma)));
        spots.push_back(places(*comma ? std::strtod(comma + 1, nullptr) : 0));
    }
    const int force = static_cast<int>(number(breaks ? 2 : 1) * T_PHYSICS.HIT_MAX / 100);
    const double angle = number(breaks ? 3 : 2) * std::acos(-1.0) / 180;

    Physics table;
    if (!table.init(spots)) return std::fprintf(stderr, "the balls can't lie there\n"), 1;
    if (!table.hit(force, static_cast<int>(std::cos(angle) * ONE), static_cast<int>(std::sin(angle) * ONE),
                   breaks ? 0 : static_cast<int>(number(3) * ONE),
                   breaks ? 0 : static_cast<int>(number(4) * ONE)))
        return std::fprintf(stderr, "no such stroke\n"), 1;
    play(table);
}
