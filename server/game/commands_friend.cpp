#include "server/game/server.h"

namespace {

constexpr int friendAway = 1007;

// As much of a player as others may see.
Value cardOf(const Player& player) {
    const Value info = player.info(), card = Value::of({{"uid", player.uid}});
    for (const char* field : {"nickname", "head", "headImgUrl", "vipLv"}) card.set(field, info[field]);
    return card;
}

bool areFriends(const Player& player, const std::string& uid) {
    for (const Value& one : player.part("friends").table()->list())
        if (one.text() == uid) return true;
    return false;
}

Value presenceOf(GameServer& server, const Player& player) {
    const Value& presence = server.session(player.uid).presence;
    return presence.isTable() ? presence : Value::of({{"type", "offline"}, {"number", 0}});
}

void tellFriends(GameServer& server, const Player& player) {
    const Value presence = presenceOf(server, player);
    for (const Value& uid : player.part("friends").table()->list()) {
        const Value news = Value::of({{"uid", player.uid}});
        for (const char* field : {"type", "number", "args"}) news.set(field, presence[field]);
        server.push(uid.text(), "friend.pushStatusFriend", withData(news));
    }
}

// A list of uids as cards, from the one behind the first `skip`.
Value cards(Request& request, const char* part, int skip) {
    const Value all = Value::of();
    const std::vector<Value>& uids = request.player->part(part).table()->list();
    for (size_t i = static_cast<size_t>(std::max(0, skip)); i < uids.size(); ++i) {
        const Player* other = request.server.players.find(uids[i].text());
        if (!other) continue;
        const Value card = cardOf(*other);
        card.set("status", presenceOf(request.server, *other));
        all.add(card);
    }
    return withData(all);
}

Value getList(Request& request) {
    return cards(request, "friends", request.args["count"].whole());
}

Value getApplyList(Request& request) {
    return cards(request, "applies", 0);
}

Value statusFriend(Request& request) {
    Session& session = request.server.session(request.player->uid);
    if (!session.presence.isTable())
        session.evLeft.add([&server = request.server, uid = request.player->uid] {
            if (const Player* player = server.players.find(uid)) tellFriends(server, *player);
        });
    session.presence = Value::of({{"type", request.args["type"]}, {"args", request.args["args"]}});
    tellFriends(request.server, *request.player);
    return done();
}

// The steps of an invitation to a battle: each is told to the other player, who must be a friend.
template <const char* news> Value pass(Request& request) {
    const std::string& uid = request.args["uid"].text();
    if (!areFriends(*request.player, uid) || !request.server.isOnline(uid)) return failed(friendAway);
    request.server.push(uid, news, withData(Value::of({{"uid", request.player->uid}})));
    return withData(Value::of());
}

constexpr char applied[] = "friend.pushApplyFriendBattle", agreed[] = "friend.pushAgreeFriendBattle";
constexpr char refused[] = "friend.pushRefusalFriendBattle", cancelled[] = "friend.pushCancelFriendBattle";

} // namespace

Feature featureOf_friend() {
    return {
        .commands =
            {
                {"friend.getList", getList, Command::asks},
                {"friend.getApplyList", getApplyList, Command::asks},
                {"friend.statusFriend", statusFriend, Command::asks},
                {"friend.applyFriendBattle", pass<applied>},
                {"friend.agreeFriendBattle", pass<agreed>},
                {"friend.refusalFriendBattle", pass<refused>},
                {"friend.cancelFriendBattle", pass<cancelled>},
            },
    };
}
