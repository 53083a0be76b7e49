// Pictures as files.
#pragma once

#include <string>

struct Picture;

// PNG bytes without transparency, fit to be shared or looked at. Empty for an empty picture.
std::string encodePng(const Picture& picture);
// The same as JPEG bytes, for what is sent to others.
std::string encodeJpeg(const Picture& picture, int quality = 90);
