// A copy of what the view shows. The window forgets each frame once it is seen; here it stays, and only what has changed
// is painted anew.
#pragma once

#include "engine/view/texture.h"

#include <cstdint>

class KeptView {
  public:
    KeptView(int width, int height);
    ~KeptView();
    KeptView(const KeptView&) = delete;
    KeptView& operator=(const KeptView&) = delete;

    // False where the phone can't draw into a picture.
    bool isUsable() const { return buffer_ != 0; }
    bool fits(int width, int height) const { return width == width_ && height == height_; }
    // The graphics context went, and the copy with it.
    void contextLost();

    // All drawing goes into the copy, until `leave`. What is painted first says where the rest may be seen.
    void enter();
    void cutThere();
    void leave();
    const TexturePtr& picture() const { return picture_; }

  private:
    int width_, height_;
    TexturePtr picture_;
    uint32_t buffer_ = 0, depth_ = 0;
    int window_ = 0; // where the frame belongs
};
