// The cue collection: every cue that the game knows, owned or not.
#pragma once

#include "game/frame/game_net.h"
#include "game/session/cue.h"

#include <vector>

class Net_newCue : public GameNet {
  public:
    Net_newCue();

    // Whatever cues the server tells take the place of the records before.
    void updateMyCues(Callback callback);

    // None for an id that neither this build nor the server has named.
    CuePtr getCueByID(const std::string& id) const;
    // The player's current cue, then those owned, then the others, each by their ids.
    const std::vector<CuePtr>& getCueListData() const { return cueList_; }
    void reSortCueList();

  private:
    void keep(const CuePtr& cue);

    std::vector<CuePtr> cueList_;
};
