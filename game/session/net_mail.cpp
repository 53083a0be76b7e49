/*
 * Keeps the last mail list that the server gave and claims rewards by mail id; a claim takes its
 * mail out of the kept list only if that mail is flagged as deleted.
 */
#include "game/session/net_mail.h"

#include "game/session/auto_msg.h"
#include "game/session/booked.h"

#include <algorithm>

void Net_mail::updateMailList(
    std::function<void(const Value& error, const std::vector<Value>& mails)> callback) {
    sendRequest(
        [this, callback = std::move(callback)](const Value& error, const Value& reply) {
            if (!error.truth()) {
                mails_.clear();
                if (const Table* list = reply["data"]["mailList"].table()) {
                    // The table's list part comes first, then the values under its other keys, so
                    // mails outside the list are kept, too.
                    mails_ = list->list();
                    for (const Value::Field& one : list->fields()) mails_.push_back(one.value);
                }
                net<Logic_autoMsg>().refreshMailNums(getTotalMailNums());
            }
            // After an error these are still the mails of the last good reply.
            if (callback) callback(error, mails_);
        },
        "mail.getMailList");
}

void Net_mail::getMailReward(const Value& id, Callback callback) {
    // A call dropped here never gets its callback.
    if (std::exchange(isClaiming_, true)) return;
    const auto claimed = [this, callback = std::move(callback)](const Value& error, const Value& data) {
        // Reset before the callback, which may then claim the next mail at once.
        isClaiming_ = false;
        if (callback) callback(error, data);
    };
    sendRequest(booked(claimed,
                       [this, id](const Value&) {
                           const auto mail =
                               std::find_if(mails_.begin(), mails_.end(), [&](const Value& one) {
                                   return one["id"] == id && one["del"].truth();
                               });
                           if (mail != mails_.end()) mails_.erase(mail);
                       }),
                "mail.rewardMail", Value::of({{"id", id}}));
}
