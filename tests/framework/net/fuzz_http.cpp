#include "framework/net/http_reader.h"

#include <cstdint>
#include <cstdlib>

// The first byte says in which pieces the rest arrives: the outcome must not depend on it.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    if (size == 0) return 0;
    const std::string_view all(reinterpret_cast<const char*>(data + 1), size - 1);
    HttpReader whole(true), pieces(true);
    whole.feed(all);
    for (size_t at = 0; at < all.size(); at += data[0] + 1u) pieces.feed(all.substr(at, data[0] + 1u));
    whole.close();
    pieces.close();
    if (whole.error() != pieces.error() || whole.response.content != pieces.response.content) abort();
    return 0;
}
