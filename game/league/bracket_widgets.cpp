/*
 * Shows a part of the league's bracket as nested widgets: the part holds a battle, and the battle
 * a left and a right player cell. A player's data goes down to the cell that its "pos" names, and
 * the cell's background then plays what fits the player's state. Taps come up the other way, and
 * each level writes its own number into the spot: the cell its pos, the battle its group, the area
 * its part.
 */
#include "game/league/bracket_widgets.h"

#include "engine/view/textkeys.h"
#include "game/general/config_head.h"
#include "game/session/user_info.h"

using gameui::Label;

namespace {
constexpr const char* nobody = "12601025"; // the head of who isn't known yet

// "8to4": as the layouts call a round.
std::string wayOf(int round) {
    // Whole division: 8 gives "8to4" and 2 gives "2to1".
    return std::to_string(round) + "to" + std::to_string(round / 2);
}

bool isOwn(const Value& player) {
    return player["uid"].text() == userInfo().getUid();
}
} // namespace

void Action_leaguePlayerBg::underLying() {
    // A cell that is out, or that shows the player himself, keeps its look and isn't lit.
    if (isOut_ || isShowSelf_) return;
    isLit_ = true;
    // The entry plays once, and its end starts the repeated part.
    playAction("act_leagueAreaSingle_enemy_in", [this] { repeatAction("act_leagueAreaSingle_enemy_stay"); });
}

void Action_leaguePlayerBg::stay() {
    // Cleared in every case, even when the cell keeps its look.
    isLit_ = false;
    if (!isOut_ && !isShowSelf_) playAction("act_leagueAreaSingle_player_stay");
}

Widget_leaguePlayerInfo::Widget_leaguePlayerInfo(gameui::UIBase& father, int pos)
    : GameWidget("unit_leagueAreaSingle_8to4", father), act(make<Action_leaguePlayerBg>(symbols())) {
    Config_head::getHeadData(nobody).createIcon(get("cont_leagueAreaSingle_player_avatar"));
    get<Label>("txt_leagueAreaSingle_player_name").setText("${LEAGUE_POTENTIAL}");
    // Reads player_ at the time of the tap, so it reports the latest player. The two ones only
    // fill the places that the battle and the area overwrite on the way up.
    listen({{"btn_leagueAreaSingle_8to4_evTapped", [this, pos] { evInfo(player_, {1, 1, pos}); }}});
    act->stay();
}

void Widget_leaguePlayerInfo::setPlayerInfo(const Value& player) {
    player_ = player;
    Config_head::getHeadData(player["head"], player["headImgUrl"])
        .createIcon(get("cont_leagueAreaSingle_player_avatar"));
    get("s9_leagueAreaSingle_player_avatar_bg").show();
    get<Label>("fnt_leagueAreaSingle_player_avatar_level").setText(format("Lv.%d", {player["lv"]}));
    // A nickname is the player's own text, so it is set as plain text and not as a key like
    // "${LEAGUE_POTENTIAL}".
    get<Label>("txt_leagueAreaSingle_player_name").setPlainText(player["nickname"].text());
}

Widget_leagueBattle::Widget_leagueBattle(gameui::UIBase& father, int group, int round)
    : GameWidget("slt_leagueBattle_" + wayOf(round), father),
      leftPlayerWidget(make<Widget_leaguePlayerInfo>(
          get("cont_leagueBattle_unit_leagueBattleSingle_" + wayOf(round) + "_l"), 1)),
      rightPlayerWidget(make<Widget_leaguePlayerInfo>(
          get("cont_leagueBattle_unit_leagueBattleSingle_" + wayOf(round) + "_r"), 2)) {
    for (const auto& cell : {leftPlayerWidget, rightPlayerWidget})
        on(cell->evInfo, [this, group](const Value& player, LeagueSpot spot) {
            spot.group = group;
            evPlayerInfo(player, spot);
        });
}

Widget_leaguePlayerInfo& Widget_leagueBattle::cell(const Value& player) const {
    // Only 2 means the right cell; any other value goes to the left.
    return player["pos"].whole() == 2 ? *rightPlayerWidget : *leftPlayerWidget;
}

void Widget_leagueBattle::setPlayerInfo(const Value& player, bool isArriving) {
    const Widget_leaguePlayerInfo& one = cell(player);
    cell(player).setPlayerInfo(player);
    // The own player comes first here and is marked as such even with the status "out"; a player
    // who is neither own nor out moves only when arriving.
    if (isOwn(player))
        one.act->selfIn();
    else if (player["status"].text() == "out")
        one.act->playerOut();
    else if (isArriving)
        one.act->playerIn();
}

void Widget_leagueBattle::udpateStatus(const Value& player) {
    const Widget_leaguePlayerInfo& one = cell(player);
    cell(player).setPlayerInfo(player);
    // Here "out" comes first, so the own player can be shown as beaten, too; while still in, the
    // own cell plays nothing new.
    if (player["status"].text() == "out")
        one.act->playerOut();
    else if (!isOwn(player))
        one.act->playerIn();
}

void Action_leagueType::showArea(std::function<void()> shown) {
    // Only the first call plays. A later one does nothing and doesn't call `shown` either, so
    // nobody may wait for it.
    if (!std::exchange(isPlay_, true)) playAction("act_leagueArea_in", std::move(shown));
}

Widget_leagueType::Widget_leagueType(gameui::UIBase& father, int part, int round)
    : GameWidget("slt_leagueArea_" + wayOf(round), father),
      action_(make<Action_leagueType>("slt_leagueArea_" + wayOf(round), symbols())) {
    const std::string area = "leagueArea_" + wayOf(round);
    get("spi_" + area + "_" + std::string(1, static_cast<char>('a' + part - 1))).show();
    std::string list = "lpl_" + area + "_slt_leagueBattle";
    // In the round of 8 the odd parts use the list on the right and the even ones that on the
    // left; the other rounds have a single list.
    if (round == 8) list += part % 2 == 1 ? "_right" : "_left";
    get(list).show();
    // Asks for one entry, and making it also sets battle, which the subscription below needs.
    get<gameui::ListViewPanel2>(list).fill(1, [this, round](gameui::UIBase& in, int group) {
        return battle = make<Widget_leagueBattle>(in, group, round);
    });
    on(battle->evPlayerInfo, [this, part](const Value& player, LeagueSpot spot) {
        spot.part = part;
        evPlayerInfo(player, spot);
    });
}

void Widget_leagueType::showUnderlying() {
    for (const auto& cell : {battle->leftPlayerWidget, battle->rightPlayerWidget}) cell->act->underLying();
}

void Widget_leagueType::setNormol() {
    for (const auto& cell : {battle->leftPlayerWidget, battle->rightPlayerWidget}) cell->act->stay();
}
