/*
 * Holds the backpack twice: list_ for the order and byIndex_ for lookup, both pointing to the same
 * shared Prop, so a count changed through one shows in the other. getPropses rebuilds both from
 * the server; afterwards obtainProps and removeAnyPropsByIdx keep them in step. Requests that use
 * something up go through use, which books the reply. The marks for new stacks live apart in
 * newProps_, by stack number, so a refetch that replaces the Prop objects doesn't touch them.
 */
#include "game/session/net_props.h"

#include "framework/log/log_manager.h"
#include "game/frame/by_key.h"
#include "game/frame/pictures.h"
#include "game/rules/cue_state.h"
#include "game/session/booked.h"
#include "game/session/user_info.h"

#include <algorithm>

bool Prop::isNew() const {
    return net<Net_props>().newMarks().isNew(index);
}

void Prop::setIsNew(bool isNew) const {
    // A prop with no stack number, such as one made only for showing, has nothing to hang a mark
    // on.
    if (index) net<Net_props>().newMarks().setIsNew(index, isNew);
}

void Prop::createIcon(gameui::UIBase& in) const {
    showPicture(in, textureData()["icon"]);
}

void Prop::createIconBg(gameui::UIBase& in) const {
    showPicture(in, textureData()["iconBg"]);
}

PropPtr Net_props::getPropByObj(const Value& obj) {
    const auto prop = std::make_shared<Prop>();
    prop->index = equipIndex(obj["index"]);
    prop->id = obj["itemID"].text();
    prop->indexType = obj["indexType"].text();
    // A count of zero or less becomes 1.
    prop->num = std::max(1, obj["num"].whole(1));
    prop->prepaiedcardId = obj["prepaiedcardId"];
    return prop;
}

void Net_props::getPropses(Callback callback) {
    sendRequest(
        [this, callback = std::move(callback)](const Value& error, const Value& reply) {
            if (!error.truth()) {
                // Cleared only once a good reply is here: an error leaves the old backpack, while
                // a good reply without a list empties it.
                list_.clear();
                byIndex_.clear();
                if (const Table* props = reply["data"]["propsBackPack"].table())
                    for (const Value& obj : props->list()) put(getPropByObj(obj));
            }
            if (callback) callback(error, {});
        },
        "props.getPropsBackPack");
}

void Net_props::sendToPhone(const PropPtr& credit, const std::string& number, Callback done) {
    // The kind decides both the command and the extra argument: an "item" is told by its card id,
    // anything else by its indexType.
    const bool isPhoneCard = credit->indexType == "item";
    const Value args = Value::of({{"index", credit->index}, {"phoneNumber", number}});
    if (isPhoneCard)
        args.set("prepaiedcardId", credit->prepaiedcardId);
    else
        args.set("indexType", credit->indexType);
    use(isPhoneCard ? "props.usePropsPrepaiedCard" : "props.useProps", args,
        [isPhoneCard, done = std::move(done)](const Value& error, const Value& data) {
            // Called before the tip opens, so the tip comes after whatever the caller does to the
            // screens.
            if (done) done(error, data);
            if (!error.truth()) openDialog("Dialog_pushTips", {isPhoneCard ? "102015" : "102022"});
        });
}

void Net_props::use(const char* cmd, const Value& args, Callback callback) {
    sendRequest(booked(std::move(callback),
                       [this](const Value& data) {
                           // The number comes from the reply, not from args, because a request
                           // with index 0 leaves the choice of stack to the server.
                           removePropsByIdx(equipIndex(data["propsIndex"]));
                           if (data["nickname"].isText()) userInfo().set("nickname", data["nickname"]);
                           // After the removal, so that listeners hear false when the last new
                           // stack has just gone.
                           updataBackPackStatus();
                       }),
                cmd, args);
}

void Net_props::put(const PropPtr& prop) {
    // If a number comes twice, the first stack stays and the second is dropped from both
    // containers.
    const auto [known, fresh] = byIndex_.try_emplace(prop->index, prop);
    if (fresh) list_.push_back(prop);
}

// The first unit is the one that the server has told with the stack.
void Net_props::obtainProps(const Value& obj, int count) {
    const int64_t index = equipIndex(obj["index"]);
    if (!index) return print(Category::CONFIG, Level::ERROR, "a prop without a number is left out: ", obj);
    count = std::max(1, count);
    if (const auto known = byIndex_.find(index); known != byIndex_.end()) {
        known->second->num += count;
    } else {
        put(getPropByObj(obj));
        // The number was unknown, so put has just appended this stack and back() is it. Told with
        // num 1 and a count of 3, it ends at 1 + 2 = 3.
        list_.back()->num += count - 1;
    }
    newProps_.setIsNew(index, true);
    evBackPackStatus(true);
}

void Net_props::removeAnyPropsByIdx(int64_t index, int count) {
    const auto known = byIndex_.find(index);
    if (known == byIndex_.end()) return;
    // Taking 2 from 5 leaves 3; taking 2 from 2, or from fewer, removes the whole stack.
    if (known->second->num > count) {
        known->second->num -= count;
        return;
    }
    // The list goes first, since known is no longer valid once the map entry is erased.
    std::erase(list_, known->second);
    byIndex_.erase(known);
}

int Net_props::getPropsCount(std::string_view indexType) const {
    int count = 0;
    for (const PropPtr& prop : list_)
        if (prop->indexType == indexType) count += prop->num;
    return count;
}

bool Net_props::getBackPackStatus() const {
    return std::any_of(list_.begin(), list_.end(), [](const PropPtr& prop) { return prop->isNew(); });
}
