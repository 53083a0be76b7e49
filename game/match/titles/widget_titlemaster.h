// The master in the title bar, in the opponent's place: where the player is on the road, the way to the ideal shot, and
// what he has to say.
#pragma once

#include "game/frame/game_view.h"

#include <functional>
#include <memory>
#include <string>

class Widget_talkEnemy;

class Widget_titleMaster : public GameWidget {
  public:
    // Where there is no level, he only speaks.
    explicit Widget_titleMaster(gameui::UIBase& father, const std::string& city = {},
                                const std::string& level = {});

    Event<> evMasterHit; // the ideal shot is asked for

    // Whoever owns the level's film already isn't offered it here.
    void isShowMasterHit(bool isOwned);

    // {text, width, height}, as phrases have it. New words take the place of the old ones, and of their callback.
    void talkShow(const Value& tips, double seconds = 4, std::function<void()> over = nullptr);
    void talkRemove();
    // From now on his words cover the bar beside him, and nothing below.
    void speakAside();

  private:
    std::shared_ptr<Widget_talkEnemy> bubble_;
    bool isAside_ = false;
};
