/*
 * Keeps a map of entries for every round, fed by server pushes and by replies to requests. Whole
 * lists of players go through enterAll into the first round's map; news from the running league
 * goes through merge, which builds a later round's entry on what is known from the rounds before.
 * The push handlers store first and fire their event afterwards, so a listener that reads the
 * getters finds the new state. Outcome, history and the number still in are worked out from the
 * maps at each call.
 */
#include "game/league/net_league.h"

#include "framework/log/log_manager.h"
#include "game/session/config_reward.h"
#include "game/session/user_info.h"

#include <algorithm>
#include <set>

namespace {
// Whether the brackets have a place for it.
bool isEntry(const Value& entry) {
    const int round = entry["progress"].whole(), part = entry["part"].whole(), pos = entry["pos"].whole();
    // Two players share a part, so round 8 has parts 1 to 4, round 4 has 1 and 2, and the final
    // has just 1. Part 3 in round 4 is refused, as 3 > 4 / 2.
    const bool isRight = entry["uid"].isText() && (round == 8 || round == 4 || round == 2) && part >= 1 &&
                         part <= round / 2 && entry["group"].whole() == 1 && (pos == 1 || pos == 2);
    if (!isRight) print(Category::LOGIC, Level::WARN, "the league has no place for ", entry["uid"].text());
    return isRight;
}

std::vector<Value> entriesOf(const Value& list) {
    // Anything but a table gives an empty list, which enterAll takes as no news.
    std::vector<Value> entries = list.isTable() ? list.table()->list() : std::vector<Value>();
    std::erase_if(entries, [](const Value& one) { return !isEntry(one); });
    return entries;
}

bool isOut(const Value& entry) {
    return entry["status"].text() == "out";
}
} // namespace

Net_league::Net_league() {
    // After an absence it brings all who are there by now.
    onPush("play.otherApply", [this](const Value& message) {
        // The empty league name keeps the lists: enterAll then neither changes league_ nor
        // forgets.
        if (message["playerInfo"].isTable()) enterAll(message["playerInfo"], {});
        if (isEntry(message["data"])) enter(message["data"]);
        evApply();
    });
    onPush("play.otherCancel", [this](const Value& message) {
        playerList_[leagueMaxNum_].erase(message["data"]["uid"].text());
        evOneExit();
        // Why the player is out of it, who hasn't asked for that.
        if (const Value& why = message["data"]["err"]; why.truth() && showServerError) showServerError(why);
    });
    // Brings everybody who takes part, and what the player has left after paying for it.
    onPush("play.full", [this](const Value& message) {
        // hasBegun compares full_ with league_, and enterAll sets league_ to this same name in the
        // next step.
        full_ = message["league"].text();
        enterAll(message["data"], full_);
        userInfo().updateUserInfo(message);
        evFull(playerList_[leagueMaxNum_]);
    });
    onPush("play.agenda", [this](const Value& message) {
        const Value& news = message["data"];
        for (int i = 1; i <= news.size(); ++i) merge(news[i]);
        evInfoChange(message["data"]);
    });
    // May come again after a lost line.
    onPush("play.agendReward", [this](const Value& message) {
        rewardInfo_ = message["data"];
        const std::string& league = rewardInfo_["league"].text();
        // The exchange notes the league and compares in one go. The first push finds another name
        // in booked_ and books the reward; a repeat finds its own name and skips that. A reward
        // without a league name is booked whenever it comes.
        if (league.empty() || std::exchange(booked_, league) != league)
            Config_reward::bookReward(rewardInfo_["reward"]);
        userInfo().updateUserInfo(rewardInfo_);
        evReward();
    });
    onPush("play.beginLeague", [this](const Value& message) {
        // A repeat of the match that takeMatch has handed out is dropped, so the player isn't sent
        // into it twice.
        if (message["data"]["serverid"].text() == taken_) return;
        match_ = message["data"];
        evEnterGame();
    });
}

void Net_league::forget() {
    // Empties the maps but keeps the keys 8, 4 and 2, because the getters use at(), which throws
    // on a missing key. booked_ and taken_ stay too, so late repeats are still recognised.
    for (auto& [round, players] : playerList_) players.clear();
    rewardInfo_ = Value::of();
    match_ = {};
}

Value Net_league::takeMatch() {
    // The id has to be noted before the record is given away. A second call returns nothing until
    // another match is pushed.
    if (match_.isTable()) taken_ = match_["serverid"].text();
    return std::exchange(match_, {});
}

void Net_league::applyLeague(int room, int mode, Callback callback) {
    forget();
    sendRequest(
        [this, callback = std::move(callback)](const Value& error, const Value& reply) {
            // After a lost line all eight may have been told already: the answer is older, and knows fewer.
            if (const std::string& league = reply["league"].text(); league.empty() || league != league_)
                enterAll(reply["playerInfo"], league);
            // Runs after the lists are filled, so the caller can read them at once.
            callback(error, reply);
        },
        "play.applyLeague", Value::of({{"room", room}, {"id", mode}}));
}

// The record that was read at the login may be older than the prize.
void Net_league::takeUp(std::function<void()> done) {
    sendRequest(
        [this, done = std::move(done)](const Value&, const Value& reply) {
            const Value& league = reply["data"]["info"];
            if (reply["data"]["pvpType"].text() == "league") {
                curMode_ = league["mode"].whole(1);
                enterAll(league["data"], league["league"].text());
                // Has to follow enterAll, since merge passes over everybody who isn't in the first
                // round's map.
                for (int i = 1; i <= league["agenda"].size(); ++i) merge(league["agenda"][i]);
                // The reward and the match are set after enterAll, whose forget would wipe them
                // when the league is a new one.
                rewardInfo_ = league["reward"].isTable() ? league["reward"] : Value::of();
                // Marks the reward as booked without booking it, so that a push of the same one
                // doesn't pay again.
                booked_ = rewardInfo_["league"].text();
                match_ = league["match"];
                userInfo().updateUserInfo(league);
            }
            // Called in either case, also when there was no league to take up.
            done();
        },
        "play.getIsGamingStatus");
}

void Net_league::selfLeave(int room, int mode, Callback callback) {
    const Value args = Value::of({{"room", room}, {"id", mode}});
    if (callback)
        sendRequest(std::move(callback), "play.cancelLeague", args);
    else
        sendQuietly(nullptr, "play.cancelLeague", args);
}

void Net_league::quitLeague(Callback callback) {
    // Otherwise takeMatch could still hand out a match of the league that was left.
    match_ = {};
    if (callback)
        sendRequest(std::move(callback), "play.quitLeague");
    else
        sendQuietly(nullptr, "play.quitLeague");
}

void Net_league::timeLose(const Value& serverid, Callback callback) {
    sendQuietly(std::move(callback), "play.timeLose", Value::of({{"serverid", serverid}}));
}

// Who takes part.

// Whoever isn't among them has left meanwhile. Those of another league are forgotten.
void Net_league::enterAll(const Value& entries, const std::string& league) {
    if (!league.empty() && std::exchange(league_, league) != league) forget();
    const std::vector<Value> all = entriesOf(entries);
    // A list without a valid entry changes nobody; going on would erase every known player.
    if (all.empty()) return;
    std::erase_if(playerList_[leagueMaxNum_], [&](const auto& known) {
        return std::none_of(all.begin(), all.end(),
                            [&](const Value& one) { return one["uid"].text() == known.first; });
    });
    for (const Value& one : all) enter(one);
}

void Net_league::enter(const Value& entry) {
    // For a new uid this makes an empty entry, which doesn't count as out.
    Value& known = playerList_[leagueMaxNum_][entry["uid"].text()];
    // A league that runs tells how far everybody is separately.
    if (isOut(known)) entry.set("status", "out");
    known = entry;
}

// An entry brings only what has changed since the round before. Whoever isn't in the league is passed over.
void Net_league::merge(const Value& entry) {
    const std::string& uid = entry["uid"].text();
    const int round = entry["progress"].whole();
    if (!playerList_[leagueMaxNum_].contains(uid)) return;
    Value fresh = entry;
    // Walks from the first round down to the entry's own, and the last hit wins. For a player
    // known in 8 and 4, news of round 2 starts from a copy of the entry in 4. The clone keeps the
    // older round's entry unchanged. Stopping at 1 matters when progress is missing: size would
    // reach 0 and halve to 0 forever.
    for (int size = leagueMaxNum_; size >= std::max(round, 1); size /= 2)
        if (const auto list = playerList_.find(size); list != playerList_.end() && list->second.contains(uid))
            fresh = list->second.at(uid).clone();
    // These names are tried even if the copy lacks them; of other fields, those that the copy has
    // already are taken over.
    std::set<std::string> fields{"progress", "part", "group", "pos", "status", "head", "headImgUrl"};
    for (const Value::Field& one : fresh.table()->fields()) fields.insert(one.key.text());
    for (const std::string& field : fields)
        if (entry[field].truth()) fresh.set(field, entry[field]);
    // Checked after the merging, as the news alone may lack part or pos. It also keeps rounds
    // other than 8, 4 and 2 out of the map.
    if (isEntry(fresh)) playerList_[round][uid] = fresh;
}

int Net_league::getPlayerCurProgress(const std::string& uid) const {
    // Asks from the final backwards. An unknown uid gives 8 as well.
    return playerList_.at(2).contains(uid) ? 2 : playerList_.at(4).contains(uid) ? 4 : 8;
}

int Net_league::getCurProgress() const {
    return getPlayerCurProgress(userInfo().getUid());
}

int Net_league::getCurAlivePlayer(int round) const {
    const Players& players = playerList_.at(round);
    return static_cast<int>(
        std::count_if(players.begin(), players.end(), [](const auto& one) { return !isOut(one.second); }));
}

std::vector<Value> Net_league::getHistory(const std::string& uid) const {
    std::vector<Value> opponents;
    for (const int round : {8, 4, 2}) {
        const Players& players = playerList_.at(round);
        const auto own = players.find(uid);
        if (own == players.end()) continue;
        // The opponent has the same part and group but the other side: for part 2, pos 1 it is
        // part 2, pos 2. A round whose opponent isn't known yet adds nothing.
        for (const auto& [other, entry] : players)
            if (other != uid && entry["part"] == own->second["part"] &&
                entry["group"] == own->second["group"] && entry["pos"] != own->second["pos"])
                opponents.push_back(entry);
    }
    return opponents;
}

std::optional<bool> Net_league::getOutcome() const {
    const std::string uid = userInfo().getUid();
    const int round = getCurProgress();
    const Players& players = playerList_.at(round);
    const auto own = players.find(uid);
    if (own == players.end()) return {};
    if (isOut(own->second)) return false;
    // The final is decided once one of its players is out: with two entries and one out, 1 < 2. A
    // finalist who is still alone there gives 1 < 1, so the league goes on.
    const bool isDecided = round == 2 && getCurAlivePlayer(round) < static_cast<int>(players.size());
    // Whoever has won it is said to be in.
    return isDecided ? std::optional(own->second["status"].truth()) : std::nullopt;
}
