/*
 * Keeps the session list and the search layer on one scene and swaps them. The constructor enters
 * neither: the logic does so once the list is filled.
 */
#include "game/grand/scene_phonefeeready.h"

#include "game/grand/layer_grandmatch.h"
#include "game/grand/layer_phonefeelist.h"

Scene_phoneFeeReady::Scene_phoneFeeReady()
    : ReadyScene("scene_mainPhonefee"), listLayer(make<Layer_phoneFeeList>(symbols())),
      matchLayer(make<Layer_grandMatch>(symbols())) {}

void Scene_phoneFeeReady::startMatch() {
    listLayer->leave();
    matchLayer->enter();
}

void Scene_phoneFeeReady::cancelMatch() {
    listLayer->enter();
    matchLayer->leave();
}
