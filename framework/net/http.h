// A small HTTP/1.1 client: each request has a connection of its own, and the frame never waits for one.
#pragma once

#include "engine/core/value.h"
#include "framework/net/http_reader.h"

#include <functional>

// Addresses: http or https, a host, perhaps a port, a path with its query. Nothing in them is encoded here.
// A server that is silent for 30 seconds is an error, and so is a body cut short.
namespace http {

// The error is empty on success, "404 Not Found" for any status but 200, else what went wrong on the way.
using Data = std::function<void(const std::string& error, const std::string& body)>;
// Any status is a response; with an error there is none.
using Response = std::function<void(const std::string& error, const HttpResponse& response)>;
// Called once a frame from the moment the request is written, with the bytes of the body received so far.
using Progress = std::function<void(size_t bytes)>;

// Both follow up to 5 redirects and call back once, with the final outcome. An address that cannot be read is
// told before they return, all else on a later frame.
void get(const std::string& url, Data onData, Progress onProgress = nullptr);
void post(const std::string& url, const Value& headers, const std::string& body, Data onData,
          Progress onProgress = nullptr);
// The same for who knows how large it can be: a body of more bytes is an error as soon as it is seen.
void getAtMost(size_t bytes, const std::string& url, Data onData);

// One request, no redirects. "Host", "Connection" and, with a body, "Content-Length" are put into `headers`,
// a table of texts or nothing. Only GET and POST read a body.
void async_query(const std::string& url, const std::string& method, const Value& headers,
                 const std::string& body, Response onResponse, Progress onProgress = nullptr,
                 size_t most = HttpReader::maxBody);

// Bytes a second of all requests together, smoothed over some seconds.
double getDownloadSpeed();
double getUploadSpeed();

} // namespace http
