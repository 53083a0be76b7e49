// How somebody plays, as bars.
#pragma once

#include "game/frame/action.h"
#include "game/frame/game_view.h"

#include <array>
#include <functional>
#include <memory>

// The strengths that the chart shows, in its order; the server gives each from 0 to 100.
inline constexpr std::array rolePowerIdx = {
    "breakPraise", "farPraise",   "topSpinPraise", "turningPraise", "backSpinPraise", "hookPraise",
    "stopPraise",  "luckyPraise", "passPraise",    "balkPraise",    "borrowPraise",   "faultPraise"};

// One strength. Bars of even places grow to the other side.
class Widget_playerInfoPower : public GameWidget {
  public:
    Widget_playerInfoPower(gameui::UIBase& father, int place);

    // From one value to the other, of `total`: what is gained or lost stands out.
    void setPowerPro(double from, double to, double total = 100);

  private:
    void setBar(const char* name, double part);
    void draw(double part);

    Handle move_;
};

// A plainer row, without what is gained or lost. All its places grow to the same side.
class Widget_playerPower : public GameWidget {
  public:
    Widget_playerPower(gameui::UIBase& father, int place);

    void setPowerPro(double from, double to, double total = 100);

  private:
    void draw(double part);

    Handle move_;
};

// How many matches of twenty the next chart has.
class Widget_playerInfoVerticalBar : public GameWidget {
  public:
    explicit Widget_playerInfoVerticalBar(gameui::UIBase& father);

    void setBar(double from, double to, double total = 20, std::function<void()> over = nullptr);

  private:
    void draw(double value, double total);

    const std::shared_ptr<GameAction> full_;
    Handle move_;
};
