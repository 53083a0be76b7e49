// The phone invites the player back.
#pragma once

// A day after this moment, in place of what was said before; or not at all, when the player wants no
// notifications.
void refreshLoginNotification();
