// The scene's boss looks in on a stage from time to time, and has a word for what has just happened.
#pragma once

#include "game/frame/game_view.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

class GameAction;
class Scene_game;
class Widget_talkEnemy;

// Rolls onto the table like a ball, speaks, and rolls off.
class Widget_famousBossGuide : public GameWidget {
  public:
    Widget_famousBossGuide(gameui::UIBase& father, const Value& boss);

    // What a phrase's record has.
    void talk(const Value& phrase, std::function<void()> gone);
    void leave(); // in the middle of a word, if need be

  private:
    const std::shared_ptr<GameAction> action_;
    const std::shared_ptr<Widget_talkEnemy> bubble_;
    std::function<void()> gone_;
};

// What can happen, in groups: what stands first in its group is said first. Each is said once in a stage.
class BossWords {
  public:
    using Groups = std::vector<std::vector<std::string>>;
    explicit BossWords(const Groups& groups);

    void setType(const std::string& name); // it has happened
    // All that is due now, one of each group; they count as said. Whatever stands second in a group is dropped with
    // that, and may happen again.
    std::vector<std::string> due();

  private:
    struct Word {
        std::string name;
        enum class State { armed, ready, said } state = State::armed;
    };
    std::vector<std::vector<Word>> groups_;
};

class Logic_famousBossGuide : public GameObject {
  public:
    // The scene lives as long.
    Logic_famousBossGuide(Scene_game& scene, const std::string& stageId, const BossWords::Groups& groups);

    void setType(const std::string& name) { words_.setType(name); }
    // Says what is due, if chance will have it; calls back once, when nothing is being said any more.
    void isCanUp(std::function<void()> done = nullptr);
    // The player plays on, and wants to see the table.
    void makeWay();
    // Every line that there is for the stage, one after the other: for who writes them.
    void playAll();

  private:
    std::string lineOf(const std::string& name) const;
    void speak(const std::string& line);
    void over();
    void rehearse();

    Scene_game& scene_;
    const std::string stageId_;
    BossWords words_;
    std::shared_ptr<Widget_famousBossGuide> boss_;
    std::vector<std::function<void()>> waiting_;
    std::vector<std::string> rehearsed_;
};
