// What can be said at the table, and by the host: packs of phrases, each with its voice.
#pragma once

#include "game/frame/data.h"

#include <string>

class Config_talk : public GameConfig {
  public:
    // Rows that begin with a pack's id: those that a new player can listen to.
    static const Value& getInitialTalkPackIDList() { return readData("global.idIndex.initialTalkPack"); }
    // Rows that begin with a pack's id: all of them, in the order in which they are offered.
    static const Value& getTalkPackIDList() { return readData("global.idIndex.talkPack"); }
    // Its place among them; the first one's when it isn't there.
    static int getTalkPackIdx(const std::string& id) {
        const Value& packs = getTalkPackIDList();
        for (int place = packs.size(); place > 1; --place)
            if (packs[place][1].text() == id) return place;
        return 1;
    }
    // `talkData` lists the ids of its phrases.
    static const Value& getTalkPackData(const std::string& id) { return readData("talkPack.talkPack_" + id); }
    // A phrase: its words in `tips`, its voice in `sound`.
    static const Value& getSoundData(const std::string& id) { return readData("talk.talk_" + id); }
};
