// A technique's compiled program.
#pragma once

#include "engine/view/technique.h"

#include <cstdint>
#include <string>

class ShaderProgram {
  public:
    // Logs what the compiler says when the program is broken; it then draws nothing.
    ShaderProgram(const std::string& vertex, const std::string& fragment, int context);

    uint32_t name() const { return name_; }
    int context() const { return context_; } // the graphics context that it belongs to

    // Both while the program is in use.
    void setView(int width, int height);
    // Textures are bound to the units from 1 on. Parameters that the program doesn't read are passed over.
    void setParameters(const Parameters& parameters) const;

  private:
    uint32_t name_ = 0;
    int context_;
    int view_ = -1;
    int width_ = 0, height_ = 0;
};
