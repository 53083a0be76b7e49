// Somebody who looks at the table and plays well, by touches.
#pragma once

#include "game/frame/formula.h"
#include "game/match/table/ball_layer.h"
#include "game/rules/stages.h"
#include "game/session/net_newcue.h"
#include "journey.h"
#include "pool/ai.h"

struct Striker : Journey {
    // The table as the eye has it.
    pool::Physics table() const {
        std::array<int, 2 * pool::BALLS> spots{};
        unsigned off = 0xffff;
        for (const NodePtr& node : find("cont_contentGame_ball")->getNode()->children())
            for (const NodePtr& child : node->children()) {
                const auto* ball = dynamic_cast<BallNode*>(child.get());
                if (!ball || !ball->isVisible()) continue;
                const Point at = formula::ccs2physics(ball->getPosition().x, ball->getPosition().y);
                spots[static_cast<size_t>(ball->number) * 2] = static_cast<int>(std::lround(at.x));
                spots[static_cast<size_t>(ball->number) * 2 + 1] = static_cast<int>(std::lround(at.y));
                off &= ~(1u << ball->number);
            }
        pool::Physics seen;
        seen.impose(spots, off);
        return seen;
    }
    // What the cue can do is part of what the controls say.
    void play(pool::Hit hit) {
        const CuePtr cue = net<Net_newCue>().getCueByID(userInfo().getCurCue());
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

  private:
    Random dice_{1};
};
