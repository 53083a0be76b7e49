/*
 * Finds the program's folders through SDL, whose allocated path strings are copied and then freed.
 */
#include "engine/host/folders.h"

#include <SDL2/SDL.h>

#include <filesystem>
#include <memory>

namespace {
std::string taken(char* text) {
    const std::unique_ptr<char, decltype(&SDL_free)> holder(text, SDL_free);
    return text ? text : "";
}
} // namespace

std::string packageFolder() {
    namespace fs = std::filesystem;
    std::error_code ignored;
    const fs::path base = taken(SDL_GetBasePath());
    // From "/a/bin/" this tries "/a/bin/", "/a/bin" and "/a"; the root has no relative part and
    // ends it.
    for (fs::path folder = base; folder.has_relative_path(); folder = folder.parent_path())
        if (fs::exists(folder / "package", ignored)) return (folder / "package").string() + "/";
    return (base / "package").string() + "/";
}

std::string dataFolder() {
    return taken(SDL_GetPrefPath("", "quorvel"));
}
