// The player's friends, and their invitations to a battle.
#pragma once

#include "game/frame/game_net.h"

#include <string>

class Net_friend : public GameNet {
  public:
    Net_friend();

    void updateFriendList(Callback callback);
    void updateApplyList(Callback callback);
    const Value& getFriendList() const { return friendList_; } // a list of the server's records
    const Value& getApplyList() const { return applyList_; }   // of those who would like to be friends

    // Where the player is, for the friends to see: {type = "main"}, or with args, a list of one text.
    void setMyFriendStatus(const Value& status);

    // One invitation is open at a time; whoever else calls meanwhile is refused at once.

    // A friend invites: the friend's record, one with the uid alone for somebody who isn't in the list.
    Event<const Value&> evReceiveApplyBattle;
    Event<const Value&> evReceiveCancelBattle; // and takes it back
    Event<> evReceiveIsApplyOffLine;           // or has gone

    // Each takes that record. The reply of applyStartBattle is the start of the match.
    void agreeFriendsBattle(const Value& inviter, Callback callback);
    void applyStartBattle(const Value& inviter, Callback callback);
    void refusalFriendBattle(const Value& inviter, Callback callback = nullptr);

  private:
    void take(const char* cmd, const Value& args, Value& list, Callback callback);
    const Value* find(const std::string& uid) const;
    void invited(const std::string& uid);
    void endInvitation(const std::string& uid, bool isBack);

    Value friendList_ = Value::of(), applyList_ = Value::of();
    Value status_ = Value::of({{"type", "main"}});
    Value statusBefore_;  // before the invitation
    std::string inviter_; // whose invitation is open; empty: none
};
