// The player's friends: who is there, who would like to be one, and what can be done with them.
#pragma once

#include "engine/host/textview.h"
#include "game/frame/dialog.h"
#include "game/session/net_friend.h"

#include <memory>
#include <string>

class Dialog_singleFrame;
class Widget_friend;

class Dialog_friend : public GameDialog {
  public:
    // {"inGame"} during a match: then nobody can be invited.
    explicit Dialog_friend(const Args& args);

  private:
    void release() override;
    void follow();
    void refresh();
    void showCount();
    int placeOf(const std::string& uid) const;
    std::shared_ptr<Widget_friend> makeRow(gameui::UIBase& father);
    void showLastPlayer();
    void setDeleting(bool isDeleting);
    void invite(const Value& player);
    void stopWaiting();
    void askToRemove(const std::string& uid);

    const bool isInGame_;
    Net_friend& friends_;
    Net_friend::Friends list_;
    std::string lastPlayer_; // the name of the last opponent
    bool isDeleting_ = false, isRefreshing_ = false;
    std::weak_ptr<Dialog_singleFrame> waiting_; // for the answer to an invitation
};

// Asks somebody by name to be a friend.
class Dialog_friendAdd : public GameDialog {
  public:
    explicit Dialog_friendAdd(const std::string& nickname = "");

  private:
    void onShown() override;
    void onHiding() override { closeField(); }
    void release() override;
    void closeField();

    const std::string nickname_;
    TextViewPtr field_;
};
