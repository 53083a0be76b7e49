/*
 * Asks epoll once a frame, without waiting, which watched sockets are readable, and raises the
 * flag that each was registered with. It keeps a bare pointer to that flag, so flag and socket
 * must stay until forget. Lowering the flag is the reader's part.
 */
#include "engine/net/arrivals.h"

#ifdef __linux__

#include "engine/core/app.h"

#include <vector>

#include <sys/epoll.h>
#include <unistd.h>

Arrivals::Arrivals() : queue_(epoll_create1(EPOLL_CLOEXEC)) {
    frames_ = app().root()->onFrame([this](double, double) { follow(); });
}

Arrivals::~Arrivals() {
    frames_.cancel();
    if (queue_ >= 0) close(queue_);
}

bool Arrivals::watch(int socket, bool& news) {
    epoll_event wish{};
    wish.events = EPOLLIN;
    wish.data.ptr = &news;
    if (epoll_ctl(queue_, EPOLL_CTL_ADD, socket, &wish) != 0) return false;
    ++watched_;
    return true;
}

void Arrivals::forget(int socket) {
    if (epoll_ctl(queue_, EPOLL_CTL_DEL, socket, nullptr) == 0) --watched_;
}

void Arrivals::follow() {
    if (watched_ == 0) return;
    static std::vector<epoll_event> events;
    // Ten watched sockets get twenty slots, so the buffer needn't grow with each newcomer.
    // epoll_wait refuses a size of 0, hence the return above.
    if (events.size() < watched_) events.resize(watched_ * 2);
    const int count = epoll_wait(queue_, events.data(), static_cast<int>(events.size()), 0);
    for (int i = 0; i < count; ++i) *static_cast<bool*>(events[static_cast<size_t>(i)].data.ptr) = true;
}

#else

Arrivals::Arrivals() : queue_(-1) {}
Arrivals::~Arrivals() = default;
bool Arrivals::watch(int, bool&) {
    return false;
}
void Arrivals::forget(int) {}

#endif
