/*
 * Follows files from their address to their content. The uri functions work on text alone, files
 * turns an address into a place below a root and reads it from a folder, an archive or a reader of
 * the package, and plist, Zip and the digests work on bytes. The roots are shared by the whole
 * program, so tests that touch files hold a TestFolder with folders for res and data. Writing
 * returns an empty text when it went well and else the reason, while reading returns whether it
 * did.
 */
#include "engine/io/digest.h"
#include "engine/io/files.h"
#include "engine/io/plist.h"
#include "engine/io/uri.h"
#include "engine/io/zip.h"
#include "tests/engine/io/archive.h"
#include "tests/support/folder.h"

#include <csignal>
#include <doctest/doctest.h>
#include <fstream>
#include <sys/wait.h>

TEST_CASE("paths are taken apart and joined") {
    // The first of each pair is worked out and the second is wanted. A ".." stops at a root, and
    // "##" begins a root inside an archive, but a relative path may lead upwards. In a join, a
    // later part with its own scheme replaces what came before. From a/c/d to a/b it is two
    // folders up and then b.
    const std::pair<std::string, std::string> cases[] = {
        {uri::normalize("res://a/./b//c/../d"), "res://a/b/d"},
        {uri::normalize("res://../x"), "res://x"},
        {uri::normalize("a/../.."), ".."},
        {uri::normalize("res://pack.zip##/x/../y"), "res://pack.zip##/y"},
        {uri::normalize("res://"), "res://"},
        {uri::normalize(""), "."},
        {uri::join({"a", "b"}), "./a/b"},
        {uri::join({"res://a/b", "/c"}), "res://c"},
        {uri::join({"res://p.zip##/a", "/c"}), "res://p.zip##/c"},
        {uri::join({"res://a", "data://b", "c"}), "data://b/c"},
        {uri::join({"res://a", "@data://b"}), "@data://b"},
        {uri::normjoin({"res://ui", "pack.zip##/a.png"}), "res://ui/pack.zip##/a.png"},
        {uri::dirname("res://a/b/c.png"), "res://a/b"},
        {uri::basename("res://a/b/c.png"), "c.png"},
        {uri::dirname("res://c.png"), "res://"},
        {uri::dirname("res://a/"), "res://a"},
        {uri::splitext("res://a/b.tar.gz").first, "res://a/b.tar"},
        {uri::extension("res://a.b/c"), ""},
        {uri::reluri("res://a/b", "res://a/c/d"), "../../b"},
        {uri::reluri("data://x"), "data://x"},
        {uri::reluri("res://a/b.png"), "a/b.png"},
    };
    for (const auto& [got, wanted] : cases) CHECK(got == wanted);
    CHECK(uri::isabs("res://x"));
    CHECK(!uri::isabs("@res://x"));
}

TEST_CASE("a file is the old one or the new one, whole") {
    const TestFolder folder;
    std::string bytes;
    // Writing does not make the folder, so this fails until makeFolderOf was called.
    CHECK(files::write("data://a/b.txt", "x") != "");
    CHECK(files::makeFolderOf("data://a/b.txt") == "");
    CHECK(files::write("data://a/b.txt", "old") == "");
    // The new text has 15 bytes and only 4 are allowed, as on a full disk. The limit is lifted
    // again with -1, since it would hold for later writes too.
    files::setSpace(4);
    CHECK(files::write("data://a/b.txt", "new, and longer").find("No space left") != std::string::npos);
    files::setSpace(-1);
    CHECK(files::read("data://a/b.txt", bytes));
    CHECK(bytes == "old");
    // The failed write must not leave a half-written file beside the old one.
    CHECK(files::list("data://a") == std::vector<std::string>{"b.txt"});
}

TEST_CASE("a program killed while it writes leaves a whole file") {
    const TestFolder folder;
    // Length and letter both differ, so a mixture or a shortened file equals neither.
    const std::string contents[] = {std::string(300000, 'a'), std::string(200000, 'b')};
    REQUIRE(files::write("data://saved", contents[0]) == "");
    for (int round = 0; round < 10; ++round) {
        const pid_t writer = fork();
        REQUIRE(writer >= 0);
        // The child never leaves this loop, so it cannot go on with the tests.
        if (writer == 0)
            for (size_t i = 0;; ++i) files::write("data://saved", contents[i % 2]);
        // The wait grows from 1 to 7.3 milliseconds over the rounds, so that the kill falls at
        // different points of a write.
        usleep(static_cast<useconds_t>(1000 + round * 700));
        kill(writer, SIGKILL);
        // The writer must be gone before the file is read.
        waitpid(writer, nullptr, 0);
        std::string bytes;
        CHECK(files::read("data://saved", bytes));
        CHECK((bytes == contents[0] || bytes == contents[1]));
    }
}

TEST_CASE("no address leaves its root or writes to the package") {
    const TestFolder folder;
    // The steps upwards end at the root, so the rest of the path is looked for inside the data
    // folder. An address that fits no root gives an empty path.
    CHECK(files::path("data://../../etc/passwd") == folder.path + "/data/etc/passwd");
    CHECK(files::path("@data://a/../../b") == folder.path + "/data/b");
    CHECK(files::path("/etc/passwd") == "");
    CHECK(files::path("file:///etc/passwd") == "");
    // The length is given because the text has a zero byte in it, where a system call would take
    // the name to end.
    CHECK(files::path(std::string_view("data://a\0b", 10)) == "");
    CHECK(files::write("res://a.txt", "x") != "");
    // An address without a scheme means the package, which cannot be written.
    CHECK(files::write("a.txt", "x") != "");
}

TEST_CASE("a package that is no folder is read all the same") {
    const TestFolder folder;
    std::map<std::string, std::string> packed{{"package/a/b.txt", "packed"},
                                              {"package/c.zip", smallArchive()}};
    // Without a place for the bytes, the reader is only asked whether the file is there.
    const auto reader = [&](const std::string& name, std::string* bytes) {
        const auto found = packed.find(name);
        if (found != packed.end() && bytes) *bytes = found->second;
        return found != packed.end();
    };
    files::setRoots({"package/", folder.path + "/data", reader}); // as the host names it
    REQUIRE(files::write("data://b.txt", "written") == "");
    std::string bytes;
    // The map knows exact names only, so a/x/../b.txt must be made normal before the reader is
    // asked for package/a/b.txt.
    for (const auto& [uri, content] :
         {std::pair("res://a/b.txt", "packed"), std::pair("a/x/../b.txt", "packed"),
          std::pair("data://b.txt", "written")}) {
        CHECK(files::exists(uri));
        CHECK(files::read(uri, bytes));
        CHECK(bytes == content);
    }
    // An archive that the reader supplies is opened like one on the disk.
    CHECK(files::read("res://c.zip##/a.txt", bytes));
    for (const char* missing : {"res://b.txt", "data://a/b.txt", "res://d.zip##/x", "/package/a/b.txt"}) {
        CHECK_FALSE(files::exists(missing));
        CHECK_FALSE(files::read(missing, bytes));
    }
}

TEST_CASE("property lists are read in both forms") {
    const std::string head = "<?xml version=\"1.0\" encoding=\"UTF-8\"?><!DOCTYPE plist PUBLIC \"-//\" "
                             "\"http://www.apple.com/DTDs/PropertyList-1.0.dtd\"><plist version=\"1.0\">";
    std::string error;
    // Whole numbers may be hexadecimal, so 0x10 is 16. An empty string is a value, whereas an
    // empty key or a word in place of a number is a fault.
    const Value v =
        plist::parse(head + "<dict><key>a</key><array><integer>0x10</integer><real>-1.5</real></array>"
                            "<key>b</key><string/><key>c</key><true/></dict></plist>",
                     error);
    CHECK(error == "");
    CHECK(v.same(Value::of({{"a", Value::list({16, -1.5})}, {"b", ""}, {"c", true}})));
    const std::pair<std::string, std::string> faults[] = {
        {head + "<dict><key/><true/></dict></plist>", "Empty field for type key"},
        {head + "<integer>x</integer></plist>", "Empty field for type integer"},
        {head + "<data>x</data></plist>", "Plist: unsupported element data"},
        {"<?xml version=\"1.0\" encoding=\"utf-8\"?><plist/>", "plist was not encoded as UTF-8"},
        {"bplist00", "not a valid plist file."},
    };
    for (const auto& [text, fault] : faults) {
        CHECK(plist::parse(text, error).isNothing());
        CHECK(error == fault);
    }
    // {"a": -1}: a dictionary, its key and its value, then their offsets and the trailer.
    std::string binary = "bplist00" +
                         std::string("\xD1\x01\x02\x51"
                                     "a\x13\xFF\xFF\xFF\xFF\xFF\xFF\xFF\xFF",
                                     14) +
                         std::string("\x08\x0B\x0D", 3) + std::string(6, '\0') + "\x01\x01" +
                         std::string(23, '\0') + "\x16";
    // The lengths and counts above are needed because a plain literal would end at its first zero
    // byte. The literal is split before the "a", which would otherwise be read as part of the
    // hexadecimal escape.
    CHECK(plist::parse(binary, error).same(Value::of({{"a", -1}})));
    CHECK(error == "");
}

TEST_CASE("digests") {
    // These are the well-known results for "abc", in small letters.
    CHECK(md5("abc") == "900150983cd24fb0d6963f7d28e17f72");
    CHECK(sha1("abc") == "a9993e364706816aba3e25717850c26c9cd0d89d");
}

TEST_CASE("files in an archive have an address too") {
    const TestFolder folder;
    // The stream ends with this statement, so the archive is closed and complete before it is
    // read.
    std::ofstream(folder.path + "/res/pack.zip", std::ios::binary) << smallArchive();
    std::string bytes;
    // The path behind "##" is made normal inside the archive, and its leading slash may be left
    // out, as below.
    CHECK(files::read("res://pack.zip##/b/../a.txt", bytes));
    CHECK(bytes == "hello");
    CHECK(files::read("res://pack.zip##b/c.txt", bytes));
    CHECK(bytes == std::string(100, 'x'));
    CHECK(!files::read("res://pack.zip##/d.txt", bytes));
    CHECK(!files::read("res://none.zip##/a.txt", bytes));
    CHECK(Zip::ofBytes(smallArchive()).entries() == std::vector<std::string>{"a.txt", "b/c.txt"});
    // A zip file keeps its directory at the end, so a shortened one must report an error.
    CHECK(Zip::ofBytes(smallArchive().substr(0, 150)).error() != "");
}
