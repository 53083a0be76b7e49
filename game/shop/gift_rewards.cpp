/*
 * Turns rewards into cells of a picture and a written count, and lays them out in rows. The two
 * giftCells build the same GiftCell from different sources, and GiftRewards makes a widget of each
 * and places it.
 */
#include "game/shop/gift_rewards.h"

#include "engine/view/textkeys.h"
#include "game/frame/functions.h"
#include "game/frame/pictures.h"
#include "game/rules/rewards.h"
#include "game/session/config_reward.h"

std::vector<GiftCell> giftCells(const Value& rewards) {
    std::vector<GiftCell> cells;
    // A Value list counts from 1, while the vector `drops` of the record below counts from 0.
    for (int i = 1; i <= rewards.size(); ++i) {
        const Value drops = Config_reward::getRewardTextureData(Value::list({rewards[i]}));
        // A reward without picture data gets no cell, so the result can be shorter than `rewards`.
        if (drops.size() == 0) continue;
        const auto& first = record<RewardRecord>(rewards[i]["rewardId"].text()).drops[0];
        const Drop& drop = record<Drop>(first.first);
        // A currency whose record says 5000, with num 2, shows 10,000; another thing with 1 in its
        // drop and num 3 shows 3.
        const int count = (drop.isCurrency ? drop.least : first.second) * rewards[i]["num"].whole(1);
        cells.push_back({drops[1]["textureData"], format("%'d", {count})});
    }
    return cells;
}

// `counts` needs at least as many entries as `pictures`, as the index is not checked.
std::vector<GiftCell> giftCells(const std::vector<Value>& pictures, const std::vector<int>& counts) {
    std::vector<GiftCell> cells;
    for (size_t i = 0; i < pictures.size(); ++i) cells.push_back({pictures[i], format("%'d", {counts[i]})});
    return cells;
}

// The layout has two labels for the amount; this widget uses the fnt_ one and
// Widget_yearGiftSingleReward the txt_ one, and each hides the other.
Widget_giftSingleReward::Widget_giftSingleReward(gameui::UIBase& father, const GiftCell& cell)
    : GameWidget("unit_gift_reward", father) {
    get("txt_newGift_desc").hide();
    showPicture(get("cont_newGift_iconBg"), cell.pictures["iconBg"]);
    showPicture(get("cont_newGift_icon"), cell.pictures["icon"]);
    get<gameui::Label>("fnt_newGift_desc").setText(cell.count);
}

Widget_yearGiftSingleReward::Widget_yearGiftSingleReward(gameui::UIBase& father, const Value& drop)
    : GameWidget("unit_gift_reward", father) {
    get("fnt_newGift_desc").hide();
    showPicture(get("cont_newGift_iconBg"), drop["textureData"]["iconBg"]);
    showPicture(get("cont_newGift_icon"), drop["textureData"]["icon"]);
    get<gameui::Label>("txt_newGift_desc").setText(record<Drop>(drop["basicData"]["id"].text()).least);
}

GiftRewards::GiftRewards(gameui::UIBase& father, const std::vector<GiftCell>& cells, int inRow, double gapX,
                         double gapY)
    : GameObject(father.getRtAgent()) {
    const auto placeOf = publicFuncs::itemPosFactory(static_cast<int>(cells.size()), inRow);
    for (size_t i = 0; i < cells.size(); ++i) {
        const auto cell = make<Widget_giftSingleReward>(father, cells[i]);
        const Size size = cell->getSize();
        // Places count from 1, and the gap is added to the cell's size to give the step: 100 wide
        // with a gap of 10 makes 110.
        const Point at = placeOf(static_cast<int>(i) + 1, size.width + gapX, size.height + gapY);
        cell->setPosition(at.x, at.y);
    }
}
