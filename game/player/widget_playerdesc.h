// What a player's card tells: how the matches went, the portraits to choose from, the rings and cups.
#pragma once

#include "game/frame/action.h"
#include "game/frame/game_view.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

class Widget_playerInfoPower;
class Widget_playerInfoVerticalBar;
class Widget_titleName;
struct Head;

class Widget_playerDesc : public GameWidget {
  public:
    explicit Widget_playerDesc(gameui::UIBase& father);

    // `perfect`, `win` and `lose`.
    void initBaseInfo(const Value& statistics);
    void initVerticalBar(int matches);
    void setVerticalBar(int from, int to, std::function<void()> over);
    // Strengths by their keys.
    void initPlayerPower(const Value& strengths);
    void setPlayerPower(const Value& before, const Value& now);
    void initTitleName(const Value& title);
    Widget_titleName* titleName() const { return title_.get(); } // none before initTitleName

    void initPlayerHead(const std::vector<Head>& heads);
    // `owned`: `ringID` and `time` by city. One's own tell when they were won.
    void initPlayerRing(const std::map<int, Value>& owned, bool isOwn);
    void initPlayerCup(int count);

    // To "info", "head" or "honor"; from a side panel that is up already back to "info".
    void changeDescInfo(const std::string& panel);
    const std::string& panel() const { return panel_; }

    Event<const std::string&> evChangeHead; // the chosen one's id

  private:
    const std::shared_ptr<GameAction> action_;
    const std::shared_ptr<Widget_playerInfoVerticalBar> bar_;
    std::string panel_ = "info";
    std::vector<std::shared_ptr<Widget_playerInfoPower>> chart_;
    std::shared_ptr<Widget_titleName> title_;
};
