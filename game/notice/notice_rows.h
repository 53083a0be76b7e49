// What the board of events and notices is made of.
#pragma once

#include "game/frame/game_view.h"
#include "game/session/net_activity.h"

#include <memory>
#include <string>

class Action_newTips;

// An entry of the list on the left. The icon is a file, which may be missing.
class Widget_notice : public GameWidget {
  public:
    Widget_notice(gameui::UIBase& father, const std::string& name, const std::string& folder,
                  const std::string& icon);
    Widget_notice(gameui::UIBase& father, const activityData& activity);

    void addRedPointAct(bool isNew);
    gameui::Switch& getSwitch() const { return get<gameui::Switch>("ckb_notice"); }

  private:
    std::shared_ptr<Action_newTips> redPoint_;
};

// A picture, as wide as the page at most. Without its file it takes no room.
class Widget_imageNode : public GameWidget {
  public:
    Widget_imageNode(gameui::UIBase& father, const std::string& folder, const std::string& picture);
};

class Widget_textNode : public GameWidget {
  public:
    enum Kind { title, text };
    // `size` of the letters; 0: the layout's.
    Widget_textNode(gameui::UIBase& father, const std::string& words, Kind kind, double size = 0);
};

class Widget_noticeLine : public GameWidget {
  public:
    explicit Widget_noticeLine(gameui::UIBase& father) : GameWidget("slt_noticeLine", father) {}
};
