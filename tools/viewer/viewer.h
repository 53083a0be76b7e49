// Shows one layout as the game would, without a server.
#pragma once

#include "engine/core/agent.h"
#include "engine/core/value.h"
#include "framework/base/resource_filter.h"
#include "framework/gameui/gameui.h"

#include <memory>
#include <string>
#include <vector>

namespace gameui {
class Action;
}

class Viewer {
  public:
    // `language` is "en-US" or "zh-CN". `sample` is a table with what the game would fill in, see show().
    Viewer(std::string key, const std::string& language, std::string sample);
    ~Viewer();

    // Builds the layout anew, from the files as they are now. Empty, or what is wrong.
    std::string open();
    // Plays a clip over and over, or shows one frame of the file.
    void play(const std::string& clip) { clip_ = clip; }
    void stay(int frame) { frame_ = frame; }

    // False while it shows particles by their name.
    bool hasLayout() const { return built_.root != nullptr; }
    // What the layout is made of, by name.
    const gameui::Tables& tables() const { return built_; }

    // The layout's own file has been written since it was opened.
    bool hasChanged() const;

  private:
    std::string uriOf(const std::string& key) const;
    gameui::Built build(const std::string& key, gameui::UIBase* father);
    void fill(const gameui::Tables& tables);
    void put(gameui::UIBase& place, const std::string& what, double scale);
    void run(const gameui::Built& built, const std::string& key);
    long stampOf(const std::string& uri) const;

    const std::string key_, samplePath_;
    std::string clip_;
    int frame_ = -1;
    ResourceFilter filter_;
    Value texts_, layouts_, sample_;
    Agent agent_;
    gameui::Built built_;
    gameui::UIPtr root_;
    std::vector<std::unique_ptr<gameui::Action>> actions_;
    long stamp_ = 0;
};
