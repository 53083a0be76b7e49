#include "game/base/app_manager.h"

#include "framework/log/log_manager.h"
#include "game/base/config.h"

#include <cstdio>

namespace {
appManager::Host host;

Value versionTable() {
    std::string error;
    const Value table = dataModule("launcher.clientVersion", error);
    if (!error.empty()) print(Category::LAUNCHER, Level::ERROR, error);
    return table;
}

std::string ask(const std::function<std::string()>& question) {
    return question ? question() : "";
}

int numberOf(const Value& v) {
    return v.isText() ? std::atoi(v.text().c_str()) : v.whole();
}
} // namespace

namespace appManager {
void setHost(Host one) {
    host = std::move(one);
}

std::string getVersion() {
    if (!config().isDesktop()) return ask(host.getVersion);
    const Value table = versionTable();
    return std::to_string(table["major"].whole()) + "." + std::to_string(table["minor"].whole()) + "." +
           std::to_string(table["patch"].whole());
}

std::string getBuild() {
    return config().isDesktop() ? std::to_string(versionTable()["build"].whole()) : ask(host.getBuild);
}

std::string getSubChannel() {
    return ask(host.getSubChannel);
}

int getRes() {
    return config().NO_UPDATE ? versionTable()["res"].whole(999) : config().revision;
}

std::string getPackageVersion() {
    return getVersion() + "." + getBuild();
}

bool checkIsNewPackage(const Value& serverData) {
    int mine[4];
    if (std::sscanf(getPackageVersion().c_str(), "%d.%d.%d.%d", &mine[0], &mine[1], &mine[2], &mine[3]) != 4)
        return false;
    const char* fields[] = {"major", "minor", "patch", "build"};
    for (int i = 0; i < 4; ++i)
        if (const int theirs = numberOf(serverData[fields[i]]); theirs != mine[i]) return theirs > mine[i];
    return false;
}
} // namespace appManager
