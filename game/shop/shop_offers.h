// Offers that change: a few for everybody, and six that each player draws anew. No tab leads to these pages yet.
#pragma once

#include "game/frame/game_object.h"
#include "game/frame/game_view.h"

#include <map>
#include <memory>

class GameAction;
class ShopOffer;

class ShopOffers : public GameObject {
  public:
    enum Page { none, hotSale, timeLimit };

    explicit ShopOffers(const gameui::Symbols& symbols);

    // Asks for what it shows.
    void open(Page page);
    // The offer of the player's at that place has been bought.
    void bought(int place);

    // The goods, and their place among the player's own; 0 among those for everybody.
    Event<const Value&, int> evBuy;

  private:
    void showHotSale(const Value& ids);
    void showOwn(const Value& offers);
    void askRefresh();
    std::shared_ptr<ShopOffer> offer(const char* kind, gameui::UIBase& father, const Value& goods, int place);

    const gameui::Symbols& symbols_;
    Page page_ = none; // the open one
    std::map<int, std::shared_ptr<ShopOffer>> own_; // by their places
    std::shared_ptr<GameAction> free_;              // while new ones cost nothing
    int refreshTimes_ = 0;                          // that they still do
    bool isAsking_ = false;
};
