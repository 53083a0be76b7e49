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
    const std::string base = taken(SDL_GetBasePath());
    const std::string beside = base + "package/";
    std::error_code ignored;
    return std::filesystem::exists(beside, ignored) ? beside : base + "../../package/";
}

std::string dataFolder() {
    return taken(SDL_GetPrefPath("", "quorvel"));
}
