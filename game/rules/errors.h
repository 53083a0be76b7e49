// What the server answers when it refuses, by number. Numbers of one feature that no phone asks for stand with it.
#pragma once

namespace errors {
constexpr int unknownCommand = 1001;
constexpr int badArguments = 1002;
constexpr int notLoggedIn = 1003; // or no longer: the session has ended, or another device has taken it
constexpr int wrongLogin = 1004;  // name, password, token or code
constexpr int over = 1005;        // the match, long since; its "result" is told beside
constexpr int notHere = 1006;     // needs a service that this server lacks
constexpr int friendAway = 1007;
constexpr int notSaved = 1008;      // no room for it: nothing has changed
constexpr int tooMuch = 1009;       // at once, or too long
constexpr int unreadable = 1010;    // the player's record: nothing of it is lost by trying
constexpr int wrongTooOften = 1011; // a password: for a moment nobody looks at another

constexpr int tooFewPieces = 130104;
constexpr int cueAtLimit = 130105; // of its quality's levels
constexpr int tooFewChips = 130106;
constexpr int tooFewGems = 130107;
constexpr int tooFewTickets = 130108;
constexpr int noProp = 130109;       // none of that kind is in the backpack
constexpr int takenAlready = 130110; // bought, or claimed
constexpr int notYet = 130111;

constexpr int refused = 21020;    // not your turn, or not like that
constexpr int decided = 21021;    // too late to give up: the end is on its way
constexpr int running = 221001;   // the match has begun: join it
constexpr int cancelled = 220803; // the match ended with the server that ran it, and has taken nothing

constexpr int notConfirmed = 250403; // an order, by its store

// Of gift codes.
constexpr int wrongCode = 330502;
constexpr int redeemedAlready = 330504;
constexpr int usedUp = 330507;
constexpr int codeExpired = 330509;
} // namespace errors
