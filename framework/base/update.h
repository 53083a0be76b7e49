// Brings a folder of this phone up to date with one on a server, file by file.
//
// The server has a number, the revision, in a small file; an index of each revision; and each file by the
// revision that brought it ("pool.rev", "pool.idx.12", "launcher/scene.layd.7"). What is newer there than
// here is fetched. It may end at any moment: each file is the old one or the new one, and the next run goes
// on from there.
//
// ResourceFilter::forget makes the new files seen.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

namespace update {
// An HTTP GET: calls back once, with an error or the body.
using Fetch = std::function<void(
    const std::string& url, std::function<void(const std::string& error, const std::string& body)> done)>;

struct Args {
    Fetch fetch;
    std::string localDir;                   // below "data://"; made when it is missing
    std::string remoteDir;                  // an address
    std::string localStartupDir = "res://"; // has the index that counts when the folder has none yet
    std::string indexFile = "index.txt", revisionFile = "revision.txt";
    // The records of what is here, their copy, and the file stored last. Empty: the index file's name with
    // ".local", and that with ".bak" and ".tmp".
    std::string localIndexFile, localIndexBackupFile, localIndexTempFile;
    // Which paths are wanted; all without one.
    std::function<bool(const std::string& path)> filter;
    // Makes do with the index that is here.
    bool notUpdateIndex = false;

    std::function<void(int64_t revision)> onRevisionDone;
    std::function<void(int files, int toUpdate, int64_t bytes)> onIndexDone;
    std::function<void(const std::string& path)> onFileDone;
};

// How an error begins that is this phone's: it couldn't keep what came.
inline constexpr std::string_view unwritten = "Cannot write";

// Calls back once, with the first error or an empty text. That may be before it returns.
void update(Args args, std::function<void(const std::string& error)> callback);

// Only asks for the server's revision; `args` needs what leads to it.
void checkRev(const Args& args, std::function<void(const std::string& error, int64_t revision)> callback);
} // namespace update
