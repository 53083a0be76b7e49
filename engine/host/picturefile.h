// Pictures as files.
#pragma once

#include <string>

struct Picture;

// PNG bytes without transparency, fit to be shared or looked at. Empty for an empty picture.
std::string encodePng(const Picture& picture);
