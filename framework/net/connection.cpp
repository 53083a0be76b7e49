/*
 * Carries messages over a socket, driven by the frames of the root agent. Each step reads pieces
 * and passes them through onRawData to the parser or to onData; parsed messages go to the waiting
 * request or to onRequest. Sending only appends to out_: flush marks how much is due, and step
 * writes the bytes between written_ and due_. Read and write failures and broken messages all end
 * in close, which tells the handler.
 */
#include "framework/net/connection.h"

#include "engine/core/app.h"
#include "engine/net/async_connect.h"
#include "framework/log/log_manager.h"

#include <cassert>

namespace {
// The parser's limit counts the piece that has just arrived, so a piece is small beside it.
constexpr size_t pieceSize = 64 << 10;
// Looked at before each read, so one frame takes at most 16 full pieces from a busy peer and the
// rest waits for the next.
constexpr size_t mostInFrame = 1 << 20;

int lastSerial = 0;

template <class... Parts> void report(const LevelHere& level, const Parts&... parts) {
    print(Category::DRAVIKPLUGIN, level, parts...);
}
} // namespace

// One request that waits for its reply, held in requests_ under its number. Cancelling only
// forgets it: the bytes may still go out, and a reply that comes later is logged as an invalid id.
struct Connection::Request final : Cancellable {
    void cancel() override {
        if (const auto owner = connection.lock()) owner->requests_.erase(reqid);
    }

    // Weak, so that a request that is still held somewhere doesn't keep the connection alive.
    std::weak_ptr<Connection> connection;
    int reqid = 0;
    Reply callback;
};

Connection::Connection(std::shared_ptr<const Protocol> protocol, Handler handler)
    : serial_(++lastSerial), protocol_(std::move(protocol)), handler_(std::move(handler)) {}

Handle Connection::asyncConnect(Args args, Opened callback) {
    // An address with a colon overrides host and port. If no number follows the colon, atoi gives
    // 0 and the check below refuses it.
    if (const size_t colon = args.address.find(':'); colon != args.address.npos) {
        args.host = args.address.substr(0, colon);
        args.port = std::atoi(args.address.c_str() + colon + 1);
    }
    // Told on the next tick, so the callback doesn't run before the caller has its handle, just as
    // little as for a real attempt.
    if (args.host.empty() || args.port <= 0)
        return app().root()->nextTick([callback] {
            callback("Arguments \"host\" and \"port\" or \"address\" must be specified for "
                     "grit.Connection.asyncConnect.",
                     nullptr);
        });
    return ::asyncConnect(
        args.host, args.port,
        [args, callback](const std::string& error, std::unique_ptr<Socket> socket) {
            if (!error.empty()) {
                report(Level::DEBUG, "Socket connect Error:", error);
                return callback(error, nullptr);
            }
            // The callback has to keep this pointer, or store it elsewhere: the frames hold the
            // connection only weakly.
            callback("", newWithAcceptor(args.protocol, args.handler, std::move(socket)));
        },
        args.name);
}

std::shared_ptr<Connection> Connection::newWithAcceptor(std::shared_ptr<const Protocol> protocol,
                                                        Handler handler, std::unique_ptr<Socket> socket) {
    const std::shared_ptr<Connection> one(new Connection(std::move(protocol), std::move(handler)));
    // Apart from the constructor, because weak_from_this works only once a shared pointer owns the
    // object.
    one->start(std::move(socket));
    return one;
}

void Connection::start(std::unique_ptr<Socket> socket) {
    socket_ = std::move(socket);
    if (protocol_) parser_ = protocol_->newParser();
    // The parser is there but connected_ isn't set yet and no frame runs. What the handler sends
    // here waits in out_ for the first step.
    if (handler_.onConnect) handler_.onConnect(*this);
    connected_ = true;
    // Also the way out when onConnect has closed the connection, since close takes the socket
    // away.
    if (!socket_) return;
    running_ = true;
    frame_ = app().root()->onFrame([self = weak_from_this()](double, double) {
        // The locked pointer keeps the connection alive through the step, even if a handler drops
        // the last other one.
        if (const auto one = self.lock()) one->step();
    });
}

void Connection::step() {
    // Asked before the count is reset. If the last frame stopped at the limit, the parser may
    // still hold whole messages, and these go before new bytes are read.
    const bool wasFull = isFull();
    messages_ = 0;
    if (wasFull) process({}); // what has arrived before
    read();
    // A handler may have closed the connection during process or read, and then there is no socket
    // to write to.
    if (running_ && written_ < due_) write();
}

void Connection::read() {
    // One buffer for all connections: handlers get a view into it that holds only until the next
    // read, so they must copy what they want to keep.
    static char piece[pieceSize];
    for (size_t moved = 0; running_ && moved < mostInFrame && !isFull();) {
        const Socket::Result got = socket_->read(piece, pieceSize);
        if (got.over) {
            report(Level::DEBUG, "Socket read error:", got.error.empty() ? "closed" : got.error);
            // No error text means that the peer closed in order; a failed read leaves the flag as
            // it was.
            endedByPeer_ = got.error.empty();
            return close();
        }
        // Nothing has arrived for now, which isn't an end: the next frame asks again.
        if (got.bytes == 0) return;
        moved += got.bytes;
        heardAt_ = app().time();
        process({piece, got.bytes});
    }
}

void Connection::process(std::string_view chunk) {
    std::optional<std::string> other;
    // While this is set, sendRawData doesn't flush, so the answers to one piece become due
    // together at the end.
    if (protocol_) processing_ = true;
    if (handler_.onRawData && !chunk.empty()) other = handler_.onRawData(*this, chunk);
    // The view now points into `other`, which therefore has to live until the parser or onData is
    // finished.
    if (other) chunk = *other;
    if (parser_)
        parse(chunk);
    else if (handler_.onData)
        handler_.onData(*this, chunk);
    processing_ = false;
    // With `buffed` set the answers stay in out_ until someone calls flush.
    if (!buffed) flush();
}

void Connection::parse(std::string_view chunk) {
    Message message;
    std::string error = parser_->push(chunk);
    // Stops at the limit of messages for a frame. Those left stay in the parser, and the next step
    // fetches them with an empty piece.
    while (error.empty() && !isFull() && parser_->poll(message, error)) {
        ++messages_;
        if (message.cmd == "response")
            onResponse(message.reqid, message.data);
        else if (handler_.onRequest)
            handler_.onRequest(*this, message.cmd, message.data, message.body);
    }
    // Messages that were polled before the error have been delivered by now.
    if (!error.empty()) onBroken(error);
}

// After bytes that make no sense nothing behind them can be trusted: a new connection starts afresh.
void Connection::onBroken(const std::string& error) {
    // Set before the handlers run, so that they see the same state as after an orderly end by the
    // peer.
    endedByPeer_ = true;
    if (handler_.onProtocolError)
        handler_.onProtocolError(*this, error);
    else if (handler_.onError)
        handler_.onError(*this, error);
    close();
}

void Connection::write() {
    const Socket::Result put = socket_->write(std::string_view(out_).substr(written_, due_ - written_));
    if (put.over) {
        report(Level::DEBUG, "Socket write error:", put.error);
        return close();
    }
    // The socket may take only a part; the next step goes on from here.
    written_ += put.bytes;
    // Dropped half by half, so that a stream that never pauses costs no more than it carries.
    if (written_ < out_.size() - written_) return;
    // With 100 bytes in out_, 40 written ones stay, while 50 are dropped: due_ goes from 100 to 50
    // and written_ to 0. Both count from the front of out_, so they must move with it.
    out_.erase(0, written_);
    due_ -= written_;
    written_ = 0;
}

void Connection::sendRawData(std::string_view bytes) {
    out_.append(bytes);
    if (!buffed && !processing_) flush();
}

void Connection::sendMessage(const std::string& cmd, const Value& data) {
    assert(protocol_ && "Should give a protocol");
    sendRawData(protocol_->pack(cmd, data));
}

Handle Connection::sendRequest(Reply callback, const std::string& cmd, const Value& data) {
    assert(callback && "Callback must be a function");
    assert(protocol_ && "Should give a protocol");
    assert(answering_ && "No request after cancelAllRequest");
    const auto request = std::make_shared<Request>();
    request->connection = weak_from_this();
    request->reqid = ++lastRequest_;
    request->callback = std::move(callback);
    // Entered before the bytes are queued, so that the number is known whenever a reply comes.
    requests_[request->reqid] = request;
    report(Level::DEBUG, "=====sendRequest=====connection=", serial_);
    sendRawData(protocol_->packRequest(request->reqid, cmd, data));
    return Handle(request);
}

void Connection::sendResponse(int reqid, const Value& data) {
    assert(protocol_ && "Should give a protocol");
    sendRawData(protocol_->packResponse(reqid, data));
}

void Connection::onResponse(int reqid, const Value& reply) {
    const auto found = requests_.find(reqid);
    if (found == requests_.end()) return report(Level::ERROR, "Invalid request id.", reqid);
    const std::shared_ptr<Request> request = found->second;
    // Taken out before the callback runs, which may then send or cancel requests; the local
    // pointer keeps the callback alive meanwhile.
    requests_.erase(found);
    request->callback(reply);
}

void Connection::cancelAllRequest() {
    // Set first, so that a callback that sends a new request runs into the assertion in
    // sendRequest.
    answering_ = false;
    // The map is emptied before the callbacks run, so one that cancels another request doesn't
    // change the list being walked. That other one is still called.
    for (const auto& [reqid, request] : std::exchange(requests_, {}))
        request->callback(Value::of({{"err", "disconnected"}}));
}

void Connection::flush() {
    // Writes nothing itself: it only lets the next write go as far as the present end of out_.
    due_ = out_.size();
}

// Stops reading and writing but leaves the socket open and tells no handler; close does both.
void Connection::cancel() {
    running_ = false;
    frame_.cancel();
}

void Connection::close() {
    report(Level::DEBUG, "close", serial_);
    // A second close, or one without a socket, ends here, so onDisconnect is heard at most once.
    if (!socket_) return;
    // Keeps the object alive if onDisconnect drops the last pointer to it. Locking gives null
    // instead of throwing when no shared pointer owns it any more.
    const auto keep = weak_from_this().lock();
    // Gone before the handler hears of it, which may close once more.
    const std::unique_ptr<Socket> socket = std::move(socket_);
    // Ends the loop in read and the write in step, from which this may have been called. Bytes
    // still in out_ aren't sent.
    running_ = false;
    if (handler_.onDisconnect) handler_.onDisconnect(*this);
    cancel();
}
