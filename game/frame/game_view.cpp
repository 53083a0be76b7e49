/*
 * Builds the layouts of scenes and widgets and connects their events. Each constructor hands its
 * finished layout to `built`, which keeps it and adds the sounds that the data lists under the
 * view's key. Listeners are owned by the view, and `release` takes the layout down with it.
 */
#include "game/frame/game_view.h"

#include "engine/host/host.h"
#include "engine/host/native.h"
#include "engine/view/textkeys.h"
#include "framework/log/log_manager.h"
#include "game/base/config.h"
#include "game/frame/audio.h"
#include "game/frame/data.h"
#include "game/frame/director.h"

std::string ccsUri(const std::string& key) {
    const Value& uri = programData("general.CCSList")[key];
    if (!uri.isText()) print(Category::RES, Level::ERROR, "no layout ", key);
    return uri.text();
}

void GameView::built(gameui::Built ui) {
    // Has to come first: the sounds and the log lines below look their events up in `ui_`.
    ui_ = std::move(ui);
    addAutoSound(ui_.selectors);
    if (!config().debugcfg["isUIGM"].truth()) return;
    // Who builds a screen sees what to listen to.
    for (const auto& [name, event] : ui_.selectors.all())
        event->add([line = key_ + ": " + name](const gameui::Press&) {
            print(Category::WIDGET, Level::MARK, line);
        });
}

void GameView::addAutoSound(const gameui::Selectors& selectors) {
    const Table* row = programData(sounds_)[key_].table();
    // A view without a row has no automatic sounds; a field naming an event that the layout lacks
    // is passed over.
    if (!row) return;
    for (const Value::Field& field : row->fields())
        if (gameui::Selector* event = selectors.find(field.key.text()))
            on(*event, [file = field.value.text()](const gameui::Press& press) {
                if (press.tap) GameAudio::playOneSound(file); // not when code turns a switch
            });
}

void GameView::listen(const gameui::Listeners& listeners) {
    for (const Handle& handle : gameui::addListeners(ui_.selectors, listeners)) own(handle);
}

void GameView::release() {
    ui_.remove();
}

GameScene::GameScene(const std::string& key)
    : GameView(GDirector().getRtAgent("scene"), key, "audio.sound_scene_bt") {
    // Must precede `built`, as the layout is made for the width that the screen has then.
    host().setLeastWidth(0); // the last screen may have kept more
    built(gameui::newCCSSceneWithStage2D(rtAgent, GDirector().getStage("scene"), ccsUri(key)));
    keepWidth(1020); // as much as a title bar needs
    // A package that was damaged, or cut short by an update.
    if (symbols().all().empty())
        native::confirm(textkeys::replace("${SCREEN_MISSING}"), textkeys::replace("${LOADING_FAILED_TITLE}"),
                        {textkeys::replace("${OK}")}, [](int) { native::quit(); });
    GameAudio::applySwitches();
    // Without a table for this key, no new music is started here. The second value falls back to
    // 100 when it isn't given.
    if (const Value& music = programData("audio.music_scene_bg")[key]; music.isTable())
        GameAudio::playBgMusic(music[1].text(), music[2].number(100));
}

void GameScene::keepWidth(double width) {
    // Never asks for more than the display has now: 1020 on a display 960 wide becomes 960.
    host().setLeastWidth(std::min(width, display().getContentSize().width));
}

GameWidget::GameWidget(const std::string& key, gameui::UIBase& father)
    : GameView(father.getRtAgent(), key, "audio.sound_widget_bt") {
    built(gameui::newCCSNode(rtAgent, father, ccsUri(key)));
}
