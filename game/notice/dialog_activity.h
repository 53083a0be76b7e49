// An older list of the events: their pictures and texts, with nothing to collect.
#pragma once

#include "game/frame/dialog.h"
#include "game/frame/functions.h"
#include "game/session/net_activity.h"

#include <optional>
#include <vector>

class Dialog_activity : public GameDialog {
  public:
    Dialog_activity();

  private:
    void onShown() override;
    void showList();
    void showPage(const activityData& activity);

    std::vector<activityData> activityList_;
    std::optional<publicFuncs::addSwitch> entries_;
};
