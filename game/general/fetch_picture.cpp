/*
 * Downloads a picture, checks it and writes it to a file. Every way out passes through one
 * closure, which logs a failure and then calls `done`; a bad address ends there before any request
 * is made.
 */
#include "game/general/fetch_picture.h"

#include "engine/io/files.h"
#include "engine/view/texture.h"
#include "framework/log/log_manager.h"
#include "framework/net/http.h"

static std::string keep(const std::string& file, const std::string& body) {
    // Decoding is only a test, made before the file is touched; what is written is the body as it
    // came.
    if (Picture::decode(body).empty()) return "no picture";
    const std::string error = files::makeFolderOf(file);
    return error.empty() ? files::write(file, body) : error;
}

bool isWebAddress(const std::string& url) {
    return url.rfind("http://", 0) == 0 || url.rfind("https://", 0) == 0;
}

void fetchPicture(const std::string& url, const std::string& file,
                  std::function<void(const std::string& error)> done) {
    const auto end = [url, done = std::move(done)](const std::string& error) {
        if (!error.empty()) print(Category::NET, Level::WARN, url, ": ", error);
        done(error);
    };
    if (!isWebAddress(url)) return end("no web address");
    constexpr size_t largest = 1 << 20;
    const auto come = [file, end](const std::string& error, const std::string& body) {
        end(error.empty() ? keep(file, body) : error);
    };
    http::getAtMost(largest, url, come);
}
