// Phrases across the table: each is heard, and read in a bubble as long.
#pragma once

#include "engine/core/removable.h"
#include "engine/core/value.h"
#include "game/frame/audio.h"

#include <deque>
#include <functional>
#include <memory>

class Widget_titleBg;

class TableTalk : public Removable {
  public:
    // `hold` gives what keeps the result away while somebody speaks.
    using Hold = std::function<std::shared_ptr<void>()>;
    TableTalk(Widget_titleBg& titles, Hold hold) : titles_(titles), hold_(std::move(hold)) {}

    // Phrases are the `basicData` of their records. The player's own cuts the one before; the other player's
    // wait for one another.
    void playerTalk(const Value& phrase);
    void enemyTalk(const Value& phrase);

  private:
    void next();
    void holdFor(double seconds);

    Widget_titleBg& titles_;
    Hold hold_;
    OnceSound own_, other_;
    std::deque<Value> talkList_;
    Handle speaking_;
};
