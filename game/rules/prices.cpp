/*
 * Reads the price rows of the services from one table and hands out the row for a given purchase.
 */
#include "game/rules/prices.h"

#include "game/rules/record.h"

#include <algorithm>

const std::pair<std::string, int>& ServicePrice::at(int place) const {
    static const std::pair<std::string, int> free;
    // Has to come before the clamp, which is undefined when its upper bound, here 0, lies below 1.
    if (rows.empty()) return free;
    // With three rows, place 0 gives the first and place 5 the third.
    return rows[static_cast<size_t>(std::clamp(place, 1, static_cast<int>(rows.size()))) - 1];
}

const ServicePrice& servicePrice(const std::string& id) {
    const auto& all = records::made([] {
        std::map<std::string, ServicePrice> prices;
        const Value& table = records::table("global.shop");
        if (table.isTable())
            for (const Value::Field& one : table.table()->fields()) {
                const Fields field(one.value, "shop " + one.key.text());
                field("price", prices[one.key.text()].rows);
                field.maybe("num", prices[one.key.text()].num);
            }
        return prices;
    });
    static const ServicePrice none;
    const auto found = all.find(id);
    if (found == all.end()) records::unknown(id);
    return found == all.end() ? none : found->second;
}
