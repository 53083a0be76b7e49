// The first screen: login buttons, the start area, the update's bar, the version line.
#pragma once

#include "game/frame/action.h"
#include "game/frame/game_view.h"

#include <memory>
#include <string>

class Launcher : public GameScene {
  public:
    // The buttons are those of the channel.
    explicit Launcher(const std::string& channel);

    Event<> evStartGame; // only while the agreement is accepted
    Event<> evLogout, evAgreement, evDoor, evCloseNotice;
    Event<std::string> evLogin; // the login type that was chosen

    void fxShow();
    // The start area, or the login buttons.
    void showStartGame(bool flag);
    void showLoginBtn(bool flag);

    void showUpdate();
    void setCheckUpdate();
    // Megabytes, and kilobytes a second.
    void setDownloadDone(double current, double total, double speed);
    void setUnZipDone(int unpacked, int total);

    // The version line, once the server has answered.
    void initVersionInfo();

  private:
    void setAccepted(bool accepted);
    void setProgress(double fraction);
    void setCaptions(const char* title, const std::string& size, const std::string& speed, bool isDownload,
                     bool isInstall);

    bool isAcceptAgreement_ = true;
    std::shared_ptr<GameView> loginWidget_;
    std::shared_ptr<GameAction> fxAction_;
};
