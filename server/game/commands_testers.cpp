// What testers ask for and no feature has. See testers.h.
#include "engine/core/number.h"
#include "server/game/campaign.h"
#include "server/game/ladder.h"
#include "server/game/mails.h"
#include "server/game/names.h"
#include "server/game/rewards.h"
#include "server/game/statistics.h"
#include "server/game/tasks.h"
#include "server/game/testers.h"

namespace {
constexpr const char* news = "12701014"; // a broadcast
// How far testMaster reads: whatever the client sends beyond these is dropped.
constexpr int cities = 7, levelsOfACity = 21;
// 256 << 10 is 262,144. It is handed over where testMaster is registered, as its progress is far
// larger than other arguments.
constexpr int wholeRoad = 256 << 10; // bytes of memory that its progress may take

Value testCurrency(Request& request) {
    for (const char* currency : {"chip", "gem", "piece", "ticket"})
        change(*request.player, currency, 100'000);
    return withData(withTotals(*request.player));
}

Value testGuide(Request& request) {
    const Value& asked = request.args["guide"];
    // Anything but a table, or one of more than 100 entries, is ignored as a whole, and the reply
    // is the same.
    if (asked.table() && asked.table()->fields().size() <= 100)
        for (const Value::Field& one : asked.table()->fields())
            if (const std::string id = written(one.key); id.size() == 8 && id.starts_with("17"))
                request.player->info()["guide"].set(id, true);
    return done();
}

// The whole road, but for its last level.
Value testMaster(Request& request) {
    // The progress is built aside and replaces the old one in a single step at the end, so cities
    // that the request leaves out are emptied.
    const Value master = request.player->part("master"), progress = Value::list();
    for (int city = 1; city <= cities; ++city) {
        const Value levels = Value::list(), &asked = request.args["levelProgress"][city];
        for (int level = 1; level <= std::min(asked.size(), levelsOfACity); ++level)
            levels.add(Value::of({{"star", std::clamp(asked[level]["star"].whole(), 1, 3)},
                                  {"score", asked[level]["score"].whole()},
                                  {"perfect", asked[level]["perfect"].truth()}}));
        // Added even when empty, as the place in the list is the number of the city.
        progress.add(levels);
        // The last city has no ring to receive. Rings are only ever added here: leaving one out
        // doesn't take it back.
        if (city < cities && request.args["rink"][city].truth())
            master["masterRingCanReceive"].set(std::to_string(city), true);
    }
    master.set("masterLevelProgress", progress);
    return withData(master);
}

void passCampaign(const Player& player, int scenes) {
    // Goes on from the first stage that isn't passed yet: with 4 passed in a scene it starts at 5.
    // A second call therefore finds nothing to do, and better results from real play aren't
    // touched.
    for (int scene = 1; scene <= scenes; ++scene)
        for (int stage = campaign::passedIn(player, scene) + 1; stage <= campaign::stages; ++stage)
            campaign::pass(player, campaign::stageId(scene, stage), 10'000);
}

Value goToSevenLevel(Request& request) {
    // Six whole scenes, so that the player stands before the seventh.
    passCampaign(*request.player, 6);
    return done();
}

Value testFamous(Request& request) {
    passCampaign(*request.player, 3);
    return done();
}

Value buyLife(Request& request) {
    campaign::giveLives(*request.player, 1);
    // The lives are read after the gift, so the reply includes it.
    return withData(Value::of({{"life", campaign::regainLives(*request.player)}}));
}

Value testLadderInfo(Request& request) {
    // Stars are held between 0 and 10,000, and the whole place on the ladder is derived from them,
    // so its fields stay in step with each other.
    LadderPlace::with(std::clamp(request.args["starNum"].whole(), 0, 10'000))
        .write(request.player->part("ladder"));
    return withData(request.player->part("ladder"));
}

Value testSetPraise(Request& request) {
    const Value attr = request.player->part("stats")["attr"], &asked = request.args["args"];
    // The reply of statInfoOf serves as the list of known strengths: keys that it lacks are
    // ignored, so a request can't add new ones to the player's part.
    const Value known = statInfoOf(*request.player);
    for (const Value::Field& one : known["attr"].table()->fields())
        if (asked[one.key.text()].isNumber())
            attr.set(one.key, std::clamp(asked[one.key.text()].whole(), 0, 100));
    return done();
}

Value getPraise(Request& request) {
    return withData(statInfoOf(*request.player));
}

Value getRole(Request& request) {
    return withData(titleRoleOf(*request.player));
}

// Props, or rewards that bring them.
Value testProps(Request& request) {
    const Value& asked = request.args["propsList"];
    // At most the first hundred are looked at. An id that is listed twice is given twice.
    for (int i = 1; i <= std::min(asked.size(), 100); ++i) {
        // The client may send ids as numbers or as text; written makes text of both before the
        // family is looked up. Ids of other families are passed over without an error.
        const std::string id = written(asked[i]), &family = records::familyOf(id);
        if (family == "goods") give(*request.player, {"goods", id, "", 1, false});
        if (family == "reward") giveReward(*request.player, id);
    }
    return withData(Value::of({{"propsBackPack", request.player->part("props")}}));
}

Value createCard(Request& request) {
    const std::string id = written(request.args["itemID"]);
    if (records::familyOf(id) != "goods") return failed(errors::badArguments);
    return withData(
        Value::of({{"reward", Value::list({give(*request.player, {"goods", id, "", 1, false})})}}));
}

Value testBuyEquip(Request& request) {
    const std::string id = written(request.args["equipID"]);
    // Here an unknown id is refused, whereas testEquips skips it and gives the rest.
    if (!equipKind(id)) return failed(errors::badArguments);
    return withData(
        Value::of({{"reward", Value::list({give(*request.player, {"equip", id, "", 1, false})})}}));
}

Value testEquips(Request& request) {
    // Collects only what was really given, so the reply may be shorter than the request.
    const Value &asked = request.args["ownedEquips"], given = Value::list();
    for (int i = 1; i <= std::min(asked.size(), 100); ++i)
        if (const std::string id = written(asked[i]); equipKind(id))
            given.add(give(*request.player, {"equip", id, "", 1, false}));
    return withData(Value::of({{"reward", given}}));
}

// The best for each place of a cue: 50503009 is one of quality 5 for place 3.
Value testAddAllEquip(Request& request) {
    std::map<std::string, std::string> best;
    // The fourth and fifth characters are the place: "50503009" gives "03". A new place starts
    // with an empty text, which any id exceeds. Comparing text works because the ids of one place
    // are equally long and the quality stands before the place: "50503009" beats "50303009".
    for (const Value::Field& one : records::table("global.equipIds").table()->fields())
        if (std::string& known = best[one.key.text().substr(3, 2)]; known < one.key.text())
            known = one.key.text();
    const Value given = Value::list();
    // The map is sorted by place, so the rewards come in that order too.
    for (const auto& [place, id] : best) given.add(give(*request.player, {"equip", id, "", 1, false}));
    return withData(Value::of({{"reward", given}}));
}

Value testAddLiveness(Request& request) {
    // Sets the day's points and doesn't add to them. The chests stay as they are, so those already
    // opened can't be claimed again until the next day.
    request.player->part("tasks").set("points", 100);
    return done();
}

Value testCurCues(Request& request) {
    return withData(Value::of({{"ownedCues", request.player->part("cues")}}));
}

Value testUid(Request& request) {
    return withData(Value::of({{"uid", request.player->uid}}));
}

// Null when there is nobody of that name or uid, so each caller has to check.
Player* somebody(Request& request, const std::string& who, bool isName) {
    return isName ? request.server.players.named("nickname", who) : request.server.players.find(who);
}

Value testInquiryUser(Request& request) {
    const Player* found = somebody(request, request.args["nickname"].text(), true);
    if (!found) return failed(errors::badArguments);
    const Value data = Value::of({{"uid", found->uid}});
    // Only these few fields leave the server, not the player's whole info.
    for (const char* field : {"nickname", "lv", "chip", "gem"}) data.set(field, found->info()[field]);
    return withData(data);
}

// Adds nothing but the family's name, so that a letter's fields can be read from the records of
// activities.
struct ActivityLetter : LetterRecord {
    static constexpr const char* family = "activity";
};

Letter letterOf(const Value& activity) {
    // An id of another family, or none at all, still gives a letter: one with a fixed title and no
    // text.
    const std::string id = written(activity);
    return records::familyOf(id) == "activity" ? record<ActivityLetter>(id).letter
                                               : Letter{.title = "Quorvel", .text = ""};
}

Value systemNewMail(Request& request) {
    const Value& to = request.args["uids"];
    int sent = 0;
    // One flag decides for the whole list whether its entries are nicknames or uids. Those that
    // aren't found are skipped, and "sent" counts the letters that went out: three entries with
    // one unknown give 2.
    for (int i = 1; i <= std::min(to.size(), 100); ++i)
        if (const Player* player =
                somebody(request, written(to[i]), request.args["flag"].text() == "nickname")) {
            sendMail(request.server, *player, letterOf(request.args["id"]));
            ++sent;
        }
    return withData(Value::of({{"sent", sent}}));
}

Value testNewMail(Request& request) {
    const Value& id = request.args["activityId"];
    // "activityId" goes first; "id" is read only when it is missing, as several commands share
    // this function.
    sendMail(request.server, *request.player, letterOf(id.isNothing() ? request.args["id"] : id));
    return done();
}

Value testPushBroadcastToAll(Request& request) {
    request.server.announce(*request.player, news);
    return done();
}

// There is no such service beside this server.
Value notHere(Request&) {
    return failed(errors::notHere);
}
} // namespace

// Every command here is wrapped in onlyTesters, and a new one must be too: the functions
// themselves don't ask who calls. Some serve several names, such as testNewMail for three of them.
Feature featureOf_testers() {
    return {
        .commands =
            {
                {"shop.testCurrency", onlyTesters<testCurrency>},
                {"shop.testBuyEquip", onlyTesters<testBuyEquip>},
                {"userProfile.testGuide", onlyTesters<testGuide>},
                {"master.testMaster", onlyTesters<testMaster>, Command::books, wholeRoad},
                {"famous.goToSevenLevel", onlyTesters<goToSevenLevel>},
                {"famous.testFamous", onlyTesters<testFamous>},
                {"famous.buyLife", onlyTesters<buyLife>},
                {"ladder.testLadderInfo", onlyTesters<testLadderInfo>},
                {"role.testSetPraise", onlyTesters<testSetPraise>},
                {"role.getPraise", onlyTesters<getPraise>, Command::asks},
                {"role.getRole", onlyTesters<getRole>, Command::asks},
                {"props.testProps", onlyTesters<testProps>},
                {"equip.testEquips", onlyTesters<testEquips>},
                {"equip.testAddAllEquip", onlyTesters<testAddAllEquip>},
                {"task.testAddLiveness", onlyTesters<testAddLiveness>},
                {"cue.testCurCues", onlyTesters<testCurCues>, Command::asks},
                {"famous.testCurrentCues", onlyTesters<testCurCues>, Command::asks},
                {"user.testUid", onlyTesters<testUid>, Command::asks},
                {"admin.testInquiryUser", onlyTesters<testInquiryUser>, Command::asks},
                {"admin.systemNewMail", onlyTesters<systemNewMail>},
                {"mail.testNewMail", onlyTesters<testNewMail>},
                {"activities.testNewMail", onlyTesters<testNewMail>},
                {"guide.testGuideMail", onlyTesters<testNewMail>},
                {"broadcast.testPushBroadcastToAll", onlyTesters<testPushBroadcastToAll>},
                {"adminJPush.sendAllJPush", onlyTesters<notHere>},
                {"user.sendloginUc", onlyTesters<notHere>},
                {"user.loginXiaomi", onlyTesters<notHere>},
                {"user.quickLogin", onlyTesters<notHere>},
                {"user.coolpadLogin", onlyTesters<notHere>},
                {"user.sendloginOppo", onlyTesters<notHere>},
                {"user.sendloginLenovo", onlyTesters<notHere>},
                {"loginsdkcol.sendLoginSdk", onlyTesters<notHere>},
                {"initsdkcol.initSdkHuaWei", onlyTesters<notHere>},
                {"user.getWeinxinUserInfo", onlyTesters<notHere>},
                {"phonefeecharging.createCard", onlyTesters<createCard>},
            },
    };
}
