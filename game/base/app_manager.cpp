/*
 * Tells the version of the package and of its resources and compares both with a server's. The
 * package's numbers come from the host application, or on a desktop from a packaged table.
 * getPackageVersion joins them into a text that checkIsNewPackage takes apart again, so both must
 * keep to four numbers with dots between.
 */
#include "game/base/app_manager.h"

#include "engine/core/number.h"
#include "framework/log/log_manager.h"
#include "game/base/config.h"
#include "game/base/sdk.h"

#include <cstdio>

namespace {
Value versionTable() {
    std::string error;
    const Value table = dataModule("launcher.clientVersion", error);
    if (!error.empty()) print(Category::LAUNCHER, Level::ERROR, error);
    return table;
}

// Empty when the host doesn't say.
std::string ask(const char* question) {
    const HostObjectPtr host = hostApplication();
    return host ? written(host->call(question).value()) : "";
}

int numberOf(const Value& v) {
    // The field may come as text or as a number: "12" and 12 both give 12, and text that doesn't
    // begin with a number gives 0.
    return v.isText() ? std::atoi(v.text().c_str()) : v.whole();
}
} // namespace

namespace appManager {
std::string getVersion() {
    if (!config().isDesktop()) return ask("getVersion");
    const Value table = versionTable();
    return std::to_string(table["major"].whole()) + "." + std::to_string(table["minor"].whole()) + "." +
           std::to_string(table["patch"].whole());
}

std::string getBuild() {
    return config().isDesktop() ? std::to_string(versionTable()["build"].whole()) : ask("getBuild");
}

std::string getSubChannel() {
    return config().isDesktop() ? "" : ask("getSubChannel");
}

int getRes() {
    return config().NO_UPDATE ? versionTable()["res"].whole(999) : config().revision;
}

std::string getPackageVersion() {
    return getVersion() + "." + getBuild();
}

bool checkIsNewPackage(const Value& serverData) {
    int mine[4];
    // When the host says nothing the text is just ".", no number is read, and no newer package is
    // reported.
    if (std::sscanf(getPackageVersion().c_str(), "%d.%d.%d.%d", &mine[0], &mine[1], &mine[2], &mine[3]) != 4)
        return false;
    const char* fields[] = {"major", "minor", "patch", "build"};
    for (int i = 0; i < 4; ++i)
        if (const int theirs = numberOf(serverData[fields[i]]); theirs != mine[i]) return theirs > mine[i];
    return false;
}

bool checkIsNewRes(const Value& serverData) {
    return numberOf(serverData["res"]) > getRes();
}
} // namespace appManager
