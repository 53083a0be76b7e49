#include "engine/core/app.h"
#include "framework/log/log_manager.h"

#include <doctest/doctest.h>

namespace {
struct Lines : Appender {
    std::vector<std::string> lines;
    void append(const std::string& line) override { lines.push_back(line); }
};
} // namespace

TEST_CASE("lines go to their category at their level; a defiant appender gets them all") {
    App a;
    LogManager manager(Level::ERROR);
    const auto quiet = std::make_shared<Lines>(), all = std::make_shared<Lines>();
    manager.addAppender(quiet, "quiet", false);
    print(Category::NET, Level::WARN, "dropped");
    manager.addAppender(all, "all", true);
    manager.getLogger(Category::NET).setPattern("[%l] [%c] %msg");
    print(Category::NET, Level::WARN, "100% %c ", 5, " ", true);
    print(Category::NET, Level::ERROR, Value::of({{"password", "secret"}}));
    CHECK(quiet->lines == std::vector<std::string>{"[ERROR] [NET] {\"password\":\"***\"}"});
    CHECK(all->lines.size() == 2);
    CHECK(all->lines[0] == "[WARN] [NET] 100% %c 5 true");
}

TEST_CASE("a line leaves the phone once, however late the collector answers") {
    App a;
    a.setWallTime(0);
    std::vector<std::string> bodies;
    std::string url;
    std::function<void(const std::string&)> answer;
    HttpPostAppender appender({"http://log/post.do", "U&8", "Ann Lee", 10,
                               [&](const std::string& to, const Value&, const std::string& body, auto done) {
                                   url = to;
                                   bodies.push_back(body);
                                   answer = done;
                               }});
    appender.append("1");
    a.run(11);
    appender.append("2");
    a.run(30);
    CHECK(bodies == std::vector<std::string>{"1"});
    CHECK(url.rfind("http://log/post.do?tag1=U%268&tag2=Ann%20Lee&tag3=01%2F01%2F1970%2F", 0) == 0);
    answer("away");
    a.run(11);
    answer("");
    appender.append("3");
    a.run(11);
    answer("");
    a.run(20);
    CHECK(bodies == std::vector<std::string>{"1", "1\n2", "3"});
}
