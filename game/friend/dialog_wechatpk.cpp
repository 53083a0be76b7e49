/*
 * Opens a room or enters one by its number. Net_wechatBattle sends the requests; the dialog leads
 * the owner to the waiting table with the new number, and the guest through the number box to a
 * meeting with whoever waits there. Both ways share isAsking_, so neither can start while the
 * other awaits its answer.
 */
#include "game/friend/dialog_wechatpk.h"

#include "engine/core/number.h"
#include "game/general/message_dialogs.h"
#include "game/session/net_friend.h"

// Turns the reply's value into text, so that callers handle the number only as digits.
static GameNet::Callback numberTo(Net_wechatBattle::Number callback) {
    return [callback = std::move(callback)](const Value& error, const Value& reply) {
        callback(error, written(reply["value"]));
    };
}

void Net_wechatBattle::createRoom(Number callback) {
    sendRequest(numberTo(std::move(callback)), "room.createRoom");
}

// Sends what createRoom sends, but by sendQuietly.
void Net_wechatBattle::keepRoom(Number callback) {
    sendQuietly(numberTo(std::move(callback)), "room.createRoom");
}

void Net_wechatBattle::deleteRoom(const std::string& number, Callback callback) {
    sendQuietly(std::move(callback), "room.deleteRoom", Value::of({{"roomId", number}}));
}

void Net_wechatBattle::enterRoom(const std::string& number, Callback callback) {
    sendRequest(std::move(callback), "room.friendEnterRoom", Value::of({{"roomId", number}}));
}

Dialog_wechatPK::Dialog_wechatPK() : GameDialog("pop_wechatPK", {"pop_wechatPK_in", "pop_wechatPK_out"}) {
    listen({{"btn_wechatPK_crate_evTapped", [this] { create(); }},
            {"btn_wechatPK_join_evTapped", [this] { askNumber(); }},
            {"btn_wechatPK_close_evTapped", [this] { dialogHide(); }}});
}

void Dialog_wechatPK::create() {
    if (std::exchange(isAsking_, true)) return;
    net<Net_wechatBattle>().createRoom(bound([this](const Value& error, const std::string& number) {
        isAsking_ = false;
        if (!error.truth()) leaveThroughLoading("wechatBattleReady", {number});
    }));
}

void Dialog_wechatPK::askNumber() {
    const auto box = openDialog<Dialog_frameInput>(Config_dialog::getInputDialogData("302002"));
    on(box->evClose, [this, box = box.get()](bool confirmed, const std::string& number) {
        if (confirmed) join(number, *box);
    });
}

// The box stays until both sit at the table: another number may be typed.
void Dialog_wechatPK::join(const std::string& number, Dialog_frameInput& box) {
    // The empty text needs its own test, since the search finds nothing wrong in it. 12a4 fails at
    // the letter, and the box shows its error.
    if (number.empty() || number.find_first_not_of("0123456789") != number.npos) return box.showErrorTips();
    box.hideErrorTips();
    if (std::exchange(isAsking_, true)) return;
    net<Net_wechatBattle>().enterRoom(number, bound([this](const Value& error, const Value& reply) {
                                          // Clears isAsking_ for both steps, entering and meeting.
                                          // Until one of them fails the flag stays set, so a
                                          // second number can't be sent during the meeting.
                                          auto failed = bound([this](const Value&) { isAsking_ = false; });
                                          if (error.truth()) return failed(error);
                                          net<Net_friend>().meet(reply["uid"].text(), failed);
                                      }));
}
