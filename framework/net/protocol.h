// What a connection speaks: bytes into messages and back.
#pragma once

#include "engine/core/value.h"

#include <memory>
#include <string>
#include <string_view>

struct Message {
    std::string cmd;  // "response" for a reply
    int reqid = 0;    // the request that a reply answers
    Value data;       // the whole message, or its headers
    std::string body; // of protocols that have one
};

// One for each connection: collects what arrives and cuts it into messages.
class Parser {
  public:
    virtual ~Parser() = default;

    // Gives an error, or an empty text.
    virtual std::string push(std::string_view bytes) = 0;
    // Takes the next message out of what has arrived. False when there is no whole one left, or with an
    // error, after which the parser is of no more use.
    virtual bool poll(Message& message, std::string& error) = 0;
    virtual void clear() = 0;
};

// The packing operations write the command and the request's number into the table that they are given, and
// the caller may find them there. No table stands for an empty one.
class Protocol {
  public:
    virtual ~Protocol() = default;

    virtual std::unique_ptr<Parser> newParser() const = 0;
    virtual std::string pack(const std::string& cmd, const Value& data) const = 0;
    virtual std::string packRequest(int reqid, const std::string& cmd, const Value& data) const = 0;
    virtual std::string packResponse(int reqid, const Value& data) const = 0;
};

// The game server's protocol: each message one JSON object behind its length in 4 bytes, least first.
namespace jsondata {
constexpr size_t maxSize = 1 << 20; // of a message that is read, length included
std::shared_ptr<const Protocol> create(size_t most = maxSize);
} // namespace jsondata

// A text protocol: a line "cmd;key=value;...;" for each message, and a body when "contentLength" says so.
// Nothing is escaped.
namespace SimpleMessage {
std::shared_ptr<const Protocol> create();
} // namespace SimpleMessage
