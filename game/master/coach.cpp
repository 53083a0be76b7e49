/*
 * Chooses the coach's words and has the title widget show them while their sound plays. judge()
 * stores what was wrong with a shot, and shotEnds() says it if the shot failed, so judge() must
 * come first for each shot.
 */
#include "game/master/coach.h"

#include "game/general/config_master.h"
#include "game/general/config_talk.h"
#include "game/match/scene_game.h"
#include "game/match/titles/widget_titlemaster.h"

namespace {
constexpr int triesPerWord = 6; // new beginnings between two encouragements
} // namespace

Logic_masterSpeech::Logic_masterSpeech(Scene_game& scene, Widget_titleMaster& title)
    : GameObject(scene.rtAgent), scene_(scene), title_(title) {}

void Logic_masterSpeech::open(int city, bool isFromRoad) {
    if (isFromRoad) return say("opening_" + std::to_string(city));
    const int tries = net<MasterTries>().refreshes;
    // Speaks at 6, 12, 18 and so on; 0 is left out because it would pass the remainder test, too.
    if (tries > 0 && tries % triesPerWord == 0) say("refresh");
}

void Logic_masterSpeech::judge(const MasterMap::Step& step, const pool::Hit& hit) {
    // The first mismatch counts: exactness before power. A shot that passes both gets
    // "failSpecial", which is said if it fails nevertheless.
    fault_ = !step.isExact(hit) ? "failExact" : !step.isRightPower(hit) ? "failPower" : "failSpecial";
}

void Logic_masterSpeech::shotEnds(bool isPassed, bool isKick, int ring) {
    if (!isPassed) return say(fault_);
    // Ring 0 gives word 3, rings 1 and 2 give word 1, ring 3 gives word 2.
    const int word = ring == 0 ? 3 : std::max(ring - 1, 1); // the two inner rings are one to him
    say((isKick ? "kickBall_" : "pocketBall_") + std::to_string(word));
}

void Logic_masterSpeech::say(const std::string& pack, int place, std::function<void()> over) {
    const Value& phrase = Config_talk::getSoundData(Config_master::getSpeechID(pack, place))["basicData"];
    // The callback doesn't use presentation but holds it for as long as it lives; that is what
    // makes a result wait for the words.
    title_.talkShow(phrase["tips"], voice_.playMusicOnce(phrase["sound"].text()),
                    [presentation = scene_.presentation(), over = std::move(over)] {
                        if (over) over();
                    });
}
