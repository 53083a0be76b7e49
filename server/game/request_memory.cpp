/*
 * Keeps requests by number together with their replies, and in `bytes_` the size of the replies it
 * holds. A request is added while its reply is empty; answered fills that in and then trims the
 * store.
 */
#include "server/game/request_memory.h"

#include "framework/net/connection.h"

#include <algorithm>

namespace {
constexpr size_t most = 256 << 10; // bytes of replies that a client leaves unconfirmed
} // namespace

std::shared_ptr<RequestMemory::Entry> RequestMemory::find(int64_t number) const {
    const auto found = entries_.find(number);
    return found == entries_.end() ? nullptr : found->second;
}

void RequestMemory::add(const std::shared_ptr<Entry>& entry) {
    std::erase_if(entries_, [&](const auto& one) {
        // Requests still being worked on stay, even when their numbers are confirmed.
        if (one.first > entry->confirmed || one.second->reply.empty()) return false;
        bytes_ -= one.second->reply.size();
        return true;
    });
    entries_[entry->number] = entry;
}

void RequestMemory::forget(int64_t number) {
    const auto found = entries_.find(number);
    if (found == entries_.end()) return;
    bytes_ -= found->second->reply.size();
    entries_.erase(found);
}

void RequestMemory::clear() {
    // Others may still share the entry, so it lets go of its connection here.
    for (const auto& one : entries_) one.second->connection = nullptr;
    entries_.clear();
    bytes_ = 0;
}

void RequestMemory::answered(Entry& entry, std::string reply) {
    entry.reply = std::move(reply);
    entry.connection = nullptr;
    // Forgotten or cleared meanwhile: its reply must not be counted.
    if (!entries_.count(entry.number)) return;
    bytes_ += entry.reply.size();
    for (auto one = entries_.begin(); bytes_ > most && one != entries_.end();) {
        // The map runs from the lowest number up, so older replies go first.
        if (one->second->reply.empty() || one->first == entry.number) {
            ++one;
            continue;
        }
        bytes_ -= one->second->reply.size();
        one = entries_.erase(one);
    }
}
