// Reads archives.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct zip;

class Zip {
  public:
    static constexpr uint64_t maxEntry = 256 << 20; // bytes of one file, unpacked

    // The machine's own name of the archive. A broken or missing one has no entries and an error.
    explicit Zip(const std::string& path);
    // One in memory; the bytes stay with the archive.
    static Zip ofBytes(std::string bytes);

    const std::string& error() const { return error_; }
    // In the archive's order, as it names them: they may say anything, "../" included.
    std::vector<std::string> entries() const;
    bool read(std::string_view entry, std::string& bytes) const;

  private:
    Zip() = default;

    std::shared_ptr<const std::string> held_;
    std::shared_ptr<zip> archive_;
    std::string error_;
};
