/*
 * Books what replies give the player, and builds the records that screens show. A Booking adds up
 * currencies, lives and VIP days over a whole list and books them at its end, while props and
 * equips go to their modules entry by entry. The methods that build lists look up templates and
 * drops by id and put the results into new values, so fields added for a screen stay out of the
 * shared templates.
 */
#include "game/session/config_reward.h"

#include "game/rules/rewards.h"
#include "game/session/net_famousnewzel.h"
#include "game/session/net_newcue.h"
#include "game/session/net_newequip.h"
#include "game/session/net_props.h"
#include "game/session/net_terms.h"
#include "game/session/user_info.h"

namespace {
// A record of its own whose sections are the template's: whoever adds to it changes no other.
Value copyOf(const Value& record) {
    const Value copy = Value::of();
    // Only the top level is new, so a section may be replaced but not changed inside. What is no
    // table gives an empty record.
    if (const Table* table = record.table())
        for (const Value::Field& section : table->fields()) copy.set(section.key, section.value);
    return copy;
}

// What a list gives, added up: who follows a currency hears of it once.
class Booking {
  public:
    void add(const Value& entry) {
        const std::string& type = entry["type"].text();
        const double num = entry["num"].number();
        switch (rewardKind(type)) {
        case RewardKind::currency:
            // Entries of one type are summed: 100 and then 50 of a currency become a single call
            // with 150 in book().
            amounts_[type] += num;
            break;
        case RewardKind::life:
            lives_ += entry["num"].whole();
            break;
        case RewardKind::vipDays:
            vipDays_ += num;
            break;
        case RewardKind::prop:
            // Booked at once, not in book(); an entry without a number counts as one.
            net<Net_props>().obtainProps(entry["obj"], entry["num"].whole(1));
            break;
        case RewardKind::equip:
            net<Net_newEquip>().obtainsEquip(entry["obj"]);
            break;
        case RewardKind::cue:
            // Only noted: however many cues a list holds, book() asks the server once.
            hasCue_ = true;
            break;
        default:
            break;
        }
    }

    // Call it once, after the last add(): the sums aren't cleared, so a second call would book
    // them again.
    void book() {
        for (const auto& [type, amount] : amounts_) userInfo().testAddCurrency(type, amount);
        if (lives_) net<Net_famousNewZel>().addLife(lives_);
        if (vipDays_ != 0) {
            // Someone without VIP gets the state before the days are added, and refresh() comes
            // last, when both are set.
            if (!userInfo().getVipState()) userInfo().set("vipLv", true);
            userInfo().testAddCurrency("vipDay", vipDays_);
            userInfo().refresh();
        }
        // Only the server knows a new cue whole, the plain parts that come with it, and which packs are left.
        if (hasCue_) {
            // The plain parts are asked for only when the reply about the cues has come, whether
            // it failed or not. The gift status doesn't wait for either.
            net<Net_newCue>().updateMyCues(
                [](const Value&, const Value&) { net<Net_newEquip>().getBaseEquip(nullptr); });
            net<Net_terms>().getGiftStatus(nullptr);
        }
    }

  private:
    std::map<std::string, double> amounts_;
    int lives_ = 0;
    double vipDays_ = 0;
    bool hasCue_ = false;
};

// What is no table gives a shared empty list, so the loops below need no check of their own.
const std::vector<Value>& listOf(const Value& value) {
    static const std::vector<Value> none;
    return value.isTable() ? value.table()->list() : none;
}
} // namespace

// Books first, then builds the list from the same entries; getRewardList() itself books nothing,
// so it can be called again to show them.
Value Config_reward::obtain(const Value& entries) {
    bookReward(entries);
    return getRewardList(entries);
}

void Config_reward::bookReward(const Value& entries) {
    Booking booking;
    for (const Value& entry : listOf(entries)) booking.add(entry);
    booking.book();
}

// Takes records in the form that getRewardList() makes, and books the entry that each keeps in
// `serverData`.
void Config_reward::updateReward(const Value& records) {
    Booking booking;
    for (const Value& record : listOf(records)) booking.add(record["serverData"]);
    booking.book();
}

Value Config_reward::getRewardList(const Value& entries) {
    const Value list = Value::of();
    for (const Value& entry : listOf(entries)) {
        const Value& thing = entry["itemID"];
        // An equip that equipKind() knows is shown by the template of its cueUnitId; other things,
        // and unknown equips, by their own id.
        const EquipKind* piece = entry["type"].text() == "equip" ? equipKind(thing.text()) : nullptr;
        const Value itemID = piece ? Value(piece->cueUnitId) : thing;
        const Value record = copyOf(readDataByID(itemID.text()));
        // The logo is read from the old section before the new one takes its place. As the record
        // is a copy, the template keeps all its pictures.
        if (entry["type"].text() == "cue") // it has no icon but the one that tasks show
            record.set("textureData", Value::of({{"icon", record["textureData"]["famousReslutLogo"]}}));
        // The entry's own `id` is that of the drop, hence the other name here. `obj` is made a
        // table even when the entry has none, so that screens can look into it.
        record.set("serverData", Value::of({{"num", entry["num"]},
                                            {"itemID", itemID},
                                            {"dropID", entry["id"]},
                                            {"isCurrency", entry["isCurrency"]},
                                            {"type", entry["type"]},
                                            {"obj", entry["obj"].isTable() ? entry["obj"] : Value::of()}}));
        list.add(record);
    }
    return list;
}

Value Config_reward::getLevelRewarIDList(const std::string& stageID) {
    const std::string& family = records::familyOf(stageID);
    const Value& targets = readDataByID(stageID)["targetData"];
    const Value list = Value::of();
    // One reward may have several drops: each becomes an entry of its own, with the same score.
    const auto add = [&](const Value& reward, const Value& score) {
        for (const auto& [drop, count] : record<RewardRecord>(reward["rewardId"].text()).drops)
            list.add(Value::of({{"id", drop}, {"num", count}, {"score", score}}));
    };
    // Here each reward brings its own score.
    if (family == "masterStage")
        for (const Value& reward : listOf(targets["target_2"]["reward"])) add(reward, reward["score"]);
    // Here the scores come from the targets: the first reward goes with that of target_2, and any
    // later one with that of target_3. Stages of other families leave the list empty.
    if (family == "famousStage") {
        const Value& rewards = targets["target_3"]["reward"];
        for (int i = 1; i <= rewards.size(); ++i)
            add(rewards[i], targets[i == 1 ? "target_2" : "target_3"]["score"]);
    }
    return list;
}

Value Config_reward::getRewardListByIDList(const Value& list, bool isFamous) {
    const Value all = Value::of();
    for (const Value& one : listOf(list)) {
        const std::string& id = one["id"].text();
        const Drop& drop = record<Drop>(id);
        const Value shown = copyOf(readDataByID(id));
        // A drop without items has to count as an amount, since the other case reads items[0].
        const bool isAmount = isFamous || drop.isCurrency || drop.items.empty();
        // The first item's number is cut to a whole one, but never below 1: 3.7 gives 3, and 0.4
        // gives 1.
        shown.set("num", isAmount ? drop.least : static_cast<int>(std::max(1.0, drop.items[0].second)));
        shown.set("score", one["score"]);
        all.add(shown);
    }
    return all;
}

Value Config_reward::getRewardTextureData(const Value& rewards) {
    const Value all = Value::of();
    for (const Value& one : listOf(rewards)) {
        const auto& drops = record<RewardRecord>(one["rewardId"].text()).drops;
        // Rewards without drops are left out, so the result can be shorter than `rewards` and
        // their indexes need not match.
        if (!drops.empty()) all.add(copyOf(readDataByID(drops[0].first)));
    }
    return all;
}

// Chests, drops and items are walked in their order and nothing is merged: a thing that two chests
// hold is listed twice.
Value Config_reward::getChestBoxTextureData(const Value& chests, int day) {
    const Value all = Value::of();
    const auto add = [&](const Value& thing, bool isCurrency) {
        const Value shown = copyOf(thing["textureData"]);
        shown.set("isCurrency", isCurrency);
        shown.set("name", thing["basicData"]["name"]);
        all.add(shown);
    };
    for (const Value& chest : listOf(chests))
        for (const auto& [id, count] : record<RewardRecord>(chest["rewardIds"][day].text()).drops) {
            const Drop& drop = record<Drop>(id);
            // The drop itself is the picture of a currency; its items, if it has some, are added
            // as well.
            if (drop.isCurrency) add(readDataByID(id), true);
            for (const auto& [item, weight] : drop.items) {
                const EquipKind* piece = equipKind(item);
                // As in getRewardList(), a known equip is shown by its cueUnitId.
                add(readDataByID(piece ? piece->cueUnitId : item), false);
            }
        }
    return all;
}

// Changes nothing, it only asks the props module for the count.
int Config_reward::updatePropsNum(std::string_view indexType) {
    return net<Net_props>().getPropsCount(indexType);
}
