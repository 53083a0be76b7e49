// What scenes, dialogs and widgets have in common: a layout, its widgets by name, its buttons' sounds.
#pragma once

#include "framework/gameui/gameui.h"
#include "framework/gameui/widgets.h"
#include "game/frame/game_object.h"

#include <string>

// The URI of the layout file of a UI key. The build lists the files; a key that it lacks is reported.
std::string ccsUri(const std::string& key);

class GameView : public GameObject {
  public:
    void show() { rootNode().show(); }
    void hide() { rootNode().hide(); }
    void setPosition(double x, double y) { rootNode().setPosition(x, y); }
    Point getPosition() const { return rootNode().getPosition(); }
    void setScale(double both) { rootNode().setScale(both); }

    // Of this view alone; all others go on taking touches.
    void lockUI() { rootNode().uiNode().disable(); }
    void unlockUI() { rootNode().uiNode().enable(); }

    gameui::UIBase& rootNode() const { return *ui_.root; }
    const gameui::Symbols& symbols() const { return ui_.symbols; }

  protected:
    // `sounds` names the list with the sounds of the view's buttons.
    GameView(const Agent& parent, std::string key, const char* sounds)
        : GameObject(parent), key_(std::move(key)), sounds_(sounds) {}
    void built(gameui::Built ui);

    template <class Widget = gameui::UIBase> Widget& get(std::string_view name) const {
        return ui_.symbols.get<Widget>(name);
    }

    // listen({{"btn_ok_evTapped", [this] { close(); }}}); falls silent with the view.
    void listen(const gameui::Listeners& listeners);

    // For the events of a layout that was built later into this one.
    void addAutoSound(const gameui::Selectors& selectors);

    void release() override;

    const std::string key_;

  private:
    const char* sounds_;
    gameui::Built ui_;
};

// A whole screen, on the layer "scene". Its music begins.
class GameScene : public GameView {
  protected:
    explicit GameScene(const std::string& key);
    // It is laid out for the screen as it is now. On a phone that is unfolded meanwhile it gets smaller rather than
    // narrower than this; 1300 is enough for any layout (gameui::shapeOfScreen).
    void keepWidth(double width);
};

// A part of a screen, in a widget of its owner: make<Widget_itemTips>(get("cont_tips"), record). `item_space`
// is the room that it takes in lists.
class GameWidget : public GameView {
  public:
    Size getSize() const { return get("item_space").getSize(); }
    void setSize(double width, double height) { get("item_space").setSize(width, height); }

  protected:
    GameWidget(const std::string& key, gameui::UIBase& father);
};
