#include "game/grand/scene_grandready.h"

#include "game/general/actions.h"
#include "game/grand/layer_grandlist.h"
#include "game/grand/layer_grandmatch.h"
#include "game/player/logic_generaltitle.h"
#include "game/player/widget_chatfriendbtn.h"

Scene_grandReady::Scene_grandReady(int session)
    : GameScene("scene_mainGrand"), titleLogic(make<Logic_generalTitle>(symbols())),
      listLayer(make<Layer_grandList>(symbols(), session)), matchLayer(make<Layer_grandMatch>(symbols())),
      cityLayer(make<Layer_grandCity>(symbols(), session)),
      titleAction_(make<Action_general>(generalTitle, symbols())) {
    titleLogic->setLeftBtnType("back");
    make<Widget_chatFriendBtn>(get("cont_titleGeneral_friendbtn"));
}

void Scene_grandReady::startMatch() {
    listLayer->leave();
    matchLayer->enter();
    cityLayer->enter();
    titleAction_->up();
}

void Scene_grandReady::cancelMatch() {
    listLayer->enter();
    matchLayer->leave();
    cityLayer->leave();
    titleAction_->down();
}
