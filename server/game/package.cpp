/*
 * Climbs from the program's real folder, links resolved, to the first one that holds "package";
 * the root itself isn't tried.
 */
#include "server/game/package.h"

#include <filesystem>

std::string packageAround(const char* program) {
    namespace fs = std::filesystem;
    std::error_code ignored;
    for (fs::path at = fs::canonical(program, ignored).parent_path(); at.has_relative_path();
         at = at.parent_path())
        if (fs::exists(at / "package", ignored)) return (at / "package").string() + "/";
    return "";
}
