/*
 * Shows the day's amounts on a pop-up's labels and hands them to evGet's listeners once the button
 * has been tapped and the dialog has hidden.
 */
#include "game/rewards/dialog_dailyreward.h"

#include "engine/view/textkeys.h"
#include "framework/gameui/widgets.h"
#include "game/frame/data.h"

Dialog_dailyReward::Dialog_dailyReward(const Value& amounts)
    : GameDialog("pop_loginReward", {"loginReward_in", "loginReward_out"}),
      amounts_(amounts.isTable() ? amounts : Value::of()) {
    for (const Value::Field& one : amounts_.table()->fields()) {
        const std::string place = "fnt_loginReward_num_" + one.key.text();
        // A currency without a label here isn't shown, though evGet still tells its amount.
        if (symbols().has(place)) get<gameui::Label>(place).setText(format("x%'d", {one.value.number()}));
    }
    setAnswer(amounts_);
    // amounts_ is read only after the hiding, so a setInfo() until then changes what is told.
    listen({{"btn_loginReward_getReward_evTapped", [this] { dialogHide([this] { evGet(amounts_); }); }}});
}

Dialog_dailyReward::Dialog_dailyReward(const Args& args)
    : Dialog_dailyReward(args[0].isTable() ? args[0] : GameConfig::readData("global.loginReward")) {}

Dialog_dailyReward& Dialog_dailyReward::withGetReward(std::function<void(const Value&)> taken) {
    evGet.add(std::move(taken));
    return *this;
}
