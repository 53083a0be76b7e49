#include "framework/log/secrets.h"
#include "framework/net/protocol.h"

#include <cstdint>

// Both protocols read whatever a peer sends, whole and byte by byte; the log shows it too.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    const std::string_view all(reinterpret_cast<const char*>(data), size);
    masked(all);
    for (const auto& protocol : {jsondata::create(), SimpleMessage::create()})
        for (const size_t piece : {size, size_t{1}}) {
            const auto parser = protocol->newParser();
            std::string error;
            Message message;
            for (size_t at = 0; at < size && error.empty(); at += piece) {
                error = parser->push(all.substr(at, piece));
                while (error.empty() && parser->poll(message, error)) {
                }
            }
        }
    return 0;
}
