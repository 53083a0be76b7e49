#include "game/session/net_newcue.h"

#include <algorithm>

Net_newCue::Net_newCue() {
    const Value& ids = Config_newCue::getCueIDList();
    for (int i = 1; i <= ids.size(); ++i) cueList_.push_back(Config_newCue::getCueByID(ids[i][1].text()));
}

void Net_newCue::updateMyCues(Callback callback) {
    sendRequest(
        [this, callback = std::move(callback)](const Value& error, const Value& reply) {
            const Value& owned = reply["data"]["ownedCues"];
            for (int i = 1; i <= owned.size(); ++i) keep(Config_newCue::getCueByObj(owned[i]));
            reSortCueList();
            if (callback) callback(error, {});
        },
        "cue.getOwnedCues");
}

void Net_newCue::keep(const CuePtr& cue) {
    if (!cue) return;
    cue->isOwned = true;
    const auto known =
        std::find_if(cueList_.begin(), cueList_.end(), [&](const CuePtr& one) { return one->id == cue->id; });
    if (known == cueList_.end())
        cueList_.push_back(cue);
    else
        *known = cue;
}

CuePtr Net_newCue::getCueByID(const std::string& id) const {
    for (const CuePtr& cue : cueList_)
        if (cue->id == id) return cue;
    return nullptr;
}

// All ids have eight digits, so they follow one another as texts.
void Net_newCue::reSortCueList() {
    std::sort(cueList_.begin(), cueList_.end(), [](const CuePtr& a, const CuePtr& b) {
        const Cue::Status first = a->status(), second = b->status();
        return first != second ? first < second : a->id < b->id;
    });
}
