/*
 * Dresses the cue and switches it between its clips, with the hand's sprite shown or hidden to
 * suit the clip that follows.
 */
#include "game/match/table/action_cue.h"

#include "game/frame/pictures.h"

namespace {
constexpr double swingHaste = 4;
}

void showBattleCue(gameui::UIBase& in, const Cue& cue) {
    // The cue's own picture leads the list, followed by the pieces at 5 and 6; an empty position
    // adds nothing.
    std::vector<const Value*> pictures = {&cue.textureData()["battle"]};
    for (const int position : {5, 6}) // ferrule and tip
        if (const EquipPtr piece = cue.getEquipByPos(position))
            pictures.push_back(&piece->textureData()["battle"]);
    showPictures(in, pictures);
}

void Action_cue::wait(End ended) {
    symbols()["spi_GameCue_hand"].hide();
    playAction("ani_player_cue_wait", std::move(ended));
}

void Action_cue::hand(End ended) {
    symbols()["spi_GameCue_hand"].show();
    playAction("ani_player_cue_master_in", std::move(ended));
}

void Action_cue::shot(End struck) {
    action().hurry(swingHaste); // the player has let loose
    // The strike has to wait for the running swing, or the cue would jump out of it. `struck` is
    // passed on to the shot's clip and is called at the end of that one, not of the swing.
    action().waitFinish([this, struck = std::move(struck)](bool) mutable {
        playAction("ani_player_cue_shot", std::move(struck));
    });
}
