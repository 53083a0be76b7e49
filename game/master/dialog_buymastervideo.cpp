/*
 * Offers the film of a level's ideal shot and tells whether the whole city's films were bought.
 * The constructor picks a line to say, fills in the prices and connects the buttons. The chosen
 * sound waits in words_ until onShown() plays it, and release() stops it.
 */
#include "game/master/dialog_buymastervideo.h"

#include "engine/core/app.h"
#include "engine/view/textkeys.h"
#include "game/base/analysismanager.h"
#include "game/general/config_master.h"
#include "game/general/widgets.h"
#include "game/session/net_master.h"
#include "game/session/user_info.h"

using gameui::Label;

namespace {
constexpr const char *offer = "301003", *freeLevel = "10801003", *purchasesClosed = "102021";

// Purchases of a whole pack are recorded by city, so a level's ID is turned into its city's first.
std::string packOf(const std::string& levelId) {
    return Net_master::cityID(Net_master::cityOf(levelId));
}
} // namespace

bool isPackBought(const std::string& levelId) {
    return userInfo().getIsBuySection(packOf(levelId));
}

bool isPackUnused(const std::string& levelId) {
    return isPackBought(levelId) && !net<Net_master>().isHavedVideo(levelId);
}

Dialog_buyMasterVideo::Dialog_buyMasterVideo(const std::string& levelId)
    : GameDialog("pop_buyVideo", {"pop_buyVideo_in", "pop_buyVideo_out"}) {
    speak();
    showPrices(levelId);
    // Logs for the one level freeLevel and is silent for the others. The result of the comparison
    // is copied in, as the button handlers use it long after the constructor's argument is gone.
    const auto report = [isFollowed = levelId == freeLevel](const char* event) {
        if (isFollowed) analysismanager::logEvent(event);
    };
    // Wraps a button's action so that the answer is reported before it is carried out.
    const auto answer = [report](std::function<void()> f) {
        return [report, f = std::move(f)] {
            report("master_lv3VideoConfirm"); // whichever the answer is
            f();
        };
    };
    report("master_lv3VideoClick");
    listen({{"btn_buyVideo_stage_buy_evTapped", answer([this] { evBuy(); })},
            // Nothing can be paid for with money yet.
            {"btn_buyVideo_chapter_buy_evTapped",
             answer([] { openDialog("Dialog_pushTips", {purchasesClosed}); })},
            {"btn_buyVideo_evTapped", answer([this] { dialogHide(); })}});
}

// One of several lines, each as often as its record says.
void Dialog_buyMasterVideo::speak() {
    const Value& record = Config_dialog::getFrameDialogData(offer)["basicData"];
    const Value &sounds = record["sound"], &tips = record["tips"];
    double chance = app().random.unit();
    int line = 1;
    while (line < sounds.size() && (chance -= sounds[line][2].number()) > 0) ++line;
    words_ = sounds[line][1].text();
    // Text and sound share the line's number. Places 6 and 7 of tips hold numbers for the tip
    // itself, so the lines have to stay below 6.
    fillTip(symbols(), "s9_buyVideo_talk_bg", "txt_buyVideo_talk_bg",
            Tip{tips[line].text(), tips[6].number(), tips[7].number()});
}

void Dialog_buyMasterVideo::showPrices(const std::string& levelId) {
    const Value &level = Config_master::getLevelData(levelId)["basicData"],
                &city = Config_master::getCityData(packOf(levelId));
    get<Label>("fnt_buyVideo_stage_price").setText(level["price"][2].whole());
    get<Label>("fnt_buyVideo_stage_desc_reward").setText(level["vipPrice"][2].whole());
    // A true "isFirstRecharge" is read as having paid already and leads to the pack linked as
    // "second"; otherwise it is "first".
    const bool hasPaidBefore = userInfo().get("isFirstRecharge").truth();
    const Value& pack = GameConfig::readDataByID(
        city["linkData"]["rechargeId"][hasPaidBefore ? "second" : "first"].text())["basicData"];
    get<Label>("fnt_buyVideo_chapter_price").setText(pack["price"][2].whole());
    Label& name = get<Label>("txt_buyVideo_chapter_desc");
    // The label's own text is the pattern for the name. Setting the result overwrites the pattern,
    // so this works once per dialog.
    name.setText(format(name.getText(), {textkeys::replace(pack["name"].text())}));
    get<Label>("txt_buyVideo_chapter_desc_reward").setText(pack["desc"].text());
    get("spi_buyVideo_sale_free").setVisible(levelId == freeLevel);
    get("spi_buyVideo_sale_6").setVisible(city["basicData"]["isDiscount"].truth());
}

void Dialog_buyMasterVideo::onShown() {
    voice_.playMusicOnce(words_);
}

void Dialog_buyMasterVideo::release() {
    // Without this the line could go on after the dialog has gone.
    voice_.stopOnceMusic();
    GameDialog::release();
}
