/*
 * Moves between the campaign's scenes and shows the one that is looked at. An arrow leads to go(),
 * which changes the number and tells evLeft or evRight; the picture changes when initInfo() is
 * then called with the new scene's record. initInfo() has to come before initBossPop(), which
 * reads the champion's lines from the same record.
 */
#include "game/famous/scene_change.h"

#include "framework/gameui/widgets.h"
#include "game/frame/action.h"
#include "game/frame/pictures.h"
#include "game/general/widgets.h"
#include "game/session/net_famousnewzel.h"

using gameui::Label;

Logic_famousSceneChange::Logic_famousSceneChange(const gameui::Symbols& symbols)
    : GameObject(symbols["cont_league_unit_famousTitle"].getRtAgent()), symbols_(symbols) {
    on(symbols.get<gameui::Button>("btn_citySelect_left").evTapped, [this](const gameui::Press&) { go(-1); });
    on(symbols.get<gameui::Button>("btn_citySelect_right").evTapped, [this](const gameui::Press&) { go(1); });
}

void Logic_famousSceneChange::go(int step) {
    // The limits differ: before the first scene nothing happens, while a step beyond the last is
    // told. With last_ 3, a step right from 3 gives evLocked(3) and scene_ stays 3.
    if (scene_ + step < first_) return;
    if (scene_ + step > last_) return evLocked(last_);
    scene_ += step;
    (step < 0 ? evLeft : evRight)(scene_);
}

void Logic_famousSceneChange::initInfo(int scene, const Value& record, bool isFirstVisit) {
    scene_ = scene;
    // Only the address is kept, and it is read again after the animation and for the champion's
    // lines, so the record must outlive this call.
    record_ = &record;
    // The arrows go by the ends of the whole campaign, not by first_ and last_.
    symbols_["btn_citySelect_left"].setVisible(scene > 1);
    symbols_["btn_citySelect_right"].setVisible(scene < Net_famousNewZel::maxScene);
    // The shadow can appear only on this first call; later ones pass false to fill().
    if (!title_) {
        title_ = make<GameAction>("unit_famousTitle", symbols_["cont_league_unit_famousTitle"]);
        return fill(isFirstVisit);
    }
    // Whoever goes on fast sees the next landscape at once.
    title_->playAction("act_famousTitle_out", [this] { fill(false); });
}

void Logic_famousSceneChange::fill(bool isFirstVisit) {
    const Value &basic = (*record_)["basicData"], &pictures = (*record_)["textureData"];
    const gameui::Symbols& card = title_->symbols();
    showPicture(card["cont_famous_logo_1"], pictures["titleBg"]);
    card.get<Label>("txt_famousTitle_title").setText(basic["name"].text());
    card.get<Label>("txt_famousTitle_txt").setText(basic["story"].text());
    title_->playAction("act_famousTitle_in");
    gameui::UIBase& place = symbols_["cont_mainFamous_npc"];
    // The member is emptied as the figure goes, so changeAct() finds a shadow only if this scene
    // has one.
    if (const auto shadow = std::exchange(shadow_, nullptr)) shadow->remove();
    hidePicture(place);
    if (!isFirstVisit) return showPicture(place, pictures["npc"]);
    shadow_ = make<GameAction>("act_famous_Vyr", place);
    const gameui::Symbols& figures = shadow_->symbols();
    const Value dark = Value::of(
        {{"path", pictures["npc"]["path"]}, {"image", ""}, {"sprite", Value::list({"npc_shadow.png"})}});
    showPicture(figures["cont_famous_Vyr_shadow"], dark);
    showPicture(figures["cont_famous_Vyr_lit"], pictures["npc"]);
    shadow_->repeatAction("act_famous_Vyr_shadow");
}

void Logic_famousSceneChange::changeAct(std::function<void()> done) {
    // With no shadow to leave, `done` is called at once, before this returns.
    if (!shadow_) return done();
    shadow_->playAction("act_famous_Vyr_in", std::move(done));
}

void Logic_famousSceneChange::initBossPop(int line) {
    const Value& words = (*record_)["basicData"]["bossTalk"][line];
    if (!words.isTable()) return hideBossPop();
    // The words are copied here, as speak() may run only after the old bubble has gone out.
    const auto speak = [this, tip = Tip::of(words)] {
        fillTip(bubble_->symbols(), "s9_talkFamousBoss_bg", "txt_talkFamousBoss_content", tip);
        bubble_->playAction("act_talkFamousBoss_in",
                            [this] { bubble_->repeatAction("act_talkFamousBoss_stay"); });
    };
    // First the last words go.
    if (bubble_) return bubble_->playAction("act_talkFamousBoss_out", speak);
    bubble_ = make<GameAction>("unit_talkFamousBoss", symbols_["cont_mainFamous_unit_talkFamousBoss"]);
    speak();
}

void Logic_famousSceneChange::hideBossPop() {
    // Emptying bubble_ at once lets the next line make a bubble of its own while this one is still
    // leaving.
    if (const auto bubble = std::exchange(bubble_, nullptr))
        bubble->playAction("act_talkFamousBoss_out", [bubble = bubble.get()] { bubble->remove(); });
}
