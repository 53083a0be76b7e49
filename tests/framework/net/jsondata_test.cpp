/*
 * Checks the jsondata wire format by packing messages, cutting the bytes at random places and
 * feeding them to a fresh parser. frame() builds one message by hand, and read() turns whatever
 * the parser yields into a single string, so that each case compares text. An error comes last in
 * that string and ends the reading.
 */
#include "engine/core/random.h"
#include "framework/net/protocol.h"

#include <doctest/doctest.h>

namespace {

// The length goes first, in four bytes with the lowest first: a body of 300 bytes (0x012C) starts
// with 2C 01 00 00.
std::string frame(const std::string& body) {
    std::string bytes(4, '\0');
    for (int i = 0; i < 4; ++i) bytes[static_cast<size_t>(i)] = static_cast<char>(body.size() >> 8 * i);
    return bytes + body;
}

// What a fresh parser makes of the bytes, pushed piece by piece: the commands and numbers, then the error.
std::string read(std::string_view bytes, size_t piece, Random& random) {
    const auto parser = jsondata::create()->newParser();
    std::string seen, error;
    Message message;
    while (!bytes.empty() && error.empty()) {
        // A piece has between 1 and `piece` bytes, so the four length bytes can be split too.
        const auto size =
            std::min(bytes.size(), static_cast<size_t>(random.whole(1, static_cast<int64_t>(piece))));
        error = parser->push(bytes.substr(0, size));
        bytes.remove_prefix(size);
        // One push may complete several messages, so the parser is polled until it has no more to
        // give.
        while (error.empty() && parser->poll(message, error))
            seen += message.cmd + (message.reqid ? "#" + std::to_string(message.reqid) : "") + " ";
    }
    return seen + error;
}

} // namespace

TEST_CASE("messages come out whole and in order under any splitting of the stream") {
    Random random(7);
    const auto protocol = jsondata::create();
    std::string stream, expected;
    for (int i = 1; i <= 300; ++i) {
        // Each quote is escaped in JSON, so 400 of them take 800 bytes and the length needs its
        // second byte.
        const Value data = Value::of({{"text", std::string(static_cast<size_t>(random.whole(0, 400)), '"')}});
        const bool reply = random.whole(0, 1) == 1;
        stream += reply ? protocol->packResponse(i, data) : protocol->packRequest(i, "play.hit", data);
        // A request's number does not come out as reqid, so only responses are expected with "#".
        expected += reply ? "response#" + std::to_string(i) + " " : "play.hit ";
    }
    for (const size_t piece : {1, 2, 5, 100, 3000, 65536})
        for (int round = 0; round < 5; ++round) CHECK(read(stream, piece, random) == expected);
}

TEST_CASE("a request's table holds its command and number afterwards") {
    const Value args = Value::of({{"uid", "7"}});
    const std::string bytes = jsondata::create()->packRequest(3, "user.getInfo", args);
    // packRequest writes into the very table it was given, although args is const here.
    CHECK(args.same(Value::of({{"uid", "7"}, {"seqid", 3}, {"cmd", "user.getInfo"}})));
    CHECK(bytes == frame(R"({"uid":"7","seqid":3,"cmd":"user.getInfo"})"));
}

TEST_CASE("what is no message is an error that says so") {
    // An empty frame is skipped, a number in quotes counts as a number, and messages ahead of a
    // fault still come out. A body of exactly maxSize is already too large.
    struct {
        std::string bytes;
        const char* seen;
    } cases[] = {
        {std::string(4, '\0'), ""},
        {frame(R"({"cmd":"response","seqid":"12"})"), "response#12 "},
        {frame(R"({"cmd":"response","seqid":0})"), "Response with invalid reqid."},
        {frame(R"({"cmd":"response"})"), "Response with invalid reqid."},
        {frame(R"({"cmd":"kick"})") + frame(R"({"seqid":1})"), "kick Missing command."},
        {frame("[1,2]"), "Missing command."},
        {frame("\"text\""), "Missing command."},
        {std::string("\xff\xff\xff\xff{", 5), "Buffer size exceeded."},
        {frame(std::string(jsondata::maxSize, ' ')), "Buffer size exceeded."},
    };
    Random random;
    for (const auto& one : cases) {
        CAPTURE(one.bytes.substr(0, 60));
        CHECK(read(one.bytes, 65536, random) == one.seen);
    }
    // The empty body is skipped as above; there the error comes from "more", whose four bytes are
    // read as a length of about 1.7 billion.
    for (const char* body : {"", "{", "17", "null", "{\"cmd\":}"})
        CHECK(read(frame(body) + "more", 65536, random) != "");
}
