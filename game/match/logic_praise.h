// Praises shots, and keeps the match's account of it.
#pragma once

#include "engine/core/value.h"
#include "game/frame/game_object.h"
#include "game/rules/shot_trace.h"

#include <array>
#include <string>

class Action_praise;
class Logic_pool;
class Scene_game;

// Every table has one. Until it knows its mode it shows nothing, and in modes that only show praise it keeps no
// account. What praise is worth in chips is the server's to say.
class Logic_praise : public GameObject {
  public:
    Logic_praise(Logic_pool& table, Scene_game& scene);

    void setGameType(const std::string& gameType); // "clubGame"
    // Whose shots they are: 0 the player, 1 the other one; -1 nobody's. The online table says it.
    std::function<int()> shooter = [] { return -1; };

    // 1: praise brings chips; 0: it is only counted; -1: it is only shown.
    int weight() const { return weight_; }
    // What the request for a match's reward tells the server.
    Value getPraiseList() const;
    // What the server has counted, for a phone that comes to a running match. Without a list all stays as it is.
    void setPraiseList(const Value& list);

    struct Account {
        std::array<int, 14> kinds{}; // one more than there are, as the server expects it
        std::array<int, 4> levels{};
    };
    const Account& account(int player) const { return accounts_[static_cast<size_t>(player)]; }
    // Shows the next banner once praise no longer covers the table: at once, when there is none.
    void afterBanner(std::function<void()> next);

  private:
    void end();
    void show(const Praise& praise);

    Logic_pool& table_;
    Scene_game& scene_;
    std::shared_ptr<Action_praise> banner_;
    std::function<void()> next_;
    ShotTrace trace_;
    bool isShown_ = false;
    int weight_ = -1;
    std::array<Account, 2> accounts_;
};
