// How much a match of a contest is worth by now, seen while it is played and beside its result.
#pragma once

#include "game/frame/action.h"
#include "game/frame/dialog.h"
#include "game/grand/session.h"
#include "game/match/online/logic_pooleight.h"

#include <array>
#include <map>

// Both players' figures; the first one is at this phone.
using BothFigures = std::array<ContestFigures, 2>;

// What the match is worth by now, between the players: a button with a number. `of` is in the names of its parts.
class Widget_contestInfo : public GameWidget {
  public:
    Widget_contestInfo(const char* key, const std::string& of, gameui::UIBase& father);

    Event<> evBattleInfo;
    void setWorth(const std::string& worth);

  private:
    const std::string number_;
};

// What it is made of, line by line, for both players.
class Dialog_contestInfo : public GameDialog {
  public:
    virtual void setInfo(const BothFigures& figures) = 0;

  protected:
    Dialog_contestInfo(const char* key, Clips clips, const std::string& of, const ContestSession& session,
                       const std::string& player, const std::string& enemy);
    // Of one player.
    void setLines(size_t player, const std::vector<std::string>& worths);

  private:
    const std::string of_;
};

class Widget_grandBattleInfo : public Widget_contestInfo {
  public:
    explicit Widget_grandBattleInfo(gameui::UIBase& father);
};

class Dialog_grandBattleInfo : public Dialog_contestInfo {
  public:
    Dialog_grandBattleInfo(const GrandSession& session, const std::string& player, const std::string& enemy);

    void setInfo(const BothFigures& figures) override;

  private:
    const GrandSession& session_;
};

class Widget_phoneFeeBattleInfo : public Widget_contestInfo {
  public:
    explicit Widget_phoneFeeBattleInfo(gameui::UIBase& father);
};

class Dialog_phoneFeeBattleInfo : public Dialog_contestInfo {
  public:
    Dialog_phoneFeeBattleInfo(const PhoneFeeSession& session, const std::string& player,
                              const std::string& enemy);

    void setInfo(const BothFigures& figures) override;

  private:
    const PhoneFeeSession& session_;
};

// Calls out a long run of pots, and what the match is worth with it.
class Action_grandCombo : public GameAction {
  public:
    explicit Action_grandCombo(gameui::UIBase& father);

    using Combos = std::vector<Logic_poolEight::Combo>;
    // After the shot of that player. One run after the other; each is called once for every ball that it gains.
    void call(int player, const Combos& combos, const std::string& worth,
              const std::function<std::shared_ptr<void>()>& presentation);
    // The runs that a player had when this phone came to the table: they were called then.
    void skip(int player, const Combos& combos);

  private:
    struct Banner {
        Logic_poolEight::Combo combo;
        std::string worth;
        std::shared_ptr<void> presentation; // a result waits for it
    };
    void next();

    std::array<std::map<std::string, int>, 2> called_; // either player's, by kinds of runs
    std::deque<Banner> waiting_;
    bool isPlaying_ = false;
};
