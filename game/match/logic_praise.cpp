/*
 * Follows each shot through the table's events, collects its contacts in trace_, and turns the
 * trace into praise when the shot ends. Praise goes to a banner, to evPraise and, in modes that
 * count it, to the shooter's account; the player's own is also sent to the server. setGameType
 * must come before setPraiseList, because it clears the accounts and sets the weight that lets a
 * list in.
 */
#include "game/match/logic_praise.h"

#include "engine/core/app.h"
#include "game/base/config.h"
#include "game/base/game_service.h"
#include "game/frame/director.h"
#include "game/match/action_praise.h"
#include "game/match/logic_pool.h"
#include "game/match/net_praise.h"
#include "game/match/scene_game.h"
#include "game/session/user_info.h"

#include <algorithm>

namespace {
struct Weight {
    const char* gameType;
    int weight;
};
constexpr Weight weights[] = {{"clubGame", 1},         {"ladderGame", 1},     {"leagueGame", 1},
                              {"friendBattleGame", 1}, {"famousBossGame", 1}, {"grandGame", 0},
                              {"phoneFeeGame", 0}};
} // namespace

Logic_praise::Logic_praise(Logic_pool& table, Scene_game& scene)
    : GameObject(GDirector().getRtAgent("pool")), table_(table), scene_(scene) {
    on(table.evHitBegin, [this](const pool::Hit& hit) {
        trace_.begin(table_.physics(), hit, table_.getObjectBall(), table_.isOpenBall());
    });
    // Makes three listeners that differ only in the kind of contact; the event's third number
    // isn't used.
    const auto adds = [this](pool::Contact::Kind kind) {
        return [this, kind](int a, int b, int) { trace_.add(table_.physics(), kind, a, b); };
    };
    on(table.evBall2Ball, adds(pool::Contact::ball));
    on(table.evBall2Cushion, adds(pool::Contact::cushion));
    on(table.evBall2Bag, adds(pool::Contact::pocket));
    on(table.evHitEnd, [this](bool, bool) {
        end();
        // Listeners to evPraise may have removed this object during end(), so that is asked first.
        if (!isRemoved() && config().debugcfg["DEBUG_PRAISE"].truth()) table_.freeAllBalls();
    });
}

void Logic_praise::setGameType(const std::string& gameType) {
    isShown_ = !gameType.empty();
    accounts_ = {};
    // A mode without a row, the empty name included, gets -1 and keeps no account.
    const auto row = std::find_if(std::begin(weights), std::end(weights),
                                  [&gameType](const Weight& w) { return gameType == w.gameType; });
    weight_ = row == std::end(weights) ? -1 : row->weight;
}

void Logic_praise::end() {
    Praise praise = trace_.end(table_.physics());
    if (praise.level == 0) return;
    // This kind's level is drawn anew, between 1 and the level the trace found.
    if (praise.kind == PraiseKind::balkPraise)
        praise.level = static_cast<int>(app().random.whole(1, praise.level));
    // The shooter is asked before the banner and the listeners, so nothing they do can change
    // whose praise is counted.
    const int kind = static_cast<int>(praise.kind), player = shooter();
    if (isShown_) show(praise);
    table_.evPraise(kind, praise.level);
    if (isRemoved() || weight_ < 0 || player < 0) return;
    Account& account = accounts_[static_cast<size_t>(player)];
    ++account.kinds[static_cast<size_t>(kind)];
    // Levels count from 1 and the array from 0: level 3 goes to place 2. The server is told the
    // lower number, too.
    ++account.levels[static_cast<size_t>(praise.level - 1)];
    if (player != 0) return;
    net<Net_praise>().praiseCount(kind, praise.level - 1);
    Logic_achievement::unlock("13204001", 1);
}

void Logic_praise::show(const Praise& praise) {
    if (banner_) banner_->remove();
    banner_ = make<Action_praise>(scene_.symbols()["cont_contentGame_act_game"]);
    banner_->setVipPraise(userInfo().getVipState());
    // The callback holds the scene's presentation until the banner is done. A banner that was
    // replaced meanwhile finds another in banner_ and leaves it alone.
    banner_->praise(static_cast<int>(praise.kind), praise.level,
                    bound([this, banner = banner_.get(), shown = scene_.presentation()](bool) mutable {
                        shown = nullptr;
                        if (banner_.get() != banner) return;
                        std::exchange(banner_, nullptr)->remove();
                        // next_ is emptied before the call, so what runs may book a follower of
                        // its own.
                        if (const auto next = std::exchange(next_, nullptr)) next();
                    }));
}

// Only one follower can wait: a second call before the banner ends replaces the first.
void Logic_praise::afterBanner(std::function<void()> next) {
    if (!banner_) return next();
    next_ = std::move(next);
}

// A table's place 0 would be lost on the way, so these keys are texts.
Value Logic_praise::getPraiseList() const {
    const auto listOf = [](const auto& counts) {
        const Value list = Value::list();
        for (const int count : counts) list.add(count);
        return list;
    };
    const Value kinds = Value::of();
    for (int kind = 0; kind < static_cast<int>(accounts_[0].kinds.size()); ++kind)
        kinds.set(std::to_string(kind), accounts_[0].kinds[static_cast<size_t>(kind)]);
    return Value::of({{"praiseTypeList", kinds},
                      {"praiseLevelList",
                       Value::of({{"0", listOf(accounts_[0].levels)}, {"1", listOf(accounts_[1].levels)}})}});
}

// Fills the kinds for the player alone but the levels for both. In a mode that doesn't count, or
// without a list of levels, nothing changes.
void Logic_praise::setPraiseList(const Value& list) {
    const Value &kinds = list["praiseTypeList"], &levels = list["praiseLevelList"];
    if (weight_ < 0 || !levels.isTable()) return;
    for (size_t kind = 0; kind < accounts_[0].kinds.size(); ++kind)
        accounts_[0].kinds[kind] = kinds[std::to_string(kind)].whole();
    // The lists count from 1, so level 0 is read from place 1.
    for (size_t player = 0; player < accounts_.size(); ++player)
        for (size_t level = 0; level < accounts_[player].levels.size(); ++level)
            accounts_[player].levels[level] =
                levels[std::to_string(player)][static_cast<int>(level) + 1].whole();
}
