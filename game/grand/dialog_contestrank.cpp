/*
 * Fills the rank boards of both contests: the tabs, the rows of places and the player's own row.
 * Choosing a tab with a board makes that board the open one, empties the list and asks for new
 * data; the answers arrive as events and are dropped if another board is open by then. The base
 * class does the drawing, while the derived ones know their boards, rewards and units. They have
 * to connect to the events and know their boards before they create the tabs, because that already
 * selects one.
 */
#include "game/grand/dialog_contestrank.h"

#include "engine/view/textkeys.h"
#include "framework/gameui/widgets.h"
#include "game/frame/pictures.h"
#include "game/frame/server_time.h"
#include "game/general/board_marks.h"
#include "game/general/message_dialogs.h"
#include "game/session/net_rank.h"
#include "game/session/net_vipsystem.h"

#include <cmath>

using gameui::Label;

namespace {
constexpr int shownPlaces = 30;
constexpr double halfNote = 12; // of the line below a name
constexpr const char* rulesTab = "19301099";

// What stands in a place's row, and in the player's own: the one has the names of slt_rank, the other those of the
// dialog.
void showWorth(const gameui::Symbols& symbols, const std::string& of, const char* text,
               const std::string& unit, const Value& row) {
    // With an empty unit neither name matches, so both signs are hidden.
    for (const char* one : {"coin", "masterStar"}) symbols["spi_" + of + "_" + one].setVisible(unit == one);
    // Fractions are rounded up: 12.2 is shown as 13.
    symbols.get<Label>(text).setText(format("%'d", {std::ceil(row["rankValue"].number())}));
    gameui::UIBase& sign = symbols["cont_" + of + "_vip_icon"];
    const Value& vip = row["info"]["vipLv"];
    // The player's own row is filled again with each answer, so a sign from before has to be taken
    // away when there is no level.
    vip.whole() > 0 ? showPicture(sign, Net_vipSystem::getSmallVipIconByLv(vip)) : hidePicture(sign);
}

// The server pays only the first ones of a board, and says of each row whether it is one of them.
// Without a reward below it the name stands in the middle of its row.
void showReward(Label& text, gameui::UIBase& name, double nameTop, const std::string& reward,
                const Value& row) {
    const Value& isPaid = row["isPaid"];
    // A row that does not say whether it is paid counts as paid; only a plain no hides the reward.
    const bool isShown = !reward.empty() && (isPaid.isNothing() || isPaid.truth());
    text.setVisible(isShown);
    text.setText(format("${RANK_PRIZE_OF}", {FormatArg::own(reward)}));
    // Worked out from the given top, not from where the name stands now. Otherwise the player's
    // own name would sink by another 12 with every answer without a reward.
    name.setPosition({}, isShown ? nameTop : nameTop + halfNote);
}

class Widget_contestRankType : public GameWidget {
  public:
    Widget_contestRankType(gameui::UIBase& father, const std::string& name, const Value& icon)
        : GameWidget("slt_rankList", father) {
        showPicture(get("cont_rankList_img"), icon);
        get<Label>("txt_rankList_desc").setText(name);
    }
    gameui::Switch& getSwitch() const { return get<gameui::Switch>("ckb_rankList"); }
};

class Widget_contestRankInfo : public GameWidget {
  public:
    Widget_contestRankInfo(gameui::UIBase& father, int place, const Value& row, const std::string& unit,
                           const std::string& reward)
        : GameWidget("slt_rank", father) {
        get("area_rank_head").hide();
        showPlace(symbols(), "rank", place);
        Label& name = get<Label>("txt_rank_playerName");
        name.setPlainText(row["info"]["nickname"].text());
        showWorth(symbols(), "rank", "fnt_rank_number", unit, row);
        // The row has just been made, so its name still stands at its first height and can be
        // asked for it.
        showReward(get<Label>("txt_rank_reward_desc"), name, name.getPosition().y, reward, row);
    }
};
} // namespace

// The name's height is read here, before showReward() can move it.
Dialog_contestRank::Dialog_contestRank()
    : GameDialog("pop_rankFrame", {"rankFrame_in", "rankFrame_out"}),
      nameTop_(get("txt_rankFrame_name").getPosition().y) {
    get("swh_rankFrame_info").hide();
    get("area_rankFrame_head").hide(); // here only VIPs have a sign
    listen({{"btn_pop_main_close_evTapped", [this] { dialogHide(); }}});
}

// Called from the derived constructors, not from the one of this class: selecting the first tab
// leads to select(), which is theirs. `first` counts from 1.
void Dialog_contestRank::createTabs(const std::vector<Tab>& tabs, int first) {
    std::vector<gameui::Switch*> boxes;
    get<gameui::ListViewPanel2>("ver_rankFrame_l").fill(tabs, [&](gameui::UIBase& father, const Tab& one) {
        const auto tab = make<Widget_contestRankType>(father, one.name, one.icon);
        boxes.push_back(&tab->getSwitch());
        return tab;
    });
    switches_.emplace(std::move(boxes));
    // Connected before the first tab is selected below, so that this choice opens its board too.
    on(switches_->evSelected, [this](int tab) { select(tab); });
    if (!tabs.empty()) switches_->select(first);
}

// The note for an empty board is hidden as well: until an answer comes, nobody knows whether there
// are rows.
void Dialog_contestRank::clearBoard() {
    get<gameui::ListViewPanel2>("ver_rankFrame_r").clear();
    get("txt_rankFrame_null").hide();
}

void Dialog_contestRank::showBoard(std::vector<Value> rows) {
    get("txt_rankFrame_null").setVisible(rows.empty());
    get<gameui::ListViewPanel2>("ver_rankFrame_r")
        .fillSlowly(std::move(rows), [this, unit = unit()](gameui::UIBase& father, const Value& row, int at) {
            // A row without an index of its own takes its position in the list as its place.
            const int place = row["index"].whole(at);
            return make<Widget_contestRankInfo>(father, place, row, unit, rewardOf(place));
        });
}

void Dialog_contestRank::showSelf(const Value& own) {
    // Without an index the place is -1. Then the words for a player without a place are shown
    // instead of the number.
    const int place = own["index"].whole(-1);
    get<Label>("txt_rankFrame_name").setPlainText(own["info"]["nickname"].text());
    showWorth(symbols(), "rankFrame", "fnt_rankFrame_chipNum", unit(), own);
    get("txt_rankFrame_myRank_num").setVisible(place < 1);
    get("fnt_rankFrame_myRank").setVisible(place >= 1);
    get<Label>("fnt_rankFrame_myRank").setText(std::to_string(place));
    showReward(get<Label>("txt_rankFrame_desc"), get("txt_rankFrame_name"), nameTop_, rewardOf(place), own);
}

// The grand prix.

Dialog_grandRank::Dialog_grandRank() {
    get("btn_rankFrame_rule").hide();
    // A board that is known already is told at once.
    on(net<Net_rank>().evRefresh, [this](const std::string& board, const std::map<int, Value>& places) {
        // An answer may come after the player has gone to another tab; it must not fill that one's
        // list.
        if (board != board_) return;
        std::vector<Value> rows;
        // The map is sorted by place, so the rows are in order without further sorting.
        for (const auto& [place, row] : places) rows.push_back(row);
        showBoard(std::move(rows));
    });
    on(net<Net_rank>().evSelfRank, [this](const std::string& board, const Value& own) {
        if (board == board_) showSelf(own);
    });
    std::vector<Tab> tabs;
    for (const Value& type : Config_rank::getGrandRankTypeList()) {
        // Filled in the same order as the tabs, and before createTabs(), whose first selection
        // already reads types_[0].
        types_.push_back(type["basicData"]["id"].text());
        tabs.push_back({type["basicData"]["name"].text(), type["textureData"]["icon"]});
    }
    createTabs(tabs, 1);
    own(everyDay(rtAgent, [this] { ask(); }));
}

void Dialog_grandRank::select(int tab) {
    const std::string& type = types_[static_cast<size_t>(tab) - 1];
    // board_ is changed before ask(), which reads it. Choosing the open tab again does nothing.
    if (std::exchange(board_, type) == type) return;
    const bool isRules = type == rulesTab;
    get("area_rankFrame_is_r").setVisible(!isRules);
    get("area_rankFrame_ruleDesc").setVisible(isRules);
    if (isRules) {
        get<Label>("txt_rankFrame_rule").setText(Config_rank::getGrandRankRule(type).text());
        // Comes after the text is set, since the text is what has to fit.
        gameui::fitText(symbols(), "lpl_rankFrame_rule", "area_rankFrame_rule", "txt_rankFrame_rule");
        return;
    }
    // Before ask(), because a known board is told at once and its rows would be cleared again.
    clearBoard();
    ask();
}

void Dialog_grandRank::ask() {
    // The daily timer calls this whichever tab is open, and the rules have no board to ask for.
    if (board_ == rulesTab) return;
    net<Net_rank>().getRank(board_, shownPlaces);
    net<Net_rank>().getSelfRank(board_);
}

std::string Dialog_grandRank::rewardOf(int place) const {
    return Config_rank::getGrandRankRewardDesc(board_)[place][1].text();
}

std::string Dialog_grandRank::unit() const {
    // Two of the boards count chips; the others count points, shown with the star.
    return board_ == "19301004" || board_ == "19301005" ? "coin" : "masterStar";
}

// The phone fee.

Dialog_phonefeeRank::Dialog_phonefeeRank(const Args& args)
    : session_(record<PhoneFeeSession>(args[0].text())) {
    constexpr double gap = 12;
    get("btn_rankFrame_rule").move(get("swh_rankFrame_info").getSize().width + gap, 0); // to its place
    const std::string rules = session_.getPhoneFeeRankRule();
    listen({{"btn_rankFrame_rule_evTapped", [rules] { openDialog<Dialog_rule>(rules); }}});
    on(net<Net_phoneFee>().evRefresh, [this](const Net_phoneFee::Board& board, const Value& rows, double) {
        // An answer that is no table is shown as an empty board, with its note.
        if (board == board_)
            showBoard(rows.isTable() ? std::vector<Value>(rows.table()->list()) : std::vector<Value>());
    });
    on(net<Net_phoneFee>().evSelfRank, [this](const Net_phoneFee::Board& board, const Value& own) {
        if (board == board_) showSelf(own);
    });
    const Value clock = Value::of(
        {{"path", "res://ani/asset/main/spi/main_league.plist"}, {"sprite", Value::list({"icon_time.png"})}});
    std::vector<Tab> tabs;
    int first = 1;
    for (size_t i = 1; i <= session_.rules.rankTime.size(); ++i) {
        const std::string period = "settle" + std::to_string(i);
        // The periods have to be named "settle1", "settle2" and so on without a gap, as at() does
        // not accept a missing key.
        const auto& hours = session_.rules.rankTime.at(period);
        tabs.push_back({format("%d:00-%d:00", {hours.first, hours.second}), clock});
        // If the wanted period is not among them, the first tab is opened.
        if (period == args[1].text()) first = static_cast<int>(i);
    }
    createTabs(tabs, first);
    own(everyHour(rtAgent, [this] { ask(); }));
}

void Dialog_phonefeeRank::select(int tab) {
    const Net_phoneFee::Board board{session_.id, "settle" + std::to_string(tab)};
    // The tab's number gives the key of the board, so tab 2 is "settle2", the same name as in the
    // constructor.
    if (std::exchange(board_, board) == board) return;
    clearBoard();
    ask();
}

void Dialog_phonefeeRank::ask() {
    net<Net_phoneFee>().getSelfRankData(board_);
    net<Net_phoneFee>().getRankData(board_, shownPlaces);
}

std::string Dialog_phonefeeRank::rewardOf(int place) const {
    // The rewards belong to the session, not to the period: the same place is promised the same on
    // each of its tabs.
    return session_.getPhoneFeeRankRewardDesc()[place][1].text();
}
