// The boards of the contests. Those of the grand prix: who has the most points of the day, the week and the month, who
// the most chips. Those of a phone-fee session: who has the most points of some hours.
#pragma once

#include "game/frame/dialog.h"
#include "game/frame/functions.h"
#include "game/grand/net_phonefee.h"
#include "game/grand/session.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

// A board for each tab.
class Dialog_contestRank : public GameDialog {
  protected:
    Dialog_contestRank();

    // A tab's words, and its picture of a record's form.
    struct Tab {
        std::string name;
        Value icon;
    };
    void createTabs(const std::vector<Tab>& tabs, int first);
    virtual void select(int tab) = 0;
    // For the open tab's board.
    virtual void ask() = 0;

    // What is said of a place's prize; empty: nothing.
    virtual std::string rewardOf(int place) const = 0;
    // "coin" or "masterStar", which stands beside all values; others none.
    virtual std::string unit() const = 0;

    void clearBoard();
    void showBoard(std::vector<Value> rows);
    void showSelf(const Value& own);

  private:
    std::optional<publicFuncs::addSwitch> switches_;
    const double nameTop_; // of the player's own, above a reward
};

class Dialog_grandRank : public Dialog_contestRank {
  public:
    Dialog_grandRank();

  private:
    void select(int tab) override;
    void ask() override;
    std::string rewardOf(int place) const override;
    std::string unit() const override;

    std::vector<std::string> types_; // the boards' ids, by tabs
    std::string board_;              // the open tab's
};

class Dialog_phonefeeRank : public Dialog_contestRank {
  public:
    // The session's id, and which of its boards to begin with: "settle2".
    explicit Dialog_phonefeeRank(const Args& args);

  private:
    void select(int tab) override;
    void ask() override;
    std::string rewardOf(int place) const override;
    std::string unit() const override { return ""; }

    const PhoneFeeSession& session_;
    Net_phoneFee::Board board_; // the open tab's
};
