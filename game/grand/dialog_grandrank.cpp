/*
 * Shows the grand prix boards in one dialog, with a tab for each board and one for the rules.
 * Choosing a tab stores its id, clears the rows and asks for the places and for the player's own
 * rank. Both answers come back as events that name their board, and those for a board that is not
 * open are ignored. The events are connected before the first tab is selected, since a known board
 * is answered at once. Rows and the player's own place share the helpers for worth and reward.
 */
#include "game/grand/dialog_grandrank.h"

#include "engine/view/textkeys.h"
#include "framework/gameui/widgets.h"
#include "game/frame/pictures.h"
#include "game/session/net_rank.h"
#include "game/session/net_vipsystem.h"

#include <cmath>

using gameui::Label;

namespace {
constexpr int shownPlaces = 30, placesWithSign = 3;
constexpr const char* rulesTab = "19301099";
constexpr const char* placeSigns = "res://ani/asset/main/spi/main_01.plist";

// The ids of the boards that count chips. For other boards showWorth() puts the star beside the
// value.
bool countsChips(const std::string& board) {
    return board == "19301004" || board == "19301005";
}

// What stands in a place's row, and in the player's own: the one has the names of slt_rank, the other those of the
// dialog.
void showWorth(const gameui::Symbols& symbols, const std::string& of, const char* text,
               const std::string& board, const Value& row) {
    symbols["spi_" + of + "_coin"].setVisible(countsChips(board));
    symbols["spi_" + of + "_masterStar"].setVisible(!countsChips(board));
    // Fractions are rounded up, so 99.1 is shown as 100.
    symbols.get<Label>(text).setText(format("%'d", {std::ceil(row["rankValue"].number())}));
    showPicture(symbols["cont_" + of + "_vip_icon"],
                Net_vipSystem::getSmallVipIconByLv(row["info"]["vipLv"]));
}

void showReward(Label& text, const std::string& board, int place) {
    const Value& reward = Config_rank::getGrandRankRewardDesc(board)[place][1];
    // A place without a text in the table has no reward: the label is hidden and its words are
    // left alone.
    text.setVisible(reward.isText());
    if (reward.isText()) text.setText(reward.text());
}
} // namespace

class Widget_grandRankType : public GameWidget {
  public:
    Widget_grandRankType(gameui::UIBase& father, const Value& type) : GameWidget("slt_rankList", father) {
        showPicture(get("cont_rankList_img"), type["textureData"]["icon"]);
        get<Label>("txt_rankList_desc").setText(type["basicData"]["name"].text());
    }
    gameui::Switch& getSwitch() const { return get<gameui::Switch>("ckb_rankList"); }
};

class Widget_grandRankInfo : public GameWidget {
  public:
    Widget_grandRankInfo(gameui::UIBase& father, const std::string& board, int place, const Value& row)
        : GameWidget("slt_rank", father) {
        // Places 1 to 3 have a picture, such as "rank_no_2.png"; from 4 on the number is written.
        // Background and number are hidden together when the picture takes their place.
        const bool hasSign = place <= placesWithSign;
        get("area_rank_head").hide();
        get("spi_rank_bg").setVisible(!hasSign);
        get("fnt_rank_my_num").setVisible(!hasSign);
        if (hasSign)
            showFrame(get("cont_rank_num_icon"), placeSigns, "rank_no_" + std::to_string(place) + ".png");
        else
            get<Label>("fnt_rank_my_num").setText(std::to_string(place));
        get<Label>("txt_rank_playerName").setPlainText(row["info"]["nickname"].text());
        showWorth(symbols(), "rank", "fnt_rank_number", board, row);
        showReward(get<Label>("txt_rank_reward_desc"), board, place);
    }
};

Dialog_grandRank::Dialog_grandRank() : GameDialog("pop_rankFrame", {"rankFrame_in", "rankFrame_out"}) {
    get("btn_rankFrame_rule").hide();
    get("swh_rankFrame_info").hide();
    listen({{"btn_pop_main_close_evTapped", [this] { dialogHide(); }}});
    // A board that is known already is told at once.
    on(net<Net_rank>().evRefresh, [this](const std::string& board, const std::map<int, Value>& places) {
        // The player may have changed tabs since asking; a late answer must not replace the open
        // board.
        if (board != board_) return;
        std::vector<Value> rows;
        // The map runs by rising place, which gives the rows their order.
        for (const auto& [place, row] : places) rows.push_back(row);
        showBoard(rows);
    });
    on(net<Net_rank>().evSelfRank, [this](const std::string& board, const Value& own) {
        if (board == board_) showSelf(own);
    });

    std::vector<gameui::Switch*> boxes;
    const std::vector<Value> types = Config_rank::getGrandRankTypeList();
    get<gameui::ListViewPanel2>("ver_rankFrame_l")
        .createList(
            [&](gameui::UIBase& father, int place) {
                // Places in the list count from 1, the vector from 0.
                const Value& type = types[static_cast<size_t>(place) - 1];
                const auto tab = make<Widget_grandRankType>(father, type);
                // Ids and boxes are gathered while the tabs are made, so that both have the order
                // of the tabs. select() relies on it when it turns a tab's number into an id.
                types_.push_back(type["basicData"]["id"].text());
                boxes.push_back(&tab->getSwitch());
                return tab;
            },
            static_cast<int>(types.size()));
    switches_.emplace(std::move(boxes));
    // Connected before select(1) below, or the first board would not be asked for.
    on(switches_->evSelected, [this](int tab) { select(tab); });
    if (!types.empty()) switches_->select(1);
}

void Dialog_grandRank::select(int tab) {
    const std::string& type = types_[static_cast<size_t>(tab) - 1];
    // The old id is compared with the new one after the change, so a tap on the open tab neither
    // clears nor asks again.
    if (std::exchange(board_, type) == type) return;
    const bool isRules = type == rulesTab;
    get("area_rankFrame_is_r").setVisible(!isRules);
    get("area_rankFrame_ruleDesc").setVisible(isRules);
    if (isRules) {
        get<Label>("txt_rankFrame_rule").setText(Config_rank::getGrandRankRule(type).text());
        gameui::fitText(symbols(), "lpl_rankFrame_rule", "area_rankFrame_rule", "txt_rankFrame_rule");
        // The rules come from the configuration, so there is nothing to ask for. With their id in
        // board_, late answers for the board before are dropped too.
        return;
    }
    // The rows of the board before go first. Done after the requests, this could wipe an answer
    // that came at once.
    get<gameui::ListViewPanel2>("ver_rankFrame_r").clear();
    get("txt_rankFrame_null").hide();
    net<Net_rank>().getRank(type, shownPlaces);
    net<Net_rank>().getSelfRank(type);
}

void Dialog_grandRank::showBoard(const std::vector<Value>& rows) {
    auto& list = get<gameui::ListViewPanel2>("ver_rankFrame_r");
    // The open board can be told more than once; without this its rows would be added to the
    // earlier ones.
    list.clear();
    list.createListAsync(
        [this, rows, board = board_](gameui::UIBase& father, int place) {
            const Value& row = rows[static_cast<size_t>(place) - 1];
            return make<Widget_grandRankInfo>(father, board, row["index"].whole(place), row);
        },
        static_cast<int>(rows.size()));
    list.resetContainerPosition();
    get("txt_rankFrame_null").setVisible(rows.empty());
}

void Dialog_grandRank::showSelf(const Value& own) {
    // -1 stands for a player without a place: words are shown instead of the number.
    const int place = own["index"].whole(-1);
    get<Label>("txt_rankFrame_name").setPlainText(own["info"]["nickname"].text());
    showWorth(symbols(), "rankFrame", "fnt_rankFrame_chipNum", board_, own);
    get("txt_rankFrame_myRank_num").setVisible(place < 1);
    get("fnt_rankFrame_myRank").setVisible(place >= 1);
    get<Label>("fnt_rankFrame_myRank").setText(std::to_string(place));
    showReward(get<Label>("txt_rankFrame_desc"), board_, place);
}
