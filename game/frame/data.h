// Packaged tables: lists that the program goes by, and template records by their ids.
//
// Each is read once, and all share what was read: nobody writes into it. What is missing is reported once and
// reads as nothing, so whoever shows it shows its defaults.
#pragma once

#include "engine/core/value.h"

#include <string>

// "audio.sound_dialog_bt" is the file data/programData/audio/sound_dialog_bt.scr.
const Value& programData(const std::string& name);

// The base of configuration readers.
class GameConfig {
  public:
    // "global.pushTips.pushTips" is the file data/templateData/global/pushTips/pushTips.scr.
    static const Value& readData(const std::string& name);
    // The record of an 8-digit template id. The server may know things that this build doesn't: they show as
    // a surprise, and are reported.
    static const Value& readDataByID(const std::string& id);
};
