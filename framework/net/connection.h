// One connection to a peer: numbers requests, hands each reply to its callback and all else to the handler.
#pragma once

#include "engine/net/network.h"
#include "framework/net/protocol.h"

#include <map>
#include <optional>

// Runs on the app's frames and on no agent of a screen. Whoever holds it last closes it, silently; it may be
// let go of, or closed, from inside any of its callbacks.
class Connection : public std::enable_shared_from_this<Connection> {
  public:
    // Each may be missing.
    struct Handler {
        std::function<void(Connection&)> onConnect;
        // Once, at whatever ends the connection.
        std::function<void(Connection&)> onDisconnect;
        // Every message that is no reply; `body` only with protocols that have one.
        std::function<void(Connection&, const std::string& cmd, const Value& message,
                           const std::string& body)>
            onRequest;
        // What cannot be read is told to the first of these that is there; then the connection closes.
        std::function<void(Connection&, const std::string&error)> onProtocolError, onError;
        // Every chunk before it is read. An answer takes the chunk's place.
        std::function<std::optional<std::string>(Connection&, std::string_view bytes)> onRawData;
        // Without a protocol: every chunk.
        std::function<void(Connection&, std::string_view bytes)> onData;
    };

    struct Args {
        std::string host;
        int port = 0;
        std::string address; // "host:port", in place of the two
        std::shared_ptr<const Protocol> protocol;
        Handler handler;
        // By TLS, with a peer that proves this name. Empty: in the clear.
        std::string name = {};
    };

    using Opened =
        std::function<void(const std::string& error, const std::shared_ptr<Connection>& connection)>;
    using Reply = std::function<void(const Value& reply)>;

    Connection(const Connection&) = delete;
    Connection& operator=(const Connection&) = delete;
    ~Connection() { frame_.cancel(); }

    // Calls back once, on a later frame, unless it is cancelled. There is no time limit.
    static Handle asyncConnect(Args args, Opened callback);
    // For a socket that a listener has accepted.
    static std::shared_ptr<Connection> newWithAcceptor(std::shared_ptr<const Protocol> protocol,
                                                       Handler handler, std::unique_ptr<Socket> socket);

    // What is sent leaves with the next frame, all in one piece.
    void sendRawData(std::string_view bytes);
    void sendMessage(const std::string& cmd, const Value& data);
    // The callback gets the whole reply, an "err" in it included. It stays silent when the handle is
    // cancelled or the connection ends before the reply.
    Handle sendRequest(Reply callback, const std::string& cmd, const Value& data);
    void sendResponse(int reqid, const Value& data);
    // Answers all that are pending with the "err" "disconnected". No request can be sent any more.
    void cancelAllRequest();

    // While it is set, what is sent waits for `flush`, or is taken back.
    bool buffed = false;
    void flush();
    bool isWaiting() const { return due_ < out_.size(); }
    void takeBack() { out_.resize(due_); }

    // So many messages are read in a frame; the others wait for the next one. 0: all.
    int mostMessages = 0;

    // Stops reading and writing, but leaves the socket open.
    void cancel();
    void close();
    void shutdown() { close(); }

    // True from the moment it is established; closing does not change it.
    bool isConnected() const { return connected_; }
    bool isOpen() const { return socket_ != nullptr; }
    // Why it has ended: the peer has closed it in good order, or has sent what can't be read.
    bool wasEndedByPeer() const { return endedByPeer_; }
    // The app's time when the last bytes came, also of a message that isn't whole yet; 0 before the first.
    double heardAt() const { return heardAt_; }
    // Bytes that wait to be written.
    size_t unsent() const { return out_.size() - written_; }

  private:
    struct Request;

    Connection(std::shared_ptr<const Protocol> protocol, Handler handler);

    void start(std::unique_ptr<Socket> socket);
    void step();
    void read();
    void write();
    void process(std::string_view chunk);
    void parse(std::string_view chunk);
    bool isFull() const { return mostMessages > 0 && messages_ >= mostMessages; }
    void onResponse(int reqid, const Value& reply);
    void onBroken(const std::string& error);

    const int serial_; // tells connections apart in the log
    std::shared_ptr<const Protocol> protocol_;
    Handler handler_;
    std::unique_ptr<Socket> socket_;
    std::unique_ptr<Parser> parser_;
    Handle frame_;
    std::map<int, std::shared_ptr<Request>> requests_;
    int lastRequest_ = 0;
    bool answering_ = true; // until cancelAllRequest
    bool connected_ = false;
    bool endedByPeer_ = false;
    double heardAt_ = 0;
    bool running_ = false;    // reads and writes
    bool processing_ = false; // a chunk: what is sent meanwhile leaves together
    int messages_ = 0;        // read in this frame
    std::string out_;         // handed over for sending, the written part not yet dropped
    size_t written_ = 0;      // of out_
    size_t due_ = 0;          // how much of out_ may leave
};
