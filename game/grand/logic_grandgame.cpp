#include "game/grand/logic_grandgame.h"

#include "game/grand/net_grand.h"
#include "game/grand/widget_contestresult.h"
#include "game/session/user_info.h"

namespace {
constexpr ContestMode grand{.game = "grandGame", .system = MatchSystem::grand, .presence = "grandGame"};
}

Logic_grandGame::Logic_grandGame() : Logic_contestGame(grand) {}

void Logic_grandGame::start(const Args& args) {
    const int position = Config_grand::positionOf(args[1].text(args[0]["pvpTypeId"].text()));
    isGuide_ = args[2].truth();
    session_ = position ? &Config_grand::at(position) : nullptr;
    begin(args, session_, position);
}

std::shared_ptr<Widget_contestInfo> Logic_grandGame::makeInfo(gameui::UIBase& father) {
    return make<Widget_grandBattleInfo>(father);
}

std::shared_ptr<Dialog_contestInfo> Logic_grandGame::openInfo(const std::string& player,
                                                              const std::string& enemy) {
    return openDialog<Dialog_grandBattleInfo>(*session_, player, enemy);
}

std::shared_ptr<Widget_contestResult> Logic_grandGame::makeResult(gameui::UIBase& father) {
    return make<Widget_grandResult>(father, *session_, userInfo().getBaseInfo());
}

std::string Logic_grandGame::worthOf(const ContestFigures& own, const ContestFigures& other) const {
    return timesText(session_->worths.multiple(own, other));
}

void Logic_grandGame::getSettleData(const Value& gameId, GameNet::Callback callback) {
    net<Net_grand>().getSettleData(gameId, std::move(callback));
}

void Logic_grandGame::book(const Value& settleData, bool isWon) {
    userInfo().testAddCurrency(settleData["currencyType"].text(),
                               settleData[isWon ? "win" : "lose"]["currency"].number());
}

double Logic_grandGame::amountOf(const Value& outcome) const {
    return outcome["currency"].number();
}

void Logic_grandGame::goOn() {
    leaveFor("grandReady", {false, true});
}

void Logic_grandGame::leave() {
    leaveThroughLoading(isGuide_ ? "main" : "grandReady");
}
