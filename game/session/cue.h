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

// Screens share the records and write into them. Whatever is a function is worked out at each call, from the
// fields, the template, the worn parts and the player's record.
struct Cue {
    std::string id; // of its template
    int lv = 1;
    int exp = 0;     // gathered since the last level
    int quality = 1; // to 5
    double star = 0;
    std::array<CueSlot, 6> equips;
    CuePoints tecPortion; // technique that the player has spent on power, spin and aim
    CuePoints advance;    // what the rises in quality have brought
    bool isOwned = false;

    // The template's sections, and what all screens show of them.
    const Value& basicData() const { return GameConfig::readDataByID(id)["basicData"]; }
    const Value& cueData() const { return GameConfig::readDataByID(id)["cueData"]; }
    const Value& textureData() const { return GameConfig::readDataByID(id)["textureData"]; }
    const std::string& name() const { return basicData()["name"].text(); }
    const std::string& desc() const { return basicData()["desc"].text(); }

    // A property with all that adds to it, and without worn parts and spent technique.
    int totalPropertyCount(CueProperty key) const;
    int basePropertyCount(CueProperty key) const;
    // Technique points left to spend.
    int lostTec() const;

    // What the match makes of the properties: the length of the power bar, the reach of spin and of the aim
    // line; initial ones are those of a cue without any property.
    int power() const;
    double spinCoefficient() const;
    double lineLength() const;
    int initialPower() const;
    double initialSpinCoefficient() const;
    double initialLineLength() const;
    // By how many percent the properties raise them.
    int percentPow() const;
    int percentRot() const;
    int percentAccu() const;
    // Factors for the table's own force, spin and aim line.
    double pscForce() const;
    double pscSpin() const;
    double pscAim() const;

    // Experience that the next level takes; each point costs a piece and a chip.
    int needExp() const;
    int lvLimit() const; // of this quality
    bool isCanLv() const;
    // What a level button adds that has been held for so many seconds.
    int getAddExp(double seconds) const;
    // Puts experience in, as much as the quality's last level can take. Gives what was used.
    int upgradeCue(int addExp);

    // Rising to the next quality takes all six parts, the last level, and chips; 0 at the last quality.
    bool isCanAdvance() const;
    int advanceCost() const;
    // Whether to point out that it could rise: once for each quality.
    bool getIsShowAdvanceTips();

    enum Status { current = 1, owned, notOwned };
    Status status() const;

    // Its own stars, and those of its parts by the quality's rate. Five are lit in one of three colours.
    double starSum() const;
    int rarityQuality() const; // 1 to 3
    int rarityNum() const;     // 0 to 5

    // The part that is worn there; none when there is none, or none that the backpack knows.
    EquipPtr getEquipByPos(int position) const;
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
    double propertyFormula(CueProperty key) const;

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
