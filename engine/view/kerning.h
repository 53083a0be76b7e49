// How close letters stand to each other, from the positioning table of a font (GPOS), which FreeType doesn't
// read.
#pragma once

#include <cstdint>
#include <string>
#include <unordered_map>
#include <vector>

// Any bytes can be read: what is broken has no pairs.
class Kerning {
  public:
    explicit Kerning(std::string table);

    // In font units; negative is closer.
    int between(uint16_t first, uint16_t second);

  private:
    size_t word(size_t at) const; // 0 beyond the end
    int number(size_t at) const { return static_cast<int16_t>(word(at)); }
    void addLookup(size_t lookup);
    int find(uint16_t first, uint16_t second) const;
    bool findPair(size_t subtable, uint16_t first, uint16_t second, int& distance) const;
    int coverage(size_t at, uint16_t glyph) const; // -1: not covered
    size_t classOf(size_t at, uint16_t glyph) const;

    std::string table_;
    std::vector<std::vector<size_t>> lookups_; // places of their subtables of pairs
    std::unordered_map<uint32_t, int> known_;
};
