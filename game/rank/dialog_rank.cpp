/*
 * Shows the leaderboards as tabs, with ten rows for the open one and a line for the player.
 * Choosing a tab clears the rows and asks the server for the board and the player's own place; the
 * answers come back as events that carry the board's name. The rows and handlers are set up before
 * the tabs, because adding the tabs selects the first one. The tab's number, counted from 1, picks
 * both the board's name and the form in which its values are written.
 */
#include "game/rank/dialog_rank.h"

#include "engine/view/textkeys.h"
#include "framework/gameui/widgets.h"
#include "game/frame/pictures.h"
#include "game/frame/server_time.h"
#include "game/general/board_marks.h"
#include "game/general/config_head.h"
#include "game/session/net_rank.h"
#include "game/session/user_info.h"

#include <cmath>

using gameui::Label;

namespace {
constexpr int places = 10;

// What the value of `of` is: the same parts in a row and in the player's own.
void showWorth(const gameui::Symbols& symbols, const std::string& of, const char* value, const Value& entry,
               const Value& form) {
    symbols.get<Label>("txt_" + of + "_chip").setText(form["title"].text());
    // Just the icon that the form names is shown; with any other name both stay hidden.
    for (const char* icon : {"coin", "masterStar"})
        symbols["spi_" + of + "_" + icon].setVisible(form["icon"].text() == icon);
    // Fractions are rounded up, so 12.1 is shown as 13.
    symbols.get<Label>(value).setText(format("%'d", {std::ceil(entry["rankValue"].number())}));
}
} // namespace

Dialog_rank::Dialog_rank() : GameDialog("pop_rankFrame", {"rankFrame_in", "rankFrame_out"}) {
    get("btn_rankFrame_rule").hide();
    own(everyDay(rtAgent, [this] { ask(); })); // "Today" is another board then
    addRules();
    const auto create = [this](gameui::UIBase& father, int place) {
        // The rows are made once and reused by each board; a row's index is its place less one.
        return rows_.emplace_back(make<Widget_rankInfo>(father, place));
    };
    get<gameui::ListViewPanel2>("ver_rankFrame_r").fill(places, create);
    get("txt_rankFrame_myRank_num").hide();
    const Value own = userInfo().getBaseInfo();
    Config_head::getHeadData(own["head"], own["headImgUrl"])
        .createIcon(get("cont_rankFrame_face"), headInFrame);

    Net_rank& ranks = net<Net_rank>();
    // There are no tabs until the end of the constructor, and then nothing counts as open. Tabs
    // count from 1, so tab 3 is entry 2.
    const auto isOpen = [this](const std::string& board) {
        return tabs_ && boards_[static_cast<size_t>(tabs_->selected()) - 1] == board;
    };
    on(ranks.evRefresh, [this, isOpen](const std::string& board, const std::map<int, Value>& rows) {
        // An answer may arrive after the player has moved to another tab, and it must not fill
        // that one's rows.
        if (isOpen(board)) showRows(rows);
    });
    on(ranks.evSelfRank, [this, isOpen](const std::string& board, const Value& own) {
        if (isOpen(board)) showOwn(own);
    });
    listen({{"btn_pop_main_close_evTapped", [this] { dialogHide(); }}});
    addTabs();
}

void Dialog_rank::addTabs() {
    std::vector<gameui::Switch*> boxes;
    const auto create = [&](gameui::UIBase& father, const Value& record) {
        const auto tab = make<Widget_rankType>(father, record);
        // Names and switches are gathered in the same call, so that the same index means the same
        // tab in both.
        boards_.push_back(record["basicData"]["id"].text());
        boxes.push_back(&tab->getSwitch());
        return tab;
    };
    get<gameui::ListViewPanel2>("ver_rankFrame_l").fill(Config_rank::getRankTypeData(), create);
    // The group needs all switches, so it is made after the list is filled.
    tabs_.emplace(boxes);
    // Connected before the first selection, so that this one opens its board too.
    on(tabs_->evSelected, [this](int) { openBoard(); });
    tabs_->select(1);
}

void Dialog_rank::addRules() {
    gameui::fitText(symbols(), "lpl_rankFrame_is_txt", "area_rankFrame_desc", "txt_rankFrame_info");
    const auto show = [this](bool areRules) {
        get("area_rankFrame_is_r").setVisible(!areRules);
        get("area_rankFrame_is_txt").setVisible(areRules);
    };
    // The switch works the other way round from its name: off shows the rules, on shows the rows.
    listen({{"swh_rankFrame_info_evOff", [show] { show(true); }},
            {"swh_rankFrame_info_evOn", [show] { show(false); }}});
}

void Dialog_rank::openBoard() {
    get<gameui::ListViewPanel2>("ver_rankFrame_r").resetContainerPosition();
    // The last board's players must not stand under the new tab while the answer is on its way.
    for (const auto& row : rows_) row->clear();
    ask();
}

void Dialog_rank::ask() {
    // Used by the daily refresh too, which keeps the rows on view until new ones arrive.
    const std::string& board = boards_[static_cast<size_t>(tabs_->selected()) - 1];
    net<Net_rank>().getRank(board, places);
    net<Net_rank>().getSelfRank(board);
}

// This follows the selected tab, so it fits only data of the open board; both callers run after
// that check.
const Value& Dialog_rank::form() const {
    return Config_rank::getPropertyList(tabs_->selected());
}

void Dialog_rank::showRows(const std::map<int, Value>& rows) {
    // Goes through the places rather than the entries, so a place missing from the answer is
    // emptied: with entries 1 and 3, row 2 is hidden.
    for (int place = 1; place <= places; ++place) {
        Widget_rankInfo& row = *rows_[static_cast<size_t>(place) - 1];
        const auto found = rows.find(place);
        found == rows.end() ? row.clear() : row.setInfo(found->second, form());
    }
    get("txt_rankFrame_null").setVisible(rows.empty());
}

void Dialog_rank::showOwn(const Value& own) {
    // Without an index the place is -1; anything below 1 shows the text in place of the number.
    const int place = own["index"].whole(-1);
    get<Label>("txt_rankFrame_name").setPlainText(own["info"]["nickname"].text());
    get("txt_rankFrame_myRank_num").setVisible(place < 1);
    get("fnt_rankFrame_myRank").setVisible(place >= 1);
    get<Label>("fnt_rankFrame_myRank").setText(place);
    showWorth(symbols(), "rankFrame", "fnt_rankFrame_chipNum", own, form());
    const Value& move = own["indexChange"];
    // A missing change is passed on as no value, which keeps it apart from a change of 0.
    showMove(symbols(), "rankFrame", move.isNothing() ? std::nullopt : std::optional(move.whole()));
}

Widget_rankType::Widget_rankType(gameui::UIBase& father, const Value& board)
    : GameWidget("slt_rankList", father) {
    showPicture(get("cont_rankList_img_1"), board["textureData"]["icon"]);
    showPicture(get("cont_rankList_img_2"), board["textureData"]["name"]);
}

Widget_rankInfo::Widget_rankInfo(gameui::UIBase& father, int place) : GameWidget("slt_rank", father) {
    showPlace(symbols(), "rank", place);
    // A new row stays hidden until it gets an entry.
    clear();
}

void Widget_rankInfo::setInfo(const Value& entry, const Value& form) {
    // Undoes the hiding, since the same row may have been cleared for another board.
    show();
    // The entry's own index counts, not the row's number; a missing one or one below 1 is shown as
    // 1.
    showPlace(symbols(), "rank", std::max(1, entry["index"].whole(1)));
    const Value& who = entry["info"];
    Config_head::getHeadData(who["head"], who["headImgUrl"])
        .createIcon(get("cont_slt_rank_icon"), headInFrame);
    get<Label>("txt_rank_playerName").setPlainText(who["nickname"].text());
    showWorth(symbols(), "rank", "fnt_rank_playerLv", entry, form);
    showMove(symbols(), "rank", entry["indexChange"].whole());
}
