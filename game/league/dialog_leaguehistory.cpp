/*
 * Builds the list of the player's matches in the current league. The dialog asks Net_league for
 * the history of the own uid and makes a row for each entry. Such an entry is the opponent's, and
 * its round leads to the player's own entry, so that a row shows the two side by side.
 */
#include "game/league/dialog_leaguehistory.h"

#include "engine/view/textkeys.h"
#include "game/general/config_head.h"
#include "game/league/net_league.h"
#include "game/session/user_info.h"

#include <string>

using gameui::Label;

Widget_leagueHistorySlt::Widget_leagueHistorySlt(gameui::UIBase& father, const Value& enemy,
                                                 const Value& player)
    : GameWidget("slt_leagueHistory", father) {
    make<Action_leagueHistoryBg>(get("cont_act_league_historymatch_userbgFX"))->showAction();
    // Fills one side of the row, as the node names differ only in `who`. The mark of a side shows
    // only if its status is "out".
    const auto show = [this](const std::string& who, const Value& one, const Value& headImgUrl) {
        Config_head::getHeadData(one["head"], headImgUrl)
            .createIcon(get("cont_leagueHistory_" + who + "_head"), headInFrame);
        get<Label>("fnt_leagueHistory_" + who + "_lv").setText(format("Lv.%d", {one["lv"]}));
        get<Label>("txt_leagueHistory_" + who + "_name").setPlainText(one["nickname"].text());
        get("spi_leagueHistory_" + who + "_statue").setVisible(one["status"].text() == "out");
    };
    show("enemy", enemy, {});
    show("myself", player, player["headImgUrl"]);
    // One of three captions: 8 and 4 have their own, and whatever else comes is captioned as the
    // final.
    const int round = enemy["progress"].whole();
    get(round == 8   ? "fnt_leagueHistory_behind"
        : round == 4 ? "txt_leagueHistory_semi_final"
                     : "txt_leagueHistory_finals")
        .show();
}

Dialog_leagueHistory::Dialog_leagueHistory()
    : GameDialog("pop_leagueHistory", {"pop_leagueHistory_in", "pop_leagueHistory_out"}) {
    const std::string uid = userInfo().getUid();
    get<gameui::ListViewPanel2>("lpl_leagueHistory_in")
        .fill(net<Net_league>().getHistory(uid), [&](gameui::UIBase& father, const Value& enemy) {
            // The own entry must exist in the opponent's round, since at() accepts no missing key.
            const auto& players = net<Net_league>().getPlayers(enemy["progress"].whole());
            return make<Widget_leagueHistorySlt>(father, enemy, players.at(uid));
        });
    listen({{"btn_leagueHistory_evTapped", [this] { dialogHide(); }},
            {"btn_leagueHistory_close_evTapped", [this] { dialogHide(); }}});
}
