/*
 * Turns the plain text of a level into a Level, line by line. The first word of a line picks the
 * reader for the rest: ball lines fill the table, a shot line opens a shot, and the other lines
 * add to the last shot opened. The readers answer false at the first thing they can't take, which
 * ends the reading with that line told on stderr.
 */
#include "tools/solver/level.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <sstream>
#include <string>

using namespace pool;

namespace {
int places(double pixels) {
    return static_cast<int>(std::ceil(pixels / 480 * ONE));
}
// The whole word must be the number: "3x" stops strtol early. Empty text would pass that test, so
// it is asked for by itself. The range is checked on the long, not on the narrowed int.
bool readNumber(const std::string& text, int most, int& number) {
    char* end = nullptr;
    const long value = std::strtol(text.c_str(), &end, 10);
    number = static_cast<int>(value);
    return !text.empty() && *end == 0 && value >= 0 && value <= most;
}

bool readContact(const std::string& word, Contact& contact) {
    const size_t sign = word.find_first_of("-|>");
    if (sign == std::string::npos) return false;
    // Indexed by the contact's kind, so the limits must stand in the order ball, cushion, pocket.
    // "0|4" gives a 0, kind cushion and b 4, which is within 17; "3>*" leaves b at any.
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

bool readContacts(std::istream& words, Contacts& contacts) {
    for (std::string word; words >> word;)
        if (!readContact(word, contacts.emplace_back())) return false;
    words.clear();
    return true;
}

bool readSpin(std::istream& words, Wish& wish) {
    constexpr const char* sides[] = {"any", "top", "back", "left", "right"};
    std::string side = "any";
    if (std::isalpha((words >> std::ws).peek())) words >> side;
    const auto found = std::find(std::begin(sides), std::end(sides), side);
    // The place in the list is taken as the enum's value, so the two must keep the same order. An
    // unknown word gives the place past the end, which the next line refuses.
    wish.side = static_cast<Wish::Side>(found - std::begin(sides));
    return found != std::end(sides) && words >> wish.mostSpin && wish.mostSpin >= 0 && wish.mostSpin <= 1;
}

bool readCondition(const std::string& what, std::istream& words, Wish& wish) {
    if (what == "also") return readContacts(words, wish.also);
    if (what == "rest" || what == "leave") {
        Wish::Rest rest{};
        double radius;
        if (!readBall(words, rest.ball, rest.middle) || !(words >> radius) || !(radius > 0 && radius < 1000))
            return false;
        // Rounding up keeps a tiny radius from becoming 0.
        rest.radius = places(radius);
        rest.isOutside = what == "leave";
        wish.rests.push_back(rest);
        return true;
    }
    if (what == "power") {
        double least, most;
        if (!(words >> least >> most) || !(least >= 0 && most >= least && most > 0 && most <= 99))
            return false;
        // Power 0 is lifted to 0.1, so "power 0 70" becomes about 0.001 to 0.707.
        wish.leastForce = std::max(least, 0.1) / 99;
        wish.mostForce = most / 99;
        return true;
    }
    return what == "spin" && readSpin(words, wish);
}

bool readStroke(std::istream& words, Hit& hit) {
    return static_cast<bool>(words >> hit.force >> hit.ax >> hit.ay >> hit.sx >> hit.sy);
}

bool readLine(const std::string& what, std::istream& words, Level& level) {
    if (what == "ball") {
        int ball;
        Spot spot;
        if (!readBall(words, ball, spot)) return false;
        level.spots[2 * ball] = spot.x;
        level.spots[2 * ball + 1] = spot.y;
        // A set bit means off the table: ball 3 turns 0xffff into 0xfff7.
        level.off &= ~(1u << ball);
        return true;
    }
    if (what == "shot") return readContacts(words, level.shots.emplace_back().wish.course);
    if (level.shots.empty()) return false;
    if (what == "stroke") return readStroke(words, level.shots.back().stroke.emplace());
    return readCondition(what, words, level.shots.back().wish);
}
} // namespace

bool read(std::istream& in, Level& level) {
    int number = 0;
    for (std::string line; std::getline(in, line);) {
        ++number;
        std::istringstream words(line.substr(0, line.find('#')));
        std::string what, more;
        if (!(words >> what)) continue;
        // Words left over after a line that was understood make it unreadable too.
        if (readLine(what, words, level) && !(words >> more)) continue;
        std::fprintf(stderr, "line %d can't be read: %s\n", number, line.c_str());
        return false;
    }
    return true;
}
