/*
 * Phone stands for a device with its own folders and for the servers it asks, which are just a map
 * from address to content. A test offers signed revisions, spoils or replaces some of them, and
 * calls update(), which runs the app until the download has told its outcome. What counts
 * afterwards is the files in the cache and pool.packrev, the number of the revision installed.
 * Both must change together or not at all, even after a refusal, a cancelled download or a full
 * disk.
 */
#include "engine/core/app.h"
#include "engine/io/files.h"
#include "game/launcher/archive_update.h"
#include "tests/support/archives.h"
#include "tests/support/folder.h"

#include <doctest/doctest.h>

namespace {
void put(const std::string& name, const std::string& bytes) {
    files::makeFolder("data://cache/");
    REQUIRE(files::write("data://cache/" + name, bytes) == "");
}

// A phone with an old file, and servers that hold what `served` names by address.
struct Phone {
    Phone() { files::setRoots({folder.path + "/package", folder.path + "/data"}); }

    void offer(int revision, const Files& entries) {
        for (const auto& [name, bytes] : revisionOf(signer, revision, entries, "http://a/"))
            served[name] = bytes;
    }

    // A revision without an archive has the size -1. It is signed as well, over its name and
    // number with nothing after them, and the phone has to count it as done.
    void offerNothing(int revision) {
        const std::string number = std::to_string(revision);
        served["http://a/pool.info." + number] = writeJson(
            Value::of({{"size", -1}, {"md5val", "0"}, {"sign", signer.sign("pool.zip." + number + "\n")}}));
        served["http://a/pool.packrev"] = number;
    }

    // The outcome, "" when all is up to date.
    std::string update() {
        // Stays as it is if no answer comes within the three seconds below, and the REQUIRE uses
        // it to catch a second answer.
        std::string outcome = "never ended";
        asked.clear(), unpacked.clear();
        archive_update::download(args(), [&](const Value& error) {
            REQUIRE(outcome == "never ended");
            // An error is a number or a text; success is an empty text.
            outcome = error.isNumber() ? std::to_string(error.whole()) : error.text();
        });
        app.run(3);
        return outcome;
    }

    archive_update::Args args() {
        archive_update::Args args;
        args.fetch = [this](const std::string& url, auto done, auto progress) {
            asked += url.substr(url.rfind('/') + 1) + " ";
            const auto found = served.find(url);
            // The answer comes only after fetch has returned, as from a real network, so what it
            // needs is captured by copy.
            app.root()->nextTick([=, this] {
                if (found == served.end()) return done("404 Not Found", "");
                const std::string body = found->second;
                if (progress) progress(body.size());
                done("", body);
            });
        };
        // Copied when args() is called: later changes to servers or key don't reach arguments
        // already made.
        args.remoteDir = servers;
        args.localDir = "data://cache/";
        args.publicKey = key;
        args.onUnzip = [this](const std::string&, int current, int total) {
            unpacked += std::to_string(current) + "/" + std::to_string(total) + " ";
        };
        return args;
    }

    // A missing file gives "nothing", so it can't be taken for an empty one.
    static std::string has(const std::string& name) {
        std::string bytes;
        return files::read("data://cache/" + name, bytes) ? bytes : "nothing";
    }

    App app;
    TestFolder folder;
    Signer signer;
    // Needs signer, which therefore has to be declared before it.
    std::string key = signer.publicKey();
    std::vector<std::string> servers = {"http://a/"};
    Files served;
    std::string asked, unpacked;
};
} // namespace

TEST_CASE("missing revisions are fetched, unpacked entry by entry, and remembered") {
    Phone phone;
    // The phone is at 3, so 4 and 5 are missing. 4 has no archive, and only its description is
    // asked for.
    put("pool.packrev", "3");
    phone.offerNothing(4);
    phone.offer(5, {{"a.txt", "new"}, {"b/", ""}, {"b/c.txt", "deep"}, {"../../out.txt", "out"}});
    CHECK(phone.update() == "");
    CHECK(phone.asked == "pool.packrev pool.info.4 pool.info.5 pool.zip.5 ");
    CHECK(phone.unpacked == "1/4 2/4 3/4 4/4 ");
    CHECK(phone.has("a.txt") + phone.has("b/c.txt") + phone.has("pool.packrev") == "newdeep5");
    CHECK_FALSE(files::exists("data://out.txt"));
    CHECK(phone.update() == "");
    CHECK(phone.asked == "pool.packrev ");
}

TEST_CASE("only what is whole and signed is installed, and what was wrong is fetched anew") {
    Phone phone;
    put("a.txt", "old");
    phone.offer(1, {{"a.txt", "new"}});
    const Files good = phone.served;
    Signer stranger;
    // A signature covers the archive's name with its number, a line break and the bytes. other has
    // the right text but a strange key, older the right key but the number 0, so neither fits
    // revision 1.
    const std::string zip = good.at("http://a/pool.zip.1"), other = stranger.sign("pool.zip.1\n" + zip),
                      older = phone.signer.sign("pool.zip.0\n" + zip);
    const auto described = [&](const std::string& sign) {
        return writeJson(Value::of({{"size", zip.size()}, {"md5val", md5(zip)}, {"sign", sign}}));
    };
    for (const std::string& info : {described(other), described(older), described(""), described("0"),
                                    std::string("{}"), std::string("<html>"), std::string()}) {
        CAPTURE(info);
        phone.served["http://a/pool.info.1"] = info;
        CHECK(phone.update() != "");
        CHECK(phone.has("a.txt") + phone.has("pool.packrev") == "oldnothing");
    }
    phone.served = good;
    // Without a key nothing can be proven, so even the good revision is refused.
    phone.key = "";
    CHECK(phone.update() != "");
    phone.key = phone.signer.publicKey();
    // The refusals before must not have left anything behind that stands in the way of the good
    // one.
    CHECK(phone.update() == "");
    CHECK(phone.has("a.txt") + phone.has("pool.packrev") == "new1");
}

TEST_CASE("whoever sits on the line can neither leave a revision out nor lead back to an older one") {
    Phone phone;
    phone.offer(1, {{"a.txt", "new"}});
    const Files good = phone.served;
    // Says that revision 1 has no archive, but without a signature; believing it would skip the
    // revision for good.
    phone.served["http://a/pool.info.1"] = R"({"size": -1, "md5val": "0"})";
    CHECK(phone.update().starts_with(archive_update::unproven));
    CHECK(phone.has("pool.packrev") == "nothing");
    phone.served = good;
    CHECK(phone.update() == "");
    phone.offerNothing(2);
    CHECK(phone.update() == "");
    // The phone is at 2 already. A lower number counts as up to date and changes neither the file
    // nor the number.
    phone.served["http://a/pool.packrev"] = "0";
    CHECK(phone.update() == "");
    CHECK(phone.has("a.txt") + phone.has("pool.packrev") == "new2");
}

TEST_CASE("an update that was called off says and does nothing more; the next one is whole") {
    Phone phone;
    phone.offer(1, {{"a.txt", "new"}, {"b.txt", "new"}, {"c.txt", "new"}});
    // Calls the update off after 1 to 11 frames, so that it is caught at different steps, and
    // perhaps when it is already done.
    for (int frames = 1; frames < 12; ++frames) {
        CAPTURE(frames);
        int told = 0;
        Handle first = archive_update::download(phone.args(), [&](const Value&) { ++told; });
        for (int i = 0; i < frames; ++i) phone.app.frame(1.0 / 60);
        // An answer given before the cancel stays the only one; otherwise none may come.
        const bool wasDone = told == 1;
        first.cancel();
        CHECK(phone.update() == "");
        CHECK(told == (wasDone ? 1 : 0));
        CHECK(phone.has("a.txt") + phone.has("b.txt") + phone.has("c.txt") + phone.has("pool.packrev") ==
              "newnewnew1");
        for (const char* name : {"a.txt", "b.txt", "c.txt", "pool.packrev"})
            files::remove(std::string("data://cache/") + name);
    }
}

TEST_CASE("five hundred damaged archives leave the old state") {
    Phone phone;
    put("a.txt", "old");
    phone.offer(1, {{"a.txt", "new"}, {"b.txt", std::string(300, 'b')}});
    const std::string good = phone.served["http://a/pool.zip.1"];
    int installed = 0;
    for (int i = 0; i < 500; ++i) {
        std::string bad = good;
        // One to eight places are changed. The value is never 0, as that would leave the byte as
        // it was.
        for (int times = phone.app.random.whole(1, 8); times > 0; --times)
            bad[static_cast<size_t>(phone.app.random.whole(0, static_cast<int>(bad.size()) - 1))] ^=
                static_cast<char>(phone.app.random.whole(1, 255));
        // Every fifth archive also loses its second half.
        if (i % 5 == 0) bad.resize(bad.size() / 2);
        phone.served["http://a/pool.zip.1"] = bad;
        // Half of them were damaged before they were signed.
        if (i % 2 == 0)
            phone.served["http://a/pool.info.1"] =
                writeJson(Value::of({{"size", bad.size()},
                                     {"md5val", md5(bad)},
                                     {"sign", phone.signer.sign("pool.zip.1\n" + bad)}}));
        // Odd rounds keep a description that was made for other bytes and have to fail. Only
        // damage signed along with the archive, in the even rounds, can get this far.
        if (phone.update().empty()) {
            // Some bytes of an archive say nothing about its files.
            CHECK(phone.has("pool.packrev") == "1");
            ++installed;
            // Back to the old state, with the kept download gone too, so that the next round
            // fetches its own archive.
            files::remove("data://cache/pool.packrev");
            files::remove("data://cache/b.txt");
            put("a.txt", "old");
            files::remove("data://zipdownload/pool.zip.1");
            continue;
        }
        CHECK(phone.has("a.txt") + phone.has("b.txt") + phone.has("pool.packrev") == "oldnothingnothing");
    }
    // 250 rounds have a fitting signature, so at least one of those must have been refused for its
    // content.
    CHECK(installed < 250);
}

TEST_CASE("a file takes a folder's place, and a folder a file's") {
    Phone phone;
    put("a", "old");
    files::makeFolder("data://cache/b/c");
    put("b/c/d", "old");
    // The file a has to become a folder before a/e/f has a place, and the folder b has to go with
    // all it holds.
    phone.offer(1, {{"a/e/f", "deep"}, {"b", "flat"}});
    CHECK(phone.update() == "");
    CHECK(phone.has("a/e/f") + phone.has("b") + phone.has("pool.packrev") == "deepflat1");
}

TEST_CASE("a full disk or an end at any moment leaves the old files or the new ones") {
    Phone phone;
    phone.offer(1, {{"a.txt", "new"}, {"b.txt", "new"}});
    // Each round allows 40 more than the last, so the disk gets full at a later step each time,
    // until an update succeeds.
    for (int space = 0;; space += 40) {
        CAPTURE(space);
        // The old files are written before the limit is set, or they might not fit themselves.
        put("a.txt", "old");
        put("b.txt", "old");
        files::setSpace(space);
        const std::string outcome = phone.update();
        files::setSpace(-1);
        // What can't be taken over takes no room.
        if (!files::exists("data://zipdownload/pool.ready"))
            CHECK(files::list("data://zipdownload/pool.new").empty());
        archive_update::resume(phone.args()); // the next start
        const std::string there = phone.has("a.txt") + phone.has("b.txt");
        // One old file beside one new would be a half update.
        CHECK((there == "oldold" || there == "newnew"));
        if (outcome.empty()) break;
        REQUIRE(space < 4000);
    }
    CHECK(phone.has("pool.packrev") == "1");
}

TEST_CASE("another server is asked when the first one fails; whoever is asked may say no") {
    Phone phone;
    phone.offer(1, {{"a.txt", "new"}});
    phone.servers = {"http://b/", "http://a/"};
    archive_update::Args args = phone.args();
    // A false answer ends the update with 1 and nothing installed. update() below makes its
    // arguments anew, without this callback, and goes through.
    args.onRevisionDone = [](int, int, const archive_update::Response& response) { response(false); };
    Value outcome;
    archive_update::download(args, [&](const Value& error) { outcome = error; });
    phone.app.run(1);
    CHECK(outcome == 1);
    CHECK(phone.has("a.txt") == "nothing");
    CHECK(phone.update() == "");
    CHECK(phone.has("a.txt") == "new");
    // With no server left to try, the last error is the outcome.
    phone.servers = {"http://b/"};
    CHECK(phone.update() == "404 Not Found");
}
