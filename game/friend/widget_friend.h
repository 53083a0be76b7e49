// A friend in the list, or a player who would like to be one.
#pragma once

#include "engine/core/value.h"
#include "game/frame/game_view.h"

class Widget_friend : public GameWidget {
  public:
    // In a match nobody can be invited.
    Widget_friend(gameui::UIBase& father, bool isInGame);

    Event<const Value&> evInvite, evDelete, evApplyAgree, evApplyRefuse, evLookInfo, evChat;

    // The record as Net_friend has it.
    void setFriendInfo(const Value& player);
    const std::string& uid() const { return friend_["uid"].text(); }
    void addRedPointAct(int unread);
    // Offers to remove friends, and nothing else.
    void deleteFriendState(bool isDeleting);

  private:
    void showStatus();
    void showButtons();

    const bool isInGame_;
    Value friend_;
    bool isDeleting_ = false;
};
