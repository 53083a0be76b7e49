// Files by URI: "res://" the read-only package, "data://" the writable folder of this player and phone.
//
// No URI leads out of its root. An "@" before the protocol changes nothing here. Errors are texts that name
// the file; an empty one means that all went well.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace files {
// Reads a file of a package that is no folder, as on phones that keep it packed: false when there is none. Without
// `bytes` it only says whether the file is there.
using PackageReader = std::function<bool(const std::string& name, std::string* bytes)>;

// The folders behind the two roots, as the machine names them, or as the reader does.
struct Roots {
    std::string package, data;
    PackageReader reader = nullptr;
};
void setRoots(Roots roots);
const Roots& roots();

// The machine's own name of the file, or the reader's; empty when the URI names none.
std::string path(std::string_view uri);

bool exists(std::string_view uri); // a file or a folder
// False when there is no such file, or it cannot be read. A path inside an archive ("res://pack.zip##/a.png")
// works too.
bool read(std::string_view uri, std::string& bytes);

// The old file, or the new one, whole: whatever happens meanwhile. Only below "data://".
std::string write(std::string_view uri, std::string_view bytes);
// Behind what the file has, or into a new one. What goes wrong may leave a part of it there.
std::string append(std::string_view uri, std::string_view bytes);
std::string remove(std::string_view uri);
// Also one that can't be read. Many are sooner moved without waiting for the disk each time: then a loss of power may
// undo it until `sync` was called for the new folder.
std::string move(std::string_view from, std::string_view to, bool syncs = true);
void sync(std::string_view folder);
// How often the file was written, moved or removed since the program began, for whoever keeps what it has read, and how
// often any file was.
int changes(std::string_view uri);
int changes();
// With the folders above it. The second makes the folder in which a file will lie.
std::string makeFolder(std::string_view uri);
std::string makeFolderOf(std::string_view uri);
// Names in a folder, sorted; folders end with "/". None when there is no such folder.
std::vector<std::string> list(std::string_view uri);

// Tests let writing fail after so many bytes, as on a full disk; negative: never.
void setSpace(int64_t bytes);
} // namespace files
