// From the first connection to the game: connects, shows the notice, asks who plays, logs in, hands over.
#pragma once

#include "engine/core/event.h"
#include "engine/core/removable.h"
#include "engine/core/value.h"
#include "framework/touch/tree.h"
#include "game/launcher/scene_launcher.h"

#include <functional>
#include <memory>
#include <string>

class DialogConnectTips;

class Login_new : public Removable {
  public:
    // Enters the game once the player is in; the controller is gone by then.
    Login_new(int serverID, DialogConnectTips& connectTips, std::function<void()> enterGame);

  protected:
    virtual void connected();
    // The player has chosen that way to log in.
    virtual void choose(const std::string& type);
    // What that way has told: who it is, or why nobody is known.
    void chosen(const std::string& type, const Value& error, const Value& data);
    // It is known who is about to play.
    virtual void hold(const std::string& type, const Value& record);
    // The button that starts the game: logs in.
    virtual void startGame();
    // Newer files are there, of which nothing has been fetched: whether it goes on.
    virtual void offerUpdate(std::function<void(bool goOn)> answer) { answer(true); }
    // The server has let the player in.
    virtual void handOver(const Value& reply);
    virtual void logOut();

    // News that the player hasn't read.
    void showNotice(std::function<void()> next);
    void checkLogin();
    // Goes on once the phone may forget who plays.
    void askToForget(std::function<void()> next);
    void refused(const char* text);
    void notIn(const Value& error);

    DialogConnectTips& connectTips_;
    std::shared_ptr<Launcher> launcherScene_;
    Value record_; // who is about to play, as the login has told; no file needs all of it

  private:
    void onRemove() override;

    // Saves the login, or says that it can't be saved.
    void keep(const Value& record, std::function<void()> next);
    void startDownload(std::function<void()> next);
    void enter(const Value& reply);

    const int serverID_;
    const std::function<void()> enterGame_;
    ui::TouchLock asking_; // whether to go on unsaved
};

using MakeLogin = std::function<std::unique_ptr<Login_new>(int serverID, DialogConnectTips& connectTips,
                                                           std::function<void()> enterGame)>;
// The running game is to end, and its session with it; then that controller asks who plays.
Event<const MakeLogin&>& evLoginAnew();
