/*
 * Fills a reward's layout with its two pictures, the background first, and its amount. The
 * layout's name is part of the keys, so one class serves several layouts.
 */
#include "game/general/result_reward.h"

#include "engine/view/textkeys.h"
#include "game/frame/pictures.h"

Widget_resultReward::Widget_resultReward(gameui::UIBase& father, const Value& record,
                                         const std::string& layout)
    : GameWidget("slt_" + layout, father) {
    const Value &pictures = record["textureData"], &got = record["serverData"];
    showPictures(get("cont_" + layout + "_icon"), {&pictures["iconBg"], &pictures["icon"]});
    get<gameui::Label>("fnt_" + layout + "_num").setText(format("%'d", {got["num"].number()}));
}
