// The equipment backpack: every piece of cue equipment that the player owns.
#pragma once

#include "game/frame/game_net.h"
#include "game/session/equip.h"

#include <map>
#include <vector>

class Net_newEquip : public GameNet {
  public:
    Net_newEquip();

    void updateMyEquip(Callback callback);
    // The plain parts that come with new cues.
    void getBaseEquip(Callback callback);

    // None when the player has no such piece.
    EquipPtr getEquipByUid(int64_t index) const;
    // The pieces for a position, 1 to 6, that no cue wears: by quality, then by stars.
    std::vector<EquipPtr> getEquipList(int position) const;

    // The mark of new pieces, kept on this phone; see Equip.
    bool isNew(int64_t index) const { return newEquips_.table()->get(Value(index)).truth(); }
    void setIsNew(int64_t index, bool isNew);

  private:
    void keep(const Value& pieces);

    std::map<int64_t, EquipPtr> myEquips_; // by index
    Value newEquips_;                      // true by index
};
