// What the vendors' SDKs learn while a player comes in. On a desktop there are none.
#pragma once

#include <string>

// An error that nobody has caught ends the program; those who look after it read why.
void reportCrashes();

// Asks the host once a second for one of its SDKs: a slow host then holds up nobody who needs to know later.
void probeSDKs();

// The player is about to see the server's news.
void reportServer();

// The player is in. For crash reports, notifications and statistics.
void reportLogin(const std::string& uid);
