// From the first connection to the game: connects, shows the notice, asks who plays, logs in, hands over.
#pragma once

#include "engine/core/removable.h"
#include "engine/core/value.h"
#include "game/launcher/scene_launcher.h"

#include <functional>
#include <memory>
#include <string>

class DialogConnectTips;

class Login_new : public Removable {
  public:
    // Enters the game once the player is in; the controller is gone by then.
    Login_new(int serverID, DialogConnectTips& connectTips, std::function<void()> enterGame);

  private:
    void onRemove() override;

    void showNotice();
    void askToLogOut();
    void logOut();
    // Saves the login, or says that it can't be saved.
    void keep(const Value& record, std::function<void()> next);
    void checkLogin();
    void choose(const std::string& type);
    void hold(const std::string& type, const Value& record);
    void startGame();
    void refused(const char* text);
    void handOver(const Value& reply);
    void startDownload(std::function<void()> next);
    void enter(const Value& reply);

    const int serverID_;
    DialogConnectTips& connectTips_;
    const std::function<void()> enterGame_;
    Value record_; // who is about to play, as the login has told; no file needs all of it
    std::shared_ptr<Launcher> launcherScene_;
};
