/*
 * Holds players as tables in memory over an SQLite database. find and create fill players_, and
 * save writes the changed records, names and queued replies in one transaction, which begin opens.
 * Events go out after the commit; a failed save rolls back and drops the changed players from
 * memory, so that the next find reads them anew. tidy and letGo together empty the memory of those
 * nobody asks for. db_ remembers an error until it is taken, so load and isFull set an earlier one
 * aside and put it back.
 */
#include "server/game/players.h"

#include "engine/core/app.h"
#include "engine/core/tabletext.h"
#include "engine/io/files.h"
#include "framework/log/log_manager.h"
#include "server/game/command.h"
#include "server/game/keys.h"
#include "server/game/rewards.h"

#include <charconv>
#include <filesystem>

namespace {

// 0 when the uid is none of ours.
int64_t numberOf(const std::string& uid) {
    // Only the spelling that to_string gives counts: "007" reads as 7 but is written "7", so it
    // yields 0. Otherwise two uids could stand for one record and be held twice in players_.
    int64_t number = 0;
    const auto [end, error] = std::from_chars(uid.data(), uid.data() + uid.size(), number);
    return error == std::errc() && end == uid.data() + uid.size() && std::to_string(number) == uid ? number
                                                                                                   : 0;
}

// Whoever looks at a player finds today's.
Player& ofToday(Player& player) {
    // The day is set before the hooks run: a hook that looks this player up again finds today's
    // and doesn't start the day a second time.
    const Value dates = player.part("dates");
    if (dates["day"].whole() == serverDay()) return player;
    dates.set("day", serverDay());
    for (const Feature& feature : allFeatures())
        if (feature.newDay) feature.newDay(player);
    return player;
}

// Gives the player what the features keep from the first day on and is not there yet.
void complete(const Player& player) {
    for (const Feature& feature : allFeatures())
        for (const Part& part : feature.parts) {
            // Only the top fields are compared. A value that is there stays, unless a table is
            // wanted and it is none. Tables inside aren't looked into, so a field added deeper
            // down doesn't reach older players from here.
            const Value has = player.data[part.name], fresh = part.fresh();
            if (!has.isTable()) {
                player.data.set(part.name, fresh);
                continue;
            }
            for (const Value::Field& one : fresh.table()->fields())
                if (const Value& kept = has.table()->get(one.key);
                    kept.isNothing() ||
                    (one.value.isTable() && !kept.isTable())) // an older server may have kept less
                    has.set(one.key, one.value);
        }
}

constexpr const char* tables[] = {
    "CREATE TABLE IF NOT EXISTS names(kind BLOB, name BLOB, record INTEGER, PRIMARY KEY(kind, name)) WITHOUT "
    "ROWID",
    "CREATE INDEX IF NOT EXISTS named ON names(record, kind)",
    "CREATE TABLE IF NOT EXISTS answers(record INTEGER, number INTEGER, reply BLOB, PRIMARY KEY(record, "
    "number)) "
    "WITHOUT ROWID",
};

constexpr double betweenLooks = 10; // seconds, whether there is room again
constexpr size_t fewAtOnce = 10;    // players that are let go in a frame

constexpr int64_t ownRecord = 0;     // before all players
constexpr int64_t mostAnswers = 100; // of a player, however few of them the phone says it has

// Whoever has lost all players wants to hear of it, not to begin anew.
std::string lossOf(const std::string& file) {
    if (file.empty()) return "";
    std::error_code none;
    const std::string path = files::path(file), copy = Copies::newest(path);
    const bool isThere = files::exists(file);
    // A missing file without a copy is a first start, but an empty file is a loss even without
    // one. When the size can't be read, file_size gives the largest number, which counts as no
    // loss.
    if (isThere ? std::filesystem::file_size(path, none) > 0 : copy.empty()) return "";
    return path + (isThere ? " is empty" : " is gone") +
           (copy.empty()
                ? ": move it away to begin without players"
                : ": put " + copy +
                      " in its place, or move that and all other copies away to begin without players");
}

} // namespace

Value Player::part(const std::string& name) const {
    const Value found = data[name];
    if (found.isTable()) return found;
    const Value made = Value::of();
    data.set(name, made);
    return made;
}

// The order of the fields in the class matters: error_ is set before db_ opens, because opening
// may make the very file that lossOf misses. After a loss db_ gets an empty path instead.
Players::Players(const std::string& file)
    : file_(file), error_(lossOf(file)), db_(file.empty() || !error_.empty() ? "" : files::path(file)),
      records_(db_) {
    if (!error_.empty()) return;
    records_.onPart = [this](int64_t id, const std::string& part, const Value& fields) {
        if (id != ownRecord) written_.emplace_back(id, part, fields);
    };
    for (const char* table : tables) db_.exec(table);
    const bool isNew = [&] { return !db_.run("SELECT 1 FROM rows").step(); }();
    if (isNew && !file.empty() && db_.error().empty()) takeOver(file.substr(0, file.rfind('.')) + ".txt");
    // Without players the highest record is 0 or nothing, so lastUid_ keeps its 100000 and the
    // first player gets 100001.
    if (auto last = db_.run("SELECT max(record) FROM rows"); last.step())
        lastUid_ = std::max(lastUid_, last.number(0));
    if (error_.empty() && !db_.error().empty()) error_ = files::path(file) + ": " + db_.error();
    // An empty file that was made just now, on a full disk, would keep the next start from beginning. Another server's
    // is only young.
    if (std::error_code none;
        !error_.empty() && !db_.isTaken() && std::filesystem::file_size(files::path(file), none) == 0)
        std::filesystem::remove(files::path(file), none);
}

// Done once: from then on there are rows.
void Players::takeOver(const std::string& file) {
    if (!files::exists(file)) return;
    std::string text, error = "no access";
    const Value all = files::read(file, text) ? evalTable(text, error) : Value();
    const Table* players = all["players"].table();
    if (!error.empty() || !players) {
        error_ = files::path(file) + " can't be taken over: " + error;
        return;
    }
    for (const Value::Field& one : players->fields()) {
        const Player player{one.key.text(), one.value};
        if (const Table* names = player.data["names"].table())
            for (const Value::Field& name : names->fields())
                setName(player, name.key.text(), name.value.text());
        player.data.set("names", nullptr);
        records_.add(numberOf(player.uid), player.data);
    }
    if (!save()) error_ = files::path(file) + " can't be taken over.";
}

void Players::begin() {
    if (!std::exchange(begun_, true)) db_.exec("BEGIN");
}

// Nobody's day turns meanwhile: what it changes would be refused, and with it whatever a player does, strokes as well.
bool Players::isFull() {
    // Inside a transaction the probe would only become part of it, so the last answer stands. It
    // also stands until looksAt_: a look at 100 s is good until 110 s.
    if (!isFull_ || begun_ || app().time() < looksAt_) return isFull_;
    // The probe's own error must not make the next save fail, nor may it hide one that was
    // waiting.
    const std::string before = db_.takeError();
    isFull_ = !db_.exec("PRAGMA user_version=1").empty(); // writes a page
    db_.takeError();
    if (!before.empty()) db_.fail(before);
    looksAt_ = app().time() + betweenLooks;
    return isFull_;
}

bool Players::save() {
    // Taken out before the early return: replies to requests that changed nothing are dropped
    // here, not carried over to a later save.
    const std::vector<KeptReply> replies = std::exchange(replies_, {});
    if (!begun_ && !records_.changed()) return true;
    begin();
    records_.write();
    for (const KeptReply& one : replies) {
        const int64_t record = numberOf(one.uid);
        // The higher of both bounds counts: for number 250 with 120 confirmed, max(120, 150)
        // removes up to 150; with 240 confirmed, up to 240.
        db_.run("DELETE FROM answers WHERE record = ? AND number <= ?")
            .put(record)
            .put(std::max(one.confirmed, one.number - mostAnswers))
            .step();
        db_.run("INSERT OR REPLACE INTO answers VALUES(?, ?, ?)")
            .put(record)
            .put(one.number)
            .put(one.reply)
            .step();
    }
    // An error still waiting from an earlier statement, such as one in setName, skips the commit,
    // so that half a change isn't kept.
    if (db_.error().empty()) db_.exec("COMMIT");
    // begun_ and written_ are reset before the events, so that a handler which changes something
    // opens a new transaction and its parts wait for the next save.
    begun_ = false;
    const std::string error = db_.takeError();
    const auto written = std::exchange(written_, {});
    // Whatever the error is, it counts as a full disk: find turns no days until a probe or a save
    // succeeds.
    isFull_ = !error.empty();
    if (error.empty()) {
        for (const auto& [id, part, fields] : written) evSaved(std::to_string(id), part, fields);
        for (const int64_t id : std::set<int64_t>(records_.written()))
            if (id != ownRecord) evChanged(std::to_string(id));
        return true;
    }
    failed_ = true;
    ++failures_;
    if (app().time() >= complainsAt_) { // a full disk fails many times a second
        print(Category::DEFAULT, Level::ERROR, "The players can't be saved in ", files::path(file_), ": ",
              error,
              ". Changes refused since this was last said: ", std::to_string(std::exchange(failures_, 0)));
        complainsAt_ = app().time() + 60;
    }
    db_.exec("ROLLBACK");
    db_.takeError(); // when it was rolled back already
    // The memory has to follow the disk: whoever's changes were undone is erased here, and so is
    // the server's own table, to be loaded again when next asked for.
    for (const int64_t id : records_.revert()) {
        players_.erase(std::to_string(id));
        if (id == ownRecord) own_ = {};
    }
    return false;
}

void Players::backUp(bool threads) {
    if (file_.empty() || !error_.empty()) return;
    if (!copies_) copies_ = std::make_unique<Copies>(files::path(file_), threads);
    const std::string error = copies_->step(db_, app().time());
    if (!error.empty())
        print(Category::DEFAULT, Level::ERROR, "No copy of ", files::path(file_), " was made: ", error);
}

std::string Players::keptReply(const std::string& uid, int64_t number) {
    auto known = db_.run("SELECT reply FROM answers WHERE record = ? AND number = ?");
    return known.put(numberOf(uid)).put(number).step() ? std::string(known.bytes(0)) : "";
}

void Players::forgetReplies(const std::string& uid) {
    std::erase_if(replies_, [&](const KeptReply& one) { return one.uid == uid; });
    begin();
    db_.run("DELETE FROM answers WHERE record = ?").put(numberOf(uid)).step();
}

// Those that anybody may have; the next one stands for who isn't known.
static constexpr int64_t firstHead = 12601002, heads = 23;

Player& Players::create(bool grown) {
    const std::string uid = std::to_string(++lastUid_);
    Player& player = players_[uid] = {uid, Value::of()};
    ++come_;
    // Set before complete, which leaves alone what is there. The head for 100001 is 12601002 +
    // 100001 % 23 = 12601022.
    player.info().set("uid", uid);
    // Those who come one after the other have different faces.
    player.info().set("head", std::to_string(firstHead + lastUid_ % heads));
    complete(player);
    records_.add(lastUid_, player.data);
    ofToday(player);
    if (!grown) return player;
    for (const Feature& feature : allFeatures())
        for (const Part& part : feature.parts)
            if (part.grow) part.grow(player);
    // Comes after the grow hooks, which may have changed the nickname; setName passes over an
    // empty one.
    setName(player, "nickname", player.info()["nickname"].text());
    return player;
}

// One record that can't be read keeps out its own player, and spoils nothing of what is being written.
Value Players::load(int64_t id) {
    const std::string before = db_.takeError();
    const Value data = records_.load(id);
    const std::string why = db_.takeError();
    if (!before.empty()) db_.fail(before);
    isUnreadable_ = !why.empty();
    if (isUnreadable_ && id == ownRecord) error_ = files::path(file_) + ": " + why;
    if (isUnreadable_ && unreadable_.insert(id).second)
        print(Category::DEFAULT, Level::ERROR, why, ". Nobody else is kept out; a copy may still have it.");
    return data;
}

Player* Players::find(const std::string& uid) {
    isUnreadable_ = false;
    if (const auto found = players_.find(uid); found != players_.end()) {
        found->second.asked = true;
        return isFull() ? &found->second : &ofToday(found->second);
    }
    const int64_t id = numberOf(uid);
    // The server's own record is 0 and a foreign uid also yields 0, so neither is loaded as a
    // player.
    const Value data = id > 0 ? load(id) : Value();
    if (!data.isTable()) return nullptr;
    Player& player = players_[uid] = {uid, data};
    ++come_;
    complete(player);
    return isFull() ? &player : &ofToday(player);
}

void Players::tidy() {
    leaving_.clear();
    // It takes two rounds to leave: the first clears asked, and the next lists the player if find
    // hasn't set it again.
    for (auto& [uid, player] : players_)
        if (!std::exchange(player.asked, false)) leaving_.push_back(uid);
}

// More than have come meanwhile, so that they never pile up.
void Players::letGo() {
    // With 25 come since the last call, up to 35 may leave.
    const size_t most = fewAtOnce + std::exchange(come_, 0);
    // Saved first, since changes not yet written would go with the player; when that fails, nobody
    // is let go here.
    if (leaving_.empty() || !save()) return;
    for (size_t i = 0; i < most && !leaving_.empty(); ++i) {
        const auto one = players_.find(leaving_.back());
        leaving_.pop_back();
        // Erased already by a failed save, or looked for since tidy.
        if (one == players_.end() || one->second.asked) continue;
        records_.forget(numberOf(one->first));
        players_.erase(one);
    }
}

Player* Players::named(const std::string& kind, const std::string& name) {
    isUnreadable_ = false;
    if (name.empty()) return nullptr;
    int64_t id = 0;
    if (auto owner = db_.run("SELECT record FROM names WHERE kind = ? AND name = ?");
        owner.put(kind).put(name).step())
        id = owner.number(0);
    return id > 0 ? find(std::to_string(id)) : nullptr;
}

void Players::setName(const Player& player, const std::string& kind, const std::string& name) {
    if (name.empty()) return;
    const int64_t id = numberOf(player.uid);
    begin();
    // A player has one name of a kind, so the old one goes first. REPLACE then takes the name even
    // from another owner, so whoever must not do that asks named, and isUnreadable, beforehand.
    db_.run("DELETE FROM names WHERE record = ? AND kind = ?").put(id).put(kind).step();
    db_.run("INSERT OR REPLACE INTO names VALUES(?, ?, ?)").put(kind).put(name).put(id).step();
}

void Players::each(const std::string& part, const std::function<void(const std::string&, const Value&)>& f) {
    records_.each(part, [&](int64_t id, const std::string&, const Value& fields) {
        if (id != ownRecord) f(std::to_string(id), fields);
    });
}

Value Players::own(const std::string& name) {
    if (!own_.isTable() && !(own_ = load(ownRecord)).isTable()) {
        own_ = Value::of();
        if (!isUnreadable_) records_.add(ownRecord, own_); // else the server ends, and what is there stays
    }
    return Player{"", own_}.part(name);
}

// The uid in front says whose digest to compare with.
std::string Players::newKey(const Player& player, const std::string& kind) {
    const std::string key = player.uid + "-" + keys::random();
    player.part("keys").set(kind, keys::seal(key));
    return key;
}

Player* Players::opened(const std::string& kind, const std::string& key) {
    // A uid has digits only, so the first dash ends it: "100001-x" asks for 100001. The kind picks
    // the digest, so a key of one kind isn't compared with another's.
    Player* player = find(key.substr(0, key.find('-')));
    return player && keys::opens(player->data["keys"][kind].text(), key) ? player : nullptr;
}
