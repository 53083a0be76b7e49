/*
 * Runs HTTP requests step by step on the app's frames. The get and post functions go through
 * follow, which calls async_query for each hop and turns any final status but 200 into an error.
 * async_query reads the address, builds the request text and starts an Exchange, which connects,
 * writes the whole text, then feeds what arrives to an HttpReader until end tells the outcome. All
 * exchanges share the two Speed counters and one static read buffer without a lock, so they must
 * run on one thread.
 */
#include "framework/net/http.h"

#include "engine/core/app.h"
#include "engine/net/async_connect.h"
#include "framework/log/log_manager.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <optional>

namespace {

constexpr double patience = 30; // seconds without a byte
constexpr int mostRedirects = 5;
constexpr size_t bodyPiece = 64 << 10;
constexpr size_t mostBodyInFrame = 1 << 20; // so that a fast download leaves the frame its time

struct Url {
    bool secure = false;
    std::string origin; // up to the path
    std::string host;
    int port = 0;
    std::string path;
};

// Gives nothing unless the scheme is in small letters, the host has only letters, digits, dots and
// hyphens, and a slash follows it. With "https", host "h" and "/a?b" the port is 443 and the path
// "/a?b"; a port written behind the host replaces the 443.
std::optional<Url> readUrl(const std::string& text) {
    Url url;
    const size_t colon = text.find("://");
    const std::string scheme = text.substr(0, colon);
    if (colon == text.npos || (scheme != "http" && scheme != "https")) return {};
    url.secure = scheme == "https";
    url.port = url.secure ? 443 : 80;
    const size_t host = colon + 3, slash = text.find('/', host);
    if (slash == text.npos) return {};
    url.origin = text.substr(0, slash);
    const size_t port = url.origin.find(':', host);
    url.host = url.origin.substr(host, port == text.npos ? port : port - host);
    for (const char c : url.host)
        if (!isalnum(static_cast<unsigned char>(c)) && c != '.' && c != '-') return {};
    if (port != text.npos) {
        const char* end = url.origin.data() + url.origin.size();
        // The number must reach the end of the origin: "80x" stops early and is refused, as is a
        // colon with nothing behind it.
        const auto [last, failure] = std::from_chars(url.origin.data() + port + 1, end, url.port);
        if (failure != std::errc() || last != end || url.port < 1 || url.port > 65535) return {};
    }
    // The path goes into the request line, where a blank would end it, so it is cut at the first
    // one.
    url.path = text.substr(slash, text.find_first_of(" \t\r\n\v\f", slash) - slash);
    return url.host.empty() ? std::nullopt : std::optional(url);
}

// A steady stream of B bytes a second settles at B.
class Speed {
  public:
    // Each byte counts a fifth and the sum keeps 0.8 of itself each second: 1000 bytes in every
    // second give 200, 360, 488 and so on towards 1000.
    void add(size_t bytes) { rate_ = now() + 0.2 * static_cast<double>(bytes); }
    // The decay is worked out only when somebody adds or asks, by the whole seconds gone by, so
    // calls within the same second leave the rate as it is.
    double now() {
        const double second = std::floor(app().time());
        if (second < second_) rate_ = 0; // another app, another time
        rate_ *= std::pow(0.8, second - second_);
        second_ = second;
        return rate_;
    }

  private:
    double rate_ = 0;
    double second_ = 0;
};

Speed download, upload;

std::string headOf(const std::string& method, const std::string& path, const Value& headers) {
    std::string text = method + " " + path + " HTTP/1.1\r\n";
    for (const Value::Field& one : headers.table()->fields())
        text += one.key.text() + ": " + one.value.text() + "\r\n";
    return text + "\r\n";
}

// One request under way. Its frame callback keeps it alive until it ends.
class Exchange : public std::enable_shared_from_this<Exchange> {
  public:
    Exchange(bool withBody, size_t most, std::string request, http::Response onResponse,
             http::Progress onProgress)
        : reader_(withBody, most), request_(std::move(request)), onResponse_(std::move(onResponse)),
          onProgress_(std::move(onProgress)) {}

    void start(const Url& url) {
        // Set before connecting, so that the time limit covers the connecting too.
        movedAt_ = app().time();
        frame_ = app().root()->onFrame([self = shared_from_this()](double, double) { self->step(); });
        connecting_ = asyncConnect(
            url.host, url.port,
            [self = shared_from_this()](const std::string& error, std::unique_ptr<Socket> socket) {
                if (!error.empty()) return self->end(error);
                self->socket_ = std::move(socket);
            },
            url.secure ? url.host : "");
    }

  private:
    void step() {
        if (socket_ && written_ < request_.size()) write();
        // A failed write has dropped the socket, so it is looked at again. After the last byte is
        // written, reading starts in the same frame.
        if (socket_ && written_ == request_.size()) read();
        if (onResponse_ && app().time() - movedAt_ > patience) end("No answer from the server.");
    }

    void write() {
        const Socket::Result put = socket_->write(std::string_view(request_).substr(written_));
        written_ += put.bytes;
        upload.add(put.bytes);
        if (put.bytes > 0) movedAt_ = app().time();
        if (put.over) end(put.error.empty() ? "Connection closed." : put.error);
    }

    void read() {
        static char piece[bodyPiece];
        // The amount is checked before each read, so a frame can exceed the limit by just under
        // one piece.
        for (size_t moved = 0; moved < mostBodyInFrame && !reader_.done() && !reader_.failed();) {
            const Socket::Result got = socket_->read(piece, bodyPiece);
            if (got.over && !got.error.empty()) return end(got.error);
            // A close without an error may be the regular end of a body that has no length; the
            // reader decides whether the response is whole.
            if (got.over) reader_.close();
            if (got.bytes == 0) break;
            reader_.feed({piece, got.bytes});
            moved += got.bytes;
            download.add(got.bytes);
            movedAt_ = app().time();
        }
        if (onProgress_) onProgress_(reader_.response.content.size());
        if (reader_.done() || reader_.failed()) end(reader_.error());
    }

    void end(const std::string& error) {
        frame_.cancel();
        connecting_.cancel();
        socket_.reset();
        // The callback is taken out before it is called, so a second end tells nothing and the
        // time limit in step no longer applies.
        if (const http::Response tell = std::exchange(onResponse_, nullptr)) tell(error, reader_.response);
    }

    HttpReader reader_;
    std::string request_;
    http::Response onResponse_;
    http::Progress onProgress_;
    Handle frame_, connecting_;
    std::unique_ptr<Socket> socket_;
    size_t written_ = 0;
    double movedAt_ = 0; // when a byte last moved
};

// "/a/./b/../c" is "/a/c".
std::string withoutDots(std::string_view path) {
    std::vector<std::string_view> kept;
    while (!path.empty()) {
        const size_t end = std::min(path.find('/', 1), path.size()); // each part begins with its slash
        const std::string_view part = path.substr(0, end);
        path.remove_prefix(end);
        const bool leadsUp = part == "/..";
        if (leadsUp && !kept.empty()) kept.pop_back();
        // A dot part at the very end leaves its slash behind: "/a/b/.." becomes "/a/". Going up
        // from the root does nothing: "/../a" becomes "/a".
        if (!leadsUp && part != "/.")
            kept.push_back(part);
        else if (path.empty())
            kept.push_back("/");
    }
    std::string joined;
    for (const std::string_view part : kept) joined += part;
    return joined;
}

// Where a redirect leads, as browsers read it: it may name a whole address, or only what is another one.
std::string leadsTo(const std::string& url, std::string place) {
    place.resize(std::min(place.find('#'), place.size()));
    const size_t colon = place.find_first_of(":/?");
    // Only a colon ahead of any slash or question mark ends a scheme, so "/a?t=1:2" still counts
    // as relative.
    if (colon == place.npos || place[colon] != ':') {
        // The address can be read here, because one that can't be gets code 0 from async_query and
        // never a redirect. From the path "/a/b?x=1", "c" leads to "/a/c" and "?y=2" to
        // "/a/b?y=2".
        const Url from = *readUrl(url);
        const std::string path = from.path.substr(0, from.path.find('?'));
        if (place.starts_with("//"))
            place.insert(0, from.secure ? "https:" : "http:");
        else if (place.starts_with("/"))
            place.insert(0, from.origin);
        else if (place.empty() || place[0] == '?')
            place.insert(0, from.origin + (place.empty() ? from.path : path));
        else
            place.insert(0, from.origin + path.substr(0, path.rfind('/') + 1));
    }
    const size_t host = place.find("://");
    if (host == place.npos) return place;
    const size_t start = std::min(place.find_first_of("/?", host + 3), place.size()),
                 end = std::min(place.find('?', start), place.size());
    // readUrl wants a slash after the host, so a place that has none gets "/" here, ahead of its
    // query if there is one.
    const std::string path =
        start == end ? "/" : withoutDots(std::string_view(place).substr(start, end - start));
    return place.replace(start, end - start, path);
}

void follow(const std::string& url, const std::string& method, const Value& headers, const std::string& body,
            int redirects, http::Data onData, http::Progress onProgress, size_t most) {
    const auto answer = [=](const std::string& error, const HttpResponse& response) {
        if (!error.empty()) return onData(error, "");
        const std::string place = response.header("Location");
        if ((response.code == 301 || response.code == 302) && !place.empty()) {
            // The first request has the count 0, so five redirects are followed and the sixth is
            // the error.
            if (redirects == mostRedirects) return onData("Too many redirects.", "");
            // Whatever the first method was, the next hop is a plain GET without the caller's
            // headers, body or progress callback; only the size limit goes along.
            return follow(leadsTo(url, place), "GET", {}, "", redirects + 1, onData, nullptr, most);
        }
        if (response.code != 200) return onData(std::to_string(response.code) + " " + response.errmsg, "");
        onData("", response.content);
    };
    http::async_query(url, method, headers, body, answer, std::move(onProgress), most);
}

} // namespace

void http::get(const std::string& url, Data onData, Progress onProgress) {
    follow(url, "GET", {}, "", 0, std::move(onData), std::move(onProgress), HttpReader::maxBody);
}

void http::getAtMost(size_t bytes, const std::string& url, Data onData) {
    follow(url, "GET", {}, "", 0, std::move(onData), nullptr, bytes);
}

void http::post(const std::string& url, const Value& headers, const std::string& body, Data onData,
                Progress onProgress) {
    follow(url, "POST", headers, body, 0, std::move(onData), std::move(onProgress), HttpReader::maxBody);
}

void http::async_query(const std::string& url, const std::string& method, const Value& headers,
                       const std::string& body, Response onResponse, Progress onProgress, size_t most) {
    print(Category::DRAVIKPLUGIN, Level::DEBUG, method, " ", url);
    const std::optional<Url> place = readUrl(url);
    if (!place) {
        print(Category::DRAVIKPLUGIN, Level::WARN, "Invalid url: ", url);
        HttpResponse response;
        response.errmsg = "Invalid Url";
        // No error but code 0, which follow passes on as "0 Invalid Url".
        return onResponse("", response);
    }
    const Value all = headers.isTable() ? headers : Value::of();
    all.set("Host", place->host);
    all.set("Connection", "close");
    // Built from the back: the head goes in front last, when the headers are complete.
    std::string request = body;
    if (method == "POST" || !body.empty()) {
        all.set("Content-Length", std::to_string(body.size()));
        request += "\r\n";
    }
    request.insert(0, headOf(method, place->path, all));
    // The answer to a HEAD may announce a length whose bytes never come, so for other methods the
    // response ends with its head.
    const bool withBody = method == "GET" || method == "POST";
    std::make_shared<Exchange>(withBody, most, std::move(request), std::move(onResponse),
                               std::move(onProgress))
        ->start(*place);
}

double http::getDownloadSpeed() {
    return download.now();
}

double http::getUploadSpeed() {
    return upload.now();
}
