// The players' cards in the title bar.
#pragma once

#include "game/frame/game_view.h"

#include <functional>
#include <memory>
#include <string>

class Action_AIAutoTurn;
class TalkBubble;

// What both have in common. Symbols of their clocks are there for the league.
class TitleCard : public GameWidget {
  public:
    Event<> evInfo;     // the card was tapped
    Event<> evRingTalk; // the ring was tapped
    Event<> evTalkEnd;

    // `nickname`, `head`, `headImgUrl`, and `vipLv`: without one the badge stays as it is.
    void setInfo(const Value& player);
    void setRingByID(const std::string& id);

    // {text, width, height}, as a phrase has it, for so many seconds. A new bubble takes the place of the old
    // one, whose end is told all the same.
    void talkShow(const Value& tips, double seconds);
    void talkRemove();
    bool testTalkIsOver() const { return !bubble_; }

    // The computer plays for who has lost the line; it sees whose turn it is.
    void setAIAuto(bool flag);
    void setAIState(bool isOwnTurn);

  protected:
    TitleCard(const char* who, gameui::UIBase& father);
    virtual std::shared_ptr<TalkBubble> newBubble() = 0;
    gameui::UIBase& part(const char* prefix, const char* name) const { return get(prefix + who_ + name); }
    void setHead(const Value& id, const Value& url);

  private:
    const std::string who_;
    std::shared_ptr<TalkBubble> bubble_;
    std::shared_ptr<Action_AIAutoTurn> auto_;
};

// Follows the player's own head.
class Widget_titlePlayer : public TitleCard {
  public:
    explicit Widget_titlePlayer(gameui::UIBase& father);

  private:
    std::shared_ptr<TalkBubble> newBubble() override;
};

class Widget_titleEnemy : public TitleCard {
  public:
    explicit Widget_titleEnemy(gameui::UIBase& father) : TitleCard("titleEnemy", father) {}

  private:
    std::shared_ptr<TalkBubble> newBubble() override;
};
