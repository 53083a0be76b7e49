// A phone whose program somebody has changed: it says what it likes.
#pragma once

#include "engine/core/app.h"
#include "engine/core/number.h"
#include "framework/net/connection.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace rogue {

using Belongings = std::map<std::string, double>;

// Whatever has grown, unless something was paid for it.
inline std::string growth(const Belongings& before, const Belongings& after) {
    std::string grown;
    for (const auto& [key, amount] : after) {
        const double change = amount - before.at(key);
        if (change < 0) return "";
        if (change > 0) grown += " " + key + " +" + numberText(change, 17);
    }
    return grown;
}

// Lets a moment pass: a frame of the app, and of the server when it lives in the same program.
using Step = std::function<void()>;

class Phone {
  public:
    Phone(std::string host, int port, Step step)
        : host_(std::move(host)), port_(port), step_(std::move(step)) {
        dial();
    }

    void dial() {
        Value place;
        const auto gate =
            connect(host_, port_, [&](const std::string&, const Value& message) { place = message; });
        await([&] { return place.isTable(); });
        if (gate) gate->close();
        if (!place.isTable()) return;
        line_ = connect(
            place["host"].text(), place["port"].whole(),
            [this](const std::string& cmd, const Value& message) { pushes.emplace_back(cmd, message); });
    }
    void send(const std::string& cmd, const Value& args, std::function<void(const Value&)> then) {
        if (line_ && line_->isOpen())
            line_->sendRequest(std::move(then), cmd, args.isTable() ? args : Value::of());
    }
    // Nothing when there is no answer within a second.
    Value ask(const std::string& cmd, const Value& args = {}) {
        const auto answer = std::make_shared<Value>();
        send(cmd, args, [answer](const Value& reply) { *answer = reply; });
        await([&] { return !answer->isNothing(); });
        return *answer;
    }
    template <class Done> void await(Done done, double seconds = 1) {
        for (const double until = app().time() + seconds; !done() && app().time() < until;) step_();
    }
    void rest(double seconds) {
        await([] { return false; }, seconds);
    }

    // What the player has, by the server's own word.
    Belongings belongings() {
        Belongings has;
        const Value info = ask("user.getInfo");
        for (const char* key : {"gem", "chip", "ticket", "piece", "masterTicket", "coin", "grandScore"})
            has[key] = info[key].number();
        has["experience"] = info["lv"].whole(1) * 1e6 + info["exp"].whole();
        has["voices"] = info["talkPacks"].size();
        has["cues"] = listOf(ask("cue.getOwnedCues")).size();
        has["parts"] = listOf(ask("equip.getOwnedEquips")).size();
        const Value props = ask("props.getPropsBackPack"), list = listOf(props);
        for (int i = 1; i <= list.size(); ++i) has["props"] += list[i]["num"].number(1);
        has["lives"] = ask("famous.getLevelProgress")["data"]["famousLevelProgress"]["life"].number();
        return has;
    }

    std::string uid, sid;
    std::vector<std::pair<std::string, Value>> pushes;

  private:
    // The list in a reply, under whatever name.
    static Value listOf(const Value& reply) {
        const Value& data = reply["data"].isTable() ? reply["data"] : reply;
        if (!data.isTable() || data.size() > 0) return data;
        for (const Value::Field& one : data.table()->fields())
            if (one.value.isTable()) return one.value;
        return data;
    }
    std::shared_ptr<Connection> connect(const std::string& host, int port,
                                        std::function<void(const std::string&, const Value&)> heard) {
        const auto opened = std::make_shared<std::shared_ptr<Connection>>();
        const auto answered = std::make_shared<bool>(false);
        Connection::Handler handler;
        handler.onRequest = [heard = std::move(heard)](Connection&, const std::string& cmd,
                                                       const Value& message,
                                                       const std::string&) { heard(cmd, message); };
        Connection::asyncConnect(
            {host, port, "", jsondata::create(), handler},
            [opened, answered](const std::string&, const std::shared_ptr<Connection>& one) {
                *opened = one;
                *answered = true;
            });
        await([&] { return *answered; });
        return *opened;
    }

    const std::string host_;
    const int port_;
    const Step step_;
    std::shared_ptr<Connection> line_;
};

} // namespace rogue
