// Chip matches in the club's rooms, and battles of friends.
#include "game/rules/record.h"
#include "server/game/battles.h"
#include "server/game/rewards.h"

namespace {

constexpr int tooFewChips = 220701;
constexpr int tooYoung = 220703;
constexpr const char* friendRoom = "10709001";

struct ClubRoom {
    static constexpr const char* family = "club";

    int fee = 0, commission = 0, limitLv = 0;

    void read(const Fields& field) {
        field("modeData.admission.1.2", fee);
        field.maybe("modeData.commission.1.2", commission);
        field("modeData.limitLv", limitLv);
    }
};

int refuse(const Player& player, const std::string& room) {
    const ClubRoom& one = record<ClubRoom>(room);
    if (player.info()["lv"].whole(1) < one.limitLv) return tooYoung;
    return purse(player, "chip") < one.fee ? tooFewChips : 0;
}
int feeOf(const std::string& room) {
    return record<ClubRoom>(room).fee;
}
int commissionOf(const std::string& room) {
    return record<ClubRoom>(room).commission;
}
// The room's number: the fourth and fifth digit of its id.
int levelOf(const std::string& room) {
    return std::atoi(room.substr(3, 2).c_str());
}

const BattleMode club{.name = "club",
                      .system = MatchSystem::club,
                      .refuse = refuse,
                      .fee = feeOf,
                      .commission = commissionOf,
                      .level = levelOf};
const BattleMode friends{.name = "friend", .system = MatchSystem::club, .level = levelOf};

Value apply(Request& request) {
    const int room = request.args["id"].whole();
    if (room < 1 || room > 7) return failed(errors::badArguments);
    return request.server.keep<Battles>().apply(request, club, "1070" + std::to_string(room) + "001");
}

Value cancelApply(Request& request) {
    request.server.keep<Battles>().cancel(request.player->uid);
    return done();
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
                {"play.cancelApply", cancelApply},
                {"play.friendApply", friendApply},
            },
    };
}
