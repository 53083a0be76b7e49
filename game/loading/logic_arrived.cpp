/*
 * Builds a screen with the player's name, chips, gems, level and the cue in use. The constructor
 * reads userInfo() once, so later changes of those values don't show up here. Then it starts the
 * layout's own animation, and the cue's beside it.
 */
#include "game/frame/game_view.h"
#include "game/loading/logic_loading.h"

#include "engine/view/textkeys.h"
#include "framework/gameui/plain_widgets.h"
#include "game/cueshow/action_newcueshow.h"
#include "game/session/net_newcue.h"
#include "game/session/user_info.h"

namespace {
class Scene_arrived : public GameScene {
  public:
    Scene_arrived() : GameScene("scene_arrived") {
        const UserInfo& user = userInfo();
        // A player without a nickname is shown by uid.
        get<gameui::Label>("txt_arrived_name")
            .setPlainText(user.getNickname().empty() ? user.getUid() : user.getNickname());
        get<gameui::Label>("txt_arrived_chip").setText(format("%'d", {user.getCurNumByType("chip")}));
        get<gameui::Label>("txt_arrived_gem").setText(format("%'d", {user.getCurNumByType("gem")}));
        get<gameui::Label>("txt_arrived_level").setText(user.getLv());

        host_ = make<GameAction>("scene_arrived", symbols());
        host_->playAction("arrived_in", bound([this](bool) { host_->repeatAction("arrived_stay"); }));
        // When the id finds no cue, cue_ stays empty and the screen does without it.
        if (const CuePtr cue = net<Net_newCue>().getCueByID(user.getCurCue())) {
            cue_ = make<Action_newCueShow>(get("cont_arrived_cue"));
            cue_->create(cue);
            cue_->cueRIn(); // from nearby to its place on the felt
        }
    }

  private:
    std::shared_ptr<GameAction> host_;
    std::shared_ptr<Action_newCueShow> cue_;
};
} // namespace

void Logic_arrived::start(const Args&) {
    make<Scene_arrived>();
}
