/*
 * Sets up matches in club rooms and between friends. Both start() methods take the shared settings
 * from clubMode(), add their own and hand them to begin(); decided() keeps the count of losses in
 * a row that the lobby reads.
 */
#include "game/club/logic_clubgame.h"

#include "game/base/cache.h"
#include "game/match/online/net_club.h"
#include "game/rules/clubs.h"
#include "game/rules/guides.h"
#include "game/session/net_guide.h"
#include "game/session/user_info.h"

#include <cstdlib>

namespace {
constexpr int mostLosses = 10000;
} // namespace

PvpMode clubMode(const std::string& id, const char* praise) {
    const Config_club& room = Config_club::of(id);
    PvpMode mode;
    mode.rules.praise = praise;
    mode.level = id;
    // The fourth and fifth characters are read as a number: "xyz07" gives 7. An id of three
    // characters or fewer gives 0.
    mode.experience = id.size() > 3 ? std::atoi(id.substr(3, 2).c_str()) : 0;
    mode.prize = room.prize();
    mode.presence = Value::of({{"type", "clubGame"}, {"args", Value::list({room.name})}});
    return mode;
}

void Logic_clubGame::start(const Args& args) {
    PvpMode mode = clubMode(args[0].text(Config_club::idOf(1)), "clubGame");
    mode.enemyVipShare = 1.5;
    mode.cueBonus = "club";
    mode.back = "clubReady";
    net<Net_club>().setCurCity(mode.experience); // also for who starts the game again meanwhile
    begin(std::move(mode), args[1]);
}

// The lobby has a word for who loses again and again.
void Logic_clubGame::decided(bool isWon) {
    const int losses = cache::getData("clubSerialLoseTime")["serialLoseTimes"].whole() + 1;
    // A win clears the count. At 10000 losses it starts again at 1, not 0, as the last match was
    // still lost.
    cache::saveValueWithKey("clubSerialLoseTime", "serialLoseTimes",
                            isWon                  ? 0
                            : losses >= mostLosses ? 1
                                                   : losses);
    mark(guides::clubPlayed);
}

void Logic_friendBattleGame::start(const Args& args) {
    // Unlike a club match, this one leaves the current room alone, so the lobby opens where it
    // was.
    PvpMode mode = clubMode(args[0].text(friendRoom), "friendBattleGame");
    mode.mustAgree = true;
    mode.keepsScore = true;
    begin(std::move(mode), args[1]);
}
