// What the match's menu opens.
#pragma once

#include "game/frame/game_view.h"

#include <memory>
#include <string>
#include <vector>

class TestCircleList;

// Sound, music, and the way out.
class Widget_menuOption : public GameWidget {
  public:
    explicit Widget_menuOption(gameui::UIBase& father);

    Event<> evExitGame;
    void setExitBtnState(bool isEnabled);
};

// Phrases to say, in packs to scroll through.
class Widget_menuTalk : public GameWidget {
  public:
    Widget_menuTalk(gameui::UIBase& father, const std::vector<std::string>& ownedPacks);

    Event<const std::string&> evTalk; // a phrase's id

    // After each phrase, for five seconds.
    void slient();

  private:
    class TalkBtn;

    std::string packAt(int place) const;
    void showPack(int place);
    void setButtons();

    const std::vector<std::string> ownedPacks_;
    std::shared_ptr<TestCircleList> packs_;
    std::vector<std::shared_ptr<TalkBtn>> buttons_;
    bool isOwned_ = false, isSilent_ = false;
    Handle silence_;
};
