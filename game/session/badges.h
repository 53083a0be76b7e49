// The red points: features light them by name, whatever screen shows them.
#pragma once

#include "game/frame/game_net.h"

#include <map>
#include <string>
#include <string_view>

// One name may hold others: "backpack" is lit while "backpack.props" or "backpack.equips" is.
//
//     badges().set("backpack.props", true);                               // in the feature
//     badges().watch("backpack", *this, [this](bool lit) { ... });       // in the lobby
class Badges : public GameNet {
  public:
    void set(const std::string& name, bool lit);
    bool isLit(std::string_view name) const;

    // Calls back at once, and whenever it changes, until the watcher is removed.
    void watch(const std::string& name, Removable& watcher, std::function<void(bool lit)> show);

  private:
    std::map<std::string, bool, std::less<>> lit_;
    Event<const std::string&> evChanged_;
};

inline Badges& badges() {
    return net<Badges>();
}
