/*
 * Fills the settings dialog with one list row that holds the switches, choices, service buttons
 * and version line. Every change is written to the "option" cache as it is tapped; there is no
 * confirm step. The row reads the same cache while it is built, so a reopened dialog shows what
 * was last saved. The nickname is set right away, while the version line waits for the server's
 * answer.
 */
#include "game/settings/dialog_option.h"

#include "engine/view/textkeys.h"
#include "framework/gameui/widgets.h"
#include "game/base/app_manager.h"
#include "game/base/cache.h"
#include "game/base/config.h"
#include "game/base/game_service.h"
#include "game/base/net_manager.h"
#include "game/base/push_manager.h"
#include "game/base/quit.h"
#include "game/frame/audio.h"
#include "game/frame/pictures.h"
#include "game/session/role_report.h"
#include "game/session/user_info.h"
#include "pool/physics.h"

using gameui::Label;

Dialog_option::Dialog_option() : GameDialog("pop_mainFrame", {"mainFrame_in", "mainFrame_out"}) {
    constexpr const char* sheet = "res://ani/asset/main/spi/main_01.plist";
    showFrame(get("cont_mainFrame_icon"), sheet, "icon_title_option.png");
    showFrame(get("cont_mainFrame_title"), sheet, "text_title_option.png");
    get("hor_mainFrame").hide();
    listen({{"btn_pop_main_close_evTapped", [this] { dialogHide(); }}});

    // The lambda writes through a reference to this local, so fill() has to run it before it
    // returns: the row is used directly afterwards.
    std::shared_ptr<Widget_option> option;
    const auto create = [&](gameui::UIBase& father, int) { return option = make<Widget_option>(father); };
    get<gameui::ListViewPanel2>("ver_mainFrame").fill(1, create);
    option->setNickName(userInfo().getNickname());
    // The captured shared_ptr keeps the row alive until the reply comes. After an error the
    // version line stays as it was.
    netManager().getServerVersion(bound([option](const Value& error, const Value& data) {
        if (!error.truth()) option->setVersion(appManager::getVersion(), data["serverVersion"]);
    }));
}

Widget_option::Widget_option(gameui::UIBase& father) : GameWidget("slt_mainOption", father) {
    get("btn_mainOption_account_logout").hide();
    for (const char* key : {"music", "sound", "click", "notification"}) addPair(key);
    addChoice("powerBarPos", 1, {"ckb_mainOption_left", "ckb_mainOption_right"});
    addChoice("slideSpeed", 2, {"ckb_mainOption_low", "ckb_mainOption_medium", "ckb_mainOption_high"});
    addService();
    listen({{"btn_mainOption_exit_evTapped", [] {
                 // The report has to come first, since exitGame() ends the game.
                 reportRole(RoleMoment::exit);
                 exitGame();
             }}});
}

// One button while it is on, one while it is off; what was never set is on.
void Widget_option::addPair(const std::string& key) {
    const std::string button = "btn_mainOption_" + key;
    const auto show = [this, button](bool isOn) {
        get(button + "_on").setVisible(isOn);
        get(button + "_off").setVisible(!isOn);
    };
    // isNothing() tells a value never stored from a stored false; with truth() alone a new player
    // would find everything off.
    const Value kept = cache::getData("option")[key];
    show(kept.isNothing() || kept.truth());
    // isOn is the state after the tap, so it belongs to the opposite button: tapping
    // btn_mainOption_music_off shows the "_on" button and saves true.
    for (const bool isOn : {true, false})
        listen({{button + (isOn ? "_off" : "_on") + "_evTapped", [show, key, isOn] {
                     show(isOn);
                     // Saved before the calls below, which are handed no value and so depend on
                     // what is stored.
                     cache::saveValueWithKey("option", key, isOn);
                     GameAudio::applySwitches();
                     if (key == "notification") pushManager::refreshLoginNotification();
                 }}});
}

void Widget_option::addChoice(const char* key, int otherwise, const std::vector<const char*>& boxes) {
    std::vector<gameui::Switch*> switches;
    for (const char* box : boxes) switches.push_back(&get<gameui::Switch>(box));
    // Held by pointer, so a choice keeps its address when the vector grows and the event listened
    // to below stays valid.
    auto& choice = *choices_.emplace_back(std::make_unique<publicFuncs::addSwitch>(switches));
    // The stored place is set before anyone listens, so opening the page writes nothing back. An
    // unset slideSpeed gives 2, the medium box.
    choice.setState(cache::getData("option")[key].whole(otherwise));
    on(choice.evSelected, [key](int place) {
        if (cache::getData("option")[key] != place) cache::saveValueWithKey("option", key, place);
    });
}

// Only one store has a game service with ranks and awards.
void Widget_option::addService() {
    for (const char* button : {"btn_mainOption_rank", "btn_mainOption_achievement"})
        get(button).setVisible(Logic_gameservice::isThere());
    listen({{"btn_mainOption_rank_evTapped", [] { Logic_gameservice::showChipLeaderboard(); }},
            {"btn_mainOption_achievement_evTapped", [] { Logic_achievement::showAchievements(); }}});
}

void Widget_option::setNickName(const std::string& nickname) {
    get<Label>("txt_mainOption_account_nickname").setPlainText(nickname);
}

void Widget_option::setVersion(const std::string& client, const Value& server) {
    // Only the three server numbers come from the reply. Client 1.2, server 1.4.0 and pool 2.0.1
    // read App_v1.2/server_v1.4.0/pool_v2.0.1.
    const pool::Version table = pool::getPoolVersion();
    get<Label>("fnt_mainOption_version")
        .setPlainText(string_format("App_v%s/server_v%d.%d.%d/pool_v%d.%d.%d",
                                    {client, server["major"], server["minor"], server["patch"], table.major,
                                     table.minor, table.patch}));
}
