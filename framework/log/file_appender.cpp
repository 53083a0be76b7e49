#include "engine/core/app.h"
#include "engine/io/files.h"
#include "engine/io/uri.h"
#include "framework/log/logger.h"
#include "framework/log/stack.h"

namespace {
// False at the end of that log: on a full disk, or where nothing may be written.
bool keep(const std::string& uri, const std::string& text) {
    const std::string error = files::append(uri, text);
    if (!error.empty()) ConsoleAppender().append("This log ends here. " + error);
    return error.empty();
}

// Colours are for the console that they were made for.
std::string withoutColours(std::string line) {
    for (size_t at; (at = line.find("\x1b[")) != line.npos;) {
        const size_t end = line.find('m', at);
        line.erase(at, end == line.npos ? end : end + 1 - at);
    }
    return line;
}
} // namespace

FileAppender::FileAppender(const std::string& uri, double flushTime) : rtAgent_(app().root()->createAgent()) {
    const auto [name, suffix] = uri::splitext(uri);
    uri_ = name + std::to_string(static_cast<int64_t>(app().wallTime())) + suffix;
    flush(); // who waits for the file learns at once when there will be none
    rtAgent_->onTimer(flushTime, [this] {
        if (!lines_.empty()) flush();
    });
}

FileAppender::~FileAppender() {
    flush();
    rtAgent_->remove();
}

void FileAppender::append(const std::string& line) {
    if (!uri_.empty()) lines_ += withoutColours(line) + "\n";
}

void FileAppender::flush() {
    if (!uri_.empty() && !keep(uri_, std::exchange(lines_, ""))) uri_.clear();
}

void ErrorJournal::append(const std::string& line) {
    if (hasEnded_) return;
    std::string text;
    if (!std::exchange(hasBegun_, true)) text = "\n\n---------start:" + logDate() + "--------------------";
    text += "\n" + withoutColours(line) + "\n";
    const std::vector<void*> stack = stackFrames();
    const auto [found, isNew] = known_.try_emplace(stack, known_.size() + 1);
    const std::string number = std::to_string(found->second);
    text +=
        isNew ? "ERROR ID:" + number + "\n" + stackTrace(stack) : "ERROR,find the same error,ID:" + number;
    hasEnded_ = !keep(uri, text);
}

void ErrorJournal::clear() {
    known_.clear();
    hasBegun_ = hasEnded_ = false;
    files::remove(uri);
}
