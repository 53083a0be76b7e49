/*
 * Builds the requests that testers send by hand and sends them by name. The helpers at the top
 * make the larger argument tables, such as a whole road or campaign, mostly with loops over ids;
 * orders() puts them with the short ones into one list. send() looks a name up there, lays the
 * caller's fields over a copy of the listed ones and gives the result to request(), which logs a
 * reply that came without error and then calls back. One name, getLadderInfo, leads to a second
 * request made from the first one's reply.
 */
#include "game/testers/test_net.h"

#include "engine/core/json.h"
#include "framework/log/log_manager.h"
#include "framework/log/secrets.h"
#include "game/base/config.h"

#include <algorithm>
#include <cmath>

namespace {
// A setting of the tester's own, in `gm` of debugcfg.table.
const Value& setting(const char* name) {
    // Read while orders() builds its list, so a value changed in `gm` after that first call
    // doesn't reach the requests.
    return config().debugcfg["gm"][name];
}

Value praises() {
    // A const Value can still be filled: const holds for the handle, while set() and add() change
    // the table behind it. The other builders here lean on the same.
    const Value all = Value::of();
    for (const char* kind : {"breakPraise", "topSpinPraise", "backSpinPraise", "curvePraise", "stopPraise",
                             "farPraise", "hookPraise", "turningPraise", "borrowPraise", "passPraise",
                             "tangentPraise", "balkPraise", "luckyPraise"})
        all.set(kind, 4);
    return all;
}

// The whole road but for its last level.
Value road() {
    constexpr int cities = 7, levels = 21, scores[] = {1000, 2000, 1850, 2050, 1900, 1650, 1800};
    const Value progress = Value::list(), rings = Value::list();
    for (int city = 1, played = 0; city <= cities; ++city) {
        const Value passed = Value::list();
        // The comparison counts as 1 in the last city alone, so cities one to six get 21 levels
        // and the seventh 20, 146 in all. played runs on across the cities, but 21 is three rounds
        // of the seven scores, so each city begins with 1000 again and the seventh ends at level
        // 20 with 1650.
        for (int level = 1; level <= levels - (city == cities); ++level)
            passed.add(Value::of({{"star", 3}, {"score", scores[played++ % 7]}, {"perfect", false}}));
        progress.add(passed);
        // Six entries for seven cities: the one left a level short gets none.
        if (city < cities) rings.add(true);
    }
    return Value::of({{"levelProgress", progress}, {"rink", rings}});
}

// The campaign up to the fourth champion.
Value campaign() {
    const Value cities = Value::of(), boxes = Value::of();
    for (int city = 1; city <= 4; ++city) {
        const Value passed = Value::list();
        // Eight levels in cities one to three and six in the fourth, 30 in all. The ids are
        // numbers: city 4, level 6 gives (10900 + 4) * 1000 + 6 = 10904006.
        for (int level = 1; level <= (city < 4 ? 8 : 6); ++level)
            passed.add(Value::of({{"score", city < 4 ? 10000 : 100000},
                                  {"id", (10900 + city) * 1000 + level},
                                  {"win", true}}));
        // Adding 100 and cutting the first digit pads the city to two places: 4 gives "104", then
        // "04", and so the key "10904017". lastCity below is that same key written out, and must
        // follow if the number of cities changes.
        cities.set("109" + std::to_string(100 + city).substr(1) + "017",
                   Value::of({{"levelProgress", passed}}));
        // Box keys are strings, where the level ids above are numbers. Four in each of the first
        // three cities and three in the fourth make 15, from 11001001 to 11004003.
        for (int box = 1; box <= (city < 4 ? 4 : 3); ++box)
            boxes.set(std::to_string((11000 + city) * 1000 + box), 90);
    }
    return Value::of({{"cities", cities}, {"lastCity", "10904017"}, {"famousBoxProgress", boxes}});
}

Value guides() {
    const Value all = Value::of();
    for (const int id :
         {17001001, 17002001, 17003001, 17004001, 17102005, 17199001, 17201001, 17202001, 17203001, 17207001})
        all.set(std::to_string(id), true);
    // An unbroken run of 22 with both ends, which makes 32 ids with the ten above. They are keys
    // of a table here, not entries of a list as in props().
    for (int id = 17101001; id <= 17101022; ++id) all.set(std::to_string(id), true);
    return Value::of({{"guide", all}});
}

Value props() {
    const Value all = Value::list();
    // Gives 16017001 to 16017013. From 14 on the first digit changes for four ids, so the loop
    // can't go on by adding one and the rest are written out.
    for (int i = 1; i <= 13; ++i) all.add(std::to_string(16017000 + i));
    for (const char* id : {"26017014", "36017015", "46017016", "56017017", "16017018", "16017019", "16017101",
                           "16017102", "16017103", "16017104"})
        all.add(id);
    return Value::of({{"propsList", all}});
}

// A stroke of a stage, as the campaign records them.
Value stroke(int times, int vigor, int rx, int ry, int ty, int cue) {
    // tx is 0 in every stroke. rx and ry are a direction in whole numbers, for which nineStrokes()
    // takes 65536 as 1.
    const Value hit = Value::of(
        {{"vigor", vigor}, {"rx", rx}, {"ry", ry}, {"tx", 0}, {"ty", ty}, {"cueID", cue}, {"times", times}});
    return Value::of({{"type", "hit"}, {"args", hit}});
}

Value nineStrokes() {
    constexpr int whole = 65536, cue = 10401001, another = 10401003;
    const Value all = Value::list();
    for (int times = 1; times <= 9; ++times) {
        // In radians. Stroke one points along x with (65536, 0) and a vigor of 19066; stroke two,
        // at 0.7, gets (50125, 42219) and 20323. The ninth is at 5.6, short of a full turn of
        // about 6.28, so no direction comes twice.
        const double angle = 0.7 * (times - 1);
        // lround() goes to the nearest whole number, where the cast alone would cut toward zero.
        // Strokes 4 and 5 are played with the other cue, so the cue changes twice within the list.
        all.add(stroke(times, 19066 + 1257 * (times - 1),
                       static_cast<int>(std::lround(whole * std::cos(angle))),
                       static_cast<int>(std::lround(whole * std::sin(angle))), 0,
                       times == 4 || times == 5 ? another : cue));
    }
    return Value::of({{"hitProgress", all}});
}

// The same shape as nineStrokes() with a single entry, so that seqFinishGame can send the command
// of finishGame with other data.
Value oneStroke() {
    return Value::of({{"hitProgress", Value::list({stroke(1, 47134, -65535, 0, 65, 10401001)})}});
}

// What stores hand over with a login; a tester gives more by hand.
Value ofStore() {
    // The empty table lies under a field `args` within the arguments. send() replaces fields by
    // their key, so a tester gives a whole `args`, which takes the place of this one.
    return Value::of({{"args", Value::of()}});
}
} // namespace

// The name is what send() looks for and the command what goes to the server, so one command may
// stand under several names: openRewardBox, openRewardBox2 and openRewardBox3 differ in their
// boxId alone. Names have to differ, since the search stops at the first that fits.
const std::vector<TestOrder>& TestNet::orders() {
    using V = Value;
    // Built at the first call and then shared by all callers, so an entry must not be changed
    // through its args: the change would stay in the list for later requests.
    static const std::vector<TestOrder> all = {
        {"getStateInfo", "userProfile.getStatInfo", V::of(), "获取用户统计信息"},
        {"exchange", "recharge.exchange", V::of({{"rechargeID", 16304001}}), "买票"}, // a number there
        {"hotSaleShopID", "shop.hotSaleShopID", V::of(), "获取热销列表"},
        {"timeLimitShopID", "shop.timeLimitShopList", V::of(), "获取限时列表"},
        {"introReward", "famous.introReward", V::of({{"levelID", 10901001}}), "小知识"},
        {"mainTask", "task.mainTask", V::of(), "获取主线任务"},
        {"getLadderInfo", "ladder.getLadderInfo", V::of(), "排位赛配对方法"},
        {"testLadderInfo", "ladder.testLadderInfo", V::of({{"lv", 0}, {"star", 1}, {"starNum", 61}}),
         "修改排位赛配对等级信息"},
        {"getladderRanks", "ladder.getladderRanks", V::of(), "获取排位赛排行榜"},
        {"clubTask", "task.clubTask", V::of({{"clubId", 1}}), "获取当前俱乐城市"},
        {"testSetPraise", "role.testSetPraise", V::of({{"args", praises()}}), "设置各个称赞值"},
        {"getRole", "role.getRole", V::of(), "获取角色称号"},
        {"getPraise", "role.getPraise", V::of(), "获取各个称赞值"},
        {"rewardMail", "mail.rewardMail", V::of({{"id", 4}}), "领取邮件奖励"},
        {"ladderMasterRank", "ladder.ladderMasterRank", V::of(), "获取排位赛排名"},
        {"getLadderMonthReward", "ladder.getLadderMonthReward", V::of(), "排位赛月度奖励领取"},
        {"resetNickName", "userProfile.resetNickName", V::of({{"nickname", setting("nickname")}}),
         "GM重置nickname"},
        {"testMaster", "master.testMaster", road(), "GM开启大师之路所有关卡"},
        {"auth", "user.sendloginUc", V::of({{"session", setting("ucSession")}}), "GM测试UCLogin"},
        {"testCurrency", "shop.testCurrency", V::of(), "GM添加金币和钻石和碎片有惊喜"},
        {"applyFriend", "friend.applyFriend", V::of({{"nickname", setting("friend")}}), "GM添加好友"},
        {"agreeFriend", "friend.agreeFriend", V::of({{"uid", setting("friendUid")}}), "GM确认添加好友"},
        {"sendAllJPush", "adminJPush.sendAllJPush",
         V::of({{"title", "Quorvel"}, {"messages", "1111132xc"}, {"time", 5}}), "GMJPush消息推送", true},
        {"getCheckinInfo", "userProfile.getCheckinInfo", V::of(), "GM获取签到信息"},
        {"getCheckinResult", "userProfile.getCheckinResult", V::of({{"stars", 3}}), "GM获取签到奖励"},
        {"guideTitleRole", "guide.guideTitleRole", V::of(), "GM首次引导的称号"},
        {"getLastPvpPlayer", "friend.getLastPvpPlayer", V::of(), "GM获取对战信息"},
        {"getUserLadderRank", "rank.getUserLadderRank", V::of(), "GM当前玩家排位赛排行榜获取"},
        {"getLadderRank", "rank.getLadderRank", V::of({{"start", 1}, {"count", 40}}), "GM排位赛排行榜获取"},
        {"openRewardBox", "reward.openRewardBox", V::of({{"boxId", "31901000"}}), "GM开铜宝箱"},
        {"openRewardBox2", "reward.openRewardBox", V::of({{"boxId", "41902000"}}), "GM开银宝箱"},
        {"openRewardBox3", "reward.openRewardBox", V::of({{"boxId", "51903000"}}), "GM开金宝箱"},
        {"advance", "cue.advance", V::of({{"cueID", "10401002"}}), "球杆进阶"},
        {"testGuide", "userProfile.testGuide", guides(), "GM跳过引导指令"},
        {"testCurCues", "cue.testCurCues", V::of(), "GM查看球杆数据"},
        {"sendSmsVerifyCode", "user.sendSmsVerifyCode", V::of({{"phoneNumber", setting("phone")}}),
         "GM发送手机验证码"},
        {"sendVerifySmsVerifyCodeAndLogin", "user.sendVerifySmsVerifyCodeAndLogin",
         V::of({{"phoneNumber", setting("phone")},
                {"code", setting("smsCode")},
                {"platform", "Android"},
                {"channel", "SMS"}}),
         "GM验证短信验证码并且login"},
        {"sendUidSmsLogin", "user.sendUidSmsLogin",
         V::of({{"phoneNumber", setting("phone")},
                {"authId", setting("smsAuthId")},
                {"platform", "Android"},
                {"channel", "SMS"}}),
         "GMSMSLogin"},
        {"activitieyNewMail", "activities.testNewMail", V::of({{"activityId", "15001003"}}),
         "GM发送活动邮件"},
        {"addCrad", "phonefeecharging.createCard", V::of({{"itemID", "15901001"}}), "GM添加充值卡"},
        {"usePropsAndGetReward", "props.usePropsAndGetReward", V::of({{"index", 6}}), "GM领取道具奖励"},
        {"recharge", "recharge.recharge", V::of({{"rechargeID", "16302018"}}), "GM首充奖励"},
        {"newEightLeagueAI", "play.newEightLeagueAI", V::of({{"id", 1}, {"room", 8}}), "8人争霸赛生成7个AI"},
        {"systemNewMail", "admin.systemNewMail",
         V::of({{"id", "15001001"}, {"uids", setting("mailTo")}, {"flag", "nickname"}}), "群发邮件"},
        {"testPushBroadcastToAll", "broadcast.testPushBroadcastToAll", V::of(), "全局通知", true},
        {"testProps", "props.testProps", props(), "道具获取"},
        {"buyShopID", "shop.buyShopID", V::of({{"shopId", "16209003"}}), "购买球杆"},
        {"buyShopID2", "shop.buyShopID", V::of({{"shopId", "16209009"}}), "购买语言包"},
        {"testGuideMail", "guide.testGuideMail", V::of(), "方言兑换券"},
        {"testAddAllEquip", "equip.testAddAllEquip", V::of(), "满级整套装备"},
        {"testAddLiveness", "task.testAddLiveness", V::of(), "完成主线任务"},
        {"goToSevenLevel", "famous.goToSevenLevel", V::of(), "名人赛第七章"},
        {"testFamous", "famous.testFamous", campaign(), "名人赛第四章"},
        // By name only.
        {"startGame", "famous.startGame"},
        {"finishGame", "famous.finishGame", nineStrokes()},
        {"seqFinishGame", "famous.finishGame", oneStroke()},
        {"testCurrentCues", "famous.testCurrentCues"},
        {"getFamousLevelProgress", "famous.getLevelProgress"},
        {"buyLife", "famous.buyLife"},
        {"answerQuestion", "famous.answerQuestion"},
        {"testUid", "user.testUid"},
        {"testSendSmsVerifyCode", "test.testSendSmsVerifyCode"},
        {"testVerifySmsVerifyCode", "test.testVerifySmsVerifyCode"},
        {"testInquiryUser", "admin.testInquiryUser"},
        {"TestBuyEquip", "shop.testBuyEquip"},
        {"mainTaskReward", "task.mainTaskReward"},
        {"finishGuide", "guide.finishGuide"},
        {"testNewMail", "mail.testNewMail"},
        {"getActivityTime", "ladder.getActivityTime"},
        {"apply", "play.apply", V::of({{"id", 2}, {"withVudizo", true}})},
        {"testEquips", "equip.testEquips"},
        {"wearEquip", "equip.wearEquip"},
        {"useProps", "props.useProps", V::of({{"indexType", "goldenLottery"}})},
        // Logins of the stores' makers, each by a request of its own.
        {"xiaomiLogin", "user.loginXiaomi",
         V::of({{"uid", ""}, {"session", ""}, {"platform", "Android"}, {"channel", "XIAOMI"}})},
        {"quickLogin", "user.quickLogin", ofStore()},
        {"coolpadLogin", "user.coolpadLogin", ofStore()},
        {"oppoLogin", "user.sendloginOppo", ofStore()},
        {"lenovoLogin", "user.sendloginLenovo", ofStore()},
        {"sendLoginSdk", "loginsdkcol.sendLoginSdk", ofStore()},
        {"getHuaWeiSDKKey", "initsdkcol.initSdkHuaWei"},
        {"getWechatUserInfo", "user.getWeinxinUserInfo"},
    };
    return all;
}

void TestNet::send(const std::string& name, const Value& args, Callback callback) {
    const auto order = std::find_if(orders().begin(), orders().end(),
                                    [&](const TestOrder& one) { return one.name == name; });
    // With an unknown name nothing is sent, and the callback isn't called either; the warning is
    // the only sign.
    if (order == orders().end())
        return print(Category::NET, Level::WARN, "no request of testers is named \"", name,
                     "\"; `arguments` in debugcfg.table says which");
    // The clone keeps the caller's fields out of the shared list.
    const Value all = order->args.clone();
    // Without a table in args the listed fields go out as they are. Otherwise equal keys are
    // replaced and new ones added: getLadderRank with start = 41 sends start 41 and count 40.
    if (args.table())
        for (const Value::Field& one : args.table()->fields()) all.set(one.key, one.value);
    if (name != "getLadderInfo") return request(order->command, all, std::move(callback));
    // Looks for an opponent by what the ladder has just told.
    request(order->command, all,
            bound([this, callback = std::move(callback)](const Value& error, const Value& reply) {
                // The ladder's fields may lie in data.ladder or straight in data, and the inner
                // table wins when it is there. The nickname below is read from data in both cases.
                const Value& place =
                    reply["data"]["ladder"].isTable() ? reply["data"]["ladder"] : reply["data"];
                // A failed first request ends the chain: the caller gets its error with an empty
                // reply, and no opponent is looked for.
                if (error.truth()) return callback ? callback(error, {}) : void();
                // The caller's callback goes along with this request, so after a good first reply
                // it hears only of the second. The first reply is still logged, since it too came
                // through request().
                request("play.applyLadder",
                        Value::of({{"lv", place["lv"]},
                                   {"winRate", place["winRate"]},
                                   {"starNum", place["starNum"]},
                                   {"nickname", reply["data"]["nickname"]}}),
                        callback);
            }));
}

// command is kept as a bare pointer until the reply comes, so it must point to text that lives on,
// as the literals in orders() and send() do. A string built on the spot could be gone by then.
void TestNet::request(const char* command, const Value& args, Callback callback) {
    sendRequest(
        [command, callback = std::move(callback)](const Value& error, const Value& reply) {
            // masked() gets the JSON before print() does, so what it hides stays out of the log.
            // An error isn't logged here and is left to the callback.
            if (!error.truth())
                print(Category::NET, Level::MARK, "=====", command, "===== ", masked(writeJson(reply)));
            // send() has an empty callback by default, and calling an empty std::function throws.
            if (callback) callback(error, reply);
        },
        command, args);
}
