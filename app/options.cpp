/*
 * Turns the command line into Options, taking the arguments in pairs of name and value. Each value
 * goes to a small reader that stores it and tells whether it was good; names unknown to the main
 * chain fall through to the testers' reader. The first bad pair leaves its text in the error field
 * and ends the reading, so callers must look at that field before they use the rest.
 */
#include "app/options.h"

#include <charconv>
#include <string_view>

const char* const usage =
    "quorvel [--size 1136x640] [--shot FILE.png] [--frames N] [--data FOLDER]\n"
    "        [--server N|choose] [--channel TAG] [--language zh-CN] [--log info|debug|net]\n"
#ifdef QUORVEL_TESTERS
    "        [--open SCREEN] [--tools on] [--logfile on] [--pattern '%PATH:%LINE %msg']\n"
#endif
    ;

namespace {
// What only testers need.
bool readTesters([[maybe_unused]] std::string_view name, [[maybe_unused]] std::string_view value,
                 [[maybe_unused]] Options& options) {
#ifdef QUORVEL_TESTERS
    if (name == "--open") return options.open = value, true;
    // "on" is the only value taken: "--tools off" yields false and is reported as an error.
    if (name == "--tools") return options.hasTools = value == "on";
    if (name == "--logfile") return options.logsFile = value == "on";
    // A pattern without %msg is refused, since its lines would not carry their message.
    if (name == "--pattern") return options.pattern = value, value.find("%msg") != value.npos;
#endif
    return false;
}

// The whole text must be a number from 1 to most: "30" passes, while "0", "-3" and "30x" fail. A
// failed call may still have changed number, as "30x" leaves 30 there, so the result has to be
// checked.
bool readNumber(std::string_view text, int most, int& number) {
    const char* const end = text.data() + text.size();
    const auto [rest, error] = std::from_chars(text.data(), end, number);
    return error == std::errc() && rest == end && number > 0 && number <= most;
}

bool readServer(std::string_view text, int& server) {
    if (text != "choose") return readNumber(text, 1000, server);
    server = -1;
    return true;
}

// "1136x640" is cut at the first x into 1136 and 640. Each side may be 8192 at most, and the
// height is only read once the width was good.
bool readSize(std::string_view text, Options& options) {
    const size_t cross = text.find('x');
    return cross != text.npos && readNumber(text.substr(0, cross), 8192, options.width) &&
           readNumber(text.substr(cross + 1), 8192, options.height);
}

bool readLog(std::string_view text, Options& options) {
    options.log = text == "info" ? Level::INFO : Level::DEBUG;
    options.logsNet = text == "net";
    return text == "info" || text == "debug" || text == "net";
}
} // namespace

Options readOptions(int count, const char* const* arguments) {
    Options options;
    for (int i = 1; i < count; i += 2) {
        // A name at the end without a value gets an empty one, which counts as an error below.
        const std::string_view name = arguments[i], value = i + 1 < count ? arguments[i + 1] : "";
        const bool good =
            !value.empty() && (name == "--size"       ? readSize(value, options)
                               : name == "--frames"   ? readNumber(value, 1'000'000, options.frames)
                               : name == "--shot"     ? (options.shot = value, true)
                               : name == "--data"     ? (options.data = value, true)
                               : name == "--server"   ? readServer(value, options.server)
                               : name == "--channel"  ? (options.channel = value, true)
                               : name == "--language" ? (options.language = value, true)
                               : name == "--log"      ? readLog(value, options)
                                                      : readTesters(name, value, options));
        if (good) continue;
        options.error =
            "unknown: \"" + std::string(name) + (value.empty() ? "" : " " + std::string(value)) + "\"";
        break;
    }
    // A picture needs an end to be taken at, and 0 frames would run on; 30 steps are half a
    // second.
    if (!options.shot.empty() && options.frames == 0) options.frames = 30;
    return options;
}
