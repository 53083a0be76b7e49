// The backpack of props: gift boxes, cards, tickets, keys.
#pragma once

#include "game/frame/data.h"
#include "game/frame/game_net.h"
#include "game/session/new_marks.h"

#include <memory>
#include <unordered_map>
#include <vector>

namespace gameui {
class UIBase;
}

// A stack of the same prop.
struct Prop {
    int64_t index = 0;     // the server's number of the stack
    std::string id;        // of its template
    std::string indexType; // its kind, such as "giftBox" or "renameCard"
    int num = 1;
    Value prepaiedcardId; // of a phone card, to send when it is used

    const Value& basicData() const { return GameConfig::readDataByID(id)["basicData"]; }
    const Value& textureData() const { return GameConfig::readDataByID(id)["textureData"]; }
    const Value& goodsData() const { return GameConfig::readDataByID(id)["goodsData"]; }
    const std::string& name() const { return basicData()["name"].text(); }
    const std::string& desc() const { return basicData()["desc"].text(); }
    bool canUse() const { return basicData()["use"].truth(); } // in the backpack

    // Gained, and not looked at since.
    bool isNew() const;
    void setIsNew(bool isNew) const;

    // Pictures, in place of what was shown there.
    void createIcon(gameui::UIBase& in) const;
    void createIconBg(gameui::UIBase& in) const;
};

// Shared by the backpack and the screens: a stack that was used up stays as it was for who still shows it.
using PropPtr = std::shared_ptr<Prop>;

class Net_props : public GameNet {
  public:
    Net_props() : newProps_("newProps") {}

    void getPropses(Callback callback);

    // `index` 0 takes any stack of the kind `indexType`. What was used has left the backpack when the callback
    // comes, and what it brought is booked: see booked.h.
    void useProps(const Value& args, Callback callback) { use("props.useProps", args, std::move(callback)); }
    // Phone credit, and says that it is on its way.
    void sendToPhone(const PropPtr& credit, const std::string& number, Callback done = nullptr);
    // An older way to open boxes, which no screen takes.
    void useBox(const Value& args, Callback callback) {
        use("props.usePropsAndGetReward", args, std::move(callback));
    }

    // Adds so many of what the server has made of a reward, and marks the stack as new.
    void obtainProps(const Value& obj, int count = 1);
    void removePropsByIdx(int64_t index) { removeAnyPropsByIdx(index, 1); }
    void removeAnyPropsByIdx(int64_t index, int count);

    const std::vector<PropPtr>& getPropsList() const { return list_; }
    // Of all stacks of that kind.
    int getPropsCount(std::string_view indexType) const;
    // A prop that isn't in the backpack.
    static PropPtr getPropByObj(const Value& obj);

    // Whether any is new.
    bool getBackPackStatus() const;
    void updataBackPackStatus() { evBackPackStatus(getBackPackStatus()); }
    Event<bool> evBackPackStatus;

    const NewMarks& newMarks() const { return newProps_; }
    NewMarks& newMarks() { return newProps_; }

  private:
    void onRemove() override { newProps_.save(); }
    void use(const char* cmd, const Value& args, Callback callback);
    void put(const PropPtr& prop);

    std::vector<PropPtr> list_; // in the server's order, then as they came
    std::unordered_map<int64_t, PropPtr> byIndex_;
    NewMarks newProps_;
};
