/*
 * Shows what a contest match is worth while it is played, and how that worth comes about. A button
 * carries the total as ready text; a dialog takes both players' figures and writes the factors or
 * points line by line. The grand prix multiplies and the phone fee adds, so their buttons start
 * from one and from zero. Long runs go through a queue of banners, in which the end of one
 * animation starts the next.
 */
#include "game/grand/battle_info.h"

#include "framework/gameui/widgets.h"
#include "game/frame/pictures.h"

using gameui::Label;

namespace {
constexpr const char* comboSheet = "res://ani/asset/game/spi/game_grand.plist";
constexpr int longRun = 3;   // from here on it is called out
constexpr int wholeRack = 8; // such a run has a line of its own
} // namespace

Widget_contestInfo::Widget_contestInfo(const char* key, const std::string& of, gameui::UIBase& father)
    : GameWidget(key, father), number_("fnt_" + of + "_num") {
    listen({{"btn_" + of + "_evTapped", [this] { evBattleInfo(); }}});
}

void Widget_contestInfo::setWorth(const std::string& worth) {
    get<Label>(number_).setText(worth);
}

Dialog_contestInfo::Dialog_contestInfo(const char* key, Clips clips, const std::string& of,
                                       const ContestSession& session, const std::string& player,
                                       const std::string& enemy)
    : GameDialog(key, std::move(clips)), of_(of) {
    showPicture(get("cont_" + of + "_title"), session.titleIcon);
    get<Label>("txt_" + of + "_name_1").setPlainText(player);
    get<Label>("txt_" + of + "_name_2").setPlainText(enemy);
    for (const std::string& button : {"btn_" + of + "_close_evTapped", "btn_" + of + "_evTapped"})
        listen({{button, [this] { dialogHide(); }}});
}

// Labels count lines and players from 1: the second worth of player 0 goes to
// "fnt_grandData_combo_2_1" in the grand prix. A label without a new worth keeps its old text.
void Dialog_contestInfo::setLines(size_t player, const std::vector<std::string>& worths) {
    int line = 0;
    for (const std::string& worth : worths)
        get<Label>("fnt_" + of_ + "_combo_" + std::to_string(++line) + "_" + std::to_string(player + 1))
            .setText(worth);
}

// The grand prix.

Widget_grandBattleInfo::Widget_grandBattleInfo(gameui::UIBase& father)
    : Widget_contestInfo("unit_grandData", "grandData", father) {
    setWorth(timesText(1));
}

Dialog_grandBattleInfo::Dialog_grandBattleInfo(const GrandSession& session, const std::string& player,
                                               const std::string& enemy)
    : Dialog_contestInfo("pop_grandData", {"act_grandData_in", "act_grandData_out"}, "grandData", session,
                         player, enemy),
      session_(session) {
    session.showAnte(get<Label>("fnt_grandData_num"), get("txt_grandData_num"));
    session.showCap(symbols(), "grandData");
}

// The lines multiply to the last one.
void Dialog_grandBattleInfo::setInfo(const BothFigures& figures) {
    const ContestWorths& worths = session_.worths;
    for (size_t player = 0; player < 2; ++player) {
        const ContestFigures &own = figures[player], &other = figures[1 - player];
        double shots = 1, numbers = 1, whole = 1;
        // A run of eight is split over two lines. If the product for seven were 12 and for eight
        // 36, shots would get 12 and whole 36 / 12 = 3. For other lengths first equals all, so
        // whole is multiplied by 1.
        for (const int run : own.comboShot) {
            const double all = ContestWorths::product(worths.comboShot, run);
            const double first = run == wholeRack ? ContestWorths::product(worths.comboShot, run - 1) : all;
            shots *= first;
            whole *= all / first;
        }
        for (const int run : own.comboNum) numbers *= ContestWorths::product(worths.comboNum, run);
        // Looked up by the lead in balls: at 5 against 2 one player reads entry 3, the other entry
        // -3. The fallback 1 leaves the product as it is.
        const double lead = worths.winNum[own.selfHoleBall - other.selfHoleBall].number(1);
        std::vector<std::string> lines;
        // The last line comes from multiple(), not from the four before it. A factor added there
        // needs a line here too, or the lines no longer multiply to the total.
        for (const double factor : {shots, numbers, whole, lead, worths.multiple(own, other)})
            lines.push_back(timesText(factor));
        setLines(player, lines);
    }
}

// The phone fee.

Widget_phoneFeeBattleInfo::Widget_phoneFeeBattleInfo(gameui::UIBase& father)
    : Widget_contestInfo("unit_phonefee_data", "phonefee_data", father) {
    setWorth("0");
}

Dialog_phoneFeeBattleInfo::Dialog_phoneFeeBattleInfo(const PhoneFeeSession& session,
                                                     const std::string& player, const std::string& enemy)
    : Dialog_contestInfo("pop_phonefee_data", {"act_phonefee_data_in", "act_phonefee_data_out"},
                         "phonefee_data", session, player, enemy),
      session_(session) {}

// The lines add up to the last one.
void Dialog_phoneFeeBattleInfo::setInfo(const BothFigures& figures) {
    const ContestWorths& worths = session_.worths;
    for (size_t player = 0; player < 2; ++player) {
        const ContestPoints points = worths.points(figures[player], figures[1 - player]);
        std::vector<std::string> lines;
        for (const double one : {points.comboShot, points.comboNum, points.lead, points.sum()})
            lines.push_back(multipleText(one));
        setLines(player, lines);
    }
}

// Runs.

Action_grandCombo::Action_grandCombo(gameui::UIBase& father) : GameAction("act_grandType", father) {
    hide();
}

// A run in the balls' order outlives a miss.
void Action_grandCombo::call(int player, const Combos& combos, const std::string& worth,
                             const std::function<std::shared_ptr<void>()>& presentation) {
    // This has to be a copy, because skip() overwrites the record that the new runs are compared
    // with.
    const std::map<std::string, int> before = called_[static_cast<size_t>(player)];
    skip(player, combos);
    for (const auto& combo : combos) {
        const auto one = before.find(combo.type);
        // Compared with the count recorded last for that player: 3 and then 4 is called, 4 and
        // then 4 is not.
        if (combo.count >= longRun && (one == before.end() || one->second != combo.count))
            waiting_.push_back({combo, worth, presentation()});
    }
    // While a banner plays, its end takes up the queue; starting here as well would cut in on it.
    if (!isPlaying_) next();
}

void Action_grandCombo::skip(int player, const Combos& combos) {
    std::map<std::string, int>& called = called_[static_cast<size_t>(player)];
    // Kinds that are missing now are forgotten, so one that comes back later counts as new.
    called.clear();
    for (const auto& combo : combos) called[combo.type] = combo.count;
}

void Action_grandCombo::next() {
    isPlaying_ = !waiting_.empty();
    if (!isPlaying_) return hide();
    const Banner banner = std::move(waiting_.front());
    waiting_.pop_front();
    // Kind and count choose the frame, so a run of 4 needs pictures whose names end in "_4.png".
    const std::string frame = "_" + banner.combo.type + "_" + std::to_string(banner.combo.count) + ".png";
    showFrame(symbols()["cont_typeIcon"], comboSheet, "icon" + frame);
    showFrame(symbols()["cont_typeName"], comboSheet, "img" + frame);
    symbols().get<Label>("fnt_grand_type_num").setText(banner.worth);
    // The callback keeps its own share of the presentation, since banner is gone as soon as next()
    // returns. A result that waits for it is so held back until the animation is done with.
    playAction("act_grandType", [this, presentation = banner.presentation] { next(); });
}
