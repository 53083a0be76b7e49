// The campaign's bosses: each waits alone for the player, and plays in character.
#include "game/rules/stages.h"
#include "server/game/battles.h"
#include "server/game/campaign.h"
#include "server/game/tasks.h"
#include "server/match/persona.h"

namespace {

constexpr int levelsOfAScene = 4; // by which the bosses' cues grow

// Gives an error, or 0 if the player may come in. It only looks at the lives; entry takes them.
int refuse(const Player& player, const std::string& stageId) {
    if (!campaign::mayPlay(player, stageId)) return errors::badArguments;
    return campaign::regainLives(player) < record<StageRecord>(stageId).reduceLife ? errors::tooFewLives : 0;
}

// Does not look whether the lives sufficed, so refuse has to come first. The cost is returned in
// the form that giveBack reads.
Value entry(const Player& player, const std::string& stageId) {
    const int cost = record<StageRecord>(stageId).reduceLife;
    campaign::takeLives(player, cost);
    return cost;
}

void giveBack(const Player& player, const Value& lives) {
    campaign::giveLives(player, lives.whole());
}

// Each has a cue, a face and a ring of their own. Phones show the name in their own language.
Room::Seat opponent(const std::string& stageId) {
    // Everything about the boss grows with the scene. In the third the cue is "10401003" at level
    // 8 and quality 2, with 360 wins and 60 losses.
    const int scene = campaign::sceneOf(stageId);
    const pool::Character& boss = record<StageRecord>(stageId).boss;
    const std::string number = std::to_string(scene);
    // The scene is appended as it is, so the id keeps its eight digits only for scenes of one
    // digit. In the first scene the level would be 0, and max makes it 1.
    const Value cue = Value::of({{"id", "1040100" + number},
                                 {"lv", std::max(1, levelsOfAScene * (scene - 1))},
                                 {"exp", 0},
                                 {"quality", 1 + (scene - 1) / 2},
                                 {"star", 0},
                                 {"sTec", 0},
                                 {"equips", Value::list({0, 0, 0, 0, 0, 0})},
                                 {"tecPortion", Value::of()},
                                 {"advance", Value::of()}});
    const std::string key = "FAMOUS_109" + stageId.substr(3, 2) + "017_BASICDATA_BOSSDETAIL_NICKNAME";
    const Value info = Value::of({{"attr", Value::of()},
                                  {"times", 20},
                                  {"win", 120 * scene},
                                  {"lose", 20 * scene},
                                  {"perfect", scene}});
    return {"",
            computersCard(records::module("data.strings@(en-US)")[key], std::to_string(12601025 + scene),
                          6 * scene, cue, info),
            limitsOf(cue), boss.strength, boss.style};
}

std::array<Value, 2> settle(const Battle& battle) {
    for (int seat = 0; seat < 2; ++seat) {
        // The boss's seat has no player and is passed over.
        const Player* player = battle.player(seat);
        if (!player) continue;
        // Whoever did not win gets the stage's addLife, and no progress.
        if (battle.room->winner() != seat) {
            campaign::giveLives(*player, record<StageRecord>(battle.stake).addLife);
            continue;
        }
        const int scene = campaign::sceneOf(battle.stake);
        // Must be read before pass adds the boss to the list. On a later win the list is already
        // full, so nothing is announced and the task counts 0.
        const bool isFirst = campaign::passedIn(*player, scene) < campaign::stages;
        campaign::pass(*player, battle.stake, 0);
        if (isFirst) battle.server.announce(*player, "1270300" + std::to_string(scene));
        countTasks(*player, {{"famousBoss", isFirst ? 1 : 0}});
    }
    return {};
}

// Names no gains of its own, so what the cue earns goes by the stake, which is the id of the
// boss's stage.
const BattleMode bosses{.name = "famous",
                        .system = MatchSystem::famous,
                        .refuse = refuse,
                        .level = campaign::sceneOf,
                        .settle = settle,
                        .opponent = opponent,
                        .entry = entry,
                        .giveBack = giveBack,
                        .mostAway = 60,
                        .resumes = true};

Value applyFamous(Request& request) {
    // The phone sends the boss's id, while the rules go by stages. Its scene leads to the last
    // stage there, and that id is what refuse, entry and settle work with.
    const int scene = campaign::sceneOfBoss(request.args["levelID"]);
    if (scene == 0) return failed(errors::badArguments);
    return request.server.keep<Battles>().apply(request, bosses, campaign::stageId(scene, campaign::stages));
}

} // namespace

// The mode is handed over by its address, so it must outlive the feature, as a constant of the
// file does.
Feature featureOf_famousboss() {
    return {.commands = {{"famous.applyFamous", applyFamous}}, .modes = {&bosses}};
}
