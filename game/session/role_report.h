// Tells the store's SDK who plays: stores ask for it whenever a role is made, enters or rises.
#pragma once

enum class RoleMoment { cueTaken, named, entered, levelUp, levelShown, renamed, exit };

void reportRole(RoleMoment moment);
