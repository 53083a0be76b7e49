// How the program finds its files, texts and letters.
#pragma once

#include "engine/core/value.h"
#include "framework/base/resource_filter.h"

// Made once, after the display: from then on files have their variants for channel and language and their updated copies,
// texts their keys, and letters their faces.
class Resources {
  public:
    Resources();
    ~Resources();
    Resources(const Resources&) = delete;
    Resources& operator=(const Resources&) = delete;

    // Reads the texts of the language again; those on the screen stay as they are.
    void loadStrings();

    ResourceFilter filter;

  private:
    Value strings_;
};
