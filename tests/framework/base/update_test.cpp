/*
 * These tests run the updater against a server held in a map and a folder made for the test. The
 * updater asks for the revision first, then for the index of that revision, then for each wanted
 * file that is newer than the local record says. Server notes every request, so the tests can tell
 * what was fetched and, just as much, what was not. Faults, a damaged record and a full disk are
 * put between runs, and a later run has to finish the work.
 */
#include "framework/base/update.h"

#include "tests/support/folder.h"

#include <doctest/doctest.h>
#include <map>
#include <vector>

namespace {
// A server with its files, and a phone that has none of them yet.
struct Server {
    // An index line gives a file's revision, its size in bytes and its path, which may contain
    // spaces. The server keeps the file under its encoded path with the revision added: "3 5
    // launcher/a b.txt" is found as launcher/a%20b.txt.3 with the five bytes of "first". The
    // spaces and mixed line ends are there to be tolerated.
    Server() {
        files = {
            {"pool.rev", " 12\r\n"},
            {"pool.idx.12", "3 5 launcher/a b.txt\r\n12 3 launcher/c.txt\n7 1 script/d.txt\n0 -1 *end*\n"},
            {"launcher/a%20b.txt.3", "first"},
            {"launcher/c.txt.12", "new"},
            {"script/d.txt.7", "d"}};
    }

    // One whole update. The fetch answers before it returns, so the update is over when update()
    // comes back, and its end must have been told exactly once. Returns the error, empty on
    // success.
    std::string run() {
        asked.clear();
        update::Args args;
        args.localDir = "data://cache/";
        args.remoteDir = "http://updates/base";
        args.indexFile = "pool.idx";
        args.revisionFile = "pool.rev";
        args.localIndexFile = "local.index";
        // Files outside launcher/ are listed in the index but must not be fetched.
        args.filter = [](const std::string& path) { return path.rfind("launcher/", 0) == 0; };
        args.fetch = [this](const std::string& url, auto done) {
            const std::string name = url.substr(std::string("http://updates/base/").size());
            asked += name + " ";
            const auto found = files.find(name);
            if (found == files.end())
                done("404 Not Found", "");
            else
                done("", found->second);
        };
        std::vector<std::string> ends;
        update::update(args, [&](const std::string& error) { ends.push_back(error); });
        REQUIRE(ends.size() == 1);
        return ends[0];
    }

    static std::string stored(const std::string& path) {
        std::string bytes;
        return files::read("data://cache/" + path, bytes) ? bytes : "none";
    }

    std::map<std::string, std::string> files;
    std::string asked;
};
} // namespace

TEST_CASE("an update fetches what is newer and wanted, once") {
    const TestFolder folder;
    Server server;
    CHECK(server.run() == "");
    CHECK(server.asked == "pool.rev pool.idx.12 launcher/a%20b.txt.3 launcher/c.txt.12 ");
    CHECK(Server::stored("launcher/a b.txt") == "first");
    CHECK(Server::stored("script/d.txt") == "none");
    CHECK(server.run() == "");
    // The revision is unchanged, so one small request settles it.
    CHECK(server.asked == "pool.rev ");

    server.files["pool.rev"] = "13";
    server.files["pool.idx.13"] = "3 5 launcher/a b.txt\n13 5 launcher/c.txt\n0 -1 *end*\n";
    server.files["launcher/c.txt.13"] = "newer";
    // A record cut short, as a phone without our care would have left it, is mended from its copy.
    files::write("data://cache/local.index", "3 5 launcher/a b.t");
    CHECK(server.run() == "");
    // Only the file with the newer revision is fetched. Had the record been lost with its damaged
    // file, launcher/a%20b.txt.3 would be asked for again.
    CHECK(server.asked == "pool.rev pool.idx.13 launcher/c.txt.13 ");
    CHECK(Server::stored("launcher/c.txt") == "newer");
}

TEST_CASE("what goes wrong in an update is told, and the next one goes on from there") {
    struct Fault {
        const char* file;
        const char* content; // none: the server lacks it
        const char* error;
        const char* askedNext;
    };
    // After a bad revision or index the next run asks for both again. Once the index was accepted
    // it is not fetched a second time: after a failed file the next run goes from the revision
    // straight to that file, and files already stored are passed over.
    const Fault faults[] = {
        {"pool.rev", "<html>", "invalid response content", "pool.rev pool.idx.12 "},
        {"pool.rev", nullptr, "404 Not Found", "pool.rev pool.idx.12 "},
        {"pool.idx.12", "3 5 launcher/a b.txt\n", "invalid response content: pool.idx",
         "pool.rev pool.idx.12 "},
        {"pool.idx.12", "1 1 launcher/../../x\n0 -1 *end*\n", "invalid response content: pool.idx",
         "pool.rev pool.idx.12 "},
        {"launcher/a%20b.txt.3", "fir", "invalid response content: launcher/a b.txt",
         "pool.rev launcher/a%20b.txt.3 "},
        {"launcher/c.txt.12", nullptr, "404 Not Found", "pool.rev launcher/c.txt.12 "},
    };
    for (const Fault& fault : faults) {
        CAPTURE(fault.file);
        const TestFolder folder;
        Server server;
        if (fault.content)
            server.files[fault.file] = fault.content;
        else
            server.files.erase(fault.file);
        CHECK(server.run() == fault.error);
        // The server is whole again, while the phone's folder stays as the failed run left it.
        server.files = Server().files;
        CHECK(server.run() == "");
        // Compares the beginning only, as further files may follow.
        CHECK(server.asked.rfind(fault.askedNext, 0) == 0);
        CHECK(Server::stored("launcher/a b.txt") == "first");
        CHECK(Server::stored("launcher/c.txt") == "new");
    }
}

TEST_CASE("a full disk ends an update, and leaves the old files") {
    const TestFolder folder;
    Server server;
    CHECK(server.run() == "");
    server.files["pool.rev"] = "13";
    server.files["pool.idx.13"] = "13 5 launcher/c.txt\n0 -1 *end*\n";
    server.files["launcher/c.txt.13"] = "newer";
    // The room grows from 0 in steps of 31 bytes, so that the disk fills up at different points of
    // the update. The loop ends with the first run that succeeds.
    for (int64_t space = 0; space < 400; space += 31) {
        files::setSpace(space);
        const std::string error = server.run();
        files::setSpace(-1);
        const std::string now = Server::stored("launcher/c.txt");
        // Old or new, but never a part of the new file, whichever write has failed.
        CHECK((now == "new" || now == "newer"));
        if (error.empty()) break;
        CHECK(error.rfind("Cannot write uri", 0) == 0);
    }
    // With the limit lifted, the update must complete from whatever state the failed runs left.
    CHECK(server.run() == "");
    CHECK(Server::stored("launcher/c.txt") == "newer");
}
