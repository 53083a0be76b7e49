// The cue collection: every cue that the game knows, owned or not. Rewards and totals are booked here; see
// booked.h.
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
    // Somebody else's cue, as a message tells it; the cue that all begin with when it says nothing useful.
    static CuePtr buildOneCue(const Value& cue);
    // The player's current cue, then those owned, then the others, each by their ids.
    const std::vector<CuePtr>& getCueListData() const { return cueList_; }
    void reSortCueList();

    // What was put into the cue while a button was held; the caller has raised it already. After an error the
    // cues and totals are the server's again, before the callback.
    void cueUpgrade(const std::string& cueId, int exp, Callback callback);
    void advance(const std::string& cueId, Callback callback);
    // The record takes the portion when the server has agreed.
    void cueTecPortion(const std::string& cueId, const CuePoints& portion, Callback callback);
    // Frees the part that was there, and the technique that was spent.
    void wearEquip(int position, const std::string& cueId, const EquipPtr& equip, Callback callback);
    void buyCue(const std::string& shopId, Callback callback);
    // A cue that a mode gives: "master" or "ladder".
    void rewardCue(const std::string& cueId, const std::string& flag, Callback callback);
    // What the current cue earns after a match: `type` "club", "famous", "ladder" or "league". Booked; gives
    // the entries.
    void getCueGainReward(const std::string& type, const std::string& levelId, Callback callback);

    // Looks whether the current cue can rise or wear something new, and tells what to point out: a tutorial
    // that is still to come, or "17107002" to level up, "17107004" to change a part, "17107003" to advance.
    void checkCueBoxState();
    Event<const std::string&> evCueBoxNewState;

  private:
    void keep(const CuePtr& cue);
    void keepOwned(const Value& cues);
    // After a refusal: cues and totals anew, then the callback with that error.
    void reload(const Value& error, const Callback& callback);

    std::vector<CuePtr> cueList_;
};
