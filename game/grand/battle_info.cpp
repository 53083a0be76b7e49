#include "game/grand/battle_info.h"

#include "framework/gameui/widgets.h"
#include "game/frame/pictures.h"

using gameui::Label;

namespace {
constexpr const char* comboSheet = "res://ani/asset/game/spi/game_grand.plist";
constexpr int longRun = 3;   // from here on it is called out
constexpr int wholeRack = 8; // such a run has a line of its own

std::string times(double multiple) {
    return "x " + multipleText(multiple);
}
} // namespace

Widget_grandBattleInfo::Widget_grandBattleInfo(gameui::UIBase& father)
    : GameWidget("unit_grandData", father) {
    listen({{"btn_grandData_evTapped", [this] { evBattleInfo(); }}});
    setMultiple(1);
}

void Widget_grandBattleInfo::setMultiple(double multiple) {
    get<Label>("fnt_grandData_num").setText(times(multiple));
}

Dialog_grandBattleInfo::Dialog_grandBattleInfo(const GrandSession& session, const std::string& player,
                                               const std::string& enemy)
    : GameDialog("pop_grandData", {"act_grandData_in", "act_grandData_out"}), session_(session) {
    showPicture(get("cont_grandData_title"), session.titleIcon);
    get<Label>("txt_grandData_name_1").setPlainText(player);
    get<Label>("txt_grandData_name_2").setPlainText(enemy);
    session.showAnte(get<Label>("fnt_grandData_num"), get("txt_grandData_num"));
    session.showCap(symbols(), "grandData");
    for (const char* button : {"btn_grandData_close_evTapped", "btn_grandData_evTapped"})
        listen({{button, [this] { dialogHide(); }}});
}

// The lines multiply to the last one.
void Dialog_grandBattleInfo::setInfo(const BothFigures& figures) {
    const ContestWorths& worths = session_.worths;
    for (size_t player = 0; player < 2; ++player) {
        const ContestFigures &own = figures[player], &other = figures[1 - player];
        double shots = 1, numbers = 1, whole = 1;
        for (const int run : own.comboShot) {
            const double all = ContestWorths::product(worths.comboShot, run);
            const double first = run == wholeRack ? ContestWorths::product(worths.comboShot, run - 1) : all;
            shots *= first;
            whole *= all / first;
        }
        for (const int run : own.comboNum) numbers *= ContestWorths::product(worths.comboNum, run);
        const double lead = worths.winNum[own.selfHoleBall - other.selfHoleBall].number(1);
        int line = 0;
        for (const double factor : {shots, numbers, whole, lead, worths.multiple(own, other)})
            get<Label>("fnt_grandData_combo_" + std::to_string(++line) + "_" + std::to_string(player + 1))
                .setText(times(factor));
    }
}

Action_grandCombo::Action_grandCombo(gameui::UIBase& father) : GameAction("act_grandType", father) {
    hide();
}

void Action_grandCombo::call(int player, const std::vector<Logic_poolEight::Combo>& combos, double multiple,
                             const std::function<std::shared_ptr<void>()>& presentation) {
    if (std::exchange(player_, player) != player) called_.clear();
    std::map<std::string, int> called;
    for (const auto& combo : combos) {
        const auto before = called_.find(combo.type);
        if (combo.count >= longRun && (before == called_.end() || before->second != combo.count))
            waiting_.push_back({combo, multiple, presentation()});
        called[combo.type] = combo.count;
    }
    called_ = std::move(called);
    if (!isPlaying_) next();
}

void Action_grandCombo::next() {
    isPlaying_ = !waiting_.empty();
    if (!isPlaying_) return hide();
    const Banner banner = std::move(waiting_.front());
    waiting_.pop_front();
    const std::string frame = "_" + banner.combo.type + "_" + std::to_string(banner.combo.count) + ".png";
    showFrame(symbols()["cont_typeIcon"], comboSheet, "icon" + frame);
    showFrame(symbols()["cont_typeName"], comboSheet, "img" + frame);
    symbols().get<Label>("fnt_grand_type_num").setText(times(banner.multiple));
    playAction("act_grandType", [this, presentation = banner.presentation] { next(); });
}
