#include "server/game/request_memory.h"

#include "framework/net/connection.h"

#include <algorithm>

namespace {

constexpr size_t most = 200;

// The same but for its number.
bool alike(const Value& a, const Value& b) {
    const auto& fields = a.table()->fields();
    if (fields.size() != b.table()->fields().size()) return false;
    return std::all_of(fields.begin(), fields.end(), [&](const Value::Field& one) {
        return one.key.text() == "seqid" || one.value.same(b.table()->get(one.key));
    });
}

// The same words after an answer that has reached the client are a new wish.
bool isDone(const RequestMemory::Entry& entry) {
    return !entry.reply.isNothing() && entry.end <= entry.connection->arrived();
}

} // namespace

void RequestMemory::resumed() {
    std::erase_if(entries_, [](const auto& entry) { return isDone(*entry); });
    open_.insert(open_.begin(), entries_.begin(), entries_.end());
    entries_.clear();
}

std::shared_ptr<RequestMemory::Entry> RequestMemory::find(const Value& request, int seqid,
                                                          const std::shared_ptr<Connection>& connection) {
    for (const auto& entry : entries_)
        if (entry->seqid == seqid && alike(entry->request, request)) return entry;
    // What had arrived was asked before what had not: from the first new one on, all are new.
    while (!open_.empty()) {
        const auto entry = open_.front();
        open_.pop_front();
        if (!alike(entry->request, request)) continue;
        entry->seqid = seqid;
        entry->connection = connection;
        entries_.push_back(entry);
        return entry;
    }
    return nullptr;
}

std::shared_ptr<RequestMemory::Entry> RequestMemory::add(const Value& request, int seqid,
                                                         const std::shared_ptr<Connection>& connection) {
    if (entries_.size() >= most) entries_.pop_front();
    entries_.push_back(std::make_shared<Entry>(Entry{request, seqid, connection, {}, 0}));
    return entries_.back();
}
