// What is said on the first visit to a scene of the campaign.
#pragma once

#include "game/frame/game_object.h"

#include <functional>
#include <memory>

class Action_guideGeneral;
class Logic_famousSceneChange;
namespace gameui {
class Symbols;
}

class Logic_guideFamous : public GameObject {
  public:
    using Done = std::function<void()>;

    explicit Logic_guideFamous(const gameui::Symbols& symbols);

    // Nobody has told the player of that scene yet.
    static bool isGuideFunc(int scene);
    // The very first scene has its own opening: the host, the champion in the shadow, and the host once more.
    void openCampaign(Logic_famousSceneChange& scenes, Done done);
    // A later one has a short word.
    void openScene(int scene, Done done);

  private:
    const std::shared_ptr<Action_guideGeneral> host_;
};
