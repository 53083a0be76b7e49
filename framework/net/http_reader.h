// Reads one HTTP/1.1 response out of the pieces in which it arrives.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

// Header names are alike whatever their case.
struct CaseFree {
    bool operator()(const std::string& a, const std::string& b) const;
};

struct HttpResponse {
    int code = 0;
    std::string errmsg; // the reason phrase
    std::string content;
    std::map<std::string, std::string, CaseFree> headers; // names as the server has written them

    // Empty when there is no such header.
    std::string header(const std::string& name) const;
};

// Give it what arrives until it is done or has failed. A body that ends before its announced length is a
// failure.
class HttpReader {
  public:
    static constexpr size_t maxHead = 64 << 10;
    static constexpr size_t maxBody = 256 << 20;

    // Without a body the response ends with its head. A body of more bytes than `most` is a failure.
    explicit HttpReader(bool withBody, size_t most = maxBody) : withBody_(withBody), most_(most) {}

    void feed(std::string_view bytes);
    // The server has closed.
    void close();

    bool done() const { return state_ == State::done; }
    bool failed() const { return !error_.empty(); }
    const std::string& error() const { return error_; }

    HttpResponse response;

  private:
    enum class State { status, headers, sized, chunkSize, chunk, chunkEnd, untilClose, done };

    bool step();
    bool readLine(std::string& line);
    void readStatus(const std::string& line);
    void readHeader(const std::string& line);
    void readChunkSize(const std::string& line);
    void startBody();
    bool takeBody();
    void expect(int64_t bytes, State state);
    void fail(const char* error) { error_ = error; }

    bool withBody_;
    size_t most_;
    State state_ = State::status;
    std::string buffer_; // arrived, not yet read
    size_t at_ = 0;      // what of it has been read during this feed
    size_t headSize_ = 0;
    size_t left_ = 0; // bytes of the body or of its chunk still to come
    std::string error_;
};
