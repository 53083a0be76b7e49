// The base of every screen's logic: what the director opens by its key.
#pragma once

#include "engine/core/value.h"
#include "game/frame/game_object.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

// A module makes its scene and its request modules in `start`, from where it may already leave for another
// screen.
class Logic : public GameObject {
  public:
    using Args = std::vector<Value>; // what the caller of `moudle` gave after the key

    Logic();

    // Once, right after construction.
    virtual void start(const Args& args) = 0;

  protected:
    // Removes this module and all that the old screen left, then opens the next one; `loading` puts the
    // loading screen between them.
    void leaveFor(const std::string& key, const Args& args = {});
    void leaveThroughLoading(const std::string& key, const Args& args = {});
};

// The modules that can be opened, by key. A feature enters its own in its file modules.cpp, which the build
// finds:
//
//     void modulesOf_league(ModuleList& list) {
//         list.add<Logic_leagueEnroll>("leagueEnroll");
//     }
class ModuleList {
  public:
    template <class T> void add(const std::string& key) {
        makers_[key] = [] { return std::make_shared<T>(); };
    }
    bool has(const std::string& key) const { return makers_.contains(key); }
    // None when there is no such module.
    std::shared_ptr<Logic> make(const std::string& key) const;

  private:
    std::map<std::string, std::function<std::shared_ptr<Logic>()>> makers_;
};
