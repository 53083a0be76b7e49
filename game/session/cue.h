// A cue: what the server keeps of it, joined with its template, and all that follows from the two.
#pragma once

#include "game/session/equip.h"

#include <vector>

namespace gameui {
class Label;
}

// What a cue wears in one position: a piece of the player's backpack by its index, or the piece itself, as
// the server tells those of an opponent.
struct CueSlot {
    int64_t index = 0;
    EquipPtr piece;

    bool empty() const { return !index && !piece; }
};

// Screens share the records and write into them. What a cue can do stands in CueState.
struct Cue final : CueState {
    std::array<CueSlot, 6> equips;
    bool isOwned = false;

    // The template's sections, and what all screens show of them.
    const Value& basicData() const { return GameConfig::readDataByID(id)["basicData"]; }
    const Value& cueData() const { return GameConfig::readDataByID(id)["cueData"]; }
    const Value& textureData() const { return GameConfig::readDataByID(id)["textureData"]; }
    const std::string& name() const { return basicData()["name"].text(); }
    const std::string& desc() const { return basicData()["desc"].text(); }

    // The others are won: the template's limitDesc says where.
    bool isForSale() const { return !cueData()["shopID"].text().empty(); }
    bool isCanLv() const;
    // Rising to the next quality takes all six parts, the last level, and chips: advanceCost().
    bool isCanAdvance() const;
    // Whether to point out that it could rise: once for each quality.
    bool getIsShowAdvanceTips();

    enum Status { current = 1, owned, notOwned };
    Status status() const;

    // The part that is worn there; none when there is none, or none that the backpack knows.
    EquipPtr getEquipByPos(int position) const;
    const CuePart* part(int position) const override { return getEquipByPos(position).get(); }
    // What to show there instead: the plain part of this quality.
    EquipPtr getBackUpEquipByPos(int position) const;
    // Whether the backpack has a new part of this quality for that position.
    bool isCanEquip(int position) const;

    // Pictures, in place of what was shown there.
    void createLogo(gameui::UIBase& in) const;     // of its maker
    void createLogoText(gameui::UIBase& in) const; // its name, lettered
    void createCopyRight(gameui::Label& in) const;
    void createCueImg(gameui::UIBase& in, int place) const; // one of nine that make the whole cue, from 1
    void createCueImgBox(gameui::UIBase& in) const;         // in the list of cues
    void createBattleCue(gameui::UIBase& in) const;         // in a match
    void createCueTechIcon(gameui::UIBase& in, int place) const; // beside a line of `descTech`, 1 to 3
    void createCueQualityImg(gameui::UIBase& in) const;
    void createCueBoxQualityImg(gameui::UIBase& in) const;
    void createCueStateImg(gameui::UIBase& in) const;

  private:
    int tipsQuality_ = 0; // of the last advance hint
};

// Shared by the collection and the screens.
using CuePtr = std::shared_ptr<Cue>;

class Config_newCue : public GameConfig {
  public:
    // The cue as nobody owns it yet: first level, first quality, no parts.
    static CuePtr getCueByID(const std::string& id);
    // A cue as the server tells it; none, and a log line, when this build doesn't know its template.
    static CuePtr getCueByObj(const Value& cue);

    // Rows that begin with a cue's id: all cues, and those that a new player is shown.
    static const Value& getCueIDList() { return readData("global.idIndex.cue"); }
    static const Value& getInitialCueIDList() { return readData("global.idIndex.initialCue"); }

    // The properties by groups, in the order in which panels show them.
    static const std::vector<CueProperty>& getDebugPropertyIdx();  // tuned by the player
    static const std::vector<CueProperty>& getNormalPropertyIdx(); // bonuses
    static const std::vector<CueProperty>& getCuePropertyIndex();  // both
    // What the properties are called, and what stands behind their numbers: "%" or nothing.
    static const ByProperty<std::string>& getCuePropertyNameList();
    static const ByProperty<const char*>& getExchangeList();

    // Title and caption of a tab of the tuning screen: 1 power, 2 aim, 3 spin.
    struct DebugTitle {
        const char *title, *caption;
    };
    static DebugTitle getDebugTitleNames(int tab);
    // Sign and background of one of getDebugPropertyIdx, from 1.
    static void createDebugPropertyIcon(gameui::UIBase& in, int place);
    static void createDebugPropertyBg(gameui::UIBase& in, int place);
};
