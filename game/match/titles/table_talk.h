// Phrases across the table: each is heard, and read in a bubble as long.
#pragma once

#include "engine/core/removable.h"
#include "engine/core/value.h"
#include "game/frame/audio.h"

#include <deque>

class Widget_titleBg;

class TableTalk : public Removable {
  public:
    explicit TableTalk(Widget_titleBg& titles) : titles_(titles) {}

    // Phrases are the `basicData` of their records. The player's own cuts the one before; the other player's
    // wait for one another.
    void playerTalk(const Value& phrase);
    void enemyTalk(const Value& phrase);

  private:
    void next();

    Widget_titleBg& titles_;
    OnceSound own_, other_;
    std::deque<Value> talkList_;
    Handle speaking_;
};
