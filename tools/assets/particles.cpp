/*
 * Writes the settings of a particle emitter as the text of an XML property list. check first
 * refuses fields that neither table knows, then put appends one key and number at a time to the
 * list. Simple pairs of value and stray go through the table of spreads; what needs a calculation
 * or a condition is written by itself.
 */
#include "tools/assets/particles.h"

#include "tools/assets/fault.h"

#include <array>
#include <cstdio>
#include <string_view>

namespace {
// Emitters measure sizes against the next power of two above the picture's width: 128 for our pictures of 64.
constexpr double sizeUnit = 2;

// A field of two numbers, the value and how far it may stray. The default is for the first;
// without a second the stray is 0.
struct Spread {
    std::string_view field;
    const char *value, *stray;
    double otherwise;
};
constexpr auto spreads = std::to_array<Spread>({
    {"life", "particleLifespan", "particleLifespanVariance", 1},
    {"angle", "angle", "angleVariance", 90},
    {"speed", "speed", "speedVariance", 0},
    {"spread", "sourcePositionVariancex", "sourcePositionVariancey", 0},
    {"turn", "rotatePerSecond", "rotatePerSecondVariance", 0},
});
// A field that is read below but stands in neither table would be refused by check. Some names
// here, such as sound, are let through without being read.
constexpr auto others = std::to_array<std::string_view>(
    {"many", "seconds", "fall", "size", "spin", "alpha", "light", "sound", "picture", "radius", "list"});

void check(const Value& effect) {
    for (const auto& [key, _] : effect.table()->fields()) {
        bool known = false;
        for (const Spread& one : spreads) known |= one.field == key.text();
        for (const std::string_view one : others) known |= one == key.text();
        if (!known) throw Fault("particles have no " + key.text(), key.text());
    }
}
} // namespace

std::string particleList(const Value& effect) {
    check(effect);
    std::string list = R"(<?xml version="1.0" encoding="UTF-8"?>
<!DOCTYPE plist PUBLIC "-//Apple//DTD PLIST 1.0//EN" "http://www.apple.com/DTDs/PropertyList-1.0.dtd">
<plist version="1.0"><dict>
)";
    const auto put = [&list](const char* key, double value) {
        char line[120];
        std::snprintf(line, sizeof line, "<key>%s</key><real>%.6g</real>\n", key, value);
        list += line;
    };
    // Emitters give off maxParticles in the time that one lives; a burst has only its own time for all of
    // them.
    const double seconds = effect["seconds"].number(-1), life = effect["life"][1].number(1);
    // 30 particles that live 1 second, in a burst of 0.5, need a maximum of 60: at 60 a second,
    // half a second gives off 30. Without a positive duration the number stays as it is.
    put("maxParticles", effect["many"].number(30) * (seconds > 0 ? life / seconds : 1));
    put("duration", seconds);
    for (const Spread& one : spreads) {
        const Value& both = effect[one.field];
        put(one.value, both[1].number(one.otherwise));
        put(one.stray, both[2].number());
    }
    // The source counts the fall downwards, the emitter upwards.
    put("gravityy", -effect["fall"].number());
    const Value &size = effect["size"], &alpha = effect["alpha"], &spin = effect["spin"],
                &radius = effect["radius"];
    // The default of 32 is written as 64, and the line below lets it stray by a fifth, 12.8.
    put("startParticleSize", size[1].number(32) * sizeUnit);
    put("startParticleSizeVariance", size[1].number(32) * sizeUnit / 5);
    put("finishParticleSize", size[2].number(32) * sizeUnit);
    // 180 degrees to either side let a spinning particle start at any angle.
    put("rotationStartVariance", spin.isTable() ? 180 : 0);
    put("rotationEnd", spin[1].number());
    put("rotationEndVariance", spin[2].number());
    if (radius.isTable()) {
        // They come in from a ring.
        put("emitterType", 1);
        put("maxRadius", radius[1].number());
        put("minRadius", radius[2].number());
    }
    // Colours are multiplied by their alpha.
    for (const char* channel : {"Red", "Green", "Blue", "Alpha"}) {
        // All four channels get the same number, which makes white at that alpha: 0.5 is written
        // as 0.5 for each.
        put((std::string("startColor") + channel).c_str(), alpha[1].number(1));
        put((std::string("finishColor") + channel).c_str(), alpha[2].number(1));
    }
    put("blendFuncSource", 1);
    put("blendFuncDestination", effect["light"].truth() ? 1 : 771);
    return list + "</dict></plist>\n";
}
