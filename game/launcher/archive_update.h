// Brings the folder of newer files up to date, one archive for each revision.
//
// The server has the newest revision's number ("pool.packrev"), a description of each ("pool.info.7") and, where it
// brings files, its archive ("pool.zip.7"). Both count only when they are signed: "sign" in the description is, in
// hexadecimal digits, what this prints; without an archive there is nothing to `cat`.
//
//     (echo pool.zip.7; cat pool.zip.7) | openssl dgst -sha256 -sign key.pem
//
// An older revision than the one that is here changes nothing.
//
// It may end at any moment: the old files stay as they are until all of the new ones lie beside them, and `resume`
// takes those over at the next start.
#pragma once

#include "engine/core/handle.h"
#include "engine/core/value.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace archive_update {
// An HTTP GET, which tells how many bytes it has so far.
using Fetch = std::function<void(const std::string& url,
                                 std::function<void(const std::string& error, const std::string& body)> done,
                                 std::function<void(size_t bytes)> progress)>;
using Response = std::function<void(bool goOn)>;

struct Info {
    int revision = 0;
    double size = 0; // bytes
    std::string md5val, sign;
};

struct Args {
    Fetch fetch;
    std::vector<std::string> remoteDir; // addresses, tried in turn
    std::string publicKey;              // PEM
    std::string localDir;               // below "data://"
    std::string localStartupDir = "res://", localZipDir = "data://zipdownload/", name = "pool";

    // Asked before anything is fetched, and when it is known how much there is. Without them it goes on.
    std::function<void(int localRev, int remoteRev, Response)> onRevisionDone;
    std::function<void(const std::vector<Info>& infos, Response)> onInfoDone;

    // Archives count from 1; the speed is smoothed, in bytes a second.
    std::function<void(int index, const std::string& filePath, double currentSize, double totalSize,
                       double speed)>
        onDownloadingProgress;
    std::function<void(const std::string& uri, int current, int total)> onUnzip;
};

// From the update server of this build; no address, when it has none.
Args ofBuild();

// How an error begins when what came wasn't signed by whom this build trusts.
inline constexpr std::string_view unproven = "not signed";

// Calls back once: with nothing when all is up to date, with 1 when a response was `false`, else with what went wrong.
// Two at a time would unpack into each other's files: whoever no longer waits for one cancels it.
Handle download(Args args, std::function<void(const Value& error)> onFinish);

// Only asks for the revisions.
void checkRev(const Args& args,
              std::function<void(const std::string& error, int localRev, int remoteRev)> callback);

// Takes over what an update had ready when the program ended. Before anything is read from the folder.
void resume(const Args& args);
} // namespace archive_update
