/*
 * Puts the three layers of the grand prix lobby on one scene and switches between them. During a
 * search the list is out while match and city are in; cancelMatch() must undo each step of
 * startMatch().
 */
#include "game/grand/scene_grandready.h"

#include "game/grand/layer_grandlist.h"
#include "game/grand/layer_grandmatch.h"

Scene_grandReady::Scene_grandReady(int session)
    : ReadyScene("scene_mainGrand"), listLayer(make<Layer_grandList>(symbols(), session)),
      matchLayer(make<Layer_grandMatch>(symbols())), cityLayer(make<Layer_grandCity>(symbols(), session)) {}

void Scene_grandReady::startMatch() {
    listLayer->leave();
    matchLayer->enter();
    cityLayer->enter();
}

void Scene_grandReady::cancelMatch() {
    listLayer->enter();
    matchLayer->leave();
    cityLayer->leave();
}
