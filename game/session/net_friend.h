// The player's friends: where they are, what was said, and invitations to a battle.
//
// A friend is the server's record (`uid`, `nickname`, `head`, `headImgUrl`, `vipLv`), with
//     status      see friend_status.h; who would like to be a friend has the number 99
//     chatInfo    {list = {{text, role}, ...}, newNum, draft}: the lines of this evening, how many weren't read, and
//                 what the player has typed and not sent. Role 1 is the player, 2 the friend
#pragma once

#include "game/frame/game_net.h"

#include <set>
#include <string>
#include <vector>

class Net_friend : public GameNet {
  public:
    using Friends = std::vector<Value>;

    Net_friend();

    void updateFriendList(Callback callback);
    void updateApplyList(Callback callback);
    // Copies: first who would like to be a friend, then the friends, the busiest first.
    Friends getList() const;
    // Nothing for who is no friend.
    Value getFriend(const std::string& uid) const;
    Event<const Friends&> evRefresh; // anything of it has changed

    void applyFriend(const std::string& nickname, Callback callback = nullptr);
    void agreeApplyFriend(const std::string& uid);
    void refuseApplyFriend(const std::string& uid);
    void deleteFriend(const std::string& uid);
    // Gives the player's card, as "Dialog_enemyInfo" takes it.
    void getFriendInfo(const std::string& uid, Callback callback);
    // Gives the `nickname` of who sat at the table last.
    void getLastPvpPlayer(Callback callback);

    // Where the player is, for the friends to see: {type = "main"}, or with args, a list of one text.
    void setMyFriendStatus(const Value& status);
    const Value& myStatus() const { return status_; }
    Event<const std::string&, const Value&> evStatusForSendBtn; // a friend is elsewhere

    // The badges "friend.apply" and "friend.chat" follow: the latter is out while a chat is open.
    void friendChat(const std::string& uid, const std::string& text, Callback callback = nullptr);
    Event<const Value&> evChat;                 // a line of this friend's talk, either's
    Event<const Value&> evChatInGame;           // the friend's, after evChat
    Event<int, const std::string&> evOneNewMsg; // unread lines of that friend
    // Who has written and wasn't read, the longest waiting first.
    const Friends& getChatList() const { return chatList_; }
    // The chat with this friend is open, and read; empty: none is.
    void setLookMsg(const std::string& uid);
    const std::string& getLookMsg() const { return lookingAt_; }

    static constexpr const char* arranging =
        "friendBattleMatch"; // where the player is while an invitation is open

    // One invitation is open at a time, either way; whoever else calls meanwhile is refused at once, and so is
    // everybody while the player can't be disturbed.

    // Calls back once it is on its way, or couldn't be sent. Does nothing while one is open.
    void applyFriendsBattle(const std::string& uid, Callback callback);
    bool cancelFriendBattle(); // false when none of the player's is open
    Event<const Value&> evReceiveAgreeBattle, evReceiverefusalBattle; // with the `uid` of the invited friend
    Event<> evReceiveApplyOffLine;                                    // who has gone

    // A friend invites: the friend's record.
    Event<const Value&> evReceiveApplyBattle;
    Event<const Value&> evReceiveCancelBattle; // and takes it back, or is no friend any more: {uid}
    Event<> evReceiveIsApplyOffLine;           // or has gone

    // Each takes that record, or one with its `uid`. The reply of applyStartBattle is the start of the match.
    void agreeFriendsBattle(const Value& inviter, Callback callback);
    void applyStartBattle(const Value& other, Callback callback);
    void refusalFriendBattle(const Value& inviter, Callback callback = nullptr);

    // Once both want to play: meets that friend at the table, whatever becomes of the screen that asked. `failed` is
    // told when the other doesn't come; the player has read it then.
    void meet(const std::string& uid, std::function<void(const Value& error)> failed = nullptr);

    // Somebody has come into the player's room: {uid}.
    Event<const Value&> evReceiveBattlePush;

  private:
    void followFriends();
    void catchUp();
    void followInvitations();
    void addFriend(const Value& record);
    void addApply(const Value& record);
    void removeApply(const std::string& uid);
    void sortFriends();
    void tellChange();
    void moved(const Value& news);
    void wrote(const std::string& uid, const std::string& text, int role);
    void updateBadges() const;
    void invited(const std::string& uid);
    void takenBack(const std::string& uid);
    void refuse(const std::string& uid);
    void begin(std::string& side, const std::string& uid);
    void endInvitation(std::string& side, const std::string& uid);
    void restoreStatus();

    Friends friendList_, applyList_, chatList_; // records of chatList_ are those of friendList_
    std::set<double> heard_;                    // numbers of the friends' lines
    std::string lookingAt_;
    Value status_ = Value::of({{"type", "main"}});
    Value statusBefore_;             // before the invitation
    std::string inviter_, invited_;  // whose invitation is open, who has the player's; empty: none
    std::set<std::string> refusing_; // whose refusals are on their way
};
