// The game on its machine: every feature's modules, the texts, the launcher.
#pragma once

#include "app/program/program.h"
#include "game/base/strings.h"
#include "game/entry/entry.h"
#include "game/launcher/launcher.h"

#include <memory>

ModuleList gameModules();

// Made after the program's machine, by main or by a test that plays.
class Game {
  public:
    // Plays on that server, by its place in the list from 1; 0 is the one of the settings.
    explicit Game(int server = 0);
    ~Game();
    Game(const Game&) = delete;
    Game& operator=(const Game&) = delete;

  private:
    Strings strings_;
    std::unique_ptr<Launcher> launcher_;
    std::unique_ptr<GameEntry> entry_; // from the login on
};
