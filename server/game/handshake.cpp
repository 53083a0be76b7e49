#include "server/game/handshake.h"

namespace {

class Handshake final : public Socket {
  public:
    Handshake(std::unique_ptr<Socket> socket, std::function<void(const std::string&)> refused)
        : socket_(std::move(socket)), refused_(std::move(refused)) {}
    // A game that speaks in the clear waits for the first word, as the server does.
    ~Handshake() override { tell("spoke no TLS (the entry in their list of servers lacks it)"); }

    Stage stage(std::string& error) override { return socket_->stage(error); }
    Result read(char* into, size_t size) override { return seen(socket_->read(into, size)); }
    Result write(std::string_view bytes) override { return seen(socket_->write(bytes)); }
    std::string peer() const override { return socket_->peer(); }

  private:
    Result seen(Result result) {
        if (result.bytes > 0) refused_ = nullptr;
        if (result.over && result.error.find("alert") != std::string::npos)
            tell("didn't trust the certificate");
        return result;
    }
    void tell(const char* reason) {
        if (const auto refused = std::exchange(refused_, nullptr)) refused(reason);
    }

    const std::unique_ptr<Socket> socket_;
    std::function<void(const std::string&)> refused_;
};

} // namespace

std::unique_ptr<Socket> watchHandshake(std::unique_ptr<Socket> socket,
                                       std::function<void(const std::string& reason)> refused) {
    return std::make_unique<Handshake>(std::move(socket), std::move(refused));
}
