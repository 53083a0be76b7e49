// What a match of a contest has brought, and how that came to be.
#pragma once

#include "game/frame/game_view.h"
#include "game/grand/session.h"

#include <memory>

class Widget_itemTips;

// The player, with the way to the factors. For the results of all contests.
class Widget_grandPlayer : public GameWidget {
  public:
    // The player's getBaseInfo().
    Widget_grandPlayer(gameui::UIBase& father, const Value& player);

    Event<> evBattleInfo;
};

class Widget_contestResult : public GameWidget {
  public:
    // `of` is in the names of its parts.
    Widget_contestResult(const std::string& of, gameui::UIBase& father, const Value& player);

    const std::shared_ptr<Widget_grandPlayer> playerWidget;

    // What the server settled, and who won.
    virtual void startSettle(const Value& settleData, bool isWon) = 0;
};

class Widget_grandResult : public Widget_contestResult {
  public:
    Widget_grandResult(gameui::UIBase& father, const GrandSession& session, const Value& player);

    void startSettle(const Value& settleData, bool isWon) override;

  private:
    void closeBonus();
    // A note that a button shows and hides.
    void addNote(const std::string& button, const char* place, const std::string& tip);

    const GrandSession& session_;
};

class Widget_phoneFeeResult : public Widget_contestResult {
  public:
    Widget_phoneFeeResult(gameui::UIBase& father, const PhoneFeeSession&, const Value& player)
        : Widget_contestResult("phonefee", father, player) {}

    void startSettle(const Value& settleData, bool isWon) override;
};
