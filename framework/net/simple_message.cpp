/*
 * Speaks a protocol of one text line per message: a command, then key=value fields divided by
 * semicolons, and after the newline a body if contentLength announces one. pack and its two
 * wrappers write such lines. On the way in, push only stores bytes, and poll takes one whole
 * message at a time from the front of that buffer and reports what is wrong with it.
 */
#include "engine/core/number.h"
#include "framework/log/log_manager.h"
#include "framework/net/protocol.h"

#include <charconv>

namespace {

std::string headerText(const Value& value) {
    return written(value);
}

// The whole text must be digits: "12" passes, while "", "-1", "12a" and a number too large for
// size_t fail. After "12a" the number is 12 all the same, so use it only on true.
bool readNumber(const std::string& text, size_t& number) {
    const char* end = text.data() + text.size();
    const auto [last, failure] = std::from_chars(text.data(), end, number);
    return failure == std::errc() && last == end;
}

// Headers go to the log as a table, which masks the secrets among them.
void report(const char* what, const std::string& cmd, const Value& headers) {
    print(Category::DRAVIKPLUGIN, Level::DEBUG, what, cmd, headers);
}

class SimpleParser final : public Parser {
  public:
    std::string push(std::string_view bytes) override {
        buffer_.append(bytes);
        return "";
    }

    bool poll(Message& message, std::string& error) override {
        buffer_.erase(0, buffer_.find_first_not_of('\n'));
        const size_t end = buffer_.find('\n');
        if (end == buffer_.npos) return false;
        message = {};
        readLine(std::string_view(buffer_).substr(0, end), message);
        if (message.cmd.empty()) {
            error = "Missing command.";
            return false;
        }
        size_t length = 0;
        const Value& announced = message.data["contentLength"];
        if (!announced.isNothing() && !readNumber(announced.text(), length)) {
            error = "Content length not a number.";
            return false;
        }
        // The newline lies inside the buffer, so the subtraction can't wrap. Nothing is consumed
        // until the body is complete; the next poll reads the line afresh.
        if (buffer_.size() - end - 1 < length) return false;
        message.body = buffer_.substr(end + 1, length);
        report("Recv:", message.cmd, message.data);
        buffer_.erase(0, end + 1 + length);
        if (message.cmd != "response") return true;
        size_t reqid = 0;
        if (readNumber(message.data["reqid"].text(), reqid)) message.reqid = Value(reqid).whole();
        // The message has left the buffer by now, whereas the errors above leave theirs at its
        // front. The caller must pass an empty error, or even a good response returns false.
        if (message.reqid == 0) error = "Response with invalid reqid.";
        return error.empty();
    }

    void clear() override { buffer_.clear(); }

  private:
    static void readLine(std::string_view line, Message& message) {
        message.data = Value::of();
        while (!line.empty()) {
            const std::string_view field = line.substr(0, line.find(';'));
            // The last field may lack its semicolon, and a longer step would pass the end of the
            // line.
            line.remove_prefix(std::min(field.size() + 1, line.size()));
            const size_t equals = field.find('=');
            // "ping;a=b=c;=d" gives the command ping and a as "b=c"; the field without a key is
            // dropped.
            if (message.cmd.empty())
                message.cmd = field;
            else if (equals != field.npos && equals > 0)
                message.data.set(field.substr(0, equals), field.substr(equals + 1));
        }
    }

    std::string buffer_;
};

class SimpleProtocol final : public Protocol {
  public:
    std::unique_ptr<Parser> newParser() const override { return std::make_unique<SimpleParser>(); }

    std::string pack(const std::string& cmd, const Value& headers) const override {
        std::string line = cmd + ";";
        if (const Table* table = headers.table())
            for (const Value::Field& one : table->fields())
                line += headerText(one.key) + "=" + headerText(one.value) + ";";
        report("Send:", cmd, headers);
        return line + "\n";
    }

    std::string packRequest(int reqid, const std::string& cmd, const Value& headers) const override {
        const Value all = headers.isTable() ? headers : Value::of();
        all.set("reqid", reqid);
        return pack(cmd, all);
    }

    std::string packResponse(int reqid, const Value& headers) const override {
        return packRequest(reqid, "response", headers);
    }
};

} // namespace

std::shared_ptr<const Protocol> SimpleMessage::create() {
    return std::make_shared<SimpleProtocol>();
}
