/*
 * Keeps a shuffled list of the tips' ids and the place reached in it, both in the cache under one
 * key. getOneRdmData moves one place on or shuffles anew, and getCurData reads the tip at the
 * place, turning to getOneRdmData if there is no usable one. Places count from 1.
 */
#include "game/famous/knowledge.h"

#include "engine/core/app.h"
#include "engine/view/presentations.h"
#include "framework/gameui/widget.h"
#include "game/base/cache.h"
#include "game/rules/records.h"

#include <algorithm>

namespace {
constexpr const char* knowledgeKey = "knowledge";

std::vector<std::string> allTips() {
    std::vector<std::string> ids;
    const Value& rows = GameConfig::readData("global.idIndex.intro");
    for (int i = 1; i <= rows.size(); ++i) ids.push_back(rows[i][1].text());
    return ids;
}

// An update may have taken tips away, or brought some: then the order is none any more.
bool isWholeOrder(const Value& order) {
    std::vector<std::string> ids, all = allTips();
    for (int i = 1; i <= order.size(); ++i) ids.push_back(order[i].text());
    // Lengths are compared too, so an order with a tip too many or too few also fails.
    return std::is_permutation(ids.begin(), ids.end(), all.begin(), all.end());
}

Value newTipOrder() {
    std::vector<std::string> ids = allTips();
    app().random.shuffle(ids);
    const Value order = Value::list();
    for (const std::string& id : ids) order.add(id);
    return order;
}
} // namespace

std::shared_ptr<WheelProgress> newReadingWheel(gameui::UIBase& in) {
    constexpr double size = 40; // the picture has twice as many pixels
    const auto wheel =
        newWheelProgress(in.getNode(), "res://ani/asset/game/img/bar_famous_ready_time.png", 2 * size, 0);
    wheel->setScale(size / 2);
    return wheel;
}

const Value& Config_knowledge::getOneRdmData() {
    Value known = cache::getData(knowledgeKey);
    // The place moves on only from 1 up to the last but one. With three tips it goes 1, 2, 3, and
    // then a new order starts at 1.
    const int last = known["curIndex"].whole();
    if (!isWholeOrder(known["rdmList"]) || last < 1 || last >= known["rdmList"].size())
        known = Value::of({{"rdmList", newTipOrder()}, {"curIndex", 1}});
    else
        known.set("curIndex", last + 1);
    // Has to come before getCurData, which reads the cache and not `known`. That one turns back
    // here for any id outside the family "intro", so the index must hold ids of that family.
    cache::saveData(knowledgeKey, known);
    return getCurData();
}

const Value& Config_knowledge::getCurData() {
    const Value known = cache::getData(knowledgeKey);
    const std::string id = known["rdmList"][known["curIndex"].whole()].text("");
    return records::familyOf(id) == "intro" ? readDataByID(id) : getOneRdmData();
}
