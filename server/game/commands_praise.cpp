// What a match brings beside its prize: chips for fine shots, and what the player's cue adds. Each is paid once, for
// the match that the player has just ended.
#include "game/rules/cue_state.h"
#include "game/rules/praise.h"
#include "game/rules/record.h"
#include "server/game/battles.h"

#include <cmath>

namespace {

constexpr int nothingDue = 220901;
constexpr double vipShare = 1.5;

struct Bonus {
    std::string type;
    int num = 0;

    void read(const Fields& field) {
        field("type", type);
        field("num", num);
    }
};

struct PraiseRoom {
    static constexpr const char* family = "club";

    std::vector<double> praise;           // chips for a point
    std::map<std::string, Bonus> cueGain; // of which a cue's bonuses are percentages

    void read(const Fields& field) {
        field("modeData.praise", praise);
        field.maybe("rewardData.cueGain", cueGain);
    }
};

// Of either player, as a phone has counted them; the table may be keyed by texts.
std::array<int, 4> levelsOf(const Value& lists, int player, int most) {
    const Value &byText = lists[std::to_string(player)], &list = byText.isTable() ? byText : lists[player];
    std::array<int, 4> levels{};
    // A shot is praised once at most.
    for (int i = 3; i >= 0; --i) {
        levels[static_cast<size_t>(i)] = std::clamp(list[i + 1].whole(), 0, most);
        most -= levels[static_cast<size_t>(i)];
    }
    return levels;
}

// The match that can still be paid for; none when there isn't one in that room.
Battle* dueIn(Request& request, const Value& room) {
    Battle* battle = request.server.keep<Battles>().last(request.player->uid);
    return battle && battle->room->isOver() && battle->stake == room.text() ? battle : nullptr;
}

Value praiseReward(Request& request) {
    Battle* battle = dueIn(request, request.args["levelID"]);
    if (!battle || records::familyOf(battle->stake) != PraiseRoom::family) return failed(nothingDue);
    const int seat = battle->room->seatOf(request.player->uid);
    Value& paid = battle->praised[static_cast<size_t>(seat)];
    if (paid.isTable()) return withData(paid);
    const PraiseRoom& room = record<PraiseRoom>(battle->stake);
    const Value& lists = request.args["praiseInfo"]["praiseLevelList"];
    const auto chipsOf = [&](int player) {
        const int strokes = battle->room->referee().figures(player == 0 ? seat : 1 - seat).strokes;
        return praiseChips(levelsOf(lists, player, strokes), room.praise);
    };
    const Value info = request.player->info();
    const double own = std::floor(chipsOf(0) * (info["vipLv"].number() > 0 ? vipShare : 1));
    info.set("chip", info["chip"].number() + own);
    paid = Value::of({{"chipNum", Value::list({own, chipsOf(1)})}});
    return withData(paid);
}

Value rewardCueGainFunc(Request& request) {
    Battle* battle = dueIn(request, request.args["levelID"]);
    if (!battle || request.args["rewardType"].text() != battle->mode.name) return failed(nothingDue);
    const int seat = battle->room->seatOf(request.player->uid);
    Value& paid = battle->bonuses[static_cast<size_t>(seat)];
    if (paid.isTable()) return withData(paid);
    const Value reward = Value::list(), info = request.player->info();
    const WornCue cue(battle->room->plan().seats[static_cast<size_t>(seat)].card["currentCueInfo"]);
    for (const CueProperty key : {CueProperty::eChip, CueProperty::ePiece, CueProperty::eGem}) {
        const auto& gains = record<PraiseRoom>(battle->stake).cueGain;
        const auto found = gains.find(cuePropertyKeys[static_cast<size_t>(key)]);
        const int num = found == gains.end() ? 0 : found->second.num * cue.totalPropertyCount(key) / 100;
        if (num <= 0) continue;
        const std::string& type = found->second.type;
        info.set(type, info[type].number() + num);
        reward.add(Value::of({{"type", type}, {"num", num}}));
    }
    paid = Value::of({{"reward", reward}});
    return withData(paid);
}

} // namespace

Feature featureOf_praise() {
    return {
        .commands =
            {
                {"praise.praiseReward", praiseReward},
                {"cue.rewardCueGainFunc", rewardCueGainFunc},
            },
    };
}
