// The program's own things, put together from the ground up.
#pragma once

#include "engine/host/host.h"
#include "engine/host/recordinghost.h"
#include "engine/sound/audio.h"
#include "framework/log/log_manager.h"
#include "framework/media/audio_manager.h"
#include "framework/touch/tree.h"
#include "game/base/resources.h"
#include "game/launcher/launcher.h"

// Lives between the host's making and its end.
class Game {
  public:
    // The server by its place in the list, from 1.
    Game(App& app, Host& host, int server);
    ~Game();
    Game(const Game&) = delete;
    Game& operator=(const Game&) = delete;

  private:
    void enter();

    LogManager log_;
    RecordingHost bridge_;
    AudioService audio_;
    AudioManager audioManager_;
    ui::TouchTree touches_;
    Resources resources_;
    std::vector<Handle> listeners_;
    std::unique_ptr<Launcher> launcher_;
};
