/*
 * Tests the way of a line from print through a category's logger to the appenders, and what the
 * appenders do with it: post it in batches, write it to a file or keep a journal of errors. Level,
 * limit and pattern decide which lines pass and how they look. Appenders that save up lines depend
 * on the app's clock, so the tests run the App for more than one interval before they look. The
 * App is made first, so that it outlives the loggers and appenders.
 */
#include "engine/core/app.h"
#include "engine/io/files.h"
#include "framework/log/log_manager.h"
#include "tests/support/folder.h"

#include <doctest/doctest.h>

namespace {
struct Lines : Appender {
    std::vector<std::string> lines;
    void append(const std::string& line) override { lines.push_back(line); }
};

// The outcome of the read isn't looked at, so callers can't tell a missing file from an empty one.
std::string textOf(const std::string& uri) {
    std::string text;
    files::read(uri, text);
    return text;
}
size_t count(const std::string& text, const std::string& part) {
    size_t times = 0;
    // The search goes on one character after a match, so overlapping ones count: \"aa\" is in
    // \"aaa\" twice.
    for (size_t at = text.find(part); at != text.npos; at = text.find(part, at + 1)) ++times;
    return times;
}
} // namespace

TEST_CASE("lines go to their category at their level; a defiant appender gets them all") {
    App a;
    LogManager manager(Level::ERROR);
    const auto quiet = std::make_shared<Lines>(), all = std::make_shared<Lines>();
    manager.addAppender(quiet, "quiet", false);
    print(Category::NET, Level::WARN, "dropped");
    manager.addAppender(all, "all", true);
    manager.getLogger(Category::NET).setPattern("[%l] [%c] %msg");
    // The message holds %c itself and must come out as it is: the pattern's signs are replaced,
    // those in the message are not.
    print(Category::NET, Level::WARN, "100% %c ", 5, " ", true);
    print(Category::NET, Level::ERROR, Value::of({{"password", "secret"}}));
    CHECK(quiet->lines == std::vector<std::string>{"[ERROR] [NET] {\"password\":\"***\"}"});
    CHECK(all->lines.size() == 2);
    CHECK(all->lines[0] == "[WARN] [NET] 100% %c 5 true");
}

TEST_CASE("a limit stands in for every logger's level; colours end before the message") {
    App a;
    LogManager manager;
    const auto all = std::make_shared<Lines>();
    manager.addAppender(all, "all", false);
    Logger::setLimitLevel(Level::ERROR);
    print(Category::NET, Level::WARN, "dropped");
    // The limit and the colours are static, so they would stay for later tests if they were not
    // put back. An empty level lifts the limit.
    Logger::setLimitLevel({});
    manager.getLogger(Category::NET).setPattern("[%l] %msg");
    Logger::setLevelsColor(true);
    print(Category::NET, Level::WARN, "kept");
    Logger::setLevelsColor(false);
    CHECK(all->lines == std::vector<std::string>{"\x1b[93m[WARN] \x1b[0mkept"});
}

TEST_CASE("a line leaves the phone once, however late the collector answers") {
    App a;
    a.setWallTime(0);
    std::vector<std::string> bodies;
    std::string url;
    std::function<void(const std::string&)> answer;
    std::unique_ptr<HttpPostAppender> appender;
    appender = std::make_unique<HttpPostAppender>(HttpPostAppender::Configs{
        "http://log/post.do", "U&8", "Ann Lee", 10,
        [&](const std::string& to, const Value&, const std::string& body, auto done) {
            // The request is logged while it is being sent. That line must not enter the queue, or
            // each post would cause the next. The pointer is null once the appender has been
            // reset.
            if (appender) appender->append("POST " + to); // as the HTTP client logs its requests
            url = to;
            bodies.push_back(body);
            answer = done;
        }});
    appender->append("1");
    a.run(11);
    appender->append("2");
    // The first post is still unanswered, so nothing else goes out however long it takes. An
    // answer with text means failure: 1 stays and is sent again together with 2. An empty answer
    // means success.
    a.run(30);
    CHECK(bodies == std::vector<std::string>{"1"});
    CHECK(url.rfind("http://log/post.do?tag1=U%268&tag2=Ann%20Lee&tag3=01%2F01%2F1970%2F", 0) == 0);
    answer("away");
    a.run(10);
    answer("");
    a.run(10);
    appender->append("3");
    CHECK(bodies == std::vector<std::string>{"1", "1\n2", ""});
    appender.reset();
    CHECK(bodies.size() == 3);
    answer("");
    answer("");
    CHECK(bodies == std::vector<std::string>{"1", "1\n2", "", "3"});
}

TEST_CASE("while the collector is away the newest lines are kept") {
    App a;
    std::vector<std::string> bodies;
    HttpPostAppender appender({"http://log/post.do", "", "", 10,
                               [&](const std::string&, const Value&, const std::string& body, auto done) {
                                   bodies.push_back(body);
                                   done(bodies.size() == 1 ? "away" : "");
                               }});
    for (int i = 1; i <= 5003; ++i) appender.append(std::to_string(i));
    a.run(25);
    REQUIRE(bodies.size() == 2);
    CHECK(bodies[1].rfind("3 lines were dropped\n4\n5\n", 0) == 0);
}

TEST_CASE("a flood of lines is cut, and says how many there were") {
    struct Lines : Appender {
        std::vector<std::string> all;
        void append(const std::string& line) override { all.push_back(line); }
    };
    App a;
    Logger logger;
    const auto lines = std::make_shared<Lines>();
    logger.addAppender("test", lines);
    // Lines from mark are not limited, while those from info stop at 1000 within a short time.
    // Later a line tells of the other 100000 - 1000 = 99000, and it comes before the next one, at
    // index 1000.
    for (int i = 0; i < 1100; ++i) logger.mark("a long list that was asked for");
    CHECK(std::exchange(lines->all, {}).size() == 1100);
    for (int i = 0; i < 100000; ++i) logger.info("an answer to nothing");
    CHECK(lines->all.size() == 1000);
    a.run(1.5);
    logger.info("later");
    REQUIRE(lines->all.size() == 1002);
    CHECK(lines->all[1000].find("and 99000 lines more") != std::string::npos);
}

TEST_CASE("a line tells its place when the pattern asks for it") {
    App a;
    LogManager manager;
    const auto all = std::make_shared<Lines>();
    manager.addAppender(all, "all", false);
    manager.setPattern("%PATH:%LINE %METHOD [%msg]");
    // The expected line number is that of the print, three above the call that uses __LINE__. A
    // line added between the two means that the 3 has to change. The method is operator() because
    // the print is in a lambda.
    const auto tell = [](int line) {
        print(Category::NET, Level::WARN, "%LINE");
        return "tests/framework/log/log_test.cpp:" + std::to_string(line) + " operator() [%LINE]";
    };
    const std::string expected = tell(__LINE__ - 3);
    CHECK(all->lines.at(0) == expected);
    manager.setPattern("%msg %STACKTRACE");
    print(Category::NET, Level::WARN, "who");
    CHECK(count(all->lines.at(1), "\n") > 3);
}

TEST_CASE("the log file has every line, no secrets and no colours, and ends on a full disk") {
    const TestFolder folder;
    App a;
    a.setWallTime(1000.5);
    // The name has the whole seconds of the wall time, 1000 from 1000.5. The second appender comes
    // after 11 s of running, hence 1011.
    const std::string file = "data://myLog1000.log";
    {
        LogManager manager(Level::ERROR);
        manager.addAppender(std::make_shared<FileAppender>(), "file", true);
        manager.setPattern("%l %msg");
        Logger::setLevelsColor(true);
        print(Category::NET, Level::TRACE, "it's ", R"({"password":"xyz"})");
        Logger::setLevelsColor(false);
        CHECK(textOf(file).empty());
        a.run(11);
        CHECK(textOf(file) == "TRACE it's {\"password\":\"***\"}\n");
        // No time passes after this line, so the end of the manager has to write out what still
        // waits.
        print(Category::SDK, Level::INFO, "the last");
    }
    const std::string whole = "TRACE it's {\"password\":\"***\"}\nINFO the last\n";
    CHECK(textOf(file) == whole);

    FileAppender appender;
    appender.append("12345");
    // Three of the five characters fit. After that the appender has given up: \"more\" is not
    // written, even though the limit is lifted before it comes.
    files::setSpace(3);
    a.run(11);
    files::setSpace(-1);
    appender.append("more");
    a.run(11);
    CHECK(textOf("data://myLog1011.log") == "123");
}

TEST_CASE("the journal keeps each error once, behind those of earlier runs") {
    const TestFolder folder;
    App a;
    const auto text = [] { return textOf(ErrorJournal::uri); };
    for (size_t run = 1; run <= 2; ++run) {
        LogManager manager;
        const auto journal = std::make_shared<ErrorJournal>();
        manager.addAppender(journal, "journal", false);
        print(Category::NET, Level::WARN, "no error");
        // Fires three times in 3.5 s. The first gets the number 1 and the others refer to it; the
        // numbers start at 1 again in each run, while the file goes on.
        Handle loses = a.root()->onTimer(1, [] { print(Category::NET, Level::ERROR, "lost"); });
        a.run(3.5);
        // Stopped here, so that no further error disturbs the counts below.
        loses.cancel();
        print(Category::NET, Level::FATAL, "gone");
        CAPTURE(text());
        CHECK(count(text(), "---------start:") == run);
        CHECK(count(text(), "lost") == 3 * run);
        CHECK(count(text(), "\nERROR ID:1\n") == run);
        CHECK(count(text(), "\nERROR,find the same error,ID:1") == 2 * run);
        CHECK(count(text(), "\nERROR ID:2\n") == run);
        CHECK(count(text(), "no error") == 0);
        if (run == 1) continue;
        journal->clear();
        print(Category::NET, Level::ERROR, "anew");
        // Before clear the word stood there at least eight times: two numbered entries and two
        // repeats from each run.
        CHECK(count(text(), "ERROR") == 2);
    }
}
