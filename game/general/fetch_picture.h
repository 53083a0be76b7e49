// Pictures from outside.
#pragma once

#include <functional>
#include <string>

// Fetches one from the web into that file below "data://". Only what is a picture, and no larger than a megabyte,
// is taken; the old file stays otherwise. `done` gets an empty text, or what went wrong.
void fetchPicture(const std::string& url, const std::string& file,
                  std::function<void(const std::string& error)> done);

bool isWebAddress(const std::string& url);
