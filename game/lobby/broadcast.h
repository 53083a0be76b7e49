// News of other players, which the server tells everybody who is in the lobby.
#pragma once

#include "game/frame/game_net.h"

#include <string>

class Net_broastCast : public GameNet {
  public:
    Net_broastCast();

    // A line to show, in the player's language and ready for Label::setText. Nobody keeps what comes while the
    // lobby is closed.
    Event<const std::string&> evReceiveCast;
};

class Config_broadCast {
  public:
    // The line of a push's {id, nickname, desc1}. Empty for an id that this build doesn't know, and when the
    // push lacks a value that the text needs.
    static std::string getTxtContent(const Value& cast);
};
