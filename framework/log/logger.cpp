/*
 * Turns the parts of a call into one line and hands it to the logger's appenders. `log` asks
 * `wants` first, so a line that is too quiet costs no text; then `put` counts it against the flood
 * limit, and `write` fills in the pattern and gives the result to each appender that lets the
 * level pass. The limit level and the colour switch are shared by all loggers, while the count,
 * the pattern and the appenders belong to one.
 */
#include "framework/log/logger.h"

#include "engine/core/app.h"
#include "engine/core/json.h"
#include "engine/core/number.h"
#include "framework/log/secrets.h"
#include "framework/log/stack.h"

#include <cstdio>
#include <ctime>

namespace {
// Indexed by `Level`, as are the colours below, so both must keep its order and length.
constexpr std::string_view levelNames[] = {"ALL",   "TRACE", "DEBUG", "INFO", "WARN",
                                           "ERROR", "FATAL", "MARK",  "OFF"};
constexpr const char* colours[] = {"",         "\x1b[90m", "\x1b[32m",   "\x1b[36m", "\x1b[93m",
                                   "\x1b[91m", "\x1b[95m", "\x1b[4;43m", ""};
constexpr const char* plain = "\x1b[0m";
constexpr const char* firstPattern = "[%d] [%l] [%c] %msg";
constexpr int mostLines = 1000; // in a second

// The compiler tells the way to it, too: "build/dev/together/../../../game/lobby/scene_main.cpp".
std::string_view fromRoot(std::string_view file) {
    // The last "../" counts, so the path above becomes "game/lobby/scene_main.cpp". Without one,
    // only a leading "./" goes.
    const size_t up = file.rfind("../");
    if (up != file.npos) return file.substr(up + 3);
    return file.substr(file.starts_with("./") ? 2 : 0);
}
} // namespace

std::string logDate() {
    const auto now = static_cast<std::time_t>(app().wallTime());
    std::tm local{};
    localtime_r(&now, &local);
    char text[100];
    return {text, std::strftime(text, sizeof text, "%c", &local)};
}

std::optional<Level> Logger::limit_;
bool Logger::coloured_ = false;

std::string_view nameOf(Level level) {
    return levelNames[static_cast<size_t>(level)];
}

std::string logText(const Value& part) {
    if (part.isText()) return masked(part.text());
    if (part.isNumber()) return numberText(part.number(), 14);
    return part.isNothing() ? "" : masked(writeJson(part));
}

Logger::Logger(std::string category, Level level)
    : category_(std::move(category)), pattern_(firstPattern), level_(level) {}

void Logger::addAppender(const std::string& key, std::shared_ptr<Appender> appender, bool defiant) {
    appenders_.try_emplace(key, Place{std::move(appender), defiant});
}

bool Logger::wants(Level level) const {
    return isLoud(level) || std::any_of(appenders_.begin(), appenders_.end(),
                                        [](const auto& entry) { return entry.second.defiant; });
}

void Logger::setPattern(const std::string& pattern) {
    pattern_ = pattern.empty() ? firstPattern : pattern;
}

void Logger::put(const LevelHere& here, const std::string& message) {
    if (here.level == Level::MARK) return write(here, message);
    const double now = app().time();
    // A clock that has gone back also begins a new second, or the old count would stand until it
    // caught up.
    if (since_ < 0 || now < since_ || now >= since_ + 1) {
        // `lines_` also counts what was held back: 1003 calls leave 3 to be told. The next line
        // that comes brings the news, through `write` so that the notice isn't counted itself.
        const int more = lines_ - mostLines;
        since_ = now;
        lines_ = 0;
        if (more > 0) write(Level::WARN, "and " + std::to_string(more) + " lines more");
    }
    if (lines_++ < mostLines) write(here, message);
}

void Logger::write(const LevelHere& here, const std::string& message) {
    const Level level = here.level;
    const bool hasStack = pattern_.find("%STACKTRACE") != pattern_.npos;
    // Taken apart once: what a message says is never read as a mark.
    const std::pair<std::string_view, std::string> marks[] = {
        {"%msg", coloured_ ? plain + message : message},
        {"%d", logDate()},
        {"%l", std::string(nameOf(level))},
        {"%c", category_},
        {"%PATH", std::string(fromRoot(here.file))},
        {"%LINE", std::to_string(here.line)},
        {"%METHOD", here.method},
        {"%STACKTRACE", hasStack ? stackTrace(stackFrames()) : ""}};
    std::string line = coloured_ ? colours[static_cast<size_t>(level)] : "";
    // Goes through the pattern once: a mark at the front is replaced and skipped whole, anything
    // else is copied character by character, so an unknown "%x" stays as it is.
    for (std::string_view rest = pattern_; !rest.empty();) {
        size_t taken = 0;
        for (const auto& [mark, text] : marks)
            if (taken == 0 && rest.substr(0, mark.size()) == mark) line += text, taken = mark.size();
        if (taken == 0) line += rest[0], taken = 1;
        rest.remove_prefix(taken);
    }
    // Works on a copy, so that an appender which adds or removes appenders while it runs doesn't
    // upset the loop. The copy also keeps each of them alive until the loop ends.
    for (const auto& [key, place] : std::map(appenders_))
        if ((place.defiant || isLoud(level)) && place.appender->takes(level)) place.appender->append(line);
}

void ConsoleAppender::append(const std::string& line) {
    if (print_)
        print_(line);
    else
        std::fprintf(stderr, "%s\n", line.c_str());
}
