// For those who build the game: which server to play on.
#pragma once

#include "engine/core/removable.h"
#include "engine/view/node.h"

#include <functional>

// Lists the servers of the connection manager, and calls back with the place of the one that was tapped; it
// is gone then. The first one belongs to the players and can't be chosen.
class ServerChoose : public Removable {
  public:
    explicit ServerChoose(std::function<void(int serverID)> chosen);

  private:
    void onRemove() override { root_->remove(); }

    void addTile(int serverID);

    const std::function<void(int)> chosen_;
    const NodePtr root_;
};
