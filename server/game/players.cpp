#include "server/game/players.h"

#include "engine/core/tabletext.h"
#include "engine/io/files.h"
#include "framework/log/log_manager.h"
#include "server/game/command.h"
#include "server/game/keys.h"

Value Player::part(const std::string& name) const {
    const Value found = data[name];
    if (found.isTable()) return found;
    const Value made = Value::of();
    data.set(name, made);
    return made;
}

namespace {

// Gives the player what the features keep from the first day on and is not there yet.
void complete(const Player& player) {
    for (const Feature& feature : allFeatures())
        for (const Part& part : feature.parts) {
            const Value has = player.data[part.name], fresh = part.fresh();
            if (!has.isTable()) {
                player.data.set(part.name, fresh);
                continue;
            }
            for (const Value::Field& one : fresh.table()->fields())
                if (has.table()->get(one.key).isNothing()) has.set(one.key, one.value);
        }
}

} // namespace

Players::Players(std::string file) : file_(std::move(file)) {
    if (file_.empty() || !files::exists(file_)) return;
    std::string text, error = "no access";
    const bool opened = files::read(file_, text);
    const Value all = opened ? evalTable(text, error) : Value();
    if (!error.empty()) {
        print(Category::DEFAULT, Level::ERROR, file_, " can't be read and is kept as it was: ", error);
        // Nothing may take its place before there is a copy.
        if (!opened || !files::write(file_ + ".broken", text).empty()) file_.clear();
        return;
    }
    saved_ = std::move(text);
    take(all);
}

void Players::take(const Value& all) {
    lastUid_ = all["lastUid"].whole(lastUid_);
    players_.clear();
    if (const Table* table = all["players"].table())
        for (const Value::Field& one : table->fields())
            complete(players_[one.key.text()] = {one.key.text(), one.value});
}

bool Players::save() {
    if (file_.empty()) return true;
    const Value all = Value::of(), table = Value::of({{"lastUid", lastUid_}, {"players", all}});
    for (const auto& [uid, player] : players_) all.set(uid, player.data);
    std::string text = stringize(table);
    if (text == saved_) return true;
    if (const std::string error = files::write(file_, text); !error.empty()) {
        print(Category::DEFAULT, Level::ERROR, "The players can't be saved: ", error);
        take(evalTable(saved_, text));
        return false;
    }
    saved_ = std::move(text);
    return true;
}

Player& Players::create(bool grown) {
    const std::string uid = std::to_string(++lastUid_);
    Player& player = players_[uid] = {uid, Value::of()};
    player.info().set("uid", uid);
    complete(player);
    if (grown)
        for (const Feature& feature : allFeatures())
            for (const Part& part : feature.parts)
                if (part.grow) part.grow(player);
    return player;
}

Player* Players::find(const std::string& uid) {
    const auto found = players_.find(uid);
    return found == players_.end() ? nullptr : &found->second;
}

Player* Players::named(const std::string& kind, const std::string& name) {
    if (name.empty()) return nullptr;
    for (auto& [uid, player] : players_)
        if (player.data["names"][kind].text() == name) return &player;
    return nullptr;
}

void Players::setName(const Player& player, const std::string& kind, const std::string& name) {
    player.part("names").set(kind, name);
}

// The uid in front says whose digest to compare with.
std::string Players::newKey(const Player& player, const std::string& kind) {
    const std::string key = player.uid + "-" + keys::random();
    player.part("keys").set(kind, keys::seal(key));
    return key;
}

Player* Players::opened(const std::string& kind, const std::string& key) {
    Player* player = find(key.substr(0, key.find('-')));
    return player && keys::opens(player->data["keys"][kind].text(), key) ? player : nullptr;
}

void Players::setPassword(const Player& player, const std::string& password) {
    player.part("keys").set("password", keys::sealPassword(password));
}

bool Players::passwordOpens(const Player& player, const std::string& password) const {
    return keys::opens(player.data["keys"]["password"].text(), password);
}
