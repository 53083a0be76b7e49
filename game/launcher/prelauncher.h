// What comes before the launcher: its own files are brought up to date, and the logos of its makers are
// shown.
#pragma once

#include "engine/core/agent.h"
#include "engine/core/removable.h"
#include "engine/view/stage.h"

#include <functional>
#include <string>
#include <vector>

class Prelauncher : public Removable {
  public:
    struct Settings {
        std::string updateUrl;          // of the update server; without one the files stay as they are
        std::vector<std::string> logos; // pictures in "res://prelauncher/"
    };

    // Calls back once, when nothing of it is on the screen any more: at once when there is nothing to do.
    Prelauncher(Settings settings, std::function<void()> done);

  private:
    void onRemove() override;

    void showLoading();
    void update();
    void showLogo(size_t index);
    void finish();
    void clear();

    const Settings settings_;
    std::function<void()> done_;
    const Agent rtAgent_;
    std::vector<StagePtr> stages_;
};
