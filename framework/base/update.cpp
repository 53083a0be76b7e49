/*
 * Fetches what the server's index has in a newer revision than the records of this folder. A Run
 * loads the records, asks for the revision, fetches the index if it is newer, lists the wanted
 * files in checkIndex and downloads them in work. The index and the files take the same way
 * through store and keep: the body is checked, written, and then recorded in local_, which is
 * saved after every stored file.
 */
#include "framework/base/update.h"

#include "engine/io/files.h"
#include "engine/io/uri.h"
#include "framework/base/update_index.h"
#include "framework/log/log_manager.h"

#include <charconv>
#include <memory>
#include <vector>

namespace {
using update::Entry;
using update::Index;
using Done = std::function<void(const std::string& error)>;

std::string addressOf(const std::string& folder, const std::string& path) {
    return uri::normjoin({folder, uri::encode(path, "/@()")});
}

// Lives by the shared_ptr that its pending callbacks hold, so it has to be owned by one before
// start() is called.
class Run : public std::enable_shared_from_this<Run> {
  public:
    Run(update::Args args, Done callback) : args_(std::move(args)), callback_(std::move(callback)) {
        const auto name = [](std::string& text, const std::string& otherwise) {
            if (text.empty()) text = otherwise;
        };
        // Comes first, as the other two are built from it: "pool.idx" gives "pool.idx.local", then
        // "pool.idx.local.bak" and "pool.idx.local.tmp".
        name(args_.localIndexFile, args_.indexFile + ".local");
        name(args_.localIndexBackupFile, args_.localIndexFile + ".bak");
        name(args_.localIndexTempFile, args_.localIndexFile + ".tmp");
    }

    void start() {
        if (args_.localDir.empty()) return callback_("invalid args: localDir");
        if (args_.remoteDir.empty()) return callback_("invalid args: remoteDir");
        if (const std::string error = loadIndex(); !error.empty()) return callback_(error);
        if (args_.notUpdateIndex) return checkIndex();
        update::checkRev(args_, [self = shared_from_this()](const std::string& error, int64_t revision) {
            if (!error.empty()) return self->callback_(error);
            if (self->args_.onRevisionDone) self->args_.onRevisionDone(revision);
            self->fetchIndex(revision);
        });
    }

  private:
    std::string here(const std::string& path) const { return uri::normjoin({args_.localDir, path}); }

    static bool readIndexFile(const std::string& uri, Index& index) {
        std::string text;
        return files::read(uri, text) && update::readIndex(text, index);
    }

    bool readPackaged(const std::string& name, Index& index) const {
        return readIndexFile(uri::normjoin({args_.localStartupDir, name}), index);
    }

    // What is here already: the records, else their copy, else those of the package, and the file stored
    // last.
    std::string loadIndex() {
        const std::string file = here(args_.localIndexFile);
        bool mend = false;
        if (!readIndexFile(file, local_)) {
            // The copy counts when the records exist but can't be read; where they are missing
            // altogether, those of the package are taken. Without these, whatever a broken file
            // left in local_ is dropped.
            mend = files::exists(file) && readIndexFile(here(args_.localIndexBackupFile), local_);
            if (!mend && !readPackaged(args_.localIndexFile, local_)) local_.clear();
        }
        files::makeFolder(args_.localDir);
        std::string text;
        Index last;
        files::read(here(args_.localIndexTempFile), text);
        // The result is ignored: this file holds one line without an end mark, which readIndex
        // calls a failure, yet the entry is in `last`.
        update::readIndex(text, last);
        for (const auto& [path, entry] : last) local_[path] = entry;
        // Something is written even when nothing was mended, so a failure to write shows before
        // the first request.
        return mend || !last.empty() ? saveIndex() : write(args_.localIndexTempFile, "");
    }

    std::string write(const std::string& name, const std::string& text) const {
        const std::string error = files::write(here(name), text);
        if (error.empty()) return "";
        print(Category::PRELAUNCHER, Level::ERROR, error);
        return std::string(update::unwritten) + " uri " + here(name);
    }

    std::string saveIndex() const {
        const std::string text = update::writeIndex(local_);
        // The copy goes first: if writing stops midway, one of the two is still whole, and
        // loadIndex finds it.
        std::string error = write(args_.localIndexBackupFile, text);
        if (error.empty()) error = write(args_.localIndexFile, text);
        return error.empty() ? write(args_.localIndexTempFile, "") : error;
    }

    void fetchIndex(int64_t revision) {
        const auto known = local_.find(args_.indexFile);
        // With 12 on record and 12 on the server the index isn't fetched again, but it is still
        // gone through, as an earlier run may have stopped before all files came.
        if (known != local_.end() && known->second.revision >= revision) return checkIndex();
        // The size of 0 isn't compared: keep checks an index by reading it.
        store(args_.indexFile, {revision, 0}, [self = shared_from_this()](const std::string& error) {
            if (error.empty())
                self->checkIndex();
            else
                self->callback_(error);
        });
    }

    void checkIndex() {
        Index index;
        if (!readIndexFile(here(args_.indexFile), index) && !readPackaged(args_.indexFile, index))
            return callback_("Cannot open " + args_.indexFile);
        int64_t bytes = 0;
        for (const auto& [path, entry] : index) {
            const auto known = local_.find(path);
            // The records decide, not the files themselves: 7 here and 7 in the index is skipped,
            // while 7 here and 9 there is wanted, as is a path without a record.
            if (known != local_.end() && known->second.revision >= entry.revision) continue;
            if (args_.filter && !args_.filter(path)) continue;
            wanted_.emplace_back(path, entry);
            // An unknown size is negative and must not lower the sum: 4096 and -1 make 4096.
            bytes += std::max<int64_t>(entry.size, 0);
        }
        if (args_.onIndexDone)
            args_.onIndexDone(static_cast<int>(index.size()), static_cast<int>(wanted_.size()), bytes);
        // A full phone without news has nothing to write.
        if (wanted_.empty()) return callback_("");
        work();
    }

    // Two downloads run at a time. Some may be over before they return.
    void work() {
        // A fetch that calls back at once comes in here again from within the loop. That call
        // returns, and the outer loop sees the lowered running_ and goes on; otherwise the calls
        // would nest file by file, and the final callback could come twice.
        if (std::exchange(handingOut_, true)) return;
        while (running_ < 2 && error_.empty() && next_ < wanted_.size()) {
            ++running_;
            const auto& [path, entry] = wanted_[next_++];
            store(path, entry, [self = shared_from_this(), path = path](const std::string& error) {
                --self->running_;
                if (error.empty() && self->args_.onFileDone) self->args_.onFileDone(path);
                // The first error is kept and stops the loop from handing out more; a download
                // still under way is stored all the same.
                if (self->error_.empty()) self->error_ = error;
                self->work();
            });
        }
        handingOut_ = false;
        if (running_ > 0) return;
        const std::string unsaved = saveIndex();
        callback_(error_.empty() ? unsaved : error_);
    }

    void store(const std::string& path, const Entry& entry, Done done) {
        const std::string address = addressOf(args_.remoteDir, path + "." + std::to_string(entry.revision));
        args_.fetch(address, [self = shared_from_this(), path, entry,
                              done = std::move(done)](const std::string& error, const std::string& body) {
            done(error.empty() ? self->keep(path, entry, body) : error);
        });
    }

    std::string keep(const std::string& path, const Entry& entry, const std::string& body) {
        // An index that is not whole would hide what it lacks until the next revision.
        Index index;
        // When 4096 bytes are expected and 4000 come, nothing is written and the old file stays. A
        // negative size accepts any length.
        const bool whole = path == args_.indexFile
                               ? update::readIndex(body, index)
                               : entry.size < 0 || body.size() == static_cast<size_t>(entry.size);
        if (!whole) return "invalid response content: " + path;
        files::makeFolderOf(here(path));
        if (const std::string error = files::write(here(path), body); !error.empty()) {
            print(Category::PRELAUNCHER, Level::ERROR, error);
            return std::string(update::unwritten) + " uri " + here(path);
        }
        // Recorded after the file is written: a run that stops in between fetches it again, while
        // the other order could leave an old file on record as new.
        local_[path] = entry;
        const std::string error = saveIndex();
        return error.empty() ? write(args_.localIndexTempFile, update::lineOf(path, entry)) : error;
    }

    update::Args args_;
    Done callback_;
    Index local_;
    std::vector<std::pair<std::string, Entry>> wanted_;
    size_t next_ = 0;
    int running_ = 0;
    bool handingOut_ = false;
    std::string error_;
};
} // namespace

namespace update {
void update(Args args, std::function<void(const std::string& error)> callback) {
    std::make_shared<Run>(std::move(args), std::move(callback))->start();
}

void checkRev(const Args& args, std::function<void(const std::string& error, int64_t revision)> callback) {
    args.fetch(addressOf(args.remoteDir, args.revisionFile),
               [callback = std::move(callback)](const std::string& error, const std::string& body) {
                   if (!error.empty()) return callback(error, 0);
                   const size_t first = std::min(body.find_first_not_of(" \t\r\n"), body.size());
                   const char* last = body.data() + body.find_last_not_of(" \t\r\n") + 1;
                   int64_t revision = 0;
                   const auto [stop, fault] = std::from_chars(body.data() + first, last, revision);
                   // The number has to fill the text between the white space: " 12\n" gives 12,
                   // while "12a" and "-3" are refused.
                   if (first == body.size() || fault != std::errc() || stop != last || revision < 0)
                       return callback("invalid response content", 0);
                   print(Category::PRELAUNCHER, Level::INFO, "resource revision: ", revision);
                   callback("", revision);
               });
}
} // namespace update
