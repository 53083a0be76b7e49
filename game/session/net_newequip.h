// The equipment backpack: every piece of cue equipment that the player owns.
#pragma once

#include "game/frame/game_net.h"
#include "game/session/equip.h"
#include "game/session/new_marks.h"

#include <map>
#include <vector>

class Net_newEquip : public GameNet {
  public:
    Net_newEquip() : newEquips_("newEquips") {}

    void updateMyEquip(Callback callback);
    // The plain parts that come with new cues.
    void getBaseEquip(Callback callback);

    // None when the player has no such piece.
    EquipPtr getEquipByUid(int64_t index) const;
    // The pieces for a position, 1 to 6, that no cue wears: by quality, then by stars.
    std::vector<EquipPtr> getEquipList(int position) const;
    // The first of these with that quality; none when there is none.
    EquipPtr getEquipByArgs(int quality, int position) const;
    // All that no cue wears, the finest first, then by position.
    std::vector<EquipPtr> getSpareEquips() const;

    // Adds what the server has made of a reward, marked as new.
    void obtainsEquip(const Value& piece);
    void setEquipState(int64_t index, bool isWorn);

    // Whether any piece is new.
    bool getIsHaveNewEquip() const;
    void updateBackPackStatus() { evBackPackStatus(getIsHaveNewEquip()); }
    Event<bool> evBackPackStatus;

    // The marks of new pieces; see Equip.
    bool isNew(int64_t index) const { return newEquips_.isNew(index); }
    void setIsNew(int64_t index, bool isNew) { newEquips_.setIsNew(index, isNew); }

  private:
    void onRemove() override { newEquips_.save(); }
    void keep(const Value& pieces);

    std::map<int64_t, EquipPtr> myEquips_; // by index
    NewMarks newEquips_;
};
