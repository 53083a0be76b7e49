/*
 * Shows the ladder rows that the caller hands in, and below them the player's own place, which is
 * asked of the server once the dialog is built. Every row becomes a Widget_ladderRankInfo, which
 * holds a Widget_ladderRankStar for the level. The same star widget serves the player's own line
 * in showSelf. A switch flips between the list and an explaining text through turnTo.
 */
#include "game/ladder/dialog_ladderrank.h"

#include "framework/gameui/widgets.h"
#include "game/frame/pictures.h"
#include "game/general/board_marks.h"
#include "game/general/config_head.h"
#include "game/ladder/net_ladder.h"
#include "game/session/user_info.h"

using gameui::Label;

namespace {
constexpr int mostRows = 10;

// A level's ball, with its stars or, at the top, the rank.
class Widget_ladderRankStar : public GameWidget {
  public:
    Widget_ladderRankStar(gameui::UIBase& father, const Value& value, int rank)
        : GameWidget("unit_ladderRank", father) {
        const int lv = value["lv"].whole(LadderLevel::lowest), star = value["star"].whole();
        // The kind picks the set of nodes and is also the number of stars drawn: levels 11 to 15
        // have 3, 6 to 10 have 4, 1 to 5 have 5. Kind 2 is the top level, where the 2 is a mere
        // suffix and no stars are lit. Level 7 with 2 stars gives kind 4: lights 1 and 2 show, 3
        // and 4 hide.
        const int kind = lv > 10 ? 3 : lv > 5 ? 4 : lv > 0 ? 5 : 2;
        const std::string of = std::to_string(kind);
        get("s9_ladderRank_" + of).show();
        // Level 0 has no picture of its own number; its ball is number 16.
        const std::string ball = "img_ladder_ball_" + std::to_string(lv == 0 ? 16 : lv) + ".png";
        showPicture(get("cont_ladderRank_ball_" + of),
                    Value::of({{"path", "res://ani/asset/dynamic/img/ladder_ball/"},
                               {"image", ""},
                               {"sprite", Value::list({ball})}}));
        // A place below 1 leaves the text blank, as showSelf passes -1 for a player without one.
        if (kind == 2) get<Label>("fnt_ladderRank_master_2").setText(rank > 0 ? std::to_string(rank) : "");
        for (int i = 1; i <= kind && kind > 2; ++i)
            get("spi_ladderRank_light_" + of + "_" + std::to_string(i)).setVisible(i <= star);
    }
};

class Widget_ladderRankInfo : public GameWidget {
  public:
    Widget_ladderRankInfo(gameui::UIBase& father, int place, const Value& row)
        : GameWidget("slt_ladderRank", father) {
        showPlace(symbols(), "ladderRank", place);
        const Value& info = row["info"];
        Config_head::getHeadData(info["head"], info["headImgUrl"])
            .createIcon(get("cont_slt_ladderRank_icon"));
        // A nickname goes in as plain text, unlike the labels that take "${...}" keys through
        // setText.
        get<Label>("txt_ladderRank_playerName").setPlainText(info["nickname"].text());
        make<Widget_ladderRankStar>(get("cont_ladderRank_ladderRank"), row["rankValue"], place);
        showMove(symbols(), "ladderRank", row["indexChange"].whole());
    }
};
} // namespace

// isEmpty_ is set before the body runs, because turnTo needs it to decide on the text for an empty
// list.
Dialog_ladderRank::Dialog_ladderRank(const Args& args)
    : GameDialog("pop_rankFrameLadder", {"rankFrameLadder_in", "rankFrameLadder_out"}),
      isEmpty_(args[0].size() == 0) {
    gameui::fitText(symbols(), "lpl_rankFrameLadder_is_txt", "area_rankFrameLadder_desc",
                    "txt_rankFrameLadder_desc");
    listen({{"btn_rankFrameLadder_main_close_evTapped", [this] { dialogHide(); }},
            {"swh_rankFrameLadder_info_evOn", [this] { turnTo(true); }},
            {"swh_rankFrameLadder_info_evOff", [this] { turnTo(false); }}});
    turnTo(true);
    std::vector<Value> rows;
    // Lists in a Value count from 1, so three rows are read as 1, 2 and 3.
    for (int i = 1; i <= std::min(args[0].size(), mostRows); ++i) rows.push_back(args[0][i]);
    get<gameui::ListViewPanel2>("ver_rankFrameLadder_r")
        .fillSlowly(rows, [this](gameui::UIBase& father, const Value& row, int at) {
            return make<Widget_ladderRankInfo>(father, row["index"].whole(at), row);
        });
    get("txt_rankFrameLadder_rankOut").hide();
    // On an error the player's own line stays unfilled, and the note for the unranked, hidden just
    // above, stays hidden.
    net<Net_ladder>().getSelfRank(bound([this](const Value& error, const Value& own) {
        if (!error.truth()) showSelf(own);
    }));
}

void Dialog_ladderRank::turnTo(bool isList) {
    get("area_rankFrameLadder_is_r").setVisible(isList);
    get("txt_rankFrameLadder_null").setVisible(isList && isEmpty_);
    get("area_rankFrameLadder_is_txt").setVisible(!isList);
}

void Dialog_ladderRank::showSelf(const Value& own) {
    // Without an index the place becomes -1: the note for the unranked shows, and the label that
    // gets "-1" is hidden.
    const int place = own["index"].whole(-1);
    get<Label>("txt_rankFrameLadder_name").setPlainText(userInfo().getNickname());
    const Value info = userInfo().getBaseInfo();
    Config_head::getHeadData(info["head"], info["headImgUrl"]).createIcon(get("cont_rankFrameLadder_face"));
    make<Widget_ladderRankStar>(get("cont_rankFrameLadder_slt_ladderRank"), own["rankValue"], place);
    get("txt_rankFrameLadder_rankOut").setVisible(place < 1);
    get("fnt_rankFrameLadder_myRank").setVisible(place >= 1);
    get<Label>("fnt_rankFrameLadder_myRank").setText(std::to_string(place));
    // An answer without a number here leaves the mark of movement as it was.
    if (own["indexChange"].isNumber()) showMove(symbols(), "rankFrameLadder", own["indexChange"].whole());
}
