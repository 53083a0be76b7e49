// What a starting game asks for, one after the other: the player's things as they are kept.
#include "server/game/record.h"
#include "server/game/server.h"

namespace {

// A part of the player's data under the name by which the client reads it.
template <const char* part, const char* name> Value partAs(Request& request) {
    return withData(Value::of({{name, request.player->part(part)}}));
}

constexpr char cues[] = "cues", ownedCues[] = "ownedCues";
constexpr char equips[] = "equips", ownedBackPack[] = "ownedBackPack";
constexpr char masterVideos[] = "masterVideos", ownedMasterVideo[] = "ownedMasterVideo";
constexpr char famous[] = "famous", famousLevelProgress[] = "famousLevelProgress";
constexpr char props[] = "props", propsBackPack[] = "propsBackPack";

Value getAllGameUnitState(Request&) {
    return withData(Value::of({{"entrance", true}, {"slotNewGame", true}}));
}

Value initVipInfo(Request& request) {
    return withData(request.player->info()["vipInfo"]);
}

Value addBaseEquip(Request& request) {
    return withData(addBaseEquips(request.player->data));
}

Value getMasterProgress(Request& request) {
    return withData(request.player->part("master"));
}

Value getLadderInfo(Request& request) {
    return withData(Value::of(
        {{"nickname", request.player->info()["nickname"]}, {"ladder", request.player->part("ladder")}}));
}

Value getIsGamingStatus(Request&) {
    return withData(Value::of({{"isGaming", false}}));
}

} // namespace

std::vector<Command> commandsOf_loading() {
    return {
        {"newGames.getAllGameUnitState", getAllGameUnitState, Command::asks},
        {"vip.initVipInfo", initVipInfo, Command::asks},
        {"cue.getOwnedCues", partAs<cues, ownedCues>, Command::asks},
        {"equip.getOwnedEquips", partAs<equips, ownedBackPack>, Command::asks},
        {"equip.addBaseEquip", addBaseEquip},
        {"master.getLevelProgress", getMasterProgress, Command::asks},
        {"master.getOwnedMasterVideo", partAs<masterVideos, ownedMasterVideo>, Command::asks},
        {"famous.getLevelProgress", partAs<famous, famousLevelProgress>, Command::asks},
        {"ladder.getLadderInfo", getLadderInfo, Command::asks},
        {"props.getPropsBackPack", partAs<props, propsBackPack>, Command::asks},
        {"play.getIsGamingStatus", getIsGamingStatus, Command::asks},
    };
}
