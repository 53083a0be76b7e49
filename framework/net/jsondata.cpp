/*
 * Implements the length-prefixed JSON protocol. JsonParser collects chunks in push and poll cuts
 * one message at a time from them, moving at_ forward, so poll is to be repeated until it gives
 * false. JsonProtocol packs the other way and hands its size limit to each parser it makes;
 * packing itself checks no size.
 */
#include "engine/core/json.h"
#include "framework/log/log_manager.h"
#include "framework/net/protocol.h"

namespace {

constexpr size_t lengthSize = 4;

size_t readLength(std::string_view bytes) {
    size_t length = 0;
    // Least byte first: 5, 1, 0, 0 is 5 + 256 = 261. Without the unsigned step a byte above 127
    // could turn negative and spoil the higher bits.
    for (size_t i = 0; i < lengthSize; ++i)
        length |= static_cast<size_t>(static_cast<unsigned char>(bytes[i])) << 8 * i;
    return length;
}

class JsonParser final : public Parser {
  public:
    explicit JsonParser(size_t most) : most_(most) {}

    std::string push(std::string_view bytes) override {
        // What has been read is dropped once a chunk, not once a message.
        buffer_.erase(0, at_);
        at_ = 0;
        buffer_.append(bytes);
        // The limit holds for everything unread together, not for a single message.
        if (buffer_.size() <= most_) return "";
        print(Category::DRAVIKPLUGIN, Level::ERROR, "【errror】buffer size exceeded.");
        return tooLong();
    }

    bool poll(Message& message, std::string& error) override {
        const std::string_view rest = std::string_view(buffer_).substr(at_);
        if (rest.size() <= lengthSize) return false;
        const size_t length = readLength(rest);
        // Checked before waiting for the rest, so a message that could never fit fails as soon as
        // its length is known.
        if (length > most_ - lengthSize) {
            error = tooLong();
            return false;
        }
        if (rest.size() < lengthSize + length) return false;
        const std::string_view body = rest.substr(lengthSize, length);
        connectMsg(true, body);
        // check sets reqid only for replies, so the number of an earlier message must not remain.
        message = {};
        message.data = readJson(body, error);
        if (!error.empty()) return false;
        at_ += lengthSize + length;
        error = check(message);
        return error.empty();
    }

    void clear() override {
        buffer_.clear();
        at_ = 0;
    }

  private:
    static std::string tooLong() { return "Buffer size exceeded."; }

    static std::string check(Message& message) {
        if (!message.data.isTable() && !message.data.isText()) return "Not a message.";
        const Value& cmd = message.data["cmd"];
        if (cmd.isNothing()) return "Missing command.";
        message.cmd = cmd.text();
        if (message.cmd != "response") return "";
        const Value& seqid = message.data["seqid"];
        // The number may come as a text, "17" for 17; a text that is no number gives 0, which is
        // refused below.
        message.reqid = seqid.isText() ? std::atoi(seqid.text().c_str()) : seqid.whole();
        return message.reqid == 0 ? "Response with invalid reqid." : "";
    }

    const size_t most_;
    std::string buffer_;
    size_t at_ = 0; // read so far
};

class JsonProtocol final : public Protocol {
  public:
    explicit JsonProtocol(size_t most) : most_(most) {}

    std::unique_ptr<Parser> newParser() const override { return std::make_unique<JsonParser>(most_); }

    std::string pack(const std::string& cmd, const Value& data) const override {
        const Value message = data.isTable() ? data : Value::of();
        message.set("cmd", cmd);
        const std::string text = writeJson(message);
        connectMsg(false, text);
        std::string bytes;
        bytes.reserve(lengthSize + text.size());
        // The reverse of readLength: a text of 261 bytes gets 5, 1, 0, 0 in front.
        for (size_t i = 0; i < lengthSize; ++i) bytes += static_cast<char>(text.size() >> 8 * i);
        return bytes += text;
    }

    std::string packRequest(int reqid, const std::string& cmd, const Value& data) const override {
        // A table made here goes on to pack, which adds the command to the same one.
        const Value message = data.isTable() ? data : Value::of();
        message.set("seqid", reqid);
        return pack(cmd, message);
    }

    std::string packResponse(int reqid, const Value& data) const override {
        // A reply is packed like a request; its command "response" is what makes check look for
        // the number.
        return packRequest(reqid, "response", data);
    }

  private:
    const size_t most_;
};

} // namespace

std::shared_ptr<const Protocol> jsondata::create(size_t most) {
    return std::make_shared<JsonProtocol>(most);
}
