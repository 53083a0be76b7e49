#include "game/launcher/entry.h"

#include "engine/core/app.h"
#include "engine/host/native.h"
#include "framework/log/log_manager.h"
#include "game/base/app_manager.h"
#include "game/base/commands.h"
#include "game/base/config.h"
#include "game/launcher/dialogs.h"
#include "game/launcher/sdk_reports.h"

#include <algorithm>

namespace {
constexpr double waitLimit = 5; // seconds until the player is told
} // namespace

LauncherEntry::LauncherEntry(Settings settings)
    : director_(std::move(settings.modules)), netManager_(std::move(settings.servers)),
      connectTips_(std::make_shared<DialogConnectTips>()), enterGame_(std::move(settings.enterGame)) {
    probeSDKs();
    lockDuringRequests();
    netManager_.evServerStatus.add(
        [this](const Value& status, const NetManager::Continue& goOn) { onServerStatus(status, goOn); });
    netManager_.evClientVersion.add(
        [this](const Value& version, const NetManager::Continue& goOn) { onClientVersion(version, goOn); });
    if (settings.serverID > 0)
        logIn(settings.serverID);
    else
        serverChoose_ = std::make_unique<ServerChoose>([this](int serverID) { logIn(serverID); });
}

void LauncherEntry::logIn(int serverID) {
    login_ = std::make_unique<Login_new>(serverID, *connectTips_, enterGame_);
}

LauncherEntry::~LauncherEntry() {
    if (serverChoose_) serverChoose_->remove();
    if (login_) login_->remove();
    waitTimer_.cancel();
    netManager_.remove();
    connectTips_->remove();
}

void LauncherEntry::lockDuringRequests() {
    netManager_.evOnRequest.add([this](const NetManager::Requests&, const std::string& cmd) {
        if (!isLockFree(cmd) && !requestLock_) requestLock_ = ui::filter();
        if (!isMatchmaking(cmd) && waitTimer_.isOver())
            waitTimer_ = netManager_.rtAgent->after(waitLimit, [this] { connectTips_->responseWait(); });
    });
    netManager_.evOnRecv.add([this](const NetManager::Requests& pending, const std::string&) {
        netManager_.timeoutCheck();
        if (std::any_of(pending.begin(), pending.end(),
                        [](const auto& one) { return !isLockFree(one->cmd); }))
            return;
        requestLock_.cancel();
        waitTimer_.cancel();
        connectTips_->connectEnd();
    });
    netManager_.evOnDisconnect.add([this] {
        connectTips_->responseWait();
        netManager_.pingStop();
        netManager_.cancelTimeouCheck();
        requestLock_.cancel();
    });
    netManager_.evOnReconnected.add([this] {
        connectTips_->connectEnd();
        netManager_.pingStart();
        netManager_.timeoutCheck();
        netManager_.rereqMsg();
    });
}

// The player stays at the launcher with a dialog that says why.
void LauncherEntry::stay() {
    connectTips_->connectEnd();
    netManager_.pingStart();
}

void LauncherEntry::onServerStatus(const Value& status, const NetManager::Continue& goOn) {
    // The server may have come back since it was asked last.
    letGo(barrier_);
    isServerOnline_ = status["current"].text() == "online";
    if (isServerOnline_) return goOn();
    print(Category::LAUNCHER, Level::DEBUG, "服务器关闭中或者维护中!");
    stay();
    netManager_.getServerNotice([this](const Value& error, const Value& reply) {
        if (error.truth()) print(Category::LAUNCHER, Level::ERROR, "拉取维护公告失败：", error);
        if (!isServerOnline_ && !barrier_) barrier_ = openDialog<DialogServerNotice>(reply["notices"]);
    });
}

void LauncherEntry::onClientVersion(const Value& version, const NetManager::Continue& goOn) {
    if (config().isDesktop()) return goOn();
    const bool package = appManager::checkIsNewPackage(version);
    if (!package && (config().NO_UPDATE || !appManager::checkIsNewRes(version))) return goOn();
    stay();
    const auto dialog = openDialog<DialogUpdatePackage>(package);
    barrier_ = dialog;
    dialog->evOpenUrl.add([this] {
        netManager_.sendRequest(
            [](const Value& error, const Value& reply) {
                if (error.truth() || !reply["downloadUrl"].isText() ||
                    !native::openUrl(reply["downloadUrl"].text()))
                    print(Category::LAUNCHER, Level::DEBUG, "不存在该渠道对应的地址，可以给一个默认的地址");
            },
            "conn.getDownloadUrl", Value::of({{"channelId", config().CHANNAL}}));
    });
}
