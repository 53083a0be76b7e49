#include "engine/io/files.h"
#include "engine/io/uri.h"

#include <cstdlib>

// A normal path stays as it is, and none leaves its root.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    const std::string text(reinterpret_cast<const char*>(data), size), normal = uri::normalize(text);
    if (uri::normalize(normal) != normal) abort();
    const std::string path = files::path("data://" + text);
    if (("/" + path + "/").find("/../") != std::string::npos) abort();
    uri::reluri(text, "res://a/b");
    return 0;
}
