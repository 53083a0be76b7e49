// Log lines and where they go.
#pragma once

#include "engine/core/agent.h"
#include "engine/core/value.h"

#include <array>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

enum class Level { ALL, TRACE, DEBUG, INFO, WARN, ERROR, FATAL, MARK, OFF };
std::string_view nameOf(Level level);

// A level together with the place that names it: whoever takes this in place of a Level is told its caller.
struct LevelHere {
    LevelHere(Level its, const char* inFile = __builtin_FILE(), int atLine = __builtin_LINE(),
              const char* inMethod = __builtin_FUNCTION())
        : level(its), file(inFile), line(atLine), method(inMethod) {}
    Level level;
    const char* file; // as the compiler has found it
    int line;
    const char* method;
};

// Part of a message as text: numbers as short as they are, booleans as words, tables as the messages write
// them, all with their secrets masked.
std::string logText(const Value& part);
// Now, as lines tell it.
std::string logDate();

// Somewhere that finished lines go.
class Appender {
  public:
    virtual ~Appender() = default;
    virtual void append(const std::string& line) = 0;
    virtual bool takes(Level) const { return true; }
};

// A flood is cut: so many lines a second are written, then how many there were more. What somebody has asked for comes
// whole: its level is MARK.
class Logger {
  public:
    explicit Logger(std::string category = "DEFAULT", Level level = Level::TRACE);

    template <class... Parts> void log(const LevelHere& here, const Parts&... parts) {
        if (wants(here.level)) put(here, (logText(parts) + ... + std::string()));
    }
    template <class... Parts> void trace(const Parts&... parts) { log(Level::TRACE, parts...); }
    template <class... Parts> void debug(const Parts&... parts) { log(Level::DEBUG, parts...); }
    template <class... Parts> void info(const Parts&... parts) { log(Level::INFO, parts...); }
    template <class... Parts> void warn(const Parts&... parts) { log(Level::WARN, parts...); }
    template <class... Parts> void error(const Parts&... parts) { log(Level::ERROR, parts...); }
    template <class... Parts> void fatal(const Parts&... parts) { log(Level::FATAL, parts...); }
    template <class... Parts> void mark(const Parts&... parts) { log(Level::MARK, parts...); }

    // The first one under a key stays. A defiant one gets every line, whatever its level.
    void addAppender(const std::string& key, std::shared_ptr<Appender> appender, bool defiant = false);
    void removeOneAppenderByKey(const std::string& key) { appenders_.erase(key); }
    void removeAllAppenders() { appenders_.clear(); }

    Level getLevel() const { return level_; }
    void setLevel(Level level) { level_ = level; }
    const std::string& getCategory() const { return category_; }

    // Stands in for the levels of all loggers; nothing gives them back.
    static void setLimitLevel(std::optional<Level> level) { limit_ = level; }
    // Lines then begin in their level's colour, for a console, up to the message.
    static void setLevelsColor(bool on) { coloured_ = on; }

    // "%d" the date and time, "%l" the level, "%c" the category, "%msg" the message; "%PATH", "%LINE" and "%METHOD" the
    // place that has called `print` or `log`, "%STACKTRACE" who called that. An empty text brings back the first pattern.
    void setPattern(const std::string& pattern);
    const std::string& getPattern() const { return pattern_; }

    bool wants(Level level) const;

  private:
    struct Place {
        std::shared_ptr<Appender> appender;
        bool defiant = false;
    };

    bool isLoud(Level level) const { return level >= limit_.value_or(level_); }
    void put(const LevelHere& here, const std::string& message);
    void write(const LevelHere& here, const std::string& message);

    static std::optional<Level> limit_;
    static bool coloured_;
    std::string category_, pattern_;
    Level level_;
    std::map<std::string, Place> appenders_;
    double since_ = -1; // app time of the second that is counted
    int lines_ = 0;     // in it
};

// Prints lines; through the standard error output unless it is given something else.
class ConsoleAppender : public Appender {
  public:
    explicit ConsoleAppender(std::function<void(const std::string& line)> print = nullptr)
        : print_(std::move(print)) {}
    void append(const std::string& line) override;

  private:
    std::function<void(const std::string& line)> print_;
};

// Uploads the lines every few seconds, and when it ends; an empty upload says that the player is still there.
// One runs at a time, and a line leaves the buffer when the collector has it. While the collector is away
// only the newest 5000 lines are kept, and how many were dropped is said.
class HttpPostAppender : public Appender {
  public:
    using Post = std::function<void(const std::string& url, const Value& headers, const std::string& body,
                                    std::function<void(const std::string& error)> done)>;
    struct Configs {
        std::string uri; // the collector's "http://host/log/post.do"
        std::string channal, nickname = "无名氏";
        double intervalTime = 10;
        Post post;
    };

    explicit HttpPostAppender(Configs configs);
    ~HttpPostAppender() override;
    void append(const std::string& line) override;

  private:
    struct Buffer;

    std::shared_ptr<Buffer> buffer_; // an upload may outlive the appender
    Agent rtAgent_;
};

// Appends the lines every few seconds, and when it ends, to a file that has the moment of its beginning in its name:
// "data://myLog1766664000.log". Where the file can't be written it says so and ends; the game goes on.
class FileAppender : public Appender {
  public:
    explicit FileAppender(const std::string& uri = "data://myLog.log", double flushTime = 10);
    ~FileAppender() override;
    void append(const std::string& line) override;

  private:
    void flush();

    std::string uri_, lines_;
    Agent rtAgent_;
};

// Keeps the errors of this run behind those of earlier ones: each with its number and stack, and with the number alone
// when it comes from the same place again.
class ErrorJournal : public Appender {
  public:
    static constexpr const char* uri = "data://draviklog.log";

    void append(const std::string& line) override;
    bool takes(Level level) const override { return level == Level::ERROR || level == Level::FATAL; }
    // Empties it, earlier runs included.
    void clear();

  private:
    std::map<std::vector<void*>, size_t> known_; // their numbers, by their stacks
    bool hasBegun_ = false, hasEnded_ = false;
};
