// The one source of chance: seeded, so that a match, a bug and a test can be played again.
#pragma once

#include <cstddef>
#include <cstdint>
#include <utility>

class Random {
  public:
    explicit Random(uint64_t seed = 1) : state_(seed) {}

    // Any 64 bits.
    uint64_t next() {
        uint64_t z = (state_ += 0x9E3779B97F4A7C15u);
        z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9u;
        z = (z ^ (z >> 27)) * 0x94D049BB133111EBu;
        return z ^ (z >> 31);
    }

    // From 0 up to, not including, 1.
    double unit() { return static_cast<double>(next() >> 11) * 0x1.0p-53; }

    // From `least` up to, not including, `most`.
    double randomf(double least, double most) { return least + (most - least) * unit(); }

    // A whole number from first to last, both included; first when the range is empty.
    int64_t whole(int64_t first, int64_t last) {
        if (last <= first) return first;
        const uint64_t span = static_cast<uint64_t>(last) - static_cast<uint64_t>(first) + 1;
        return static_cast<int64_t>(static_cast<uint64_t>(first) + (span == 0 ? next() : next() % span));
    }

    // Every order of the list is as likely as any other.
    template <class List> void shuffle(List& list) {
        for (size_t i = list.size(); i > 1; --i)
            std::swap(list[i - 1], list[static_cast<size_t>(whole(0, static_cast<int64_t>(i) - 1))]);
    }

  private:
    uint64_t state_;
};
