// Replies that change the player, on their way to who has asked.
#pragma once

#include "game/frame/game_net.h"

// Passes on the reply's `data`, to whoever still wants it.
GameNet::Callback dataTo(GameNet::Callback callback);

// The same, but first books what it gives the player: the list `reward`, and at last the totals beside it, which
// win. Whoever asked only shows it, with Config_reward::getRewardList(data["reward"]). All modules of the session
// book their own replies so; `also` is for what else they keep, or book.
GameNet::Callback booked(GameNet::Callback callback, std::function<void(const Value& data)> also = nullptr);
