// A cue and its parts as the server keeps them, and all that follows from that: the game and its server
// reckon it alike.
//
//     const WornCue cue(player.part("cues")[1], player.part("equips"));    // on the server
//     cue.pscForce();                                                      // what the table makes of it
#pragma once

#include "game/rules/cue_property.h"

#include <cstdint>
#include <optional>
#include <string>

// A piece of equipment: one part of a cue, of one quality, with the stars and bonuses that this piece has.
struct CuePart {
    int64_t index = 0; // the server's number of the piece; 0 for one that is only shown
    std::string id;    // of its template
    double star = 0;
    std::array<CuePoints, 2> propertys; // bonuses for the cue that wears it
    bool isWear = false;                // some cue does; only the backpack's own pieces know

    int position() const; // 1, the butt's end, to 6, the tip; 0 for an unknown template
    int quality() const;  // 1 to 5

    // Takes what the server tells, whatever it lacks. False when this build doesn't know its template.
    bool read(const Value& piece);
};

// The server's number of a piece; 0 when the value is none.
int64_t equipIndex(const Value& index);

// Whatever is a function is worked out at each call.
struct CueState {
    std::string id; // of its template
    int lv = 1;
    int exp = 0;     // gathered since the last level
    int quality = 1; // to 5
    double star = 0;
    CuePoints tecPortion; // technique that the player has spent on power, spin and aim
    CuePoints advance;    // what the rises in quality have brought

    virtual ~CueState() = default;
    // The part that is worn there; none when there is none.
    virtual const CuePart* part(int position) const = 0;

    // Takes all but the parts from what the server tells. False when this build doesn't know its template.
    bool readState(const Value& cue);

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
    bool canLevel(double pieces, double chips) const;
    // What a level button adds that has been held for so many seconds.
    int getAddExp(double seconds) const;
    // Puts experience in, as much as the quality's last level can take. Gives what was used.
    int upgradeCue(int addExp);
    // Chips for the rise to the next quality; 0 at the last one.
    int advanceCost() const;
    // What it brings: points of its own to power, spin and aim; by how much one of them grows by all that; and the
    // next quality's last level.
    int advancePoints() const { return 5 * quality; }
    int advanceGain(CueProperty key) const;
    int nextLvLimit() const;

    // Its own stars, and those of its parts by the quality's rate. Five are lit in one of three colours.
    double starSum() const;
    int rarityQuality() const; // 1 to 3
    int rarityNum() const;     // 0 to 5

  protected:
    CueState() = default;
    CueState(const CueState&) = default;
    CueState& operator=(const CueState&) = default;

  private:
    double propertyFormula(CueProperty key, int ofQuality) const;
    int firstLevel(int ofQuality) const;
};

// A cue with its parts at hand: an opponent's, or one of the server's.
struct WornCue final : CueState {
    std::array<std::optional<CuePart>, 6> parts;

    // A slot holds the piece itself, or its number among these pieces.
    explicit WornCue(const Value& cue, const Value& pieces = {});
    const CuePart* part(int position) const override {
        const auto& worn = parts.at(static_cast<size_t>(position) - 1);
        return worn ? &*worn : nullptr;
    }
};
