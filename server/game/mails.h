// Letters, with what lies in them.
//
//     sendMail(server, player, {.title = "${RANK_PRIZE}", .text = "...", .rewards = drawReward(id, app().random)});
#pragma once

#include "game/rules/rewards.h"
#include "server/game/server.h"

#include <string>
#include <vector>

// The server's own texts: keys of the game in them are read in the player's language. Never put a player's words in.
struct Letter {
    std::string from = "Quorvel", title, text;
    std::string icon = "1";
    std::vector<Given> rewards = {}; // shown with the letter, and given when it is claimed
};

// The letter that an event's record has, without its rewards.
struct LetterRecord {
    Letter letter;

    void read(const Fields& field) {
        int icon = 1;
        field.maybe("mailData.mailFrom", letter.from);
        field.maybe("mailData.mailTitle", letter.title);
        field.maybe("mailData.mailDesc", letter.text);
        field.maybe("mailData.mailIcon", icon);
        letter.icon = std::to_string(icon);
    }
};

// The player hears of it at once, or at the next login.
void sendMail(GameServer& server, const Player& player, const Letter& letter);
