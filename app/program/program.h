// The machine that the game runs on: window, fingers, sound, files and log, put together.
#pragma once

#include "engine/core/app.h"
#include "engine/host/host.h"
#include "engine/host/recordinghost.h"
#include "engine/io/files.h"
#include "engine/sound/audio.h"
#include "framework/base/resource_filter.h"
#include "framework/log/log_manager.h"
#include "framework/media/audio_manager.h"
#include "framework/touch/tree.h"

#include <functional>
#include <memory>
#include <string>

// The program makes one before anything of the game. So does a test that plays: offscreen, silent, and with
// a data folder of its own.
class Program {
  public:
    struct Options {
        int width = 1136, height = 640; // of the screen, in pixels
        std::string data = {};          // the writable folder; empty: the player's own
        AudioOutput sound = AudioOutput::card;
        // A phone's own; without them the desktop answers, and the package is a folder.
        std::function<std::unique_ptr<HostBridge>(App&)> bridge = nullptr;
        files::PackageReader package = nullptr;
    };

    explicit Program(const Options& options);
    ~Program();
    Program(const Program&) = delete;
    Program& operator=(const Program&) = delete;

    App app;
    LogManager log;
    RecordingHost bridge; // the desktop's

  private:
    const std::unique_ptr<HostBridge> phones_; // takes its place

    // Before the display, which reads files.
    struct Files {
        explicit Files(const Options& options);
        ~Files();
        ResourceFilter filter;
    } files_;

  public:
    AudioService audio;
    Host host;
    ui::TouchTree touches;
    AudioManager audioManager;
    // Which variant of a file is read. The updates add theirs.
    ResourceFilter& resources = files_.filter;
};
