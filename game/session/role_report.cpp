#include "game/session/role_report.h"

#include "engine/core/number.h"
#include "game/base/config.h"
#include "game/base/sdk.h"
#include "game/session/user_info.h"

#include <cmath>
#include <map>

namespace {
// What a store calls the moment; stores without names of their own get an empty one.
using Moments = std::map<RoleMoment, const char*>;

struct Report {
    const char *tag, *method;
    Moments moments;
    std::vector<const char*> fields; // of the role, in the order of the call; one with a "$" goes as text
};

const std::vector<Report> reports = {
    {"QUICK",
     "setUserInfo",
     {{RoleMoment::entered, ""}, {RoleMoment::levelShown, ""}, {RoleMoment::renamed, ""}},
     {"$serverId", "serverName", "roleName", "roleId", "$userLevel", "$vipLevel", "$gameBalance",
      "partyName"}},
    {"TALKINGDATA",
     "setUserBaseInfo",
     {{RoleMoment::entered, ""}},
     {"$roleId", "$roleName", "$serverId", "userLevel"}},
    {"QIHU",
     "updateUserInfo",
     {{RoleMoment::cueTaken, "createRole"},
      {RoleMoment::named, "createRole"},
      {RoleMoment::entered, "enterServer"},
      {RoleMoment::levelUp, "levelUp"},
      {RoleMoment::exit, "exitServer"}},
     {"moment", "serverId", "serverName", "roleId", "roleName", "userLevel", "vipLevel"}},
    {"UC",
     "updateUserInfo",
     {{RoleMoment::cueTaken, ""},
      {RoleMoment::named, ""},
      {RoleMoment::entered, ""},
      {RoleMoment::levelUp, ""}},
     {"roleId", "roleName", "userLevel", "newAccountSeconds", "$serverId", "serverName"}},
    {"VIVO",
     "setUserInfo",
     {{RoleMoment::entered, ""}},
     {"roleId", "$userLevel", "$serverId", "roleName", "serverName"}},
    {"HUAWEI",
     "setPlayerInfo",
     {{RoleMoment::entered, ""}, {RoleMoment::levelUp, ""}},
     {"$userLevel", "roleName", "serverName", "$nothing"}},
    {"U8",
     "commitUserInfo",
     {{RoleMoment::named, "2"},
      {RoleMoment::entered, "3"},
      {RoleMoment::levelUp, "4"},
      {RoleMoment::exit, "5"}},
     {"moment", "$serverId", "serverName", "roleId", "roleName", "$userLevel"}},
};

HostValue field(const Value& role, std::string_view name) {
    if (name[0] != '$') return role[name];
    return written(role[name.substr(1)]);
}
} // namespace

void reportRole(RoleMoment moment) {
    if (config().platform != "Android") return;
    const Value role = userInfo().getUserInfo();
    role.set("newAccountSeconds", std::floor(role["newAccountTime"].number() / 1000));
    for (const Report& report : reports) {
        const auto called = report.moments.find(moment);
        if (called == report.moments.end()) continue;
        // U8 stands for many stores: it is there by the build's channel.
        if (std::string_view(report.tag) == "U8" && config().CHANNAL != "U8") continue;
        const HostObjectPtr helper = sdkHelper(report.tag);
        if (!helper) continue;
        role.set("moment", called->second);
        HostValues values;
        for (const char* name : report.fields) values.push_back(field(role, name));
        helper->call(report.method, values);
    }
}
