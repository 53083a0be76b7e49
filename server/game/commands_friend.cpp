#include "engine/core/app.h"
#include "engine/core/tabletext.h"
#include "game/rules/friends.h"
#include "server/game/battles.h"
#include "server/game/keys.h"
#include "server/game/pace.h"
#include "server/game/statistics.h"
#include "server/game/vip.h"

namespace {

constexpr int nobody = 210401, oneself = 210402, friendsAlready = 210403;

// As much of a player as others may see.
Value cardOf(const Player& player) {
    const Value info = player.info(), card = Value::of({{"uid", player.uid}});
    for (const char* field : {"nickname", "head", "headImgUrl"}) card.set(field, info[field]);
    if (const int level = vipLevelOf(player)) card.set("vipLv", level); // any level makes a VIP
    return card;
}

// Lists of uids: "friends", and "applies" of those who would like to be.
bool holds(const Player& player, const char* list, const std::string& uid) {
    const std::vector<Value>& all = player.part(list).table()->list();
    return std::find(all.begin(), all.end(), Value(uid)) != all.end();
}

void enter(const Player& player, const char* list, const std::string& uid) {
    if (!holds(player, list, uid)) player.part(list).add(uid);
}

void strike(const Player& player, const char* list, const std::string& uid) {
    const Value left = Value::of();
    for (const Value& one : player.part(list).table()->list())
        if (one.text() != uid) left.add(one);
    player.setPart(list, left);
}

void forgetOldApplies(const Player& player) {
    const std::vector<Value>& all = player.part("applies").table()->list();
    if (all.size() <= mostApplies) return;
    const Value kept = Value::list();
    for (size_t i = all.size() - mostApplies; i < all.size(); ++i) kept.add(all[i]);
    player.setPart("applies", kept);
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

// Each friend apart: a phone answers by itself whoever calls while its player is busy.
bool mayReach(Request& request, const std::string& uid, const char* by) {
    return request.server.keep<Pace>().allows(request.player->uid + " " + by + " " + uid);
}

// The card with where the player is.
Value recordOf(GameServer& server, const Player& player) {
    const Value card = cardOf(player);
    card.set("status", presenceOf(server, player));
    return card;
}

// A list of uids as cards, from the one behind the first `skip`.
Value cards(Request& request, const char* part, int skip) {
    const Value all = Value::of();
    const std::vector<Value>& uids = request.player->part(part).table()->list();
    for (size_t i = static_cast<size_t>(std::max(0, skip)); i < uids.size(); ++i) {
        const Player* other = request.server.players.find(uids[i].text());
        if (other) all.add(recordOf(request.server, *other));
    }
    return withData(all);
}

Value getList(Request& request) {
    return cards(request, "friends", request.args["count"].whole());
}

Value getApplyList(Request& request) {
    forgetOldApplies(*request.player); // of earlier times, when there was no end to them
    return cards(request, "applies", 0);
}

constexpr size_t longestStatus = 500; // bytes: a kind of place, and the key of its name

// Friends hear at once where a player has gone. Of who never stands still they hear the newest, now and then.
class Moves {
  public:
    explicit Moves(GameServer& server) : server_(server) {}

    void tell(const std::string& uid) {
        const Player* player = server_.players.find(uid);
        if (!player || late_.contains(uid)) return;
        if (server_.keep<Pace>().allows("status " + uid)) return tellFriends(server_, *player);
        late_.insert(uid);
        server_.agent->after(1, [this, uid] {
            late_.erase(uid);
            tell(uid);
        });
    }

  private:
    GameServer& server_;
    std::set<std::string> late_;
};

Value statusFriend(Request& request) {
    const Value presence = Value::of({{"type", request.args["type"]}, {"args", request.args["args"]}});
    if (stringize(presence).size() > longestStatus) return failed(errors::badArguments);
    Session& session = request.server.session(request.player->uid);
    if (!session.presence.isTable())
        session.evLeft.add([&server = request.server, uid = request.player->uid] {
            if (const Player* player = server.players.find(uid)) tellFriends(server, *player);
        });
    session.presence = presence;
    request.server.keep<Moves>().tell(request.player->uid);
    return done();
}

Value applyFriend(Request& request) {
    const Player* other = request.server.players.named("nickname", request.args["nickname"].text());
    if (!other) return failed(nobody);
    if (other->uid == request.player->uid) return failed(oneself);
    if (holds(*request.player, "friends", other->uid)) return failed(friendsAlready);
    if (holds(*other, "applies", request.player->uid))
        return withData(Value::of()); // who knows of it already
    // Accounts are quickly made: many of one home would drown another's line, and push all others off the list.
    if (!request.server.keep<Pace>().allows("friend " + other->uid + " " + request.client.peer, 10, 10))
        return failed(errors::tooMuch);
    enter(*other, "applies", request.player->uid);
    forgetOldApplies(*other);
    request.server.push(other->uid, "friend.pushApplyFriend", withData(cardOf(*request.player)));
    return withData(Value::of());
}

Value agreeFriend(Request& request) {
    const std::string& uid = request.args["uid"].text();
    const Player* other = request.server.players.find(uid);
    if (!other || !holds(*request.player, "applies", uid)) return failed(nobody);
    strike(*request.player, "applies", uid);
    strike(*other, "applies", request.player->uid); // both may have asked
    enter(*request.player, "friends", uid);
    enter(*other, "friends", request.player->uid);
    request.server.push(uid, "friend.pushAgreeFriend", withData(recordOf(request.server, *request.player)));
    return withData(recordOf(request.server, *other));
}

Value refusalApplyFriend(Request& request) {
    strike(*request.player, "applies", request.args["uid"].text());
    return withData(Value::of());
}

Value deleteFriend(Request& request) {
    const std::string& uid = request.args["uid"].text();
    if (!holds(*request.player, "friends", uid)) return withData(Value::of()); // strangers hear nothing of it
    strike(*request.player, "friends", uid);
    if (const Player* other = request.server.players.find(uid)) {
        strike(*other, "friends", request.player->uid);
        request.server.push(uid, "friend.pushDeleteFriend",
                            withData(Value::of({{"uid", request.player->uid}})));
    }
    return withData(Value::of());
}

Value getFriendInfo(Request& request) {
    const Player* other = request.server.players.find(request.args["uid"].text());
    if (!other) return failed(nobody);
    const Value card = cardOf(*other), info = other->info();
    for (const char* field : {"lv", "exp"}) card.set(field, info[field]);
    card.set("info", statInfoOf(*other));
    card.set("titleRole", titleRoleOf(*other));
    card.set("masterRing", other->part("master")["masterRing"]);
    return withData(card);
}

// Nothing when nobody has played this one yet.
Value getLastPvpPlayer(Request& request) {
    const Player* other = request.server.players.find(request.player->part("social")["rival"].text());
    return withData(other ? Value::of({{"nickname", other->info()["nickname"]}}) : Value::of());
}

constexpr size_t longestChat = 4000; // bytes: a phone's field takes a thousand letters of any language
// A phone that has gone quiet is still spoken to for so many seconds, until the server lets go of its line.
constexpr double unheard = 90;
constexpr size_t mostUnheard = 100; // lines for one phone, whoever floods it
constexpr double remembered = 3600; // seconds, for a phone that was put away

// What was said of late to phones that may not have heard it. They know each line by its number.
class Talk {
  public:
    explicit Talk(GameServer& server)
        : server_(server), last_(static_cast<double>(std::stoll(keys::random().substr(0, 11), nullptr, 16))) {
        server_.evCommit.add([this](bool isSaved) {
            for (auto& [uid, line] : std::exchange(said_, {}))
                if (isSaved) keep(lines_[uid], line); // else it is asked for again
        });
        server_.agent->onTimer(60, [this] {
            std::erase_if(lines_, [this](const auto& one) {
                const double most = server_.isOnline(one.first) ? unheard : remembered;
                return app().time() - one.second.back().at > most;
            });
        });
    }

    void say(const std::string& uid, const Value& message) {
        message.set("number", ++last_);
        said_.push_back({uid, {server_.session(uid).logins, app().time(), message}});
        server_.push(uid, "friend.pushChatFriend", withData(message));
    }

    // A game that was started anew shows no old talk. Of who was away for minutes the session is a new one, without a
    // login: the game is still the same.
    void tell(const std::string& uid) {
        const auto found = lines_.find(uid);
        if (found == lines_.end()) return;
        const Session& session = server_.session(uid);
        if (session.logins > 0)
            std::erase_if(found->second, [&](const Line& one) { return one.login != session.logins; });
        for (const Line& one : found->second)
            if (one.at > session.lostAt - unheard)
                server_.push(uid, "friend.pushChatFriend", withData(one.message));
        if (found->second.empty()) lines_.erase(found);
    }

  private:
    struct Line {
        int login; // of who hears it
        double at; // app time
        Value message;
    };

    static void keep(std::vector<Line>& lines, const Line& line) {
        std::erase_if(lines, [&](const Line& one) { return one.at < line.at - unheard; });
        lines.push_back(line);
        if (lines.size() > mostUnheard) lines.erase(lines.begin());
    }

    GameServer& server_;
    // The latest number. The first is drawn, or phones would take a new run's lines for those of an earlier one.
    double last_;
    std::vector<std::pair<std::string, Line>> said_; // in this frame
    std::map<std::string, std::vector<Line>> lines_; // by who hears them
};

void tell(GameServer& server, const Player& player) {
    server.keep<Talk>().tell(player.uid);
}

Value chatFriend(Request& request) {
    const std::string &uid = request.args["uid"].text(), &chat = request.args["chat"].text();
    if (!holds(*request.player, "friends", uid) || !request.server.isOnline(uid))
        return failed(errors::friendAway);
    if (chat.empty() || chat.size() > longestChat) return failed(errors::badArguments);
    if (!mayReach(request, uid, "chat")) return failed(errors::tooMuch);
    request.server.keep<Talk>().say(uid, Value::of({{"uid", request.player->uid}, {"chat", chat}}));
    return withData(Value::of({{"chat", chat}}));
}

// Friends hear of one another without being asked.
Value subscribe(Request&) {
    return withData(Value::of());
}

// The steps of an invitation to a battle: each is told to the other player, who must be a friend.
template <const char* news> Value pass(Request& request) {
    const std::string& uid = request.args["uid"].text();
    if (!holds(*request.player, "friends", uid) || !request.server.isOnline(uid))
        return failed(errors::friendAway);
    if (!mayReach(request, uid, news)) return failed(errors::tooMuch);
    request.server.push(uid, news, withData(Value::of({{"uid", request.player->uid}})));
    return withData(Value::of());
}

// The friend may have agreed a moment before, and wait at the table.
template <const char* news> Value end(Request& request) {
    request.server.keep<Battles>().standUp(request.player->uid);
    return pass<news>(request);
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
                {"friend.getFriendInfo", getFriendInfo, Command::asks},
                {"friend.getLastPvpPlayer", getLastPvpPlayer, Command::asks},
                {"friend.applyFriend", applyFriend},
                {"friend.agreeFriend", agreeFriend},
                {"friend.refusalApplyFriend", refusalApplyFriend},
                {"friend.deleteFriend", deleteFriend},
                {"friend.chatFriend", chatFriend},
                {"friend.agreeFriendSubscribe", subscribe, Command::asks},
                {"friend.removeFriendSubscribe", subscribe, Command::asks},
                {"friend.statusFriend", statusFriend, Command::asks},
                {"friend.applyFriendBattle", pass<applied>},
                {"friend.agreeFriendBattle", pass<agreed>},
                {"friend.refusalFriendBattle", end<refused>},
                {"friend.cancelFriendBattle", end<cancelled>},
            },
        .tell = tell,
    };
}
