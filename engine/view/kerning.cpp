/*
 * Reads pair kerning straight from the bytes of a font's GPOS table. The constructor follows the
 * "kern" features to their lookups and keeps only the offsets of the pair subtables; `between`
 * searches these when a pair is first asked for and remembers the answer, even if it is 0.
 * Distances are in the font's units.
 */
#include "engine/view/kerning.h"

#include <algorithm>
#include <bit>

Kerning::Kerning(std::string table) : table_(std::move(table)) {
    const size_t features = word(6), lookups = word(8);
    // Several features can name the same lookup. The flags see to it that each is added once, in
    // the table's order.
    std::vector<bool> wanted(word(lookups));
    for (size_t i = 0; i < word(features); ++i) {
        const size_t record = features + 2 + i * 6;
        // `compare` throws when its start lies beyond the end, hence the min.
        if (table_.compare(std::min(record, table_.size()), 4, "kern") != 0) continue;
        const size_t feature = features + word(record + 4);
        for (size_t k = 0; k < word(feature + 2); ++k)
            if (const size_t lookup = word(feature + 4 + k * 2); lookup < wanted.size())
                wanted[lookup] = true;
    }
    for (size_t i = 0; i < wanted.size(); ++i)
        if (wanted[i]) addLookup(lookups + word(lookups + 2 + i * 2));
}

size_t Kerning::word(size_t at) const {
    // Past the end everything reads as 0, so a short or empty table gives counts of 0 and the
    // loops over them don't run.
    if (at + 2 > table_.size()) return 0;
    // The high byte comes first: 1 and 44 make 300. Without the casts a signed char would spoil
    // values from 128 on.
    return static_cast<size_t>(static_cast<uint8_t>(table_[at]) << 8 | static_cast<uint8_t>(table_[at + 1]));
}

void Kerning::addLookup(size_t lookup) {
    constexpr size_t pairs = 2, farAway = 9;
    std::vector<size_t> subtables;
    for (size_t i = 0; i < word(lookup + 4); ++i) {
        size_t type = word(lookup), subtable = lookup + word(lookup + 6 + i * 2);
        if (type == farAway) {
            // A subtable of this kind only holds the real type and a 32-bit offset, counted from
            // its own start.
            type = word(subtable + 2);
            subtable += word(subtable + 4) << 16 | word(subtable + 6);
        }
        if (type == pairs) subtables.push_back(subtable);
    }
    lookups_.push_back(std::move(subtables));
}

int Kerning::between(uint16_t first, uint16_t second) {
    if (lookups_.empty()) return 0;
    // Both glyphs share one key: 1 and 2 give 65538.
    const auto [entry, isNew] = known_.try_emplace(uint32_t(first) << 16 | second);
    if (isNew) entry->second = find(first, second);
    return entry->second;
}

int Kerning::find(uint16_t first, uint16_t second) const {
    int sum = 0;
    // Distances of different lookups add up.
    for (const std::vector<size_t>& subtables : lookups_)
        for (const size_t subtable : subtables)
            if (int distance = 0; findPair(subtable, first, second, distance)) {
                sum += distance;
                break; // the first that knows the pair decides for its lookup
            }
    return sum;
}

bool Kerning::findPair(size_t at, uint16_t first, uint16_t second, int& distance) const {
    const int covered = coverage(at + word(at + 2), first);
    if (covered < 0) return false;
    // Which of its eight numbers a value has; the advance follows the two of the place.
    const auto format = static_cast<unsigned>(word(at + 4)), format2 = static_cast<unsigned>(word(at + 6));
    const size_t length = 2 * static_cast<size_t>(std::popcount(format)),
                 both = length + 2 * static_cast<size_t>(std::popcount(format2));
    // With format 5, a horizontal place and an advance, the advance begins 2 bytes into the value.
    // Without bit 4 there is none, and the distance is 0.
    const size_t advance = 2 * static_cast<size_t>(std::popcount(format & 3));
    const auto read = [&](size_t value) { return format & 4 ? number(value + advance) : 0; };

    if (word(at) == 1) {
        // Each covered first glyph has its own list here, sorted by the second glyph, so it can be
        // halved.
        const size_t set = at + word(at + 10 + static_cast<size_t>(covered) * 2);
        size_t low = 0, high = word(set);
        while (low < high) {
            const size_t middle = (low + high) / 2, record = set + 2 + middle * (2 + both);
            if (word(record) == second) {
                distance = read(record + 2);
                return true;
            }
            if (word(record) < second)
                low = middle + 1;
            else
                high = middle;
        }
        return false;
    }
    if (word(at) != 2) return false;
    // Here glyphs are grouped in classes, and a matrix holds a value for each two. Row 2 and
    // column 3 of 5 columns, at 2 bytes each, lie at 16 + 13 * 2 = 42.
    const size_t row = classOf(at + word(at + 8), first), column = classOf(at + word(at + 10), second);
    distance = read(at + 16 + (row * word(at + 14) + column) * both);
    // A pair of covered glyphs counts as known even at distance 0, which ends the search in this
    // lookup.
    return true;
}

int Kerning::coverage(size_t at, uint16_t glyph) const {
    const size_t count = word(at + 2);
    const bool ranges = word(at) == 2;
    size_t low = 0, high = count;
    while (low < high) {
        const size_t middle = (low + high) / 2, record = at + 4 + middle * (ranges ? 6 : 2);
        const size_t first = word(record), last = ranges ? word(record + 2) : first;
        // A range from 10 to 20 that starts at index 5 gives glyph 12 the index 7. In a plain list
        // the position is the index.
        if (glyph < first)
            high = middle;
        else if (glyph > last)
            low = middle + 1;
        else
            return static_cast<int>(ranges ? word(record + 4) + glyph - first : middle);
    }
    return -1;
}

size_t Kerning::classOf(size_t at, uint16_t glyph) const {
    if (word(at) == 1) {
        const size_t first = word(at + 2);
        return glyph >= first && glyph < first + word(at + 4) ? word(at + 6 + (glyph - first) * 2) : 0;
    }
    size_t low = 0, high = word(at + 2);
    while (low < high) {
        const size_t middle = (low + high) / 2, record = at + 4 + middle * 6;
        if (glyph < word(record))
            high = middle;
        else if (glyph > word(record + 2))
            low = middle + 1;
        else
            return word(record + 4);
    }
    // A glyph that no range names belongs to class 0, which has its row and column like the
    // others.
    return 0;
}
