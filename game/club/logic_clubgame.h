// Matches in the club's rooms, and between friends.
#pragma once

#include "game/match/online/logic_pvpgame.h"

// What every match in that room has.
PvpMode clubMode(const std::string& id, const char* praise);

// "clubGame": the room's id, the match's record.
class Logic_clubGame : public Logic_pvpGame {
  public:
    void start(const Args& args) override;

  private:
    void decided(bool isWon) override;
};

// "friendGame": the same. Nothing is put down, and nothing won but praise.
class Logic_friendBattleGame : public Logic_pvpGame {
  public:
    void start(const Args& args) override;
};
