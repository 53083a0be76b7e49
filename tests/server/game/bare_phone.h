// A phone without screens: logs in, plays matches on a table of its own, loses its line and comes back. It does to
// messages what the game does: pushes wait until the balls rest, and every ruling is compared with its own table.
#pragma once

#include "engine/core/app.h"
#include "framework/net/connection.h"
#include "pool/ai.h"

#include <deque>

class BarePhone {
  public:
    explicit BarePhone(double strength = 0.5) : strength_(strength) {
        dial([this] {
            ask("user.guest", {}, [this](const Value& reply) {
                uid = reply["uid"].text();
                sid_ = reply["sid"].text();
                token_ = reply["token"].text();
            });
        });
        frame_ = app().root()->onFrame([this](double, double) { step(); });
    }
    ~BarePhone() { frame_.cancel(); }

    void ask(const std::string& cmd, Value args = {}, std::function<void(const Value&)> then = {}) {
        if (!line_ || !line_->isOpen()) return;
        if (args.isNothing()) args = Value::of();
        if (!match.isNothing()) args.set("serverid", match["serverid"]);
        line_->sendRequest(
            [then = std::move(then)](const Value& reply) {
                if (then) then(reply);
            },
            cmd, args);
        if (repeats == 0 || app().random.unit() >= repeats) return;
        line_->sendRawData(jsondata::create()->packRequest(args["seqid"].whole(), cmd, args));
    }

    // The same, and waits for the reply, which may also come when nobody waits any more. A phone that was silent for long
    // has to dial anew first.
    Value replyTo(const std::string& cmd, const Value& args = Value::of()) {
        const auto answer = std::make_shared<Value>();
        for (int i = 0; i < 5 && answer->isNothing(); ++i) {
            ask(cmd, args.clone(), [answer](const Value& reply) { *answer = reply; });
            app().run(i == 0 ? 0.2 : 2);
        }
        return *answer;
    }

    // Asks for a match and plays it.
    void play(const std::string& cmd, const Value& args) {
        match = result = settled = {};
        wish_ = [this, cmd, args, number = ++wishes_] {
            const Value message = args.clone();
            message.set("askId", number);
            message.set("answered", number - 1);
            ask(cmd, message, [this, number](const Value& reply) {
                if (number != wishes_) return;
                wish_ = nullptr;
                refusal = reply["err"].whole();
                sitDown(reply);
            });
        };
        wish_();
    }
    bool isSearching() const { return wish_ != nullptr; }

    // The line breaks, and is there again after so many seconds.
    void hangUp(double seconds) {
        line_.reset();
        queue_.clear();
        mine_ = isLaid_ = false;
        backAt_ = app().time() + seconds;
    }
    // The game ends, and begins anew after so many seconds: whoever logs in again has forgotten all matches, and hears of
    // the one that still runs.
    void restart(double seconds) {
        match = {};
        wish_ = nullptr;
        logsIn_ = true;
        hangUp(seconds);
    }
    // Nothing arrives and nothing is done, but nobody is told.
    void sleep(double seconds) { wakesAt_ = app().time() + seconds; }

    bool isPlaying() const { return match.isTable() && result.isNothing(); }

    std::string uid;
    Value match;         // its record
    Value result;        // "win" or "lose"
    Value verdict;       // all that told it
    double chips = 0;    // that the player has, by that
    Value settled;       // what "play.settle" told
    int refusal = 0;     // why the last search brought no match
    int differences = 0; // of its table from the referee's
    int strokes = 0, refused = 0, returns = 0;
    std::deque<std::string> heard; // all pushes of the match
    bool plays = true;             // else it only looks on
    bool thinks = true;            // else it strikes anywhere, which is quickly done
    double repeats = 0;            // chance that what it sends comes twice

  private:
    void dial(std::function<void()> then) {
        Connection::Handler atGate;
        atGate.onRequest = [this, then](Connection& gate, const std::string&, const Value& place,
                                        const std::string&) {
            gate.close();
            Connection::Handler handler;
            handler.onRequest = [this](Connection&, const std::string& cmd, const Value& message,
                                       const std::string&) {
                if (app().time() < wakesAt_) return;
                if (cmd == "play.beginLeague" && message["data"]["serverid"] != match["serverid"]) {
                    result = {};
                    return sitDown(message["data"]);
                }
                queue_.emplace_back(cmd, message);
            };
            handler.onDisconnect = [this](Connection&) {
                if (backAt_ < 0) hangUp(1);
            };
            Connection::asyncConnect(
                {place["host"].text(), place["port"].whole(), "", jsondata::create(), handler},
                [this, then](const std::string& error, const std::shared_ptr<Connection>& one) {
                    if (!error.empty()) return hangUp(1);
                    line_ = one;
                    then();
                });
        };
        Connection::asyncConnect({"127.0.0.1", 7710, "", jsondata::create(), atGate},
                                 [this](const std::string& error, const std::shared_ptr<Connection>& one) {
                                     if (!error.empty()) return hangUp(1);
                                     gate_ = one;
                                 });
    }

    void step() {
        const double now = app().time();
        if (backAt_ >= 0 && now >= backAt_) {
            backAt_ = -1;
            dial([this] {
                if (std::exchange(logsIn_, false))
                    return ask("user.relogin", Value::of({{"token", token_}}), [this](const Value& reply) {
                        sid_ = reply["sid"].text();
                        takeUp();
                    });
                ask("conn.resume", Value::of({{"sid", sid_}}), [this](const Value&) {
                    ++returns;
                    // What had no answer is asked again.
                    if (wish_) wish_();
                    if (isPlaying()) rejoin();
                });
            });
        }
        if (now < wakesAt_ || !match.isTable()) return;
        if (wakesAt_ > 0) {
            // Whatever came meanwhile is lost.
            wakesAt_ = 0;
            return hangUp(0.5);
        }
        if (now < restsAt_) return;
        while (!queue_.empty() && now >= restsAt_) {
            const auto [cmd, message] = queue_.front();
            queue_.pop_front();
            hear(cmd, message);
        }
        if (mine_ && plays && result.isNothing() && now >= strikesAt_) strike();
    }

    void sitDown(const Value& record) {
        if (!record["map"].isTable()) return;
        match = record;
        heard.clear();
        queue_.clear();
        table_ = pool::Physics();
        lay(record["map"], 0);
        mine_ = false;
        ask("play.ready", {}, [this](const Value& reply) {
            if (reply["err"].whole() == 221001) rejoin();
        });
    }

    void takeUp() {
        ask("play.getIsGamingStatus", {}, [this](const Value& reply) {
            const Value& info = reply["data"]["info"];
            sitDown(info["match"].isTable() ? info["match"] : info);
        });
    }

    void rejoin() {
        mine_ = false;
        ask("play.reline", {}, [this](const Value& reply) {
            if (!reply["map"].isTable()) return;
            queue_.clear();
            restsAt_ = 0;
            lay(reply["map"], reply["mapFlag"].whole());
            color_ = reply["color"].whole();
            turn(reply["player"].whole() == 0, reply["isFreeBall"].truth());
        });
    }

    static std::vector<int> spots(const Value& map) {
        std::vector<int> all;
        for (const Value& one : map.table()->list()) all.push_back(one.whole());
        return all;
    }
    void lay(const Value& map, int mapFlag) {
        table_.impose(spots(map), static_cast<unsigned>(mapFlag));
        isLaid_ = true;
    }

    // Balls that a ruling has brought back lie elsewhere than here, and so may a cue ball that was still in hand.
    // A stroke that went with the line has been played here alone.
    void compare(const Value& map, int mapFlag) {
        if (!isLaid_) return;
        for (int ball = std::exchange(isDragged_, false) ? 1 : 0; ball < pool::BALLS; ++ball) {
            if (!table_.isOnTable(ball)) continue;
            const pool::Position at = table_.getPosition(ball);
            const bool same = !(mapFlag >> ball & 1) && map[2 * ball + 1].whole() == at.x &&
                              map[2 * ball + 2].whole() == at.y;
            differences += !same;
        }
    }

    void turn(bool mine, bool free) {
        mine_ = mine;
        hand_ = !free ? pool::Hand::none : untouched() ? pool::Hand::behindLine : pool::Hand::anywhere;
        strikesAt_ = app().time() + app().random.randomf(0.3, 4);
    }
    bool untouched() const { return table_.getMapFlag() == 0 && strokes_ == 0; }

    void hear(const std::string& cmd, const Value& message) {
        heard.push_back(cmd);
        if (cmd == "play.win" || cmd == "play.lose") {
            if (result.isNothing()) result = cmd.substr(5);
            chips = message["chip"].number();
            verdict = message;
            mine_ = false;
        } else if (cmd == "play.settle") {
            settled = message["result"];
        } else if (cmd == "play.playing" || cmd == "play.looking") {
            compare(message["map"], message["mapFlag"].whole());
            lay(message["map"], message["mapFlag"].whole());
            color_ = message["color"].whole();
            const std::string& detail = message["detail"].text();
            // Behind the line always pleases.
            turn(cmd == "play.playing", detail == "start" || detail == "foul");
            if (mine_ && detail == "foul" && strokes_ <= 1) hand_ = pool::Hand::behindLine;
            if (detail == "start") strokes_ = 0;
        } else if (cmd == "play.free_ball") {
            isDragged_ = true;
            table_.freeBall(message["x"].whole(), message["y"].whole(), 0);
        } else if (cmd == "play.hit") {
            roll({message["vigor"].whole(), message["rx"].whole(), message["ry"].whole(),
                  message["tx"].whole(), message["ty"].whole()});
        }
    }

    void roll(const pool::Hit& hit) {
        pool::Contacts contacts;
        isDragged_ = false;
        ++strokes_;
        if (!table_.hit(hit)) ++differences;
        restsAt_ = app().time() + table_.run(contacts) / 60.0;
    }

    // Somewhere, by a finger that doesn't look.
    pool::Placed anyTurn() const {
        const pool::Position lies = table_.getPosition(0);
        pool::Spot from{lies.x, lies.y};
        Random& dice = app().random;
        const auto part = [&](double least, double most) {
            return static_cast<int>(dice.randomf(least, most) * pool::ONE);
        };
        if (hand_ != pool::Hand::none) do
                from = {part(-0.9, -0.5), part(-0.4, 0.4)};
            while (!table_.isFree(from.x, from.y, 0));
        const int force = static_cast<int>(pool::T_PHYSICS.HIT_MAX * dice.randomf(0.3, 0.8));
        return {from, {force, part(0.6, 0.9), part(-0.6, 0.6), 0, 0}};
    }

    void strike() {
        mine_ = false;
        pool::Match view;
        view.groups = {static_cast<pool::Group>(color_),
                       static_cast<pool::Group>(color_ == 0 ? 0 : 22 - color_)};
        view.off = table_.getMapFlag();
        view.hand = hand_;
        view.untouched = view.opening = false;
        const pool::Placed turn =
            thinks ? pool::takeTurn(table_, view, strength_, [] { return app().random.next(); }) : anyTurn();
        pool::Hit hit = turn.hit;
        hit.force = std::min(hit.force, pool::T_PHYSICS.HIT_MAX * 8 / 10);
        ask("play.move_subline", Value::of({{"x", hit.ax}, {"y", hit.ay}}));
        if (hand_ != pool::Hand::none) table_.freeBall(turn.spot.x, turn.spot.y, 0);
        const pool::Position from = table_.getPosition(0);
        if (hand_ != pool::Hand::none) ask("play.free_ball", Value::of({{"x", from.x}, {"y", from.y}}));
        ++strokes;
        ask("play.hit",
            Value::of({{"vigor", hit.force},
                       {"rx", hit.ax},
                       {"ry", hit.ay},
                       {"tx", hit.sx},
                       {"ty", hit.sy},
                       {"px", from.x},
                       {"py", from.y},
                       {"time", 20}}),
            [this](const Value& reply) {
                if (!reply["err"].truth()) return;
                ++refused;
                isLaid_ = false;
                if (isPlaying()) rejoin();
            });
        roll(hit);
    }

    const double strength_;
    std::function<void()> wish_; // for a match, until it is answered
    int wishes_ = 0;
    std::string sid_, token_;
    bool logsIn_ = false;
    std::shared_ptr<Connection> gate_, line_;
    Handle frame_;
    std::deque<std::pair<std::string, Value>> queue_;
    pool::Physics table_;
    pool::Hand hand_ = pool::Hand::none;
    int color_ = 0, strokes_ = 0;
    bool mine_ = false, isDragged_ = false;
    bool isLaid_ = false; // as the server has said, since the line was there
    double backAt_ = -1, wakesAt_ = 0, restsAt_ = 0, strikesAt_ = 0;
};
