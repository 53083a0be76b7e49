/*
 * Turns the two factors of a blend, given as names or as numbers, into enum values by walking one
 * table. Each factor is looked up by itself: "srcAlpha" beside an unknown name gives srcAlpha and
 * one, with one line logged.
 */
#include "engine/view/effects.h"

#include "engine/view/hooks.h"

#include <string>

namespace {
struct Row {
    BlendFactor factor;
    std::string_view name;
    int number;
};
constexpr Row rows[] = {
    {BlendFactor::zero, "zero", 0},
    {BlendFactor::one, "one", 1},
    {BlendFactor::srcColor, "srcColor", 768},
    {BlendFactor::invSrcColor, "invSrcColor", 769},
    {BlendFactor::srcAlpha, "srcAlpha", 770},
    {BlendFactor::invSrcAlpha, "invSrcAlpha", 771},
    {BlendFactor::dstAlpha, "dstAlpha", 772},
    {BlendFactor::invDstAlpha, "invDstAlpha", 773},
    {BlendFactor::dstColor, "dstColor", 774},
    {BlendFactor::invDstColor, "invDstColor", 775},
    {BlendFactor::srcAlphaSat, "srcAlphaSat", 776},
};

BlendFactor byName(std::string_view name) {
    for (const Row& row : rows)
        if (row.name == name) return row.factor;
    // A string_view can't be joined to a literal with +, hence the copy.
    viewHooks().warn("no blend factor: " + std::string(name));
    return BlendFactor::one;
}

BlendFactor byNumber(int number) {
    for (const Row& row : rows)
        if (row.number == number) return row.factor;
    viewHooks().warn("blend func id:" + std::to_string(number) + " not supported yet, setted it to GL_ONE");
    return BlendFactor::one;
}
} // namespace

Blend Blend::named(std::string_view src, std::string_view dst) {
    return {byName(src), byName(dst)};
}
// 770 and 771 give srcAlpha and invSrcAlpha, the same as those two names would.
Blend Blend::numbered(int src, int dst) {
    return {byNumber(src), byNumber(dst)};
}
