/*
 * Keeps the shots of stages in the cache, one entry for each stage, until the server has judged
 * them. send() looks through the open scenes, hands over the first record it finds, and forgets it
 * by the same rule that isJudged() gives.
 */
#include "game/famous/unsent_stage.h"

#include "game/base/cache.h"
#include "game/rules/errors.h"
#include "game/session/config_reward.h"
#include "game/session/net_famousnewzel.h"
#include "game/session/reward_queue.h"

static std::string unsentKey(const std::string& stageId) {
    return "famousLog_" + stageId;
}

void unsentStage::keep(const std::string& stageId, const Value& shots) {
    cache::saveData(unsentKey(stageId), Value::of({{"shots", shots}}));
}

void unsentStage::forget(const std::string& stageId) {
    // Where nothing was kept, the cache isn't written.
    if (cache::getData(unsentKey(stageId))["shots"].isTable())
        cache::saveData(unsentKey(stageId), Value::of());
}

bool unsentStage::isJudged(const Value& error) {
    return !error.truth() || error.whole() == errors::badArguments;
}

// Only the stage that comes next in its scene can still count.
void unsentStage::send(std::function<void()> passed) {
    Net_famousNewZel& famous = net<Net_famousNewZel>();
    for (int scene = 1; scene <= famous.getLastCity(); ++scene) {
        const int before = famous.getSelectedCityLevelProgress(Net_famousNewZel::sceneID(scene));
        const std::string id = Net_famousNewZel::stageID(scene, before + 1);
        const Value shots = cache::getData(unsentKey(id))["shots"];
        if (!shots.isTable()) continue;
        const auto answered = [id, passed = std::move(passed)](const Value& error, const Value& reply) {
            // A refused record is forgotten too, but then `passed` isn't told; after other errors
            // it stays for the next send().
            if (isJudged(error)) forget(id);
            if (error.truth()) return;
            if (reply["reward"].size() > 0) showRewards(Config_reward::getRewardList(reply["reward"]));
            passed();
        };
        // One call sends one record at most; those of later scenes wait for another.
        return famous.finishGame(id, shots, answered, true);
    }
}
