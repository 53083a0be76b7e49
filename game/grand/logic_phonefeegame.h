// "phoneFeeGame": a match of the phone-fee contest, which brings points for its boards.
#pragma once

#include "game/grand/logic_contestgame.h"

class Logic_phoneFeeGame : public Logic_contestGame {
  public:
    Logic_phoneFeeGame();

    // The match's record, the session's id (else the record's own).
    void start(const Args& args) override;

  private:
    std::shared_ptr<Widget_contestInfo> makeInfo(gameui::UIBase& father) override;
    std::shared_ptr<Dialog_contestInfo> openInfo(const std::string& player,
                                                 const std::string& enemy) override;
    std::shared_ptr<Widget_contestResult> makeResult(gameui::UIBase& father) override;
    std::string worthOf(const ContestFigures& own, const ContestFigures& other) const override;
    void getSettleData(const Value& gameId, GameNet::Callback callback) override;
    double amountOf(const Value& outcome) const override;
    void goOn() override;
    void leave() override;

    const PhoneFeeSession* session_ = nullptr;
};
