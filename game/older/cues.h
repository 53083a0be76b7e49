// Cues and their parts by the names of the older cabinet. Their records, stores and pictures are today's.
#pragma once

#include "game/cueshow/action_newcueshow.h"
#include "game/session/net_newcue.h"
#include "game/session/net_newequip.h"

#include <array>
#include <map>
#include <string>

namespace older {
// What the older cabinet told of a cue, by its own ten properties. Those that no cue has any more are 0.
class Cue {
  public:
    explicit Cue(CuePtr live) : live_(std::move(live)) {}

    enum class Property { nScor, gScor, hScor, nCrit, gCrit, hCrit, sLine, sTime, sMiss, sFree };
    double base(Property which) const;  // without worn parts
    double total(Property which) const; // nScor, gScor ...

    const CuePtr& live() const { return live_; }
    int maxLv() const { return live_->lvLimit(); }
    int needExp() const { return live_->needExp(); }
    int combineCost() const { return live_->advanceCost(); }
    bool checkIsMaxLv() const { return live_->lv >= maxLv(); }
    bool checkCanLv() const { return live_->isCanLv(); }
    bool checkCanUpgrade() const { return live_->isCanAdvance(); }
    // The positions at which a better part waits.
    std::map<int, bool> checkCanEquipNew() const;

    // Gives back what the last level of the quality can't take.
    int addExp(int amount);
    Event<int> evCueLvUped; // the new level, for each that is reached

    const char* ownState() const; // "notOwned", "equiped" or "owned"

  private:
    const CuePtr live_;
};

// Both ask the collection that screens share.
struct Net_cue {
    static Cue getCueByID(const std::string& id) { return Cue(net<Net_newCue>().getCueByID(id)); }
    static bool isOwnedByID(const std::string& id);
    static void updateCueList(GameNet::Callback callback) {
        net<Net_newCue>().updateMyCues(std::move(callback));
    }
    static void advance(const std::string& id, GameNet::Callback callback) {
        net<Net_newCue>().advance(id, std::move(callback));
    }
    // With the error 1 for one that isn't for sale.
    static void buyCue(const std::string& id, GameNet::Callback callback);
    static void checkCueBoxState() { net<Net_newCue>().checkCueBoxState(); }
};
struct Net_equip {
    static int getCountByID(const std::string& id); // pieces of that kind that no cue wears
    static void updateEquipList(GameNet::Callback callback) {
        net<Net_newEquip>().updateMyEquip(std::move(callback));
    }
};

// The whole cue, by its older moves.
class CueShow : public Action_newCueShow {
  public:
    using Action_newCueShow::Action_newCueShow;

    void cueShow(End ended = {}) { cueIn(std::move(ended)); }
    void cueHide(End ended = {}) { cueOut(std::move(ended)); }
    void cueRotateIn(End ended = {}) { cueRIn(std::move(ended)); }
    void cueRotateOut(End ended = {}) { cueROut(std::move(ended)); }
    // From a part to itself there is no way, and it has been gone.
    void moveCue(int from, int to, End ended = {});
};
} // namespace older
