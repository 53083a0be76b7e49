/*
 * Adds to the shared contest flow the lesson flag, read before the match begins, and the currency
 * booked at settlement.
 */
#include "game/grand/logic_grandgame.h"

void Logic_grandGame::start(const Args& args) {
    isGuide_ = args[2].truth();
    ContestGame::start(args);
}

void Logic_grandGame::book(const Value& settleData, bool isWon) {
    userInfo().testAddCurrency(settleData["currencyType"].text(),
                               settleData[isWon ? "win" : "lose"]["currency"].number());
}
