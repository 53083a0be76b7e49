/*
 * Fills a card with one item sold for money and runs its lamp. A tap only raises evRechargeGem
 * with the goods, and `isLit_` keeps the lamp from being started or stopped twice.
 */
#include "game/shop/recharge_cells.h"

#include "game/frame/pictures.h"

using gameui::Label;

Widget_rechargeDiamond::Widget_rechargeDiamond(gameui::UIBase& father, const Value& goods, int place)
    : GameWidget("slt_rechargeDiamond", father), place_(place),
      lamp_(make<Action_barFX>(get("cont_act_barFX"))) {
    const Value &basic = goods["basicData"], &pictures = goods["textureData"];
    // Goods never bought before show the special description and the recommend mark.
    const bool isNew = !goods["isHaveBuy"].truth();
    showPictures(get("cont_rechargeDiamond_img"), {&pictures["iconBg"], &pictures["icon"]});
    get<Label>("txt_rechargeDiamond_name").setText(basic["name"].text());
    get<Label>("fnt_rechargeDiamond_name").setText(format("%'d", {basic["num"].number()}));
    get<Label>("fnt_rechargeDiamond_price").setText(basic["price"][2].whole());
    get<Label>("txt_rechargeDiamond_desc").setText(basic[isNew ? "specialDesc" : "desc"].text());
    get("spi_rechargeDiamond_recommend").setVisible(isNew);
    listen({{"btn_rechargeDiamond_evTapped", [this, goods] { evRechargeGem(goods); }}});
}

void Widget_rechargeDiamond::playFX(int place) {
    // The place is compared first, so a call meant for another card leaves `isLit_` alone.
    if (place != place_ || std::exchange(isLit_, true)) return;
    lamp_->fxShow();
}

void Widget_rechargeDiamond::stopFX() {
    if (std::exchange(isLit_, false)) lamp_->stopAll();
}
