// Shader programs of our own, for what plain pictures can't show.
#pragma once

#include "engine/view/effects.h"

#include <array>
#include <memory>
#include <string>
#include <utility>
#include <variant>
#include <vector>

class ShaderProgram;
class Texture;

// One, three or four numbers, a matrix of 4 x 4 numbers row by row (the program sees m * v), a texture, or many
// times four numbers (`uniform vec4 u_all[32]`).
using Parameter = std::variant<float, std::array<float, 3>, std::array<float, 4>, std::array<float, 16>,
                               std::shared_ptr<Texture>, std::vector<std::array<float, 4>>>;
// By the names of the program. Each node has its own.
using Parameters = std::vector<std::pair<std::string, Parameter>>;

// A fragment program and how its colours are blended. It is compiled with the first drawing, and again after
// the graphics context was lost; a program that doesn't compile is logged and draws nothing.
//
//     varying vec2 v_texcoord;         in widths and heights of the texture; may pass 0..1
//     varying vec4 v_color;            the node's colour, multiplied by its alpha
//     uniform sampler2D u_texture0;    the drawn texture
//
// These three and a high float precision are declared already; parameters are declared by the program. The
// result is a colour multiplied by its alpha.
//
// Who draws many different things in one call also gives a vertex program, which may pick from parameters that
// hold something for each. It says where a vertex is with `place()` and may change the two varyings, which have
// been set; those of its own it declares in both programs.
class Technique : public std::enable_shared_from_this<Technique> {
  public:
    explicit Technique(std::string fragment, Blend blend = {}, std::string vertex = {})
        : fragment_(std::move(fragment)), vertex_(std::move(vertex)), blend_(blend) {}
    Technique(const Technique&) = delete;
    Technique& operator=(const Technique&) = delete;

    const Blend& blend() const { return blend_; }

  private:
    friend class Painter;

    std::string fragment_, vertex_;
    Blend blend_;
    std::shared_ptr<ShaderProgram> program_; // compiled for one graphics context
};
using TechniquePtr = std::shared_ptr<Technique>;
