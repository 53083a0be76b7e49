/*
 * Reads motions written as words and turns them into timelines of frames. timelinesOf makes one
 * timeline for each field of the table, frames goes through its words in order, and keyOf takes a
 * single key apart. An easing word changes the key before it, so it shapes the way from there to
 * the next key. Whatever can't be read is thrown as a fault with the word that caused it.
 */
#include "tools/assets/motion.h"

#include "tools/assets/fault.h"

#include <sstream>
#include <string>
#include <utility>

namespace {
struct Easing {
    const char* word;
    int code;
};
// Between two keys nothing said is a straight line; "hold" keeps the value until the next key.
constexpr Easing easings[] = {{"in", 4},      {"out", 5},   {"inout", 3},  {"fastin", 7},    {"fastout", 8},
                              {"backin", 25}, {"back", 26}, {"swing", 27}, {"bouncein", 28}, {"bounce", 29}};

struct Key {
    int frame = 0;
    double first = 0, second = 0;
    bool two = false;
};

Key keyOf(const std::string& word) {
    Key key;
    char colon = 0, comma = 0;
    std::istringstream text(word);
    if (!(text >> key.frame >> colon >> key.first) || colon != ':')
        throw Fault("a motion is made of frame:value and easing words, not " + word, word);
    // Nothing left to read means a single value. "0:10,-20" gives frame 0, first 10, second -20
    // and sets two.
    if (text >> comma) {
        if (comma != ',' || !(text >> key.second)) throw Fault("two values are written 1,2", word);
        key.two = true;
    }
    return key;
}

Value frames(const std::string& motion, const std::string& property, Extent scale) {
    const Value list = Value::list();
    // One below the lowest frame, so that a motion may begin at 0. Equal frames are refused like
    // falling ones.
    int before = -1;
    std::istringstream words(motion);
    for (std::string word; words >> word;) {
        // A digit at the front tells a key from an easing word. The cast is needed because isdigit
        // is undefined for negative chars.
        if (std::isdigit(static_cast<unsigned char>(word[0]))) {
            const Key key = keyOf(word);
            if (key.frame <= before) throw Fault("the frames of a motion must grow", word);
            before = key.frame;
            // Each key starts out as a straight line to the next; a word that follows may change
            // that.
            const Value frame = Value::of(
                {{"FrameIndex", key.frame}, {"Tween", true}, {"EasingData", Value::of({{"Type", 0}})}});
            if (property == "show") {
                frame.set("Value", key.first != 0);
                frame.set("Tween", false);
            } else if (property == "alpha") {
                frame.set("Value", key.first * 255);
            } else {
                // A single value counts for both directions, so a scale of "0:2" doubles width and
                // height. Sources count y downwards, records upwards, hence the turned sign:
                // "0:10,-20" as xy gives X 10 and Y 20.
                double x = key.first, y = key.two ? key.second : key.first;
                if (property == "x")
                    y = 0;
                else if (property == "y")
                    x = 0, y = -key.first;
                else if (property == "xy")
                    y = -y;
                else if (property == "scale")
                    x *= scale.width, y *= scale.height;
                frame.set("X", x);
                frame.set("Y", y);
            }
            list.add(frame);
            continue;
        }
        if (!list.size()) throw Fault("a motion begins with a key", word);
        // Indices begin at 1, so the size is the index of the last key. Setting a field here
        // changes the frame within the list.
        const Value& last = list[list.size()];
        if (word == "hold") {
            last.set("Tween", false);
            continue;
        }
        bool known = false;
        for (const Easing& easing : easings) {
            if (word != easing.word) continue;
            last["EasingData"].set("Type", easing.code);
            known = true;
        }
        if (!known) throw Fault("there is no easing " + word, word);
    }
    if (!list.size()) throw Fault("a motion without a key", property);
    return list;
}
} // namespace

std::vector<Value> timelinesOf(const Value& move, int tag, Extent scale) {
    std::vector<Value> lines;
    bool hasPlace = false;
    for (const auto& [key, motion] : move.table()->fields()) {
        const std::string& name = key.text();
        const char* const property = name == "x" || name == "y" || name == "xy" ? "Position"
                                     : name == "scale"                          ? "Scale"
                                     : name == "alpha"                          ? "Alpha"
                                     : name == "turn"                           ? "RotationSkew"
                                     : name == "show"                           ? "VisibleForFrame"
                                                                                : nullptr;
        if (!property) throw Fault("nothing moves by " + name, name);
        // x, y and xy all write Position, and a node gets one such timeline. The string is there
        // to compare the characters, not the pointers; exchange runs only for a place and reports
        // whether one came before.
        if (property == std::string("Position") && std::exchange(hasPlace, true))
            throw Fault("a place moves by one of x, y and xy", name);
        // frames gets the source's word, not the property, because x, y and xy treat their values
        // differently.
        lines.push_back(Value::of(
            {{"ActionTag", tag}, {"Property", property}, {"Frames", frames(motion.text(), name, scale)}}));
    }
    return lines;
}
