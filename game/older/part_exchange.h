// Parts of cues in words: what one is, and the next better one for a place, whether the player has it or not.
#pragma once

#include "game/frame/dialog.h"
#include "game/session/cue.h"

namespace older {
struct PartOffer {
    enum class Kind : uint8_t {
        had,     // it can be worn at once
        needed,  // the player has none
        useless, // the player has some, but for a cue of another quality
    };

    // For that place of the cue, 1 to 6.
    static PartOffer of(const ::Cue& cue, int position);

    EquipPtr part; // none when there is nothing better
    Kind kind = Kind::needed;
};

class Dialog_equipShow : public GameDialog {
  public:
    explicit Dialog_equipShow(const PartOffer& offer);

    // What the player has chosen, once the dialog has gone.
    Event<> evEquip, evClose, evToMarket, evToFamous, evToLadder;

  private:
    void onHiding() override { offer_.part->setIsNew(false); } // the player has seen it now

    const PartOffer offer_;
};

// What a part is, by its id: "12101000".
class Dialog_equipDesc : public GameDialog {
  public:
    explicit Dialog_equipDesc(const Args& args);
};
} // namespace older
