/*
 * Lists a stage's rewards in rows and shows a tip while a row is pressed. The constructor gets the
 * records for the stage's id, matches each with the rewards that were won, and makes its row. A
 * row only reports touches, through evTipsShow and evTipsHide; the container answers them and
 * holds the single tip in tips_.
 */
#include "game/match/results/stage_rewards.h"

#include "game/general/widgets.h"
#include "game/match/results/result_rewards.h"
#include "game/session/config_reward.h"

using gameui::Label;

namespace {
constexpr double fingerRoom = 24; // between it and a tip
} // namespace

class Widget_gameResultRewardContainer::Row : public GameWidget {
  public:
    Row(gameui::UIBase& father, const Value& record, int amount, bool isFamous, bool isWon)
        : GameWidget("slt_resultRewardTarget", father) {
        make<Widget_cueReward>(get("cont_resultRewardTarget_slt_resultReward"), record, amount);
        make<GameAction>("act_getSuccese", get("cont_resultRewardTarget_act_getSuccese"))
            ->playAction(isWon ? "act_getSuccese_2" : "act_getSuccese_1");
        get(isFamous ? "spi_resultRewardTarget_famous" : "spi_resultRewardTarget_master_2").show();
        if (isFamous)
            get<Label>("fnt_resultRewardTarget_famous").setText(format("%'d", {record["score"].number()}));
        ui::Node& area = get("btn_resultRewardTarget_targer").uiNode();
        on(area.evTouchDown, [this](ui::Node&, const ui::TouchEvent& touch) {
            evTipsShow({touch.x, touch.y});
        });
        on(area.evTouchUp, [this](ui::Node&, const ui::TouchEvent&) { evTipsHide(); });
    }

    Event<Point> evTipsShow;
    Event<> evTipsHide;
};

Widget_gameResultRewardContainer::Widget_gameResultRewardContainer(gameui::UIBase& father,
                                                                   const Value& result, bool isFamous)
    : GameWidget("unit_resultRewardTarget", father) {
    const Value records = Config_reward::getRewardListByIDList(
        Config_reward::getLevelRewarIDList(result["stageID"].text()), isFamous);
    const Value& won = result["reward"];
    const auto create = [&, this](gameui::UIBase& in, const Value& record) {
        const Value* got = nullptr;
        // A record counts as won if a booked reward's dropID equals its id. Without one, got stays
        // null and the row shows the record's own num instead of the booked one.
        for (int i = 1; i <= won.size(); ++i)
            if (won[i]["serverData"]["dropID"] == record["basicData"]["id"]) got = &won[i]["serverData"];
        const int amount = (got ? *got : record)["num"].whole();
        const auto row = make<Row>(in, record, amount, isFamous, got != nullptr);
        // record and amount are captured by value because the touch comes after this constructor,
        // when the references held by create are gone.
        on(row->evTipsShow, [this, record, amount](Point at) { showTips(record, amount, at); });
        on(row->evTipsHide, [this] {
            // tips_ is emptied as the tip goes, so a second release finds nothing to remove.
            if (tips_) std::exchange(tips_, nullptr)->remove();
        });
        return row;
    };
    get<gameui::ListViewPanel2>("ver_resultRewardTarget_reward").fill(records, create);
}

void Widget_gameResultRewardContainer::showTips(const Value& record, int amount, Point at) {
    if (tips_) tips_->remove();
    gameui::UIBase& place = get("cont_resultRewardTarget_unit_itemTips");
    Tip tip = Tip::of(record["basicData"]["tips"]);
    tip.text = format(tip.text, {amount});
    tips_ = make<Widget_itemTips>(place, tip);
    // The touch arrives in screen coordinates and is turned into the place's local ones, then into
    // world ones; the tip stands 24 away from it on y.
    const Point finger = place.getNode()->localToWorld(place.getNode()->screenToLocal(at));
    tips_->standOn({finger.x, finger.y - fingerRoom});
}
