/*
 * Wraps a socket in TLS and reports, at most once, why the other side left before anything was
 * exchanged. Results of reading and writing go through `seen`, which drops the callback at the
 * first bytes that pass, and otherwise recognises a refusal by the error text. If neither has
 * happened when the object is destroyed, the destructor reports that no TLS was spoken.
 */
#include "server/game/handshake.h"

#include "engine/core/app.h"

namespace {

class Handshake final : public Socket {
  public:
    // `socket_` is declared before `identity_` and so is initialised first: `secure` gets the
    // identity while the parameter still holds it, and it is moved away afterwards.
    Handshake(std::unique_ptr<Socket> socket, std::shared_ptr<const Identity> identity,
              std::function<void(const std::string&)> refused)
        : socket_(secure(std::move(socket), identity)), identity_(std::move(identity)),
          refused_(std::move(refused)) {}
    // A game that speaks in the clear waits for the first word, as the server does.
    ~Handshake() override { tell("spoke no TLS (the entry in their list of servers lacks it)"); }

    Stage stage(std::string& error) override { return socket_->stage(error); }
    Result read(char* into, size_t size) override { return seen(socket_->read(into, size)); }
    Result write(std::string_view bytes) override { return seen(socket_->write(bytes)); }
    std::string peer() const override { return socket_->peer(); }

  private:
    Result seen(Result result) {
        if (result.bytes > 0) refused_ = nullptr;
        if (result.over && isDoubt(result.error))
            tell(endOf(*identity_) < app().wallTime()
                     ? "found that the certificate has ended (start the server with a new one)"
                     : "didn't trust the certificate");
        return result;
    }
    // Who turns away before all of the server's proof was read resets the line, and the alert is lost.
    static bool isDoubt(const std::string& error) {
        return error.find("alert") != error.npos || error.find("reset") != error.npos ||
               error.find("Broken pipe") != error.npos;
    }
    // The callback is taken out before it is called, so once a reason was given the destructor
    // finds nothing left to tell.
    void tell(const char* reason) {
        if (const auto refused = std::exchange(refused_, nullptr)) refused(reason);
    }

    const std::unique_ptr<Socket> socket_;
    const std::shared_ptr<const Identity> identity_;
    std::function<void(const std::string&)> refused_;
};

} // namespace

std::unique_ptr<Socket> watchHandshake(std::unique_ptr<Socket> socket,
                                       std::shared_ptr<const Identity> identity,
                                       std::function<void(const std::string& reason)> refused) {
    return std::make_unique<Handshake>(std::move(socket), std::move(identity), std::move(refused));
}
