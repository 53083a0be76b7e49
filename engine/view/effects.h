// How pixels are mixed and pictures are sampled.
#pragma once

#include <cstdint>
#include <string_view>

enum class BlendFactor : uint8_t {
    zero,
    one,
    srcColor,
    invSrcColor,
    srcAlpha,
    invSrcAlpha,
    dstAlpha,
    invDstAlpha,
    dstColor,
    invDstColor,
    srcAlphaSat,
};

// Colours arrive multiplied by their alpha: one + invSrcAlpha lays a picture over what is there, one + one
// adds light. A source factor of srcAlpha therefore does the same as one.
struct Blend {
    BlendFactor src = BlendFactor::one;
    BlendFactor dst = BlendFactor::invSrcAlpha;

    // Factors by the names above, as layouts write them. A name that is none is logged and counts as "one".
    static Blend named(std::string_view src, std::string_view dst);
    // Factors by their OpenGL numbers, as particle descriptions write them; others are logged and count as 1.
    static Blend numbered(int src, int dst);

    bool operator==(const Blend&) const = default;
};

// Textures are sampled smoothly and end at their edges, if a node doesn't say otherwise. `repeat` needs a
// texture with sides that are powers of two, and mipmaps one that was loaded with them.
struct Sampler {
    bool linear = true;
    bool mipmap = false;
    bool repeatX = false;
    bool repeatY = false;

    bool operator==(const Sampler&) const = default;
};
