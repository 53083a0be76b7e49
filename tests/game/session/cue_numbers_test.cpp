// The list, the refit, the match and the server say the same of a cue.
#include "game/session/cue.h"

#include "tests/game/session/packaged.h"

#include <doctest/doctest.h>

#include <string>

namespace {
// All that is shown of a cue or plays, in one line.
std::string numbersOf(const CueState& cue) {
    std::string all;
    // to_string writes six decimals, so cues that differ by less count as alike. The space keeps 1
    // and 23 apart from 12 and 3.
    const auto add = [&all](double number) { all += std::to_string(number) + " "; };
    for (size_t key = 0; key < cuePropertyKeys.size(); ++key) {
        add(cue.totalPropertyCount(static_cast<CueProperty>(key)));
        add(cue.basePropertyCount(static_cast<CueProperty>(key)));
    }
    for (const double one : {cue.pscForce(), cue.pscSpin(), cue.pscAim(), cue.lineLength(), cue.starSum()})
        add(one);
    for (const int one :
         {cue.power(), cue.percentPow(), cue.percentRot(), cue.percentAccu(), cue.lostTec(), cue.needExp(),
          cue.lvLimit(), cue.advanceCost(), cue.rarityQuality(), cue.rarityNum()})
        add(one);
    return all;
}
} // namespace

// The server keeps the numbers of worn parts, and tells an opponent the parts themselves.
TEST_CASE_FIXTURE(Packaged, "game and server reckon every cue alike, at every quality and level") {
    const Value& ids = Config_newCue::getCueIDList();
    REQUIRE(ids.size() == 14);
    // Rows and columns of a Value list count from 1.
    for (int row = 1; row <= ids.size(); ++row)
        for (int quality = 1; quality <= 5; ++quality) {
            // The same six parts in two forms: whole in pieces, and as bare numbers 11 to 16 in
            // indexes. Each number must also stand in pieces, or the cue that is built from
            // numbers would lack that part.
            const Value pieces = Value::of(), indexes = Value::of();
            for (int part = 1; part <= 6; ++part) {
                // The id is put together from quality and position: quality 3 and part 2 make
                // 32102000. The stars run 1, 2, 3, 0, 1, 2, so a part without stars is tried as
                // well.
                pieces.add(
                    Value::of({{"index", part + 10},
                               {"id", std::to_string(quality) + "210" + std::to_string(part) + "000"},
                               {"star", part % 4},
                               {"propertys", Value::list({Value::of({{"nPow", part}, {"eChip", quality}}),
                                                          Value::of({{"eTec", 3}})})}}));
                indexes.add(part + 10);
            }
            // Low levels are tried at high qualities too: 10 + 20 + 30 + 40 + 50 = 150 cues for
            // each of the 14 ids.
            for (int lv = 1; lv <= 10 * quality; ++lv) {
                // Everything but the worn parts is the same in both messages, so a difference can
                // only come from how the parts are found.
                const auto message = [&](const Value& worn) {
                    return Value::of({{"id", ids[row][1]},
                                      {"lv", lv},
                                      {"exp", 7},
                                      {"quality", quality},
                                      {"star", 2},
                                      {"equips", worn},
                                      {"tecPortion", Value::of({{"nPow", 4}, {"nAccu", 2}})},
                                      {"advance", Value::of({{"nRot", 5 * quality}})}});
                };
                const CuePtr shown = Config_newCue::getCueByObj(message(pieces));
                // An id that makes no cue gives an empty pointer, which must not reach the next
                // line.
                REQUIRE(shown);
                // One side has its parts in the message itself, the other finds them by number
                // among the pieces. The first difference ends the test, as thousands of others
                // would likely follow it.
                REQUIRE(numbersOf(*shown) == numbersOf(WornCue(message(indexes), pieces)));
            }
        }
}
