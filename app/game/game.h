// The game on its machine: every feature's modules, the texts, the launcher.
#pragma once

#include "app/game/keys.h"
#include "app/program/program.h"
#include "game/base/strings.h"
#include "game/entry/entry.h"
#include "game/launcher/entry.h"
#include "game/launcher/prelauncher.h"

#include <memory>

ModuleList gameModules();

// Made after the program's machine, by main or by a test that plays.
class Game {
  public:
    static constexpr int chooses = -1;
    // Plays on that server, by its place in the list from 1; 0 is the one of the settings, `chooses` asks the
    // player.
    explicit Game(int server = 0);
    ~Game();
    Game(const Game&) = delete;
    Game& operator=(const Game&) = delete;

  private:
    void launch(const MakeLogin& login = nullptr);
    void leave();
    void startAnew(const MakeLogin& login = nullptr); // for another player, or for the same one by that login

    const int server_;
    Strings strings_;
    Keys keys_;
    Removable life_; // of what may answer late
    std::unique_ptr<Prelauncher> prelauncher_;
    std::unique_ptr<LauncherEntry> launcher_;
    std::unique_ptr<GameEntry> entry_; // from the login on
};
