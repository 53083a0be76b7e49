// What can be said at the table, and by the host: packs of phrases, each with its voice.
#pragma once

#include "game/frame/data.h"

#include <string>

class Config_talk : public GameConfig {
  public:
    // Rows that begin with a pack's id: those that a new player can listen to.
    static const Value& getInitialTalkPackIDList() { return readData("global.idIndex.initialTalkPack"); }
    // `talkData` lists the ids of its phrases.
    static const Value& getTalkPackData(const std::string& id) { return readData("talkPack.talkPack_" + id); }
    // A phrase: its words in `tips`, its voice in `sound`.
    static const Value& getSoundData(const std::string& id) { return readData("talk.talk_" + id); }
};
