/*
 * Turns URIs into names of the machine and reads, writes, moves, lists and counts files under
 * them. placeOf decides where a URI leads, and the functions that change something also ask
 * writable() before they touch the disk. What they change goes through note(), so that changes()
 * can tell a keeper of old contents to read again. The roots, the space left and the counts are
 * globals that all calls share, so setRoots belongs before the first use of a file.
 */
#include "engine/io/files.h"

#include "engine/io/uri.h"
#include "engine/io/zip.h"

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <dirent.h>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>
#include <unordered_map>

namespace {
files::Roots where{"build/package", "."};
// Bytes that may still be written: negative is no limit, 0 a full disk.
int64_t space = -1;
std::unordered_map<std::string, int> changed; // how often, by the machine's names
int changesOfAll = 0;

void note(const std::string& file) {
    ++changed[file];
    ++changesOfAll;
}

// Takes the reason from errno, so it must run before another call of the system can change that.
std::string fault(std::string_view what, std::string_view uri) {
    return std::string(what) + " " + std::string(uri) + ": " + std::strerror(errno);
}

// Judges the root as it is written. A relative URI is refused, since it would lead to the package,
// and so is a path inside an archive, whose root ends in "##/".
bool writable(std::string_view uri) {
    const std::string root = uri::splitRoot(uri).first;
    return root == "data://" || root == "@data://";
}

std::string refused(std::string_view uri) {
    return "Cannot write " + std::string(uri) + ": not a place for data";
}

// The system may take fewer bytes than offered, so this goes on until none are left. With a space
// of 10 and 25 bytes to write, 10 reach the file and the next round fails.
bool putAll(int file, std::string_view bytes) {
    while (!bytes.empty()) {
        // Sets errno itself, so that fault() tells of a full disk as it would of a real one.
        if (space == 0) return errno = ENOSPC, false;
        const size_t most = space < 0 ? bytes.size() : std::min(bytes.size(), static_cast<size_t>(space));
        const ssize_t put = ::write(file, bytes.data(), most);
        if (put < 0 && errno == EINTR) continue;
        if (put < 0) return false;
        if (space > 0) space -= put;
        bytes.remove_prefix(static_cast<size_t>(put));
    }
    return true;
}

struct Place {
    std::string name;
    bool isPacked = false; // the reader's, and no file of the machine
};

Place placeOf(std::string_view uri) {
    // A zero byte would end the name early once it is passed as a C string, and another file would
    // be meant.
    if (uri.find('\0') != uri.npos) return {};
    // Made absolute, so that ".." ends at the root.
    const auto [root, rest] = uri::splitRoot(
        uri::normalize(uri::splitRoot(uri).first.empty() ? uri::absolute(uri) : std::string(uri)));
    const std::string_view bare =
        root.empty() || root[0] != '@' ? std::string_view(root) : std::string_view(root).substr(1);
    if (bare == "res://") return {where.package + "/" + rest, where.reader != nullptr};
    if (bare == "data://") return {where.data + "/" + rest};
    return {};
}

// A packed archive is no file that Zip could open by name, so its bytes are first read into
// memory.
Zip archiveAt(std::string_view uri) {
    const auto [name, isPacked] = placeOf(uri);
    if (!isPacked) return Zip(name);
    std::string bytes;
    where.reader(name, &bytes);
    return Zip::ofBytes(std::move(bytes));
}

// A renamed file is only safe once its folder has reached the disk.
void syncFolder(const std::string& file) {
    // Keeps the last slash: "save/a.txt" gives "save/".
    const int folder = open(file.substr(0, file.rfind('/') + 1).c_str(), O_RDONLY | O_DIRECTORY);
    if (folder < 0) return;
    fsync(folder);
    close(folder);
}
} // namespace

namespace files {
void setRoots(Roots roots) {
    where = std::move(roots);
    // A packed file has one name alone: "a/b" isn't "a//b", as it is on a disk.
    for (std::string* folder : {&where.package, &where.data})
        while (folder->ends_with('/')) folder->pop_back();
}
const Roots& roots() {
    return where;
}
void setSpace(int64_t bytes) {
    space = bytes;
}

std::string path(std::string_view uri) {
    return placeOf(uri).name;
}

bool exists(std::string_view uri) {
    struct stat found;
    const auto [file, isPacked] = placeOf(uri);
    return isPacked ? where.reader(file, nullptr) : !file.empty() && stat(file.c_str(), &found) == 0;
}

bool read(std::string_view uri, std::string& bytes) {
    if (const size_t mark = uri.rfind("##"); mark != uri.npos)
        return archiveAt(uri.substr(0, mark)).read(uri::splitRoot(uri::normalize(uri)).second, bytes);
    const auto [name, isPacked] = placeOf(uri);
    if (isPacked) return where.reader(name, &bytes);
    const int file = name.empty() ? -1 : open(name.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) return false;
    struct stat found;
    // A folder can be opened for reading too, but has no bytes to give, so only regular files
    // pass.
    bool good = fstat(file, &found) == 0 && S_ISREG(found.st_mode);
    bytes.resize(good ? static_cast<size_t>(found.st_size) : 0);
    for (size_t at = 0; good && at < bytes.size();) {
        const ssize_t got = ::read(file, bytes.data() + at, bytes.size() - at);
        if (got < 0 && errno == EINTR) continue;
        // 0 means that the file ended before the size found above, which counts as a failure
        // rather than as a shorter file.
        good = got > 0;
        if (good) at += static_cast<size_t>(got);
    }
    close(file);
    return good;
}

// The new bytes go into a neighbour file, reach the disk, and only then take the old name in one
// step. Renaming before fsync could leave an empty or partial file after a loss of power.
std::string write(std::string_view uri, std::string_view bytes) {
    const std::string name = path(uri);
    if (!writable(uri) || name.empty()) return refused(uri);
    const std::string beside = name + ".new";
    const int file = open(beside.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
    if (file < 0) return fault("Cannot write", uri);
    bool good = putAll(file, bytes) && fsync(file) == 0;
    // The text is made before close, which may set errno anew.
    std::string error = good ? "" : fault("Cannot write", uri);
    if (close(file) != 0 && good) good = false, error = fault("Cannot write", uri);
    if (good && rename(beside.c_str(), name.c_str()) != 0) good = false, error = fault("Cannot replace", uri);
    if (good)
        syncFolder(name), note(name);
    else
        unlink(beside.c_str());
    return error;
}

std::string append(std::string_view uri, std::string_view bytes) {
    const std::string name = path(uri);
    if (!writable(uri) || name.empty()) return refused(uri);
    const int file = open(name.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0600);
    if (file < 0) return fault("Cannot write", uri);
    std::string error = putAll(file, bytes) ? "" : fault("Cannot write", uri);
    if (close(file) != 0 && error.empty()) error = fault("Cannot write", uri);
    // Counted even after a failure, because some of the bytes may have arrived.
    note(name);
    return error;
}

std::string remove(std::string_view uri) {
    const std::string name = path(uri);
    if (!writable(uri) || name.empty()) return refused(uri);
    // A file that wasn't there is no error, but no change either, so it isn't counted.
    if (::remove(name.c_str()) == 0)
        note(name);
    else if (errno != ENOENT)
        return fault("Cannot remove", uri);
    return "";
}

int changes(std::string_view uri) {
    const auto found = changed.find(path(uri));
    return found == changed.end() ? 0 : found->second;
}

int changes() {
    return changesOfAll;
}

std::string move(std::string_view from, std::string_view to, bool syncs) {
    const std::string name = path(from), other = path(to);
    if (!writable(from) || !writable(to) || name.empty() || other.empty()) return refused(to);
    if (rename(name.c_str(), other.c_str()) != 0) return fault("Cannot move", from);
    if (syncs) syncFolder(other);
    // Both names count, as what was read under either is now out of date.
    note(name), note(other);
    return "";
}

void sync(std::string_view folder) {
    // The added slash makes syncFolder take the folder itself and not the one above it.
    syncFolder(path(folder) + "/");
}

std::string makeFolder(std::string_view uri) {
    const std::string name = path(uri);
    if (!writable(uri) || name.empty()) return refused(uri);
    // Makes one folder after another from the top: "save/a/b" tries "save", "save/a", then the
    // whole. Searching from at + 1 passes over a leading slash, which would give an empty name.
    for (size_t at = 0; at != name.npos;) {
        at = name.find('/', at + 1);
        const std::string one = name.substr(0, at);
        if (mkdir(one.c_str(), 0700) == 0 || errno == EEXIST) continue;
        const std::string error = fault("Cannot make the folder", uri); // before anything else fails
        // A folder above may refuse for another reason than being there already; that matters only
        // while the wanted one is missing.
        if (!exists(uri)) return error;
    }
    return exists(uri) ? "" : fault("Cannot make the folder", uri);
}

std::string makeFolderOf(std::string_view uri) {
    return makeFolder(uri::dirname(uri));
}

std::vector<std::string> list(std::string_view uri) {
    std::vector<std::string> names;
    const std::string place = path(uri);
    DIR* folder = opendir(place.c_str());
    if (!folder) return names;
    while (const dirent* one = readdir(folder)) {
        const std::string name = one->d_name;
        struct stat found;
        if (name == "." || name == ".." || stat((place + "/" + name).c_str(), &found) != 0) continue;
        // The slash is added before sorting and takes part in it: "a.txt" comes before the folder
        // "a/".
        names.push_back(S_ISDIR(found.st_mode) ? name + "/" : name);
    }
    closedir(folder);
    std::sort(names.begin(), names.end());
    return names;
}
} // namespace files
