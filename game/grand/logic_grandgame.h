// "grandGame": a match of the grand prix, whose stake grows with what is played.
#pragma once

#include "game/grand/logic_contestgame.h"

class Logic_grandGame : public Logic_contestGame {
  public:
    Logic_grandGame();

    // The match's record, the session's id (else the record's own), whether it is the first lesson.
    void start(const Args& args) override;

  private:
    std::shared_ptr<Widget_contestInfo> makeInfo(gameui::UIBase& father) override;
    std::shared_ptr<Dialog_contestInfo> openInfo(const std::string& player,
                                                 const std::string& enemy) override;
    std::shared_ptr<Widget_contestResult> makeResult(gameui::UIBase& father) override;
    std::string worthOf(const ContestFigures& own, const ContestFigures& other) const override;
    void getSettleData(const Value& gameId, GameNet::Callback callback) override;
    void book(const Value& settleData, bool isWon) override;
    double amountOf(const Value& outcome) const override;
    bool mayGoOn() const override { return !isGuide_; }
    void goOn() override;
    void leave() override;

    const GrandSession* session_ = nullptr;
    bool isGuide_ = false;
};
