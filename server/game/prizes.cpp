#include "server/game/prizes.h"

#include "engine/io/files.h"
#include "framework/log/log_manager.h"
#include "game/rules/records.h"
#include "server/game/rewards.h"

#include <algorithm>
#include <set>

namespace {

constexpr const char* folder = "data://prizes/";

// In English, as the package has it: "${ID_00000838}" is a key.
std::string nameOf(const std::string& itemID) {
    const std::string& name = records::byID(itemID)["basicData"]["name"].text();
    const std::string key = name.size() > 3 ? name.substr(2, name.size() - 3) : "";
    return records::module("data.strings@(en-US)")[key].text(name) + " (" + itemID + ")";
}

// Whoever makes up players for prizes has little to show: a few days, people of one address, one phone for all.
constexpr int fewDays = 3;
constexpr size_t fewAddresses = 5;

// How the player has played, in matches of all modes, and how many players have sent prizes to that phone.
std::string judge(const Player& player, size_t owners) {
    const Value played = player.part("played");
    const std::vector<Value::Field>& met = played["met"].table()->fields();
    std::set<int> elsewhere;
    for (const Value::Field& one : met)
        if (one.value.whole() != 0) elsewhere.insert(one.value.whole());
    const int days = played["days"].whole();
    const bool isDoubtful = days < fewDays || elsewhere.size() < fewAddresses || owners > 1;
    std::string text = isDoubtful ? "\nLook before you send it.\n" : "\n";
    for (const auto& [what, count] : std::initializer_list<std::pair<const char*, size_t>>{
             {"Days played: ", days},
             {"Matches: ", played["matches"].whole()},
             {"Balls potted: ", played["pots"].whole()},
             {"People met: ", met.size()},
             {"Other addresses that they came from: ", elsewhere.size()},
             {"Players who had prizes sent to this phone: ", owners}})
        text += what + std::to_string(count) + "\n";
    return text;
}

} // namespace

// Of a server that forgets its players nobody expects anything.
PrizeOrders::PrizeOrders(GameServer& server) : server_(server) {
    if (server.settings.file.empty()) return;
    server.agent->onTimer(1, [this] {
        const std::vector<Value::Field>& all = server_.players.own("prizes").table()->fields();
        if (std::any_of(all.begin(), all.end(), [](const Value::Field& one) { return one.value.isTable(); }))
            server_.apart([this] { write(); });
    });
}

void PrizeOrders::add(const Player& player, const std::string& itemID, const std::string& phone) {
    const Value orders = server_.players.own("prizes");
    const int number = orders["last"].whole() + 1;
    orders.set("last", number);
    const Value phones = server_.players.own("prizePhones");
    // However it is written, with its country or without.
    std::string digits = phone;
    std::erase(digits, '+');
    const std::string mark = std::to_string(markOf(digits.substr(std::max<size_t>(digits.size(), 8) - 8)));
    if (!phones[mark].isTable()) phones.set(mark, Value::of());
    phones[mark].set(player.uid, true);
    orders.set(serverDate() + "-" + std::to_string(number),
               Value::of({{"text", nameOf(itemID) + "\nto " + phone + "\nfor " +
                                       player.info()["nickname"].text() + ", player " + player.uid + "\n" +
                                       judge(player, phones[mark].table()->fields().size())}}));
}

// All that is there by now is on the disk. Written again after a kill, under the same name.
void PrizeOrders::write() {
    const Value orders = server_.players.own("prizes");
    std::erase_if(written_, [&](const std::string& name) { return orders[name].isNothing(); });
    const std::vector<Value::Field> all = orders.table()->fields();
    for (const Value::Field& one : all) {
        if (!one.value.isTable()) continue;
        const std::string name = one.key.text();
        std::string error;
        if (!written_.contains(name)) {
            error = files::makeFolder(folder);
            if (error.empty()) error = files::write(folder + name + ".txt", one.value["text"].text());
        }
        if (!error.empty() && !std::exchange(isFull_, true))
            print(Category::DEFAULT, Level::ERROR, "Orders for prizes wait in players.db: ", error);
        if (!error.empty()) return;
        isFull_ = false;
        written_.insert(name);
        orders.set(one.key, nullptr);
    }
}
