/*
 * Fills the parts of a player's card and switches between its panels. The init methods set a still
 * state, and the two set methods for the chart and the upright bar animate from an earlier one.
 * Lists are built by fill, which makes one small widget for each entry; a portrait's tap passes
 * from its widget through the card's own event to whoever listens. The strengths need
 * initPlayerPower before setPlayerPower, since the latter only moves rows that exist.
 */
#include "game/player/widget_playerdesc.h"

#include "engine/core/number.h"
#include "engine/view/textkeys.h"
#include "framework/gameui/widgets.h"
#include "game/frame/pictures.h"
#include "game/general/config_head.h"
#include "game/general/config_master.h"
#include "game/general/message_dialogs.h"
#include "game/player/player_chart.h"
#include "game/player/widget_titlename.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr double choiceScale = 0.625;
// The most rings that are listed.
constexpr int cities = 7;

struct Widget_playerHead : GameWidget {
    Widget_playerHead(gameui::UIBase& father, const Head& head) : GameWidget("slt_popRoleHead", father) {
        head.createIcon(get("cont_popRoleHead_icon"), choiceScale);
        // The id is copied, because `head` is only a reference to the caller's entry.
        listen({{"btn_popRoleHead_evTapped", [this, id = head.id] { evHead(id); }}});
    }
    Event<const std::string&> evHead;
};

struct Widget_playerRing : GameWidget {
    // `owned` is nothing for a ring that is still to be won.
    Widget_playerRing(gameui::UIBase& father, int city, const Value& owned, bool isOwn)
        : GameWidget("slt_popRoleRing", father) {
        get<gameui::Label>("fnt_popRoleRing_num").setText("M" + std::to_string(city));
        static const Value unknown = Value::of({{"path", "res://ani/asset/dynamic/img/icon_ring/"},
                                                {"image", ""},
                                                {"sprite", Value::list({"icon_ring_99.png"})}});
        // The id comes from the second column of the city's row, not from `owned`.
        const std::string& id = Config_master::getRingIDList()[city][1].text();
        showPicture(get("cont_popRoleRing_img"),
                    owned.isNothing() ? unknown : Config_master::getRingdata(id)["textureData"]["icon"]);
        if (!isOwn) get("btn_popRoleRing_bg").uiNode().disable();
        // The time is copied for the later tap. A ring not yet won has none, and so gets the
        // general tip instead of a date.
        listen({{"btn_popRoleRing_bg_evTapped", [time = owned["time"]] {
                     openDialog<Dialog_pushTips>(
                         time.isNothing() ? Config_dialog::getPushTipsData("102005")
                                          : Tip{format("${ROLE_RING_TIME}", {written(time)}), 320, 60});
                 }}});
    }
};

struct Widget_playerCup : GameWidget {
    explicit Widget_playerCup(gameui::UIBase& father) : GameWidget("slt_popRoleCup", father) {}
};
} // namespace

Widget_playerDesc::Widget_playerDesc(gameui::UIBase& father)
    : GameWidget("unit_popRoleDesc", father), action_(make<GameAction>("unit_popRoleDesc", symbols())),
      bar_(make<Widget_playerInfoVerticalBar>(get("cont_popRoleDesc_powerDesc"))) {}

void Widget_playerDesc::initBaseInfo(const Value& statistics) {
    // The rate is rounded down: 3 won and 4 lost give 300 / 7, shown as 42%. Without matches it is
    // 0%, which avoids dividing by zero.
    const double won = statistics["win"].number(), all = won + statistics["lose"].number();
    const auto write = [this](const char* name, double number, const char* unit) {
        get<gameui::Label>(name).setText(format("%'d", {number}) + unit);
    };
    write("fnt_popRoleDesc_yigan", statistics["perfect"].number(), "");
    write("fnt_popRoleDesc_shengchang", won, "");
    write("fnt_popRoleDesc_shenglv", all > 0 ? std::floor(won * 100 / all) : 0, "%");
}

void Widget_playerDesc::initVerticalBar(int matches) {
    // Equal ends draw the bar at once, without a transition.
    bar_->setBar(matches, matches);
    get("txt_popRoleDesc_next").show();
}

void Widget_playerDesc::setVerticalBar(int from, int to, std::function<void()> over) {
    bar_->setBar(from, to, 20, std::move(over));
}

// Rows enter chart_ in the order of rolePowerIdx, and setPlayerPower relies on it to match them by
// index. chart_ is cleared first, or old rows would shift that order.
void Widget_playerDesc::initPlayerPower(const Value& strengths) {
    chart_.clear();
    get<gameui::WaterflowLayoutPanel>("scr_popRoleDesc_slt_popRolePower")
        .fill(rolePowerIdx, [this, &strengths](gameui::UIBase& in, const char* strength, int place) {
            chart_.push_back(make<Widget_playerInfoPower>(in, place));
            const double value = strengths[strength].number();
            // From a value to itself: the bar is drawn without moving.
            chart_.back()->setPowerPro(value, value);
            return chart_.back();
        });
}

void Widget_playerDesc::setPlayerPower(const Value& before, const Value& now) {
    // Before initPlayerPower chart_ is empty, and nothing happens.
    for (size_t i = 0; i < chart_.size(); ++i)
        chart_[i]->setPowerPro(before[rolePowerIdx[i]].number(), now[rolePowerIdx[i]].number());
}

void Widget_playerDesc::initTitleName(const Value& title) {
    // The former title is taken off before another goes into the same place. A pointer got earlier
    // from titleName() should not be kept past this call.
    if (title_) title_->remove();
    title_ = make<Widget_titleName>(get("cont_popRoleDesc_title_1"), title);
}

void Widget_playerDesc::initPlayerHead(const std::vector<Head>& heads) {
    get<gameui::WaterflowLayoutPanel>("scr_popRoleDesc_slt_popRoleHead")
        .fill(heads, [this](gameui::UIBase& in, const Head& one) {
            const auto head = make<Widget_playerHead>(in, one);
            on(head->evHead, [this](const std::string& id) { evChangeHead(id); });
            return head;
        });
}

void Widget_playerDesc::initPlayerRing(const std::map<int, Value>& owned, bool isOwn) {
    // A list of 5 rings shows 5, one of 9 shows 7. A city missing from `owned` passes an empty
    // value, which the ring shows as not yet won.
    get<gameui::ListViewPanel2>("hor_popRoleDesc_slt_popRoleRing")
        .fill(std::min(cities, Config_master::getRingIDList().size()), [this, &owned,
                                                                        isOwn](gameui::UIBase& in, int city) {
            const auto ring = owned.find(city);
            return make<Widget_playerRing>(in, city, ring == owned.end() ? Value() : ring->second, isOwn);
        });
}

void Widget_playerDesc::initPlayerCup(int count) {
    get<gameui::ListViewPanel2>("hor_popRoleDesc_slt_popRoleCup")
        .fill(count, [this](gameui::UIBase& in, int) { return make<Widget_playerCup>(in); });
}

// Asking for the panel that is up leads back to "info": "head" twice plays "info_to_head" and then
// "head_to_info". Asking for "info" while it is up does nothing.
void Widget_playerDesc::changeDescInfo(const std::string& panel) {
    const std::string asked = panel == panel_ ? "info" : panel;
    if (asked == panel_) return;
    // The clips say "cup" where callers say "honor", so "head" to "honor" plays "head_to_cup".
    // panel_ keeps "honor", and panel() answers with that.
    const auto named = [](const std::string& one) { return one == "honor" ? std::string("cup") : one; };
    action_->playAction(named(panel_) + "_to_" + named(asked));
    panel_ = asked;
}
