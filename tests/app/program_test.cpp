/*
 * Starts the finished program as a process of its own, through the shell, and judges it by its
 * exit status and by the files it leaves: a picture and, when built with QUORVEL_TESTERS, a log.
 * The environment has to name the program.
 */
#include "engine/view/texture.h"
#include "tests/support/folder.h"

#include <doctest/doctest.h>

#include <cstdlib>
#include <fstream>
#include <sstream>
#include <string>

namespace {
// What the program ends with. Leaks are looked for in the tests of the floors: here the software renderer,
// which unloads itself at the end, would crash the search.
int run(const std::string& arguments) {
    const char* program = std::getenv("QUORVEL_PROGRAM");
    REQUIRE_MESSAGE(program, "started by ctest, which names the program");
    const std::string settings = "ASAN_OPTIONS=detect_leaks=0 SDL_VIDEODRIVER=offscreen ";
    // The status is 0 only when the program itself ended with 0 in time: after 600 seconds timeout
    // stops it, kills it 5 seconds later if need be, and gives another status.
    return std::system((settings + "timeout -k 5 600 " + program + " " + arguments).c_str());
}
} // namespace

TEST_CASE("the program starts, draws a picture of the size asked for, and ends") {
    const OwnFolder folder;
    const std::string file = folder.path + "/shot.png";
    CHECK(run("--size 960x720 --frames 3 --data " + folder.path + " --shot " + file) == 0);
    std::ostringstream bytes;
    bytes << std::ifstream(file, std::ios::binary).rdbuf();
    const Picture picture = Picture::decode(bytes.str());
    CHECK(picture.width == 960);
    CHECK(picture.height == 720);
}

#ifdef QUORVEL_TESTERS
TEST_CASE("the log goes to a file, and tells where its lines come from") {
    const OwnFolder folder;
    CHECK(run("--frames 3 --logfile on --pattern '%PATH %msg' --data " + folder.path + " --shot " +
              folder.path + "/shot.png") == 0);
    std::ostringstream text;
    for (const auto& file : std::filesystem::directory_iterator(folder.path))
        if (file.path().extension() == ".log") text << std::ifstream(file.path()).rdbuf();
    // The pattern puts the path first, so it has to follow a line break.
    CHECK(text.str().find("\nframework/media/") != std::string::npos);
}
#endif

TEST_CASE("arguments that mean nothing are refused") {
    // Each has one thing wrong, such as a size without a height, a width of zero or an option
    // without its value.
    for (const char* wrong : {"--size 1136", "--size 0x640", "--size 99999x640", "--frames x", "--shot",
                              "--what 1", "--logfile off", "--pattern '%d %l'"})
        CHECK_MESSAGE(run(std::string(wrong) + " 2>/dev/null") != 0, wrong);
}
