/*
 * Takes the role's data from the player's record and hands it to the stores; on iOS the analytics
 * account is set first when the role enters.
 */
#include "game/session/role_report.h"

#include "engine/core/number.h"
#include "game/base/analysismanager.h"
#include "game/base/config.h"
#include "game/session/user_info.h"

#include <cmath>

void reportRole(RoleMoment moment) {
    const Value role = userInfo().getUserInfo();
    if (config().platform == "iOS" && moment == RoleMoment::entered)
        analysismanager::setAccount(written(role["roleId"]), config().CHANNAL, written(role["serverId"]),
                                    role["roleName"].text());
    // getUserInfo makes a new table each time, so this stays out of the record; 1999 gives 1.
    role.set("newAccountSeconds", std::floor(role["newAccountTime"].number() / 1000));
    reportToStores(moment, role);
}
