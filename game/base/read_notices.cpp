/*
 * Keeps, for each board, a list of fingerprints of the notices that were read, and compares those
 * of a new list with it. A notice whose wording or time changes gets another fingerprint and so
 * counts as unread again.
 */
#include "game/base/read_notices.h"

#include "game/base/cache.h"

#include <algorithm>
#include <cstdio>
#include <vector>

namespace {
constexpr const char* kept = "readNotices";

// Of what is read in it.
std::string signOf(const Value& notice) {
    uint64_t sign = 14695981039346656037u;
    const auto add = [&sign](const std::string& text) {
        // The line break ends each field, so that "ab" and "c" don't give the same sign as "a" and
        // "bc". The cast keeps bytes above 127 from being taken as negative where char is signed.
        for (const char c : text + '\n') sign = (sign ^ static_cast<unsigned char>(c)) * 1099511628211u;
    };
    for (const char* field : {"tag", "title", "content"}) {
        add(notice["notice"][field].text());
        add(notice[field].text());
    }
    add(notice["time"].text());
    // Sixteen hex digits and the closing zero.
    char text[17];
    std::snprintf(text, sizeof text, "%016llx", static_cast<unsigned long long>(sign));
    return text;
}

std::vector<Value> signsOf(const Value& notices) {
    std::vector<Value> signs;
    for (int i = 1; i <= notices.size(); ++i)
        if (notices[i].isTable()) signs.push_back(signOf(notices[i]));
    return signs;
}
} // namespace

bool hasUnread(const std::string& board, const Value& notices) {
    const Value read = cache::getData(kept)[board];
    const std::vector<Value> known = read.isTable() ? read.table()->list() : std::vector<Value>();
    const std::vector<Value> signs = signsOf(notices);
    return std::any_of(signs.begin(), signs.end(), [&](const Value& sign) {
        return std::find(known.begin(), known.end(), sign) == known.end();
    });
}

void markRead(const std::string& board, const Value& notices) {
    const Value signs = Value::list();
    for (const Value& sign : signsOf(notices)) signs.add(sign);
    // Only the signs of the notices given now are saved, without those known before, so the list
    // grows no longer than the board.
    cache::saveValueWithKey(kept, board, signs);
}
