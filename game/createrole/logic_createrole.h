// Role creation: from the first word of the host to the first tutorial. Who has been asked for a name
// already, and still has none, gets the first cue.
#pragma once

#include "game/createrole/scene_createrole.h"
#include "game/frame/audio.h"
#include "game/frame/logic.h"

#include <memory>
#include <string>

class Logic_createRole : public Logic {
  public:
    void start(const Args& args) override;

  private:
    void confirm(const std::string& nickname);
    void refuse(const std::string& code, const char* mark);
    void accepted();
    void showCues();
    void offerVoices();
    CuePtr cue() const;
    void browse(int step);
    void talk();
    void takeCue();
    void takeParts();
    void leave();

    std::shared_ptr<Scene_createrole> scene_;
    std::string refused_; // the last verdict: it is seen until the name deserves another
    int shown_ = 1;       // which of the first cues
    std::string pack_;    // who talks: the host, or the voice of a city
    int said_ = 0;        // the last phrase
    OnceSound voice_;
};
