/*
 * Drives the launcher's screen: taps become events for the owner, and the owner's figures become
 * texts and bar lengths. The constructor wires the switches and the login buttons of the channel;
 * from then on the owner chooses which area is seen and feeds the progress. Two agreement switches
 * stand for one flag, which setAccepted keeps in step with both and which the start button reads.
 * Checking, downloading and unpacking write to the same labels, so each phase replaces the texts
 * of the one before.
 */
#include "game/launcher/scene_launcher.h"

#include "framework/gameui/plain_widgets.h"
#include "framework/gameui/switch.h"
#include "framework/log/log_manager.h"
#include "game/base/app_manager.h"
#include "game/base/config.h"
#include "game/base/net_manager.h"
#include "game/launcher/login_types.h"

#include <cmath>

using gameui::Label;
using gameui::LoadingBar;
using gameui::Switch;

namespace {
// Reports a tap on a button as the login type that the channel's row gives for it.
class Widget_login : public GameWidget {
  public:
    // The listeners keep evLogin by reference, so the widget must not be used after the launcher
    // that owns the event.
    Widget_login(const LoginButtons& row, gameui::UIBase& father, const Event<std::string>& evLogin)
        : GameWidget(row.layout, father) {
        gameui::Listeners listeners;
        // The type is copied into each listener, so that a tap doesn't depend on the loop's
        // variables.
        for (const auto& [selector, type] : row.buttons)
            listeners.emplace_back(selector, [&evLogin, type = type] { evLogin(type); });
        listen(listeners);
    }
};
} // namespace

Launcher::Launcher(const std::string& channel) : GameScene("scene_launcher") {
    get<Label>("txt_download_num_1").setText("0%");
    get<Label>("txt_download_num_2").setText("");
    // Zero still shows a piece of the bar, as setProgress begins at 0.15.
    setProgress(0);
    fxAction_ = make<GameAction>("act_launcherFX", get("cont_launcher_act_launcherFX"));
    get("cont_launcher_login_bt").hide();
    loginWidget_ = make<Widget_login>(loginButtons(channel), get("cont_launcher_login_bt"), evLogin);

    listen({{"ckb_luncher_startGame_evOn", [this] { setAccepted(true); }},
            {"ckb_luncher_startGame_evOff", [this] { setAccepted(false); }},
            {"ckb_launcher_login_agree_evOn", [this] { setAccepted(true); }},
            {"ckb_launcher_login_agree_evOff", [this] { setAccepted(false); }},
            {"btn_luncher_startGame_evTapped",
             [this] {
                 // The flag starts as true, so the button works until one of the switches is
                 // turned off.
                 if (isAcceptAgreement_)
                     evStartGame();
                 else
                     print(Category::LAUNCHER, Level::DEBUG, "=============没有同意协议！！！");
             }},
            {"btn_luncher_startGame_logout_evTapped",
             [this] {
                 get<Switch>("ckb_luncher_startGame").changeState(true);
                 evLogout();
             }},
            {"btn_luncher_startGame_agreement_evTapped", [this] { evAgreement(); }},
            {"btn_launcher_login_agreement_evTapped", [this] { evAgreement(); }},
            {"btn_launcher_door_evTapped", [this] { evDoor(); }},
            {"btn_launcher_notice_close_evTapped", [this] { evCloseNotice(); }},
            {"btn_launcher_confirm_evTapped", [this] { evCloseNotice(); }}});
}

void Launcher::fxShow() {
    fxAction_->show();
    fxAction_->repeatAction("act_launcherFX");
}

void Launcher::setAccepted(bool accepted) {
    // The exchange stores the new value and gives back the old one. As the flag is set before the
    // switches are moved, an event that moving them may raise comes back with the same value and
    // ends here, instead of going round in a circle.
    if (std::exchange(isAcceptAgreement_, accepted) == accepted) return;
    // Both areas ask for the same thing.
    get<Switch>("ckb_luncher_startGame").changeState(accepted);
    get<Switch>("ckb_launcher_login_agree").changeState(accepted);
    get("txt_luncher_startGame_notice").setVisible(!accepted);
}

void Launcher::showStartGame(bool flag) {
    get("s9_download_bar_bg_os").hide();
    get("area_luncher_startGame").setVisible(flag);
    get("btn_luncher_startGame_logout").setVisible(flag);
    // With true the start area and the logout button replace the login buttons, with false it is
    // the other way round.
    showLoginBtn(!flag);
}

void Launcher::showLoginBtn(bool flag) {
    get("cont_launcher_login_bt").setVisible(flag);
}

// Leaves the login buttons as they are; showLoginBtn(false) takes them away.
void Launcher::showUpdate() {
    get("area_luncher_startGame").hide();
    get("btn_luncher_startGame_logout").hide();
    get("s9_download_bar_bg_os").show();
}

// A flag that is false empties its labels, so that nothing of an earlier phase stays to be read.
void Launcher::setCaptions(const char* title, const std::string& size, const std::string& speed,
                           bool isDownload, bool isInstall) {
    get<Label>("txt_download_title").setText(title);
    get<Label>("txt_download_num_2").setText(size);
    get<Label>("txt_download_num_3").setText(speed);
    get<Label>("txt_size").setText(isDownload ? "${LAUNCHER_UPDATE_SIZE}" : "");
    get<Label>("txt_speed").setText(isDownload ? "${LAUNCHER_UPDATE_SPEED}" : "");
    get<Label>("txt_install").setText(isInstall ? "${LAUNCHER_UPDATE_FREE}" : "");
    // One sentence, however long its numbers are; the comma follows the first.
    double x = get("txt_size").getPosition().x;
    // The texts must be set before this, since their widths are read here. With txt_size at 100
    // and 40 wide, the next part starts at 100 + 40 + 6 = 146; if that one is 50 wide, txt_speed
    // starts at 196. Only x changes.
    for (const auto& [name, gap] :
         {std::pair{"txt_size", 6}, {"txt_download_num_2", 0}, {"txt_speed", 6}, {"txt_download_num_3", 0}}) {
        Label& part = get<Label>(name);
        part.setPosition(x, part.getPosition().y);
        x += part.getSize().width + gap;
    }
}

void Launcher::setProgress(double fraction) {
    // Takes a fraction from 0 to 1 and doesn't clamp it. The bar runs from 0.15 to 0.95 and the
    // second one from 60 to 284: one half gives 0.55 and 172.
    get<LoadingBar>("nbar_download").setPercent(0.15 + 0.8 * fraction);
    get("sbar_download").setSize(60 + 224 * fraction);
}

void Launcher::setCheckUpdate() {
    setCaptions("${LAUNCHER_UPDATE_CHECK}", "", "", false, false);
    get<Label>("txt_download_num_1").setText("0%");
}

static std::string percent(double fraction) {
    // Rounds up, so the first bytes already show 1%, while 0.991 already shows 100%.
    return std::to_string(static_cast<int>(std::ceil(fraction * 100))) + "%";
}

void Launcher::setDownloadDone(double current, double total, double speed) {
    // A total that isn't known yet, 0, counts as no progress instead of being divided by.
    const double fraction = total > 0 ? current / total : 0;
    // The casts cut the decimals off: 12.9 is shown as "12MB".
    setCaptions("${LAUNCHER_UPDATE_LOAD}", std::to_string(static_cast<int>(total)) + "MB",
                std::to_string(static_cast<int>(speed)) + "KB/s", true, false);
    get<Label>("txt_download_num_1").setText(percent(fraction));
    setProgress(fraction);
}

void Launcher::setUnZipDone(int unpacked, int total) {
    // Without the cast two whole numbers would be divided, and 3 of 4 would give 0 instead of
    // 0.75.
    const double fraction = total > 0 ? static_cast<double>(unpacked) / total : 0;
    setCaptions("${LAUNCHER_UPDATE_UNPACK}", "", "", false, true);
    get<Label>("txt_download_num_1").setText(percent(fraction));
    setProgress(fraction);
}

void Launcher::initVersionInfo() {
    // Only the fact that the server has answered counts, its version isn't shown. The revision is
    // read at that moment, not when the request was sent; after an error the line stays as it was.
    netManager().getServerVersion(bound([this](const Value& error, const Value&) {
        if (error.truth()) return;
        get<Label>("txt_launcher_virson_App")
            .setText("App v" + appManager::getPackageVersion() + " Res v" +
                     std::to_string(config().revision) + " Build " + appManager::getBuild());
    }));
}
