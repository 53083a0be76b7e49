/*
 * Holds one shared record for each cue: the constructor lists those of the configuration, and
 * owned cues from the server are copied over the records with the same ids, so pointers handed out
 * earlier stay current. Changes are sent first and written to the record when the reply is there;
 * for cueUpgrade the record is ahead instead, and a refusal loads cues and totals again.
 * checkCueBoxState only reads the current cue and fires an event.
 */
#include "game/session/net_newcue.h"

#include "game/rules/first_cue.h"
#include "game/rules/guides.h"
#include "game/session/booked.h"
#include "game/session/config_reward.h"
#include "game/session/net_newequip.h"
#include "game/session/user_info.h"

#include <algorithm>

Net_newCue::Net_newCue() {
    const Value& ids = Config_newCue::getCueIDList();
    for (int i = 1; i <= ids.size(); ++i) cueList_.push_back(Config_newCue::getCueByID(ids[i][1].text()));
}

void Net_newCue::updateMyCues(Callback callback) {
    sendRequest(
        [this, callback = std::move(callback)](const Value& error, const Value& reply) {
            keepOwned(reply["data"]["ownedCues"]);
            if (callback) callback(error, {});
        },
        "cue.getOwnedCues");
}

void Net_newCue::keepOwned(const Value& cues) {
    // This merges: a cue that the reply doesn't name keeps its record and its isOwned.
    for (int i = 1; i <= cues.size(); ++i) keep(Config_newCue::getCueByObj(cues[i]));
    reSortCueList();
}

void Net_newCue::keep(const CuePtr& cue) {
    if (!cue) return;
    // Set on the new record before the copy, which would otherwise overwrite the flag in the known
    // one.
    cue->isOwned = true;
    // Screens hold the record, so it is the same one afterwards.
    if (const CuePtr known = getCueByID(cue->id))
        *known = *cue;
    else
        cueList_.push_back(cue);
}

CuePtr Net_newCue::getCueByID(const std::string& id) const {
    for (const CuePtr& cue : cueList_)
        if (cue->id == id) return cue;
    return nullptr;
}

CuePtr Net_newCue::buildOneCue(const Value& cue) {
    const CuePtr built = Config_newCue::getCueByObj(cue);
    return built ? built : Config_newCue::getCueByID(firstCue);
}

// All ids have eight digits, so they follow one another as texts.
void Net_newCue::reSortCueList() {
    std::sort(cueList_.begin(), cueList_.end(), [](const CuePtr& a, const CuePtr& b) {
        // The order is not kept up by itself: keepOwned sorts, while buyCue and advance leave the
        // list as it stands until reSortCueList is called.
        const Cue::Status first = a->status(), second = b->status();
        return first != second ? first < second : a->id < b->id;
    });
}

void Net_newCue::reload(const Value& error, const Callback& callback) {
    // One after the other, so the callback runs once both have answered. Their own errors are
    // dropped; the caller gets the one that caused the reload.
    updateMyCues([callback, error](const Value&, const Value&) {
        userInfo().getInfo([callback, error](const Value&, const Value&) {
            if (callback) callback(error, {});
        });
    });
}

void Net_newCue::cueUpgrade(const std::string& cueId, int exp, Callback callback) {
    sendRequest(booked([this, callback = std::move(callback)](const Value& error, const Value& data) {
                    if (error.truth()) return reload(error, callback);
                    if (callback) callback({}, data);
                }),
                "cue.cueLevelUp", Value::of({{"cueID", cueId}, {"exp", exp}}));
}

void Net_newCue::advance(const std::string& cueId, Callback callback) {
    sendRequest(
        booked(std::move(callback), [this](const Value& data) { keep(Config_newCue::getCueByObj(data)); }),
        "cue.advance", Value::of({{"cueID", cueId}}));
}

void Net_newCue::cueTecPortion(const std::string& cueId, const CuePoints& portion, Callback callback) {
    const Value points = Value::of();
    // Zeros are not sent, while the record later takes the whole portion: 3 points on one property
    // and 0 elsewhere send a single key.
    for (const CueProperty key : Config_newCue::getDebugPropertyIdx())
        if (portion[key] != 0) points.set(cuePropertyKeys[static_cast<size_t>(key)], portion[key]);
    sendRequest(booked(std::move(callback),
                       [this, cueId, portion](const Value&) {
                           if (const CuePtr cue = getCueByID(cueId)) cue->tecPortion = portion;
                       }),
                "cue.tecPortion", Value::of({{"cueID", cueId}, {"tecPortion", points}}));
}

void Net_newCue::wearEquip(int position, const std::string& cueId, const EquipPtr& equip, Callback callback) {
    sendRequest(
        [this, position, cueId, equip, callback = std::move(callback)](const Value& error,
                                                                       const Value& reply) {
            if (const CuePtr cue = getCueByID(cueId); cue && !error.truth()) {
                Net_newEquip& pieces = net<Net_newEquip>();
                // Positions count from 1, slots from 0; at() throws for a position outside the
                // array.
                CueSlot& slot = cue->equips.at(static_cast<size_t>(position) - 1);
                // The old piece is freed before the slot is overwritten, as its index is lost
                // then. Freeing first also leaves the piece worn when the same one is put on
                // again.
                pieces.setEquipState(slot.index, false);
                slot = {equip->index, nullptr};
                pieces.setEquipState(equip->index, true);
                cue->tecPortion = {};
            }
            if (callback) callback(error, reply);
        },
        "equip.wearEquip", Value::of({{"cueId", cueId}, {"position", position}, {"index", equip->index}}));
}

void Net_newCue::buyCue(const std::string& shopId, Callback callback) {
    sendRequest(booked(std::move(callback),
                       [this](const Value& data) {
                           if (const CuePtr cue = getCueByID(data["reward"][1]["itemID"].text()))
                               cue->isOwned = true;
                       }),
                "shop.buyShopID", Value::of({{"shopId", shopId}}));
}

void Net_newCue::rewardCue(const std::string& cueId, const std::string& flag, Callback callback) {
    sendRequest(booked(std::move(callback), [this](const Value& data) { keepOwned(data["ownedCues"]); }),
                "shop.giftCue", Value::of({{"cueID", cueId}, {"flag", flag}}));
}

void Net_newCue::getCueGainReward(const std::string& type, const std::string& levelId, Callback callback) {
    const auto earned = [callback = std::move(callback)](const Value& error, const Value& data) {
        // The caller gets a new list with just the entries that have an amount: nums of 100, 0 and
        // 5 give two entries.
        const Value entries = Value::of(), &all = data["reward"];
        for (int i = 1; i <= all.size(); ++i)
            if (all[i]["num"].number() != 0) entries.add(all[i]);
        if (callback) callback(error, entries);
    };
    sendRequest(booked(earned), "cue.rewardCueGainFunc",
                Value::of({{"rewardType", type}, {"levelID", levelId}}));
}

void Net_newCue::checkCueBoxState() {
    const CuePtr cue = getCueByID(userInfo().getCurCue());
    if (!cue) return;
    const bool knowsLevels = userInfo().getIsGuideEnd(guides::levelCue),
               knowsParts = userInfo().getIsGuideEnd(guides::fitParts);
    // While the lesson about parts is still to come this starts as true, so the loop asks about no
    // position and the branch below doesn't depend on the pieces owned.
    bool canEquip = !knowsParts;
    for (int position = 1; position <= 6 && !canEquip; ++position) canEquip = cue->isCanEquip(position);
    const char* state = nullptr;
    // Levelling goes first, then parts, then advancing. With both lessons still to come and no
    // level to gain, state stays null and nothing is told, even if the cue could advance.
    if (cue->isCanLv())
        state = !knowsLevels ? guides::levelCue : !knowsParts ? guides::fitParts : guides::levelAgain;
    else if (canEquip)
        state = knowsLevels ? guides::fitParts : nullptr;
    else if (cue->isCanAdvance())
        state = guides::advanceCue;
    if (state) evCueBoxNewState(state);
}
