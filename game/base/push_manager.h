// What the phone tells the player while the game is closed.
#pragma once

#include <string>
#include <vector>

namespace pushManager {
// Invites the player back a day after this moment, in place of what was said before. When the player wants no
// notifications there is none, nor do messages of the service's own come through.
void refreshLoginNotification();

// By these words the server finds the phones that a message is for.
void setOnline();
void onUpdateTags(const std::vector<std::string>& tags);

// Whether the service is silent by the player's wish; true where there is none.
bool isPushStopped();
// By which the service knows this phone; empty where there is none.
std::string getRegistrationID();
} // namespace pushManager
