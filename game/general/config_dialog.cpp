/*
 * Reads the texts and sizes of tips and the meaning of server errors from the config tables.
 */
#include "game/general/config_dialog.h"

#include "framework/log/log_manager.h"

Tip Tip::of(const Value& record) {
    // A record without a size gets 480 by 64.
    return {record[1].text(), record[2].number(480), record[3].number(64)};
}

Tip Config_dialog::getPushTipsData(const std::string& id, const std::vector<FormatArg>& values) {
    const Value& record = readData("global.pushTips.pushTips")["pushTips"][id];
    // Reported only: the caller still gets a tip, with empty text and the default size.
    if (!record.isTable()) print(Category::CONFIG, Level::ERROR, "no push tip ", id);
    Tip tip = Tip::of(record);
    if (!values.empty()) tip.text = format(tip.text, values);
    return tip;
}

const Value& Config_dialog::getErrTipsData(const std::string& code) {
    return readData("global.pushTips.serverErrorCodeTips")[code];
}
