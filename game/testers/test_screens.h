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

// The room of widgets: what framework/older keeps, and on the further pages tweens, widgets and gestures, the game's own
// widgets, and what cues and the first lesson have that no screen of the game shows.
class WidgetRoom : public Logic {
  public:
    using GameObject::make; // for its pages

  protected:
    std::shared_ptr<void> page_; // as long as the room is open

  private:
    void release() override { page_ = nullptr; }
};

using NewPage = std::shared_ptr<void>(WidgetRoom& room);
NewPage newOlderPage, newMotionPage, newSamplePage, newGamePage, newCuePage;

template <NewPage* newPage> class Logic_widgets : public WidgetRoom {
  public:
    void start(const Args&) override { page_ = newPage(*this); }
};
using Logic_olderWidgets = Logic_widgets<newOlderPage>;
using Logic_widgetMotions = Logic_widgets<newMotionPage>;
using Logic_widgetSamples = Logic_widgets<newSamplePage>;
using Logic_gameWidgets = Logic_widgets<newGamePage>;
using Logic_cueWidgets = Logic_widgets<newCuePage>;
