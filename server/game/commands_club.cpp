// Chip matches in the club's rooms, and battles of friends.
#include "game/rules/clubs.h"
#include "server/game/battles.h"
#include "server/game/rewards.h"

namespace {

constexpr int tooFewChips = 220701;
constexpr int tooYoung = 220703;

// Gives 0 for who may play, else the error to send. The level is looked at first, so a player
// short of both level and chips hears tooYoung. Chips equal to the admission are enough.
int refuse(const Player& player, const std::string& room) {
    const Config_club& one = Config_club::of(room);
    if (player.info()["lv"].whole(1) < one.limitLv) return tooYoung;
    return purse(player, "chip") < one.admission ? tooFewChips : 0;
}
int feeOf(const std::string& room) {
    return Config_club::of(room).admission;
}
int commissionOf(const std::string& room) {
    return Config_club::of(room).commission;
}
// The room's number: the fourth and fifth digit of its id.
int levelOf(const std::string& room) {
    // For an id such as "abc07" this cuts out "07" and gives 7. Text without digits there gives 0,
    // and an id shorter than three characters makes substr throw.
    return std::atoi(room.substr(3, 2).c_str());
}

const BattleMode club{.name = "club",
                      .system = MatchSystem::club,
                      .refuse = refuse,
                      .fee = feeOf,
                      .commission = commissionOf,
                      .level = levelOf,
                      .resumes = true};
// The first one, where the coach plays. Phones name him in their own language.
const BattleMode guided = [] {
    // Starts as a copy, so refuse, fee and commission stay those of the club. The copy is made
    // while globals are being set up, so club has to stand above it in this file.
    BattleMode mode = club;
    mode.name = "guideClub";
    // Fixed, whatever the room's id says, unlike levelOf.
    mode.level = [](const std::string&) { return coachLevel; };
    mode.isLesson = [](const std::string&) { return true; };
    mode.dress = [](const Value& card, const Player&) { card.set("head", "12601034"); };
    mode.turnTime = coachTurn;
    mode.quittersLearn = false;
    mode.resumes = false;
    return mode;
}();
// Sets no refuse, fee or commission, which leaves those at the defaults of BattleMode.
const BattleMode friends{.name = "friend", .system = MatchSystem::club, .level = levelOf, .resumes = true};

Value apply(Request& request) {
    const int room = request.args["id"].whole();
    // The number comes from the client, so it is held to 1 through clubRooms before an id is made
    // from it.
    if (room < 1 || room > clubRooms) return failed(errors::badArguments);
    return request.server.keep<Battles>().apply(request, club, Config_club::idOf(room));
}

Value guideApply(Request& request) {
    // Reads no room from the request: the lesson is in coachRoom whatever the client sends.
    return request.server.keep<Battles>().apply(request, guided, coachRoom);
}

// Both friends send it, each with the other's name.
Value friendApply(Request& request) {
    return request.server.keep<Battles>().meet(request, friends, friendRoom, request.args["uid"].text());
}

} // namespace

Feature featureOf_club() {
    return {
        .commands =
            {
                {"play.apply", apply},
                {"play.guideApply", guideApply},
                {"play.cancelApply", cancelApply},
                {"play.friendApply", friendApply},
            },
    };
}
