#include "game/session/role_report.h"

#include "game/session/user_info.h"

#include <cmath>

void reportRole(RoleMoment moment) {
    const Value role = userInfo().getUserInfo();
    role.set("newAccountSeconds", std::floor(role["newAccountTime"].number() / 1000));
    reportToStores(moment, role);
}
