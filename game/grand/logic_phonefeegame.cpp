/*
 * Fills the shared contest flow with what belongs to the phone-fee contest: its widgets, its
 * settlement request and its count in points. start finds the session and hands over to begin,
 * which calls the rest as the match goes on. Both ways out lead to the ready module with the
 * position played.
 */
#include "game/grand/logic_phonefeegame.h"

#include "game/grand/net_phonefee.h"
#include "game/grand/widget_contestresult.h"
#include "game/session/user_info.h"

namespace {
// The base keeps a reference to this row, so it has to outlive each match.
constexpr ContestMode phoneFee{
    .game = "phoneFeeGame", .system = MatchSystem::phoneFee, .presence = "phonefeeGame"};
}

Logic_phoneFeeGame::Logic_phoneFeeGame() : Logic_contestGame(phoneFee) {}

void Logic_phoneFeeGame::start(const Args& args) {
    // The id in the arguments goes before the record's own. Position 0 means an unknown session,
    // which begin turns away.
    const int position = Config_phoneFee::positionOf(args[1].text(args[0]["pvpTypeId"].text()));
    session_ = position ? &Config_phoneFee::at(position) : nullptr;
    // session_ is set before this call, since the match's callbacks dereference it in openInfo and
    // worthOf.
    begin(args, session_, position);
}

std::shared_ptr<Widget_contestInfo> Logic_phoneFeeGame::makeInfo(gameui::UIBase& father) {
    return make<Widget_phoneFeeBattleInfo>(father);
}

std::shared_ptr<Dialog_contestInfo> Logic_phoneFeeGame::openInfo(const std::string& player,
                                                                 const std::string& enemy) {
    return openDialog<Dialog_phoneFeeBattleInfo>(*session_, player, enemy);
}

std::shared_ptr<Widget_contestResult> Logic_phoneFeeGame::makeResult(gameui::UIBase& father) {
    return make<Widget_phoneFeeResult>(father, userInfo().getBaseInfo());
}

std::string Logic_phoneFeeGame::worthOf(const ContestFigures& own, const ContestFigures& other) const {
    // The worth is the sum of the points between the two players, so it depends on whose figures
    // come first.
    return multipleText(session_->worths.points(own, other).sum());
}

void Logic_phoneFeeGame::getSettleData(const Value& gameId, GameNet::Callback callback) {
    net<Net_phoneFee>().getSettleData(gameId, std::move(callback));
}

double Logic_phoneFeeGame::amountOf(const Value& outcome) const {
    return outcome["phonefeeScore"].number();
}

void Logic_phoneFeeGame::goOn() {
    // The first argument tells going on from leaving, which passes false.
    leaveFor("phoneFeeReady", {true, position()});
}

void Logic_phoneFeeGame::leave() {
    leaveThroughLoading("phoneFeeReady", {false, position()});
}
