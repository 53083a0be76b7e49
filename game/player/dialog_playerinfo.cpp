/*
 * Draws the player's card first from the cache, then moves it to what the server answers. The
 * constructor paints the cached power and title and asks for the statistics; `onShown` fills the
 * side panels. Opening and answer may come in either order, so both call `updateStatInfo`, which
 * acts at the later of the two and ends by asking for the title. A head that is picked lives in
 * `headID_` and is announced through `evHead` at once, but goes to the server only with the tap
 * that closes the card.
 */
#include "game/player/dialog_playerinfo.h"

#include "framework/gameui/plain_widgets.h"
#include "game/base/cache.h"
#include "game/frame/action.h"
#include "game/general/config_head.h"
#include "game/player/dialog_setnickname.h"
#include "game/player/widget_playerdesc.h"
#include "game/player/widget_titlename.h"
#include "game/session/net_master.h"
#include "game/session/net_profile.h"
#include "game/session/user_info.h"

namespace {
constexpr int league = 4;
constexpr double timeToRead = 5;
constexpr int matchesOfAChart = 20;
} // namespace

Dialog_playerInfo::Dialog_playerInfo(const Args& args)
    : isPassive_(!args[1].isNothing()), closesItself_(args[1].whole() == league),
      headID_(userInfo().getHeadID()) {
    // Without the third argument `prompt_` stays null, which is why `onShown` and `onHiding` test
    // it.
    if (args[2].truth())
        prompt_ = make<GameAction>("act_continueGeneral", get("cont_role_act_continueGeneral"));
    listen({{"btn_role_evTapped",
             [this] {
                 if (headID_ != userInfo().getHeadID()) net<Net_profile>().setHeadID(headID_);
                 dialogHide();
             }},
            {"btn_role_chg_head_evTapped", [this] { changePanel("head"); }},
            {"btn_role_cup_evTapped", [this] { seeRings(); }},
            {"btn_role_changename_evTapped", [] { openDialog<Dialog_setNickName>(); }}});
    on(desc_->evChangeHead, [this](const std::string& id) { changeHead(id); });
    on(userInfo().evNickname,
       [this](const std::string& name) { get<gameui::Label>("txt_role_playername").setPlainText(name); });

    setHeadIcon(Config_head::getHeadData(headID_, userInfo().get("headImgUrl")));
    setInfo(userInfo().getBaseInfo());
    desc_->initPlayerPower(cache::getData("statInfo"));
    desc_->initTitleName(cache::getData("titleName"));
    // The error isn't read: an answer that is no table leaves `statistics_` empty but still counts
    // as an answer, so that the title is asked for all the same.
    net<Net_profile>().getStatInfo(bound([this](const Value&, const Value& data) {
        isAnswered_ = true;
        if (data.isTable()) {
            statistics_ = data;
            desc_->initBaseInfo(data);
            desc_->initVerticalBar(data["times"].whole());
        }
        updateStatInfo();
    }));
}

void Dialog_playerInfo::onShown() {
    if (prompt_)
        prompt_->playAction("act_continueGeneral_in",
                            [this] { prompt_->repeatAction("act_continueGeneral_stay"); });
    if (closesItself_) rtAgent->after(timeToRead, [this] { dialogHide(); });
    initPanels();
    isOpen_ = true;
    updateStatInfo();
}

void Dialog_playerInfo::onHiding() {
    if (prompt_) prompt_->playAction("act_continueGeneral_out");
}

// A choice that was never confirmed is taken back where it was shown.
void Dialog_playerInfo::release() {
    if (headID_ != userInfo().getHeadID()) userInfo().evHead(userInfo().getHeadID());
    PlayerCard::release();
}

void Dialog_playerInfo::initPanels() {
    desc_->initPlayerHead(
        Config_head::getHeadDataList(Config_head::getHeadIDList(), userInfo().get("headImgUrl")));
    desc_->initPlayerRing(net<Net_master>().getOwnedRingList(), true);
    get("spi_role_cup_new").setVisible(cache::getData("playerInfo")["newRing"].size() > 0);
}

void Dialog_playerInfo::seeRings() {
    if (const Value seen = cache::getData("playerInfo"); seen["newRing"].size() > 0)
        cache::saveValueWithKey("playerInfo", "newRing", Value::of());
    get("spi_role_cup_new").hide();
}

void Dialog_playerInfo::changeHead(const std::string& id) {
    // The exchange stores the new id and compares the old one in one step; a tap on the head
    // already chosen announces nothing.
    if (std::exchange(headID_, id) == id) return;
    userInfo().evHead(id);
    setHeadIcon(Config_head::getHeadData(id, userInfo().get("headImgUrl")));
}

void Dialog_playerInfo::updateStatInfo() {
    if (!isOpen_ || !isAnswered_) return;
    if (statistics_.isNothing()) return updateTitleName();
    // The old power has to be read here, because `change` overwrites the cache after the animation
    // has been given both ends.
    const Value before = cache::getData("statInfo"), now = statistics_["attr"];
    const auto change = [this, before, now] {
        desc_->setPlayerPower(before, now);
        cache::saveData("statInfo", now);
    };
    // A count of 0 after a match means that the chart has just been filled and begun anew. The bar
    // then runs from 19 to 20, the power changes, the bar falls from 20 to 0, and the title comes
    // last. With a count of 7, or when the player opened the card, the power changes at once.
    if (!isPassive_ || statistics_["times"].whole() != 0) {
        change();
        return updateTitleName();
    }
    // The match that has just ended was the twentieth.
    desc_->setVerticalBar(matchesOfAChart - 1, matchesOfAChart, [this, change] {
        change();
        desc_->setVerticalBar(matchesOfAChart, 0, [this] { updateTitleName(); });
    });
}

void Dialog_playerInfo::updateTitleName() {
    net<Net_profile>().getTitleRole(bound([this](const Value& error, const Value& title) {
        // On an error the card and the cache both keep the former title.
        if (error.truth()) return;
        desc_->titleName()->titleNameChange(title);
        cache::saveData("titleName", title);
    }));
}
