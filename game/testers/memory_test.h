// What the running game takes, how fast it draws and what it is made of, in a corner of the screen. Key M shows and
// hides it.
#pragma once

#include "engine/view/node.h"
#include "framework/media/memory.h"
#include "game/frame/game_object.h"

#include <array>
#include <memory>

class Text;

class MemoryTest : public GameObject {
  public:
    MemoryTest();

    void toggle(); // shows it above whatever is there by now

  private:
    enum Row : size_t { totalUsed, code, audio, texture, frames, appVersion, server, pool, res, build, rows };
    void set(Row row, const std::string& text);
    void showResources();
    void updateDatas(double time, double delta);

    Memory memory_;
    NodePtr node_;
    std::array<std::shared_ptr<Text>, rows> values_;
    double next_ = 0.1; // when the slower rows are due
    int passed_ = 0;    // frames since the log was told of them
    double told_ = 0;   // when that was
};
