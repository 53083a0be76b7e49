/*
 * Implements the network with the system's non-blocking TCP sockets. Names are resolved on
 * detached threads whose answers a frame callback collects; connecting, reading and writing never
 * wait and report "not yet" instead. Sockets accepted by one listener share an Arrivals, which
 * spares them a system call in frames without news. At the end stands the switch through which
 * another network can take this one's place.
 */
#include "engine/core/app.h"
#include "engine/net/arrivals.h"
#include "engine/net/network.h"

#include <atomic>
#include <cerrno>
#include <system_error>
#include <thread>

#include <fcntl.h>
#include <netdb.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

namespace {

#ifdef MSG_NOSIGNAL
// Writing to a peer that has gone would otherwise raise SIGPIPE, which by default ends the
// process. Where this flag is missing, prepare() sets a socket option if there is one.
constexpr int sendFlags = MSG_NOSIGNAL;
#else
constexpr int sendFlags = 0;
#endif

std::string textOf(int code) {
    return std::system_category().message(code);
}

// An interrupted call counts as one that must wait: it is simply tried again on a later frame.
bool mustWait(int code) {
    return code == EAGAIN || code == EWOULDBLOCK || code == EINTR;
}

// Needed for accepted sockets as well, since they don't reliably inherit the listener's flags.
void prepare(int fd) {
    fcntl(fd, F_SETFL, fcntl(fd, F_GETFL, 0) | O_NONBLOCK);
    fcntl(fd, F_SETFD, FD_CLOEXEC);
    const int yes = 1;
    // Messages are small and each is waited for.
    setsockopt(fd, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
#ifdef SO_NOSIGPIPE
    setsockopt(fd, SOL_SOCKET, SO_NOSIGPIPE, &yes, sizeof yes);
#endif
}

// The address holds the raw bytes of a sockaddr. Copying them gives the alignment that a string
// doesn't promise, and what they don't fill stays zero.
sockaddr_storage placeOf(const Network::Address& address) {
    sockaddr_storage place{};
    address.copy(reinterpret_cast<char*>(&place), sizeof place);
    return place;
}

class TcpSocket final : public Socket {
  public:
    // One of a listener's many only reads when `arrivals` has news of it.
    TcpSocket(int fd, int error, std::shared_ptr<Arrivals> arrivals = nullptr)
        : fd_(fd), error_(error), arrivals_(std::move(arrivals)) {
        // Arrivals gets a reference to hasNews_, so this object must stay where it is. If watching
        // fails, arrivals_ is dropped and each read asks the system itself.
        if (arrivals_ && !arrivals_->watch(fd_, hasNews_)) arrivals_ = nullptr;
    }
    ~TcpSocket() override {
        // Before close(): a closed descriptor can't be taken from the queue by its number, and the
        // count of watched ones would stay too high.
        if (arrivals_) arrivals_->forget(fd_);
        if (fd_ >= 0) close(fd_);
    }

    Stage stage(std::string& error) override {
        if (connected_) return Stage::connected;
        pollfd one{fd_, POLLOUT, 0};
        // A socket that failed when it was opened, perhaps with no descriptor at all, brings its
        // error along and skips the poll.
        if (error_ == 0 && poll(&one, 1, 0) <= 0) return Stage::connecting;
        // A refused connect shows as writable too: only the pending error tells.
        socklen_t size = sizeof error_;
        if (error_ == 0 && getsockopt(fd_, SOL_SOCKET, SO_ERROR, &error_, &size) != 0) error_ = errno;
        if (error_ == 0 && (one.revents & (POLLERR | POLLNVAL))) error_ = ECONNABORTED;
        if (error_ != 0) {
            error = textOf(error_);
            return Stage::failed;
        }
        // Remembered, so later calls cost no poll; errors after this show in read and write.
        connected_ = true;
        return Stage::connected;
    }

    Result read(char* into, size_t size) override {
        if (arrivals_ && !hasNews_) return {};
        // A full buffer keeps the flag up, as more may be waiting. Lowering it loses nothing:
        // epoll reports unread bytes anew each frame. A real error keeps it up too, so the next
        // read asks again.
        const ssize_t got = recv(fd_, into, size, 0);
        // Less than there was room for is all that has come. An end stays.
        hasNews_ = got < 0 ? !mustWait(errno) : got == 0 || static_cast<size_t>(got) == size;
        if (got > 0) return {static_cast<size_t>(got), false, ""};
        // Asking for 0 bytes also yields 0, which says nothing about the peer.
        if (got == 0) return {0, size > 0, ""};
        return failure(errno);
    }

    Result write(std::string_view bytes) override {
        const ssize_t put = send(fd_, bytes.data(), bytes.size(), sendFlags);
        return put >= 0 ? Result{static_cast<size_t>(put), false, ""} : failure(errno);
    }

    // An IPv6 household has as many addresses as it likes, all with the same first half.
    std::string peer() const override {
        sockaddr_storage place{};
        socklen_t size = sizeof place;
        if (getpeername(fd_, reinterpret_cast<sockaddr*>(&place), &size) != 0) return "";
        if (place.ss_family == AF_INET)
            return {reinterpret_cast<const char*>(&reinterpret_cast<sockaddr_in&>(place).sin_addr), 4};
        if (place.ss_family != AF_INET6) return "";
        const in6_addr& at = reinterpret_cast<sockaddr_in6&>(place).sin6_addr;
        const char* bytes = reinterpret_cast<const char*>(&at);
        // An IPv4 peer on an IPv6 listener has its four bytes at the end, so it gets the same
        // household as on an IPv4 listener.
        return IN6_IS_ADDR_V4MAPPED(&at) ? std::string(bytes + 12, 4) : std::string(bytes, 8);
    }

  private:
    static Result failure(int code) { return mustWait(code) ? Result{} : Result{0, true, textOf(code)}; }

    int fd_;
    int error_; // of connecting
    bool connected_ = false;
    bool hasNews_ = true; // as far as is known
    std::shared_ptr<Arrivals> arrivals_;
};

class TcpListener final : public Listener {
  public:
    explicit TcpListener(int fd) : fd_(fd) {}
    ~TcpListener() override { close(fd_); }

    std::unique_ptr<Socket> accept() override {
        // Doesn't block, as listen() has prepared the descriptor. Nobody waiting and a failed
        // accept look alike to the caller.
        const int fd = ::accept(fd_, nullptr, nullptr);
        if (fd < 0) return nullptr;
        prepare(fd);
        if (!arrivals_) arrivals_ = std::make_shared<Arrivals>();
        return std::make_unique<TcpSocket>(fd, 0, arrivals_);
    }

    int port() const override {
        sockaddr_storage place{};
        socklen_t size = sizeof place;
        // Asked of the system, because a listener opened with port 0 learns its number only from
        // there.
        getsockname(fd_, reinterpret_cast<sockaddr*>(&place), &size);
        return ntohs(place.ss_family == AF_INET6 ? reinterpret_cast<sockaddr_in6&>(place).sin6_port
                                                 : reinterpret_cast<sockaddr_in&>(place).sin_port);
    }

  private:
    int fd_;
    std::shared_ptr<Arrivals> arrivals_; // its sockets may outlive it
};

// Filled by the resolving thread and read on the frame. `ready` is the only guard: it is set last
// and checked first, so the other two are complete when seen and are not written again.
struct Answer {
    std::string error;
    std::vector<Network::Address> addresses;
    std::atomic<bool> ready = false;
};

void resolve(Answer& answer, const std::string& host, int port, int flags) {
    addrinfo wish{}, *first = nullptr;
    wish.ai_family = AF_UNSPEC;
    wish.ai_socktype = SOCK_STREAM;
    wish.ai_flags = AI_NUMERICSERV | flags;
    if (getaddrinfo(host.c_str(), std::to_string(port).c_str(), &wish, &first) == 0) {
        for (const addrinfo* one = first; one; one = one->ai_next)
            answer.addresses.emplace_back(reinterpret_cast<const char*>(one->ai_addr), one->ai_addrlen);
        freeaddrinfo(first);
    }
    if (answer.addresses.empty()) answer.error = "getaddrinfo failed";
    answer.ready = true;
}

// The thread that resolves shares the answer only: callbacks are made and dropped on the frame.
struct Lookup final : Cancellable {
    // Doesn't stop the thread, which holds its own share of the answer; its result is just never
    // told.
    void cancel() override {
        frame.cancel();
        found = nullptr;
    }

    void look() {
        if (!answer->ready) return;
        const Network::Found tell = std::move(found);
        cancel();
        if (tell) tell(answer->error, answer->addresses);
    }

    std::shared_ptr<Answer> answer = std::make_shared<Answer>();
    Network::Found found;
    Handle frame;
};

class TcpNetwork final : public Network {
  public:
    Handle lookup(const std::string& host, int port, Found found) override {
        const auto one = std::make_shared<Lookup>();
        one->found = std::move(found);
        one->frame = app().root()->onFrame([one](double, double) { one->look(); });
        try {
            // One thread for each name: a lookup that hangs holds up no other, nor the program's end.
            std::thread([answer = one->answer, host, port] { resolve(*answer, host, port, 0); }).detach();
        } catch (const std::system_error&) {
            // No thread could be started. Only numeric addresses are tried here, because asking a
            // name server would hold up the frame; names fail. The answer still waits for look(),
            // so the callback comes on a later frame as usual.
            resolve(*one->answer, host, port, AI_NUMERICHOST);
        }
        return Handle(one);
    }

    std::unique_ptr<Socket> open(const Address& address) override {
        sockaddr_storage place = placeOf(address);
        const int fd = socket(place.ss_family, SOCK_STREAM, 0);
        // Failures go into the socket, not to the caller: stage() reports them like a refused
        // connection.
        if (fd < 0) return std::make_unique<TcpSocket>(fd, errno);
        prepare(fd);
        const auto size = static_cast<socklen_t>(address.size());
        // EINPROGRESS is the usual answer of a non-blocking connect, and after EINTR connecting
        // goes on as well; stage() finds out how it ends.
        const bool begun = connect(fd, reinterpret_cast<sockaddr*>(&place), size) == 0 ||
                           errno == EINPROGRESS || errno == EINTR;
        return std::make_unique<TcpSocket>(fd, begun ? 0 : errno);
    }

    // Resolves on the calling thread, so a host name can hold it up. The first address that can be
    // bound wins; if none can, `error` keeps the reason of the last one tried.
    std::unique_ptr<Listener> listen(const std::string& host, int port, std::string& error) override {
        Answer answer;
        resolve(answer, host, port, AI_PASSIVE);
        error = answer.error;
        for (const Address& address : answer.addresses) {
            sockaddr_storage place = placeOf(address);
            const int fd = socket(place.ss_family, SOCK_STREAM, 0), yes = 1;
            if (fd >= 0) {
                prepare(fd);
                // Lets a restarted program take its port again while old connections of it are
                // still in TIME_WAIT.
                setsockopt(fd, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
                if (bind(fd, reinterpret_cast<sockaddr*>(&place), static_cast<socklen_t>(address.size())) ==
                        0 &&
                    ::listen(fd, SOMAXCONN) == 0) {
                    error.clear();
                    return std::make_unique<TcpListener>(fd);
                }
            }
            // Read before close(), which may overwrite errno.
            error = textOf(errno);
            if (fd >= 0) close(fd);
        }
        return nullptr;
    }
};

Network* replacement = nullptr;

} // namespace

// Looks at the replacement on each call, so a reference kept from before a switch still means the
// old network.
Network& network() {
    static TcpNetwork own;
    return replacement ? *replacement : own;
}

// Handing the returned pointer back undoes the switch, also when it is null.
Network* replaceNetwork(Network* other) {
    return std::exchange(replacement, other);
}
