/*
 * Edits UTF-8 text by whole characters while counting the caret in bytes. before() and after()
 * pass over continuation bytes, and erasing and moving rest on them. setText() goes through
 * insert(), so the limit and the filter hold for it too.
 */
#include "engine/host/lineeditor.h"

#include "engine/core/utf8.h"

#include <algorithm>

namespace {
bool startsCharacter(char byte) {
    return (static_cast<unsigned char>(byte) & 0xC0) != 0x80;
}

size_t length(std::string_view text) {
    return static_cast<size_t>(std::count_if(text.begin(), text.end(), startsCharacter));
}
} // namespace

size_t LineEditor::before(size_t at) const {
    if (at > 0) --at;
    while (at > 0 && !startsCharacter(text_[at])) --at;
    return at;
}

size_t LineEditor::after(size_t at) const {
    if (at < text_.size()) ++at;
    while (at < text_.size() && !startsCharacter(text_[at])) ++at;
    return at;
}

void LineEditor::setText(std::string_view text) {
    text_.clear();
    composition_.clear();
    caret_ = 0;
    insert(text);
}

void LineEditor::insert(std::string_view text) {
    composition_.clear();
    std::string clean;
    // Counts characters, not bytes: "é" takes two bytes but one of the 1000. At the limit nothing
    // is added.
    size_t room = longest - std::min(length(text_), longest);
    for (size_t at = 0; at < text.size() && room > 0;) {
        const uint32_t character = nextUtf8(text, at);
        // Left out before room is counted, so a control character costs none.
        if (character < 32 || character == 127) continue;
        appendUtf8(clean, character);
        --room;
    }
    text_.insert(caret_, clean);
    caret_ += clean.size();
}

void LineEditor::eraseBefore() {
    const size_t from = before(caret_);
    text_.erase(from, caret_ - from);
    caret_ = from;
}

void LineEditor::eraseAfter() {
    text_.erase(caret_, after(caret_) - caret_);
}

void LineEditor::move(int characters) {
    for (; characters < 0 && caret_ > 0; ++characters) caret_ = before(caret_);
    for (; characters > 0 && caret_ < text_.size(); --characters) caret_ = after(caret_);
}

void LineEditor::moveTo(size_t byte) {
    // In "é" byte 1 lies inside the letter and becomes 0. The end of the text is a valid place.
    caret_ = std::min(byte, text_.size());
    while (caret_ > 0 && caret_ < text_.size() && !startsCharacter(text_[caret_])) --caret_;
}
