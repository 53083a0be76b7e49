/*
 * Shows what a settled match has brought, for both contests. The base class builds the player's
 * part and the VIP picture; startSettle() then fills the labels from the server's "win" or "lose"
 * part. The phone-fee result prints the server's points as they come. The grand prix result also
 * works back from the points to the product it displays, takes the bonus apart, and adds notes on
 * what bounded the amount.
 */
#include "game/grand/widget_contestresult.h"

#include "engine/view/textkeys.h"
#include "game/frame/pictures.h"
#include "game/general/config_head.h"
#include "game/general/widgets.h"
#include "game/session/net_vipsystem.h"
#include "game/session/user_info.h"

#include <algorithm>
#include <cmath>

using gameui::Label;

namespace {
// What has bounded the amount: the first that holds is told.
struct Bound {
    // The flag is a field of the settlement, and the other two are the ids of the tips for winner
    // and loser.
    const char *flag, *won, *lost; // tips
    const char* lostButton = "btn_result_grand_final";
};
// The order is the precedence, since startSettle() stops at the first flag that is set: with
// isBankrupted and isMaxLimit both true, only the bankruptcy is told. Entries without a button
// take the default one.
constexpr Bound bounds[] = {{"isBankrupted", "102025", "102027", "btn_result_grand_bankruptcy"},
                            {"isCurrencyMaxed", "102024", "102026"},
                            {"isMaxLimit", "102029", "102029"}};

std::string amountText(double amount) {
    return format("%'d", {amount});
}
} // namespace

Widget_grandPlayer::Widget_grandPlayer(gameui::UIBase& father, const Value& player)
    : GameWidget("unit_grandPlayer", father) {
    Config_head::getHeadData(player["head"], player["headImgUrl"]).createIcon(get("cont_grandPlayer_head"));
    showPicture(get("cont_grandPlayer_vip"), Net_vipSystem::getSmallVipIconByLv(player["vipLv"]));
    get<Label>("txt_grandPlayer_name").setPlainText(player["nickname"].text());
    const auto showLevel = [this](const Value& lv) {
        get<Label>("fnt_grandPlayer_lv").setText("Lv." + std::to_string(lv.whole(1)));
    };
    showLevel(player["lv"]);
    // This follows the level of the user on this device, so the widget must be given that user's
    // own data and not an opponent's.
    on(userInfo().changed("lv"), showLevel); // the match may bring a new one
    listen({{"btn_grandPlayer_data_evTapped", [this] { evBattleInfo(); }}});
}

// The layout's names are put together from the contest's: "grand" gives unit_result_grand and
// cont_result_grand_vip. A new contest's layout has to follow the same pattern.
Widget_contestResult::Widget_contestResult(const std::string& of, gameui::UIBase& father, const Value& player)
    : GameWidget("unit_result_" + of, father),
      playerWidget(make<Widget_grandPlayer>(get("cont_result_" + of + "_unit_grandPlayer"), player)) {
    showPicture(get("cont_result_" + of + "_vip"), Net_vipSystem::getSmallVipIconByLv(player["vipLv"]));
}

// The session is kept by reference and must outlive the widget.
Widget_grandResult::Widget_grandResult(gameui::UIBase& father, const GrandSession& session,
                                       const Value& player)
    : Widget_contestResult("grand", father, player), session_(session) {}

// Notes come first, then the figures in two groups of labels: ante, multiplier and currency, and
// below that the counted part, multiplier, bonus and points.
void Widget_grandResult::startSettle(const Value& settleData, bool isWon) {
    const bool hasQuit = settleData["isForeQuit"].truth();
    // Who plays all in gets no note on quitting.
    if (hasQuit && !session_.isAllIn)
        addNote("btn_result_grand_quitout", "cont_result_grand_quitout_tips", "102028");
    for (const Bound& bound : bounds) {
        if (!settleData[bound.flag].truth()) continue;
        // A winner gets the common button whatever the bound. For a bankruptcy that means tip
        // 102025 on the common button if won, and 102027 on the bankruptcy button if lost.
        addNote(isWon ? "btn_result_grand_final" : bound.lostButton, "cont_result_grand_tips",
                isWon ? bound.won : bound.lost);
        break;
    }
    const Value& outcome = settleData[isWon ? "win" : "lose"];
    // The outcome's points include the bonus, while the settlement's own field is without it.
    const double points = outcome["grandScore"].number(), own = settleData["grandScore"].number();
    // Points of 1200 against 1000 of one's own make a bonus of 200. The floor at 0 keeps a lower
    // outcome from showing as a negative bonus.
    const double bonus = std::max(0.0, points - own), factor = settleData["multiple"].number(1);
    // All in has no fixed ante to print, so a dash stands there, and the multiplier below reads
    // "1" unless the match was worth nothing.
    const std::string ante = session_.isAllIn ? "-" : amountText(session_.ante);
    // A match that doesn't count was worth nothing.
    const std::string multiple = session_.isAllIn && factor > 0 ? "1" : multipleText(factor);
    // Who has lost gets points for a part of the ante, and for none where the house has played.
    const bool isWhole = isWon && own > 0;
    // The part that counted is found backwards, so that it times the multiplier gives the points:
    // a loser with 600 points at a multiplier of 2 sees 300, even if the ante was 1000. A factor
    // of 0 must be caught before the division and shows the ante instead.
    const std::string counted =
        isWhole || session_.isAllIn || factor <= 0 ? ante : amountText(std::round(own / factor));
    const std::pair<const char*, std::string> texts[] = {{"1_0", ante},
                                                         {"1_1", multiple},
                                                         {"1_4", amountText(outcome["currency"].number())},
                                                         {"2_0", counted},
                                                         {"2_1", multiple},
                                                         {"2_2", amountText(bonus)},
                                                         {"2_4", amountText(points)}};
    for (const auto& [place, text] : texts)
        get<Label>(std::string("fnt_result_grand_num_") + place).setText(text);
    // Without a bonus its column would stand empty, so it is taken out and the others close up.
    if (bonus <= 0) closeBonus(); // only VIPs have one
    // After a forced quit this mark is left as it was.
    if (!hasQuit) get("spi_result_grand_multipleLimit").setVisible(settleData["isMaxMultiple"].truth());
}

void Widget_grandResult::closeBonus() {
    for (const char* part : {"txt_result_grand_bonus", "nod_result_grand_bonus", "cont_result_grand_vip"})
        get(part).hide();
    // Both sides give way equally: if the hidden part is 80 wide, the left areas move 40 to the
    // right and the right ones 40 to the left. All three lines move alike, which keeps the columns
    // under each other.
    const double half = get("nod_result_grand_bonus").getSize().width / 2;
    for (const char* line : {"0", "1", "2"}) {
        get(std::string("area_result_grand_left_") + line).move(half, 0);
        get(std::string("area_result_grand_right_") + line).move(-half, 0);
    }
    get("spi_result_grand_multipleLimit").move(half, 0); // above the multiplier
}

// Puts the tip into its place and shows it at once together with its button; from then on each tap
// turns it off or on.
void Widget_grandResult::addNote(const std::string& button, const char* place, const std::string& tip) {
    gameui::UIBase& in = get(place);
    make<Widget_itemTips>(in, Config_dialog::getPushTipsData(tip));
    in.show();
    get(button).show();
    // The capture refers to the layout's part itself, not to a copy, so that part must last as
    // long as the button is listened to.
    listen({{button + "_evTapped", [&in] { in.setVisible(!in.isVisible()); }}});
}

// The total, phonefeeScore, is taken from the server like the other lines and isn't added up here,
// so it can't be checked against them on the spot.
void Widget_phoneFeeResult::startSettle(const Value& settleData, bool isWon) {
    const Value& outcome = settleData[isWon ? "win" : "lose"];
    // Each first string is the end of a label's name, so "num_3" fills fnt_result_phonefee_num_3.
    // The uneven endings follow the layout.
    constexpr std::pair<const char*, const char*> lines[] = {{"1", "basicScore"},
                                                             {"2", "vipScore"},
                                                             {"num_3", "comboShotScore"},
                                                             {"num_4", "comboNumScore"},
                                                             {"num_5", "goalDifferenceScore"},
                                                             {"3", "phonefeeScore"}};
    for (const auto& [place, points] : lines)
        get<Label>(std::string("fnt_result_phonefee_") + place).setText(amountText(outcome[points].number()));
}
