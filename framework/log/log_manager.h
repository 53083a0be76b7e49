// The front of all logging: one logger for each category, one call for everybody.
#pragma once

#include "framework/log/logger.h"

// What a line is about. Anything unknown is DEFAULT.
enum class Category {
    LAUNCHER,
    DEFAULT,
    PRELAUNCHER,
    SCRIPT,
    DRAVIKPLUGIN,
    ACTION,
    AUDIO,
    CONFIG,
    CONNTEST,
    DIALOG,
    LOGIC,
    NET,
    SCENE,
    SDK,
    SHADER,
    WIDGET,
    RES,
    CONNECT
};

class LogManager {
  public:
    explicit LogManager(Level level = Level::TRACE);
    ~LogManager();
    LogManager(const LogManager&) = delete;
    LogManager& operator=(const LogManager&) = delete;

    Logger& getLogger(Category category) { return loggers_[static_cast<size_t>(category)]; }
    Level getLogLevel() const { return level_; }
    void setLogLevel(Level level);

    void setPattern(const std::string& pattern);

    // Goes to every logger; the first one under a key stays.
    void addAppender(const std::shared_ptr<Appender>& appender, const std::string& key, bool defiant);

    // Shows what the connection sends and receives; once on, it stays on.
    void setConnectShow(bool show) { connectShow_ = connectShow_ || show; }
    bool showsConnect() const { return connectShow_ || defiant_; }

  private:
    std::vector<Logger> loggers_;
    Level level_;
    bool connectShow_ = false, defiant_ = false;
    LogManager* previous_;
};

// None before the launcher has made it; lines go nowhere until then.
LogManager* logManager();

// print(Category::NET, Level::ERROR, "no reply for ", seconds, " s"): the parts are joined without a
// separator.
template <class... Parts> void print(Category category, const LevelHere& level, const Parts&... parts) {
    if (LogManager* manager = logManager()) manager->getLogger(category).log(level, parts...);
}

// A frame that the connection has sent or received, its secrets masked.
void connectMsg(bool received, std::string_view frame);
