#include "engine/view/hooks.h"

#include <pugixml.hpp>

#include <cstdio>
#include <fstream>
#include <iterator>

namespace {
bool readPlain(const std::string& path, std::string& bytes) {
    std::ifstream file(path, std::ios::binary);
    if (!file) return false;
    bytes.assign(std::istreambuf_iterator<char>(file), {});
    return !file.bad();
}

Value valueOf(const pugi::xml_node& node, int depth) {
    const std::string_view kind = node.name();
    if (kind == "integer" || kind == "real") return node.text().as_double();
    if (kind == "true" || kind == "false") return kind == "true";
    if (kind != "dict" && kind != "array") return node.text().get();
    const Value table = Value::of();
    std::string key;
    for (const pugi::xml_node child : node.children()) {
        if (depth > 32) break;
        if (std::string_view(child.name()) == "key")
            key = child.text().get();
        else if (kind == "dict")
            table.set(key, valueOf(child, depth + 1));
        else
            table.add(valueOf(child, depth + 1));
    }
    return table;
}

Value readPlist(const std::string& uri) {
    std::string bytes;
    pugi::xml_document document;
    if (!viewHooks().read(uri, bytes) || !document.load_buffer(bytes.data(), bytes.size())) return {};
    const pugi::xml_node root = document.child("plist").first_child();
    return root ? valueOf(root, 0) : Value();
}
} // namespace

ViewHooks& viewHooks() {
    static ViewHooks hooks{
        [](const std::string& uri) { return Resource{uri}; },
        readPlain,
        readPlist,
        [](const std::string& line) { std::fprintf(stderr, "%s\n", line.c_str()); },
    };
    return hooks;
}
