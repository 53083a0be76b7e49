// The backpack of props, and what they are good for.
#include "game/rules/clubs.h"
#include "game/rules/cue_state.h"
#include "server/game/chests.h"
#include "server/game/clubtasks.h"
#include "server/game/names.h"
#include "server/game/prizes.h"
#include "server/game/rewards.h"
#include "server/game/shop.h"
#include "server/game/testers.h"

namespace {

// Uses up props from the backpack. A command settles the kind of prop, from the request, as a
// fixed word or from the stack at a given place; then use finds the item, looks up the kind in the
// table of uses and runs its handler. The handler does its work first, and one prop is taken only
// if its reply carries no error. So a handler must refuse before it changes anything, and must
// answer with a data table, into which use writes propsIndex.
Value getPropsBackPack(Request& request) {
    return withData(Value::of({{"propsBackPack", request.player->part("props")}}));
}

// Index 0 means any place: the first stack of that kind is taken. The empty text is static because
// a reference to it is returned.
const std::string& itemAt(const Player& player, const std::string& indexType, int64_t index) {
    static const std::string none;
    for (const Value& stack : player.part("props").table()->list())
        if (stack["indexType"].text() == indexType && (!index || equipIndex(stack["index"]) == index))
            return stack["itemID"].text();
    return none;
}

Value openBox(Request& request, const std::string& item) {
    const Value reward = giveRewards(*request.player, records::byID(item)["goodsData"]["reward"]);
    return withData(withTotals(*request.player, Value::of({{"reward", reward}})));
}

// Unpaid, so neither the price nor the weekly limit applies; the card is the price. A bad or taken
// name still fails, and the card stays.
Value changeName(Request& request, const std::string&) {
    return rename(request, request.args["nickname"].text(), false);
}

Value takeVoice(Request& request, const std::string&) {
    const Value& goods = records::byID(request.args["shopId"].text());
    if (goods["basicData"]["indexType"].text() != "talkPack") return failed(errors::badArguments);
    // Checked before giving, so that a ticket isn't spent on a voice the player already has.
    if (isOwned(*request.player, goods)) return failed(errors::takenAlready);
    const Value reward = giveRewards(*request.player, goods["goodsData"]["reward"]);
    return withData(
        Value::of({{"reward", reward}, {"talkPacks", request.player->info()["talkPacks"].clone()}}));
}

// The chest is a template argument because the table of uses holds plain functions of one
// signature, with no room for a number.
template <int chest> Value openWithTicket(Request& request, const std::string&) {
    return withData(openChest(request, chest));
}

Value changeTask(Request& request, const std::string&) {
    const int room = request.args["clubId"].whole();
    if (room < 1 || room > clubRooms) return failed(errors::badArguments);
    // Cloned because use adds propsIndex to the data, which must not end up in the stored task.
    return withData(clubTasks::renew(*request.player, room).clone());
}

// The number of a phone, or of whoever is called about a prize.
bool hasPhoneNumber(const Request& request) {
    const std::string& phone = request.args["phoneNumber"].text();
    // Only length and characters are checked: "+12345" passes with its six, "12 34 56" fails for
    // its spaces.
    return phone.size() >= 6 && phone.size() <= 20 && phone.find_first_not_of("+0123456789") == phone.npos;
}

Value sendPrize(Request& request, const std::string& item) {
    if (!hasPhoneNumber(request)) return failed(errors::badArguments);
    request.server.keep<PrizeOrders>().add(*request.player, item, request.args["phoneNumber"].text());
    // Empty, but a table, so that use can add propsIndex.
    return withData(Value::of());
}

// What becomes of one of that kind. A refusal leaves it in the backpack.
struct Use {
    const char* indexType;
    Value (*use)(Request& request, const std::string& item);
};
// A kind that isn't listed here is refused with notHere and stays in the backpack.
constexpr Use uses[] = {
    {"giftBox", openBox},
    {"renameCard", changeName},
    {"voiceTicket", takeVoice},
    {"prize", sendPrize},
    {"item", sendPrize},
    {"taskRenewCard", changeTask},
    {"bronzeLottery", openWithTicket<1>},
    {"silverLottery", openWithTicket<2>},
    {"goldenLottery", openWithTicket<3>},
};

Value use(Request& request, const std::string& kind) {
    const Player& player = *request.player;
    const int64_t index = equipIndex(request.args["index"]);
    // A copy, since handlers may change the backpack that the text lies in.
    const std::string item = itemAt(player, kind, index);
    if (item.empty()) return failed(errors::noProp);
    for (const Use& one : uses)
        if (kind == one.indexType) {
            const Value reply = one.use(request, item);
            // Taken from the same kind and index that the item was found by.
            if (reply["err"].isNothing()) reply["data"].set("propsIndex", takeProp(player, kind, index));
            return reply;
        }
    return failed(errors::notHere);
}

Value useProps(Request& request) {
    return use(request, request.args["indexType"].text());
}

// Whatever lies at that place.
Value usePropsAndGetReward(Request& request) {
    const int64_t index = equipIndex(request.args["index"]);
    for (const Value& stack : request.player->part("props").table()->list())
        if (equipIndex(stack["index"]) == index) return use(request, std::string(stack["indexType"].text()));
    return failed(errors::noProp);
}

// The kind is fixed, so this leads to sendPrize and needs a phone number.
Value usePropsPrepaiedCard(Request& request) {
    return use(request, "item");
}

Value noProps() {
    return Value::of();
}

// Something of each kind.
void grow(const Player& player) {
    // Four of each, twelve props in all.
    for (const char* id : {"15801007", "15801008", "15802002"}) give(player, {"goods", id, "", 4, false});
}

} // namespace

// usePropsAndGetReward takes any kind of prop by its place alone, and is registered through
// onlyTesters.
Feature featureOf_props() {
    return {
        .commands =
            {
                {"props.getPropsBackPack", getPropsBackPack, Command::asks},
                {"props.useProps", useProps},
                {"props.usePropsPrepaiedCard", usePropsPrepaiedCard},
                {"props.usePropsAndGetReward", onlyTesters<usePropsAndGetReward>},
            },
        .parts = {{"props", noProps, grow}},
    };
}
