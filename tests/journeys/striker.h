// Somebody who looks at the table and plays well, by touches.
#pragma once

#include "game/frame/formula.h"
#include "game/match/table/ball_layer.h"
#include "game/match/table/table_state.h"
#include "game/rules/stages.h"
#include "game/session/net_newcue.h"
#include "pool/ai.h"
#include "tests/journeys/journey.h"

#include <numbers>
#include <optional>

struct Striker : Journey {
    // The balls as they are drawn: their layer's first nodes, which stand last.
    TableState seen() const {
        TableState balls{{}, 0xffff};
        for (const NodePtr& node : find("cont_contentGame_ball")->getNode()->children()) {
            const std::vector<NodePtr>& all = node->children();
            for (size_t ball = 0; ball < std::min<size_t>(all.size(), pool::BALLS); ++ball) {
                const auto* one = dynamic_cast<BallNode*>(all[all.size() - 1 - ball].get());
                if (!one || !one->isVisible()) continue;
                const Point at = formula::ccs2physics(one->getPosition().x, one->getPosition().y);
                balls.map[ball * 2] = static_cast<int>(std::lround(at.x));
                balls.map[ball * 2 + 1] = static_cast<int>(std::lround(at.y));
                balls.mapFlag &= ~(1u << ball);
            }
        }
        return balls;
    }
    // The table as the eye has it.
    pool::Physics table() const {
        const TableState balls = seen();
        pool::Physics table;
        table.impose(balls.map, balls.mapFlag);
        return table;
    }
    // What the cue can do is part of what the controls say, unless the mode only shows it.
    bool isCueFelt = true;
    void play(pool::Hit hit) {
        const CuePtr cue = net<Net_newCue>().getCueByID(userInfo().getCurCue());
        if (isCueFelt)
            hit.force = std::min(static_cast<int>(hit.force / cue->pscForce()), pool::T_PHYSICS.HIT_MAX);
        strike(hit);
    }
    // What a good player would play, without spin.
    void playOn() {
        const pool::Physics now = table();
        pool::Hit hit =
            pool::doAI(now, pool::ballsOf(pool::Group::open), 0.9, [this] { return dice_.next(); });
        hit.sx = hit.sy = 0;
        play(hit);
    }
    void solve(const std::string& stage) {
        const Value& map = records::byID(record<StageRecord>(stage).mapId);
        const Value &aim = map["rotationStack"][1], &spin = map["spinStack"][1];
        play(
            {map["powerStack"][1].whole(), aim[1].whole(), aim[2].whole(), spin[1].whole(), spin[2].whole()});
    }

    // What sends the cue ball into a pocket, past all others.
    static std::optional<pool::Hit> wayIntoPocket(const pool::Physics& now) {
        for (int step = 0; step < 1440; ++step) {
            const double angle = step * std::numbers::pi / 720;
            const pool::Hit hit{pool::T_PHYSICS.HIT_MAX / 3, static_cast<int>(pool::ONE * std::cos(angle)),
                                static_cast<int>(pool::ONE * std::sin(angle)), 0, 0};
            pool::Physics then = now;
            pool::Contacts contacts;
            then.hit(hit);
            then.run(contacts);
            if (contacts.size() == 1 && contacts[0].kind == pool::Contact::pocket) return hit;
        }
        return {};
    }
    void scratch() {
        const auto hit = wayIntoPocket(table());
        REQUIRE_MESSAGE(hit, "no way into a pocket");
        play(*hit);
    }

  private:
    Random dice_{1};
};
