// The layer director: what is drawn over what, whose time ends when, and how one screen gives way to the
// next.
#pragma once

#include "engine/view/stage.h"
#include "game/frame/dialog.h"
#include "game/frame/logic.h"

#include <array>
#include <memory>
#include <string>
#include <string_view>

class Loading;

class GameDirector {
  public:
    explicit GameDirector(ModuleList modules);
    ~GameDirector();
    GameDirector(const GameDirector&) = delete;
    GameDirector& operator=(const GameDirector&) = delete;

    // The layers, from the back: bgColor, scene, time, pool, action, dialog, memoryTest, UI_GM, audio, logic,
    // globalDialog. Stages made later, as each dialog's, lie above them all. Make your own child of a layer's
    // agent.
    const StagePtr& getStage(std::string_view layer) const;
    const Agent& getRtAgent(std::string_view layer) const;

    // Opens the module of that key above what is there. None when it has left for another one while it
    // started, or when there is no such module. To change screens use leaveFor.
    Logic* moudle(const std::string& key, const Args& args = {});
    // Leaves the screen that is there, and enters it again with its arguments.
    void enterAnew();
    const ModuleList& modules() const { return modules_; }

    // Closes every dialog, removes every module, and empties all layers but bgColor, audio, memoryTest and
    // globalDialog.
    void refreshStage();

    // Takes everything down; also done by the destructor.
    void remove();

    DialogManager dialogs;
    Loading& loading() { return *loading_; } // what loading screens have loaded ahead

  private:
    struct Layer {
        std::string name;
        StagePtr stage;
        Agent rtAgent;
    };

    const Layer& layer(std::string_view name) const;
    void clearModules();

    const std::unique_ptr<Loading> loading_;
    const ModuleList modules_;
    std::vector<Layer> layers_;
    bool isOver_ = false;
    std::map<std::string, std::shared_ptr<Logic>> open_;
    std::pair<std::string, Args> screen_; // the module below all others
};

// The one that the launcher has made.
GameDirector& GDirector();
