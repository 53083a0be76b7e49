/*
 * Plays the opening of a chest and then shows its contents one at a time. openBox runs the box's
 * animations, boxOpened sets up the lights, and showNext moves through records_ until the last
 * thing stays and the confirm button appears. Either the animations and timers or the player's
 * taps, through hurry, drive these steps. light_ tells whether the box is open, and place_ is the
 * number of the thing shown. The constructor without arguments shows only a notice that can be
 * confirmed.
 */
#include "game/chestbox/dialog_chestboxreward.h"

#include "engine/view/textkeys.h"
#include "game/chestbox/config_chestbox.h"
#include "game/cueshow/widget_generalstars.h"
#include "game/frame/audio.h"
#include "game/frame/pictures.h"
#include "game/general/effects.h"
#include "game/session/config_reward.h"

#include <algorithm>

using gameui::Label;

namespace {
constexpr double lightScale = 2.5, burstScale = 6;
constexpr double showTime = 2; // seconds for each thing but the last
// Of the light around a part of a cue, by its quality.
constexpr Color qualities[] = {Color::hex(0x9FB2C0), Color::hex(0x4FD07C), Color::hex(0x41A6FF),
                               Color::hex(0xB667FF), Color::hex(0xFF9A2E)};

// Of a part, 1 to 5; 0 for all else.
int qualityOf(const Value& record) {
    const Value& given = record["serverData"];
    // The first digit of a part's id is its quality, kept within 1 to 5: an id that begins with 3
    // gives 3, one with 0 gives 1 and one with 9 gives 5.
    return given["type"].text() == "equip" ? std::clamp(given["itemID"].text()[0] - '0', 1, 5) : 0;
}
constexpr int fine = 4; // a quality that is greeted
} // namespace

// One thing that was in the chest.
class Widget_chestBoxReward_reward : public GameWidget {
  public:
    Widget_chestBoxReward_reward(gameui::UIBase& father, const Value& record, const Color& light)
        : GameWidget("unit_chestBoxReward_reward", father),
          action_(make<GameAction>("unit_chestBoxReward_reward", symbols())) {
        const Value& given = record["serverData"];
        const bool isAmount = given["isCurrency"].truth();
        const int quality = qualityOf(record);
        if (quality) showPicture(get("cont_chestBoxReward_quality"), record["textureData"]["iconBg"]);
        get("spi_chestBoxReward_rays").getNode()->setMaskColor(light);
        // Things that aren't parts have quality 0 and so make no sound here.
        if (quality >= fine) GameAudio::playOneSound("sound_generalReward.ogg");
        showPicture(get("cont_chestBoxReward_reward"), record["textureData"]["icon"]);
        // One of the two labels is seen: a currency shows its amount, anything else its name.
        get<Label>("fnt_chestBoxReward_num").setVisible(isAmount);
        get<Label>("txt_chestBoxReward_num").setVisible(!isAmount);
        get<Label>("fnt_chestBoxReward_num").setText(format("x%'d", {given["num"].number(1)}));
        get<Label>("txt_chestBoxReward_num").setText(record["basicData"]["name"].text());
        // The stars wait for the end of the entrance. Their number is read beforehand, as the
        // record is only a reference and may be gone by then.
        action_->playAction("act_chestBoxReward_in", [this, star = given["obj"]["star"].whole()] {
            if (star <= 0) return;
            make<Widget_generalStars>(get("cont_chestBoxReward_equipStar"), star)->setValue(star, true);
        });
    }

    void outAndHide(std::function<void()> gone) {
        action_->playAction("act_chestBoxReward_out", std::move(gone));
    }

  private:
    const std::shared_ptr<GameAction> action_;
};

Dialog_chestBoxReward::Dialog_chestBoxReward()
    : GameDialog("pop_chestBoxReward", {"pop_chestBoxReward_in", "pop_chestBoxReward_out"}) {
    get("txt_chestBoxReward_box_desc_1").hide();
    get("txt_chestBoxReward_notice_desc").show();
    listen({{"btn_chestBoxReward_confirm_evTapped", [this] { dialogHide(); }}});
}

Dialog_chestBoxReward::Dialog_chestBoxReward(int chest, const Value& reward, std::shared_ptr<void> money)
    : GameDialog("pop_chestBoxReward", {"pop_chestBoxReward_in", "pop_chestBoxReward_out"}), chest_(chest),
      records_(Config_reward::getRewardList(reward)), money_(std::move(money)) {
    showsPrize = true;
    // Chests count from 1, so chest 2 takes ids[1]; 0 stands for the bonus chest, which has an id
    // apart.
    const std::string id = chest ? chest::ids[chest - 1] : std::to_string(chest::bonus);
    get<Label>("txt_chestBoxReward_box_desc_1").setText(Config_chestBox::getBoxData(id).openDesc);
    get("btn_chestBoxReward_confirm").hide();
    // The confirm button stays hidden until the last thing is shown; until then a tap elsewhere
    // only hurries the show.
    listen({{"btn_chestBoxReward_confirm_evTapped", [this] { dialogHide(); }},
            {"btn_chestBoxReward_evTapped", [this] { hurry(); }}});
    if (chest)
        openBox();
    else
        next_ = rtAgent->nextTick([this] { boxOpened(); });
}

void Dialog_chestBoxReward::openBox() {
    constexpr const char* pictures[] = {"spi_chest_boxCopper", "spi_chest_boxSilver", "spi_chest_boxGold"};
    box_ = make<GameAction>("act_chestBoxReward_box_quality", get("cont_chestBoxReward_box_quality"));
    for (int i = 0; i < chest::count; ++i) box_->symbols()[pictures[i]].setVisible(i == chest_ - 1);
    // The two animations run one after the other, and the end of the second opens the box.
    box_->playAction("act_chestBoxReward_box_quality_01", [this] {
        box_->playAction("act_chestBoxReward_box_quality_02", [this] { boxOpened(); });
    });
}

void Dialog_chestBoxReward::boxOpened() {
    // The end of the animation, the bonus chest's tick and a tap can all lead here. The first one
    // sets light_, and later ones must not build the lights again or skip a thing.
    if (light_) return;
    if (box_) box_->remove();
    gameui::UIBase& place = get("cont_chestBoxReward_box_quality_2");
    light_ = make<FrameAction>(place, "ani_chestBox_item", "particle");
    light_->setBlendMode();
    light_->node().setScale(lightScale);
    burst_ = make<FrameAction>(place, "ani_chestBox_open", "stay");
    burst_->setBlendMode();
    burst_->node().setScale(burstScale);
    // The dialog's hold on this object ends when the chest is open, before the first thing is
    // shown.
    money_ = nullptr;
    showNext();
}

void Dialog_chestBoxReward::showNext() {
    // When a tap has brought us here, the timer of the thing before is still running; left alone,
    // it would cut the next one short.
    next_.cancel();
    if (shown_) shown_->remove();
    const int last = records_.size();
    if (place_ < last) {
        // Records count from 1, so place_ is raised before it is used. With three records the
        // third call shows the last thing, brings up the button and sets no timer. With none the
        // button comes at once.
        const Value& record = records_[++place_];
        const int quality = qualityOf(record);
        // A part is lit by its quality, so 3 takes the third colour; anything else takes the
        // colour of its chest.
        const Color light = quality ? qualities[quality - 1] : Config_chestBox::light(chest_);
        light_->node().setMaskColor(light);
        get("spi_chestBoxReward_beam").getNode()->setMaskColor(quality ? light : Color());
        burst_->playAction("star", [this] { burst_->changeAction("stay"); });
        shown_ = make<Widget_chestBoxReward_reward>(get("cont_chestBoxReward_box_quality"), record, light);
    }
    if (place_ >= last) return get("btn_chestBoxReward_confirm").show();
    // The next thing comes only after this one has played its way out.
    next_ = rtAgent->after(showTime, [this] { shown_->outAndHide(bound([this] { showNext(); })); });
}

void Dialog_chestBoxReward::hurry() {
    // A tap before the opening skips the box's animation, a later one moves on to the next thing,
    // and after the last it does nothing.
    if (!light_)
        boxOpened();
    else if (place_ < records_.size())
        showNext();
}

void Dialog_chestBoxReward::release() {
    // The dialog may go before the box was opened, so the hold is given up here as well.
    money_ = nullptr;
    GameDialog::release();
}
