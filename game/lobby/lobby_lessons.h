// The host's lessons in the lobby: what a title is, and what each ball leads to.
#pragma once

#include "game/lobby/logic_main.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

// In place of a new player's first visit. No road leads here.
class Logic_mainLessons : public Logic_main {
  public:
    // The lesson, by the id that game/rules/guides.h has for it: titles; lobbyVisited, a shorter welcome; masterRoad,
    // grandPrix or moreModes. Else the one that is due.
    void start(const Args& args) override;

  private:
    // One hand at a time: she points at a ball.
    void followCue() override {}
    void enter() override;

    std::string lesson_;
};

struct BallLesson;

// She welcomes the player, opens the balls, and shows the way to one or more of them. The house says nothing else
// meanwhile.
class LobbyLessons : public GameObject {
  public:
    LobbyLessons(Scene_main& scene, const std::string& lesson);

    // Calls back when the day's steps may follow.
    void welcome(std::function<void()> done);
    void openBalls();

  private:
    bool knowsModes() const; // so that they are open from the start
    void say(const std::string& guide, std::function<void()> done);
    void ask(const char* dialog, const Args& args, std::function<void(const Value& answer)> done);
    void showPages(const std::string& guide, const char* event, std::function<void()> done);
    void askTheWay();
    void open(std::vector<int> balls, std::function<void()> done);
    void openFirst();
    void teachNext();
    void teach(const BallLesson& lesson);
    void invite(const BallLesson& lesson);
    void takePlayer();
    void leavePlayer();

    Scene_main& scene_;
    const std::string lesson_;
    bool knowsWay_ = false;
    std::shared_ptr<void> quiet_; // holds up rewards, and what the house would say
};
