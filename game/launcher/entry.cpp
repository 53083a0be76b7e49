/*
 * Ties the long-lived services together and decides whether the start may go on. NetManager hands
 * over the server's status and version along with a continuation; calling it lets the start
 * proceed, and not calling it holds the player behind the dialog in barrier_. The handlers are
 * added before logIn, because the login controller starts connecting in its constructor.
 */
#include "game/launcher/entry.h"

#include "engine/core/app.h"
#include "engine/host/native.h"
#include "framework/log/log_manager.h"
#include "game/base/analysismanager.h"
#include "game/base/app_manager.h"
#include "game/base/config.h"
#include "game/launcher/dialogs.h"
#include "game/launcher/sdk_reports.h"

LauncherEntry::LauncherEntry(Settings settings)
    : director_(std::move(settings.modules)), netManager_(std::move(settings.servers)),
      connectTips_(std::make_shared<DialogConnectTips>()), enterGame_(std::move(settings.enterGame)),
      makeLogin_(std::move(settings.login)) {
    reportCrashes();
    probeSDKs();
    analysismanager::init();
    netManager_.evServerStatus.add(
        [this](const Value& status, const NetManager::Continue& goOn) { onServerStatus(status, goOn); });
    netManager_.evClientVersion.add(
        [this](const Value& version, const NetManager::Continue& goOn) { onClientVersion(version, goOn); });
    // The default 1 logs in at once; 0 opens the choice of servers, which calls logIn later.
    if (settings.serverID > 0)
        logIn(settings.serverID);
    else
        serverChoose_ = std::make_unique<ServerChoose>([this](int serverID) { logIn(serverID); });
}

void LauncherEntry::logIn(int serverID) {
    login_ = makeLogin_ ? makeLogin_(serverID, *connectTips_, enterGame_)
                        : std::make_unique<Login_new>(serverID, *connectTips_, enterGame_);
}

// The login controller holds a reference to the connect tips, so it is removed before them.
LauncherEntry::~LauncherEntry() {
    if (serverChoose_) serverChoose_->remove();
    if (login_) login_->remove();
    netManager_.remove();
    connectTips_->remove();
}

void LauncherEntry::onServerStatus(const Value& status, const NetManager::Continue& goOn) {
    // The server may have come back since it was asked last.
    letGo(barrier_);
    // Kept in a member, because the reply with the notice comes later and has to know the latest
    // status.
    isServerOnline_ = status["current"].text() == "online";
    if (isServerOnline_) return goOn();
    print(Category::LAUNCHER, Level::DEBUG, "服务器关闭中或者维护中!");
    netManager_.getServerNotice([this](const Value& error, const Value& reply) {
        if (error.truth()) print(Category::LAUNCHER, Level::ERROR, "拉取维护公告失败：", error);
        // By now the server may be back, or an earlier reply may have opened the barrier; then
        // nothing opens. After an error the dialog still opens.
        if (!isServerOnline_ && !barrier_) barrier_ = openDialog<DialogServerNotice>(reply["notices"]);
    });
}

void LauncherEntry::onClientVersion(const Value& version, const NetManager::Continue& goOn) {
    if (config().isDesktop()) return goOn();
    const bool package = appManager::checkIsNewPackage(version);
    // NO_UPDATE skips the check for resources, but a new package still stops the start. Past this
    // line goOn isn't called.
    if (!package && (config().NO_UPDATE || !appManager::checkIsNewRes(version))) return goOn();
    const auto dialog = openDialog<DialogUpdatePackage>(package);
    barrier_ = dialog;
    dialog->evOpenUrl.add([this] {
        netManager_.sendRequest(
            [](const Value& error, const Value& reply) {
                if (error.truth() || !reply["downloadUrl"].isText() ||
                    !native::openUrl(reply["downloadUrl"].text())) {
                    print(Category::LAUNCHER, Level::DEBUG, "不存在该渠道对应的地址，可以给一个默认的地址");
                    showTip("${LAUNCHER_NO_DOWNLOAD}");
                }
            },
            "conn.getDownloadUrl", Value::of({{"channelId", config().CHANNAL}}));
    });
}
