/*
 * Gathers log lines in memory and hands them to the configured post function as one plain text
 * body. The timer and the destructor both go through `upload`, which marks the lines under way;
 * `done` then removes them or leaves them for the next try. The request's callback shares the
 * buffer, so an answer that comes after the appender is gone still finds it.
 */
#include "engine/core/app.h"
#include "engine/io/uri.h"
#include "framework/log/logger.h"

#include <ctime>

struct HttpPostAppender::Buffer : std::enable_shared_from_this<Buffer> {
    static constexpr size_t most = 5000; // lines

    void append(const std::string& line) {
        // The request writes a line too: each upload would be about the one before.
        if (posting) return;
        // Those under way are the collector's business.
        if (lines.size() >= most + sending) {
            // `sending` is the index of the oldest line that isn't under way. Erasing before it
            // would make `done` remove the wrong lines.
            lines.erase(lines.begin() + static_cast<std::ptrdiff_t>(sending));
            ++dropped;
        }
        lines.push_back(line);
    }

    std::string address() const {
        const auto now = static_cast<std::time_t>(app().wallTime());
        std::tm local{};
        localtime_r(&now, &local);
        char time[40];
        std::strftime(time, sizeof time, "%m/%d/%Y/%X", &local);
        return configs.uri + "?tag1=" + uri::encode(configs.channal) +
               "&tag2=" + uri::encode(configs.nickname) + "&tag3=" + uri::encode(time);
    }

    void upload() {
        if (busy || !configs.post) return;
        std::string body;
        if (dropped > 0) body = std::to_string(dropped) + " lines were dropped\n";
        for (const std::string& line : lines) body += line + "\n";
        if (!body.empty()) body.pop_back();
        // Flags and count are set before the post, as its callback may run inside that call.
        busy = posting = true;
        sending = lines.size();
        // `told` is the count that this body reports: if it says 3 and 2 more are dropped
        // meanwhile, `done` leaves 2 for the next body.
        configs.post(address(), Value::of({{"Content-Type", "text/plain"}}), body,
                     [self = shared_from_this(), told = dropped](const std::string& error) {
                         self->done(error, told);
                     });
        posting = false;
    }

    void done(const std::string& error, size_t told) {
        if (error.empty()) {
            lines.erase(lines.begin(), lines.begin() + static_cast<std::ptrdiff_t>(sending));
            dropped -= told;
        } else {
            ConsoleAppender().append("================上传日志失败：" + error);
        }
        sending = 0;
        busy = false;
        // Lines that came in during the last request are sent from here once the appender has
        // ended. After an error there is no further try then.
        if (ended && error.empty() && !lines.empty()) upload();
    }

    Configs configs;
    std::vector<std::string> lines;
    size_t dropped = 0, sending = 0; // lines at the front that are under way
    bool busy = false, posting = false, ended = false;
};

HttpPostAppender::HttpPostAppender(Configs configs)
    : buffer_(std::make_shared<Buffer>()), rtAgent_(app().root()->createAgent()) {
    buffer_->configs = std::move(configs);
    rtAgent_->onTimer(buffer_->configs.intervalTime, [this] { buffer_->upload(); });
}

HttpPostAppender::~HttpPostAppender() {
    buffer_->ended = true;
    buffer_->upload();
    rtAgent_->remove();
}

void HttpPostAppender::append(const std::string& line) {
    buffer_->append(line);
}
