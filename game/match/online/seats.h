// Who is at the table: their cards in the title bar, which say more when they are tapped.
#pragma once

class Scene_game;
class Value;

// The one at this phone; a VIP's controls look like it.
void seatPlayer(Scene_game& scene);
// An opponent on the other end of a line, with both rows for the balls.
void seatEnemy(Scene_game& scene, const Value& enemy);
// The same with nobody there yet: `nickname` and `head` of the empty seat.
void keepSeat(Scene_game& scene, const Value& card);
