/*
 * Asks for a phone number in an input box that stays open until the text passes the check or the
 * player cancels. A wrong text only brings up the error line.
 */
#include "game/general/phone_number.h"

#include "game/general/message_dialogs.h"

#include <string_view>

namespace {
// "1", one of 3, 4, 5, 7 and 8, and nine more digits.
bool isPhoneNumber(std::string_view text) {
    constexpr std::string_view seconds = "34578";
    // The length comes first, so that text[0] and text[1] are there to be read.
    return text.size() == 11 && text[0] == '1' && seconds.find(text[1]) != seconds.npos &&
           text.find_first_not_of("0123456789") == text.npos;
}
} // namespace

void askPhoneNumber(const std::string& frame, std::function<void(const std::string& number)> typed) {
    const auto box = openDialog<Dialog_frameInput>(Config_dialog::getInputDialogData(frame), true);
    box->evClose.add([typed = std::move(typed), box = box.get()](bool isSure, const std::string& number) {
        if (!isSure) return;
        if (!isPhoneNumber(number)) return box->showErrorTips();
        // The number goes out through dialogHide's callback, so only an accepted one closes the
        // box.
        box->dialogHide([typed, number] { typed(number); });
    });
}
