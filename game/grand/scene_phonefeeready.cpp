#include "game/grand/scene_phonefeeready.h"

#include "game/general/actions.h"
#include "game/grand/layer_grandmatch.h"
#include "game/grand/layer_phonefeelist.h"
#include "game/player/logic_generaltitle.h"
#include "game/player/widget_chatfriendbtn.h"

Scene_phoneFeeReady::Scene_phoneFeeReady()
    : GameScene("scene_mainPhonefee"), titleLogic(make<Logic_generalTitle>(symbols())),
      listLayer(make<Layer_phoneFeeList>(symbols())), matchLayer(make<Layer_grandMatch>(symbols())),
      titleAction_(make<Action_general>(generalTitle, symbols())) {
    titleLogic->setLeftBtnType("back");
    make<Widget_chatFriendBtn>(get("cont_titleGeneral_friendbtn"));
}

void Scene_phoneFeeReady::startMatch() {
    listLayer->leave();
    matchLayer->enter();
    titleAction_->up();
}

void Scene_phoneFeeReady::cancelMatch() {
    listLayer->enter();
    matchLayer->leave();
    titleAction_->down();
}
