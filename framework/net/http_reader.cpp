/*
 * Parses a response as a state machine over a growing buffer. feed appends bytes and repeats step,
 * which reads either one line or a stretch of the body, depending on state_, until bytes run out,
 * the response is done or an error is set. The head leads through startBody to one of three
 * bodies: chunked, of known length, or lasting until the server closes, which the owner must
 * report through close.
 */
#include "framework/net/http_reader.h"

#include <algorithm>
#include <charconv>
#include <cstdint>

#include <strings.h>

namespace {

constexpr const char* invalid = "Invalid response.";
constexpr const char* tooLarge = "Response too large.";
constexpr std::string_view space = " \t";

std::string trimmed(std::string_view text) {
    const size_t first = text.find_first_not_of(space);
    if (first == text.npos) return "";
    return std::string(text.substr(first, text.find_last_not_of(space) - first + 1));
}

// A whole number that takes up the whole text.
bool readNumber(std::string_view text, int base, int64_t& number) {
    const char* end = text.data() + text.size();
    const auto [last, failure] = std::from_chars(text.data(), end, number, base);
    return failure == std::errc() && last == end;
}

} // namespace

// An order that ignores case makes the map treat "content-length" and "Content-Length" as one key.
bool CaseFree::operator()(const std::string& a, const std::string& b) const {
    return strcasecmp(a.c_str(), b.c_str()) < 0;
}

std::string HttpResponse::header(const std::string& name) const {
    const auto found = headers.find(name);
    return found == headers.end() ? "" : found->second;
}

void HttpReader::feed(std::string_view bytes) {
    buffer_.append(bytes);
    while (!done() && !failed() && step()) {
    }
    // An unfinished line stays in the buffer for the next feed; what was read is dropped once, not
    // line by line.
    buffer_.erase(0, at_);
    at_ = 0;
}

void HttpReader::close() {
    if (state_ == State::untilClose)
        state_ = State::done;
    else if (!done() && !failed())
        fail("Response cut short.");
}

// False when more bytes are needed first.
bool HttpReader::step() {
    if (state_ == State::sized || state_ == State::chunk || state_ == State::untilClose) return takeBody();
    std::string line;
    if (!readLine(line)) return false;
    // The last case is chunkEnd: the data of a chunk must be followed by an empty line.
    if (state_ == State::status)
        readStatus(line);
    else if (state_ == State::headers)
        readHeader(line);
    else if (state_ == State::chunkSize)
        readChunkSize(line);
    else if (line.empty())
        state_ = State::chunkSize;
    else
        fail(invalid);
    return true;
}

bool HttpReader::readLine(std::string& line) {
    const size_t end = buffer_.find("\r\n", at_);
    const size_t size = (end == buffer_.npos ? buffer_.size() : end) - at_;
    const bool inHead = state_ == State::status || state_ == State::headers;
    // Checked even before the line's end has come, so an endless line can't fill the buffer. Lines
    // of the head count together, a chunk's size line alone.
    if (size + (inHead ? headSize_ : 0) > maxHead) fail(tooLarge);
    if (end == buffer_.npos || failed()) return false;
    line = buffer_.substr(at_, size);
    at_ = end + 2;
    if (inHead) headSize_ += size + 2;
    return true;
}

// "HTTP/1.1 404 Not Found"; the reason may be missing.
void HttpReader::readStatus(const std::string& line) {
    // Empty lines ahead of the status line are skipped.
    if (line.empty()) return;
    const std::string_view all = line;
    const size_t version = std::min(all.find_first_of(space), all.size());
    const size_t code = std::min(all.find_first_not_of(space, version), all.size());
    const size_t end = std::min(all.find_first_of(space, code), all.size());
    int64_t number = 0;
    // In "HTTP/1.1 404 Not Found" version is 8, code 9 and end 12. A version of 0 means that the
    // line begins with a blank.
    if (version == 0 || !readNumber(all.substr(code, end - code), 10, number) || number < 0 || number > 999)
        return fail(invalid);
    response.code = static_cast<int>(number);
    response.errmsg = trimmed(all.substr(end));
    state_ = State::headers;
}

void HttpReader::readHeader(const std::string& line) {
    if (line.empty()) return startBody();
    const size_t colon = line.find(':');
    if (colon == line.npos) return;
    const std::string name = trimmed(std::string_view(line).substr(0, colon));
    // Of a repeated header the last one wins; emplace alone would keep the first.
    response.headers.erase(name);
    response.headers.emplace(name, trimmed(std::string_view(line).substr(colon + 1)));
}

void HttpReader::startBody() {
    int64_t size = 0;
    // The order matters: chunked goes before any Content-Length. A length that is missing or no
    // number leaves the body open until the close.
    if (!withBody_)
        state_ = State::done;
    else if (strcasecmp(response.header("Transfer-Encoding").c_str(), "chunked") == 0)
        state_ = State::chunkSize;
    else if (readNumber(response.header("Content-Length"), 10, size))
        expect(size, State::sized);
    else
        state_ = State::untilClose;
}

// Hexadecimal; what follows a semicolon is an extension that means nothing to us.
void HttpReader::readChunkSize(const std::string& line) {
    const std::string digits = trimmed(std::string_view(line).substr(0, line.find(';')));
    int64_t size = 0;
    if (!readNumber(digits, 16, size) || size < 0) return fail(invalid);
    expect(size, State::chunk);
}

void HttpReader::expect(int64_t bytes, State state) {
    left_ = bytes > 0 ? static_cast<size_t>(bytes) : 0;
    // The content never exceeds most_, so the subtraction can't wrap. With a limit of 10 and 6
    // bytes held, a chunk of 5 fails before any of it is taken.
    if (left_ > most_ - response.content.size()) return fail(tooLarge);
    // A size of 0 ends the response, be it the whole body's or the last chunk's.
    state_ = left_ > 0 ? state : State::done;
}

bool HttpReader::takeBody() {
    const size_t here = buffer_.size() - at_;
    if (state_ == State::untilClose && here > most_ - response.content.size()) fail(tooLarge);
    if (here == 0 || failed()) return false;
    const size_t taken = state_ == State::untilClose ? here : std::min(here, left_);
    response.content.append(buffer_, at_, taken);
    at_ += taken;
    // All that arrived is used up, and only close can end this state.
    if (state_ == State::untilClose) return false;
    left_ -= taken;
    if (left_ == 0) state_ = state_ == State::sized ? State::done : State::chunkEnd;
    return true;
}
