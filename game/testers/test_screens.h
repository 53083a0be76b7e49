// Screens that only a start option opens: --open connTest, famousReadyTest, olderWidgets, testRequest.
#pragma once

#include "engine/view/stage.h"
#include "game/frame/logic.h"
#include "game/testers/net_base.h"

#include <array>
#include <memory>
#include <vector>

class Text;
namespace older {
class Scene_famousReady;
}

// Connects to a server of the list and counts its heartbeats.
class Logic_connTest : public Logic {
  public:
    void start(const Args&) override;

  private:
    void release() override;
    void showServers();
    void select(int server);
    void showPanel();
    void beat(const Value& error, const std::string& network);

    NetBase net_;
    StagePtr stage_;
    std::vector<std::shared_ptr<Text>> servers_;
    struct Row {
        std::string network;
        std::shared_ptr<Text> status, count;
        int beats = 0;
    };
    std::array<Row, 2> rows_;
};

// The older campaign's map with nothing behind it.
class FamousReadyTest : public Logic {
  public:
    void start(const Args&) override;

  private:
    std::shared_ptr<older::Scene_famousReady> scene_;
};

// Sends one of TestNet's requests, also those that the panel hasn't, and leads to the lobby. Its name and its fields are
// the `arguments` of debugcfg.table: {"finishGame", {levelID = 10901001}}.
class Logic_testRequest : public Logic {
  public:
    void start(const Args& args) override;
};

// What framework/older keeps, side by side.
class Logic_olderWidgets : public Logic {
  public:
    void start(const Args&) override;

  private:
    void release() override;
    struct Ground;
    struct Shown;
    std::shared_ptr<Shown> shown_;
};

// Its second page: tweens that no screen of the game uses.
class Logic_widgetMotions : public Logic {
  public:
    void start(const Args&) override;

  private:
    void release() override;
    struct Shown;
    std::shared_ptr<Shown> shown_;
};

// Its third page: widgets and gestures that no screen of the game uses.
class Logic_widgetSamples : public Logic {
  public:
    void start(const Args&) override;

  private:
    void release() override;
    struct Samples;
    std::shared_ptr<Samples> samples_;
};

// Its fourth page: widgets of the game that no screen shows.
class Logic_gameWidgets : public Logic {
  public:
    void start(const Args&) override;

  private:
    void release() override;
    struct Shown;
    std::shared_ptr<Shown> shown_;
};

// Its fifth page: what cues and the first lesson have that no screen shows.
class Logic_cueWidgets : public Logic {
  public:
    void start(const Args&) override;

  private:
    void release() override;
    struct Shown;
    std::shared_ptr<Shown> shown_;
};
