/*
 * Shows one leaderboard with up to a hundred places, chosen by the number passed on opening. That
 * number is forced into the range of known boards and then picks the titles, the name to ask for
 * and the form of the values. The dialog listens for answers first, then asks, and asks again each
 * day.
 */
#include "game/rank/dialog_singlerank.h"

#include "framework/gameui/widgets.h"
#include "game/frame/pictures.h"
#include "game/frame/server_time.h"
#include "game/rank/dialog_rank.h"
#include "game/session/net_rank.h"

#include <algorithm>

static constexpr int allPlaces = 100;
static constexpr double wordScale = 1.5; // of the name: it is drawn for a tab

// Its clips have each other's names.
Dialog_singleRank::Dialog_singleRank(const Args& args)
    : GameDialog("pop_rankFrameSmall", {"rankFrameSmall_out", "rankFrameSmall_in"}),
      tab_(std::clamp(args[0].whole(1), 1, static_cast<int>(Config_rank::getRankTypeData().size()))) {
    // The number counts from 1 and is already clamped: with five boards, 0 opens the first and 9
    // the fifth. There must be at least one board.
    const Value board = Config_rank::getRankTypeData()[static_cast<size_t>(tab_) - 1];
    showPicture(get("cont_rankFrameSmall_icon"), board["textureData"]["titleicon"]);
    showPicture(get("cont_rankFrameSmall_title"), board["textureData"]["titlename"]);
    get("cont_rankFrameSmall_title").setScale(wordScale);
    const auto show = [this](bool areRules) {
        get("area_rankFrameSmall_is_r").setVisible(!areRules);
        get("area_rankFrameSmall_is_txt").setVisible(areRules);
    };
    listen({{"swh_rankFrameSmall_info_evOff", [show] { show(true); }},
            {"swh_rankFrameSmall_info_evOn", [show] { show(false); }},
            {"btn_popSmall_main_close_evTapped", [this] { dialogHide(); }}});

    const std::string id = board["basicData"]["id"].text();
    on(net<Net_rank>().evRefresh, [this, id](const std::string& which, const std::map<int, Value>& rows) {
        // The event is shared by all boards, so answers for others are passed over.
        if (which == id) showRows(rows);
    });
    // It holds its own copy of the name, as it is called again long after the constructor has
    // ended.
    const auto ask = [id] { net<Net_rank>().getRank(id, allPlaces); };
    own(everyDay(rtAgent, ask)); // "Today" is another board then
    ask();
}

void Dialog_singleRank::showRows(const std::map<int, Value>& rows) {
    get("txt_rankFrameSmall_null").setVisible(rows.empty());
    get<gameui::ListViewPanel2>("ver_rankFrameSmall_r")
        .fillSlowly(std::vector(rows.begin(), rows.end()), [this](gameui::UIBase& father, const auto& row) {
            const auto widget = make<Widget_rankInfo>(father, row.first);
            // A fresh row is hidden, and this call is what makes it visible.
            widget->setInfo(row.second, Config_rank::getPropertyList(tab_));
            return widget;
        });
}
