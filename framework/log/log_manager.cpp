/*
 * Keeps one logger per category and passes settings and appenders on to them all. `print` and
 * `connectMsg` find the manager through `current`, which the constructor sets and the destructor
 * puts back.
 */
#include "framework/log/log_manager.h"

namespace {
// In the order of `Category`, whose value is the index into `loggers_`: NET is 11, and so is "NET"
// here. A category added to one must be added to the other at the same place.
constexpr const char* names[] = {"LAUNCHER", "DEFAULT", "PRELAUNCHER", "SCRIPT", "DRAVIKPLUGIN", "ACTION",
                                 "AUDIO",    "CONFIG",  "CONNTEST",    "DIALOG", "LOGIC",        "NET",
                                 "SCENE",    "SDK",     "SHADER",      "WIDGET", "RES",          "CONNECT"};
LogManager* current = nullptr;
} // namespace

LogManager* logManager() {
    return current;
}

LogManager::LogManager(Level level) : level_(level), previous_(current) {
    current = this;
    for (const char* name : names) loggers_.emplace_back(name, level);
    addAppender(std::make_shared<ConsoleAppender>(), "console", false);
}

LogManager::~LogManager() {
    // Managers must end in the reverse order of their making, or `current` would point to one that
    // is gone.
    current = previous_;
}

void LogManager::setLogLevel(Level level) {
    level_ = level;
    for (Logger& logger : loggers_) logger.setLevel(level);
}

void LogManager::setPattern(const std::string& pattern) {
    for (Logger& logger : loggers_) logger.setPattern(pattern);
}

void LogManager::addAppender(const std::shared_ptr<Appender>& appender, const std::string& key,
                             bool defiant) {
    defiant_ = defiant_ || defiant;
    for (Logger& logger : loggers_) logger.addAppender(key, appender, defiant);
}

void connectMsg(bool received, std::string_view frame) {
    if (!current || !current->showsConnect()) return;
    if (received)
        print(Category::CONNECT, Level::DEBUG, "Recv<<<", frame, "||len||", frame.size());
    else
        print(Category::CONNECT, Level::DEBUG, "Send>>>", frame);
}
