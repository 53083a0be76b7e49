#include "server/game/prizes.h"

#include "engine/io/files.h"
#include "framework/log/log_manager.h"
#include "game/rules/records.h"
#include "server/game/rewards.h"

namespace {

constexpr const char* folder = "data://prizes/";

// In English, as the package has it: "${ID_00000838}" is a key.
std::string nameOf(const std::string& itemID) {
    const std::string& name = records::byID(itemID)["basicData"]["name"].text();
    const std::string key = name.size() > 3 ? name.substr(2, name.size() - 3) : "";
    return records::module("data.strings@(en-US)")[key].text(name) + " (" + itemID + ")";
}

} // namespace

// Of a server that forgets its players nobody expects anything.
PrizeOrders::PrizeOrders(GameServer& server) : server_(server) {
    if (!server.settings.file.empty()) server.agent->onTimer(1, [this] { write(); });
}

void PrizeOrders::add(const Player& player, const std::string& itemID, const std::string& phone) {
    const Value orders = server_.players.own("prizes");
    const int number = orders["last"].whole() + 1;
    orders.set("last", number);
    orders.set(serverDate() + "-" + std::to_string(number),
               Value::of({{"text", nameOf(itemID) + "\nto " + phone + "\nfor " +
                                       player.info()["nickname"].text() + ", player " + player.uid + "\n"}}));
}

// Written again after a kill, under the same name.
void PrizeOrders::write() {
    Players& players = server_.players;
    if (!players.own("prizes").table()->fields().empty() && !players.save()) return;
    const Value orders = players.own("prizes");
    const std::vector<Value::Field> all = orders.table()->fields();
    for (const Value::Field& one : all) {
        if (!one.value.isTable()) continue;
        std::string error = files::makeFolder(folder);
        if (error.empty()) error = files::write(folder + one.key.text() + ".txt", one.value["text"].text());
        if (!error.empty() && !std::exchange(isFull_, true))
            print(Category::DEFAULT, Level::ERROR, "Orders for prizes wait in players.db: ", error);
        if (!error.empty()) return;
        isFull_ = false;
        orders.set(one.key, nullptr);
    }
}
