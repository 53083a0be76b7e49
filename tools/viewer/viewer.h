// Shows one layout as the game would, without a server.
#pragma once

#include "engine/core/agent.h"
#include "engine/core/value.h"
#include "framework/base/resource_filter.h"
#include "framework/gameui/gameui.h"

#include <memory>
#include <set>
#include <string>
#include <vector>

namespace gameui {
class Action;
}

class Viewer {
  public:
    // `language` is "en-US" or "zh-CN". `sample` is a file with what the game would fill in, see sample.cpp.
    Viewer(std::string key, const std::string& language, std::string sample);
    ~Viewer();

    // Builds the layout anew, from the files as they are now. Empty, or what is wrong.
    std::string open();
    // Each layout on the screen plays the first of these clips that it has, over and over; or it shows one frame,
    // counted from that clip's start.
    void play(std::vector<std::string> clips) { clips_ = std::move(clips); }
    void stay(int frame) { frame_ = frame; }

    // False while it shows particles by their name.
    bool hasLayout() const { return built_.root != nullptr; }
    // What the layout is made of, by name.
    const gameui::Tables& tables() const { return built_; }

    // The layout's own file has been written since it was opened.
    bool hasChanged() const;

  private:
    std::string uriOf(const std::string& key) const;
    long stampOf(const std::string& uri) const;

    // `how` is the entry of a sample that puts the layout there. It may be a sample of its own; else `outer` holds.
    gameui::Built build(const std::string& key, gameui::UIBase* father, const Value& how, const Value& outer);
    void pose(const std::string& key, const gameui::Built& built, const Value& how, const Value& sample);
    void poseInner(gameui::UIBase& widget, const gameui::Symbols& symbols, const Value& sample);
    std::unique_ptr<gameui::Action> newAction(std::shared_ptr<const gameui::ActionData> data,
                                              const gameui::Symbols& symbols);

    std::string readSample(const std::string& path, Value& sample) const;
    void fill(const gameui::Tables& tables, const Value& sample);
    void fillRows(gameui::UIBase& place, const Value& rows, const Value& sample);
    void put(gameui::UIBase& place, const Value& what, const Value& sample);
    void putPicture(gameui::UIBase& place, const std::string& name, const Value& how);

    const std::string key_, samplePath_;
    std::vector<std::string> clips_;
    int frame_ = -1;
    ResourceFilter filter_;
    Value texts_, layouts_, sample_;
    std::set<std::string> read_; // layouts that were read since it was opened
    Agent agent_;
    gameui::Built built_;
    gameui::UIPtr root_;
    std::vector<std::unique_ptr<gameui::Action>> actions_;
    long stamp_ = 0;
};
