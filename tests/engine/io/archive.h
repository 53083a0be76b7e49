// A small archive: "a.txt" holds "hello", "b/c.txt" a hundred times "x".
#pragma once

#include <charconv>
#include <string>
#include <string_view>

// Each call builds a new string, so a caller may cut or spoil its own.
inline std::string smallArchive() {
    constexpr std::string_view digits =
        "504B03041400000000000000210086A61036050000000500000005000000612E74787468656C6C6F504B030414000000"
        "0800000021008F5D0E5E060000006400000007000000622F632E747874ABA8A03D0000504B0102140314000000000000"
        "00210086A610360500000005000000050000000000000000000000800100000000612E747874504B0102140314000000"
        "0800000021008F5D0E5E0600000064000000070000000000000000000000800128000000622F632E747874504B050600"
        "0000000200020068000000530000000000";
    std::string bytes(digits.size() / 2, '\0');
    for (size_t i = 0; i < bytes.size(); ++i) {
        // Two digits make one byte, as "1F" makes 31. from_chars stops at the given end and needs
        // no closing zero, and the cast brings values above 127 into a char.
        unsigned byte = 0;
        std::from_chars(digits.data() + i * 2, digits.data() + i * 2 + 2, byte, 16);
        bytes[i] = static_cast<char>(byte);
    }
    return bytes;
}
