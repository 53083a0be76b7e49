/*
 * Updates the local folder in stages: it learns the revisions, reads a description for each newer
 * one, fetches and checks the archives, unpacks them beside the old files and then moves them
 * over. Run passes from stage to stage through callbacks, start, describe, fetch, open, unpack and
 * keep, and ends in finish. What an address did wrong goes to fail, which starts again with the
 * next address; what the phone did wrong ends the run. The list at Places::ready marks the point
 * from which an interrupted update is completed by takeOver and no longer begun anew.
 */
#include "game/launcher/archive_update.h"

#include "engine/core/app.h"
#include "engine/core/json.h"
#include "engine/io/digest.h"
#include "engine/io/files.h"
#include "engine/io/signature.h"
#include "engine/io/uri.h"
#include "engine/io/zip.h"
#include "framework/base/update.h"
#include "framework/log/log_manager.h"
#include "framework/net/http.h"
#include "game/base/config.h"

#include <algorithm>
#include <charconv>
#include <deque>
#include <memory>
#include <numeric>
#include <set>

namespace archive_update {
namespace {
constexpr size_t speedSamples = 10;

// A whole number and nothing else, save white space around it.
bool readNumber(std::string_view text, int& number) {
    const auto isSpace = [](char c) { return c == ' ' || c == '\t' || c == '\r' || c == '\n'; };
    while (!text.empty() && isSpace(text.front())) text.remove_prefix(1);
    while (!text.empty() && isSpace(text.back())) text.remove_suffix(1);
    const char* end = text.data() + text.size();
    // The number must reach to the end of the text: "12" passes, while "12 3", "12a", "-1" and an
    // empty text do not.
    return !text.empty() && std::from_chars(text.data(), end, number).ptr == end && number >= 0;
}

std::string lowered(std::string text) {
    // Only A to F need changing, as the text is a sum in hexadecimal digits.
    for (char& c : text)
        if (c >= 'A' && c <= 'F') c = static_cast<char>(c - 'A' + 'a');
    return text;
}

// Where things lie on this phone.
struct Places {
    explicit Places(const Args& args)
        : folder(uri::normalize(args.localDir)), revision(uri::normjoin({folder, args.name + ".packrev"})),
          packaged(uri::normjoin({args.localStartupDir, args.name + ".packrev"})), zips(args.localZipDir),
          fresh(uri::normjoin({zips, args.name + ".new"})),
          ready(uri::normjoin({zips, args.name + ".ready"})) {}

    std::string folder, revision, packaged;
    std::string zips, fresh; // unpacked, and not yet taken over
    std::string ready;       // their list, behind the revision; there once all of them are

    int localRev() const {
        std::string text;
        int number = 0;
        // Until an update has written a revision to the folder, the one packaged with the program
        // counts. Text that is no number gives 0, so every revision from 1 on is asked for.
        if (!files::read(revision, text)) files::read(packaged, text);
        return readNumber(text, number) ? number : 0;
    }
};

// Goes into folders, whose names end in a slash, before removing them. The folder itself stays.
void empty(const std::string& folder) {
    for (const std::string& name : files::list(folder)) {
        const std::string one = uri::normjoin({folder, name});
        if (name.back() == '/') empty(one);
        files::remove(one);
    }
}

// A file may come where a folder was, and a folder where a file was.
void makeRoom(const std::string& file, const std::string& folder) {
    empty(file);
    files::remove(file);
    // Goes up from the file's parent and stops before the update folder itself. If "a" was a file
    // and "a/b" is to come, "a" lists nothing and is removed, so that makeFolderOf can make it a
    // folder.
    for (std::string one = uri::dirname(file); one.size() > folder.size(); one = uri::dirname(one))
        if (files::list(one).empty()) files::remove(one);
    files::makeFolderOf(file);
}

// The new files take the places of the old ones. Whatever was moved before needs no second time.
std::string takeOver(const Places& places) {
    std::string text;
    if (!files::read(places.ready, text)) return "";
    // The copy is needed because text also receives the error.
    const Value list = readJson(std::string(text), text);
    // Without a revision the list is of no use; it is dropped, and the folder keeps its files and
    // its old revision.
    if (!list["revision"].isNumber()) return files::remove(places.ready);
    std::set<std::string> folders;
    for (const Value& name : list["files"].table() ? list["files"].table()->list() : std::vector<Value>()) {
        const std::string from = uri::normjoin({places.fresh, name.text()}),
                          to = uri::normjoin({places.folder, name.text()});
        // No longer among the new files means already moved, by an earlier call or because the
        // list names it twice.
        if (!files::exists(from)) continue;
        files::makeFolderOf(to);
        folders.insert(uri::dirname(to));
        if (files::move(from, to, false).empty()) continue;
        // Only a move that failed pays for this; the second failure is final and leaves the list
        // for another try.
        makeRoom(to, places.folder);
        if (const std::string error = files::move(from, to, false); !error.empty()) return error;
    }
    // The moves are synced before the revision is written. The other way round, a stop in between
    // could leave a revision whose files aren't there.
    for (const std::string& folder : folders) files::sync(folder);
    if (const std::string error = files::write(places.revision, std::to_string(list["revision"].whole()));
        !error.empty())
        return error;
    return files::remove(places.ready);
}

// One update from start to finish. Pending callbacks and the frame handler hold a shared pointer
// to it, so it lives as long as something can still call it.
class Run : public Cancellable, public std::enable_shared_from_this<Run> {
    // What goes on when that has come: not once the update was called off.
    template <class F> auto later(F f) {
        return [self = shared_from_this(), f = std::move(f)](const auto&... told) {
            if (!self->isOver_) f(told...);
        };
    }

  public:
    Run(Args args, std::function<void(const Value&)> onFinish)
        : args_(std::move(args)), places_(args_), onFinish_(std::move(onFinish)) {}

    void start() {
        if (args_.localDir.empty()) return finish("invalid args: localDir");
        if (args_.remoteDir.empty()) return finish("invalid args: remoteDir");
        // Comes before the revisions are compared, so that an update which was only waiting to be
        // moved already counts as local.
        if (const std::string error = takeOver(places_); !error.empty()) return finish(ofPhone(error));
        files::makeFolder(places_.folder);
        infos_.clear();
        checkRev(args_, later([this](const std::string& error, int local, int remote) {
                     if (!error.empty()) return fail(error);
                     local_ = local, remote_ = remote;
                     // With 5 here and 7 there, describe runs for 6 and 7. With nothing newer it
                     // goes straight on to the question about the infos, with an empty list.
                     const Response next = answer([this, local] { describe(local + 1); });
                     args_.onRevisionDone ? args_.onRevisionDone(local, remote, next) : next(true);
                 }));
    }

    void cancel() override {
        isOver_ = true;
        frames_.cancel();
    }

  private:
    std::string remote(const std::string& kind, int revision) const {
        // Gives the first remaining address followed by, for instance, "pool.info.7".
        return uri::normjoin({args_.remoteDir.front(), args_.name + kind + std::to_string(revision)});
    }
    std::string zipOf(const Info& info) const { return args_.name + ".zip." + std::to_string(info.revision); }

    Response answer(std::function<void()> next) {
        // A refusal ends the run with 1, which callers can tell from an error's text.
        return later([this, next = std::move(next)](bool goOn) { goOn ? next() : finish(1); });
    }

    // Calls itself for the next revision once this one is read, so infos_ is in ascending order.
    void describe(int revision) {
        if (revision > remote_) {
            const Response next = answer([this] { fetch(0); });
            return args_.onInfoDone ? args_.onInfoDone(infos_, next) : next(true);
        }
        args_.fetch(
            remote(".info.", revision),
            later([this, revision](const std::string& error, const std::string& body) {
                if (!error.empty()) return fail(error);
                std::string wrong;
                const Value read = readJson(body, wrong);
                if (!read["size"].isNumber() || !read["md5val"].isText())
                    return fail("invalid response content");
                const Info info{revision, read["size"].number(), read["md5val"].text(), read["sign"].text()};
                // A negative size or the sum "0" says that the revision has no archive. It is left
                // out of infos_, but its name must still be signed.
                if (info.size >= 0 && info.md5val != "0")
                    infos_.push_back(info);
                else if (!isSigned(zipOf(info) + "\n", info.sign, args_.publicKey))
                    return fail(notOurs(info)); // or whoever sits on the line could leave out what they like
                describe(revision + 1);
            }),
            nullptr);
    }

    // One after the other. What an earlier run has left is looked at like what comes now.
    void fetch(size_t place) {
        // All archives are on the phone and checked before the first is opened.
        if (place == infos_.size()) return open();
        const Info& info = infos_[place];
        const std::string zip = uri::normjoin({places_.zips, zipOf(info)});
        std::string bytes;
        // An archive that passed before is not fetched again, even after a change of address.
        if (files::read(zip, bytes)) return check(place, zip, bytes);
        files::makeFolderOf(zip);
        const auto told = std::make_shared<std::pair<double, double>>(app().time(), 0.0); // when, how much
        args_.fetch(remote(".zip.", info.revision),
                    later([this, place, zip](const std::string& error, const std::string& body) {
                        if (!error.empty()) return fail(error);
                        if (const std::string unsaved = files::write(zip, body); !unsaved.empty())
                            return giveUp(ofPhone(unsaved));
                        check(place, zip, body);
                    }),
                    later([this, place, told](size_t size) {
                        const double bytesNow = static_cast<double>(size), now = app().time();
                        // Reports come only when the number of bytes has changed. The next check
                        // keeps two reports at the same time from dividing by zero.
                        if (bytesNow == told->second) return;
                        if (now > told->first) sample((bytesNow - told->second) / (now - told->first));
                        *told = {now, bytesNow};
                        const Info& one = infos_[place];
                        if (args_.onDownloadingProgress)
                            args_.onDownloadingProgress(static_cast<int>(place) + 1, zipOf(one), bytesNow,
                                                        one.size, speed_);
                    }));
    }

    void sample(double speed) {
        speeds_.push_back(speed);
        speed_ = std::accumulate(speeds_.begin(), speeds_.end(), 0.0) / speedSamples;
        // The oldest speed leaves once ten have been averaged, so the next one makes ten again.
        if (speeds_.size() == speedSamples) speeds_.pop_front();
    }

    // One that is wrong is no use to the next run, either.
    void check(size_t place, const std::string& zip, const std::string& bytes) {
        const Info& info = infos_[place];
        // The sum tells a damaged archive from one with a wrong signature, which get different
        // errors. The signed text begins with the archive's name, so a signature counts for that
        // one revision.
        const bool isWhole = md5(bytes) == lowered(info.md5val);
        if (isWhole && isSigned(zipOf(info) + "\n" + bytes, info.sign, args_.publicKey))
            return fetch(place + 1);
        files::remove(zip);
        fail(isWhole ? notOurs(info) : "not the archive that was announced: " + zipOf(info));
    }

    void open() {
        // Newer revisions without archives still have to be recorded: keep then writes an empty
        // list with the new number. Otherwise they would be asked for again each time.
        if (infos_.empty()) return remote_ > local_ ? keep() : finish({});
        for (const Info& info : infos_) {
            const std::string zip = uri::normjoin({places_.zips, zipOf(info)});
            // The deque leaves its archives in place as it grows; entries_ refers to them by
            // index.
            const Zip& archive = archives_.emplace_back(files::path(zip));
            if (!archive.error().empty()) {
                files::remove(zip);
                return fail(archive.error());
            }
            for (const std::string& name : archive.entries())
                entries_.emplace_back(archives_.size() - 1, name);
        }
        // Leftovers of a run that stopped before its list was written must not mix with the new
        // files.
        empty(places_.fresh);
        frames_ = app().root()->onFrame([self = shared_from_this()](double, double) { self->unpack(); });
    }

    // An entry a frame, so that the screen goes on.
    void unpack() {
        const auto self = shared_from_this(); // which the frames have held until now
        if (next_ == entries_.size()) return frames_.cancel(), keep();
        // Entries follow the order of the revisions, so a file that is in both 6 and 7 ends up as
        // 7 has it.
        const auto& [archive, name] = entries_[next_++];
        const std::string target = uri::normjoin({places_.folder, name});
        const bool isFile = !name.empty() && name.back() != '/',
                   isWithin = target.rfind(places_.folder + "/", 0) == 0;
        // Folders, and entries whose joined path lies outside the folder, are passed over without
        // an error. They still count in onUnzip's progress.
        if (isFile && isWithin) {
            const std::string error =
                unpack(archives_[archive], name, target.substr(places_.folder.size() + 1));
            if (!error.empty()) return frames_.cancel(), giveUp(error);
        }
        if (args_.onUnzip) args_.onUnzip(target, static_cast<int>(next_), static_cast<int>(entries_.size()));
    }

    std::string unpack(const Zip& archive, const std::string& name, const std::string& path) {
        std::string bytes;
        if (!archive.read(name, bytes)) return "cannot read " + name;
        const std::string fresh = uri::normjoin({places_.fresh, path});
        files::makeFolderOf(fresh);
        if (const std::string error = files::write(fresh, bytes); !error.empty()) return ofPhone(error);
        // Listed only once it is written, and relative to the folder, as takeOver joins the same
        // path to both places.
        names_.add(path);
        return "";
    }

    void keep() {
        const Value list = Value::of({{"revision", remote_}, {"files", names_}});
        files::makeFolderOf(places_.ready);
        // From here on the update survives a stop. Before this write the old files are untouched
        // and the new ones count for nothing.
        if (const std::string error = files::write(places_.ready, writeJson(list)); !error.empty())
            return giveUp(ofPhone(error));
        const std::string error = takeOver(places_);
        // Not giveUp, which would empty the very files that the list still names. The list stays,
        // and the next start or resume tries again.
        finish(error.empty() ? Value() : Value(ofPhone(error)));
    }

    static std::string notOurs(const Info& info) {
        return std::string(unproven) + ": revision " + std::to_string(info.revision);
    }
    static std::string ofPhone(const std::string& error) {
        print(Category::PRELAUNCHER, Level::ERROR, error);
        return std::string(update::unwritten) + ": " + error;
    }

    // On a full disk the game needs the room more than the next run does.
    void giveUp(const std::string& error) {
        empty(places_.fresh);
        finish(error);
    }

    // The next server may do better.
    void fail(const std::string& error) {
        // The last address isn't taken away: its error becomes the result.
        if (args_.remoteDir.size() < 2) return finish(error);
        args_.remoteDir.erase(args_.remoteDir.begin());
        archives_.clear();
        entries_.clear();
        // Begins with the revisions again, since another server may have a different one;
        // onRevisionDone is therefore asked once more.
        start();
    }

    // A frame later, whatever it was.
    void finish(const Value& error) {
        // The wait lets download return its handle before onFinish is called, even for wrong
        // arguments. A cancel in between drops the call.
        app().root()->nextTick(later([this, error] {
            isOver_ = true;
            if (onFinish_) onFinish_(error);
        }));
    }

    Args args_;
    // Built from args_, so it must be declared after it.
    const Places places_;
    const std::function<void(const Value&)> onFinish_;
    bool isOver_ = false;
    int local_ = 0, remote_ = 0;
    std::vector<Info> infos_;
    std::deque<double> speeds_;
    double speed_ = 0;
    std::deque<Zip> archives_;
    std::vector<std::pair<size_t, std::string>> entries_;
    size_t next_ = 0;
    Value names_ = Value::list();
    Handle frames_;
};
} // namespace

Args ofBuild() {
    std::string error;
    const Value addresses = dataModule("launcher.addresses", error);
    Args args;
    args.fetch = http::get;
    // Without an address the list stays empty, and download ends with an error about remoteDir.
    if (!addresses["update"].text().empty()) args.remoteDir = {addresses["update"].text()};
    args.publicKey = addresses["updateKey"].text();
    args.localDir = "data://cache/";
    return args;
}

Handle download(Args args, std::function<void(const Value& error)> onFinish) {
    const auto run = std::make_shared<Run>(std::move(args), std::move(onFinish));
    run->start();
    return Handle(run);
}

void checkRev(const Args& args,
              std::function<void(const std::string& error, int localRev, int remoteRev)> callback) {
    const int local = Places(args).localRev();
    args.fetch(
        uri::normjoin({args.remoteDir.empty() ? "" : args.remoteDir.front(), args.name + ".packrev"}),
        [local, callback = std::move(callback)](const std::string& error, const std::string& body) {
            int remote = 0;
            // On an error the local revision is still told, with 0 for the remote one.
            if (!error.empty()) return callback(error, local, 0);
            if (!readNumber(body, remote)) return callback("invalid response content", local, 0);
            callback("", local, remote);
        },
        nullptr);
}

void resume(const Args& args) {
    // An error is only logged. The list is still there, so the next call tries again.
    if (const std::string error = takeOver(Places(args)); !error.empty())
        print(Category::PRELAUNCHER, Level::ERROR, error);
}
} // namespace archive_update
