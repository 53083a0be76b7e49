#include "server/game/memory.h"

#include "engine/core/app.h"

#include <algorithm>

namespace {

// The client hangs up after half a minute without a reply. So what was answered a minute before its last word
// has reached it, and the same request coming again is a new wish.
constexpr double longAgo = 60;
// All that is asked again leaves the client in one piece, with the first message after the resume.
constexpr double onePiece = 5;
constexpr size_t most = 200;

// The same but for its number.
bool alike(const Value& a, const Value& b) {
    const auto& fields = a.table()->fields();
    if (fields.size() != b.table()->fields().size()) return false;
    return std::all_of(fields.begin(), fields.end(), [&](const Value::Field& one) {
        return one.key.text() == "seqid" || one.value.same(b.table()->get(one.key));
    });
}

} // namespace

void Memory::resumed() {
    before_.insert(before_.end(), entries_.begin(), entries_.end());
    entries_.clear();
    until_ = 0;
}

void Memory::heard() {
    if (until_ == 0) until_ = app().time() + onePiece;
}

std::shared_ptr<Memory::Entry> Memory::find(const Value& request, int seqid,
                                            const std::shared_ptr<Connection>& connection) {
    for (const auto& entry : entries_)
        if (entry->seqid == seqid && alike(entry->request, request)) return entry;
    if (app().time() <= until_)
        while (!before_.empty()) {
            const auto entry = before_.front();
            before_.pop_front();
            if (!alike(entry->request, request)) continue;
            entry->seqid = seqid;
            entry->connection = connection;
            entry->at = app().time();
            entries_.push_back(entry);
            return entry;
        }
    // What arrived before the break was asked before what did not: from the first new one on, all are new.
    before_.clear();
    return nullptr;
}

std::shared_ptr<Memory::Entry> Memory::add(const Value& request, int seqid,
                                           const std::shared_ptr<Connection>& connection) {
    const double now = app().time();
    std::erase_if(entries_,
                  [&](const auto& entry) { return !entry->reply.isNothing() && entry->at < now - longAgo; });
    if (entries_.size() >= most) entries_.pop_front();
    entries_.push_back(std::make_shared<Entry>(Entry{request, seqid, connection, {}, now}));
    return entries_.back();
}
