#include "engine/core/app.h"
#include "engine/io/files.h"
#include "engine/io/uri.h"
#include "framework/log/logger.h"

#include <ctime>

FileAppender::FileAppender(const std::string& uri, double flushTime) : rtAgent_(app().root()->createAgent()) {
    const auto [name, extension] = uri::splitext(uri);
    uri_ = name + std::to_string(static_cast<long long>(app().wallTime())) + extension;
    rtAgent_->onTimer(flushTime, [this] { flush(); });
}

FileAppender::~FileAppender() {
    flush();
    rtAgent_->remove();
}

void FileAppender::flush() {
    if (text_.size() != written_ && files::write(uri_, text_).empty()) written_ = text_.size();
}

HttpPostAppender::HttpPostAppender(Configs configs)
    : configs_(std::move(configs)), rtAgent_(app().root()->createAgent()) {
    rtAgent_->onTimer(configs_.intervalTime, [this] { upload(); });
}

HttpPostAppender::~HttpPostAppender() {
    upload();
    rtAgent_->remove();
}

void HttpPostAppender::append(const std::string& line) {
    State& state = *state_;
    // Those under way are the collector's business.
    if (state.lines.size() >= most + state.sending) {
        state.lines.erase(state.lines.begin() + static_cast<std::ptrdiff_t>(state.sending));
        ++state.dropped;
    }
    state.lines.push_back(line);
}

static std::string escaped(std::string_view text) {
    std::string safe;
    for (const char c : text) {
        const auto byte = static_cast<unsigned char>(c);
        if (std::isalnum(byte) || std::string_view("-._~").find(c) != std::string_view::npos)
            safe += c;
        else
            for (const char digit : {'%', "0123456789ABCDEF"[byte >> 4], "0123456789ABCDEF"[byte & 15]})
                safe += digit;
    }
    return safe;
}

void HttpPostAppender::upload() {
    State& state = *state_;
    if (state.sending > 0 || state.lines.empty() || !configs_.post) return;
    std::string body;
    if (state.dropped > 0) body = std::to_string(state.dropped) + " lines were dropped\n";
    for (const std::string& line : state.lines) body += line + "\n";
    body.pop_back();
    state.sending = state.lines.size();

    const auto now = static_cast<std::time_t>(app().wallTime());
    std::tm local{};
    localtime_r(&now, &local);
    char time[40];
    std::strftime(time, sizeof time, "%m/%d/%Y/%X", &local);
    const std::string url = configs_.uri + "?tag1=" + escaped(configs_.channal) +
                            "&tag2=" + escaped(configs_.nickname) + "&tag3=" + escaped(time);
    configs_.post(url, Value::of({{"Content-Type", "text/plain"}}), body,
                  [held = state_, dropped = state.dropped](const std::string& error) {
                      if (error.empty()) {
                          held->lines.erase(held->lines.begin(),
                                            held->lines.begin() + static_cast<std::ptrdiff_t>(held->sending));
                          held->dropped -= dropped;
                      }
                      held->sending = 0;
                  });
}
