// The texts and pictures of all message boxes, by their six-digit ids.
#pragma once

#include "engine/view/textkeys.h"
#include "game/frame/data.h"

#include <string>
#include <vector>

// A toast or a tooltip: its text, as it will be shown, and the size of its frame.
struct Tip {
    std::string text;
    double width = 0, height = 0;

    static Tip of(const Value& record); // text, width, height
};

// A record that is missing reads as an empty one, and is reported.
class Config_dialog : public GameConfig {
  public:
    // With values for the marks in its text.
    static Tip getPushTipsData(const std::string& id, const std::vector<FormatArg>& values = {});
    // What an error of the server means: a toast's record, or {indexType, id}. Nothing for an unknown one.
    static const Value& getErrTipsData(const std::string& code);
    static const Value& getFrameDialogData(const std::string& id) {
        return readData("global.frameIcon.frameIcon_" + id);
    }
    static const Value& getSingleDialogData(const std::string& id) {
        return readData("global.singleFrame.singleFrame_" + id);
    }
    static const Value& getInputDialogData(const std::string& id) {
        return readData("global.frameInput.frameInput_" + id);
    }
    // A word of a title, by its id, in the player's language; an empty text for what is none.
    static std::string getTitleNameText(const std::string& id) {
        return textkeys::replace(readData("global.titleRule")["titleRule"][id].text());
    }
    // The tutorial's hints, by an 8-digit id.
    static const Value& getSkipHintData(const std::string& id) { return readDataByID(id); }
    // What a currency is called in a price, by its key.
    static const std::string& getContentIdx(const std::string& currency) {
        return readData("global.keyIndex.contentIndex")[currency].text();
    }
};
