/*
 * Reads property lists into Values and picks numbers out of texts in braces. parse() looks at the
 * first eight bytes and hands the text to BinaryReader or XmlReader. Each reader serves one text,
 * keeps the first error it meets and gives back nothing once there is one, so a half-read tree
 * doesn't get out. parseUri() fetches the text through files::read and then goes the same way.
 */
#include "engine/io/plist.h"

#include "engine/core/number.h"
#include "engine/io/files.h"
#include "engine/io/uri.h"

#include <algorithm>
#include <bit>
#include <charconv>
#include <cmath>
#include <pugixml.hpp>

namespace {
// Bounds the recursion of both readers, so that a deeply nested file ends in an error and not in
// an overflow of the stack.
constexpr int maxDepth = 100;

// The published binary form, version 00. Each object is decoded once, and the root is object 0.
class BinaryReader {
  public:
    explicit BinaryReader(std::string_view bytes) : bytes_(bytes) {}

    Value read() {
        if (bytes_.size() < 32) return fail("not a valid plist file.");
        // The last 32 bytes tell how to read the rest: byte 6 the width of a table entry, byte 7
        // that of a reference, and the last eight where the table starts.
        const size_t trailer = bytes_.size() - 32;
        offsetSize_ = byte(trailer + 6);
        refSize_ = byte(trailer + 7);
        table_ = number(trailer + 24, 8);
        // A width of 0 would divide by zero below, and one above 8 wouldn't fit into the 64 bits
        // of number().
        if (offsetSize_ < 1 || offsetSize_ > 8 || refSize_ < 1 || refSize_ > 8 || table_ >= trailer)
            return fail("not a valid plist file.");
        // The count comes from the room the table has, not from the file's word: a table at 100, a
        // trailer at 120 and a width of 2 make ten objects.
        objects_.resize((trailer - table_) / offsetSize_);
        Value root = object(0);
        return error.empty() ? root : Value();
    }

    std::string error;

  private:
    // Open while its contents are being decoded, done once the value can be given out again.
    struct Object {
        Value value;
        bool open = false, done = false;
    };

    // Later errors mostly follow from the first, so only that one is kept. Returning nothing lets
    // a caller fail in one statement.
    Value fail(std::string what) {
        if (error.empty()) error = std::move(what);
        return {};
    }

    // Past the end it gives 0 and notes the error, so callers may read first and look at the error
    // later.
    uint8_t byte(size_t at) {
        return at < bytes_.size() ? static_cast<uint8_t>(bytes_[at]) : (fail("Plist: cut short"), 0);
    }

    // The highest byte comes first: 01 02 is 258.
    uint64_t number(size_t at, size_t size) {
        uint64_t n = 0;
        for (size_t i = 0; i < size; ++i) n = n << 8 | byte(at + i);
        return n;
    }

    Value object(uint64_t index) {
        if (index >= objects_.size()) return fail("Plist: a reference to no object");
        // This reference outlives the recursion below only because objects_ keeps its size after
        // read() has set it.
        Object& one = objects_[index];
        if (one.done) return one.value;
        // No table of ours may lead to itself: it would never be freed.
        if (one.open) return fail("Plist: an object that holds itself");
        if (++depth_ > maxDepth) return fail("Plist: nested too deeply");
        one.open = true;
        one.value = decode(number(table_ + index * offsetSize_, offsetSize_));
        one.done = true;
        --depth_;
        return one.value;
    }

    // The upper half of the marker is the kind, the lower half a length or a detail: 0x53 is a
    // text of three bytes that follow.
    Value decode(uint64_t at) {
        const uint8_t marker = byte(at++);
        const size_t low = marker & 15;
        switch (marker >> 4) {
        case 0:
            if (marker == 0) return {};
            if (marker == 8 || marker == 9) return marker == 9;
            return fail("Plist: unknown header " + std::to_string(marker));
        case 1: {
            // The lower half is an exponent: 0 to 3 mean 1, 2, 4 or 8 bytes. The cap keeps the
            // shift and the read small until the next line refuses greater ones.
            const uint64_t n = number(at, size_t(1) << std::min<size_t>(low, 3));
            if (low > 3) return fail("Object type was not supported yet.");
            // Only eight bytes carry a sign: a single FF is 255, eight of them are -1.
            return low == 3 ? static_cast<double>(static_cast<int64_t>(n)) : static_cast<double>(n);
        }
        case 2:
            if (low == 2) return std::bit_cast<float>(static_cast<uint32_t>(number(at, 4)));
            if (low == 3) return std::bit_cast<double>(number(at, 8));
            return fail("Object type was not supported yet.");
        case 5: {
            // count() may move `at` past a separate length, so it must come before any use of
            // `at`.
            const size_t length = count(low, at);
            // The length is compared first, so that the subtraction can't wrap around.
            if (length > bytes_.size() || at > bytes_.size() - length) return fail("Plist: cut short");
            return bytes_.substr(at, length);
        }
        case 10:
            return array(at, low);
        case 13:
            return dictionary(at, low);
        default:
            return fail("Object type was not supported yet.");
        }
    }

    // 15 says that the real count follows, as an integer object.
    size_t count(size_t low, uint64_t& at) {
        if (low != 15) return low;
        // After the marker 0x5F, the bytes 10 14 mean an integer of one byte, 20, and `at` moves
        // on by two.
        const size_t size = size_t(1) << std::min(byte(at) & 15, 3);
        const uint64_t n = number(at + 1, size);
        at += 1 + size;
        return n;
    }

    // Each entry takes refSize_ bytes, so more entries than this can't be there. It also keeps the
    // products in array() and dictionary() from overflowing.
    bool fits(size_t count) { return count <= bytes_.size() / refSize_ || (fail("Plist: cut short"), false); }

    Value array(uint64_t at, size_t low) {
        const Value list = Value::of();
        const size_t length = count(low, at);
        // Entries that are nothing are left out, so those behind them move up.
        for (size_t i = 0; fits(length) && i < length && error.empty(); ++i)
            if (Value v = object(number(at + i * refSize_, refSize_)); !v.isNothing()) list.add(std::move(v));
        return list;
    }

    Value dictionary(uint64_t at, size_t low) {
        const Value made = Value::of();
        const size_t length = count(low, at);
        for (size_t i = 0; fits(length) && i < length && error.empty(); ++i) {
            const Value key = object(number(at + i * refSize_, refSize_));
            if (!key.isText()) return fail("Plist: key of dictionary is not string");
            // All keys come first, then all values: of three pairs, the second has its key at
            // reference 1 and its value at 4.
            made.set(key, object(number(at + (length + i) * refSize_, refSize_)));
        }
        return made;
    }

    std::string_view bytes_;
    size_t offsetSize_ = 0, refSize_ = 0, table_ = 0;
    std::vector<Object> objects_;
    int depth_ = 0;
};

class XmlReader {
  public:
    Value read(std::string_view text) {
        pugi::xml_document document;
        // The declaration and the document type are asked for because the checks below need them.
        // Comments and blank text make no nodes, which lets value() walk through siblings without
        // sorting them out.
        constexpr unsigned how = pugi::parse_declaration | pugi::parse_doctype | pugi::parse_escapes |
                                 pugi::parse_eol | pugi::parse_trim_pcdata;
        const auto result = document.load_buffer(text.data(), text.size(), how, pugi::encoding_utf8);
        if (!result)
            return fail("Plist: " + std::string(result.description()) + " at byte " +
                        std::to_string(result.offset + 1));
        bool declared = false, typed = false;
        for (const pugi::xml_node& node : document) {
            if (node.type() == pugi::node_declaration) {
                declared = true;
                const pugi::xml_attribute encoding = node.attribute("encoding");
                // A declaration without an encoding passes; one that names it must spell it just
                // so.
                if (encoding && std::string_view(encoding.value()) != "UTF-8")
                    return fail("plist was not encoded as UTF-8");
            } else if (node.type() == pugi::node_doctype) {
                const std::string_view type = node.value();
                typed = type.substr(0, 6) == "plist " && type.find("PropertyList-1.0.dtd") != type.npos;
            }
        }
        if (!declared || !typed) return fail("Plist: no XML declaration, or another document type");
        const pugi::xml_node root = document.child("plist");
        const pugi::xml_node only = root.first_child();
        if (!only || only.next_sibling()) return fail("Plist: not exactly one value");
        Value v = value(only, 0);
        return error.empty() ? v : Value();
    }

    std::string error;

  private:
    Value fail(std::string what) {
        if (error.empty()) error = std::move(what);
        return {};
    }

    // Goes down the tree, one call for each element. The texts are views into the document, which
    // read() keeps until the end.
    Value value(const pugi::xml_node& node, int depth) {
        const std::string_view type = node.name(), text = node.child_value();
        if (depth > maxDepth) return fail("Plist: nested too deeply");
        if (type == "string") return text;
        if (type == "true") return true;
        if (type == "false") return false;
        if (type == "integer" || type == "real") return number(type, text);
        // An empty string is a value, but an empty key or date is an error.
        if (type == "key" || type == "date") return text.empty() ? empty(type) : Value(text);
        const Value made = Value::of();
        if (type == "array") {
            for (const pugi::xml_node& child : node)
                if (error.empty()) made.add(value(child, depth + 1));
        } else if (type == "dict") {
            // Keys and values take turns as siblings, so each round steps twice: to the value
            // within the body, then to the next key.
            for (pugi::xml_node key = node.first_child(); key && error.empty(); key = key.next_sibling()) {
                if (std::string_view(key.name()) != "key")
                    return fail("Plist: a key is missing" + placeOf(key));
                const Value name = value(key, depth + 1);
                const pugi::xml_node second = key.next_sibling();
                if (!second) return fail("Plist: a value is missing" + placeOf(key));
                key = second;
                Value v = value(key, depth + 1);
                // Of equal keys the first that has a value wins.
                if (error.empty() && made[name.text()].isNothing()) made.set(name, std::move(v));
            }
        } else {
            return fail("Plist: unsupported element " + std::string(type));
        }
        return made;
    }

    static std::string placeOf(const pugi::xml_node& node) {
        return " at byte " + std::to_string(node.offset_debug() + 1);
    }

    Value empty(std::string_view type) { return fail("Empty field for type " + std::string(type)); }

    // The whole text must be the number: "0x1F" is 31 and "+5" is 5, while "12px", a bare "0x" and
    // an infinite number are errors.
    Value number(std::string_view type, std::string_view text) {
        const char* last = text.data() + text.size();
        double n = 0;
        if (text.substr(0, 2) == "0x") {
            uint64_t whole = 0;
            if (std::from_chars(text.data() + 2, last, whole, 16).ptr != last || text.size() == 2)
                return empty(type);
            return whole;
        }
        if (!text.empty() && text[0] == '+') text.remove_prefix(1);
        const size_t length = readNumber(text, n);
        return length == 0 || length != text.size() || !std::isfinite(n) ? empty(type) : Value(n);
    }
};
} // namespace

namespace plist {
Value parse(std::string_view text, std::string& error) {
    if (text.substr(0, 8) == "bplist00") {
        BinaryReader reader(text);
        const Value v = reader.read();
        // Set after a success too, which clears what the caller's text held before.
        error = reader.error;
        return v;
    }
    XmlReader reader;
    const Value v = reader.read(text);
    error = reader.error;
    return v;
}

Value parseUri(std::string_view uri, std::string& error) {
    const std::string name = uri::absolute(uri);
    std::string text;
    if (files::read(name, text)) return parse(text, error);
    error = "Cannot open uri " + name;
    return {};
}

// Takes numbers wherever they begin and skips one character where none does, so braces and commas
// need no check. "{1,2}" with a scale of 2 gives 0.5 and 1.
std::vector<double> matchInts(std::string_view text, size_t count, double scale) {
    std::vector<double> numbers;
    while (!text.empty()) {
        double n = 0;
        const size_t length = readNumber(text, n);
        if (length > 0 && std::isfinite(n)) numbers.push_back(n / scale);
        text.remove_prefix(std::max<size_t>(length, 1));
    }
    if (numbers.size() != count) numbers.clear();
    return numbers;
}
} // namespace plist
